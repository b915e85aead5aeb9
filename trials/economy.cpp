// trial_economy [PLAYERS]
// A month of players who play five duels a day and win half, on the real server with the game's data. They
// are careless with coins, and spend no bucks and watch no adverts. Fails when one of them has a bad month.
// In every test run: 2
#include <algorithm>
#include <cstdio>
#include <numeric>
#include <random>
#include "base/file.h"
#include "protocol/functions/chests.h"
#include "protocol/functions/duels.h"
#include "protocol/functions/quests.h"
#include "protocol/functions/shop.h"
#include "server/economy/books.h"
#include "server/economy/economy_config.h"
#include "testing/record_of.h"
#include "testing/test_server.h"

namespace {
constexpr int days = 30;
constexpr int never = days + 1;
constexpr struct { int hour, duels; } visits[] = {{8, 1}, {13, 1}, {19, 3}};
constexpr int evenAfter = 10;  // duels, of which he has won half in any order
constexpr int duelTime = 240;  // seconds
constexpr int leastBricks = 15, mostBricks = 45;
constexpr int feesInHand = 2;  // for less he goes to a cheaper arena

struct Month {
    int longestShutOut = 0;  // free chests that he had to wait for in a row
    int shutOuts = 0;
    int firstUpgradeDay = never;
    std::vector<int> arenaDays;  // on which each was unlocked
    int upgrades = 0;
    int highestLevel = 0;
    int avatars = 0;
    int coins = 0, bucks = 0;
    int questPrizes = 0;
    int chestsMissed = 0;  // wins with all slots full
    int duelsBelowHisArena = 0;
};

class Player {
public:
    Player(TestServer& server, const Configuration& config, unsigned seed)
        : _server(server), _config(config), _client(server), _chance(seed) {
        for (const ArenaData& arena : config.ArenaConfig.ArenaData)
            if (arena.IsVisible) _arenas.push_back(&arena);
        _month.arenaDays.assign(_arenas.size(), never);
    }

    Month PlayMonth() {
        UnixTime began = _server.Now();
        for (_day = 1; _day <= days; ++_day)
            for (auto [hourOfDay, duels] : visits) {
                SkipTo(began + ((_day - 1) * 24 + hourOfDay) * hour);
                if (_day == 1 && hourOfDay == visits[0].hour) Duel("arena_tutorial", MatchResult::Win);
                for (int i = 0; i < duels; ++i) {
                    Tend();
                    Duel(ChooseArena().Id, NextResult());
                }
                Tend();
            }
        for (const ItemInstance& item : _info.Inventory) _month.avatars += item.CustomData.contains("Level");
        _month.coins = Coins();
        _month.bucks = _info.Balances[CurrencyCode::Bucks];
        return _month;
    }

private:
    TestServer& _server;
    const Configuration& _config;
    TestPlayer _client;
    std::mt19937 _chance;
    std::vector<const ArenaData*> _arenas;
    std::vector<MatchResult> _results;  // still to come
    CombinedInfo _info;
    int _day = 0;
    Month _month;

    void Look() { _info = _client.Call(direct::GetCombinedInfo{}); }
    int Coins() { return _info.Balances[CurrencyCode::Coins]; }
    void SkipTo(UnixTime time) { _server.Skip(double(std::max<UnixTime>(time - _server.Now(), 0)) / second); }

    MatchResult NextResult() {
        if (_results.empty()) {
            _results.assign(evenAfter / 2, MatchResult::Win);
            _results.resize(evenAfter, MatchResult::Lose);
            std::ranges::shuffle(_results, _chance);
        }
        MatchResult result = _results.back();
        _results.pop_back();
        return result;
    }

    void Duel(const std::string& arena, MatchResult result) {
        auto start = _client.Call(cloud::StartGame{arena, {.BallId = _config.GameConfigs.DefaultBallId}});
        _server.Skip(duelTime);
        int bricks = std::uniform_int_distribution(leastBricks, mostBricks)(_chance);
        cloud::EndGame end{start.GameLog.value().StartTimeEpoch, int(result), {{"BricksDestroyed", bricks}}};
        _month.chestsMissed += _client.Call(end).LootboxStatus;
        if (arena != "arena_tutorial") return;
        _client.Call(cloud::StartOpeningSlotChest{0});  // the tutorial goes on to its chest
        _server.Skip(duelTime);
    }

