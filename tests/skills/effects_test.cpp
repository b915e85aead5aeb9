/*
 * Plays skills in a real duel scene and checks what is seen of them: when a hit shows, when an
 * effect completes, and that the pictures agree with the board afterwards. The EverySkill tests go
 * through the avatars of the config, while the Effects tests build single skills with chosen
 * values. A skill changes the board inside Use, but its effect needs frames, so a test lays a
 * board, uses the skill and then decides how much time passes. Begin has to come first, since it
 * sets duel, grid, user and enemy.
 */
#include <set>
#include "engine/draw/batch.h"
#include "engine/draw/particles.h"
#include "engine/physics/collider.h"
#include "skills/missions/power_up_effects.h"
#include "tests/skills/skills_test.h"

namespace {
// Bombs and both sides' bricks among each other, so that explosions take what an effect has yet to reach.
constexpr const char* crowded =
    "/ 1b 2 9 1b 2 u9 1b 30 2 / 2 1b u3 2 1b 2 9 1b 2 / 1b u9 2 1b u1 3 1b 2 u4 / 2 1b 40 u2b 2 1b u9 2 1b / "
    "u3 2 1b 2 u8t 2 1b u2 2 / u5 u5 . u2 . u7s u3 . u9 / u4 . u4g u4 u4 . u4 u4 u4";

// What must hold for the skill of every avatar.
class EverySkill : public SkillsTest {
protected:
    static const std::vector<AvatarStat>& Avatars() { return Data().AvatarStats.AvatarStats; }
    // Needs Begin first, which sets user. The damage done is raised to just what the skill
    // requires, so that it can be fired without a shot.
    SkillPVP& Charged() {
        user->SetDamageDone(user->CurrentSkill()->DamageRequired());
        return *user->CurrentSkill();
    }
    // Fires through the shooting state and returns after 0.15 s, while the effect has barely
    // begun. On this board a broken brick can be hit again; only those messages are dropped, so
    // other errors stay in the list.
    void FireOnCrowdedBoard(const AvatarStat& avatar) {
        Begin(PlayerType::Bottom, avatar.Id);
        Lay(crowded);
        duel->GetState<GameplayStateShootPVP>()->UseSkill(&Charged());
        Frames(3, frame);
        std::erase(errors, hitTwice);
    }
};

TEST_F(EverySkill, CompletesOnceAndLeavesThePicturesAsTheRulesHaveThem) {
    std::string full;
    // Row 0 stays empty because the string starts with a slash. Rows 1 to 4 get nine enemy bricks
    // each, rows 5 to 9 nine of the user's.
    for (int row = 1; row < 10; ++row)
        full += row < 5 ? "/ 4 4 4 4 4 4 4 4 4 " : "/ u4 u4 u4 u4 u4 u4 u4 u4 u4 ";
    for (const AvatarStat& avatar : Avatars()) {
        SCOPED_TRACE(avatar.Id);
        for (PlayerType side : {PlayerType::Bottom, PlayerType::Top}) {
            Begin(side, avatar.Id);
            // Counted before the first play, so an effect that leaves a prop behind or loses one
            // changes the number.
            const size_t parts = EffectParts();
            for (const std::string& board : {std::string(), std::string(crowded), full}) {
                SCOPED_TRACE(Concat("side ", int(side), " on ", board));
                grid->Clear();
                Lay(board);
                EXPECT_EQ(PlayOut(Charged()), 1);
                std::erase(errors, hitTwice);
                ExpectPicturesAgree();
                EXPECT_EQ(EffectParts(), parts);
                for (Brick* own : grid->GetObjectsOfType<Brick>(side))
                    EXPECT_FALSE(own->Collider2D()->IsEnabled())
                        << "his balls must still pass through his bricks";
            }
        }
    }
}

// The other player's device shows it at other moments, and explosions go off when they are shown.
TEST_F(EverySkill, LeavesTheSameBoardHoweverItIsShown) {
    for (const AvatarStat& avatar : Avatars()) {
        SCOPED_TRACE(avatar.Id);
        Begin(PlayerType::Bottom, avatar.Id);
        for (int seed = 0; seed < 4; ++seed) {
            std::set<std::string> boards;
            // Fine steps, coarse steps and none at all. With 0 the loop below is skipped, and
            // EffectCompleted comes before any frame has passed.
            for (double step : {0.03, 0.3, 0.0}) {
                grid->Clear();
                Lay(crowded);
                // The same seed for all three steps, set before the skill is used; otherwise the
                // boards could differ by chance and not by the way they were shown.
                duel->Random() = Random(seed);
                auto skill = Make(user->CurrentSkill()->Id(), 6, 3);
                skill->Use();
                while (step > 0 && skill->Effect() && skill->Effect()->IsPlaying()) Frames(1, step);
                if (skill->Effect()) skill->Effect()->EffectCompleted();  // unshown, or a second time
                ExpectPicturesAgree();
                boards.insert(Board());
                duel->GoToState<GameplayStateShootPVP>();  // the turn's time begins anew
            }
            // A set keeps equal boards once, so a size of 1 means that all three steps ended
            // alike.
            EXPECT_EQ(boards.size(), 1u) << "seed " << seed;
        }
        std::erase(errors, hitTwice);
    }
}

TEST_F(EverySkill, PlaysOnAfterASurrenderWithoutAdvancingTheTurn) {
    for (const AvatarStat& avatar : Avatars()) {
        SCOPED_TRACE(avatar.Id);
        FireOnCrowdedBoard(avatar);
        duel->Surrender();
        // Read after the surrender, which may change the state itself. The 20 s that follow must
        // not change it again, though the effect plays to its end in them.
        const int state = duel->CurrentStateIndex();
        Frames(200, 0.1);
        EXPECT_EQ(duel->CurrentStateIndex(), state);
        EXPECT_FALSE(user->HasTurn());
        ExpectPicturesAgree(duel->LocalPlayerController()->Type);
    }
}

TEST_F(EverySkill, LeavesNothingToARematchOrAfterItsScene) {
    for (const AvatarStat& avatar : Avatars()) {
        SCOPED_TRACE(avatar.Id);
        Begin(PlayerType::Bottom, avatar.Id);
        // FireOnCrowdedBoard loads the scene anew, so this is the count of an untouched scene,
        // which the rematch has to reach again.
        const size_t parts = EffectParts();
        FireOnCrowdedBoard(avatar);
        duel->Surrender();
        duel->Restart();
        Frames(32, frame);
        EXPECT_EQ(EffectParts(), parts);
        EXPECT_TRUE(Scenes::FindAll<ArenaObject>().empty());

        // The second half unloads the scene in the middle of the effect and lets 5 s pass, in
        // which anything still waiting could create objects.
        FireOnCrowdedBoard(avatar);
        Scenes::UnloadAll();
        Frames(50, 0.1);
        EXPECT_TRUE(Scenes::FindAll<SkillEffect>().empty());
        EXPECT_TRUE(Scenes::FindAll<ArenaObject>().empty());
    }
}

using Effects = SkillsTest;

// A missing or an extra one can lock a turn.
TEST_F(Effects, ExistForExactlyThoseSkillsThatWaitForOne) {
    Begin();
    // Collects the skills without an effect and compares the whole set, so that a lost effect
    // fails the test as well as an added one.
    std::set<std::string> without;
    for (const auto& record : Data().SkillsPVP.SkillsPVP)
        if (!Make(record.Id, 1, 1)->Effect()) without.insert(record.Id);
    for (const auto& record : Data().SkillsPVE.SkillsPVE)
        if (!Make(Data().SkillsPVE.SkillsPVE, record.Id, 1, 1)->Effect()) without.insert(record.Id);
    EXPECT_EQ(without,
              (std::set<std::string>{"WreckingBall", "PowerUp_CreateDefenseBricks", "PowerUp_RevertMove",
                                     "PowerUp_StepBack", "Booster_CreateBombs", "Booster_CreateBeams"}));
}

TEST_F(Effects, ShowOneHitForEachBirdAndNoneBefore) {
    Begin();
    Lay("/ 7");
    // Each bird takes 3: 7 - 3 = 4, 4 - 3 = 1, 1 - 3 = -2. The brick is broken after three of the
    // five, so only three hits are shown. None may show in the first 1.25 s, although the rules
    // have already taken the life.
    std::vector<int> shown;
    Brick::onAnyVisualDamaged.Add(&listener, [&](Brick*, Ball*, int life, int) { shown.push_back(life); });
    auto skill = Make("FakeBlock", 3, 5);
    skill->Use();
    Frames(25, frame);
    EXPECT_TRUE(shown.empty());
    Frames(30, frame);
    EXPECT_EQ(shown, (std::vector{4, 1, -2}));
    EXPECT_EQ(Board(), "");
}

TEST_F(Effects, LeaveABricksColourAloneUntilTheyReachIt) {
    for (const char* id : {"Alleluja", "RockOn"}) {
        Begin();
        Lay("/ u4 u4");
        std::vector<Brick*> bricks = grid->GetObjectsOfType<Brick>(user->Type);
        bricks.front()->SetHidden(false);
        // Both bricks have the same life, so one colour serves for the two. Use has already
        // changed them by the rules; half a second later the picture must still show the old
        // state.
        const Color before = bricks.front()->GetColor();
        auto skill = Make(id, 4, 3);
        skill->Use();
        Frames(10, frame);
        for (Brick* brick : bricks) EXPECT_EQ(brick->GetColor(), before) << id;
    }
}

TEST_F(Effects, SparkleWhereTheirFigureAppears) {
    Begin();
    auto skill = Make(Data().SkillsPVE.SkillsPVE, "PowerUp_DoubleBalls", 0, 0);
    skill->Use();
    Frames(1, frame);
    Batch batch;
    batch.Begin({});
    for (auto* particles : skill->Effect()->FindAllInChildren<ParticleSystem>()) particles->Draw(batch);
    // Without vertices the loop below would check nothing and the test would pass.
    ASSERT_FALSE(batch.Vertices().empty());
    for (const Batch::Vertex& corner : batch.Vertices())
        ASSERT_LT(corner.position.y, -3) << "the ball lies at -6";
}

TEST_F(Effects, TakeTheirTimes) {
    struct Case {
        const char *skill, *board;
        int value2;
        float seconds;
    } cases[] = {{"Meditation", "", 0, 5.1f},      {"PushingABorder", "", 3, 3.75f},
                 {"BabyBaby", "/ 99", 2, 3.45f},   {"ItsJustAScratch", "", 3, 4.35f},
                 {"RockOn", "/ u1 u1", 2, 2.4f},   {"Tivanty", "/ 1 u1 1", 2, 6.4f},
                 {"NewBricksWelcome", "", 2, 6.2f}};
    Begin();
    for (const Case& c : cases) {
        duel->GoToState<GameplayStateShootPVP>();
        grid->Clear();
        Lay(c.board);
        auto skill = Make(c.skill, 1, c.value2);
        const double start = Time::Now();
        // Use runs once, as the loop's first part; steps of 0.01 s keep the measuring error well
        // below the tolerance of 0.12 s.
        for (skill->Use(); skill->Effect()->IsPlaying();) Frames(1, 0.01);
        EXPECT_NEAR(Time::Now() - start, c.seconds, 0.12f) << c.skill;
    }
}

TEST_F(Effects, AnnounceDamageToThePlayerWhenTheyShowIt) {
    Begin();
    std::vector<int> announced;
    enemy->onHealthValueChanged.Add(&listener,
                                    [&](PlayerController*, int health) { announced.push_back(health); });
    // No brick stands in the way, so all three shots reach the enemy: 3 * 2 = 6, announced as one
    // change and not as three.
    auto skill = Make("HastaLaVista", 2, 3);
    skill->Use();
    EXPECT_TRUE(announced.empty());
    Frames(40, frame);
    EXPECT_EQ(announced, std::vector{enemy->MaxHealth() - 6});
}

TEST_F(Effects, CompleteOnceWithNothingToShowOrAfterADelay) {
    struct Waiting : SkillEffect {
        Routine Animation() override {
            // The routine ends at once, so the completion has to come from the delay alone, 3 s
            // later.
            CallCompleteAfterDelay(3);
            co_return;
        }
    };
    Begin();
    auto beam = Make(Data().SkillsPVE.SkillsPVE, "PowerUp_DestroyClosestLine", 0, 0);
    auto* waiting = Object::Create("Waiting")->Add<Waiting>();
    waiting->Initialize("Waiting", duel);
    int completions = 0;
    for (SkillEffect* effect : {beam->Effect(), static_cast<SkillEffect*>(waiting)})
        effect->onComplete.Add(&listener, [&] { ++completions; });
    // An empty data model gives the beam nothing to show; it must complete within Use, before any
    // frame. The exchange also sets the count back for the effect that waits.
    beam->Effect()->Use(EffectDestroyClosestLine::DataModel{});
    EXPECT_EQ(std::exchange(completions, 0), 1);
    for (int use = 0; use < 2; ++use) {
        waiting->Use(SkillEffect::EffectDataModel{});
        // 58 frames make 2.9 s, just short of the delay, and four more make 3.1 s. The second
        // round shows that a used effect completes again, once for each use.
        Frames(58, frame);
        EXPECT_EQ(completions, use);
        Frames(4, frame);
        EXPECT_EQ(completions, use + 1);
    }
}

TEST_F(Effects, CompleteAtOnceOnAWrongDataModel) {
    Begin();
    int completions = 0;
    user->CurrentSkill()->onEffectComplete.Add(&listener, [&] { ++completions; });
    // An int is no data model of this effect. It has to complete all the same, and the single
    // error names the type and the skill.
    user->CurrentSkill()->Effect()->Use(7);
    EXPECT_EQ(completions, 1);
    EXPECT_EQ(TakeErrors(),
              std::vector<std::string>{"Wrong effect data model typew of int passed to FakeBlock"});
}
}  // namespace
