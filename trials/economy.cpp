// trial_economy [PLAYERS]
// Three months on the real server with the game's data, for each habit of playing below. All are careless
// with coins, spend no bucks and watch no adverts. Fails when a habit is punished. In every test run: 1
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
constexpr int days = 90;
// Later than any day that is played, so that it loses every std::min against a real day and sorts
// last in the tables.
constexpr int never = days + 1;
constexpr int evenAfter = 10;  // duels, of which he has won his share in any order
constexpr int duelTime = 240;  // seconds
constexpr int leastBricks = 15, mostBricks = 45;

struct Habit {
    const char* name;
    // Out of evenAfter duels, so it must not exceed that number.
    int winsOfTen;
    int daysBetween;
    std::vector<std::pair<int, int>> visits;  // hour of the day and duels
    bool playsWithFriends;                    // who don't wait for him: a duel that he can't pay is missed
    int feesInHand;                           // for less he goes to a cheaper arena
};
const Habit habits[] = {
    {"Three visits a day, wins five of ten", 5, 1, {{8, 1}, {13, 1}, {19, 3}}, false, 2},
    // Who plays alone always meets the bot, and wins more: the first with care, the second as a beginner.
    {"Three visits a day, wins nine of ten", 9, 1, {{8, 1}, {13, 1}, {19, 3}}, false, 2},
    {"Three visits a day, wins six of ten", 6, 1, {{8, 1}, {13, 1}, {19, 3}}, false, 2},
    {"One evening a week, wins five of ten", 5, 7, {{19, 12}}, true, 1},
    {"One evening a week, wins three of ten", 3, 7, {{19, 12}}, true, 1},
};

// What one player has to show after his months. The days start at never and are lowered to the
// first day on which something happened; the balances and prices are filled in by CountUp at the
// end.
struct Months {
    int longestShutOut = 0;  // free chests that he had to wait for in a row
    int shutOuts = 0;
    int duels = 0, duelsMissed = 0;
    int firstUpgradeDay = never;
    std::vector<int> arenaDays;  // on which each was unlocked
    int upgrades = 0;
    int highestLevel = 0;
    int avatars = 0;
    int coins = 0, bucks = 0;
    int nextUpgrades = 0;  // coins for the five cheapest to come
    int balls = 0;         // that arrived
    int questPrizes = 0;
    int wins = 0, chestsMissed = 0;  // for want of a free slot
    int duelsBelowHisArena = 0;
};

// Lives through the months by skipping the server's clock. What he knows of his account is _info,
// a copy that is only as fresh as the last Look, so every decision about coins, cards or slots
// needs a Look after the calls that changed them.
class Player {
public:
    Player(TestServer& server, const Configuration& config, const Habit& habit, unsigned seed)
        : _server(server), _config(config), _habit(habit), _client(server), _chance(seed) {
        // These point into the configuration, which must outlive the player. Their order is taken
        // as the ladder: the first is the one he falls back to.
        for (const ArenaData& arena : config.ArenaConfig.ArenaData)
            if (arena.IsVisible) _arenas.push_back(&arena);
        _months.arenaDays.assign(_arenas.size(), never);
    }

    Months Play() {
        const UnixTime began = _server.Now();
        // A weekly player comes on days 1, 8 and so on to 85, which makes 13 evenings and, with
        // twelve duels each, 156 duels.
        for (_day = 1; _day <= days; _day += _habit.daysBetween)
            for (auto [hourOfDay, duels] : _habit.visits) {
                // Reckoned from the beginning and not from the last visit, so the time spent on
                // duels doesn't push later visits back. Day 2 at 13 hours is 37 hours after the
                // start.
                SkipTo(began + ((_day - 1) * 24 + hourOfDay) * hour);
                if (_day == 1 && hourOfDay == _habit.visits[0].first) PlayTutorial();
                for (int i = 0; i < duels; ++i) {
                    Tend();
                    PlayDuel();
                }
                // Takes what the last duel brought. Its final Look also leaves _info fresh for the
                // next visit or for CountUp.
                Tend();
            }
        CountUp();
        return _months;
    }

private:
    TestServer& _server;
    const Configuration& _config;
    const Habit& _habit;
    TestPlayer _client;
    std::mt19937 _chance;
    std::vector<const ArenaData*> _arenas;
    std::vector<MatchResult> _results;  // still to come
    CombinedInfo _info;
    int _day = 0;
    Months _months;

    void Look() { _info = _client.Call(direct::GetCombinedInfo{}); }
    int Coins() { return _info.Balances[CurrencyCode::Coins]; }
    // A time that has already passed, as after a long visit, skips nothing.
    void SkipTo(UnixTime time) { _server.Skip(double(std::max<UnixTime>(time - _server.Now(), 0)) / second); }

