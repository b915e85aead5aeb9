/*
 * Drives the whole game against a test server and scripted players, and checks how it treats what
 * arrives over the friends' chat. A test usually makes a friend, challenges through Channel(), and
 * lets an answer in either by the friend's own line or slipped straight into the game's line. It
 * then looks from both ends: at popup, game state and scene here, and at what ToldTo says the
 * friend has heard. Reading what a player has heard also empties it, so a bare ToldTo call before
 * a step discards older messages and its place matters. Later tests cut, replace or restart the
 * connection and check what comes back by itself and what waits for a touch.
 */
#include "base/guid.h"
#include "engine/scenes/resources.h"
#include "profile/user_profile_inventory.h"
#include "profile/user_profile_statistics.h"
#include "pve/gameplay_controller_pve.h"
#include "pve/pve_data.h"
#include "social/engagement.h"
#include "testing/menu_driver.h"
#include "testing/mission_driver.h"
#include "tests/friends/friends_test.h"

namespace {
class FriendsChannel : public FriendsTest {
protected:
    // The half second comes first, so that a change set off by a message just sent has time to
    // begin. A change under way counts as leaving, even while the current type is still the menu.
    static bool StaysInTheMenu() {
        Wait(0.5);
        return GameStateManager::CurrentType() == GameStateType::MainMenu && !GameStateManager::IsChanging();
    }
    // The game's own view. The friend must already be in its list, because the result is used
    // unchecked.
    static bool SeesOnline(const Other& other) { return Friends().GetFriendById(other.id)->IsOnline(); }
    // The first Heard clears older messages, so the last one after a new subscription carries the
    // current status. Whatever is read here is lost to a later ToldTo.
    int StatusSeenBy(Other& other) {
        other.chat->Heard();
        other.chat->Say({.op = chat::Op::Subscribe, .ids = {ownId}});
        return other.chat->Heard().back().statuses.at(ownId);
    }
    // A special offer follows the mission. It is awaited and closed here so that the menu is free
    // for the popup a test expects next.
    static void LeaveMission() {
        MissionDriver::Mission()->QuitToMainMenu();
        WaitFor("Active/SpecialOffer");
        PressKey("Escape");
    }
};

// Bea's open challenge matters: without it, an accept could be turned down merely because nothing
// was asked, and the sender would go untested.
TEST_F(FriendsChannel, AStrangerCanDoNothingEvenIfTheChatPassedHisWords) {
    Other& bea = MeetFriend();
    Other& eve = NewPlayer("Eve");
    GoOnline(eve);
    ASSERT_TRUE(Channel().ChallangeFriend(bea.id, "arena_1"));
    EXPECT_FALSE(Channel().ChallangeFriend(eve.id, "arena_1"));
    EXPECT_EQ(StatusSeenBy(eve), chat::offline);
    EXPECT_EQ(eve.Call(cloud::InviteFriend{{}, {.Id = ownId}}).Status, 1);
    EXPECT_EQ(eve.Call(cloud::StartChallenge{ownId, "arena_1"}).Status, 1);

    // AcceptFrom(bea) fits the open challenge in every text. Only the sender, Eve, is wrong.
    const chat::Body aboutDuels[] = {About(FriendEvent::Challenge),
                                     About(FriendEvent::ChallengeResponse),
                                     AcceptFrom(eve),
                                     AcceptFrom(bea),
                                     {FriendEvent::CantPlayRightNow}};
    // Each body goes twice, once through the chat and once past it, so the game's own check is
    // tested even where the server would have stopped the message.
    for (const chat::Body& body : aboutDuels) {
        eve.chat->Send(ownId, body);
        Slip(eve.id, body);
    }
    eve.chat->Send(ownId, {FriendEvent::FriendInvite, {{Key::Name, "Bea"}, {Key::Avatar, ""}}});
    for (auto type :
         {FriendEvent::FriendInviteAccept, FriendEvent::FriendInviteReject, FriendEvent::DeleteFriend})
        eve.chat->Send(ownId, {type});
    // This must stay ahead of the checks below: its wait gives the messages time to do something,
    // without which finding no popup would prove little.
    EXPECT_TRUE(StaysInTheMenu());
    EXPECT_FALSE(Shown());
    EXPECT_EQ(PopUpQueue::Instance()->Count(), 0);
    EXPECT_EQ(server->Count("DeleteChallenge"), 0);
    EXPECT_THAT(ToldTo(eve), IsEmpty());
}

TEST_F(FriendsChannel, WhatIsMalformedIsIgnored) {
    Other& bea = MeetFriend();
    // Written as raw text because chat::Write starts from a typed body. Among them are a body
    // without an arena, one with a number in the arena's place, and one that is a plain string and
    // no object. The envelope around them is sound.
    for (const char* body :
         {R"({"0":1})", R"({"0":1,"2":7})", R"({"0":9})", R"({"2":"arena_1"})", R"("hello")",
          R"({"0":1,"2":"arena_tutorial"})", R"({"0":1,"2":"arena_9"})", R"({"0":3,"2":"arena_1"})"})
        route->slipped.push_back(
            Concat(R"({"op":"Delivered","from":")", bea.id, R"(","to":"","body":)", body, "}"));
    // Here the envelope itself is broken, so parsing fails before there is a sender or a body.
    route->slipped.push_back("{");
    EXPECT_TRUE(StaysInTheMenu());
    EXPECT_FALSE(Shown());
    // A good challenge afterwards shows that the bad messages have not stopped the channel from
    // reading.
    Slip(bea.id, About(FriendEvent::Challenge));
    WaitForPopup(Kind::ChallengeReceived);
}

TEST_F(FriendsChannel, OnlyAnAcceptThatMatchesThePlayersOwnWordMovesHim) {
    Other& bea = MeetFriend();
    auto challenge = [&] { ASSERT_TRUE(Channel().ChallangeFriend(bea.id, "arena_1")); };
    // Spoils one text of an otherwise fitting accept, so that a refusal can only be due to that
    // text.
    auto with = [&](Key key, std::string text) {
        chat::Body body = AcceptFrom(bea);
        body.texts[key] = std::move(text);
        return body;
    };
    // The step before sets what the player has asked for, then the accept arrives. The limit on
    // waiting lies between two numbers in this test: after 61 seconds the accept is refused, after
    // 58 it still counts.
    struct Case {
        const char* name;
        std::function<void()> before;
        chat::Body accept;
    } cases[] = {
        {"unasked", [] {}, AcceptFrom(bea)},
        {"another arena", challenge, AcceptFrom(bea, "arena_2")},
        {"a room that is no GUID", challenge, with(Key::RoomName, "lobby")},
        {"for somebody else", challenge, with(Key::PlayerA, "77A0")},
        {"in another's name", challenge, with(Key::PlayerB, "77A0")},
        {"too late", [&] { challenge(), Skip(61); }, AcceptFrom(bea)},
        {"after his no", [&] { challenge(), Slip(bea.id, {FriendEvent::CantPlayRightNow}); },
         AcceptFrom(bea)},
    };
    for (const Case& each : cases) {
        SCOPED_TRACE(each.name);
        each.before();
        // Drops the challenge she has just been sent, so that the check below sees the refusal
        // alone.
        ToldTo(bea);
        Slip(bea.id, each.accept);
        ASSERT_TRUE(StaysInTheMenu());
        EXPECT_THAT(ToldTo(bea), ElementsAre(FriendEvent::CantPlayRightNow));
    }

    challenge();
    Skip(58);
    bea.chat->Send(ownId, AcceptFrom(bea));
    WaitForChallengeRoom();
    // The room comes from her accept, where AcceptFrom has put this constant.
    EXPECT_EQ(Duel()->Network()->StartMatchConfig->RoomName, room);
    WaitFor("Bea");

    // The reference turns false once the controller is destroyed, so it shows that the second
    // accept has neither ended nor replaced this duel.
    Ref<GameplayControllerPVP> duel = Duel();
    ToldTo(bea);
    bea.chat->Send(ownId, AcceptFrom(bea));
    Wait(1);
    EXPECT_TRUE(duel);
    EXPECT_THAT(ToldTo(bea), IsEmpty()) << "he is with her already";

    Skip(21);  // she never comes
    WaitForPopup(Kind::CantPlay);
}

// Wherever the player is, an accept must take him to the room without asking whether he wants to
// leave. The three places are a running mission, one whose start is still unanswered, and a search
// whose scene change is not over.
TEST_F(FriendsChannel, AnAcceptFetchesThePlayerFromAMissionAndFromAChangeOfState) {
    Other& bea = MeetFriend();
    int prompts = 0;
    const std::function<void()> places[] = {
        [] { MissionDriver::Enter(1); },
        [this] {  // the way into one: the server's answer comes just after the yes
            server->Delay("StartPVEGame", 0.05);
            MissionDriver::Offer(1);
            Tap("StartMission/Window/Content/Buttons/Play");
        },
        [] { GameStateManager::GoToState(GameStateType::GamePVP); },  // an ordinary search, still fading in
    };
    for (const auto& go : places) {
        ASSERT_TRUE(Channel().ChallangeFriend(bea.id, "arena_2"));
        go();
        // Counting begins after go(), because the way there can open windows of its own, such as
        // StartMission. It ends at the room, before the way back to the menu.
        UIPopupGroup::onPopupOpened.Add(&listener, [&](const Type&) { ++prompts; });
        chat::Body yes = AcceptFrom(bea, "arena_2");
        // A new room each round, so that no two rounds share one.
        yes.texts[Key::RoomName] = ToText(Guid::New());
        bea.chat->Send(ownId, yes);
        WaitForChallengeRoom();
        UIPopupGroup::onPopupOpened.RemoveAll(&listener);
        EXPECT_EQ(Duel()->ArenaSet()->SelectedArena()->Id(), "arena_2");
        // Nothing of the place he left may remain: no mission scene, no menu scene and no open
        // popup.
        EXPECT_FALSE(Scenes::Find("GameplayPVE") || Scenes::Find("UIOutgame") || UIPopupGroup::IsPopupOpen());
        Duel()->QuitToMainMenu();
        WaitForMenu();
    }
    EXPECT_EQ(prompts, 0);
    // An ordinary search after all this must not be taken for a challenge, so the mark of one must
    // not outlive its duel.
    GameStateManager::GoToState(GameStateType::GamePVP);
    Wait(1);
    EXPECT_FALSE(NetworkGameController::IsChallengeMatch());
}

TEST_F(FriendsChannel, AnotherWordOfTheFriendOnTheWayToTheRoomIsNoReasonToSendHimAway) {
    Other& bea = MeetFriend();
    ASSERT_TRUE(Channel().ChallangeFriend(bea.id, "arena_1"));
    MissionDriver::Enter(1);
    // Clears the challenge sent above. From here on, a single refusal would reach Bea while she
    // waits in the room and tell her that he isn't coming.
    ToldTo(bea);
    for (const chat::Body& body : {AcceptFrom(bea), About(FriendEvent::Challenge)})
        bea.chat->Send(ownId, body);
    WaitForChallengeRoom();
    EXPECT_THAT(ToldTo(bea), IsEmpty());
}

// There is no reload after NewFriend, so the game's list lacks Bea. The name in the popup must
// therefore be found out when the challenge arrives. She has a line in both rounds, which ToldTo
// needs. What differs is the way of the challenge: the chat in the first, the server's function in
// the second.
TEST_F(FriendsChannel, AFriendOfWhomTheGameHasNotHeardIsHeardAllTheSame) {
    for (bool isOnline : {true, false}) {
        Other& bea = NewFriend("Bea");
        GoOnline(bea);
        if (isOnline)
            bea.chat->Send(ownId, About(FriendEvent::Challenge));
        else
            bea.Call(cloud::StartChallenge{ownId, "arena_1"});
        WaitForPopup(Kind::ChallengeReceived);
        EXPECT_THAT(PopupText(), HasSubstr("<b>Bea</b>"));
        Answer("Cancel");
        EXPECT_THAT(ToldTo(bea), ElementsAre(FriendEvent::CantPlayRightNow));
        Wait(1);
        // Closes whatever came up behind the first popup, so that the next round starts with
        // nothing shown.
        if (Shown()) Answer("Cancel");
    }
}

TEST_F(FriendsChannel, ARefusalEndsTheWaitInTheRoomAndIsToldThen) {
    Other& bea = MeetFriend();
    // The refusal comes once right after the tap, and once when he has had time to get under way.
    for (double seconds : {0.1, 3.}) {
        bea.chat->Send(ownId, About(FriendEvent::Challenge));
        WaitForPopup(Kind::ChallengeReceived);
        Tap("ChallengePopup/Window/Content/Buttons/Accept");
        Wait(seconds);
        bea.chat->Send(ownId, {FriendEvent::CantPlayRightNow});
        // The short limit ties the popup to her refusal, rather than to a wait in the room that
        // has run out.
        WaitUntil([] { return Shown() == Kind::CantPlay; }, "the refusal", 3);
        EXPECT_EQ(GameStateManager::CurrentType(), GameStateType::MainMenu);
        Answer("Cancel");
    }

    SCOPED_TRACE("and whoever challenges him can play");
    GameStateManager::GoToState(GameStateType::GamePVP);
    Wait(1);
    // Both arrive during a search, the refusal first. Back in the menu the challenge must be the
    // one shown, since a friend who challenges can evidently play, and it must still be there a
    // second later.
    for (chat::Body body : {chat::Body{FriendEvent::CantPlayRightNow}, About(FriendEvent::Challenge)})
        bea.chat->Send(ownId, body);
    Duel()->QuitToMainMenu();
    WaitForMenu();
    // Asks the queue at once, so that the check sees its first choice.
    PopUpQueue::Instance()->ShowNext();
    EXPECT_EQ(Shown(), Kind::ChallengeReceived);
    Wait(1);
    EXPECT_EQ(Shown(), Kind::ChallengeReceived);
}

TEST_F(FriendsChannel, AnAcceptOverAMissionsEndLosesNoStar) {
    Other& bea = MeetFriend();
    ASSERT_TRUE(Channel().ChallangeFriend(bea.id, "arena_1"));
    MissionDriver::WinEasily(1);
    bea.chat->Send(ownId, AcceptFrom(bea));
    WaitForChallengeRoom();
    // Exactly one report: none would lose the star, and a second would mean the end was handled
    // twice. The star is then looked up in the mission data, the player's profile and the server's
    // account.
    EXPECT_EQ(server->Count("UpdatePVEProgress"), 1);
    EXPECT_EQ(Resources::FindAsset<PVEData>("PVEData")->StarsEarned(1), 1);
    EXPECT_EQ(UserProfile::Current()->Statistics->MissionStars(), 1);
    server->WithAccount(
        ownId, [](Account& account) { EXPECT_EQ(account.Statistic(PlayerStatisticName::MissionStars), 1); });
}

TEST_F(FriendsChannel, WhatAnAcceptEndsIsToldAfterTheDuel) {
    // The text told is a regular expression that must match the whole message. For the chest it
    // leaves open what was inside and asks only for a plus sign with something after it.
    const struct {
        const char* name;
        std::function<void()> reach;
        const char* told;
    } moments[] = {
        {"a mission", [] { MissionDriver::Enter(1); }, "Your mission was cut short.<br>It cost 1 life."},
        {"a chest",
         [] {
             // The chest is on the screen but not yet tapped when the accept comes.
             Tap("Free Chest");
             WaitFor("Tap to open!");
         },
         "You opened a chest!<br>\\+.+"}};
    Other& bea = MeetFriend();
    for (const auto& [name, reach, told] : moments) {
        SCOPED_TRACE(name);
        ASSERT_TRUE(Channel().ChallangeFriend(bea.id, "arena_1"));
        reach();
        bea.chat->Send(ownId, AcceptFrom(bea));
        WaitForChallengeRoom();
        Duel()->QuitToMainMenu();
        WaitForMenu();
        WaitFor("FloatingText/Plate/Text", 30);  // after the popup that Bea can't play
        EXPECT_THAT(TextOf("FloatingText/Plate/Text"), testing::MatchesRegex(told));
        // The text must be gone before the next round, which would otherwise find the old one at
        // once.
        WaitUntil([] { return !Sees("FloatingText/Plate/Text"); });
    }
}

TEST_F(FriendsChannel, AChallengerWhoHasSpentHisCoinsCantPlay) {
    Other& bea = MeetFriend();
    UserProfileInventory& inventory = *UserProfile::Current()->Inventory;
    const int coins = inventory.SoftCurrency();
    ASSERT_TRUE(Channel().ChallangeFriend(bea.id, "arena_1"));
    MissionDriver::Enter(1);
    ToldTo(bea);
    // He could pay when he challenged. That is not enough, because the price is checked again when
    // the accept comes, and he then stays in his mission.
    inventory.SetSoftCurrency(0);
    bea.chat->Send(ownId, AcceptFrom(bea));
    ASSERT_THAT(ToldTo(bea), ElementsAre(FriendEvent::CantPlayRightNow));
    EXPECT_TRUE(Sees("You can't afford this yet."));
    Wait(1);
    EXPECT_EQ(GameStateManager::CurrentType(), GameStateType::GamePVE);

    SCOPED_TRACE("the bill comes while he is on the way");
    inventory.SetSoftCurrency(coins);
    ASSERT_TRUE(Channel().ChallangeFriend(bea.id, "arena_1"));
    ToldTo(bea);
    bea.chat->Send(ownId, AcceptFrom(bea));
    // The coins go only once he counts as being in a duel. Any earlier, and the accept would be
    // refused on arrival as in the first half.
    WaitUntil(Engagement::IsInDuel);
    inventory.SetSoftCurrency(0);
    WaitUntil([] { return !Engagement::IsInDuel(); });
    EXPECT_TRUE(StaysInTheMenu());
    EXPECT_THAT(ToldTo(bea), ElementsAre(FriendEvent::CantPlayRightNow));
}

// Nothing is awaited between her accept and his own. He must land in the room she named, and she
// must hear his accept and no refusal after it.
TEST_F(FriendsChannel, WhenBothAcceptAtOnceTheFirstRoomHolds) {
    Other& bea = MeetFriend();
    ASSERT_TRUE(Channel().ChallangeFriend(bea.id, "arena_1"));
    ToldTo(bea);
    bea.chat->Send(ownId, AcceptFrom(bea));
    ASSERT_TRUE(Channel().AcceptChalange(bea.id, "arena_1"));
    WaitForChallengeRoom();
    EXPECT_EQ(Duel()->Network()->StartMatchConfig->RoomName, room);
    EXPECT_THAT(ToldTo(bea), ElementsAre(FriendEvent::ChallengeAccept));
}

// MeetFriend ends in a reload, so the first response comes soon after a start. It is refused
// without a popup and its challenge deleted on the server. After 15 more seconds the same response
// is shown and can be accepted.
TEST_F(FriendsChannel, AResponseIsDeclinedUnseenShortlyAfterTheStart) {
    Other& bea = MeetFriend();
    bea.chat->Send(ownId, About(FriendEvent::ChallengeResponse));
    EXPECT_THAT(ToldTo(bea), ElementsAre(FriendEvent::CantPlayRightNow));
    EXPECT_EQ(server->Count("DeleteChallenge"), 1);
    Skip(15);
    bea.chat->Send(ownId, About(FriendEvent::ChallengeResponse));
    WaitForPopup(Kind::ChallengeAccepted);
    Answer("Accept");
    WaitForChallengeRoom();
}

TEST_F(FriendsChannel, AHiddenWindowIsOfflineWithoutAnotherFrame) {
    Other& bea = MeetFriend();
    Skip(100);
    EXPECT_NE(StatusSeenBy(bea), chat::offline) << "the heartbeat keeps the line";
    // StatusSeenBy runs no frame of the game, so the word that he is offline must leave during
    // SetPaused itself. A hidden window may get no further frame to send it in.
    App::SetPaused(true);
    EXPECT_EQ(StatusSeenBy(bea), chat::offline);
    EXPECT_FALSE(SeesOnline(bea));
    App::SetPaused(false);
    Channel().Connect();
    Wait(0.2);
    EXPECT_TRUE(SeesOnline(bea));
    EXPECT_EQ(StatusSeenBy(bea), chat::online);
    EXPECT_EQ(route->chatLines, 3) << "one for each start-up, and one now";
    EXPECT_FALSE(Shown()) << "he is announced once";
}

TEST_F(FriendsChannel, ALostLineIsTriedAgainWithGrowingPausesAndAReplacedOneIsNot) {
    const int before = route->chatLines;
    server->Kill();
    // The pauses grow by a second: 1, 2, 3 and 4 make attempts at 1, 3, 6 and 10. A fifth pause of
    // 5 would end at 15, which lies within the 8 seconds skipped after the restart, from 12 to 20.
    Skip(12);  // after 1, 3, 6 and 10 seconds
    EXPECT_EQ(route->chatLines - before, 4);
    server->Restart();
    Skip(8);
    EXPECT_TRUE(Channel().IsConnectedToLobby());

    // Another machine takes over the account, once after this game has regained its line and once
    // while it is still without one. In the second case the game's next attempt must not push the
    // newer line out.
    for (bool isLineCut : {false, true}) {
        SCOPED_TRACE(isLineCut);
        Reload();
        server->CutLines();
        if (!isLineCut) {
            Skip(5);
            EXPECT_TRUE(Channel().IsConnectedToLobby());
        }
        TestPlayer elsewhere = OwnAccount();
        Chatter newer(*server, elsewhere);
        Skip(35);
        // Both halves count: a game that had connected again would have closed the newer line.
        EXPECT_FALSE(Channel().IsConnectedToLobby() || newer.IsClosed());
    }

    SCOPED_TRACE("he has come back to where he was before, to a mission, while this line was cut");
    TestPlayer elsewhere = OwnAccount();
    // Fetched before the reload, so the other machine returns with a token older than this game's
    // latest start. This game must give way all the same.
    const std::string token = elsewhere.Call(direct::GetRoomToken{}).Token;
    Reload();
    server->CutLines();
    Chatter there(*server);
    there.Say({.op = chat::Op::ComeBack, .id = ownId, .token = token, .version = GamesReleaseVersion()});
    Skip(35);
    EXPECT_FALSE(Channel().IsConnectedToLobby() || there.IsClosed());
}

TEST_F(FriendsChannel, WhoComesBackFromAnotherMachineHasAllAsItIsNowAfterTheFirstTap) {
    Other& bea = MeetFriend();
    server->Delay("GetTime", 2);  // on a slow line a ping is always under way
    for (bool isOpenThere : {false, true}) {
        SCOPED_TRACE(isOpenThere);
        TestPlayer elsewhere = OwnAccount();
        // Optional, so that the other machine's line can be closed in the middle of a round.
        std::optional<Chatter> there(std::in_place, *server, elsewhere);
        Wait(1);
        ASSERT_FALSE(SeesOnline(bea));
        int coins = 0;
        // Changed directly in the server's account, as if won on the other machine. A game that
        // merely reconnected would still show the old balance.
        server->WithAccount(ownId, [&](Account& account) {
            account.AddBalance("SC", 5);
            coins = account.Balance("SC");
        });
        if (!isOpenThere) there.reset();
        const int before = route->chatLines;
        // This touch leads to a reload, hence the wait for the menu and the fresh balance, friend
        // popup and single new chat line after it.
        Tap("PageBar/Community");
        WaitForMenu();
        EXPECT_EQ(UserProfile::Current()->Inventory->SoftCurrency(), coins);
        WaitForPopup(Kind::FriendOnline);
        Answer("Cancel");
        EXPECT_EQ(route->chatLines, before + 1);
        EXPECT_EQ(StatusSeenBy(bea), chat::online);
        EXPECT_TRUE(!there || there->IsClosed());
        bea.chat->Send(ownId, About(FriendEvent::Challenge));
        WaitForPopup(Kind::ChallengeReceived);
        Answer("Cancel");
    }
}

TEST_F(FriendsChannel, WhoComesBackToSomethingUnfinishedHasHisFriendsAtOnceAndTheRestInTheMenu) {
    struct Case {
        const char* name;
        // What begin leaves open, end finishes. In between, a touch may bring the line back but
        // must not reload the game.
        std::function<void()> begin, end;
    } cases[] = {{"a popup", [] { Tap("Bar/Settings"); }, [] { PressKey("Escape"); }},
                 {"an unanswered call",
                  [this] {
                      // The touch comes about one second after the call and the checks 0.2 later,
                      // well inside these 3 seconds, so the call is still unanswered.
                      server->Delay("SetTester", 3);
                      UserProfile::SetTester();
                  },
                  [] { Wait(3); }},
                 {"a mission",
                  [] {
                      MissionDriver::Enter(1);
                      Tap("Boosters/Window/Content/Play");
                  },
                  LeaveMission}};
    Other& bea = MeetFriend();
    for (const Case& each : cases) {
        SCOPED_TRACE(each.name);
        each.begin();
        TestPlayer elsewhere = OwnAccount();
        Chatter there(*server, elsewhere);
        Wait(1);
        ASSERT_FALSE(SeesOnline(bea));
        // Friends are visible again within 0.2 seconds. The popup about Bea has to wait until end
        // has run.
        TapAt({1, 1});
        EXPECT_FALSE(GameStateManager::IsReloading());
        Wait(0.2);
        EXPECT_TRUE(SeesOnline(bea));
        each.end();
        WaitForPopup(Kind::FriendOnline);
        Answer("Cancel");
    }
}

// A restart is no other machine: nobody needs to tap first.
TEST_F(FriendsChannel, WhoRestsInTheMenuAfterTheServersRestartIsOnlineAndCanBeChallenged) {
    struct Case {
        const char* name;
        std::function<void()> begin, end;
        // True where the menu is up but the player is in the middle of something. He must then not
        // be interrupted, and a challenge is refused without being shown.
        bool isBusyThere = false;
    } cases[] = {{"he has been there", [] {}, [] {}},
                 {"he closes a popup", [] { Tap("Bar/Settings"); }, [] { PressKey("Escape"); }, true},
                 {"he lets a page go",
                  [] {
                      // The finger goes down and drags the page 200 to the left, but is lifted
                      // only in end, so the gesture is under way when the server restarts.
                      Input::FeedTouch(1, TouchPhase::Began, {540, 900});
                      Wait(0.1);
                      Input::FeedTouch(1, TouchPhase::Moved, {340, 900});
                  },
                  [] {
                      Input::FeedTouch(1, TouchPhase::Ended, {340, 900});
                  },
                  true},
                 {"he has typed whom he looks for",
                  [] {
                      Tap("PageBar/Community");
                      Tap("Head/Search");
                      Input::FeedText("Be");
                  },
                  [] { PressKey("Return"); }, true},
                 {"he comes from a mission", [] { MissionDriver::Enter(1); }, LeaveMission}};
    Other& bea = MeetFriend();
    for (const Case& each : cases) {
        SCOPED_TRACE(each.name);
        each.begin();
        // Turns false if a reload replaces the manager, which is how an interruption is noticed
        // below.
        const Ref<GlobalManager> before = GlobalManager::Instance();
        server->Restart();
        // Gives Bea a new line, as the restart has ended her old one.
        GoOnline(bea);
        Skip(5);
        EXPECT_EQ(StatusSeenBy(bea), chat::online);
        if (each.isBusyThere) {
            EXPECT_TRUE(before) << "he was interrupted";
            bea.chat->Send(ownId, About(FriendEvent::Challenge));
            EXPECT_THAT(ToldTo(bea), ElementsAre(FriendEvent::CantPlayRightNow));
            EXPECT_FALSE(Shown()) << "he could not accept it";
        }
        each.end();
        WaitForPopup(Kind::FriendOnline);
        Answer("Cancel");
        bea.chat->Send(ownId, About(FriendEvent::Challenge));
        WaitForPopup(Kind::ChallengeReceived);
        EXPECT_TRUE(HasButton("Accept"));
        Answer("Cancel");
        // Discards the refusal that Cancel has sent, or the next round would count it with its
        // own.
        ToldTo(bea);
    }
}

TEST_F(FriendsChannel, TheTokenIsAskedForUntilOneWorks) {
    // The first request is refused and the second answered with a token that doesn't work, so the
    // third is the first that can succeed. That happens between 8 and 11 seconds after the reload.
    server->Refuse("GetRoomToken", ErrorCode(1123), 1);
    server->Replace("GetRoomToken", R"({"Token":"stale"})", 1);
    Reload();
    Skip(8);
    EXPECT_FALSE(Channel().IsConnectedToLobby());
    Skip(3);
    EXPECT_TRUE(Channel().IsConnectedToLobby());
    // Only the refusal logs an error. The token that fails is replaced without one.
    EXPECT_THAT(TakeErrors(), ElementsAre(HasSubstr("get token failed")));
}

TEST_F(FriendsChannel, WhoTapsWithoutASessionAsksNoMoreOftenForAToken) {
    server->Refuse("GetRoomToken", ErrorCode::NoSession);
    UserProfile::Current()->Token = "of a session that is over";
    // The open popup keeps the touches below from reloading the game.
    Tap("Bar/Settings");
    server->CutLines();
    Wait(4);
    BackendClient::SetOutdated();
    for (int tap = 0; tap < 20; ++tap) {
        TapAt({1, 1});
        Wait(0.2);
    }
    // Counted after the touches. If each of the 20 had started retries of its own, far more than 3
    // or 4 requests would fall into the next 20 seconds.
    const int before = server->Count("GetRoomToken");
    Skip(20);
    EXPECT_THAT(server->Count("GetRoomToken") - before, testing::AllOf(testing::Ge(3), testing::Le(4)));
    TakeErrors();
}
}  // namespace
