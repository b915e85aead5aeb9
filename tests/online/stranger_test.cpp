/*
 * Plays the real game against a second room client in the same process, whose moves each test
 * scripts. OpenRoom gives that opponent an account and a room, Search sends the game into the duel
 * scene, UntilFound waits for the pairing, and BeginHisTurn goes on to his first turn. From there
 * the tests raise events or set properties through peer and watch duel, which the creation
 * callback fills in and which turns null once the scene is gone. Both sides advance inside waits
 * such as Until, so whatever is sent takes effect only there.
 */
#include <gmock/gmock.h>
#include <cmath>
#include "backend/line/server_route.h"
#include "engine/scenes/resources.h"
#include "match/aiming/drag_handler.h"
#include "match/aiming/shoot_handler.h"
#include "match/player_controller.h"
#include "match/skill.h"
#include "profile/user_profile.h"
#include "profile/user_profile_data.h"
#include "profile/user_profile_inventory.h"
#include "protocol/functions/login.h"
#include "pvp/gameplay_controller_pvp.h"
#include "pvp/network_game_controller.h"
#include "pvp/online/game_chat.h"
#include "pvp/online/online_duel.h"
#include "pvp/online/reconnect.h"
#include "pvp/online/shoot_online.h"
#include "pvp/online/sync.h"
#include "pvp/room/zelmot_game_client.h"
#include "social/friend_item.h"
#include "testing/game_test.h"
#include "testing/log_listener.h"
#include "testing/menu_driver.h"

namespace {
using CustomTypes::Code;
using GameEvent = ZelmotGameClient::GameEvent;
constexpr double longFrame = 0.1;  // seconds

struct Peer : RoomClient {
    std::vector<rooms::Value> messages;  // of the quick chat

    using RoomClient::RoomClient;
    void OnEvent(const rooms::Message& event) override {
        if (event.event == uint8_t(GameEvent::Message)) messages.push_back(event.content);
    }
};

// The whole game, and in the same process an opponent who does only what the test says.
class Stranger : public GameTest {
protected:
    Referable listener;
    Peer peer{ZelmotGameClient::AppId, ZelmotGameClient::AppVersion};
    PlayerProps props;
    Ref<GameplayControllerPVP> duel;
    // Handed over when a controller is created, so it must be set or reset before Search. Empty
    // means an ordinary search.
    std::optional<StartMatchConfig> challenge;
    std::string hisId, hisToken;
    int refusals = 0;
    int32_t seatTime = 0;  // milliseconds for which his room waits for a lost line

    void SetUp() override {
        GameTest::SetUp();
        StartInMenu();
        props = PlayerProps(*UserProfile::Current());
        GameplayController::onControllerCreated.Add(&listener, [this](GameplayController* created) {
            duel = static_cast<GameplayControllerPVP*>(created);
            duel->Network()->StartMatchConfig = challenge;
        });
        onLogLine.Add(&listener, [this](const LogLine& line) {
            refusals += line.text.find("was refused") != line.text.npos;
        });
    }

    // Runs frames of the game, each followed by one service of the peer, until the condition
    // holds, and returns the game seconds that took. A condition that holds already costs no frame
    // and returns 0. Running out of time throws, which ends the test unless the caller catches it,
    // as EXPECT_NO_THROW does in untilTold.
    double Until(const std::function<bool()>& isSo, double seconds = 30) {
        const double start = Time::SinceStart();
        while (!isSo()) {
            if (Time::SinceStart() - start > seconds) throw std::runtime_error("Waited in vain");
            App::Frame(longFrame);
            peer.Service();
        }
        return Time::SinceStart() - start;
    }
    // The limit is one second beyond the goal, so that the overshoot of the last frame does not
    // count as a timeout.
    void Pass(double seconds) {
        Until([end = Time::SinceStart() + seconds] { return Time::SinceStart() >= end; }, seconds + 1);
    }

