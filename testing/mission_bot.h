#pragma once
struct LevelData;

// The game's own bot plays a level as in the editor's automated test: without interface, server and
// power-ups. The app must run, headless.
struct BotGame {
    bool isWon = false;
    int score = 0, stars = 0, turns = 0;

    static BotGame Play(const LevelData& level);  // throws std::runtime_error when the game does not end
};
