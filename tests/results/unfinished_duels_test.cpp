/*
 * Plays duels between two games on one test server, disturbs them and checks that both players end
 * up with the right books. ExpectEnds leads: it lets both games run Player::Play up to an agreed
 * place, has the case's mishap happen there and then lets them run to their end. The test tells
 * the games orders, such as who closes, and the games note what they saw, what the menu told them
 * and their books. NoticeOf works out from the first and the last which notice was due. The tests
 * against the bot need no second game and read the profile directly.
 */
#include <gmock/gmock.h>
#include "config/arena_set.h"
#include "engine/scenes/resources.h"
#include "profile/user_profile.h"
#include "profile/user_profile_data.h"
#include "profile/user_profile_inventory.h"
#include "profile/user_profile_statistics.h"
#include "pvp/gameplay_controller_pvp.h"
#include "server/economy/arenas.h"
#include "server/economy/economy_config.h"
#include "testing/duel_driver.h"
#include "testing/game_driver.h"
#include "testing/host.h"
#include "testing/record_of.h"
#include "testing/test_server.h"
#include "testing/two_games.h"
#include "tests/results/around_duels_test.h"

namespace {
constexpr int trophies = 50, streak = 3;  // of both players before the duel
constexpr const char* tryAgain = "LostConnectionPopup/Window/Content/Button";
constexpr const char* giveUp = "OpponentReconnect/Window/Content/Surrender";
constexpr const char* notice = "FloatingText/Plate/Text";

// Trophies stand in two places, the statistic and the ranking points of the first arena. Both get
// the same number, so that the account agrees with itself.
void GiveTrophies(Account& account) {
    account.SetStatistic(PlayerStatisticName::Trophies, trophies);
    account.SetStatistic(PlayerStatisticName::WinStreak, streak);
    auto arenas = ArenasOf(account);
    arenas.at(0).RankingPoints = trophies;
    account.SetRecord(PlayerDataType::ArenasProgress, arenas);
}

// What each of the two games does. It takes its orders from TwoGames::Told and leaves its findings
// with TwoGames::Note, so it needs no access to the test's own variables.
struct Player : GameDriver {
    static UserProfile& Profile() { return *UserProfile::Current(); }
    static void LogIn() {
        Launch();
        WaitForMenu();
    }

    // A list is a text of seat digits, such as "01" for both players. An empty one names nobody.
    static bool IsIn(const char* list, int seat) {
        return TwoGames::Told(list).find(ToText(seat)) != std::string::npos;
    }

    // As the screen leads him, unless he closes his game before. Answers whether it has told him an end.
    static bool GoHome(int seat) {
        bool hasSeenEnd = false;
        // The button "Duel!" stands for the menu. Until it is in sight, the orders are read anew
        // on every turn, a second apart, so an order given in the middle of a duel still reaches
        // him.
        for (; !Sees("Duel!"); Wait(1)) {
            // This comes before the taps, so that he closes his game wherever he is. If he is in
            // the menu already, the loop has ended and the order does nothing.
            if (IsIn("closes", seat)) {
                TwoGames::Quit();
                // He stays away until the test names his seat. ExpectEnds names both after the
                // mishap, so nobody waits here for good.
                WaitUntil([&] { return IsIn("back", seat); }, "the way back", 300);
                LogIn();
                // The order to close still names him, so the loop must not come round again. An
                // end he saw before he closed still counts as told.
                return hasSeenEnd;
            }
            // The order stays in force, so each turn has to ask whether there is a duel that is
            // still running.
            if (IsIn("surrenders", seat) && DuelDriver::Duel() && DuelDriver::Duel()->IsRunning())
                GameplayControllerPVP::onSurrender();
            // This has to come before the taps below, for "Continue" leaves the results. The comma
            // puts both the note and the flag under the condition.
            for (const char* end : {"Victory", "Defeat", "Draw"})
                if (Sees(end)) TwoGames::Note("saw", end), hasSeenEnd = true;
            for (const char* way : {"Results/Continue", tryAgain})
                if (CanTap(way)) Tap(way);
            // The button belongs to the window that shows while the opponent is away, so the order
            // waits until it can be tapped.
            if (IsIn("gives up", seat) && CanTap(giveUp)) Tap(giveUp);
        }
        WaitForMenu();
        return hasSeenEnd;
    }

