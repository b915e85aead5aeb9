#pragma once

class Brick;

// What a brick will cost its enemy's player.
struct Strike {
    Brick* brick;
    int damage;          // 0 if it won't strike him
    const Brick* taker;  // the knight or tank of its side that takes it along first, and must break for that
};

// As the board stands, in its side's next move or in the one after it. Sudden death makes tanks of all but
// the knights before they move.
Strike ForecastStrike(Brick& brick, int move = 1, bool becomesTank = false);
