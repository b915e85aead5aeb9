#include "social/engagement.h"
#include "pvp/duel_books.h"
#include "testing/menu_driver.h"
#include "tests/friends/friends_test.h"

namespace {
class LateYes : public FriendsTest, protected MenuDriver {
protected:
    Other* bea = nullptr;
    Other* cid = nullptr;

    void MeetBoth() {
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
    void SkipUntil(const std::function<bool()>& isSo) {
        for (int seconds = 0; !isSo(); ++seconds) {
            if (seconds > 60) throw std::runtime_error("Waited in vain");
            Skip(1);
        }
    }
};

// Whoever has begun a duel since then plays that one, and is waited for by nobody.
TEST_F(LateYes, LeavesTheDuelAloneThatHasBegunSince) {
    struct Case {
        const char* name;
        std::function<void()> before, late;
    };
    auto say = [this](Other*& who) { return [this, &who] { who->chat->Send(ownId, AcceptFrom(*who)); }; };
    const Case cases[] = {
        {"a challenge", Challenge, say(bea)},
        {"the player's own yes, held by his line",
         [&] {
             bea->chat->Send(ownId, About(FriendEvent::Challenge));
             WaitForPopup(Kind::ChallengeReceived);
             route->isHeld = true;
             Answer("Accept");
         },
         [&] { route->isHeld = false; }},
    };
    MeetBoth();
    for (const Case& each : cases) {
        SCOPED_TRACE(each.name);
        each.before();
        PlayTheBot();
        Ref<GameplayControllerPVP> duel = Duel();
        each.late();
        Wait(2);
        ASSERT_TRUE(duel && duel->IsRunning());
        EXPECT_EQ(ToldTo(*bea).back(), FriendEvent::CantPlayRightNow);
        duel->QuitToMainMenu();
        WaitForMenu();
        Skip(61);
        WaveAwayOffers();
    }
}
}  // namespace
