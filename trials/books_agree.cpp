// build/release/trial_books_agree [ACTIONS [SEED]]
// In every test run: 600
// A player does things at random while messages are lost at random, the host changes arenas, and now and then
// the game is reloaded. Unless a call was given up for good, all that the game has booked itself must be what
// the server then tells. No balance may ever be negative. The errors in the log are those of the lost and the
// refused calls.
#include <cstdio>
#include "backend/backend_client.h"
#include "backend/match_reports.h"
#include "base/file.h"
#include "base/random.h"
#include "config/init_data.h"
#include "core/game_state_manager.h"
#include "engine/app/app.h"
#include "engine/objects/object.h"
#include "engine/scenes/resources.h"
#include "profile/chests/brick_chest_system.h"
#include "profile/chests/chest_slots_system.h"
#include "profile/chests/free_chest_system.h"
#include "profile/items/base_item_set.h"
#include "profile/quest/daily_quest_observable.h"
#include "profile/shop/promotions_data.h"
#include "profile/shop/shop_data.h"
#include "profile/user_profile.h"
#include "profile/user_profile_data.h"
#include "profile/user_profile_inventory.h"
#include "profile/user_profile_statistics.h"
#include "pvp/duel_books.h"
#include "pvp/pvp_game_info.h"
#include "server/backend/account.h"
#include "server/storage/database.h"
#include "testing/game_driver.h"
#include "testing/host.h"
#include "testing/temporary_folder.h"
#include "testing/test_server.h"

namespace {
constexpr int faultChance = 12;      // percent of all messages
constexpr int reloadChance = 7;      // percent, after each action
constexpr int doubleTapChance = 15;  // percent
constexpr int hostChance = 8;        // percent, in each frame of a duel
constexpr double longFrame = 0.25;   // seconds; a lost message takes ten to be missed
// At a quarter second each, 4000 frames are 1000 seconds, room for many lost messages of ten
// seconds.
constexpr int mostFrames = 4000;     // of one action

using Books = std::map<std::string, std::string>;

template <class T>
T& AssetNamed(const char* asset) {
    return *Resources::FindAsset<T>(asset);
}

UserProfile& Profile() { return *UserProfile::Current(); }
UserProfileInventory& Inventory() { return *Profile().Inventory; }

// Turns all that is compared into text under a name, so that a reading from before a reload and
// one from after it can be compared entry by entry and printed as they are.
Books ReadBooks() {
    UserProfileData& data = *Profile().Data;
    Books books{{"balances", Concat(Inventory().SoftCurrency(), " ", Inventory().HardCurrency(), " ",
                                    Inventory().LifeCurrency())},
                {"slots", ToJson(data.ChestSlotsData)},
                {"free chest", ToJson(data.FreeChestData)},
                {"brick chest", Concat(AssetNamed<BrickChestSystem>("BrickChestSystem").Progress(), " ",
                                       data.BrickChestData->NextAvailableAt)},
                {"selected ball", Inventory().GetCurrentlySelectedBall()->ItemId()},
                {"selected avatar", Inventory().GetCurrentlySelectedAvatar()->ItemId()},
                {"last duel", data.GameQueue.empty() ? "" : ToJson(data.GameQueue.back())}};
    for (const auto& item : Profile().BaseItemSet->Items) {
        // The cast gives null for whatever is no avatar, and such an item is booked by its count
        // alone.
        auto* avatar = dynamic_cast<AvatarItem*>(item.get());
        books[item->ItemId()] = Concat(item->Count(), avatar ? Concat(" at level ", avatar->Level) : "");
    }
    using namespace PlayerStatisticName;
    for (const char* name :
         {TotalGames, TotalWins, TotalCoinsWon, Trophies, WinStreak, MaxRank, BricksDestroyed})
        books[name] = Profile().Statistics->TryGetStatistic(name)->String();
    for (const ArenaProgress& arena : data.ArenasProgress)  // only the server counts the wins in an arena
        books[arena.Id] = Concat(arena.Unlocked, " ", arena.RankingPoints, " in ", arena.GamesPlayed);
    return books;
}

// Play draws an action and lets it settle while messages get lost. ReloadAndCompare then reads the
// books, loads the game anew from the server and reads them again. All chance here comes from one
// seeded source, so an added or dropped draw changes everything that follows it.
class Trial : public Referable {
public:
    int faults = 0, changes = 0, compared = 0, givenUp = 0, disagreements = 0;