    // The first login is there to get an account whose id the test can read. The test changes that
    // account while both games stand at "accounts", and the second login loads it as changed.
    static void Play(int seat) {
        LogIn();
        TwoGames::Note("id", Profile().PlayFabId);
        TwoGames::Meet("accounts");
        TwoGames::Quit();
        LogIn();
        // Taken before the fee, so that the books hold what the whole duel has brought or cost.
        const int coins = Profile().Inventory->SoftCurrency();
        Tap("Duel!");
        Wait(0.6);
        Tap("Arena Panel(Clone) (0)/Body");
        WaitUntil([] { return DuelDriver::Duel() && DuelDriver::Duel()->PvpGameInfo(); }, "an opponent", 30);
        TwoGames::Meet("versus");
        // At "versus" the mishap comes before the duel has begun, so the games must not wait for
        // each other again at "duel". The test has told the place while they stood at "accounts".
        if (TwoGames::Told("mishap at") == "duel") {
            WaitFor("Match/Player", 30);
            Wait(1.5);
            TwoGames::Meet("duel");
        }
        const bool hasSeenEnd = GoHome(seat);
        // Who has seen an end has to wait until the duel is in his books, and who hasn't, until
        // the menu tells him. If neither comes within 60 seconds, he goes on, and the notes show
        // what is missing.
        auto isSettled = [&] { return hasSeenEnd ? !Profile().Data->GameQueue.empty() : Sees(notice); };
        for (int i = 0; i < 600 && !isSettled(); ++i) Wait(0.1);
        // Who has seen the right end should get no notice. He is given 3 more seconds in which a
        // needless one could appear, so that the test would find it under "told".
        for (int i = 0; i < 30 && !Sees(notice); ++i) Wait(0.1);
        if (Sees(notice)) TwoGames::Note("told", TextOf(notice));
        // The text is cut at its first space, and std::stoi skips that space: from an icon
        // followed by " 46" it reads 46.
        const std::string ribbon = TextOf("Ribbon/Trophies");  // the icon, and their number
        TwoGames::Note("books", BooksOf(Profile().Inventory->SoftCurrency() - coins,
                                        std::stoi(ribbon.substr(ribbon.find(' '))),
                                        Profile().Statistics->WinStreak(), Profile().Data->GameQueue));
    }

