/*
 * Plays whole duels in the real scene and writes down the board at each change of turn, so that
 * two matches can be compared as text. A match starts with a reset of the engine, seeds for random
 * numbers and ids, two avatars and listeners on the shared events; then frames run until the duel
 * ends or a limit is reached. Shots come from bots or from a given list, often the one an earlier
 * match recorded. The fixtures differ in their arena: one takes those of the game, the other sets
 * its own numbers and compares a hash of all boards.
 */
#include <gtest/gtest.h>
#include "base/codec/digest.h"
#include "base/guid.h"
#include "base/random.h"
#include "config/arena_set.h"
#include "config/init_data.h"
#include "engine/motion/pool.h"
#include "engine/scenes/resources.h"
#include "engine/scenes/scene.h"
#include "match/aiming/pointer.h"
#include "match/aiming/shoot_handler.h"
#include "match/balls/balls_container.h"
#include "match/board/grid_controller.h"
#include "match/objects/brick.h"
#include "match/player_controller.h"
#include "match/skill.h"
#include "match/states/shoot.h"
#include "pvp/gameplay_controller_pvp.h"
#include "pvp/lineup.h"
#include "pvp/network_game_controller.h"
#include "tests/engine/engine_test.h"

namespace {
// The limit counts frames and not seconds: 54000 are 15 minutes at 60 frames a second, but 45
// minutes at 20.
constexpr int longestMatch = 60 * 60 * 15;  // frames
constexpr int skillCharge = 5;              // damage: far less than in the game, so that every skill is used

// Whole matches in the real scene. Bots play both sides, or given shots.
class DuelsTest : public EngineTest {
protected:
    // What is left of a match once its scene is gone. A false hasEnded means that the frame limit
    // was reached first.
    struct Match {
        std::vector<float> shots;        // angles
        std::vector<std::string> turns;  // the board after each of them
        std::set<std::string> skills;    // those that were used
        bool hasEnded = false;
    };

    // Gives the loaded asset itself and not a copy, so what a test writes here is what the scene
    // reads.
    static InitData& Data() { return *Resources::FindAsset<InitData>("InitData"); }

    virtual void Prepare() = 0;  // chooses the arena

    void TearDown() override {
        // The lineups are static and would otherwise reach into the next test.
        Lineup::local = Lineup::opponent = {};
        EngineTest::TearDown();
    }

    // With given shots no bot aims.
    Match Play(int seed, double frame = 1.0 / 60, const std::vector<float>& shots = {}) {
        // A fresh start: frames and fixed steps fall together in the same way.
        TearDown();
        // The framework calls each of the two once around a test, so tearing down first and
        // setting up again keeps the calls in pairs, however many matches a test plays.
        SetUp();
        // Seeded after the setup, so that numbers drawn there do not shift those of the match.
        SharedRandom::Seed(seed);
        Guid::SeedForTests(uint64_t(seed));
        for (SkillDataPVP& skill : Data().SkillsPVP.SkillsPVP) skill.DamageRequired = skillCharge;
        Prepare();
        // Two neighbours of the list meet, others with each seed.
        const std::vector<AvatarStat>& avatars = Data().AvatarStats.AvatarStats;
        const size_t first = 2 * size_t(seed);
        // Seed 3 takes the entries 6 and 7. The remainder wraps around, so in a list of 7 the last
        // one meets the first.
        Lineup::local = Lineup{avatars[first % avatars.size()].Id};
        Lineup::opponent = Lineup{avatars[(first + 1) % avatars.size()].Id};

        Match match;
        // Declared after match and so destroyed before it, since the handlers below hold
        // references to match.
        Referable listener;
        // Looks and reports draw numbers, too: how many of them must not change who starts, and the rows to
        // come.
        NetworkGameController::onSearchForGameCompleted.Add(&listener,
                                                            [=](auto) { SharedRandom::Seed(seed); });
        GameplayController::onGameStarted.Add(&listener, [&](GameplayController* controller) {
            Guid::SeedForTests(uint64_t(seed));
            for (PlayerController* player : controller->Players()) {
                // Given shots switch the bots off on both sides. Both players are local, so that
                // the loop below can shoot for either, and both write into one list in the order
                // of their shots.
                player->IsControlledByAI = shots.empty();
                player->SetIsLocal(true);
                player->shootHandler->onMadeShoot.Add(
                    &listener, [&](float angle, PlayerType) { match.shots.push_back(angle); });
            }
        });
        GameplayController::onTurnChanged.Add(&listener, [&](GameplayController* controller) {
            match.turns.push_back(Describe(controller));
            ExpectSoundState(controller);
            // New ids for each turn: seed 2 after its third board gives 203. However many ids the
            // looks of one turn have used, the next turn starts from the same place.
            Guid::SeedForTests(100 * uint64_t(seed) + match.turns.size());
        });
        GameplayController::onGameEnded.Add(&listener, [&](GameplayController* controller) {
            // The end adds a last board, so a match that has ended has at least one.
            match.turns.push_back(Describe(controller));
            match.hasEnded = true;
        });
        SkillPVP::OnSkillUsed.Add(
            &listener, [&](PlayerController* player) { match.skills.insert(player->CurrentSkill()->Id()); });
        Scenes::Load("GameplayPVP");
        auto* duel = Scenes::FindFirst<GameplayController>();
        for (int i = 0; i < longestMatch && !match.hasEnded; ++i) {
            Frames(1, frame);
            // A skill may play first.
            PlayerController* player = duel->CurrentPlayer();
            // The number of shots made is also the index of the next one. It grows through the
            // listener when a shot is really fired, so no shot is skipped or given twice. With an
            // empty list this is false from the start and the bots play alone.
            if (match.shots.size() < shots.size() && player && player->HasTurn() &&
                player->shootHandler->Status() == ShootState::CanShoot)
                player->shootHandler->MakeLocalShoot(shots[match.shots.size()]);
        }
        // Some skills hit what they have just broken.
        std::erase(errors, "Brick wants to be destroyed twice");
        // Unloaded while match and listener still exist, as handlers may be called until the scene
        // is gone.
        Scenes::UnloadAll();
        return match;
    }