    // Deals results from a shuffled stack of ten. For five wins of ten it holds five wins and five
    // defeats, so every full ten has his exact share, while streaks within it, or across two
    // stacks, still occur.
    MatchResult NextResult() {
        if (_results.empty()) {
            _results.assign(_habit.winsOfTen, MatchResult::Win);
            _results.resize(evenAfter, MatchResult::Lose);
            std::ranges::shuffle(_results, _chance);
        }
        MatchResult result = _results.back();
        _results.pop_back();
        return result;
    }

    // A refused start has no log, so value() throws and ends the trial: callers must see to the
    // fee beforehand. The start time from the log tells the server which duel is ending.
    cloud::EndGame::Response Duel(const std::string& arena, MatchResult result) {
        auto start = _client.Call(cloud::StartGame{arena, {.BallId = _config.GameConfigs.DefaultBallId}});
        _server.Skip(duelTime);
        int bricks = std::uniform_int_distribution(leastBricks, mostBricks)(_chance);
        return _client.Call(
            cloud::EndGame{start.GameLog.value().StartTimeEpoch, int(result), {{"BricksDestroyed", bricks}}});
    }

    void PlayTutorial() {
        Duel("arena_tutorial", MatchResult::Win);
        _client.Call(cloud::StartOpeningSlotChest{0});  // the tutorial goes on to its chest
        _server.Skip(duelTime);
    }

    void PlayDuel() {
        // Missed duels count here too, so the limit in Report is a share of all that he wanted to
        // play.
        ++_months.duels;
        if (_habit.playsWithFriends && Coins() < _arenas[0]->EntryFee) {
            ++_months.duelsMissed;
            // His friends play without him, so the time passes all the same.
            _server.Skip(duelTime);
            return;
        }
        // Never waits for one who plays with friends, as the check above has already found the
        // fee.
        WaitForFee();
        const std::string& arena = ChooseArena().Id;
        // Drawn only for a duel that is really played. A missed one uses up no win or defeat.
        const MatchResult result = NextResult();
        _months.wins += result == MatchResult::Win;
        _months.chestsMissed += Duel(arena, result).LootboxStatus;
    }

    // Takes all that is there to take, and spends it on every upgrade that he can pay.
    void Tend() {
        // Goes on until the server has no further free chest to give.
        while (_client.Call(cloud::ClaimFreeChest{}).Reward) {
        }
        _client.Call(cloud::ClaimBrickChest{});
        // The finished quest is claimed before a new one is asked for.
        if (auto claim = _client.Call(cloud::ClaimDailyQuestReward{}); claim.Status == 0)
            ++_months.questPrizes;
        _client.Call(cloud::GetNewDailyQuest{});
        // TendSlots reads the slots from this copy.
        Look();
        TendSlots();
        // The chests just claimed may have brought cards and coins, which the upgrades below need
        // to see.
        Look();
        // Upgrade must not call Look, since that would replace the very list this loop runs over.
        // Each avatar rises by at most one level in a round.
        for (const ItemInstance& item : _info.Inventory)
            if (const AvatarStat* avatar = FindById(_config.AvatarStats.AvatarStats, item.ItemId))
                Upgrade(*avatar, item);
        Look();
        // Every visible arena must have a record of progress, as the result of the search is used
        // without a check.
        auto progress = RecordOf<std::vector<ArenaProgress>>(_info, PlayerDataType::ArenasProgress);
        for (size_t i = 0; i < _arenas.size(); ++i)
            if (FindById(progress, _arenas[i]->Id)->Unlocked)
                _months.arenaDays[i] = std::min(_months.arenaDays[i], _day);
    }

    // The quickest chest opens next.
    void TendSlots() {
        auto slots = RecordOf<std::vector<ChestSlotData>>(_info, PlayerDataType::ChestSlotsData);
        // An empty slot names no chest, and the sorting below needs to find one for each slot.
        std::erase_if(slots, [](const ChestSlotData& slot) { return slot.ChestId.empty(); });
        std::ranges::sort(slots, {}, [&](const ChestSlotData& slot) {
            return FindLootbox(_config, slot.ChestId, slot.ChestTier)->OpeningTimeInSeconds;
        });
        // Claims come before starts, so that a finished chest is out of the way when the next is
        // to open. A chest that isn't ready yet is tried too, and the answer is not looked at.
        for (const ChestSlotData& slot : slots)
            if (slot.StartedOpeningAt) _client.Call(cloud::ClaimSlotChest{slot.Id});
        for (const ChestSlotData& slot : slots)
            if (!slot.StartedOpeningAt) _client.Call(cloud::StartOpeningSlotChest{slot.Id});
    }

