/*
 * Checks one player's numbers and snapshots, and the timer of a turn. The player tests change
 * health, balls or items and compare the resulting state and, in some, the notifications sent. A
 * snapshot is taken with Model, put back with SetModel and compared by value, also after a trip
 * through JSON. The timer tests run without a match, on a SetClock that stands still until the
 * test moves it.
 */
#include <cmath>
#include <functional>
#include "base/json.h"
#include "engine/draw/sprite_renderer.h"
#include "engine/ui/text.h"
#include "match/balls/main_ball.h"
#include "match/player_info.h"
#include "match/player_model.h"
#include "spare/match/game_timer.h"
#include "tests/match/sides_test.h"
#include "ui/binding/binding_context.h"

namespace {
class Player : public SidesTest {};

struct SetClock : TimeProviderWithError {
    float now = 100;
    float CurrentTime() const override { return now; }
};
}  // namespace

TEST_F(Player, LosesAndRegainsHealth) {
    std::vector<std::string> told;
    bottom->onHealthValueChanged.Add(bottom,
                                     [&](PlayerController*, int health) { told.push_back(ToText(health)); });
    Referable listener;
    PlayerController::onAnyHealthValueChanged.Add(&listener, [&](PlayerController*, int before, int after) {
        told.push_back(Concat(before, ">", after));
    });
    // The last argument decides whether listeners hear of the damage; the health sinks to 3 either
    // way.
    bottom->DealDamage(97, DamageSourceType::Bullet, false);
    EXPECT_TRUE(told.empty());
    // Only 3 of the 5 points are left to take, so 3 are counted for bricks. The healing by 150
    // stops at 100 and reaches just the player's own listeners.
    bottom->DealDamage(5, DamageSourceType::Brick, true);
    EXPECT_EQ(bottom->Health(), 0);
    EXPECT_EQ(bottom->DmgByBullet, 97);
    EXPECT_EQ(bottom->DmgByBrick, 3) << "only what was left";
    bottom->Heal(150);
    EXPECT_EQ(bottom->Health(), 100);
    EXPECT_EQ(told, (std::vector<std::string>{"0", "3>0", "100"}));
}

TEST_F(Player, WinsAndLosesBallsButNeverTheLastOne) {
    // The side starts with 3 balls, so the last three of these calls have to do nothing.
    for (int i = 0; i < 5; ++i) bottom->RemoveBall();
    EXPECT_EQ(bottom->RemainingBalls(), 1);
    bottom->AddBall();
    EXPECT_EQ(bottom->RemainingBalls(), 2);
    EXPECT_EQ(bottom->Info->PlusesCollected, 1);
}

TEST_F(Player, KeepsItsBallsWhenNobodyKnowsTheirKind) {
    PlayerProps props;
    props.BallId = "Ball_FromTheFuture";
    props.BallCount = 8;
    bottom->SetPlayerProps(props);
    EXPECT_EQ(TakeErrors().size(), 1u);
    EXPECT_EQ(bottom->RemainingBalls(), 8);
}

TEST_F(Player, ComesBackFromItsSnapshot) {
    AddBrick(2, 3, 7, PlayerType::Bottom);
    AddBrick(5, 3, 4, PlayerType::Top);
    AddBrick(1, 9, 2, PlayerType::Bottom, ObjectType::BombBrick);
    bottom->pointer->MovePointerToPosition({1.5f, -6, 0});
    bottom->DealDamage(30, DamageSourceType::Brick, false);
    bottom->AddBall();
    bottom->SetScore(12);
    PlayerModel before = bottom->Model();
    // The upper side's brick is on the board but not in this snapshot, which holds a player's own
    // objects.
    ASSERT_EQ(before.Board.objects.size(), 2u);

    grid->Clear();
    bottom->Reset();
    bottom->RemoveBall();
    bottom->Heal(30);
    EXPECT_FALSE(bottom->Model() == before);
    EXPECT_TRUE(bottom->SetModel(before));
    EXPECT_TRUE(bottom->Model() == before);
    EXPECT_EQ(bottom->RemainingBalls(), 4);
    EXPECT_EQ(grid->GetCell(1, 9)->ArenaObject()->objectType(), ObjectType::BombBrick);
}

