/*
 * Plays through the popups that friends' words raise, checking what the player reads, which
 * buttons he gets and what the friend hears back. A word comes in through a friend's chat, or
 * popup data goes straight into the queue. The test then answers with a tap, a key or the passing
 * of time. What ToldTo returns is only what has come since it was last read, so a bare call to it
 * throws away words the next check must not see. Profile, queue and game state are shared by the
 * steps of a test, so cases that spoil them stand last or put them back.
 */
#include "backend/untold.h"
#include "config/arena.h"
#include "engine/app/prefs.h"
#include "engine/scenes/resources.h"
#include "profile/items/base_item_set.h"
#include "profile/items/item_kinds.h"
#include "profile/user_profile_data.h"
#include "profile/user_profile_inventory.h"
#include "pve/gameplay_controller_pve.h"
#include "screens/common/start_popups.h"
#include "services/ads/ad_system.h"
#include "testing/mission_driver.h"
#include "tests/friends/friends_test.h"
#include "ui/framework/loading_throbber.h"

using namespace Challenges;

namespace {
class FriendPopups : public FriendsTest {
protected:
    // Returns only when the question itself is on the screen, so the caller may answer at once.
    // Tests that expect another kind of popup, or want to see which one comes first, send the word
    // themselves.
    void BeChallengedBy(Other& other) {
        other.chat->Send(ownId, About(FriendEvent::Challenge));
        WaitForPopup(Kind::ChallengeReceived);
    }
    // Passes by chat and server, so the id need not belong to anybody, and tests use single
    // letters or "X". Without showNow the popup stays in the queue until CloseThemAll starts it,
    // which lets a test fill the queue first and look at the order afterwards.
    template <class Item>
    static void Queue(const std::string& id, bool showNow = false, bool important = false) {
        UIArenaChallengePopUp::ShowPopup(std::make_shared<Item>(id, "arena_1"), showNow, important);
    }
    // Bea and Cid, who are online, and of whom the player has been told.
    std::pair<Other&, Other&> MeetTwoFriends() {
        Other& bea = NewFriend("Bea");
        GoOnline(bea);
        Other& cid = MeetFriend("Cid");
        // The notices of both being online are closed here, so the first popup a test meets is one
        // of its own making.
        CloseThemAll();
        return {bea, cid};
    }
    // Name and words must stand in the same popup. Waiting for the words alone could be satisfied
    // by the other friend's popup, where two friends have sent the same word.
    static void WaitForWord(const std::string& name, const std::string& words) {
        WaitUntil(
            [&] {
                return Shown() && PopupText().find(name) != std::string::npos &&
                       PopupText().find(words) != std::string::npos;
            },
            name + words);
        // A popup takes no answer in its first moments: a tap after 0.35 seconds counts for
        // nothing, as the test of hurried taps shows.
        Wait(0.5);
    }
    // Whose popups come, one after the other.
    static std::string CloseThemAll() {
        std::string ids;
        // ShowNext is needed only to start the queue. After that each closing brings up the next
        // popup, and the half second gives it time to come before Shown is asked again.
        for (PopUpQueue::Instance()->ShowNext(); Shown(); Wait(0.5)) {
            // Read before the tap, since closing makes another popup the current one. With ids of
            // one letter the result spells the order, as in "cdab".
            ids += PopUpQueue::Instance()->Current()->PlayerId;
            Tap("ChallengePopup/Window/Close");
        }
        return ids;
    }
};

// Runs through a whole challenge that gets no answer, then one to a friend who has gone, and last
// an ordinary duel that must not be mistaken for either.
TEST_F(FriendPopups, AChallengeIsSentFromTheArenasAndThePagesComeBack) {
    // The tag in her name must be shown and not obeyed, hence "<lt>b>Bea" in the texts below.
    Other& bea = NewFriend("<b>Bea");
    GoOnline(bea);
    Reload();
    // She was online before the start, so the start tells of her, and yes to that notice leads to
    // the choice of an arena.
    WaitForPopup(Kind::FriendOnline);
    Answer("Accept");
    WaitFor("You challenge <lt>b>Bea");
    Tap("Arena Panel(Clone) (0)/Body");
    WaitFor("Challenge sent to <lt>b>Bea!");
    EXPECT_THAT(ToldTo(bea), ElementsAre(FriendEvent::Challenge));
    EXPECT_TRUE(CanTap("Duel!"));
    std::shared_ptr<UIFriendItem> row = Friends().GetFriendById(bea.id);
    // The row refuses a second challenge for about a minute: it still does after 58 seconds and no
    // longer after 61.
    Skip(58);
    EXPECT_FALSE(row->CanChallenge());
    Skip(3);
    EXPECT_TRUE(row->CanChallenge());
    WaitForPopup(Kind::CantPlay);  // she has said nothing at all
    Answer("Cancel");

    bea.chat.reset();
    Wait(0.2);
    row->OnChallengeClick();
    // A second click before an arena is chosen must not make a second challenge.
    row->OnChallengeClick();
    Tap("Arena Panel(Clone) (0)/Body");
    Wait(0.2);
    EXPECT_EQ(server->Count("StartChallenge"), 1);

    // The arena that is tapped now must start a search, so nothing may be left of the choice of
    // Bea.
    Tap("Duel!");
    Wait(0.6);
    Tap("Arena Panel(Clone) (0)/Body");
    WaitUntil([] { return Duel(); }, "an ordinary search");
}

TEST_F(FriendPopups, TheWayBackFromAChallengeLeadsToTheFriends) {
    MeetFriend();
    Tap("PageBar/Community");
    // Both ways back start from the same page, so the second round also proves that the first has
    // really returned there.
    for (const std::function<void()>& goBack :
         {std::function([] { Tap("Bar/Return"); }), std::function([] { PressKey("Escape"); })}) {
        DoubleTap("Challenge", 0.4);  // the second half falls on an arena, and chooses none
        Wait(0.6);
        EXPECT_TRUE(Sees("You challenge Bea"));
        goBack();
        Wait(1);
        EXPECT_TRUE(CanTap("Challenge") && CanTap("Bar/Settings"));
    }
}

// However the player fails to accept, the friend must hear exactly one refusal and the server must
// drop the challenge exactly once.
TEST_F(FriendPopups, EveryWayOfNotAcceptingDeclinesOnce) {
    Other& bea = MeetFriend();
    UserProfileInventory& inventory = *UserProfile::Current()->Inventory;
    const std::function<void()> ways[] = {
        [] { Answer("Cancel"); },
        [] { PressKey("Escape"); },
        [] { Tap("ChallengePopup/Window/Close"); },
        [&] { Skip(15); },
        [&] {
            // The coins go only when the popup is already up, so the yes is still offered and
            // fails when it is tapped. This way stands last because nobody gives the coins back,
            // and the next challenge would then offer no yes at all.
            inventory.SetSoftCurrency(0);
            Answer("Accept");
            EXPECT_TRUE(Sees("You can't afford this yet."));
        },
    };
    for (int declined = 0; const auto& way : ways) {
        SCOPED_TRACE(declined);
        BeChallengedBy(bea);
        // MatchesRegex wants the whole text to match, hence the open ends.
        EXPECT_THAT(PopupText(),
                    testing::MatchesRegex(".*<b>Bea</b>.* challenges .*<b>Backyard</b>.*Entry fee: 20.*"));
        way();
        Wait(0.6);
        EXPECT_FALSE(Shown());
        EXPECT_THAT(ToldTo(bea), ElementsAre(FriendEvent::CantPlayRightNow));
        // The server counts over the whole test, so the five ways expect 1 to 5. A way that
        // declined twice would put this one and those after it out of step.
        EXPECT_EQ(server->Count("DeleteChallenge"), ++declined);
    }
}

TEST_F(FriendPopups, AChallengeIsNotAnsweredByATapThatWasMeantForWhatItCovers) {
    Other& bea = MeetFriend();
    BeChallengedBy(bea);
    Wait(0.5);
    // The place of the yes is measured on a first popup that has come to rest. Later taps go to
    // that point whether or not a button is there yet.
    const Vector2 yes = PlaceOf(Find("ChallengePopup/Window/Content/Buttons/Accept"));
    Answer("Cancel");
    // Throws away the refusal that the Cancel has just sent.
    ToldTo(bea);
    auto pressBackTwice = [] {  // for the first one has done nothing
        for (bool isDown : {true, false, true, false}) {
            Input::FeedKey("Escape", isDown);
            Wait(0.05);
        }
    };
    // The throbber goes on asking for this by reference, so it has to become true before the test
    // ends.
    bool isAnswered = false;
    auto waitForOther = [&] {
        isAnswered = false;
        GlobalLoadingThrobber::Show([&] { return isAnswered; });
    };
    struct Case {
        const char* name;
        // An empty before means that the case needs no preparation.
        std::function<void()> hurry, before{};
    } cases[] = {{"a tap", [&] { TapAt(yes); }},
                 {"the back key", pressBackTwice},
                 {"a tap after a wait for something else", [&] { TapAt(yes); }, waitForOther}};
    for (const Case& each : cases) {
        SCOPED_TRACE(each.name);
        if (each.before) each.before();
        bea.chat->Send(ownId, About(FriendEvent::Challenge));
        WaitUntil([] { return Shown().has_value(); });
        // Takes the throbber away in the third case. The others have none, and nobody reads the
        // value there.
        isAnswered = true;
        // Long enough for the popup to be seen coming, and too short for an answer to count.
        Wait(0.35);
        each.hurry();
        Wait(1);
        EXPECT_EQ(Shown(), Kind::ChallengeReceived);
        EXPECT_THAT(ToldTo(bea), IsEmpty());
        // The back key must not go through to the menu beneath either, where it could end the
        // game.
        EXPECT_FALSE(App::IsQuitting());
        if (Shown()) Answer("Cancel");
        // Each case has to start with nothing on the screen and nothing told.
        ToldTo(bea);
    }
}

// Five of the popup's fifteen seconds pass in view and the next 45 under another popup. Those must
// not count, so about ten are left when it is uncovered, and no refusal has gone out meanwhile.
TEST_F(FriendPopups, ACoveredChallengeKeepsItsTimeAndIsAnsweredAsAnOldOne) {
    Other& bea = MeetFriend();
    BeChallengedBy(bea);
    Skip(5);
    UILostConnectionPopup::Open();
    Queue<CantPlayPopUpData>("X", true);
    Skip(45);
    EXPECT_THAT(ToldTo(bea), IsEmpty());
    UIPopupGroup::Close(TypeOf<UILostConnectionPopupDM>());
    WaitForPopup(Kind::ChallengeReceived);
    EXPECT_THAT(TextOf("Time/Label"), testing::AnyOf("9", "10"));
    Answer("Accept");
    // The challenge is nearly a minute old by now, so yes does not lead straight to a duel as with
    // a fresh one, which sends ChallengeAccept. It asks the friend back and waits for her.
    EXPECT_THAT(ToldTo(bea), ElementsAre(FriendEvent::ChallengeResponse));

    WaitForPopup(Kind::AwaitedAnswer);
    bea.chat->Send(ownId, AcceptFrom(bea));
    WaitForChallengeRoom();
    EXPECT_FALSE(UIPopupGroup::IsPopupOpen());
}

// A call has remained without its answer, so the balances may be wrong.
TEST_F(FriendPopups, AChallengeOverALostConnectionOnlyPutsThatOff) {
    Other& bea = MeetFriend();
    UILostConnectionPopup::Open();
    // The challenge comes up over the lost connection here, and not beneath it as in the test
    // before.
    BeChallengedBy(bea);
    Answer("Accept");
    WaitForChallengeRoom();
    EXPECT_FALSE(UIPopupGroup::IsPopupOpen());
    // The duel has only put the matter off, so it must come up again in the menu.
    Duel()->QuitToMainMenu();
    WaitFor("No connection");
}

TEST_F(FriendPopups, ALostConnectionThatWasLeftBeforeItCameUpWaitsInTheMenu) {
    Other& bea = MeetFriend();
    Channel().ChallangeFriend(bea.id, "arena_1");
    Tap("Bar/Settings");
    UILostConnectionPopup::Open();
    // Nothing waits between the opening and her yes, so the menu is left before the popup has come
    // up.
    bea.chat->Send(ownId, AcceptFrom(bea));
    WaitForChallengeRoom();
    EXPECT_FALSE(UIPopupGroup::IsPopupOpen());
    Duel()->QuitToMainMenu();
    WaitFor("No connection");
}

// After a yes to an old challenge the player waits for his friend. If he has left that wait, a
// late yes of hers must not pull him into a duel and she must hear of it.
TEST_F(FriendPopups, WhoNoLongerWaitsForAYesIsNotMovedByIt) {
    Other& bea = MeetFriend();
    struct Case {
        const char* name;
        std::function<void()> leave;
        // He waits still after 55 seconds and has given up after 60. The case that goes on waiting
        // stands last, since it ends in a duel that nobody leaves.
        bool stillWaits;
    } cases[] = {{"Cancel", [] { Tap("Cancel"); }, false},
                 {"the back key", [] { PressKey("Escape"); }, false},
                 {"a minute", [&] { Skip(60), WaitForPopup(Kind::CantPlay), Answer("Cancel"); }, false},
                 {"less", [&] { Skip(55); }, true}};
    for (const Case& each : cases) {
        SCOPED_TRACE(each.name);
        Queue<ChallengeReceivedPopUpData>(bea.id, true);  // one that was stored
        WaitForPopup(Kind::ChallengeReceived);
        Answer("Accept");
        WaitForPopup(Kind::AwaitedAnswer);
        // His own yes has told her something, which must not be taken for the word that is checked
        // below.
        ToldTo(bea);
        each.leave();
        Wait(1);
        EXPECT_EQ(Shown() == Kind::AwaitedAnswer, each.stillWaits);
        bea.chat->Send(ownId, AcceptFrom(bea));
        EXPECT_EQ(ToldTo(bea).empty(), each.stillWaits);
        Wait(1);
        EXPECT_EQ(GameStateManager::CurrentType() != GameStateType::MainMenu, each.stillWaits);
    }
}

TEST_F(FriendPopups, WhoCantPlayReadsWhyAndIsOfferedNoYes) {
    // Nineteen coins are one short of the entry fee of 20. The outdated game stands last, because
    // neither the mission nor the mark is undone.
    const std::pair<const char*, std::function<void()>> reasons[] = {
        {"You can't afford this yet.", [] { UserProfile::Current()->Inventory->SetSoftCurrency(19); }},
        {"Go back to the menu first, to refresh your game.", [] {
             MissionDriver::Enter(1);
             BackendClient::SetOutdated();
         }}};
    Other& bea = MeetFriend();
    Skip(16);  // of the start
    for (const auto& [reason, begin] : reasons) {
        // Kept before begin changes them and put back after the round, or too few coins would hide
        // the second reason.
        const int coins = UserProfile::Current()->Inventory->SoftCurrency();
        begin();
        // Both a challenge and a yes to one would offer a duel, so both must lose their Accept.
        for (FriendEvent word : {FriendEvent::Challenge, FriendEvent::ChallengeResponse}) {
            bea.chat->Send(ownId, About(word));
            WaitUntil([] { return Shown().has_value(); });
            EXPECT_THAT(PopupText(), HasSubstr(reason));
            EXPECT_FALSE(HasButton("Accept"));
            Answer("Cancel");
        }
        UserProfile::Current()->Inventory->SetSoftCurrency(coins);
    }
}

// As the chooser would offer it there.
TEST_F(FriendPopups, HePlaysWithTheBallOfThatArenaAndReadsWhich) {
    server->WithAccount(ownId, [](Account& account) {
        account.AddItem("Ball_Sunspark", 9), account.AddItem("Ball_Comet", 9),
            account.AddItem("Ball_Marble", 1);
    });
    Other& bea = MeetFriend();
    std::string played;
    // Takes the ball from the duel itself, so a popup that names one ball while another is played
    // is found out.
    NetworkGameController::onSearchForGameStarted.Add(
        &listener, [&](std::shared_ptr<PVPGameInfo> duel) { played = duel->LocalPlayer.BallId; });
    struct Case {
        // The ball last used in an arena goes before the one that is selected: in arena_3 Comet is
        // played though Marble is selected. In arena_1 neither Sunspark nor Comet is taken, and
        // White steps in, while Marble is allowed. If the named ball is used up before the yes,
        // the choice is made anew: Marble gives way to White in arena_1 and to the selected Comet
        // in arena_3.
        const char *selected, *lastThere, *arena, *named, *played;
        bool isUsedUpMeanwhile = false;
    } cases[] = {{"Ball_Sunspark", "", "arena_1", "Ball: White ball<br>", "Ball_White"},
                 {"Ball_Sunspark", "Ball_Comet", "arena_1", "Ball: White ball<br>", "Ball_White"},
                 {"Ball_Sunspark", "Ball_Marble", "arena_1", "Ball: Marble (1 left", "Ball_Marble"},
                 {"Ball_Sunspark", "Ball_Marble", "arena_1", "Ball: Marble (1 left", "Ball_White", true},
                 {"Ball_Comet", "", "arena_3", "Ball: Comet (9 left", "Ball_Comet"},
                 {"Ball_Marble", "Ball_Comet", "arena_3", "Ball: Comet (9 left", "Ball_Comet"},
                 {"Ball_Comet", "Ball_Marble", "arena_3", "Ball: Marble (1 left", "Ball_Comet", true}};
    UserProfile& player = *UserProfile::Current();
    // Fourteen duels are entered below, and none of them may fail for want of the fee.
    player.Inventory->SetSoftCurrency(5000);
    for (const Case& each : cases)
        for (FriendEvent word : {FriendEvent::Challenge, FriendEvent::ChallengeResponse}) {
            SCOPED_TRACE(Concat(each.selected, ", then ", each.played, ", ", int(word)));
            Skip(16);  // of the start, or of the last yes
            player.BaseItemSet->GetBallItem(each.selected)->Select();
            // The last ball is remembered for the arena's tier, so the key ends in that number. It
            // is written in each round, or the ball of the case before would still hold.
            Prefs::SetString(Concat("SelectedBall", VisibleArena(each.arena)->Tier()), each.lastThere);
            bea.chat->Send(ownId, About(word, each.arena));
            WaitUntil([] { return Shown().has_value(); });
            // The added break lets a ball that stands at the end of the text match too. For the
            // white ball it also proves that no number of balls left follows the name.
            EXPECT_THAT(PopupText() + "<br>", HasSubstr(each.named));
            if (each.isUsedUpMeanwhile) player.Inventory->TryUseItemFromInventory(each.lastThere, 1);
            Answer("Accept");
            WaitForChallengeRoom();
            EXPECT_EQ(played, each.played);
            // Playing with another ball must not change what the player has selected in the menu.
            EXPECT_EQ(player.Inventory->GetCurrentlySelectedBall()->ItemId(), each.selected);
            Duel()->QuitToMainMenu();
            WaitForMenu();
            // Gives back the one that was taken, so the second word finds it there again.
            if (each.isUsedUpMeanwhile)
                player.Inventory->AddBalls(*player.BaseItemSet->GetBallItem(each.lastThere), 1);
        }
}

TEST_F(FriendPopups, WhoPlaysAMissionReadsThatAYesEndsIt) {
    Other& bea = MeetFriend();
    Skip(16);  // of the start
    // Each moment goes on from the one before: the menu, then a mission, then a mission that is
    // already won. The last has nothing left that a yes could end, so it must carry no warning.
    const std::pair<bool, std::function<void()>> moments[] = {{false, [] {}},
                                                              {true, [] { MissionDriver::Enter(1); }},
                                                              {false, [] {
                                                                   MissionDriver::Mission()->QuitToMainMenu();
                                                                   WaitForMenu();
                                                                   MissionDriver::WinEasily(1);
                                                               }}};
    for (const auto& [isPlaying, begin] : moments) {
        begin();
        for (FriendEvent word : {FriendEvent::Challenge, FriendEvent::ChallengeResponse}) {
            bea.chat->Send(ownId, About(word));
            WaitUntil([] { return Shown().has_value(); });
            EXPECT_EQ(PopupText().find("This ends your mission") != std::string::npos, isPlaying);
            Answer("Cancel");
        }
    }
}

// It may end in another way before his friend comes.
TEST_F(FriendPopups, WhoseYesHasEndedAMissionIsNotToldOfItAgain) {
    Other& bea = MeetFriend();
    MissionDriver::Enter(1);
    Queue<ChallengeReceivedPopUpData>(bea.id, true);  // one that was stored
    WaitForPopup(Kind::ChallengeReceived);
    Answer("Accept");
    WaitForPopup(Kind::AwaitedAnswer);
    // The ended mission is kept as untold while he waits, and is struck out only when the duel
    // begins.
    EXPECT_TRUE(Untold::Oldest());
    bea.chat->Send(ownId, AcceptFrom(bea));
    WaitForChallengeRoom();
    EXPECT_FALSE(Untold::Oldest());
}

// Else he would read that his friend can't play.
TEST_F(FriendPopups, AYesWhileTheOwnLineIsDownIsAskedForAgainWhenItIsBack) {
    Other& bea = MeetFriend();
    // A challenge and a yes to one must both come back as the same kind of question.
    for (auto [word, kind] : {std::pair(FriendEvent::Challenge, Kind::ChallengeReceived),
                              {FriendEvent::ChallengeResponse, Kind::ChallengeAccepted}}) {
        Skip(16);
        bea.chat->Send(ownId, About(word));
        WaitForPopup(kind);
        Channel().Disconnect();
        Answer("Accept");
        // The yes closes the popup although it cannot be sent, and the question returns only with
        // the line.
        EXPECT_FALSE(Shown());
        Channel().Connect();
        WaitForPopup(kind);
        // Leaves only the second yes for the check that follows.
        ToldTo(bea);
        Answer("Accept");
        EXPECT_THAT(ToldTo(bea), ElementsAre(FriendEvent::ChallengeAccept));
        WaitForChallengeRoom();
        Duel()->QuitToMainMenu();
        WaitForMenu();
    }
}

TEST_F(FriendPopups, AChallengeIsNotDeclinedUnseenBehindAnAdvert) {
    Other& bea = MeetFriend();
    Resources::FindAsset<AdSystem>("AdSystem")->WatchRewardedVideoAd(AdType::Recovery, {});
    bea.chat->Send(ownId, About(FriendEvent::Challenge));
    // Longer than the fifteen seconds after which an open challenge declines itself. Its time may
    // not run while the advert hides it, and the yes afterwards still counts as one to a fresh
    // challenge.
    Skip(20);
    ASSERT_THAT(ToldTo(bea), IsEmpty());
    Tap("Advert/Close");
    Answer("Accept");
    EXPECT_THAT(ToldTo(bea), ElementsAre(FriendEvent::ChallengeAccept));
}

TEST_F(FriendPopups, AStoredChallengeIsJudgedOnlyWhenPresenceIsKnown) {
    Other& bea = NewFriend("Bea");
    GoOnline(bea);
    // Only the call is made and no chat word is sent, so the player can learn of the challenge
    // only from the server.
    bea.Call(cloud::StartChallenge{ownId, "arena_1"});
    for (const char* slowCall : {"GetRoomToken", "GetFriendsList"}) {
        SCOPED_TRACE(slowCall);
        server->Delay(slowCall, 2);
        Reload();
        // Waits for any popup and not for the right one, so a verdict given too early, before the
        // slow call is back, is caught as the wrong kind.
        WaitUntil([] { return Shown().has_value(); });
        EXPECT_EQ(Shown(), Kind::ChallengeReceived);
        server->Mend();
    }

    // With her line gone, the same stored challenge becomes one that can only be answered with a
    // challenge back. Once refused, it must not return at the next start.
    bea.chat.reset();
    Reload();
    WaitForPopup(Kind::PreviouslyChallenged);
    EXPECT_TRUE(HasButton("Accept"));
    Answer("Cancel");
    Reload();
    Wait(3);
    EXPECT_NE(Shown(), Kind::PreviouslyChallenged);
}

TEST_F(FriendPopups, OnlyAFriendCanBeChallengedBack) {
    // Nobody has the id "X", so there is no friend to challenge back.
    Queue<ChallengeReceivedPopUpData>("X", true);
    WaitForPopup(Kind::PreviouslyChallenged);
    EXPECT_FALSE(HasButton("Accept"));
}

TEST_F(FriendPopups, NewsOfAFriendTakesNoAimAwayInAMission) {
    Other& bea = MeetFriend();
    MissionDriver::Enter(1);
    // Leaves the boosters' window, so a popup that is open at the end could only come from the
    // news.
    Tap("Boosters/Window/Content/Play");
    Queue<FiendOnlinePopUpData>(bea.id, true);
    WaitFor("FloatingText/Plate/Text");
    EXPECT_THAT(TextOf("FloatingText/Plate/Text"), HasSubstr("Bea"));
    EXPECT_FALSE(UIPopupGroup::IsPopupOpen());
}

TEST_F(FriendPopups, AnInvitationWaitsUntilNoOtherPopupIsOpen) {
    // The invitation that is queued below has the same id as this entry among the received ones.
    UserProfile::Current()->Data->FriendInvitesReceived = {{.Id = "i"}};
    // In the menu the back key opens a popup that is none of the friends' own, and even showNow
    // must not put the invitation over it.
    PressKey("Escape");
    Queue<FriendInvitePopUpData>("i", true);
    Wait(1);
    EXPECT_FALSE(Shown());
    UIPopupGroup::CloseAll();
    WaitForPopup(Kind::FriendInvite);
}

TEST_F(FriendPopups, OnlyTheOlderGameIsOfferedAnUpdate) {
    // A friend with 99.0.0 has the newer game, so the player is offered the update. With 0.0.1 the
    // friend is behind, and a version that cannot be read counts the same way, so there is only a
    // Cancel.
    for (auto [version, isNewer] : {std::pair{"99.0.0", true}, {"0.0.1", false}, {"what", false}}) {
        auto challenge = std::make_shared<ChallengeReceivedPopUpData>("X", "arena_1");
        challenge->Version = version;
        UIArenaChallengePopUp::ShowPopup(challenge, true, false);
        WaitForPopup(Kind::WrongVersion);
        EXPECT_EQ(HasButton("Accept"), isNewer);
        EXPECT_EQ(HasButton("Cancel"), !isNewer);
        CloseThemAll();
    }
}

// Refusals go before notices of who is online, and equals keep the order in which they came:
// "cdab". In the second round the notices a and b give way to later news, f goes first because it
// is marked important, and d stands once, with his newer word.
TEST_F(FriendPopups, TheQueueGoesByImportanceAndNewsMakesRoomInIt) {
    for (const char* id : {"a", "b"}) Queue<FiendOnlinePopUpData>(id);
    for (const char* id : {"c", "d"}) Queue<FriendInviteRejectPopUpData>(id);
    EXPECT_EQ(CloseThemAll(), "cdab");

    for (const char* id : {"a", "b"}) Queue<FiendOnlinePopUpData>(id);
    for (const char* id : {"c", "d"}) Queue<FriendInviteRejectPopUpData>(id);
    Queue<CantPlayPopUpData>("d");  // in place of his other one
    Queue<FriendInviteAcceptPopUpData>("e");
    Queue<FiendOnlinePopUpData>("f", false, true);
    EXPECT_EQ(CloseThemAll(), "fdec");
}

// Somebody waits for the answer.
TEST_F(FriendPopups, AQuestionIsAskedHoweverMuchComesAfterIt) {
    // Six invitations and the challenge are questions and all stay, though they are more than the
    // four that news may fill. Of the four notices after them only the last, k, finds a place.
    for (const char* id : {"a", "b", "c", "d", "e", "f"}) {
        UserProfile::Current()->Data->FriendInvitesReceived.push_back({.Id = id});
        Queue<FriendInvitePopUpData>(id);
    }
    Queue<PreviouslyChallengedPopUpData>("g");
    for (const char* id : {"h", "i", "j", "k"}) Queue<FiendOnlinePopUpData>(id);
    EXPECT_EQ(CloseThemAll(), "abcdefgk");
}

TEST_F(FriendPopups, AStartAmongManyFriendsTellsOfFew) {
    for (const char* name : {"Ada", "Bea", "Cid", "Dan", "Eve", "Fay", "Gus", "Hal", "Ida", "Jon"})
        GoOnline(NewFriend(name));
    Reload();
    WaitForPopup(Kind::FriendOnline);
    // The ids are as long as the player's own, so the length divided by it gives the number of
    // popups: four for ten friends.
    EXPECT_EQ(CloseThemAll().size() / ownId.size(), 4u);
}

// The CantPlay takes the place of the rejection and leaves the notice alone. The acceptance then
// replaces both, so one popup is left of four.
TEST_F(FriendPopups, ALaterWordTakesThePlaceOfHisRefusalAndOfALesserNotice) {
    Queue<FriendInviteRejectPopUpData>("a");
    Queue<FiendOnlinePopUpData>("a");
    Queue<CantPlayPopUpData>("a");  // in place of the first only
    Queue<FriendInviteAcceptPopUpData>("a");
    EXPECT_EQ(CloseThemAll(), "a");
}

TEST_F(FriendPopups, AChallengeDismissesALesserNoticeOfTheSameFriend) {
    Other& bea = MeetFriend();
    Queue<PreviouslyChallengedPopUpData>(bea.id, true);
    WaitForPopup(Kind::PreviouslyChallenged);
    BeChallengedBy(bea);
    // The notice was replaced and not answered, so its closing must not go out as a refusal.
    EXPECT_THAT(ToldTo(bea), IsEmpty());
}

// A refusal that is still on the screen would be out of date once the same friend makes an offer,
// so the offer must not queue behind it.
TEST_F(FriendPopups, AnOfferTakesThePlaceOfHisRefusalOnTheScreen) {
    Other& bea = MeetFriend();
    Skip(16);  // of the start
    for (auto [word, kind] : {std::pair(FriendEvent::Challenge, Kind::ChallengeReceived),
                              {FriendEvent::ChallengeResponse, Kind::ChallengeAccepted}}) {
        bea.chat->Send(ownId, {FriendEvent::CantPlayRightNow});
        WaitForPopup(Kind::CantPlay);
        bea.chat->Send(ownId, About(word));
        Wait(1);
        EXPECT_EQ(Shown(), kind);
        Answer("Cancel");
    }
}

// Whoever challenges him is told at once that he can't play now, and asked when he can.
TEST_F(FriendPopups, WhatComesInADuelIsShownInTheMenuAfterIt) {
    auto [bea, cid] = MeetTwoFriends();
    Skip(16);  // of the start
    // The yes after the duel is never a plain acceptance, since the friend has been refused
    // meanwhile. A challenge is answered by asking back, and a yes by a new challenge.
    struct Case {
        const char* name;
        FriendEvent word;
        double seconds;  // since the way into the duel began
        const char* question;
        FriendEvent yes;
    } cases[] = {
        {"while the menu fades", FriendEvent::Challenge, 0, "challenges", FriendEvent::ChallengeResponse},
        {"a challenge", FriendEvent::Challenge, 1, "challenges", FriendEvent::ChallengeResponse},
        {"a yes", FriendEvent::ChallengeResponse, 1, "accepts", FriendEvent::Challenge}};
    for (const Case& each : cases) {
        SCOPED_TRACE(each.name);
        GameStateManager::GoToState(GameStateType::GamePVP);
        Wait(each.seconds);
        for (Other* other : {&bea, &cid}) {
            other->chat->Send(ownId, About(each.word));
            EXPECT_THAT(ToldTo(*other), ElementsAre(FriendEvent::CantPlayRightNow));
        }
        Wait(1);
        EXPECT_FALSE(UIPopupGroup::IsPopupOpen());
        Duel()->QuitToMainMenu();
        WaitForMenu();

        WaitForWord("Bea", each.question);
        Answer("Accept");
        EXPECT_THAT(ToldTo(bea), ElementsAre(each.yes));
        WaitForWord("Bea", "Waiting for");
        // Her refusal ends the wait, so the queue can go on to Cid.
        bea.chat->Send(ownId, {FriendEvent::CantPlayRightNow});
        WaitForWord("Bea", "can't play");
        Answer("Cancel");
        WaitForWord("Cid", each.question);
        Answer("Cancel");
        EXPECT_THAT(ToldTo(cid), IsEmpty()) << "one no is enough";
    }
}

// Bea's refusal is out of date after the duel and is dropped. Cid's challenge stays but changes
// its kind, since she has gone offline and a minute has passed.
TEST_F(FriendPopups, OfWhatHasWaitedOutADuelOnlyWhatStillHoldsIsShown) {
    auto [bea, cid] = MeetTwoFriends();
    GameStateManager::GoToState(GameStateType::GamePVP);
    Wait(1);
    bea.chat->Send(ownId, {FriendEvent::CantPlayRightNow});
    cid.chat->Send(ownId, About(FriendEvent::Challenge));
    // Lets the challenge arrive before her line is taken away.
    Wait(0.2);
    cid.chat.reset();
    Skip(61);
    Duel()->QuitToMainMenu();
    WaitForMenu();
    WaitForPopup(Kind::PreviouslyChallenged);
    // Bea's word must be gone altogether, and not merely wait behind Cid's.
    EXPECT_EQ(PopUpQueue::Instance()->Count(), 0);
}

// One yes can lead to one duel only, so the other friend must hear at once that she is not to
// wait.
TEST_F(FriendPopups, WhoWaitsBehindAnAcceptedChallengeIsToldSo) {
    auto [bea, cid] = MeetTwoFriends();
    Skip(16);  // of the start
    for (FriendEvent word : {FriendEvent::ChallengeResponse, FriendEvent::Challenge}) {
        for (Other* each : {&bea, &cid}) each->chat->Send(ownId, About(word));
        WaitForWord("Bea", "");
        Answer("Accept");
        WaitForChallengeRoom();
        EXPECT_THAT(ToldTo(cid), ElementsAre(FriendEvent::CantPlayRightNow));
        Duel()->QuitToMainMenu();
        WaitForMenu();
    }
    // Being told so does not lose her challenge: it is asked when the duel is over.
    WaitForWord("Cid", "challenges");
}
}  // namespace