    Trial(TestServer& server, int seed) : _server(server), _chance(seed) {
        // The server keeps this function, which holds a pointer to the trial. The destructor takes
        // it back, as the server outlives the trial in Run.
        server.chooseFault = [this](const std::string&) { return ChooseFault(); };
        BackendClient::onConnectionLost.Add(this, [this](const auto&) { _wasGivenUp = true; });
        for (auto* onChanged :
             {&UserProfileInventory::onSoftCurrencyChanged, &UserProfileInventory::onHardCurrencyChanged})
            onChanged->Add(this, [this](int, int balance) {
                // Checked at every change, since a balance that dips below zero and recovers would
                // not show at the next comparison.
                if (balance < 0) Disagree(Concat("a balance is ", balance));
            });
        // No message is lost during the launch, because _losesMessages is still false.
        GameDriver::Launch();
        GameDriver::WaitForStartUp();
    }
    ~Trial() override { _server.chooseFault = {}; }

    void Play(int actions) {
        // An entry's repeats are its weight: of 18 entries four are duels, so about two actions in
        // nine are, while tapping a slot has two entries.
        static constexpr void (Trial::*all[])() = {
            &Trial::Duel,         &Trial::Duel,      &Trial::Duel,       &Trial::Duel,
            &Trial::Select,       &Trial::BuyItem,   &Trial::BuyChest,   &Trial::BuyBalls,
            &Trial::BuyOffer,     &Trial::Upgrade,   &Trial::TapSlot,    &Trial::TapSlot,
            &Trial::OpenForBucks, &Trial::FreeChest, &Trial::BrickChest, &Trial::Quest,
            &Trial::RunOutOfBall, &Trial::PassHours};
        for (_action = 1; _action <= actions; ++_action) {
            _losesMessages = true;
            (this->*all[_chance.Next(int(std::size(all)))])();
            // The calls of the action are still under way, and they too may be lost. Only once
            // they are settled do the losses stop, so that the reload and the comparison get
            // through.
            Settle();
            _losesMessages = false;
            // After a call was given up the books may differ, so the game is reloaded at once,
            // before further actions build on them. The last action always reloads, so that its
            // effects are compared too.
            if (_wasGivenUp || Happens(reloadChance) || _action == actions) ReloadAndCompare();
        }
    }

private:
    TestServer& _server;
    Random _chance;
    Host _host;
    int _action = 0;
    bool _losesMessages = false, _wasGivenUp = false, _isInDuel = false;

    bool Happens(int percent) { return _chance.Next(100) < percent; }
    int Taps() { return Happens(doubleTapChance) ? 2 : 1; }
    // The list must not be empty, as there would be no index to draw. The result refers into the
    // list, so with a list made on the spot it has to be copied or used within the same statement.
    template <class List>
    const auto& Any(const List& list) {
        return list.at(size_t(_chance.Next(int(list.size()))));
    }

    std::optional<Fault> ChooseFault() {
        // Outside an action this returns before a number is drawn. An empty result lets the
        // message through.
        if (!_losesMessages || !Happens(faultChance)) return {};
        ++faults;
        using enum Fault;
        // ErrorAfter stands twice among the six, so it comes with 4 percent of all messages and
        // each of the others with 2.
        return Any(std::vector{ErrorBefore, ErrorAfter, ErrorAfter, LostBefore, LostAfter, ScriptError});
    }

    void Disagree(const std::string& what) {
        ++disagreements;
        std::printf("At action %d: %s\n", _action, what.c_str());
    }

