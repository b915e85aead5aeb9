#pragma once
#include <vector>

class Brick;

// What a brick will cost its enemy's player, as the board stands, in its side's next move or in the one after
// it; 0 if it won't strike him in that one. Sudden death makes tanks of all but the knights before they move.
// A brick that a knight or tank of its side would take along first counts, too: it comes if that one breaks.
// Those that it takes along itself are added to `taken`.
int ForecastStrike(const Brick& brick, int move = 1, bool becomesTank = false,
                   std::vector<const Brick*>* taken = nullptr);