    // All that a later turn depends on, with every bit of where the launchers are.
    static std::string Describe(GameplayController* controller) {
        // The first line names the turn; one line for each player and one for each taken cell
        // follow. The launcher's position is written as the bits of its float, since rounded text
        // would hide a tiny drift that grows over later turns.
        std::string text = Concat("turn ", controller->CurrentTurn());
        for (PlayerController* player : controller->Players())
            text += Concat("\n", int(player->Type), " health ", player->Health(), " balls ",
                           player->RemainingBalls(), " charge ", player->DamageDone(), " at ",
                           std::bit_cast<int32_t>(player->pointer->object->Position().x));
        for (const auto& cell : controller->Grid()->Cells()) {
            if (!cell->Taken()) continue;
            ArenaObjectModelPtr model = cell->ArenaObject()->Model();
            text += Concat("\n", cell->X(), ",", cell->Y(), " kind ", int(model->Type), " of ",
                           int(cell->ArenaObject()->Owner()), " life ", model->Value, "/", model->MaxValue,
                           " turned ", int(model->Rotation));
        }
        return text;
    }

    // Between two turns nothing flies, and all that is alive stands in its cell.
    static void ExpectSoundState(GameplayController* controller) {
        for (PlayerController* player : controller->Players())
            EXPECT_EQ(player->ballsContainer->childCount(), 0);
        // Looks from the objects to their cells and then from the cells to their objects. The
        // first finds an object that no cell knows, the second a cell that still holds something
        // broken or pooled.
        for (ArenaObject* object : Scenes::FindAll<ArenaObject>())
            EXPECT_TRUE(object->Cell() && object->Cell()->ArenaObject() == object) << object->object->Path();
        for (const auto& cell : controller->Grid()->Cells()) {
            if (!cell->Taken()) continue;
            ArenaObject* object = cell->ArenaObject();
            std::string place = Concat(object->object->name, " at ", cell->X(), ",", cell->Y(), " in turn ",
                                       controller->CurrentTurn());
            EXPECT_EQ(object->Cell(), cell.get()) << place;
            EXPECT_FALSE(object->IsDestroyed()) << place;
            EXPECT_FALSE(Pool::IsInPool(object->object)) << place;
            EXPECT_TRUE(object->object->IsActive()) << place;
            // Other objects, such as bonuses, are no bricks and are not asked for a life.
            if (auto* brick = dynamic_cast<Brick*>(object)) {
                EXPECT_GT(brick->Life(), 0) << place;
            }
        }
    }
};

class Duel : public DuelsTest, public testing::WithParamInterface<const char*> {
    // The parameter is the id of an arena of the game, played with its own tuning.
    void Prepare() override { Resources::FindAsset<ArenaSet>("ArenaSet")->SelectArena(GetParam()); }
};

TEST_P(Duel, IsTheSameFromEqualSeedsToItsEnd) {
    for (int seed = 1; seed <= 3; ++seed) {
        Match first = Play(seed), second = Play(seed);
        EXPECT_TRUE(first.hasEnded) << "seed " << seed << ", after " << first.turns.size() << " turns";
        // Compared before the loop, which then may index both lists up to the same size.
        ASSERT_EQ(first.turns.size(), second.turns.size()) << "seed " << seed;
        for (size_t i = 0; i < first.turns.size(); ++i)
            ASSERT_EQ(first.turns[i], second.turns[i]) << "seed " << seed;
    }
}

// Two devices never draw their frames at the same moments.
TEST_P(Duel, EqualShotsGiveEqualBoardsAtAnyFrameRate) {
    std::set<std::string> skills;
    const size_t avatars = Data().AvatarStats.AvatarStats.size();
    // Enough seeds for each avatar to play: 8 avatars need the seeds 1 to 4, which give the pairs
    // 2-3, 4-5, 6-7 and 0-1.
    for (int seed = 1; 2 * size_t(seed) <= avatars + 1; ++seed) {
        // The second match repeats the recorded shots at 23 frames a second, so no bot can aim
        // differently because of the frame length.
        Match first = Play(seed), second = Play(seed, 1.0 / 23, first.shots);
        // Runs over the shorter list before the sizes are compared, so a failure shows the first
        // board that differs and not just two counts.
        for (size_t i = 0; i < first.turns.size() && i < second.turns.size(); ++i)
            ASSERT_EQ(first.turns[i], second.turns[i]) << "seed " << seed;
        ASSERT_EQ(first.turns.size(), second.turns.size()) << "seed " << seed;
        skills.merge(first.skills);
    }
    // Each avatar has played, so a skill that is absent here was never charged or never used.
    EXPECT_EQ(skills.size(), Data().SkillsPVP.SkillsPVP.size());
}

INSTANTIATE_TEST_SUITE_P(Arenas, Duel,
                         testing::Values("arena_tutorial", "arena_1", "arena_2", "arena_3", "arena_4",
                                         "arena_5"),
                         [](const auto& arena) { return std::string(arena.param); });

// Numbers of its own, so that only rules count and no tuning, with something of everything in a few turns.
class KnownDuels : public DuelsTest {
protected:
    void Prepare() override {
        ArenaConfigs configs;
        configs.ArenaData = {{.Id = "arena",
                              .IsEnabled = true,
                              .BricksWeightsData = "1|2|3:100,1|2|3:90,13|14|15|16:50",
                              .BonusesWeightsData = "7:60,4|5:60,6:40,21:40,9|12:40",
                              .SpecialBrickChance = 30,
                              .ShieldedBrickWeight = 1,
                              .ShootingBrickWeight = 1,
                              .KnightBrickWeight = 1,
                              .TankBrickWeight = 1,
                              .InitialBrickHealth = 8,
                              .BrickHealthIncrement = 1,
                              .MinimumRoundsCooldown = 1,
                              .MustToHappen = 4,
                              .KnightMinimumRoundsCooldown = 1,
                              .TankMinimumRoundsCooldown = 1,
                              .KnightMustToHappen = 3,
                              .TankMustToHappen = 5,
                              .ShootTime = 20,
                              .SuddenDeathShootTime = 20,
                              .BaseGameplayMaxTurns = 12,
                              .SuddenDeathMaxTurns = 4,
                              .SuddenDeathHealthDrop = {5, 10}}};
        auto* arenas = Resources::FindAsset<ArenaSet>("ArenaSet");
        // The set now holds this one arena, so changes to the game's own arenas do not touch the
        // hash.
        arenas->Fill(configs);
        arenas->SelectArena("arena");

        Data().PVPFormations.PVPFormations = {
            {"Wall", {4, 4, 4, 4, 4, 4, 4, 4, 4, 0, 6, 0, 6, 0, 6, 0, 6, 0}}};
        // The comma joins both assignments into one loop body.
        for (SkillDataPVP& skill : Data().SkillsPVP.SkillsPVP) skill.Value1 = {8}, skill.Value2 = {3};
        for (AvatarStat& avatar : Data().AvatarStats.AvatarStats) {
            // The same health and bonus balls for all avatars, so that balancing them in the
            // game's data leaves the hash alone.
            avatar.HPPerLevel = {60};
            avatar.BonusBallsPerLevel = {0};
        }
        for (BallStat& ball : Data().BallStats.BallStats) {
            ball.Size = 1;
            ball.InitialCount = 6;
            ball.BounceCount = 40;
        }
    }
};

TEST_F(KnownDuels, EndAsTheyDidInTheLastVersion) {
    std::vector<float> shots;  // degrees
    // Spreads the shots between -75 and 75 without chance: -75, -38, -1, 36, 73, then 185 % 151 -
    // 75 = -41. No angle comes twice.
    for (int shot = 0; shot < 16; ++shot) shots.push_back(float(shot * 37 % 151 - 75));
    std::string duels;
    std::set<std::string> skills;
    // Starts at 0, unlike the seeds above, so the pairs are 0-1, 2-3 and so on through the list.
    for (int seed = 0; 2 * size_t(seed) < Data().AvatarStats.AvatarStats.size(); ++seed) {
        Match match = Play(seed, 1.0 / 20, shots);
        EXPECT_TRUE(match.hasEnded);
        for (const std::string& turn : match.turns) duels += turn;
        skills.merge(match.skills);
    }
    EXPECT_EQ(skills.size(), Data().SkillsPVP.SkillsPVP.size());
    // The hash covers the boards of all duels in the order of their seeds, so one changed life or
    // one bit of a launcher's position is enough to alter it.
    EXPECT_EQ(ToHex(Sha256(duels)).substr(0, 8), "ebb8443e")
        << "The rules have changed. Two builds that differ in them must not meet: raise "
           "ZelmotGameClient::AppVersion, and the ReleaseVersion in content/templates/BuildInfo.json. Then "
           "write the new value here.";
}
}  // namespace