    // Runs at least one frame, then goes on until no call is pending and isDone agrees. Both are
    // needed for a duel, which has moments without a pending call before it is over.
    void Settle(const std::function<bool()>& isDone = [] { return true; }) {
        for (int frames = 0; frames == 0 || BackendClient::PendingCount() || !isDone(); ++frames) {
            if (frames > mostFrames) throw std::runtime_error(Concat("Action ", _action, " doesn't end"));
            // Arenas change only here, between two frames of a duel, so that its stakes can differ
            // from the arena's figures by the time it ends.
            if (_isInDuel && Happens(hostChance)) ChangeArena();
            App::Frame(longFrame);
        }
    }

    static void Reload() {
        GameStateManager::ReloadGame();
        GameDriver::WaitForStartUp();
    }

    // The order matters: the kept reports go out and are answered before the books are read, or
    // the server would book those duels only after the first reading.
    void ReloadAndCompare() {
        MatchReports::SendKept();  // of the duels that he has left
        Settle();
        Books booked = ReadBooks();
        Reload();
        // The flag is taken only after the reload, so a call given up while settling or reloading
        // excuses this comparison as well. Taking it also clears it for the next round.
        if (std::exchange(_wasGivenUp, false)) {
            ++givenUp;
        } else {
            ++compared;
            // Only names found in both readings are compared.
            for (const auto& [name, told] : ReadBooks())
                if (booked.contains(name) &&
                    booked[name] != told)  // the host may have opened that arena since
                    Disagree(Concat(name, " is ", booked[name], " in the game and ", told, " on the server"));
        }
        // He is rich for a while, and then poor again.
        if (Inventory().HardCurrency() > 10 || Happens(50)) return;
        _server.WithAccount(Profile().PlayFabId, [](Account& account) {
            account.AddBalance(CurrencyCode::Coins, 3000);
            account.AddBalance(CurrencyCode::Bucks, 400);
        });
        // The gift was booked on the server behind the game's back. Without this reload the next
        // comparison would find it as a disagreement.
        Reload();
    }

    // The first stays open, so that he can always play.
    void ChangeArena() {
        const size_t which = size_t(_chance.Next(5));
        _host.ChangeArena(
            _server,
            [&](ArenaData& arena) {
                switch (_chance.Next(4)) {
                    case 0: arena.EntryFee = _chance.Next(300); break;
                    case 1: arena.Prize = _chance.Next(600); break;
                    case 2: arena.Recovery = _chance.Next(100); break;
                    case 3: arena.IsEnabled = which == 0 || !arena.IsEnabled;
                }
            },
            which);
        ++changes;
    }

    // ---- What he does. Much of it is refused.

    void Duel() {
        // Shared with the books of the duel, which fill in the trophies and coins that
        // CompareResult reads from it afterwards.
        auto info = std::make_shared<PVPGameInfo>();
        const auto& arenas = AssetNamed<ArenaSet>("ArenaSet").Items;
        // Draws again until the arena is visible and, nine times in ten, unlocked. The tenth time
        // a locked one is let through, so that starts in locked arenas are tried as well.
        do info->Arena = Any(arenas);  // only the tutorial plays the hidden one
        while (!info->Arena->IsVisible() ||
               (!Profile().Data->ProgressIn(*info->Arena).Unlocked && Happens(90)));
        info->LocalPlayer = PlayerProps(Profile());
        info->RemotePlayer.PlayfabId = "BOT";
        using enum MatchResult;
        // Three of six entries are wins, two defeats and one a draw.
        info->LocalPlayerMatchResult = Any(std::vector{Win, Win, Win, Lose, Lose, Draw});

        auto* books = Object::Create("Duel")->Add<DuelBooks>();
        // The callbacks below hold references to these locals. Settle returns only once isOver is
        // set, so they are still alive when the answers come.
        bool isOver = false, isTold = false;
        _isInDuel = true;
        books->ReportStart(info, [&](bool mayBegin) {
            // When the start is refused, the right side is not evaluated and no number is drawn.
            isOver = !mayBegin || Happens(5);  // he closes the game in the versus screen
            if (isOver) return;
            books->OnBegun(true);
            // If he leaves here, no end is reported by this method. Such duels are what SendKept
            // is for before the next comparison.
            isOver = Happens(5);  // or in the duel
            if (!isOver)
                books->ReportEnd(info, _chance.Next(120), [&](bool answered) {
                    isOver = true;
                    // Without an answer there is no result to hold against the server's log, so
                    // CompareResult is skipped.
                    isTold = answered;
                });
        });
        Settle([&] { return isOver; });
        _isInDuel = false;
        if (isTold) CompareResult(books->StartTimeEpoch(), *info);
        books->object->DestroyNow();
    }