    // An earlier duel must be gone by now, or the wait would end at once on the old one; hence
    // Leave between two searches.
    void Search() {
        GameStateManager::GoToState(GameStateType::GamePVP);
        Until([&] { return bool(duel); });
    }
    double UntilFound() {
        return Until([&] { return duel->PvpGameInfo(); });
    }
    void Leave() {
        duel->QuitToMainMenu();
        WaitForMenu();
        Wait(1);
    }
    void LogHimIn() {
        peer.Connect(hisId, hisToken);
        Until([&] { return peer.GetState() == RoomClient::State::LoggedIn; });
    }
    // Makes a new account each time, so hisId changes with every call, and LogHimIn later brings
    // back the latest one. The request to create the room is sent but not awaited: the next wait
    // services the peer and carries it out.
    std::string OpenRoom() {
        TestPlayer player(*server);
        hisId = player.id;
        hisToken = player.Call(direct::GetRoomToken{}).Token;
        peer.Disconnect();
        peer.SetLocalProperties(
            {{PlayerProps::key,
              ZelmotGameClient::Pack(Code::PlayerProps, CustomTypes::PlayerPropsToByteArray(props))}});
        LogHimIn();
        const Arena& arena = *Resources::FindAsset<ArenaSet>("ArenaSet")->Items.front();
        // C3 to C5 are the level and the accepted range that a search filters by. With all three
        // at 0 the room suits a player of level 0.
        peer.Request(
            {.op = rooms::Operation::Create,
             .name = hisId,
             .options = rooms::RoomOptions{.playerTtl = seatTime,
                                           .emptyRoomTtl = seatTime,
                                           .properties = {{"C0", props.ABTestGroupName},
                                                          {"C1", arena.HashCode()},
                                                          {"C2", arena.Id()},
                                                          {"C3", 0},
                                                          {"C4", 0},
                                                          {"C5", 0}},
                                           .lobbyProperties = {"C0", "C1", "C2", "C3", "C4", "C5"}}});
        return hisId;
    }
    // He is first in the room, so he plays the bottom and begins.
    void Meet() {
        OpenRoom();
        Search();
        UntilFound();
    }
    // Meet alone leaves the game waiting in the handshake. The property set here is his half of
    // it, and without it the shooting state is not reached.
    void BeginHisTurn() {
        Meet();
        peer.SetLocalProperties(
            {{ZelmotGameClient::ACTION, uint8_t(PVPWaitForAction::Action::ReadyForGame)}});
        UntilIn<GameplayStateShootOnline>();
    }
    template <class State>
    void UntilIn() {
        Until([&] { return duel->CurrentState() && typeid(*duel->CurrentState()) == typeid(State); });
    }
    void Send(GameEvent code, rooms::Value content = {}) {
        peer.RaiseEvent(uint8_t(code), std::move(content));
    }
    void SendSkill(const std::string& id) {
        Send(GameEvent::UseSkill,
             ZelmotGameClient::Pack(Code::NetworkSkill, CustomTypes::ObjectToByteArray(NetworkSkill{id})));
    }
    // Plays the part of the snapshot that his game shares at the end of a turn. He is the bottom
    // player, so charge goes into bottomDamageDone and shows up as Him()->DamageDone().
    void Publish(const Game& game, int charge = 0) {
        peer.SetRoomProperties(
            {{"game", ZelmotGameClient::Pack(Code::Game, CustomTypes::SerializeGame(game))},
             {"topDamageDone", 0},
             {"bottomDamageDone", charge}});
    }
    PlayerController* Him() const { return duel->RemotePlayerController(); }
    // Seen from the player of the real game: Win means that the stranger has lost.
    MatchResult Result() const { return duel->PvpGameInfo()->LocalPlayerMatchResult; }
};

TEST_F(Stranger, WhateverFailsInASearchTheBotComesAfterItsTime) {
    std::string& token = UserProfile::Current()->Token;
    const std::function<void()> troubles[] = {
        [] {}, [&] { token = "stale"; }, [&] { server->Refuse("GetRoomToken", ErrorCode::ServerFailed); }};
    for (const auto& trouble : troubles) {
        trouble();
        Search();
        EXPECT_NEAR(UntilFound(), 10, 0.6);
        EXPECT_TRUE(duel->PvpGameInfo()->BotGame);
        EXPECT_FALSE(NetworkGameController::IsOnline());
        Leave();
    }
    EXPECT_EQ(server->Count("GetRoomToken"), 1 + 3)
        << "the stale one is forgotten, and asked for three times";
    EXPECT_EQ(server->Count("StartGame"), 0) << "he has left before the start";
    EXPECT_THAT(TakeErrors(),
                testing::Contains(testing::StartsWith("The token for rooms was not issued: ")).Times(3));
}

// He has tapped "Duel!" before his game could hear of it.
TEST_F(Stranger, WhoHasPlayedElsewhereMeetsNobodyAndReadsAllAnewInTheMenu) {
    OpenRoom();
    TestPlayer elsewhere(*server, UserProfile::Current()->DeviceId);
    int coins = 0;
    // The same device has logged in a second time and the balance changes on the server alone, so
    // the game holds an outdated profile when it searches.
    server->WithAccount(elsewhere.id, [&](Account& account) {
        account.AddBalance("SC", 5);
        coins = account.Balance("SC");
    });
    Search();
    Until([&] { return !duel; }, 5);
    EXPECT_FALSE(peer.OtherPlayer());
    WaitUntil([&] {
        const UserProfile* profile = UserProfile::Current();
        return profile && profile->Inventory && profile->Inventory->SoftCurrency() == coins;
    });
}

TEST_F(Stranger, TheLogTellsWhoLeftWhenAndWhoIsWaitedFor) {
    LogListener log;
    // Turns the exception of Until into a failure that names the missing line, and the test goes
    // on. The lines are not cleared in between, so a text that was logged earlier would satisfy
    // the wait at once.
    auto untilTold = [&](const char* line) {
        EXPECT_NO_THROW(Until([&] { return std::ranges::count(log.lines, line) > 0; })) << line;
    };
    Meet();
    untilTold("waiting for action: ReadyForGame");
    peer.Disconnect();
    untilTold("Other player left entering game to end it");
    untilTold("Start waiting for the opponent's reconnect");
    Leave();

    seatTime = 40'000;
    BeginHisTurn();
    server->CutLines();
    untilTold("Start waiting for reconnect");
    untilTold("Stop waiting for reconnect, reconnected");
    EXPECT_EQ(TakeErrors().size(), 1u);
    Leave();

    BeginHisTurn();
    // A stored result of None counts as a draw and ends the duel without a shot being played.
    peer.SetIfAbsent("result0", uint8_t(PlayerType::None));
    Until([&] { return duel->HasEnded(); });
    duel->Online()->AskForRematch([] {});
    peer.Disconnect();
    untilTold("Other player left during waiting for Action.Rematch");
}

TEST_F(Stranger, AChallengeThatNobodyTakesEndsInTheMenuAndTheNextSearchGetsTheBot) {
    challenge = {"ours", UIFriendItem(), "arena_1"};
    Search();
    // The room "ours" gets no second player, and after about 30 seconds the scene gives up; the 40
    // are just the limit of the wait.
    EXPECT_NEAR(Until([&] { return !duel; }, 40), 30, 2);
    WaitForMenu();
    Wait(1);
    challenge.reset();
    Search();
    UntilFound();
    EXPECT_TRUE(duel->PvpGameInfo()->BotGame);
}

// As when the window was minimised for some seconds just then.
TEST_F(Stranger, ALineLostOnTheWayToAFriendsRoomComesBackWhileHeWaitsThere) {
    challenge = {OpenRoom(), UIFriendItem(), "arena_1"};
    peer.Disconnect();
    Search();
    // Makes sure that the cut comes while the game is still on its way; later it would test the
    // return to a room instead.
    ASSERT_EQ(duel->Network()->Client()->GetState(), RoomClient::State::Connecting);
    server->CutLines();
    LogHimIn();
    peer.Request({.op = rooms::Operation::Join, .name = hisId, .options = rooms::RoomOptions{}});
    EXPECT_LT(UntilFound(), 5);
    EXPECT_FALSE(duel->PvpGameInfo()->BotGame);
}

TEST_F(Stranger, NobodyWaitsForAFriendWhoHasGivenUpTheWait) {
    const rooms::Request join{.op = rooms::Operation::Join,
                              .name = "ours",
                              .options = rooms::RoomOptions{.playerTtl = 100, .emptyRoomTtl = 60'000}};
    OpenRoom();
    peer.Disconnect();
    challenge = {"ours", UIFriendItem(), "arena_1"};
    challenge->RemotePlayer.PlayfabId = hisId;
    Search();
    Until([&] { return duel->Network()->Client()->IsInRoom(); });
    Leave();
    LogHimIn();
    // Join with options also opens a room that does not exist, as the second half relies on. So
    // his staying outside shows that "ours" is still held but admits nobody.
    peer.Request(join);
    Pass(1);
    EXPECT_FALSE(peer.IsInRoom());

    SCOPED_TRACE("the other way round");
    challenge->RoomName = "his";
    rooms::Request create = join;
    create.name = "his";
    peer.Request(create);
    Until([&] { return peer.IsInRoom(); });
    // Closed before he leaves and kept for 60 seconds by emptyRoomTtl, the room is there but
    // cannot be entered. The game goes back to the menu within 3 seconds instead of waiting about
    // 30.
    peer.CloseRoom();
    peer.Disconnect();
    Search();
    EXPECT_LT(Until([&] { return !duel; }), 3);
    WaitForMenu();
}

TEST_F(Stranger, WhoCantBeWhatHeSaysGivesWayToTheBot) {
    const std::function<void()> lies[] = {[&] { props.AvatarId = "nobody"; }, [&] { props.AvatarLevel = 99; },
                                          [&] { ++props.Health; }, [&] { props.BallCount = 900; },
                                          [&] { props.Name = std::string(300, 'a'); }};
    const PlayerProps honest = props;
    for (const auto& lie : lies) {
        // Each round starts from the honest props, so that a single field is wrong and each lie
        // accounts for one refusal.
        props = honest;
        lie();
        Meet();
        EXPECT_TRUE(duel->PvpGameInfo()->BotGame);
        Until([&] { return !peer.OtherPlayer(); });
        Leave();
    }
    EXPECT_EQ(refusals, int(std::size(lies)));
}

// Whom the player's "StartGame" names may invite him, and their stored challenge goes.
TEST_F(Stranger, CantGiveAnothersIdAsHisOwn) {
    props.PlayfabId = TestPlayer(*server).id;
    const std::string hisId = OpenRoom();
    Search();
    UntilFound();
    EXPECT_EQ(duel->PvpGameInfo()->RemotePlayer.PlayfabId, hisId);
}

TEST_F(Stranger, HisNameAndHisMessagesAreEscapedAndHeardOnce) {
    std::vector<std::string> heard;
    GameChat::onMessageRecieved.Add(
        &listener, [&](const GameChat::Message& message) { heard.push_back(message.MessageId); });
    props.Name = "<b>";
    Meet();
    EXPECT_EQ(TextOf("Search/Opponent/Card/Well/NameLabel"), "<lt>b>");
    Leave();
    BeginHisTurn();
    EXPECT_TRUE(NetworkGameController::IsRotated());
    // The duel has set up its chat already, as the next test shows by talking without this call. A
    // second Initialize must not make a message be heard twice.
    duel->Get<GameChat>()->Initialize(&duel->Online()->Client());
    Send(GameEvent::Message, 5);
    Send(GameEvent::Message, "<i>");
    Pass(0.3);
    EXPECT_THAT(heard, testing::ElementsAre("<lt>i>"));
    TakeErrors();  // the bubble knows no such text

    duel->Surrender();
    Pass(0.5);
    EXPECT_EQ(UserProfile::Current()->Data->GameQueue.back().OpponentInfo.DisplayName, "<b>")
        << "whoever shows a duel of the past escapes the name himself";
}

TEST_F(Stranger, HearsWhatTheScreenAndTheLocalSideSay) {
    BeginHisTurn();
    GameChat::onMessageSelected({"Hello"});
    duel->LocalPlayerController()->SendPlayerMessage("Luck");
    Pass(0.3);
    EXPECT_EQ(peer.messages, (std::vector<rooms::Value>{std::string("Hello"), std::string("Luck")}));
}

TEST_F(Stranger, MeetsThePlayerAgainWhoHasLeftTheRoomByTheScenesOwnCall) {
    BeginHisTurn();
    duel->DisconnectFromRoom();
    ASSERT_FALSE(duel->Network()->Client()->IsInRoom());
    EXPECT_LT(Until([&] { return duel->Network()->Client()->IsInRoom(); }), 3);
    EXPECT_FALSE(duel->HasEnded());
}

TEST_F(Stranger, WhoStaysAndPlaysNothingLosesAfterAMinuteHoweverHeAims) {
    Meet();
    EXPECT_NEAR(Until([&] { return duel->HasEnded(); }, 70), 3 + 60, 1) << "in the handshake";
    EXPECT_EQ(Result(), MatchResult::Win);
    Leave();

    BeginHisTurn();
    // Aiming after 50 seconds does not restart the minute: 50 + 1 + 9 = 60.
    Pass(50);
    Send(GameEvent::Move, ZelmotGameClient::Pack(Code::NetworkMove, CustomTypes::ObjectToByteArray(
                                                                        NetworkMove{20, 90, true, true})));
    Pass(1);
    EXPECT_EQ(Him()->dragHandler->Angle(), 20);
    EXPECT_NEAR(Until([&] { return duel->HasEnded(); }), 9, 1);
    EXPECT_EQ(Result(), MatchResult::Win);
    EXPECT_TRUE(duel->PvpGameInfo()->PlayerQuit);
}

TEST_F(Stranger, WhoComesBackAgainAndAgainButPlaysNothingLosesOnceTheDuelHasRestedForAMinute) {
    for (bool getsReady : {false, true}) {
        SCOPED_TRACE(getsReady);
        BeginHisTurn();
        float timeLeft = 0;
        GameplayStateReconnect::onOpponentDisconnectedTimer.Add(&listener,
                                                                [&](float left) { timeLeft = left; });
        const double start = Time::SinceStart();
        // The deadlines add up from start instead of from the moment of the call. The time that
        // LogHimIn takes is thus part of the next spell, and the rounds do not drift: without
        // getting ready they fall at 25, 25.5, 50.5, 51 and so on.
        auto hasEnded = [&, until = start](double seconds) mutable {
            until += seconds;
            Until([&] { return duel->HasEnded() || Time::SinceStart() >= until; });
            return duel->HasEnded();
        };
        for (int returns = 0; returns < 6; ++returns) {
            peer.Disconnect();
            if (hasEnded(25)) break;
            LogHimIn();
            peer.Request({.op = rooms::Operation::Join, .name = hisId});
            if (hasEnded(0.5)) break;
            EXPECT_EQ(timeLeft, GameplayStateReconnect::ReconnectTime) << "he is there: nothing counts down";
            if (getsReady) peer.SetLocalProperties({{"ready", peer.LocalActor()}});
            if (getsReady && hasEnded(2.5)) break;
        }
        // Without getting ready, two rounds take 51 seconds and the minute runs out in the third
        // absence. With it, the duel runs again for part of the 2.5 seconds after each return, and
        // two such spells push the end back by about 4.
        EXPECT_NEAR(Time::SinceStart() - start, getsReady ? 64 : 60, 2);
        EXPECT_EQ(Result(), MatchResult::Win);
        // The handler writes to timeLeft, which dies with this round of the loop.
        GameplayStateReconnect::onOpponentDisconnectedTimer.RemoveAll(&listener);
        Leave();
    }
}

// The turn that was under way has let his bricks through.
TEST_F(Stranger, ADefeatWhileHeIsAwayStandsOnlyOnceHeIsBack) {
    for (bool comesBack : {true, false}) {
        BeginHisTurn();
        peer.Disconnect();
        // The game must have noticed his absence first, or the claim would be made with him still
        // in the room.
        Until([&] { return !duel->Network()->Client()->OtherPlayer(); });
        duel->Online()->Claim(PlayerType::Bottom);
        Pass(20);
        // The claim for his side does not end the duel while he is away. His return makes it a
        // defeat for the player, and his staying away turns it into a win.
        EXPECT_TRUE(duel->IsRunning());
        if (comesBack) {
            LogHimIn();
            peer.Request({.op = rooms::Operation::Join, .name = hisId});
        }
        Until([&] { return duel->HasEnded(); });
        EXPECT_EQ(Result(), comesBack ? MatchResult::Lose : MatchResult::Win);
        Leave();
    }
}

TEST_F(Stranger, HisMovesWaitForEachOtherAndThoseAgainstTheRulesAreRefused) {
    BeginHisTurn();
    const std::string skill = Him()->CurrentSkill()->Id();
    // The four refusals counted below are this skill, the shot whose angle is not a number, the
    // skill "another" and the second shot of the same turn.
    SendSkill(skill);  // not charged
    Send(GameEvent::Shoot, std::nanf(""));
    Pass(0.5);
    Him()->SetDamageDone(100'000);
    SendSkill("another");
    // This skill and the shot after it are accepted, but the shot has to wait until the effect is
    // over: the skill is counted as used while TotalShots is still 0.
    SendSkill(skill);
    Send(GameEvent::Shoot, 10.0f);
    Until([&] { return Him()->PowerUpUsedCount == 1; });
    EXPECT_EQ(Him()->TotalShots, 0) << "the effect plays";
    Until([&] { return Him()->TotalShots == 1; });

    // This board then waits for a skill that he never sends.
    Him()->SetDamageDone(100'000);
    Send(GameEvent::Shoot, 30.0f);
    Until([&] { return refusals == 4; });
    Pass(2);
    EXPECT_TRUE(Him()->HasTurn());
    EXPECT_EQ(Him()->TotalShots, 1);
    Game his = Game::Save(*duel);
    his.TopPlayer.Score = 77;
    // His own side must be taken over exactly as published, so its text is kept for the comparison
    // after the turn has changed.
    const std::string published = ToJson(his.BottomPlayer);
    Publish(his, 5);
    Until([&] { return duel->CurrentTurn() == 2; });
    EXPECT_EQ(duel->TopPlayer()->Score(), 77);
    EXPECT_EQ(Him()->DamageDone(), 5);
    EXPECT_EQ(ToJson(duel->BottomPlayer()->Model()), published);
}

TEST_F(Stranger, ASnapshotThatCantBeChangesNothingAndCountsAsArrived) {
    BeginHisTurn();
    Send(GameEvent::TurnTimerEnd);
    UntilIn<GameplayStateSync>();
    const Game sound = Game::Save(*duel);
    EXPECT_EQ(sound.Fault(*duel), "");
    const std::function<void(Game&)> faults[] = {
        [](Game& game) { game.TopPlayer.Health = 9999; },
        [](Game& game) { game.TopPlayer.Board.objects.push_back(game.BottomPlayer.Board.objects.at(0)); },
        [](Game& game) { game.CurrentTurn = 1001, game.CurrentWave = 501; },
        [](Game& game) { game.CurrentWave = 2'000'000'000; },
        [](Game& game) { game.CurrentPlayer = PlayerType::None; },
        [](Game& game) { game.BrickTypes.clear(); },
        [](Game& game) { game.BrickTypesCurrent[0] = {99}; },
        [](Game& game) { game.BonusTypes = {int(ObjectType::TankBrick)}; },
        [](Game& game) { game.TurnsWithoutTankBricks = 2'147'483'647; }};
    Game game;
    for (const auto& spoil : faults) {
        // Each fault is applied to a fresh copy of the sound game. The last copy stays in game,
        // still with its fault, and is the one published below.
        spoil(game = sound);
        EXPECT_NE(game.Fault(*duel), "") << &spoil - faults;
    }

    // A change of some other property is not taken for a snapshot, so the turn stays at 1.
    peer.SetRoomProperties({{"other", 1}});
    Pass(1);
    EXPECT_EQ(duel->CurrentTurn(), 1);
    // Makes it visible if the refused snapshot were taken over: the bottom board would then be
    // empty. The turn still goes on to 2, because a refused snapshot ends the wait like a good
    // one.
    game.BottomPlayer.Board.objects.clear();
    Publish(game);
    Until([&] { return duel->CurrentTurn() == 2; }, 1);
    EXPECT_EQ(refusals, 1);
    EXPECT_EQ(duel->BottomPlayer()->Model(), sound.BottomPlayer);
}

TEST_F(Stranger, AResultThatStandsEndsTheWaitAndARoomTooFullForOneHoldsNobody) {
    BeginHisTurn();
    peer.SetIfAbsent("result0", uint8_t(PlayerType::None));
    Until([&] { return duel->HasEnded(); }, 1);
    EXPECT_EQ(Result(), MatchResult::Draw);
    EXPECT_FALSE(duel->Network()->IsOpponentMissing());
    Leave();

    BeginHisTurn();
    // Fills the room as far as it goes: nine values of each size, from 32'000 halved down to 1.
    // Where a large one no longer fits, smaller ones can still take up the rest, so that no space
    // remains for a result.
    for (int size = 32'000, key = 0; size > 0; size /= 2)
        for (int i = 0; i < 9; ++i) peer.SetRoomProperties({{ToText(++key), std::string(size_t(size), 'x')}});
    Until([&] { return duel->HasEnded(); }, 62);
    EXPECT_EQ(Result(), MatchResult::Win);
}

TEST_F(Stranger, TheDebuggerListsTheRoomInWhichHeWaits) {
    Resources::Template("Dev/MatchmakingDebugger")->Copy(Find("Hud/Bar")->Parent());
    // Connects before his room exists, so the list has to pick the room up when it appears.
    Tap("Connect");
    const std::string room = OpenRoom();
    Pass(2.5);
    EXPECT_EQ(TextOf("MatchmakingDebugger(Clone)/State"), "State: LoggedIn\n" + room);
    EXPECT_FALSE(Sees("Connect"));
    EXPECT_THAT(TakeErrors(), testing::ElementsAre(testing::StartsWith(room)));
}
}  // namespace