    // The cards owned are held against the sum for all levels up to the next one. If the table
    // began with 2, 4 and 10, going from level 1 to level 2 would take 6. An item without a number
    // of uses compares as less than any sum and is passed over. The coins are not checked here:
    // without them the server's status is not 0.
    void Upgrade(const AvatarStat& avatar, const ItemInstance& owned) {
        const auto& cards = UpgradeTable(_config.RarityUpgradeCosts, avatar.Tier)->AmountToUpgrade;
        int level = AvatarLevel(owned) + 1;
        if (level > std::ssize(cards) ||
            owned.RemainingUses < std::reduce(cards.begin(), cards.begin() + level))
            return;
        if (_client.Call(cloud::UpgradeAvatar{avatar.Id}).Status != 0) return;
        ++_months.upgrades;
        _months.firstUpgradeDay = std::min(_months.firstUpgradeDay, _day);
        _months.highestLevel = std::max(_months.highestLevel, level);
    }

    const ArenaData& ChooseArena() {
        // Counts the unlocked arenas, taking them to unlock in order: days of 1, 5 and 91 give
        // two, so the highest has index 1. At least one must be unlocked, which Tend has recorded
        // before any duel.
        size_t highest = std::ranges::count_if(_months.arenaDays, [](int day) { return day != never; }) - 1;
        // Steps down until he holds enough fees. With two fees in hand and a fee of 100 he needs
        // 200 coins. The lowest arena is taken without this check, as WaitForFee has made sure of
        // its single fee.
        size_t chosen = highest;
        while (chosen > 0 && Coins() < _habit.feesInHand * _arenas[chosen]->EntryFee) --chosen;
        _months.duelsBelowHisArena += chosen < highest;
        return *_arenas[chosen];
    }

    // Skips to the moment when the next free chest is due, opens it and looks again, until the fee
    // is there. Should the server give no chest at that time, value() throws instead of waiting
    // on.
    void WaitForFee() {
        int waits = 0;
        for (; Coins() < _arenas[0]->EntryFee; ++waits) {
            const Lootbox* kind = FindById(_config.Lootboxes.Lootboxes, _config.LootboxConfigs.FreeChestId);
            SkipTo(RecordOf<FreeChestData>(_info, PlayerDataType::FreeChestData).LastOpenedAt +
                   kind->OpeningTimeInSeconds * second);
            _client.Call(cloud::ClaimFreeChest{}).Reward.value();
            Look();
        }
        // One spell of waiting counts once, however many chests it took: three chests make one
        // shut-out with a length of 3.
        _months.shutOuts += waits > 0;
        _months.longestShutOut = std::max(_months.longestShutOut, waits);
    }

    void CountUp() {
        _months.coins = Coins();
        _months.bucks = _info.Balances[CurrencyCode::Bucks];
        std::vector<int> prices;
        for (const ItemInstance& item : _info.Inventory) {
            const AvatarStat* avatar = FindById(_config.AvatarStats.AvatarStats, item.ItemId);
            if (!avatar) {
                // Anything that is neither an avatar nor a ball adds nothing.
                _months.balls +=
                    FindById(_config.BallStats.BallStats, item.ItemId) ? item.RemainingUses.value_or(0) : 0;
                continue;
            }
            ++_months.avatars;
            const auto& costs = UpgradeTable(_config.RarityUpgradeCosts, avatar->Tier)->SCUpgradeCostPerLevel;
            // The level reached is also the index of the next price: at level 2 it is the third
            // entry. An avatar at the top has no next price and is left out.
            if (size_t level = AvatarLevel(item); level < costs.size()) prices.push_back(costs[level]);
        }
        std::ranges::sort(prices);
        // With fewer than five upgrades left, the sum covers just those.
        prices.resize(std::min<size_t>(prices.size(), 5));
        _months.nextUpgrades = std::reduce(prices.begin(), prices.end());
    }
};

class Table {
public:
    explicit Table(std::vector<Months> players) : _players(std::move(players)) {}

    // Prints the least, the middle and the greatest.
    void Row(const std::string& what, auto figure) {
        // Each figure is sorted by itself, so the three numbers of a row may come from different
        // players, and so may those of two rows. Among 100 players the middle one is the 51st.
        // There must be at least one player.
        std::vector<int> all;
        for (const Months& player : _players) all.push_back(std::invoke(figure, player));
        std::ranges::sort(all);
        std::printf("%-48s %7d %7d %7d\n", what.c_str(), all.front(), all[all.size() / 2], all.back());
    }
    // Prints its complaint under the row printed last, so it belongs right after the row that it
    // judges. A broken rule is one fault, no matter how many players break it.
    void Require(const char* rule, auto holds) {
        int broken = std::ranges::count_if(_players, std::not_fn(holds));
        if (broken == 0) return;
        std::printf("    ^ not for %d: %s\n", broken, rule);
        ++faults;
    }
    int faults = 0;

private:
    std::vector<Months> _players;
};