    // Finds the duel by account and start time, and holds what the player was shown against what
    // the server logged. The value() throws when there is no such duel, which ends the whole
    // trial.
    void CompareResult(int64_t start, const PVPGameInfo& shown) {
        _server.WithAccount(Profile().PlayFabId, [&](Account& account) {
            GameLog log;
            FromJson(
                account.Db()
                    .Text("SELECT log FROM duels WHERE account = ? AND started_at = ?", account.Row(), start)
                    .value(),
                log);
            // The coins are worked out from the stakes in the log and not from the arena as it is
            // now, since ChangeArena may have altered its fee or prize while the duel ran.
            const Arena arena(ArenaData{*log.Stakes});
            if (log.MatchResult != shown.LocalPlayerMatchResult || log.RankChange != shown.TrophiesChange ||
                CoinsFor(log.MatchResult, arena) != shown.CoinsBrought)
                Disagree(Concat("he reads ", shown.CoinsBrought, " coins, and the server has ", ToJson(log)));
        });
    }

    void Select() {
        CollectibleItem* item = Any(Profile().BaseItemSet->Balls);
        // Goes over to an avatar when the drawn ball is not owned, and otherwise in 30 of 100
        // cases.
        if (item->Count() == 0 || Happens(30)) item = Any(Profile().BaseItemSet->Avatars);
        if (item->Unlocked()) item->Select();
    }

    void BuyItem() {
        BaseItem& item = *Any(Profile().BaseItemSet->Items);
        // No frame runs between two taps, so the second comes before the game can have worked
        // through an answer to the first.
        for (int taps = Taps(); taps--;) AssetNamed<ShopData>("ShopData").Buy(item);
    }

    void BuyChest() {
        const Lootbox& chest = Any(AssetNamed<InitData>("InitData").Lootboxes.Lootboxes);
        for (int taps = Taps(); taps--;) AssetNamed<ShopData>("ShopData").Buy(&chest);
    }

    void BuyBalls() {
        BallItem& ball = *Any(Profile().BaseItemSet->Balls);
        // The amount is drawn anew for each tap, from 0 to 3, so buying none is tried too.
        for (int taps = Taps(); taps--;) Inventory().BuyBalls(ball, _chance.Next(4));
        Settle();
        if (ball.Count() > 0) ball.Select();
    }

    // Chests bring so many balls that one seldom runs out by chance.
    void RunOutOfBall() {
        BallItem& ball = *Any(Profile().BaseItemSet->Balls);
        // Needs a ball of which he has none. He buys one, selects it and plays with it. The second
        // round comes about only if the count is back at zero after that duel, and then he buys
        // and plays once more.
        for (int round = 0; round < 2 && ball.Count() == 0 && !_wasGivenUp; ++round) {
            Inventory().BuyBalls(ball, 1);
            Settle();
            // The purchase was refused or lost, so there is nothing to play with.
            if (ball.Count() == 0) return;
            ball.Select();
            Duel();
        }
    }

    void BuyOffer() {
        BasePromotion& offer = *Any(AssetNamed<PromotionsData>("PromotionsData").Promotions());
        offer.TryToStartPromotion();
        // Lets the start of the offer be answered first. The purchase is then tried whatever the
        // answer was.
        Settle();
        AssetNamed<ShopData>("ShopData").Buy(offer);
    }