    // Takes all that is there to take, and spends it on every upgrade that he can pay.
    void Tend() {
        while (_client.Call(cloud::ClaimFreeChest{}).Reward) {
        }
        _client.Call(cloud::ClaimBrickChest{});
        if (auto claim = _client.Call(cloud::ClaimDailyQuestReward{}); claim.Status == 0)
            ++_month.questPrizes;
        _client.Call(cloud::GetNewDailyQuest{});
        Look();
        auto slots = RecordOf<std::vector<ChestSlotData>>(_info, PlayerDataType::ChestSlotsData);
        for (const ChestSlotData& slot : slots)
            if (slot.StartedOpeningAt)
                _client.Call(cloud::ClaimSlotChest{slot.Id});
            else if (!slot.ChestId.empty())
                _client.Call(cloud::StartOpeningSlotChest{slot.Id});
        Look();
        for (const ItemInstance& item : _info.Inventory)
            if (const AvatarStat* avatar = FindById(_config.AvatarStats.AvatarStats, item.ItemId))
                Upgrade(*avatar, item);
        Look();
        auto progress = RecordOf<std::vector<ArenaProgress>>(_info, PlayerDataType::ArenasProgress);
        for (size_t i = 0; i < _arenas.size(); ++i)
            if (FindById(progress, _arenas[i]->Id)->Unlocked)
                _month.arenaDays[i] = std::min(_month.arenaDays[i], _day);
    }

    void Upgrade(const AvatarStat& avatar, const ItemInstance& owned) {
        const auto& cards = UpgradeTable(_config.RarityUpgradeCosts, avatar.Tier)->AmountToUpgrade;
        int level = AvatarLevel(owned) + 1;
        if (level > std::ssize(cards) ||
            owned.RemainingUses < std::reduce(cards.begin(), cards.begin() + level))
            return;
        if (_client.Call(cloud::UpgradeAvatar{avatar.Id}).Status != 0) return;
        ++_month.upgrades;
        _month.firstUpgradeDay = std::min(_month.firstUpgradeDay, _day);
        _month.highestLevel = std::max(_month.highestLevel, level);
    }

    const ArenaData& ChooseArena() {
        int waits = 0;
        for (; Coins() < _arenas[0]->EntryFee; ++waits) WaitForFreeChest();
        _month.shutOuts += waits > 0;
        _month.longestShutOut = std::max(_month.longestShutOut, waits);

        size_t highest = std::ranges::count_if(_month.arenaDays, [](int day) { return day != never; }) - 1;
        size_t chosen = highest;
        while (chosen > 0 && Coins() < feesInHand * _arenas[chosen]->EntryFee) --chosen;
        _month.duelsBelowHisArena += chosen < highest;
        return *_arenas[chosen];
    }

    void WaitForFreeChest() {
        const Lootbox* kind = FindById(_config.Lootboxes.Lootboxes, _config.LootboxConfigs.FreeChestId);
        SkipTo(RecordOf<FreeChestData>(_info, PlayerDataType::FreeChestData).LastOpenedAt +
               kind->OpeningTimeInSeconds * second);
        _client.Call(cloud::ClaimFreeChest{}).Reward.value();
        Look();
    }
};

// Prints the least, the middle and the greatest, and answers the last.
int Report(const std::vector<Month>& months, const std::string& what, auto figure) {
    std::vector<int> all;
    for (const Month& month : months) all.push_back(std::invoke(figure, month));
    std::ranges::sort(all);
    std::printf("%-48s %7d %7d %7d\n", what.c_str(), all.front(), all[all.size() / 2], all.back());
    return all.back();
}
}  // namespace

int main(int count, char** arguments) {
    int players = count > 1 ? std::max(std::atoi(arguments[1]), 1) : 100;
    DateTime::SetRunClock([] { return 0.0; }, true);  // time passes only as it is skipped
    Configuration config(BesideProgram("content/data"));
    TestServer server;
    std::vector<Month> months;
    for (int i = 0; i < players; ++i) {
        months.push_back(Player(server, config, i).PlayMonth());
        server.received.clear();
    }

    std::printf("%-48s %7s %7s %7s\n", Concat(players, " players; day ", never, " is never").c_str(), "least",
                "median", "most");
    int faults = 0;
    auto require = [&](bool holds) { faults += !holds && std::puts("    ^ a bad month") >= 0; };
    require(Report(months, "longest wait for coins, in free chests", &Month::longestShutOut) <= 1);
    Report(months, "times that he had to wait", &Month::shutOuts);
    require(Report(months, "day of the first upgrade", &Month::firstUpgradeDay) == 1);
    for (size_t i = 1; i < months[0].arenaDays.size(); ++i) {
        int latest = Report(months, Concat("day of arena ", i + 1),
                            [&](const Month& month) { return month.arenaDays[i]; });
        if (i == 1) require(latest <= 3);
    }
    require(std::ranges::all_of(months, [](const Month& month) { return month.arenaDays.back() == never; }));
    Report(months, "duels below his arena for want of coins", &Month::duelsBelowHisArena);
    Report(months, "upgrades", &Month::upgrades);
    require(Report(months, "most upgrades of one avatar", &Month::highestLevel) <
            std::ssize(config.RarityUpgradeCosts.RarityUpgradeCosts[0].AmountToUpgrade));
    Report(months, Concat("avatars owned, of ", config.AvatarStats.AvatarStats.size()), &Month::avatars);
    Report(months, "claims of quest prizes", &Month::questPrizes);
    Report(months, "wins without a free slot", &Month::chestsMissed);
    Report(months, "coins at the end", &Month::coins);
    Report(months, "bucks at the end", &Month::bucks);
    return faults > 0;
}