TEST_F(Player, ItsSnapshotIsTheSameWhenWrittenAndRead) {
    AddBrick(2, 3, 7, PlayerType::Bottom);
    // The skull has a plain model and the brick one of its own kind, so reading has to create the
    // right type for each.
    grid->CreateArenaObject(std::make_shared<ArenaObjectModel>(ObjectType::Skull), 4, 4, PlayerType::Bottom,
                            false);
    PlayerModel mine = bottom->Model(), read;
    ASSERT_TRUE(FromJson(ToJson(mine), read));
    EXPECT_TRUE(mine == read && read == mine) << ToJson(mine);
    read.Board.objects[0]->MaxValue = 99;
    EXPECT_FALSE(read == mine) << "it is a brick's model again";
}

TEST_F(Player, RefusesImpossibleSnapshots) {
    PlayerModel good = bottom->Model();
    auto object = [](int x, int y, int kind, int life = 1) {
        auto model = std::make_shared<BrickObjectModel>(ObjectType(kind));
        model->Value = life;
        model->PositionX = x;
        model->PositionY = y;
        return model;
    };
    // Columns run from 0 to 8, the wall is at 5.4 and health ends at 100, so 9, 6 and 101 lie
    // outside.
    std::vector<std::pair<const char*, std::function<void(PlayerModel&)>>> changes = {
        {"no place",
         [](PlayerModel& model) {
             model.BallPosition = {0, 0};
         }},
        {"a place that is no number", [](PlayerModel& model) { model.BallPosition[1] = NAN; }},
        {"beyond the wall", [](PlayerModel& model) { model.BallPosition[0] = 6; }},
        {"in the enemy's half", [](PlayerModel& model) { model.BallPosition[1] = 3; }},
        {"less than no life",
         [&](PlayerModel& model) { model.Board.objects = {object(0, 0, 1, INT32_MIN)}; }},
        {"a dead brick", [&](PlayerModel& model) { model.Board.objects = {object(0, 0, 1, 0)}; }},
        {"life that overflows",
         [&](PlayerModel& model) { model.Board.objects = {object(0, 0, 1, INT32_MAX)}; }},
        {"no balls", [](PlayerModel& model) { model.BallCount = 0; }},
        {"too much health", [](PlayerModel& model) { model.Health = 101; }},
        {"a cell off the board", [&](PlayerModel& model) { model.Board.objects = {object(9, 0, 1)}; }},
        {"an unknown kind", [&](PlayerModel& model) { model.Board.objects = {object(0, 0, 77)}; }},
        {"two in a cell",
         [&](PlayerModel& model) {
             model.Board.objects = {object(0, 0, 1), object(0, 0, 2)};
         }},
        {"none", [&](PlayerModel& model) { model.Board.objects = {nullptr}; }},
    };
    for (auto& [name, change] : changes) {
        PlayerModel bad = good;
        change(bad);
        EXPECT_FALSE(bottom->SetModel(bad)) << name;
        // A refused snapshot must leave no trace, not even of its valid fields, and so the next
        // case starts from the same player.
        EXPECT_TRUE(bottom->Model() == good) << name;
    }
}

TEST_F(Player, HasNoSkillToCharge) {
    bottom->AddEnergy(5);
    EXPECT_EQ(bottom->Energy(), 0);
    EXPECT_FALSE(bottom->CanUseSkill());
}

