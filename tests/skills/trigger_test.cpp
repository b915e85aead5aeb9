/*
 * Puts a chosen skill in the hands of a duel's player, charges it, and starts a turn or a volley
 * to see whether the skill fires. Two counters listen: `uses` rises for a bot's skill too, while
 * `localUses` stays at zero for it. BeginWith must come first, because Charge reads the
 * requirement of the skill that the running duel gave the user. The later tests watch how long a
 * fired skill delays the shot or the end of the turn.
 */
#include "pvp/skill_trigger.h"
#include "tests/skills/skills_test.h"

namespace {
class Trigger : public SkillsTest {
protected:
    int uses = 0, localUses = 0;

    void SetUp() override {
        SkillsTest::SetUp();
        SkillPVP::OnSkillUsed.Add(&listener, [this](PlayerController*) { ++uses; });
        SkillTrigger::onSkillUsed.Add(&listener, [this] { ++localUses; });
    }
    // With this skill, whichever avatar has it in the game's data.
    void BeginWith(const std::string& skill, PlayerType side = PlayerType::Bottom) {
        AvatarStat& avatar = Data().AvatarStats.AvatarStats.front();
        avatar.SkillId = skill;
        Begin(side, avatar.Id);
    }
    // Leaves the damage `lacking` points below what the skill requires: 0 is just enough to fire
    // it, and 1 already keeps it at rest.
    void Charge(int lacking = 0) { user->SetDamageDone(user->CurrentSkill()->DamageRequired() - lacking); }
    void BeginTurn() { duel->GoToState<GameplayStateShootPVP>(); }
};

TEST_F(Trigger, FiresAChargedSkillAsTheTurnBegins) {
    enum Who { Local, Bot, Remote };
    struct Case {
        const char *skill, *board;
        Who who;
        int lacking, uses, localUses;
    } cases[] = {{"FakeBlock", "/ 5", Local, 0, 1, 1},  {"FakeBlock", "/ 5", Local, 1, 0, 0},
                 {"FakeBlock", "/ u5", Local, 0, 0, 0}, {"Alleluja", "", Local, 0, 1, 1},
                 {"FakeBlock", "/ 5", Bot, 0, 1, 0},    {"FakeBlock", "/ 5", Remote, 0, 0, 0}};
    for (const Case& c : cases) {
        SCOPED_TRACE(Concat(c.skill, " on ", c.board, ", player ", int(c.who)));
        BeginWith(c.skill, PlayerType::Top);
        Lay(c.board);
        Charge(c.lacking);
        user->SetIsLocal(c.who == Local);
        MatchMode::isOnline = c.who == Remote;
        BeginTurn();
        // Reading a counter also zeroes it, so one case's firing can't be counted in the next.
        EXPECT_EQ(std::exchange(uses, 0), c.uses);
        EXPECT_EQ(std::exchange(localUses, 0), c.localUses);
    }
}

TEST_F(Trigger, ASkillBeforeTheShotHoldsItBackAndThenAllowsIt) {
    BeginWith("Meditation");
    Charge();
    BeginTurn();
    Frames(90, frame);
    EXPECT_EQ(user->shootHandler->Status(), ShootState::WaitForSkillEnd);
    Frames(20, frame);
    EXPECT_EQ(user->shootHandler->Status(), ShootState::CanShoot);
    EXPECT_EQ(user->DamageDone(), 0);
}

TEST_F(Trigger, ASkillAfterTheVolleyEndsTheTurn) {
    BeginWith("Meditation");
    Charge();
    user->shootHandler->MakeLocalShoot(0);
    // Stops at the frame in which the skill fires, so the 90 and 20 frames that follow are counted
    // from there.
    for (int i = 0; i < 200 && !uses; ++i) Frames(1, frame);
    Frames(90, frame);
    EXPECT_TRUE(user->HasTurn());
    Frames(20, frame);
    EXPECT_FALSE(user->HasTurn());
    EXPECT_EQ(uses, 1);
}

TEST_F(Trigger, RestsWhereSuddenDeathForbidsSkills) {
    // With no turns before sudden death, the duel's first turn is already in it.
    for (ArenaData& arena : Data().ArenaConfig.ArenaData)
        arena.BaseGameplayMaxTurns = 0, arena.SuddenDeathDeactivateSkills = true;
    auto* arenas = Resources::FindAsset<ArenaSet>("ArenaSet");
    arenas->Clear();
    arenas->Fill(Data().ArenaConfig);
    BeginWith("Meditation");
    Charge();
    BeginTurn();
    EXPECT_EQ(uses, 0);
}
}  // namespace
