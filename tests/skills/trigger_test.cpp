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
    void TearDown() override {
        MatchMode::isOnline = false;
        SkillsTest::TearDown();
    }
    void Charge(int lacking = 0) { user->SetDamageDone(user->CurrentSkill()->DamageRequired() - lacking); }
    void BeginTurn() { duel->GoToState<GameplayStateShootPVP>(); }
};

TEST_F(Trigger, FiresAChargedSkillAsTheTurnBegins) {
    enum Who { Local, Bot, Remote };
    struct Case {
        const char *avatar, *board;
        Who who;
        int lacking, uses, localUses;
    } cases[] = {{"wolvane", "/ 5", Local, 0, 1, 1},  {"wolvane", "/ 5", Local, 1, 0, 0},
                 {"wolvane", "/ u5", Local, 0, 0, 0}, {"sandrel", "", Local, 0, 1, 1},
                 {"wolvane", "/ 5", Bot, 0, 1, 0},    {"wolvane", "/ 5", Remote, 0, 0, 0}};
    for (const Case& c : cases) {
        SCOPED_TRACE(Concat(c.avatar, " on ", c.board, ", player ", int(c.who)));
        Begin(PlayerType::Top, c.avatar);
        Lay(c.board);
        Charge(c.lacking);
        user->SetIsLocal(c.who == Local);
        MatchMode::isOnline = c.who == Remote;
        BeginTurn();
        EXPECT_EQ(std::exchange(uses, 0), c.uses);
        EXPECT_EQ(std::exchange(localUses, 0), c.localUses);
    }
}

TEST_F(Trigger, ASkillBeforeTheShotHoldsItBackAndThenAllowsIt) {
    Begin(PlayerType::Bottom, "ostrevi");
    Charge();
    BeginTurn();
    Frames(90, frame);
    EXPECT_EQ(user->shootHandler->Status(), ShootState::WaitForSkillEnd);
    Frames(20, frame);
    EXPECT_EQ(user->shootHandler->Status(), ShootState::CanShoot);
    EXPECT_EQ(user->DamageDone(), 0);
}

TEST_F(Trigger, ASkillAfterTheVolleyEndsTheTurn) {
    Begin(PlayerType::Bottom, "ostrevi");
    Charge();
    user->shootHandler->MakeLocalShoot(0);
    for (int i = 0; i < 200 && !uses; ++i) Frames(1, frame);
    Frames(90, frame);
    EXPECT_TRUE(user->HasTurn());
    Frames(20, frame);
    EXPECT_FALSE(user->HasTurn());
    EXPECT_EQ(uses, 1);
}

TEST_F(Trigger, RestsWhereSuddenDeathForbidsSkills) {
    for (ArenaData& arena : Data().ArenaConfig.ArenaData)
        arena.BaseGameplayMaxTurns = 0, arena.SuddenDeathDeactivateSkills = true;
    auto* arenas = Resources::FindAsset<ArenaSet>("ArenaSet");
    arenas->Clear();
    arenas->Fill(Data().ArenaConfig);
    Begin(PlayerType::Bottom, "ostrevi");
    Charge();
    BeginTurn();
    EXPECT_EQ(uses, 0);
}
}  // namespace
