#pragma once
#include <map>
#include <optional>
#include <string>
#include <vector>
#include "protocol/player/duels.h"
#include "protocol/player/quests.h"

class Account;

// Follows one account on the server, and knows what its duels must bring: coins, trophies, and progress in
// the daily quest.
class Ledger {
public:
    void NoteCall(const std::string& call);            // that was sent since the last audit
    std::vector<std::string> Audit(Account& account);  // what is wrong since then
    void Forget() { _last.reset(); }                   // the books were changed by hand

private:
    struct Page {
        std::string account;
        int coins = 0, trophies = 0, bricks = 0;
        std::map<std::string, int> points;  // by arena
        std::map<int64_t, GameLog> duels;   // by their start
        std::optional<DailyQuest> quest;
    };

    std::optional<Page> _last;
    bool _knowsCoins = true;  // nothing but duels has moved them since

    static Page Read(const Account& account);
    static void BookEnd(Page& page, const Account& account, const GameLog& duel, int bricks);
};
