#pragma once
#include <string>
#include <vector>
#include "testing/two_games.h"

// Two games whose players search for each other and then let bots aim for them, match after match.
//
// Each notes its "phase": "search", "handshake", "aiming", "volley", "skill", "moving", "sync", "resting",
// "end", "report", "results", or "gone" when the duel's scene is. And of match N, counted from 0: "result N"
// ("Win", "Lose" or "Draw"), "last phase N", "quit N" when it ended by a leave, "booked N" when results show
// or the menu has it in the books, "asks N" when he then wants a rematch, "room lost N" when he had no room
// to return to.
class TwoBots : public TwoGames {
public:
    struct Player {
        int avatar = 0, level = 0, ball = 0;  // the first and the last count round their lists
        double frameTime = 1.0 / 30;
        double timeInResults = 2;  // seconds before he asks for a rematch, or quits
    };
    struct Options {
        int seed = 1;
        std::string arena = "arena_1";
        Player players[2];
        int matches = 1;
        int health = 0;           // of both, if it is to be less than their avatars': for short duels
        int idleChance = 0;       // percent of the turns in which a player lets his time run out
        int surrenderChance = 0;  // percent of the broken lines at which one gives up
        std::string challenge;    // the name of a room in which they meet as friends
        // In both games, before the search.
        std::function<void(int seat)> prepare;
    };

    explicit TwoBots(const Options& options);  // returns when both are about to search

    void RunUntilPhase(int seat, const std::string& phase, double seconds = 300);
    // Of both: "turns", "skills", "resumes", "corrections", "guards".
    int Count(const std::string& what) const;

    // When both have ended: all that is wrong between the two games, and between each and the server's books.
    std::vector<std::string> Faults();

private:
    int _matches;

    void CompareBoards(std::vector<std::string>& faults) const;
    void CompareResults(std::vector<std::string>& faults) const;
    void CompareBooks(int seat, std::vector<std::string>& faults);
};