    void Upgrade() {
        const auto& avatars = Profile().BaseItemSet->Avatars;
        auto ready = std::ranges::find_if(avatars, &AvatarItem::IsUpgradeable);
        // The check against end() comes first, as there may be no avatar that is ready. Otherwise
        // the ready one is taken in 70 of 100 cases, and else any, which may well be refused.
        AvatarItem& avatar = ready != avatars.end() && Happens(70) ? **ready : *Any(avatars);
        for (int taps = Taps(); taps--;) Inventory().UpgradeAvatar(avatar);
    }

    ChestSlotViewModel& AnySlot() {
        return *Any(AssetNamed<ChestSlotsSystem>("ChestSlotsSystem").ChestSlotViewModel());
    }

    void TapSlot() {
        ChestSlotViewModel& slot = AnySlot();
        // The state is read again for each tap, so a second tap claims if the first has already
        // changed it, and else starts the opening again.
        for (int taps = Taps(); taps--;)
            slot.State() == ChestSlotViewModel::SlotState::Locked ? slot.StartOpening() : slot.Claim();
    }

    void OpenForBucks() {
        ChestSlotViewModel& slot = AnySlot();
        for (int taps = Taps(); taps--;) slot.InstantOpenWithHC();
    }

    void FreeChest() {
        auto& chest = AssetNamed<FreeChestSystem>("FreeChestSystem");
        chest.Refresh();
        chest.ClaimChest();
    }

    void BrickChest() {
        for (int taps = Taps(); taps--;) AssetNamed<BrickChestSystem>("BrickChestSystem").ClaimChest();
    }

    void Quest() {
        DailyQuestObservable* quest = Object::Create("Quest")->Add<DailyQuestObservable>();
        // Gives the quest time to load. Its subquests may still be missing after that, hence the
        // check of the count before one is drawn.
        Settle();
        if (quest->Subquests.Count() && Happens(30)) Any(quest->Subquests.ToArray())->DoReroll();
        for (int taps = Taps(); taps--;) quest->ClaimReward();
        // The answers to the claims must arrive before the object that asked for them is
        // destroyed.
        Settle();
        quest->object->DestroyNow();
    }

    // Moves the clock ahead by 0 to 539 minutes, just under nine hours, and never back.
    void PassHours() { DateTime::SetClock(DateTime::UtcNow().AddMinutes(_chance.Next(9 * 60)), {}); }
};

// One seed feeds both the server and the trial. The server is declared first, so the trial is
// destroyed before it and can still take its fault function back.
int Run(int actions, int seed) {
    TestServer server({.seed = seed});
    server.ServeGame();
    Trial trial(server, seed);
    trial.Play(actions);
    UserProfileStatistics& statistics = *Profile().Statistics;
    std::printf("%d actions, %zu messages, %d of them failed; %d duels, %d changed arenas, %d trophies.\n",
                actions, server.received.size(), trial.faults, statistics.TotalGames(), trial.changes,
                statistics.Trophies());
    std::printf("%d reloads compared, %d not for a call given up; %d disagreements.\n", trial.compared,
                trial.givenUp, trial.disagreements);
    // A run without a single comparison has shown nothing, so it fails too.
    return trial.disagreements == 0 && trial.compared > 0 ? 0 : 1;
}
}  // namespace

int main(int count, char** arguments) {
    TemporaryFolder folder;
    App::Start({.headless = true,
                .contentFolder = BesideProgram("content"),
                .dataFolder = folder.path + "/data",
                .cacheFolder = folder.path + "/cache"});
    int result = 1;
    try {
        // A text that is no number counts as 0. With 0 actions nothing is compared, and the trial
        // fails.
        result = Run(count > 1 ? std::atoi(arguments[1]) : 5000, count > 2 ? std::atoi(arguments[2]) : 1);
    } catch (const std::exception& error) {
        std::printf("%s\n", error.what());
    }
    App::Stop();
    return result;
}
