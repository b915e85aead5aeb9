/*
 * Drives the leaderboards page of a running game against a test server and compares the listed
 * places with the wins booked there. The tests write wins straight into the server's accounts,
 * then open the page by its button and read the current tab. The page loads when it is visited, so
 * wins must be booked before the visit that should show them. Weeks pass by moving the server's
 * clock, and faults are set on single server calls before the page asks for them.
 */
#include <gmock/gmock.h>
#include <numeric>
#include "engine/draw/sprite.h"
#include "engine/scenes/resources.h"
#include "engine/ui/image.h"
#include "profile/user_profile.h"
#include "protocol/functions/account.h"
#include "screens/leaderboards/leaderboards_window.h"
#include "server/social/leaderboards.h"
#include "testing/game_test.h"

namespace {
class LeaderboardPage : public GameTest {
protected:
    static std::string OwnId() { return Resources::FindAsset<UserProfile>("UserProfile")->PlayFabId; }
    static UIWindowLeaderboardsTab& Tab() {
        return *Find("Boards")->FindInChildren<UIWindowLeaderboards>(true)->CurrentTab();
    }
    static std::vector<int> Places() {
        std::vector<int> places;
        for (const auto& entry : Tab().PlayerList()) places.push_back(entry->Position());
        return places;
    }
    static void Visit(const std::string& page = "Leaderboards") {
        Tap("PageBar/" + page);
        Wait(0.6);
    }

    // Books the win at the server's present time, which decides the week it counts for.
    void Win(const std::string& id, int coins) {
        server->WithAccount(id,
                            [&](Account& account) { CountForLeaderboards(account, coins, server->Now()); });
    }
    // Each pass makes a new account, so the count is also the number of new places.
    void AddWinners(int count, int coins) {
        for (int i = 0; i < count; ++i) Win(TestPlayer(*server).id, coins);
    }
    void WaitAWeek() {
        // 14 steps of 12 hours make 168 hours, one week. The game runs a little after each step.
        for (int i = 0; i < 14; ++i) server->Skip(12 * 3600), Wait(0.05);
    }
};

TEST_F(LeaderboardPage, ThePlacesAroundThePlayerContinueTheTopAndHeIsSeen) {
    StartInMenu();
    AddWinners(52, 500);
    Win(OwnId(), 234);
    AddWinners(10, 100);
    EXPECT_EQ(server->Count("GetLeaderboard"), 0);
    Visit();
    // The player is 53rd, behind 52 winners. The top ends at 50 and his surroundings reach four
    // places past him, to 57, so the joined list must have no gap and no place twice.
    std::vector<int> expected(57);
    std::iota(expected.begin(), expected.end(), 1);
    EXPECT_EQ(Places(), expected);
    EXPECT_TRUE(Sees("234"));
    EXPECT_FALSE(Sees("Head/Week")) << "it is the first season";
    EXPECT_THAT(TextOf("Head/TimeLeft"), testing::MatchesRegex("Ends in: <b>[0-6]d [0-9]+h [0-9]+m</b>"));

    Visit("Main");
    Win(OwnId(), 1000);
    Visit();
    // With 234 + 1000 coins he leads and is within the top 50, so his surroundings are not asked
    // for again.
    EXPECT_EQ(Places().size(), 50u);
    EXPECT_TRUE(Sees("1,234"));
    EXPECT_EQ(server->Count("GetLeaderboardAroundPlayer"), 1);
}

TEST_F(LeaderboardPage, EmptyBoardsSayHowTheyAreFilledAndLastWeekStaysReadable) {
    StartInMenu();
    TestPlayer rival(*server);
    rival.Call(direct::UpdateDisplayName{"<size=99>Rival"});
    Win(rival.id, 700);
    WaitAWeek();
    Visit();
    EXPECT_THAT(TextOf("Hint/Text"), testing::HasSubstr("Win a duel"));
    Tap("Head/Week");
    WaitFor("700");
    EXPECT_EQ(Places(), std::vector{1});
    // The tag in the name must not reach the text as it stands, or a player could change how the
    // board looks.
    EXPECT_NE(TextOf("Plate/Name"), "<size=99>Rival");
    EXPECT_EQ(Ref(Find("Plate/Face/Picture"))->Get<Image>()->sprite, Sprite::Find("avatar/felisko"));
    Tap("Tabs/Friends");
    WaitFor("Hint/Text");
    EXPECT_THAT(TextOf("Hint/Text"), testing::HasSubstr("invite"));
    EXPECT_FALSE(Sees("700"));
}

TEST_F(LeaderboardPage, LastWeekBeginsAtTheTopAlsoWhenThePlayersOwnPlaceWasAskedForBefore) {
    StartInMenu();
    AddWinners(30, 500);
    Win(OwnId(), 100);
    WaitAWeek();
    Visit();
    for (int times = 0; times < 2; ++times) {
        // Asks for the player's own place in last week's season, first before that board is opened
        // and then while it is open. Neither may make the list begin at his place, 31, instead of
        // 1.
        Tab().GetRewardForSeason(Tab().CurrentVersion() - 1);
        Wait(0.5);
        if (times == 0) Tap("Head/Week");
        Wait(0.5);
        EXPECT_EQ(Places().size(), 31u);
        EXPECT_EQ(Places().front(), 1);
    }
    EXPECT_EQ(TakeErrors().size(), 2u) << "each names its season";
}

TEST_F(LeaderboardPage, AnErrorOffersToTryAgainAndALateAnswerIsForgotten) {
    StartInMenu();
    server->Fail("GetLeaderboardAroundPlayer", Fault::ErrorBefore);
    Visit();
    EXPECT_EQ(TakeErrors().size(), 1u);
    EXPECT_FALSE(Sees("Well/Spinner"));
    Tap("Failure/TryAgain");
    WaitFor("Hint/Text");

    Visit("Main");
    // The first answer is held up while the player leaves, a winner is added and the page is
    // opened again. The later wait lets the old answer arrive, and it must not replace the newer
    // list.
    server->Delay("GetLeaderboard", 3, 1);
    Visit();
    EXPECT_TRUE(Sees("Well/Spinner"));
    Visit("Main");
    AddWinners(1, 500);
    Visit();
    Wait(3);
    EXPECT_EQ(Places(), (std::vector{1, 2}));
}

TEST_F(LeaderboardPage, AnAnswerWithoutThePlayerIsNotAskedForAgain) {
    StartInMenu();
    // The empty answer lacks the player, which must end the loading instead of starting another
    // request.
    server->Replace("GetLeaderboardAroundPlayer", ToJson(LeaderboardResult{}));
    Visit();
    EXPECT_EQ(server->Count("GetLeaderboardAroundPlayer"), 1);
    EXPECT_FALSE(Tab().IsLoading());
}
}  // namespace
