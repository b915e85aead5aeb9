// A new player's first hour, by the screens' own buttons. A second game joins in as her friend.
#include <gmock/gmock.h>
#include "base/log.h"
#include "engine/ui/text.h"
#include "match/player_controller.h"
#include "platform/stand_ins/person_network.h"
#include "profile/tutorial_controller.h"
#include "profile/user_profile.h"
#include "profile/user_profile_inventory.h"
#include "protocol/player/record_keys.h"
#include "pvp/gameplay_controller_pvp.h"
#include "pvp/network_game_controller.h"
#include "testing/duel_driver.h"
#include "testing/game_driver.h"
#include "testing/menu_driver.h"
#include "testing/mission_driver.h"
#include "testing/test_server.h"
#include "testing/two_games.h"
#include "ui/localization/sprite_strings.h"

namespace {
constexpr const char* slot = "Slot Chest Panel(Clone)";
constexpr const char* newAvatar = "Avatar Panel(Clone) (wolvane)/Card";
constexpr const char* yes = "ChallengePopup/Window/Content/Buttons/Accept";

// Two scripts for two games that run side by side. They keep in step through TwoGames::Meet, so
// both have to reach the same names in the same order; a meeting added to one script needs its
// partner in the other.
class Player : GameDriver, MenuDriver, DuelDriver {
public:
    void BeTheNewcomer() {
        // Set before the launch, so that the tutorial is played.
        TutorialController::isSkipped = false;
        WinTheFirstDuel();
        FollowTheLessons();
        UpgradeAnAvatar();
        LoseToTheBot();
        WinAMission();
        BuyCoins();
        TwoGames::Meet("the friend may come");
        MeetInADuel(false);
        Tap("PageBar/Community");
        Tap("Ask/Invite");
        // The same popup serves both sides: here it confirms the invitation, and in the friend's
        // script it accepts it.
        Tap(yes);
        // The name that the friend gives herself in BeTheFriend; the two must match.
        EndAsFriends("Bea");
        QuitAndComeBack();
        TwoGames::Note("errors", ToText(ErrorCount()));
    }

    void BeTheFriend() {
        // The newcomer plays her whole part alone before this meeting while this side arrives at
        // once, hence the 1200, given at no other meeting.
        TwoGames::Meet("the friend may come", 1200);
        Launch();
        WaitForMenu();
        Tap("Bar/Profile");
        Rename("Bea");
        Tap("Profile Popup/Window/Close");
        MeetInADuel(true);
        Tap(yes);
        EndAsFriends("Online");
        TwoGames::Note("errors", ToText(ErrorCount()));
    }

private:
    static int Coins() { return UserProfile::Current()->Inventory->SoftCurrency(); }
    // Waits for the title and then for the button, as the button need not be there when the title
    // appears. Returns only once the menu is back, so the next step can tap there.
    static void LeaveResults(std::string_view title, std::string_view button) {
        WaitFor(title, 20);
        WaitFor(button, 20);
        Tap(button);
        WaitForMenu();
    }
    // Plays until the own player has fired. There may be no duel or no player yet when the
    // condition is first asked, so both are checked for null.
    void ShootOnce() {
        PlayUntil([] {
            PlayerController* player = Duel() ? Duel()->LocalPlayerController() : nullptr;
            return player && player->TotalShots > 0;
        });
    }

    void WinTheFirstDuel() {
        Launch();
        WaitForStartUp();
        Tap("Buttons/Guest");
        // Ends on the tutorial's own step and not on the title, which LeaveResults then waits for.
        PlayUntil([] { return TutorialController::StepCompleted(TutorialStep::match_end); });
        LeaveResults("Victory", "Continue");
    }

    static void FollowTheLessons() {
        WaveAwayOffers();
        WaitFor("Your first chest!");
        // The slot is tapped twice: first to start the opening, then, once the chest is ready, to
        // empty it.
        Tap(slot);
        Tap("Start Opening Button");
        WaitFor("It's ready!");
        Tap(slot);
        EmptyChest();
        // The tour's stops in the order in which they are shown. Each frame has to be there before
        // the tap that leads on to the next one, or the tap would be spent on the stop before.
        for (const char* stop : {"Champion", "Chests", "Duels", "Map", "Bar"}) {
            WaitFor(Concat("Tour/", stop, "/Frame"));
            Wait(0.6);
            TapAt({500, 600});
        }
    }

    // With nothing but what the first chest held.
    static void UpgradeAnAvatar() {
        GoTo("Inventory");
        Tap(newAvatar);
        Tap("Upgrade Button");
        Tap("Continue");
        Tap("Select Button");
        Tap("Avatar Info Popup/Window/Close");
    }

    // The one thing that no button does: the bot's win is hastened.
    void LoseToTheBot() {
        SearchDuel();
        // Also makes sure that the duel and its local player exist, because the next line uses
        // both without a check.
        ShootOnce();
        Duel()->LocalPlayerController()->DealDamage(1000, DamageSourceType::Other, true);
        LeaveResults("Defeat", "QuitResults");
        // This window lies over the special offer, so it has to be closed first.
        Tap("Payback/Window/Close");
        WaitFor("SpecialOffer/Window");  // it was beneath
        WaveAwayOffers();
    }

