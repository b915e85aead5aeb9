#pragma once
#include <memory>
#include <string>
#include <vector>
#include "engine/scenes/asset.h"

class AutoTestDataConfig : public Asset {
public:
    static int GetMaxGames() { return 0; }  // a run ends after its first game
};

// A run in which the bot plays a mission by itself, at speed, and how its games went.
class AutoTestData {
public:
    static constexpr int probes = 30;  // angles that the bot tries for a shot

    static inline std::unique_ptr<AutoTestData> instance;  // of the run; none without one
    static inline bool FirstSimulation = false;            // until the run's first game has ended

    int MaxGames = 100, Games = 0, Winnings = 0, Lost = 0;
    std::vector<int> Scores, ScoresWins, ScoresLost, Ranks, RanksWins, RanksLost, ShootsToWin;

    static bool Active() { return instance != nullptr; }
    static void Init();     // a run of one game, unless MaxGames is raised
    static void Dispose();  // ends the run: time goes as it did before

    bool Add(int localPlayerScore, int rank, bool isWon, int shoots);  // are more games wanted?
    std::string ToString() const;                                      // the report
    // Spare from here on: no caller in the game yet.
    static std::string ToStringCSV(const std::string& lines) { return lines; }

private:
    float _timeScaleBefore = 1;
};