TEST_F(Player, BringsBallsOfBothItsItems) {
    auto* items = Resources::FindAsset<BaseItemSet>("BaseItemSet");
    ASSERT_FALSE(items->Avatars.empty());
    BallItem* ball = items->GetBallItem("Ball_White");
    AvatarItem* avatar = items->Avatars.front();
    EXPECT_TRUE(avatar->IsEnabled());
    EXPECT_TRUE(ball->Icon());
    PlayerProps props;
    props.SetBall(*ball);
    props.SetAvatar(*avatar, 4);
    // Balls come from both items, health from the avatar alone. Level 4 reads the entry at index
    // 4, so the tables need at least five entries.
    EXPECT_EQ(props.BallCount, ball->InitialCount() + avatar->Stat().BonusBallsPerLevel[4]);
    EXPECT_EQ(props.Health, avatar->Stat().HPPerLevel[4]);
    EXPECT_EQ(props.AvatarLevel, 4);
    props.SetAvatar(*avatar, 1000);
    EXPECT_EQ(props.Health, avatar->Stat().HPPerLevel.back());
}

TEST_F(Player, SpeaksForFiveSeconds) {
    std::vector<std::string> told;
    bottom->Info->onBindingUpdate.Add(
        bottom, [&](const ObservableMessage& message) { told.push_back(message.name); });
    bottom->ReceiveMessage("no such text");
    EXPECT_TRUE(bottom->Info->ShowEmoticon());
    // Ten frames of 0.51 s make 5.1 s, just past the five seconds.
    Frames(10, 0.51);
    EXPECT_FALSE(bottom->Info->ShowEmoticon());
    EXPECT_EQ(told, (std::vector<std::string>{"Emotikon", "SpeechBubbleInGameText", "ShowEmotikon",
                                              "ShowEmotikon"}));
    // The notifications carry member names as text, so a name that the type doesn't have would go
    // unnoticed without this check.
    const Type* type = TypeOfObject(*bottom->Info);
    for (const std::string& name : told)
        EXPECT_TRUE(HasMember(static_cast<const ClassType&>(*type), name)) << name;
}

TEST(GameTimer, TellsTheTimesOfATurnOnce) {
    auto clock = std::make_shared<SetClock>();
    GameTimer timer(10, clock);
    std::string told;
    Referable listener;
    timer.onTurnEnd.Add(&listener, [&] { told += "end "; });
    // The fraction is of the time left: with 10 s from 100 on, 0.5 falls due after 105 and 0.2
    // around 108.
    timer.AddEvent([&] { told += "half "; }, 0.5f);
    timer.AddEvent([&] { told += "fifth "; }, 0.2f);
    auto runTo = [&](float time) {
        // Updates before it moves the clock, so the last update is half a second short of the
        // goal: 105 for 105.5, when exactly half the time is left and nothing is due yet.
        for (; clock->now < time; clock->now += 0.5f) timer.Update();
    };
    runTo(105.5f);
    EXPECT_EQ(told, "");
    runTo(112);
    EXPECT_EQ(told, "half fifth end ");
    timer.SetLastTurnStartedAt(112);  // only the end is due again
    runTo(123);
    EXPECT_EQ(told, "half fifth end end ");
    timer.StartTurn();
    runTo(134);
    EXPECT_EQ(told, "half fifth end end half fifth end ");

    // Added beside the first listener. The turn is restarted from within the notification, and
    // each of the two turns that follow has to tell its times again; a third has not reached its
    // half at 156.
    timer.onTurnEnd.Add(&listener, [&] { timer.StartTurn(); });
    timer.StartTurn();
    told.clear();
    runTo(156);
    EXPECT_EQ(told, "half fifth end half fifth end ");
}

TEST(GameTimer, CorrectsItsClockOnceAndByLittle) {
    // The start times are in milliseconds and the error in seconds: (5000 - 2500) / 1000 = 2.5. A
    // difference of 25 s is refused and leaves 0.
    struct Case {
        int local, server;
        float error;
    } cases[] = {{5000, 2500, 2.5f}, {25000, 0, 0}};
    for (auto [local, server, error] : cases) {
        auto clock = std::make_shared<SetClock>();
        GameTimer timer(10, clock);
        timer.StartGameInServerTime = local;
        timer.AdjustStartTime(server);
        // If a second correction were accepted, the first case would end at 1.5.
        timer.AdjustStartTime(server + 1000);
        EXPECT_FLOAT_EQ(clock->Error(), error);
    }
}
