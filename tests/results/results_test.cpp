/*
 * Plays duels in a running game against a test server and reads off the screen what comes before,
 * during and after them: the search and its stakes, chat, lost lines, rewards and the rematch. As
 * a rule a test starts in the menu, begins a duel, ends it with a chosen result, and then taps and
 * looks for things by their path or their text. What is shown is held against the profile in the
 * game, the account on the server or the count of StartGame calls.
 */
#include "backend/backend_client.h"
#include "core/game_state.h"
#include "core/sound/sound_manager.h"
#include "engine/audio/audio_source.h"
#include "match/aiming/drag_handler.h"
#include "match/player_controller.h"
#include "profile/user_profile_data.h"
#include "profile/user_profile_statistics.h"
#include "protocol/player/record_keys.h"
#include "pvp/game_pvp_game_state.h"
#include "pvp/network_game_controller.h"
#include "pvp/online/game_chat.h"
#include "pvp/online/reconnect.h"
#include "screens/duel/ui_pvp_settings_popup.h"
#include "screens/social_network/facebook_login_popup.h"
#include "testing/host.h"
#include "testing/log_listener.h"
#include "tests/results/around_duels_test.h"
#include "ui/framework/loading_throbber.h"

namespace {
class Results : public AroundDuels {
protected:
    // sizeof counts the closing null of the literal, so 11 characters are dropped: the 10 of the
    // tag and the one after it. A tag, a space and "40" give 40.
    static int CoinsOf(const std::string& side) {  // -1: none are shown
        const std::string path = Concat("Results/", side, "/Card/Coins");
        return Sees(path) ? std::stoi(TextOf(path).substr(sizeof "<sprite=0>")) : -1;
    }
    // Writes slots 0 to 3 straight into the account on the server. It doesn't touch the profile in
    // the running game, and a second call just writes the same row again.
    void FillChestSlots() {
        server->WithAccount(UserProfile::Current()->PlayFabId, [](Account& account) {
            std::vector<ChestSlotData> row;
            for (int slot = 0; slot < 4; ++slot) row.push_back({slot, "Chest_Silver", 1, 0});
            account.SetRecord(PlayerDataType::ChestSlotsData, row);
        });
    }
};
using testing::ElementsAre;
using testing::EndsWith;

TEST_F(Results, EachResultHandsOutItsOwnRewardsAndLeadsToARematch) {
    struct Case {
        MatchResult result;
        const char *ribbon, *speaker;
        int trophies, ownCoins, otherCoins;
        bool hasRoomForChest = true;
    };
    const char* noRoom = "You have no room for another chest.";
    StartInMenu();
    const Arena& arena = FirstArena();
    // The trophies add up from duel to duel. If a win brought 20 and a defeat took 10, the cards
    // would show 20, 10, 10 after the draw, 30 after the second win, and 30 again.
    const int won = arena.TrophiesWon(), left = won - arena.TrophiesLost(), wonAgain = left + won;
    const Case cases[] = {
        {MatchResult::Win, "Victory", "Results/PlayerSays/Root", won, arena.Prize(), -1},
        {MatchResult::Lose, "Defeat", "Results/OpponentSays/Root", left, -1, arena.Prize()},
        {MatchResult::Draw, "Draw", nullptr, left, arena.EntryFee(), arena.EntryFee()},
        {MatchResult::Win, "Victory", "Results/PlayerSays/Root", wonAgain, arena.Prize(), -1, false},
        {MatchResult::Draw, "Draw", nullptr, wonAgain, arena.EntryFee(), arena.EntryFee(), false}};
    BeginDuel();
    // Only the first duel is begun from the menu. Each later one is the rematch asked for at the
    // end of the round before, so the rows can't change places without new trophy figures.
    for (const Case& each : cases) {
        SCOPED_TRACE(each.ribbon);
        if (!each.hasRoomForChest) FillChestSlots();
        EndDuel(each.result);
        EXPECT_FALSE(Sees("Results/Pot") || Sees("Results/Chest") || Sees(noRoom) || Sees("Results/Mark"));
        Skip(1.8);
        EXPECT_TRUE(Sees(each.ribbon));
        EXPECT_EQ(UIFacebookLoginPopupDM::LastMatchWasWon, each.result == MatchResult::Win);
        // After a draw neither side speaks, so there must be no plate at all.
        EXPECT_TRUE(each.speaker ? Sees(each.speaker) : !Sees("Root/Plate"));
        SkipTo("Results/Rematch");
        EXPECT_EQ(TextOf("Results/Player/Card/Trophies"), std::to_string(each.trophies));
        EXPECT_EQ(CoinsOf("Player"), each.ownCoins);
        EXPECT_EQ(CoinsOf("Opponent"), each.otherCoins);
        Skip(3);  // longer than a floating text
        const bool hasWon = each.result == MatchResult::Win;
        EXPECT_EQ(Sees("Results/Chest/Picture"), hasWon && each.hasRoomForChest);
        EXPECT_EQ(Sees(noRoom), hasWon && !each.hasRoomForChest);
        // Kept for the end of the round, where the rematch must show the same figure for the
        // opponent. It would differ if he came with the trophies he had before this duel.
        const std::string opponents = TextOf("Results/Opponent/Card/Trophies");

        Tap("Results/Rematch");
        WaitFor("Take this ball");
        EXPECT_TRUE(Sees("QuitResults")) << "opening the chooser asks for nothing yet";
        Tap("Take this ball");
        EXPECT_FALSE(Sees("QuitResults"));
        Skip(2.5);
        // The prize is already in the pot before the duel is on screen. The space in front keeps
        // 40 from passing for the end of 140.
        EXPECT_THAT(TextOf("Results/Pot"), EndsWith(Concat(" ", arena.Prize())));
        SkipTo("Match/Player");
        Skip(1.5);
        int health = Duel()->LocalPlayerController()->MaxHealth();
        EXPECT_EQ(TextOf("Match/Player/Health/Label"), Concat(health, "/", health));
        EXPECT_TRUE(DragHandler::InputEnabled);
        EXPECT_EQ(ToText(Duel()->PvpGameInfo()->RemotePlayer.Trophies), opponents);
    }
    // One start from the menu and one rematch for each of the five rows.
    EXPECT_EQ(server->Count("StartGame"), 6);
}

// Which need not be the two fees.
TEST_F(Results, TheWinnerIsSeenToGetThePrizeThatIsBooked) {
    StartInMenu();
    Host host;
    for (int prize : {0, 120})
        for (MatchResult result : {MatchResult::Win, MatchResult::Lose}) {
            SCOPED_TRACE(Concat(prize, " coins, ", int(result)));
            // The change is made on the server, so the game has to reload before it plays for the
            // new prize.
            host.ChangeArena(*server, [&](ArenaData& arena) { arena.Prize = prize; });
            Reload();
            const bool hasWon = result == MatchResult::Win;
            // Read before the duel begins, because the fee is gone by the time it ends.
            const int coins = Inventory().SoftCurrency();
            BeginDuel();
            EndDuel(result);
            SkipTo("Results/Rematch");
            // A prize of 0 must show no coins at all, which CoinsOf reports as -1, rather than a
            // nought.
            EXPECT_EQ(CoinsOf(hasWon ? "Player" : "Opponent"), prize > 0 ? prize : -1);
            EXPECT_EQ(CoinsOf(hasWon ? "Opponent" : "Player"), -1);
            // With 200 coins, a fee of 50 and a prize of 120, the winner would have 270 and the
            // loser 150.
            EXPECT_EQ(Inventory().SoftCurrency(), coins - FirstArena().EntryFee() + (hasWon ? prize : 0));
        }
}

TEST_F(Results, ASurrenderOffersNoRematchAndLeavesCoinsToRecover) {
    StartInMenu();
    BeginDuel();
    Duel()->Surrender();
    SkipTo("Results/Continue");
    EXPECT_FALSE(Sees("Results/Rematch"));
    Tap("Continue");
    WaitForMenu();
    EXPECT_EQ(GameStateManager::GetState<GamePVPGameState>()->CoinsAvailableForRecovery,
              FirstArena().Recovery());
}

TEST_F(Results, NoneIsLostWithTheLineAndNobodyEscapesADefeat) {
    struct Case {
        MatchResult result;
        int coins, trophies;
    };
    StartInMenu();
    const Arena& arena = FirstArena();
    // These are net changes over a whole duel, fee included: a win leaves him one fee richer, a
    // draw gives his own back, and a defeat costs it.
    const Case cases[] = {{MatchResult::Win, arena.EntryFee(), arena.TrophiesWon()},
                          {MatchResult::Draw, 0, 0},
                          {MatchResult::Lose, -arena.EntryFee(), -arena.TrophiesLost()}};
    int coins = Inventory().SoftCurrency(), trophies = 0;
    for (const Case& each : cases) {
        SCOPED_TRACE(int(each.result));
        BeginDuel();
        // The server must be gone before the duel ends, so that the result can't be booked there
        // at once.
        server->Kill();
        Duel()->EndWith(each.result);
        Tap("LostConnectionPopup/Window/Content/Button");
        WaitForMenu();
        TakeErrors();
        // The totals are carried on inside the expectations, which evaluate their arguments once.
        // Each round is thus measured from what the one before it should have left.
        EXPECT_EQ(Inventory().SoftCurrency(), coins += each.coins);
        EXPECT_EQ(UserProfile::Current()->Statistics->Trophies(), trophies += each.trophies);
    }
    // Each of the three duels has left an entry, the draw included, though it changed no balance.
    EXPECT_EQ(UserProfile::Current()->Data->GameQueue.size(), 3u);
}

TEST_F(Results, AWinShowsAsSoonAsTheServerIsBackUnlessAnotherCallStillLacksItsAnswer) {
    StartInMenu();
    for (bool isAllRepeated : {true, false}) {
        SCOPED_TRACE(isAllRepeated);
        BeginDuel();
        server->Kill();
        // This makes another call while the server is down. It is the one that still lacks its
        // answer when the result comes through.
        if (!isAllRepeated) UserProfile::SetTester();
        Duel()->EndWith(MatchResult::Win);
        SkipTo("No connection");
        Skip(10);
        EXPECT_TRUE(Sees("No connection"));
        server->Restart();
        SkipTo("Victory");
        Wait(1);
        // The victory shows in both rounds, but the notice may go only when nothing else is
        // waiting: seen must be the opposite of isAllRepeated.
        EXPECT_NE(Sees("No connection"), isAllRepeated);
        Reload();
        TakeErrors();
    }
}

TEST_F(Results, APlayerWithoutTheFeeIsOfferedCoins) {
    StartWith([](Account& account) {
        // He has exactly one fee, so the lost duel leaves him with 0 coins and the rematch can't
        // be paid.
        SetBalance(account, "SC", FirstArena().EntryFee()), SetBalance(account, "HC", 10);
    });
    BeginDuel();
    EndDuel(MatchResult::Lose);
    SkipTo("Results/Rematch");
    // The offer hides the results while it is open. They must come back whether he closes it
    // himself or something else closes all popups.
    for (bool isClosedByOthers : {false, true}) {
        Tap("Results/Rematch");
        WaitFor("Out of coins");
        EXPECT_FALSE(Sees("Defeat"));
        isClosedByOthers ? UIPopupGroup::CloseAll() : Tap("BuyGold/Window/Close");
        WaitFor("Defeat");
        Wait(1);
    }
    Tap("Results/Rematch");
    Tap("BuyGold/Window/Content/Buy");
    WaitUntil([] { return CanTap("Take this ball"); });
    // The pack brings 400 coins for his 10 bucks. Opening the chooser takes no fee, so the 400 are
    // still whole here.
    EXPECT_EQ(Inventory().SoftCurrency(), 400);
    EXPECT_EQ(Inventory().HardCurrency(), 0);
}

TEST_F(Results, TheOfferedCoinsPayTheFeeOrHeReadsThatNoneDo) {
    // The rows pin the fee of arena 2 to 600: 200 coins and the pack of 400 just reach it, while
    // 199 make 599 and call for the pack of 1,300, hence 1499. With 50 coins the small pack gives
    // only 450, and 29 bucks don't buy the larger one, so he keeps his 50.
    struct Case {
        const char* name;
        int arena, coins, bucks;
        const char* pack;
        int coinsAfter;
    } cases[] = {{"the first pack is enough", 2, 200, 10, "400", 600},
                 {"the first one isn't", 2, 199, 30, "1,300", 1499},
                 {"he can pay only the first one", 2, 50, 29, "1,300", 50},
                 {"the dearest arena", 4, 0, 80, "3,600", 3600}};
    StartInMenu();
    for (const Case& each : cases) {
        SCOPED_TRACE(each.name);
        server->WithAccount(UserProfile::Current()->PlayFabId, [&](Account& account) {
            // The fee is added on top because the lost duel takes it away again, which leaves him
            // with each.coins at the results.
            SetBalance(account, "SC", each.coins + FirstArena().EntryFee());
            SetBalance(account, "HC", each.bucks);
        });
        Reload();
        BeginDuel();
        EndDuel(MatchResult::Lose);
        SkipTo("Results/Rematch");
        // The duel was played in the first arena. Only the rematch is priced by this one, so it
        // has to be put in after the results are up and before the tap.
        Duel()->PvpGameInfo()->Arena =
            Resources::FindAsset<ArenaSet>("ArenaSet")->Items.at(size_t(each.arena));
        Tap("Results/Rematch");
        WaitFor("Out of coins");
        EXPECT_THAT(TextOf("BuyGold/Window/Content/Amount"), EndsWith(each.pack));
        const bool isOffered = each.coinsAfter != each.coins;
        EXPECT_EQ(Sees("You can't pay the entry fee. Top up for the rematch?"), isOffered);
        EXPECT_EQ(Sees("You can't afford the entry fee, nor a pack that covers it."), !isOffered);
        Tap("BuyGold/Window/Content/Buy");
        // The same button buys the pack or, when none will do, leads to where only Continue is
        // left.
        WaitUntil([&] { return CanTap(isOffered ? "Take this ball" : "Results/Continue"); });
        EXPECT_EQ(Inventory().SoftCurrency(), each.coinsAfter);
        // When he has bought, his bucks must have changed. By how much isn't checked here.
        EXPECT_EQ(Inventory().HardCurrency() == each.bucks, !isOffered);
    }
}

// Its button costs the fee, so it must not come up under the taps of one who only wants to get on.
TEST_F(Results, WhoeverTapsOnAfterRematchIsLeftWithTheChoiceOfTheBall) {
    StartInMenu();
    BeginDuel();
    EndDuel(MatchResult::Lose);
    SkipTo("Results/Rematch");
    // The place is kept because the later taps must land there whatever has come up in the
    // meantime.
    const Vector2 place = PlaceOf(Find("Results/Rematch"));
    // The taps fall at 0, 0.3, 0.9 and 1.5 s. The first opens the chooser, and the other three
    // must hit nothing in it that picks a ball.
    for (double pause : {0.3, 0.6, 0.6, 1.0}) {
        TapAt(place);
        Wait(pause);
    }
    EXPECT_TRUE(CanTap("Take this ball"));
}

TEST_F(Results, NoRematchBeginsUntilTheFeeIsThere) {
    StartWith([](Account& account) {
        SetBalance(account, "SC", FirstArena().EntryFee()), SetBalance(account, "HC", 10);
    });
    BeginDuel();
    EndDuel(MatchResult::Lose);
    SkipTo("Results/Rematch");
    Tap("Results/Rematch");
    // The first purchase fails, which must leave the offer open for another try, with one error
    // and no chooser.
    server->Fail("PurchaseItem", Fault::ScriptError);
    Tap("BuyGold/Window/Content/Buy");
    Wait(1);
    EXPECT_FALSE(Sees("Take this ball"));
    EXPECT_EQ(TakeErrors().size(), 1u);

    Tap("BuyGold/Window/Content/Buy");
    WaitUntil([] { return CanTap("Take this ball"); });
    // The chooser is already open when the coins fall one short, so the fee has to be checked
    // again at the tap on the ball, and not just when Rematch is tapped.
    Inventory().SetSoftCurrency(FirstArena().EntryFee() - 1);  // as after buying balls
    Tap("Take this ball");
    WaitFor("Out of coins");
    EXPECT_EQ(server->Count("StartGame"), 1);
}

TEST_F(Results, WhoHasPlayedElsewhereSinceReadsHisCoinsBeforeARematch) {
    StartInMenu();
    BeginDuel();
    EndDuel(MatchResult::Win);
    SkipTo("Results/Rematch");
    // From here on the tap on Rematch must bring up Continue, which takes him to the menu.
    BackendClient::SetOutdated();
    Tap("Results/Rematch");
    Tap("Results/Continue");
    WaitForMenu();
}

// One moment at which the rematch becomes impossible: the coins he has then, the buttons he has
// tapped by then, and the event that is raised. The event also decides which message he must read.
struct Leaving {
    const char* name;
    int coins;
    std::vector<const char*> taps;
    Event<>* how;
};
// GoogleTest prints a failing parameter through this, so the log gives its name instead of its
// bytes.
void PrintTo(const Leaving& leaving, std::ostream* out) { *out << leaving.name; }
class WithoutOpponent : public AroundDuels, public testing::WithParamInterface<Leaving> {};

TEST_P(WithoutOpponent, OnlyTheWayHomeIsLeft) {
    StartInMenu();
    BeginDuel();
    EndDuel(MatchResult::Draw);
    Inventory().SetSoftCurrency(GetParam().coins);
    // Each tap waits 6 s for the rewards to pass. With no taps the event comes half a second after
    // the end, in the middle of them.
    for (const char* button : GetParam().taps) Skip(6), Tap(button);
    Skip(0.5);
    GetParam().how->Raise();
    const bool isOwnLine = GetParam().how == &NetworkGameController::onConnectionLost;
    WaitFor(isOwnLine ? "Your connection is down, so there is no rematch." : "Gotta go!");
    EXPECT_NE(Sees("Gotta go!"), isOwnLine);
    SkipTo("Results/Continue");
    Skip(1);
    // Whatever was open at that moment, the chooser or the offer of coins, must be closed too.
    EXPECT_FALSE(Sees("Results/Rematch") || Sees("Take this ball") || Sees("Out of coins"));
    EXPECT_TRUE(Sees("Draw"));
    EXPECT_TRUE(CanTap("Continue"));
}
// With 50 coins the tap on Rematch opens the chooser, with 0 the offer of coins.
INSTANTIATE_TEST_SUITE_P(
    Results, WithoutOpponent,
    testing::Values(
        Leaving{"DuringTheRewards", 50, {}, &NetworkGameController::onSecondPlayerQuit},
        Leaving{"AtTheChooser", 50, {"Results/Rematch"}, &NetworkGameController::onConnectionLost},
        Leaving{"AtTheCoins", 0, {"Results/Rematch"}, &NetworkGameController::onSecondPlayerQuit}));

using Search = AroundDuels;

TEST_F(Search, ShowsWhoIsFoundAndTheStakes) {
    StartInMenu();
    OpenArenas();
    Tap(firstCard);
    WaitFor("Finding<br>opponent...");
    SkipTo("Search/Pot");
    Skip(1.9);
    EXPECT_EQ(TextOf("Search/Opponent/Card/Well/NameLabel"), Duel()->PvpGameInfo()->RemotePlayer.Name);
    WaitUntil([] { return TextOf("Search/Pot").ends_with(Concat(" ", FirstArena().Prize())); },
              "both fees in the pot", 0.5);
    // Once an opponent is found there is no way out of the search, and its sound has stopped.
    EXPECT_FALSE(Sees("QuitSearch"));
    EXPECT_FALSE(SoundManager::Instance()->LoopAudioSource()->clip);
}

// What the host does to the arena, and the text the player must then find in the menu.
struct Change {
    const char* name;
    std::function<void(ArenaData&)> make;
    const char* why;  // no duel begins
};
void PrintTo(const Change& change, std::ostream* out) { *out << change.name; }
class ChangedArena : public AroundDuels, public testing::WithParamInterface<Change> {};

// The host changes it when the game has shown its stakes, and nobody has paid.
TEST_P(ChangedArena, LeadsHomeForNothingAndTheMenuSaysWhy) {
    // A streak of 3 is set so that the test can tell an untouched streak from one that was reset.
    StartWith([](Account& account) { account.SetStatistic(PlayerStatisticName::WinStreak, 3); });
    const int coins = Inventory().SoftCurrency();
    OpenArenas();
    Tap(firstCard);
    SkipTo("Search/Pot");
    Host host;
    host.ChangeArena(*server, GetParam().make);
    WaitForMenu();
    WaitFor(GetParam().why, 20);
    EXPECT_FALSE(BackendClient::IsOutdated()) << "he reads it over the new figures";
    EXPECT_EQ(Inventory().SoftCurrency(), coins);
    EXPECT_EQ(UserProfile::Current()->Statistics->WinStreak(), 3);
    TakeErrors();
}
// A fee beyond his means and a closed arena lead to the same message. Only a changed prize has its
// own. The empty first argument leaves the tests without a prefix.
INSTANTIATE_TEST_SUITE_P(
    , ChangedArena,
    testing::Values(Change{"ItsPrize", [](ArenaData& arena) { arena.Prize *= 3; },
                           "The arena's stakes have changed, so your duel didn't begin."},
                    Change{"ItsFeeIsTooHigh", [](ArenaData& arena) { arena.EntryFee = 1'000'000; },
                           "The arena isn't open to you any more, so your duel didn't begin."},
                    Change{"ItIsClosed", [](ArenaData& arena) { arena.IsEnabled = false; },
                           "The arena isn't open to you any more, so your duel didn't begin."}));

TEST_F(Search, CanBeLeftForNothing) {
    StartInMenu();
    AudioSource& loop = *SoundManager::Instance()->LoopAudioSource();
    // The clip is compared by its address: the search must play another one, leaving must silence
    // it, and the menu must bring this very one back.
    const AudioClip* music = loop.clip;
    OpenArenas();
    Tap(firstCard);
    WaitFor("Finding<br>opponent...");
    EXPECT_TRUE(loop.clip && loop.clip != music);
    Tap("QuitSearch");
    EXPECT_FALSE(loop.clip);
    WaitForMenu();
    EXPECT_EQ(loop.clip, music);
    EXPECT_EQ(server->Count("StartGame"), 0);
}

using Chat = AroundDuels;

TEST_F(Chat, SaysWhatIsPickedAndShowsWhatArrives) {
    std::vector<std::string> sent;
    GameChat::onMessageSelected.Add(&listener,
                                    [&](const GameChat::Message& said) { sent.push_back(said.MessageId); });
    StartInMenu();
    BeginDuel();
    Tap("Match/Chat/Open");
    Wait(0.5);
    Tap("Faces/EMOTE_COOL");
    WaitFor("Match/PlayerSays/Root/Plate/Icon");
    Wait(0.5);
    EXPECT_FALSE(Sees("Chat/Sheet"));

    // The second message comes 1 s after the first and takes over its bubble. It still shows 1.3 s
    // later and is gone at 1.6, so it has its full time and isn't cut short by the end of the
    // first.
    GameChat::onMessageRecieved({"EMOTE_SAD"});
    Wait(1);
    GameChat::onMessageRecieved({"CHAT_OOPS"});
    Wait(1.3);
    EXPECT_EQ(TextOf("Match/OpponentSays/Root"), "Oops…");
    EXPECT_FALSE(Sees("Match/OpponentSays/Root/Plate/Icon"));
    Wait(0.3);
    EXPECT_FALSE(Sees("Match/OpponentSays/Root"));

    EndDuel(MatchResult::Draw);
    Tap("Results/Chat/Open");
    Wait(0.5);
    Tap("Well played!");
    WaitFor("Results/PlayerSays/Root/Plate/Text");
    // Only what he picked himself is here, in that order. The two messages that arrived must not
    // be reported as said.
    EXPECT_THAT(sent, ElementsAre("EMOTE_COOL", "CHAT_WELLPLAYED"));
}

TEST_F(Chat, ADoubleClickOpensItAndSaysNothing) {
    GameChat::onMessageSelected.Add(&listener,
                                    [](const GameChat::Message& said) { ADD_FAILURE() << said.MessageId; });
    StartInMenu();
    BeginDuel();
    // The second click may land while the sheet is still opening. At each of these gaps it must
    // neither close the sheet nor pick a phrase.
    for (double seconds : {0.1, 0.25, 0.35}) {
        DoubleTap("Match/Chat/Open", seconds);
        Wait(0.5);
        EXPECT_TRUE(Sees("Match/Chat/Sheet")) << seconds << " s between the clicks";
        Tap("Match/Chat/Sheet/Outside");
        Wait(0.5);
        EXPECT_FALSE(Sees("Match/Chat/Sheet"));
    }
    EndDuel(MatchResult::Draw);
    DoubleTap("Results/Chat/Open", 0.3);  // by then a phrase passes under the finger
    Wait(0.5);
    EXPECT_TRUE(Sees("Results/Chat/Sheet"));
}

using LineDown = AroundDuels;

TEST_F(LineDown, ThePopupSaysWhoseItIsAndGoesWhenPlayGoesOn) {
    using Reconnect = GameplayStateReconnect;
    StartInMenu();
    BeginDuel();
    LogListener log;
    Tap("Match/Settings");
    Reconnect::onDisconnected();
    WaitFor("You are offline");
    // The seconds are rounded half to even: 13.5 shows 14, but 12.5 shows 12. At the full
    // ReconnectTime no number is shown.
    for (auto [seconds, text] : {std::pair(13.5f, "Reconnecting… [14]"),
                                 {12.5f, "Reconnecting… [12]"},
                                 {Reconnect::ReconnectTime, "Reconnecting…"}}) {
        Reconnect::onDisconnectedTimer(seconds);
        EXPECT_TRUE(Sees(text));
    }
    Reconnect::onOpponentDisconnected();
    WaitFor("Opponent offline");
    UIPopupGroup::Open(std::make_shared<UIPVPSettingsPopupDM>());  // it is covered when he comes back
    Reconnect::onOpponentReconnected();
    Tap("Play on");
    Wait(1);
    EXPECT_FALSE(UIPopupGroup::IsPopupOpen());
    // The lines must match to the letter, missing space included. Others may stand among them, in
    // any order.
    EXPECT_THAT(log.lines,
                testing::IsSupersetOf({"Open popup UIReconnectPopup with UIReconnectPopupDM",
                                       "Open popup UIOpponentReconnectPopup with UIOpponentReconnectPopupDM",
                                       "Reconnected hide popupTrue"}));

    Reconnect::onOpponentDisconnected();
    Tap("OpponentReconnect/Window/Content/Surrender");
    EXPECT_EQ(Duel()->PvpGameInfo()->PlayerQuitReason, PlayerQuitReason::Surrendered);
    EXPECT_FALSE(UIPopupGroup::IsPopupOpen());
}

TEST_F(LineDown, NothingOfADuelIsOfferedWhileItsEndIsBooked) {
    StartInMenu();
    BeginDuel();
    // The booking takes 5 s, which leaves time to look twice: after 1 s the throbber must still be
    // hidden, after 4 s it must be up. The back button may open nothing either time.
    server->Delay("EndGame", 5);
    GameplayStateReconnect::onDisconnected();
    WaitFor("You are offline");
    Duel()->DisconnectAndEndGame(MatchResult::Lose, PlayerQuitReason::Disconnected);
    Wait(1);
    EXPECT_FALSE(Sees("You are offline"));
    EXPECT_FALSE(GlobalLoadingThrobber::IsShown()) << "it covers who has won";
    GameState::OnBackButtonPressed();
    EXPECT_FALSE(UIPopupGroup::IsPopupOpen());
    Wait(3);
    EXPECT_TRUE(GlobalLoadingThrobber::IsShown());
    GameState::OnBackButtonPressed();
    EXPECT_FALSE(UIPopupGroup::IsPopupOpen());
    WaitFor("Defeat");
    EXPECT_FALSE(GlobalLoadingThrobber::IsShown());
}

TEST_F(LineDown, ADuelWhoseEndIsBookedCanBeReloadedBeforeItIsCovered) {
    StartInMenu();
    BeginDuel();
    // With the answer 5 s away, the reload at 0.45 s surely falls between the end of the duel and
    // its booking.
    server->Delay("EndGame", 5);
    Duel()->EndWith(MatchResult::Lose);
    Wait(0.45);
    GameStateManager::ReloadGame();  // and no error
    WaitForMenu();
}
}  // namespace
