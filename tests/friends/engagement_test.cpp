/*
 * Checks what becomes of a yes to a challenge that comes when the player is no longer free for it:
 * in a newer duel, just after another friend's yes, or after a reload. The fixture supplies two
 * online friends and the steps into, through and out of a duel with a bot. The tests then compare
 * the duel before and after the yes, and read what the friend was told last.
 */
#include "social/engagement.h"
#include "profile/user_profile_inventory.h"
#include "testing/menu_driver.h"
#include "tests/friends/friends_test.h"

namespace {
class LateYes : public FriendsTest, protected MenuDriver {
protected:
    // Both are null until MeetBoth, and then point to players that the base fixture keeps until
    // TearDown.
    Other* bea = nullptr;
    Other* cid = nullptr;

    void MeetBoth() {
        // Bea is befriended and online before MeetFriend reloads for Cid, so that one reload tells
        // the game of both.
        bea = &NewFriend("Bea");
        GoOnline(*bea);
        cid = &MeetFriend("Cid");
        WaveAwayOffers();
    }
    // By the button in the row of the first friend who can be challenged.
    static void Challenge() {
        Tap("PageBar/Community");
        Tap("Challenge");
        PickArena();
        Wait(1);
    }
    void PlayTheBot() {
        SearchDuel();
        SkipUntil([] { return Duel() && Duel()->IsRunning(); });
    }
    void WinIt() {
        // The result is set by hand before EndGame, so no match has to be played out.
        Duel()->PvpGameInfo()->LocalPlayerMatchResult = MatchResult::Win;
        Duel()->EndGame();
        SkipUntil([] { return Sees("Results/Rematch"); });
    }
    // He has bought something on the way to her room.
    void LeaveForADuelThatHeCantPay() {
        PlayTheBot();
        ASSERT_TRUE(Channel().ChallangeFriend(bea->id, "arena_1"));
        bea->chat->Send(ownId, AcceptFrom(*bea));
        WaitUntil(Engagement::IsFetched, "the way to her");
        UserProfileInventory& inventory = *UserProfile::Current()->Inventory;
        const int coins = inventory.SoftCurrency();
        // Only now, on the way: without coins her accept would have been refused on arrival. They
        // are given back afterwards, because the next duels have to be paid for.
        inventory.SetSoftCurrency(0);
        WaitUntil([] { return !Engagement::IsFetched(); }, "the way back", 30);
        inventory.SetSoftCurrency(coins);
        WaitForMenu();
        WaveAwayOffers();
    }
    void SkipUntil(const std::function<bool()>& isSo) {
        for (int seconds = 0; !isSo(); ++seconds) {
            // An exception ends the whole test, whereas a failed assertion would only leave this
            // helper.
            if (seconds > 60) throw std::runtime_error("Waited in vain");
            Skip(1);
        }
    }
};

// Whoever has begun a duel since then plays that one, and is waited for by nobody.
TEST_F(LateYes, LeavesTheDuelAloneThatHasBegunSince) {
    // The step before runs in the menu, during runs in the duel with the bot, and late delivers
    // the yes.
    struct Case {
        const char* name;
        std::function<void()> before, during, late;
    };
    const auto itsYes = [&] { bea->chat->Send(ownId, AcceptFrom(*bea)); };
    const Case cases[] = {
        {"a challenge", Challenge, [] {}, itsYes},
        {"a challenge, and the result is shown", Challenge, [&] { WinIt(); }, itsYes},
        {"a challenge, after a friend's duel for which he couldn't pay",
         [&] {
             LeaveForADuelThatHeCantPay();
             Challenge();
         },
         [] {}, itsYes},
        {"a challenge from the duel before its rematch", [] {},
         [&] {
             // Sent in the first duel and answered in its rematch, so the duel now running is
             // newer than the challenge.
             ASSERT_TRUE(Channel().ChallangeFriend(bea->id, "arena_1"));
             WinIt();
             Tap("Results/Rematch");
             Tap("Take this ball");
             SkipUntil([] { return Duel()->IsRematch() && !Duel()->HasEnded(); });
         },
         itsYes},
        {"the player's own yes, held by his line",
         [&] {
             bea->chat->Send(ownId, About(FriendEvent::Challenge));
             WaitForPopup(Kind::ChallengeReceived);
             // Keeps his accept in the route until late releases it. He is playing the bot by
             // then, so a refusal has to follow.
             route->isHeld = true;
             Answer("Accept");
         },
         [] {}, [&] { route->isHeld = false; }},
    };
    MeetBoth();
    for (const Case& each : cases) {
        SCOPED_TRACE(each.name);
        each.before();
        PlayTheBot();
        each.during();
        Ref<GameplayControllerPVP> duel = Duel();
        // In one case the duel is already over and its result on show. That state must stay as it
        // is, too.
        const bool hadEnded = duel->HasEnded();
        each.late();
        Wait(2);
        ASSERT_TRUE(duel && duel->HasEnded() == hadEnded);
        EXPECT_EQ(ToldTo(*bea).back(), FriendEvent::CantPlayRightNow);
        duel->QuitToMainMenu();
        WaitForMenu();
        // Lets any open challenge run out, so that the next case starts without one.
        Skip(61);
        WaveAwayOffers();
    }
}

TEST_F(LateYes, OfTwoInOneBreathTheFirstHolds) {
    MeetBoth();
    for (Other* each : {bea, cid}) {
        ASSERT_TRUE(Channel().ChallangeFriend(each->id, "arena_1"));
        ToldTo(*each);
    }
    // Bea was challenged first but Cid answers first, so the order of the answers decides.
    // Slipping both in fixes that order.
    for (Other* each : {cid, bea}) Slip(each->id, AcceptFrom(*each));
    WaitForChallengeRoom();
    EXPECT_EQ(Duel()->Network()->StartMatchConfig->RemotePlayer.PlayfabId, cid->id);
    EXPECT_THAT(ToldTo(*cid), IsEmpty());
    EXPECT_EQ(ToldTo(*bea).back(), FriendEvent::CantPlayRightNow);
}

TEST_F(LateYes, IsWaitedForByNobodyAfterAReload) {
    MeetBoth();
    ASSERT_TRUE(Channel().ChallangeFriend(bea->id, "arena_1"));
    Reload();
    // She has not answered yet: the reload alone withdraws the challenge.
    EXPECT_THAT(ToldTo(*bea), ElementsAre(FriendEvent::Challenge, FriendEvent::CantPlayRightNow));
}
}  // namespace
