#pragma once
class PlayerController;
struct LevelData;

// The game's own bot plays a level as in the editor's automated test: without interface, server and
// power-ups. The app must run, headless.
struct BotGame {
    bool isWon = false;
    int score = 0, stars = 0, turns = 0;

    using Aim = float(PlayerController&);  // the angle of his next shot, degrees

    // Somebody else may aim in the bot's place. Throws std::runtime_error when the game does not end.
    static BotGame Play(const LevelData& level, Aim* aim = nullptr);
};