    static void WinAMission() {
        Tap("Content/Missions");
        Tap("Level 1/Button");
        Tap("StartMission/Window/Content/Buttons/Play");
        Tap("Boosters/Window/Content/Play");
        // At most 30 shots, aimed in turn at x = 350 and x = 170, so that a mission that is never
        // won still ends the loop.
        for (int shot = 0; shot < 30 && !Sees("Mission complete!"); ++shot) {
            // The wait ends on a shot or on the end of the mission, since the last hit may finish
            // it while no shot is ready. That is why the next line asks again before dragging.
            WaitUntil([] { return MissionDriver::CanShoot() || Sees("Mission complete!"); }, "a shot", 30);
            if (MissionDriver::CanShoot()) Drag({270, 400}, {shot % 2 ? 170.f : 350.f, 320});
        }
        // Read before the claim. The label is built from the difference: going from 100 to 150
        // coins has to show "+50", a no-break space and the coin's sprite. The wait before it
        // makes sure that the difference is there.
        const int coins = Coins();
        Tap("Claim");
        WaitUntil([&] { return Coins() > coins; }, "the mission's coins");
        WaitFor(Concat("+", Coins() - coins, "\u00a0", TMPSpriteStrings::SoftCurrency));
        WaitFor("StartMission/Window");  // the next level is offered
        WaveAwayOffers();
        Tap("Bar/Return");
    }

    static void BuyCoins() {
        Tap("Bar/Coins");
        Tap("SCPack_1/Card");
        Tap("Goods/Buy");
        WaitFor("It's yours!");
        WaveAwayOffers();
    }

    void MeetInADuel(bool givesUp) {
        // Both start to search together, so that they find each other and not the bot.
        TwoGames::Meet("both search");
        SearchDuel();
        ShootOnce();
        // A duel against the bot would let most later steps pass for the wrong reason, so it stops
        // the script here.
        if (!NetworkGameController::IsOnline()) throw std::runtime_error("The duel is against the bot");
        // Giving up earlier could end the duel while the other side is still waiting for its first
        // shot.
        TwoGames::Meet("both have shot");
        if (givesUp) {
            Tap("Match/Settings");
            Tap("Surrender");
        }
        LeaveResults(givesUp ? "Defeat" : "Victory", "QuitResults");
        WaveAwayOffers();
        // The invitation comes next, and the friend has to be back in the menu to answer it.
        TwoGames::Meet("both are back");
    }

    static void EndAsFriends(std::string_view inTheList) {
        WaveAwayOffers();
        GoTo("Community");
        WaitFor(inTheList);
        WaitFor("Challenge");
        // Holds both games until each has seen the other in its list, because the newcomer quits
        // right afterwards.
        TwoGames::Meet("friends");
    }

    // What the pages tell of all that she has won, bought and done.
    static std::string LookAround() {
        std::string seen;
        auto read = [&](std::string_view place) {
            WaitFor(place);
            // The bar keeps neighbouring texts apart: without it "1" and "23" would read the same
            // as "12" and "3".
            for (Text* text : Find(place)->FindAllInChildren<Text>()) seen += text->GetText() + "|";
        };
        GoTo("Main");
        for (const char* place : {"Bar/Coins", "Bar/Bucks", "Stage/Avatar", slot}) read(place);
        Tap("Content/Missions");
        read("Content/Stars");
        Tap("Bar/Return");
        Tap("Bar/Profile");
        read("View/Figures");
        Tap("Window/Close");
        GoTo("Community");
        read("Bea");
        return seen;
    }

    static void QuitAndComeBack() {
        // Taken before quitting, and again after the new launch by the same walk through the
        // pages, so the two strings can be compared as they are.
        TwoGames::Note("as left", LookAround());
        // Handed out as a note, since the test looks up the account on the server by this id.
        TwoGames::Note("id", UserProfile::Current()->PlayFabId);
        TwoGames::Quit();
        Launch();
        WaitForMenu();
        WaveAwayOffers();
        TwoGames::Note("as found", LookAround());
    }
};

TEST(FirstHour, LeadsFromTheTutorialToAFriendAndIsStillThereAfterQuitting) {
    TwoGames games([](int seat) {
        // Set in each game before its player launches, so that the launch already finds this
        // network.
        SocialNetwork::instance = std::make_shared<PersonNetwork>();
        seat == 0 ? Player().BeTheNewcomer() : Player().BeTheFriend();
    });
    games.RunTo("the end");

    // A note that was never written fails here too, so a script that broke off early does not pass
    // as free of errors.
    for (int seat : {0, 1}) EXPECT_EQ(games.NoteOf(seat, "errors"), "0") << games.LastLogs();
    EXPECT_EQ(games.NoteOf(0, "as found"), games.NoteOf(0, "as left"));
    // Counted on the one server that both games use. Exactly one call means that nothing was sent
    // twice, not even after coming back.
    for (const char* call : {"StartOpeningSlotChest", "UpgradeAvatar", "UpdatePVEProgress", "InviteFriend"})
        EXPECT_EQ(games.Server().Count(call), 1) << call;
    games.Server().WithAccount(games.NoteOf(0, "id"), [](Account& account) {
        // Three duels: the tutorial's, the one against the bot and the one with the friend. The
        // first and the last are won.
        EXPECT_EQ(account.Statistic(PlayerStatisticName::GamesPlayed), 3);
        EXPECT_EQ(account.Statistic(PlayerStatisticName::TotalWins), 2);
        EXPECT_GT(account.Statistic(PlayerStatisticName::MissionStars), 0);
    });
}
}  // namespace
