/*
 * Plays the power-ups and boosters of missions in the duel scene of SkillsTest and compares the
 * board, the balls and the number of completions with what is expected. Most tests lay a board,
 * build a skill through PowerUp and let PlayOut run it to its end. Reverting and stepping back
 * need a mission, so a small class here takes that part and counts what it is asked.
 */
#include <set>
#include "match/balls/main_ball.h"
#include "skills/missions/power_ups.h"
#include "tests/match/match_test.h"
#include "tests/skills/skills_test.h"

namespace {
// Power-ups and boosters ask only for a board and the player at its bottom, which a duel has too.
class PowerUps : public SkillsTest {
protected:
    // Make takes the records by value, so value1 changes a copy and the config stays as it was for
    // the next case.
    std::unique_ptr<SkillPVE> PowerUp(const std::string& id, int value1 = 0) {
        return Make(Data().SkillsPVE.SkillsPVE, id, value1, 0);
    }
};

TEST_F(PowerUps, ChangeTheBoardAndComplete) {
    // DealDamage takes a percentage of the present life, rounded up: 50 of 5 takes 3 and leaves 2,
    // and 50 of 1 breaks the brick. The user's u8 is spared. Of 99 lasers only 16 are placed, in
    // the free cells of the row and the column of the single brick.
    struct Case {
        const char* id;
        int value1;
        const char *before, *after;
        int completions = 1;
    } cases[] = {
        {"PowerUp_DealDamage", 50, "/ 5 1 8 u8", "/ 2 . 4 u8"},
        {"PowerUp_DealDamage", 100, "/ 5 1b 8", ""},
        {"PowerUp_DealDamage", 50, "", ""},
        {"PowerUp_DestroyClosestLine", 0, "/ 5 / / 1b 70 . 3 / u2", "/ 5 / / / u4"},
        {"PowerUp_DestroyClosestLine", 0, "", ""},
        {"Booster_CreateBombs", 1, "/ 4 5", "/ 4b 5", 0},  // never the last of several
        {"Booster_CreateBombs", 9, "/ 4 5 u6", "/ 4b 5b u6", 0},
        {"Booster_CreateLasers", 3, "", ""},
        {"Booster_CreateLasers", 99, "/ / 4",
         "/ * / 4 * * * * * * * * / * / * / * / * / * / * / *"},  // on neither edge
    };
    for (const Case& c : cases) {
        SCOPED_TRACE(Concat(c.id, " on ", c.before));
        Begin();
        Lay(c.before);
        EXPECT_EQ(PlayOut(*PowerUp(c.id, c.value1)), c.completions);
        EXPECT_EQ(Board(), c.after);
        ExpectPicturesAgree();
    }
}

TEST_F(PowerUps, BoostersOfOneStartTakeDifferentBricksAndReportNoDamage) {
    Begin();
    Lay("/ 5 5 5 5 5 5 5 5 5 / 5 5 5 5 5 5 5 5 5 / 5 5 5 5 5 5 5 5 5");
    int lost = 0;
    Brick::onAnyVisualDamaged.Add(&listener,
                                  [&](Brick*, Ball*, int, int life) { lost += std::max(0, life); });
    // Chance picks the bricks and the kinds of beams; the fixed seed keeps the check for three
    // kinds steady.
    duel->Random() = Random(1);
    // No frame passes before the second booster, as at a common start. It asks for 99 bricks and
    // gets the 24 that are no bombs.
    PowerUp("Booster_CreateBombs", 3)->Use();
    PlayOut(*PowerUp("Booster_CreateBeams", 99));
    std::multiset<ObjectType> types;
    for (Brick* brick : grid->GetObjectsOfType<Brick>(PlayerType::Top)) {
        types.insert(brick->objectType());
        // Lay gave these bricks a maximum of 10, so 5 and 5 shows that each was made anew with its
        // life as the maximum.
        EXPECT_EQ(std::pair(brick->Life(), brick->MaxLife()), std::pair(5, 5));
    }
    EXPECT_EQ(types.size(), 27u);
    EXPECT_EQ(types.count(ObjectType::BombBrick), 3u);
    EXPECT_EQ(std::set(types.begin(), types.end()).size(), 4u) << "bombs and three kinds of beams";
    EXPECT_EQ(lost, 0);
}

TEST_F(PowerUps, DoubleBallsDoesNotDoubleTwice) {
    Begin();
    const int balls = user->RemainingBalls();
    auto skill = PowerUp("PowerUp_DoubleBalls");
    for (int use = 0; use < 2; ++use) EXPECT_EQ(PlayOut(*skill), 1);
    EXPECT_EQ(user->RemainingBalls(), 2 * balls);
}

TEST_F(PowerUps, TheWallGrowsFromTheFarSideAndStopsAtTheEdge) {
    // The count is one of cells, not of bricks made. With the ball on the right the wall starts at
    // column 0: three cells take the bonus, skip the 7 and fill column 2.
    struct Case {
        float ballX;
        int count;
        const char* edge;
    } cases[] = {{0, 2, ". 7 . . . . . u999 u999"},
                 {1, 3, "u999 7 u999"},
                 {1, 30, "u999 7 u999 u999 u999 u999 u999 u999 u999"}};
    const std::string above = "/ / / / / / / / / / ";
    Begin();
    for (const Case& c : cases) {
        grid->Clear();
        Lay(above + ". 7");
        if (c.ballX > 0)
            grid->CreateArenaObject(std::make_shared<ArenaObjectModel>(ObjectType::PlusBonus), 0, 10,
                                    PlayerType::Top, false);
        // The side from which the wall grows follows from where the ball lies, so it is placed
        // before the use.
        user->mainBall->object->SetPosition({c.ballX, -6});
        EXPECT_EQ(PlayOut(*PowerUp("PowerUp_CreateDefenseBricks", c.count)), 1);
        EXPECT_EQ(Board(), above + c.edge);
    }
}

struct Mission : TestMatch, IMissionMoves {
    int loads = 0;
    void LoadSnapshot() override { ++loads; }
    float SkillStepBack() override { return 0.5f; }
};

TEST_F(PowerUps, RevertAndStepBackAskTheMission) {
    auto* mission = Object::Create("Mission")->Add<Mission>();
    Skill::Factory<SkillDataPVE> factory(Data().SkillsPVE.SkillsPVE);
    auto revert = factory.GetSkill("PowerUp_RevertMove", mission, 0),
         back = factory.GetSkill("PowerUp_StepBack", mission, 0);
    EXPECT_EQ(PlayOut(*revert), 1);
    EXPECT_EQ(mission->loads, 1);

    int completions = 0;
    back->onEffectComplete.Add(&listener, [&] { ++completions; });
    back->Use();
    // 0.4 s is still short of the 0.5 that the mission answers; the completion must come after it.
    Frames(8, frame);
    EXPECT_EQ(completions, 0);
    Frames(40, frame);
    EXPECT_EQ(completions, 1);
    // Used is static and outlives the scene, so it is set back here for the tests that follow.
    EXPECT_TRUE(std::exchange(SkillStepBack::Used, false));
}
}  // namespace