    // Puts everything that counts into one line, which the tests compare as a whole. The results
    // come last, one number for each duel in the queue, so a duel that was booked twice would show
    // as one number too many.
    static std::string BooksOf(int coins, int trophies, int streak, const std::vector<GameLog>& duels) {
        std::string books = Concat(coins, " coins, ", trophies, " trophies, streak ", streak);
        for (const GameLog& duel : duels) books += Concat(", ", int(duel.MatchResult));
        return books;
    }
};

auto StopFor(double seconds) {
    // The games run on without a server for that time, and find it again afterwards.
    return [seconds](TwoGames& games) {
        games.Server().Kill();
        games.RunFor(seconds);
        games.Server().Restart();
    };
}
auto CutBothFor(double seconds) {
    return [seconds](TwoGames& games) {
        // No time passes here. The cuts run their course in RunToEnd, whose limit of 300 seconds
        // outlasts the longest of them, 120.
        for (int seat : {0, 1}) games.Cut(seat, seconds, TwoGames::Silent);
    };
}
// Who has to close was told before the mishap, so this is just the time he stays away before
// "back" names both.
void RunOn(TwoGames& games) { games.RunFor(3); }
// The first player's machine sleeps. Meanwhile the second one closes his game, and is back after so long.
auto CloseBeside(double sleep, double absence) {
    // With a sleep of 60 seconds, an absence of 30 brings the second player back after 20 + 30 =
    // 50, before the other one wakes. An absence of 120 brings him back after 140, long after
    // that.
    return [=](TwoGames& games) {
        games.SleepAlone(0, sleep);
        games.RunFor(20);
        games.Tell("closes", "1");
        games.RunFor(absence);
        games.Tell("back", "1");
        games.RunFor(10);
    };
}
// The first player doesn't wait until the second one's line is back.
auto GiveUpOnALineDownFor(double seconds) {
    // The order comes after 17 seconds. A line that is down for 25 is back 8 seconds later, and
    // then who gave up has lost. If it is down for 60, the one who stayed away has lost.
    return [seconds](TwoGames& games) {
        games.Cut(1, seconds, TwoGames::Closed);
        games.RunFor(17);
        games.Tell("gives up", "0");
        games.RunFor(60);
    };
}
// The server stops before anybody has heard of it, and the second player is the first to find it again.
void SurrenderAsTheServerStops(TwoGames& games) {
    // The second player's line is silent when the other one surrenders, and the calls that would
    // report the end are lost, so the news reaches neither him nor the server.
    games.Cut(1, 4, TwoGames::Silent);
    games.Server().Fail("EndGame", Fault::LostBefore, 2);
    games.Tell("surrenders", "0");
    // GoHome looks at its orders once a second, so 1.2 seconds are enough for it to surrender.
    games.RunFor(1.2);
    // The server is back after 5 seconds, the second player's line after 6 and the first one's
    // after 40. That settles who finds the server first.
    games.Cut(0, 40, TwoGames::Closed);
    games.Cut(1, 6, TwoGames::Closed);
    StopFor(5)(games);
    games.RunFor(60);
}
// The second player's game is killed. The first one closes his, and sits in the menu again before it is known
// whether the other one returns.
void KillOneAndCloseTheOther(TwoGames& games) {
    games.Cut(1, 3, TwoGames::Closed);
    games.Tell("closes", "1");
    games.RunFor(5);
    // The order replaces the one before, so it has to name the second player again, who is still
    // away.
    games.Tell("closes", "01");
    games.RunFor(2);
    // The second player stays away for the next 60 seconds, until ExpectEnds lets both come back.
    games.Tell("back", "0");
    games.RunFor(60);
}
// The second one reads that he will win, but doesn't want to wait.
auto CloseBoth(const char* first, const char* firstBack) {
    // The other one follows 8 seconds later. Who closed first has lost, whoever of them is back
    // first.
    return [=](TwoGames& games) {
        games.Tell("closes", first);
        games.RunFor(8);
        games.Tell("closes", "01");
        games.RunFor(2);
        games.Tell("back", firstBack);
        games.RunFor(15);
    };
}

// Just before the fee. Each line is back a moment after its machine.
auto SleepAtTheFee(double first, double second) {
    return [=](TwoGames& games) {
        // The fee is due 3 seconds after the place "versus", so both have 0.1 seconds left.
        games.RunFor(2.9);
        for (int seat : {0, 1}) {
            const double seconds = seat == 0 ? first : second;
            // Zero means that this player's machine stays awake.
            if (seconds == 0) continue;
            games.SleepAlone(seat, seconds);
            // The line gets 4 seconds more than the sleep, so the game wakes without one.
            games.Cut(seat, seconds + 4, TwoGames::Silent);
        }
        games.RunFor(20);
        if (second == 0) games.Tell("closes", "1");
        // Together with the 20 seconds before, this outlasts the longer sleep and its line: 20 +
        // 75 = 95 against 75 + 4 = 79.
        games.RunFor(std::max(first, second));
    };
}
void LoseTheFees(TwoGames& games) {  // they are sent again
    games.Server().Fail("StartGame", Fault::LostBefore, 2);
    // Half a second after the fee was due. Both have asked to pay by then, but the server has
    // heard of neither, so whatever the caller does next meets the repeated calls.
    games.RunFor(3.5);
}
void RestartAtTheFee(TwoGames& games) {
    LoseTheFees(games);
    games.Server().Restart();
}
// Between the found opponent and the fee, or while that is on its way.
auto ChangeArena(void (*change)(ArenaData&), bool isAtTheFee) {
    // The host is shared, because std::function copies what it holds. It is made when the case is
    // listed and lives as long as the case does.
    return [=, host = std::make_shared<Host>()](TwoGames& games) {
        // Without this the change comes 3 seconds before the fee. With it, the first calls are
        // lost and the repeated ones find the arena changed.
        if (isAtTheFee) LoseTheFees(games);
        host->ChangeArena(games.Server(), change);
    };
}
// The other one, who has paid, needn't wait for him.
void SpendTheFeeElsewhere(TwoGames& games) {
    // Done to the account on the server, behind the back of the second player's game, which
    // already stands before the fee.
    games.Server().WithAccount(games.NoteOf(1, "id"), [](Account& account) {
        EXPECT_TRUE(account.Spend(CurrencyCode::Coins, account.Balance(CurrencyCode::Coins)));
    });
    games.RunUntil([&] { return games.NoteOf(0, "saw") == "Victory"; }, 20);
}
void Close(ArenaData& arena) { arena.IsEnabled = false; }
void RaisePrize(ArenaData& arena) { arena.Prize *= 2; }

// The coins are counted from before the duel, and the last number is the result: -1 lost, 0 drawn,
// 1 won. The fee is 20, so a win that pays 40 leaves 20, and a draw that pays 20 leaves 0.
// Trophies go from 50 to 46 or 70, and the streak from 3 to 0 or 4. A duel that never began keeps
// trophies and streak, whether or not the books list it.
constexpr const char *draw = "0 coins, 50 trophies, streak 0, 0",
                     *lost = "-20 coins, 46 trophies, streak 0, -1",
                     *won = "20 coins, 70 trophies, streak 4, 1", *none = "0 coins, 50 trophies, streak 3",
                     *unplayed = "0 coins, 50 trophies, streak 3, 0";

testing::Matcher<std::string> NoticeOf(const std::string& saw, const std::string& books,
                                       const std::string& opponentId, const char* whyNone) {
    // A plain text as a matcher means equality, so an empty reason demands that there was no
    // notice.
    if (saw.empty() && (books == none || books == unplayed)) return whyNone;
    // Who saw the end that is in his books must not be told again. Who saw another one must be:
    // after "Defeat" with a draw in the books, the notice speaks of the draw.
    if (saw == (books == won ? "Victory" : books == lost ? "Defeat" : "Draw")) return testing::IsEmpty();
    const std::string name = UserProfile::GetDefaultName(opponentId);
    return testing::StartsWith(  // which chest he has won is chance
        books == won
            ? Concat("You won your duel against ", name, "!<br>+40\u00a0<sprite=0>, +20\u00a0<sprite=3>")
        : books == lost ? Concat("You lost your duel against ", name, ".<br>-4\u00a0<sprite=3>")
                        : Concat("Your duel against ", name, " ended in a draw.<br>+20\u00a0<sprite=0>"));
}

struct Case {
    const char* name;
    std::string closes;  // the seats of those who do at once, and come back a moment later
    std::function<void(TwoGames&)> mishap;
    // Both by seat. An empty "saw" means that he left without the results, by closing his game or
    // otherwise.
    std::string saw[2], books[2];
    const char* place = "duel";  // or "versus", 3 s before the fee
    const char* whyNone = "";    // no duel has begun for him
};

// Nobody pays for what he neither chose nor caused, and everybody is told once how it has ended in the books:
// by the results, or else in the menu.
void ExpectEnds(const std::vector<Case>& cases) {
    for (const Case& each : cases) {
        SCOPED_TRACE(each.name);
        // Every case gets a new pair of games, so that no account carries anything over from the
        // case before.
        TwoGames games(Player::Play);
        games.RunTo("accounts");
        for (int seat : {0, 1}) games.Server().WithAccount(games.NoteOf(seat, "id"), GiveTrophies);
        games.Tell("mishap at", each.place);
        games.RunTo(each.place);
        // Told before the mishap, so that GoHome finds the order on its first turn.
        games.Tell("closes", each.closes);
        games.Tell("both at", each.place);
        each.mishap(games);
        games.Tell("back", "01");
        EXPECT_NO_THROW(games.RunToEnd(300));
        for (int seat : {0, 1}) {
            EXPECT_EQ(games.NoteOf(seat, "saw"), each.saw[seat]) << seat;
            EXPECT_EQ(games.NoteOf(seat, "books"), each.books[seat]) << seat;
            // The notice names the other player, hence the id of seat 1 - seat.
            EXPECT_THAT(games.NoteOf(seat, "told"), NoticeOf(each.saw[seat], each.books[seat],
                                                             games.NoteOf(1 - seat, "id"), each.whyNone))
                << seat;
        }
    }
}

TEST(UnfinishedDuels, AreSettledByWhatTheServerKnows) {
    // A stop of 65 seconds still lets both see the draw in the results. After 120 they have left
    // without it, and the menu has to tell them.
    ExpectEnds({{"the server stops for 65 seconds", "", StopFor(65), {"Draw", "Draw"}, {draw, draw}},
                {"it stops for two minutes, and they try again", "", StopFor(120), {"", ""}, {draw, draw}},
                {"it stops, and both close their games", "01", StopFor(5), {"", ""}, {draw, draw}},
                {"its machine sleeps for 55 seconds, and the first player's game with it",
                 "",
                 [](TwoGames& games) { games.Sleep(55); },
                 {"Draw", "Draw"},
                 {draw, draw}},
                {"the first player's line is down for too long",
                 "",
                 [](TwoGames& games) { games.Cut(0, 60, TwoGames::Closed); },
                 {"Defeat", "Victory"},
                 {lost, won}},
                {"it is back when the other one still waits for him",
                 "",
                 [](TwoGames& games) {
                     // The short break of the second player's line must not make this a draw, as
                     // it is when both lines are down for long.
                     games.Cut(0, 41, TwoGames::Closed);
                     games.Cut(1, 3, TwoGames::Closed);
                 },
                 {"Defeat", "Victory"},
                 {lost, won}},
                {"they share one, which is down", "", CutBothFor(60), {"Draw", "Draw"}, {draw, draw}},
                {"it is down for two minutes", "", CutBothFor(120), {"", ""}, {draw, draw}},
                {"the second player closes his game", "1", RunOn, {"Victory", ""}, {won, lost}},
                {"he does, and the first one gives up when he reads that",
                 "1",
                 [](TwoGames& games) {
                     games.RunFor(5);
                     games.Tell("gives up", "0");
                     games.RunFor(15);
                 },
                 {"Victory", ""},
                 {won, lost}},
                {"both do at once", "01", RunOn, {"", ""}, {draw, draw}},
                {"first the first one does, who also comes back first",
                 "",
                 CloseBoth("0", "0"),
                 {"", ""},
                 {lost, won}},
                {"first the second one does, and the first comes back first",
                 "",
                 CloseBoth("1", "0"),
                 {"", ""},
                 {won, lost}}});
}

TEST(UnfinishedDuels, HaveOneEndHoweverLongOneIsAway) {
    ExpectEnds({{"the first player's machine sleeps for two minutes, and the other one has long gone home",
                 "",
                 [](TwoGames& games) {
                     games.SleepAlone(0, 120);
                     // One second more than the sleep, so that the machine is awake when the test
                     // goes on.
                     games.RunFor(121);
                 },
                 {"Defeat", "Victory"},
                 {lost, won}},
                {"it sleeps for a minute, and the other one closes his game and is back before",
                 "",
                 CloseBeside(60, 30),
                 {"Defeat", ""},
                 {lost, won}},
                {"or comes back much later", "", CloseBeside(60, 120), {"Defeat", ""}, {lost, won}},
                {"the second player's game is killed, and the first one is back in the menu soon",
                 "",
                 KillOneAndCloseTheOther,
                 {"", ""},
                 {won, lost}},
                {"the second player's line is down for a minute, and the first one gives up on him",
                 "",
                 GiveUpOnALineDownFor(60),
                 {"", "Defeat"},
                 {won, lost}},
                {"he does, but the line comes back in time",
                 "",
                 GiveUpOnALineDownFor(25),
                 {"", "Victory"},
                 {lost, won}},
                {"it does, and its player had yet to pay when it died",
                 "",
                 GiveUpOnALineDownFor(25),
                 {"", "Victory"},
                 {lost, won},
                 "versus"},
                {"he surrenders to one who is there, but nobody hears of it in time",
                 "",
                 SurrenderAsTheServerStops,
                 {"Defeat", "Draw"},
                 {draw, draw}}});
}

TEST(UnfinishedDuels, CostNothingIfTheyWereNeverPlayed) {
    constexpr const char *interrupted = "Your connection was interrupted, so your duel didn't begin.",
                         *closed = "The arena isn't open to you any more, so your duel didn't begin.",
                         *changed = "The arena's stakes have changed, so your duel didn't begin.";
    // A duel is either missing from the books or listed there with a 0, depending on how far its
    // start had come. In neither case may coins, trophies or streak have changed.
    ExpectEnds(
        {{"the first player's machine sleeps, and the second one closes his game after a while",
          "",
          SleepAtTheFee(70, 0),
          {"", ""},
          {none, won},
          "versus",
          interrupted},
         {"both machines sleep", "", SleepAtTheFee(70, 75), {"", ""}, {none, none}, "versus", interrupted},
         {"the server restarts", "", RestartAtTheFee, {"Draw", "Draw"}, {unplayed, unplayed}, "versus"},
         {"the host closes the arena before they pay",
          "",
          ChangeArena(Close, false),
          {"", ""},
          {none, none},
          "versus",
          interrupted},
         {"he closes it while they do",
          "",
          ChangeArena(Close, true),
          {"", ""},
          {none, none},
          "versus",
          closed},
         {"he raises its prize then",
          "",
          ChangeArena(RaisePrize, true),
          {"", ""},
          {unplayed, unplayed},
          "versus",
          changed},
         {"the second player is refused, for he has spent his coins on another machine",
          "",
          SpendTheFeeElsewhere,
          {"Victory", ""},
          {won, none},
          "versus",
          closed}});
}

// One game against the bot. The account starts with 100 coins, and Books() gives the whole balance
// here, not the difference.
class AgainstTheBot : public AroundDuels {
protected:
    static std::string Books() {
        UserProfile& profile = *UserProfile::Current();
        return Player::BooksOf(profile.Inventory->SoftCurrency(), profile.Statistics->Trophies(),
                               profile.Statistics->WinStreak(), profile.Data->GameQueue);
    }
    void StartWithTrophies() {
        StartWith([](Account& account) {
            GiveTrophies(account);
            SetBalance(account, "SC", 100);
        });
    }
};

TEST_F(AgainstTheBot, WhoeverClosesHisGameHasLost) {
    StartWithTrophies();
    BeginDuel();
    server->Kill();
    Skip(60);  // two rounds; soon after them he may lose by the bricks
    EXPECT_FALSE(Sees(tryAgain)) << "the bot needs no server";
    Relaunch();
    WaitForMenu();
    // The fee is gone, 100 - 20 = 80, and the defeat has cost 4 trophies and the streak.
    EXPECT_EQ(Books(), "80 coins, 46 trophies, streak 0, -1");
}

TEST_F(AgainstTheBot, AStartWithoutAnAnswerCostsNothing) {
    StartWithTrophies();
    // Three answers in a row are errors, which brings the game to the popup instead of into a
    // duel.
    server->Fail("StartGame", Fault::ErrorAfter, 3);
    OpenArenas();
    Tap(firstCard);
    SkipTo(tryAgain);
    Tap(tryAgain);
    WaitForMenu();
    // The duel is listed with a 0, but the fee is back, and trophies and streak are as before.
    EXPECT_EQ(Books(), "100 coins, 50 trophies, streak 3, 0");
}
}  // namespace
