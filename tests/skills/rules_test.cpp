/*
 * Checks what skills do by the rules, mostly without letting a frame pass after Use, so that
 * nothing depends on an effect being shown. Boards go in as words through Lay and come back
 * through Board, along with the health lost and the errors logged. Where chance has a part, the
 * generator is seeded or the possible results are listed. The last tests turn to the factory, the
 * levels and the order of events.
 */
#include <set>
#include "match/player_info.h"
#include "tests/skills/skills_test.h"

namespace {
using Rules = SkillsTest;
// Boards are written as the user sees them, and Row in SkillsTest turns them round for the top
// player, so one expected string serves both sides.
constexpr PlayerType sides[] = {PlayerType::Bottom, PlayerType::Top};

// Boards on which chance has no choice. The effect has shown nothing yet, so broken bricks keep their cells.
TEST_F(Rules, ChangeTheBoardAtOnceAndAlikeFromBothSides) {
    // A life of 0 or less in the expected board is a broken brick still in its cell. When a push
    // of one step brings u2 and 7 together, they change places and each loses the other's life: 7
    // - 2 = 5 and 2 - 7 = -5. Lay sets the full life to twice the value, which is why u2 stops at
    // u4 in the first case.
    struct Case {
        const char* skill;
        int value1, value2;
        const char *before, *after;
        int enemyLoses = 0, hitsTwice = 0;
    } cases[] = {
        {"Alleluja", 3, 5, "/ 4 u2 u5", "/ 4 u4 u8"},  // never beyond the full life
        {"BabyBaby", 2, 3, "/ 9 / 3 / u4", "/ 3 / -1 / u4"},
        {"BabyBaby", 2, 0, "/ 9", "/ 9"},
        {"DragonFist", 5, 2, "/ 4 9 9 9", "/ 4 4 4 9"},
        {"EtTuBrute", 2, 3, "/ 1 / 1", "/ -1 / -1"},
        {"EtTuBrute", 2, 2, "/ 9 / 1", "/ 5 / 1"},
        {"FakeBlock", 3, 5, "/ 4 7 7", "/ 4 -2 7"},
        {"FakeBlock", 3, 2, "/ 9", "/ 3"},
        {"HastaLaVista", 2, 3, "/ 5 9 / 1", "/ 1 9 / -1"},  // never the last column
        {"HastaLaVista", 4, 3, "/ 1", "/ -3", 8},
        {"ItsJustAScratch", 2, 3, "/ 5 / u3 / 2", "/ 3 / u3 / 0"},
        {"PushingABorder", 0, 0, "/ / 3 / u5", "/ / 3 / u5"},
        {"PushingABorder", 0, 3, "/ / / / u1 / u2", "/ / / u1 / u2"},  // the one behind in a second pass
        {"PushingABorder", 0, 3, "/ 4 u6", "0 u0", 6},
        {"PushingABorder", 0, 3, "1 / 3 / u5", "1 / u2 / -2"},  // the edge brick has no next cell
        {"PushingABorder", 0, 3, "1 / 3 / u3", "1 / 0 / u0"},
        {"PushingABorder", 0, 1, "/ / / u2 / 7", "/ / / 5 / u-5"},
        {"PushingABorder", 0, 3, "/ 4 / / / / / / / / u1", "0 / / / / / / / / u1"},
        {"RockOn", 0, 2, "/ u3s u4g u5t 6", "/ u3s u4g u5s 6"},
        {"RockOn", 0, 1, "/ u2000", "/ u2000s"},
        {"RocketMan", 5, 3, "/ u2 9 u2", "/ u2 3 u2"},
        {"RocketMan", 5, 1, "/ 9", "/ 4"},
        {"RocketMan", 5, 3, "/ 1", "/ 0", 0, 1},
        {"Tivanty", 7, 1, "/ / 4 / u1 / 5", "/ / 4 / u1 / u7"},
        {"Tivanty", 7, 5, "/ 2 3 / u1 4 5", "/ u7 3 / u1 u7 5"},  // corners don't touch
        {"WreckingBall", 3, 4, "/ 9 9 / 3 . 5 / u1", "/ 9 9 / . . 2 / u1"},
        {"WreckingBall", 3, 1, "/ / 1b 9 . 9", "/ / . . . 6"},  // the bomb takes its neighbour first
        {"WreckingBall", 3, 0, "/ 9", "/ 9"},
    };
    for (PlayerType side : sides) {
        Begin(side);
        for (const Case& c : cases) {
            SCOPED_TRACE(Concat(c.skill, " on ", c.before, " from side ", int(side)));
            grid->Clear();
            // The cases of a side share one duel, so the health is filled up for enemyLoses to
            // count this case alone.
            enemy->Heal(100);
            Lay(c.before);
            Make(c.skill, c.value1, c.value2)->Use();
            EXPECT_EQ(Board(), c.after);
            EXPECT_EQ(enemy->MaxHealth() - enemy->Health(), c.enemyLoses);
            // Builds a list of as many messages as the case expects. With 0 it is empty, and any
            // error at all fails the case.
            EXPECT_EQ(TakeErrors(), std::vector<std::string>(size_t(c.hitsTwice), hitTwice));
        }
    }
}

TEST_F(Rules, ABrickIsHitAgainAfterItHasLostItsCell) {
    // Opens HitBrick to the test and does nothing on use, so the hits below are the only ones.
    struct Hammer : SkillPVP {
        using SkillPVP::HitBrick, SkillPVP::SkillPVP;
        void OnUse() override {}
    };
    Begin();
    Lay("/ 2");
    // The pointer is kept because the grid no longer finds the brick once it has lost its cell.
    Brick* brick = grid->GetObjectsOfType<Brick>(enemy->Type).front();
    Hammer hammer(Data().SkillsPVP.SkillsPVP.front(), duel);
    ASSERT_TRUE(hammer.Effect());
    // 2 - 3 = -1 and -1 - 3 = -4: the second hit still counts, though the cell is free after the
    // first.
    for (int life : {-1, -4}) {
        hammer.HitBrick(brick, 3, true);
        EXPECT_EQ(brick->Life(), life);
        EXPECT_EQ(Board(), "");
    }
}

// It keeps its cell until the effect shows its end, and the user's bricks run into it.
TEST_F(Rules, ABrickThatBreaksIsCountedOnce) {
    Begin();
    Lay("/ u5 / 2 / u4");
    Make("PushingABorder", 0, 3)->Use();
    EXPECT_EQ(Board(), "u0 / / u7 / -7");
    // The enemy brick is run into while already broken and ends at -7, yet it adds one to the
    // count.
    EXPECT_EQ(duel->LocalPlayerController()->Info->BlocksDestroyed, 1);
}

TEST_F(Rules, TheParcelHitsTheSquareAroundADrawnBrick) {
    Begin();
    std::set<std::string> boards;
    // Thirty seeds are meant to draw each of the four bricks at least once.
    for (int seed = 0; seed < 30; ++seed) {
        grid->Clear();
        Lay("/ 9 9 9 / 9");
        duel->Random() = Random(seed);
        Make("RocketMan", 5, 3)->Use();
        boards.insert(Board());
    }
    // The drawn brick loses 6 and its neighbours 5, corners included; bricks two columns away keep
    // their 9. In the first board the one at the left of row 1 was drawn: 9 - 6 = 3, beside and
    // below it 9 - 5 = 4.
    EXPECT_EQ(boards, (std::set<std::string>{"/ 3 4 9 / 4", "/ 4 4 9 / 3", "/ 4 3 4 / 4", "/ 9 4 3 / 9"}));
}

TEST_F(Rules, NewBricksFillTheUsersHalfAndAreTanksInSuddenDeath) {
    const std::string full = "u6 u6 u6 u6 u6 u6 u6 u6 u6";
    for (PlayerType side : sides) {
        Begin(side);
        Lay("/ / / / / / 2");
        Make("NewBricksWelcome", 6, 99)->Use();
        // The enemy's 2 keeps its cell, so substr(2) cuts the first u6 from that row. Of the 99
        // bricks asked for, 8 + 27 = 35 find room.
        EXPECT_EQ(Board(), Concat("/ / / / / / 2", full.substr(2), " / ", full, " / ", full, " / ", full));
    }
    grid->Clear();
    // With no turns left before it, sudden death holds from the start. The set has to be filled
    // again after the change, and the arena selected again after the set was cleared.
    for (ArenaData& arena : Data().ArenaConfig.ArenaData) arena.BaseGameplayMaxTurns = 0;
    duel->ArenaSet()->Clear();
    duel->ArenaSet()->Fill(Data().ArenaConfig);
    duel->ArenaSet()->SelectArena("arena_1");
    Make("NewBricksWelcome", 6, 1)->Use();
    EXPECT_NE(Board().find("u6t"), std::string::npos);
}

TEST_F(Rules, MeditationHealsUpToTheFullHealth) {
    Begin();
    user->DealDamage(7, DamageSourceType::Other, false);
    // 7 lacking - 5 healed = 2; the next 5 would go beyond the full health and stop there.
    for (int lacking : {2, 0}) {
        Make("Meditation", 5, 0)->Use();
        EXPECT_EQ(user->MaxHealth() - user->Health(), lacking);
    }
}

TEST_F(Rules, APushDrawsTwiceEvenWhenNothingMoves) {
    Begin();
    Random expected(1);
    // Both generators start from the same seed. Skipping two draws here makes the third agree only
    // if the push has drawn exactly twice, so later draws don't depend on whether something moved.
    expected.Next(), expected.Next();
    duel->Random() = Random(1);
    Make("PushingABorder", 0, 0)->Use();
    EXPECT_EQ(duel->Random().Next(), expected.Next());
}

TEST_F(Rules, TheFactoryRefusesWhatItCannotBuild) {
    Begin();
    // Three copies of a good record: A gets a class that doesn't exist, B an odd type, and the
    // third keeps its own id, so that C is not found. Each gives no skill and one error, in this
    // order.
    std::vector<SkillDataPVP> records(3, Data().SkillsPVP.SkillsPVP.front());
    records[0].Id = "A", records[0].ClassName = "SkillOfNobody";
    records[1].Id = "B", records[1].SkillType = "Odd";
    for (const char* id : {"A", "B", "C"})
        EXPECT_FALSE(Skill::Factory<SkillDataPVP>(records).GetSkill(id, duel, 0));
    EXPECT_EQ(TakeErrors(), (std::vector<std::string>{"SkillOfNobody class not found",
                                                      "Skill B has the unknown SkillType Odd",
                                                      "SkillData for skill C not found"}));
}

TEST_F(Rules, ALevelCountsBeforeTheFirstUseAndStaysInsideTheList) {
    Begin();
    std::vector<SkillDataPVP> records{Data().SkillsPVP.SkillsPVP.front()};
    records[0].Value1 = {3, 5, 8}, records[0].Value2 = {};
    // The level is an index into the values: 1 gives 5, -4 is raised to the first and 99 lowered
    // to the last. An empty list gives 0.
    for (auto [level, value] : {std::pair(1, 5), {-4, 3}, {99, 8}}) {
        auto skill = Skill::Factory<SkillDataPVP>(records).GetSkill(records[0].Id, duel, level);
        EXPECT_EQ(skill->Value1(), value);
        EXPECT_EQ(skill->Value2(), 0);
    }
}

TEST_F(Rules, AUseIsAnnouncedBeforeItCompletes) {
    Begin();
    std::string order;
    SkillPVP::OnSkillUsed.Add(&listener, [&](PlayerController*) { order += "used "; });
    // With a value of 0 on an empty board there is nothing to play, so the completion comes within
    // Use itself, where the wrong order would be easiest to get. The exchange empties the string
    // for the next skill.
    for (const char* id :
         {"WreckingBall", "FakeBlock", "RocketMan", "Tivanty", "Alleluja", "NewBricksWelcome"}) {
        auto skill = Make(id, 1, 0);
        skill->onEffectComplete.Add(&listener, [&] { order += "complete"; });
        skill->Use();
        EXPECT_EQ(std::exchange(order, {}), "used complete") << id;
    }
}
}  // namespace