int Report(const Habit& habit, std::vector<Months> players, const Configuration& config) {
    std::printf("\n%-48s %7s %7s %7s\n", habit.name, "least", "median", "most");
    // Read before the players are moved into the table, after which the list is no longer to be
    // used.
    const size_t arenas = players[0].arenaDays.size();
    Table table(std::move(players));
    if (habit.playsWithFriends) {
        table.Row("duels missed for want of a fee", &Months::duelsMissed);
        // Of 156 duels he may miss 7, as 140 is within 156, but not 8, which would make 160.
        table.Require("at most one in twenty", [](const Months& m) { return m.duelsMissed * 20 <= m.duels; });
    } else {
        table.Row("longest wait for coins, in free chests", &Months::longestShutOut);
        table.Require("at most one", [](const Months& m) { return m.longestShutOut <= 1; });
        table.Row("times that he had to wait", &Months::shutOuts);
    }
    table.Row("wins", &Months::wins);
    table.Row("wins without a free slot", &Months::chestsMissed);
    table.Require("at most half of the wins", [](const Months& m) { return m.chestsMissed * 2 <= m.wins; });
    table.Row("day of the first upgrade", &Months::firstUpgradeDay);
    table.Require("the first", [](const Months& m) { return m.firstUpgradeDay == 1; });
    for (size_t i = 1; i < arenas; ++i)
        table.Row(Concat("day of arena ", i + 1, ", never is ", never),
                  [&](const Months& months) { return months.arenaDays[i]; });
    table.Row("duels below his arena for want of coins", &Months::duelsBelowHisArena);
    table.Row("upgrades", &Months::upgrades);
    table.Row("most upgrades of one avatar", &Months::highestLevel);
    table.Row(Concat("avatars owned, of ", config.AvatarStats.AvatarStats.size()), &Months::avatars);
    table.Row("balls that arrived", &Months::balls);
    table.Row("claims of quest prizes", &Months::questPrizes);
    table.Row("coins at the end", &Months::coins);
    table.Row("coins for the next five upgrades", &Months::nextUpgrades);
    // Coins must stay worth having: he fails this once he could pay for all of the five cheapest
    // upgrades to come.
    table.Require("more than he has", [](const Months& m) { return m.coins < m.nextUpgrades; });
    table.Row("bucks at the end", &Months::bucks);
    return table.faults;
}

// A win and a defeat together never bring fewer trophies in a higher arena.
int CheckLadder(const Configuration& config) {
    // Starts at zero, so in the lowest arena, too, a win and a defeat together must not cost
    // trophies.
    int faults = 0, below = 0;
    for (const ArenaData& arena : config.ArenaConfig.ArenaData) {
        if (!arena.IsVisible) continue;
        // With +30 and -20 an arena brings 10 for both. If the next had +28 and -22, that would be
        // 6, and a fault.
        int both = arena.RatingWon - arena.RatingLost;
        std::printf("%s: +%d -%d, from %d trophies\n", arena.Id.c_str(), arena.RatingWon, arena.RatingLost,
                    arena.UnlockAtRating);
        if (both < below) faults += std::puts("    ^ fewer than below") >= 0;
        below = both;
    }
    return faults;
}
}  // namespace

int main(int count, char** arguments) {
    // At least one player, even for a text that is no number, since the tables need someone to
    // show.
    int players = count > 1 ? std::max(std::atoi(arguments[1]), 1) : 100;
    DateTime::SetRunClock([] { return 0.0; }, true);  // time passes only as it is skipped
    Configuration config(BesideProgram("content/data"));
    TestServer server;
    int faults = CheckLadder(config);
    for (const Habit& habit : habits) {
        std::vector<Months> group;
        for (int i = 0; i < players; ++i) {
            // The number of the player is his seed, so a run can be repeated, and player 3 has the
            // same seed under every habit. All share one server, whose clock runs on from one
            // player to the next, which is why Play notes its own beginning.
            group.push_back(Player(server, config, habit, i).Play());
            // The list of received messages would otherwise grow through the months of all
            // players.
            server.received.clear();
        }
        faults += Report(habit, std::move(group), config);
    }
    // Reduced to 0 or 1, because an exit status keeps only the low eight bits, and 256 faults
    // would read as none.
    return faults > 0;
}
