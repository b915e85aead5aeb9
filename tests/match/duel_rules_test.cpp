/*
 * Checks how a duel is decided and how the next one starts, in the real scene. A helper narrows
 * the arenas to one with short limits and loads the scene anew; the settings have to be in place
 * before that, as the controller is created with the scene. Tests then send the controller into a
 * state or let frames pass, and read the outcome from the game info and the players. Where the
 * order of events matters, listeners write it down.
 */
#include <gmock/gmock.h>
#include "config/init_data.h"
#include "engine/scenes/resources.h"
#include "engine/scenes/scene.h"
#include "match/board/grid_controller.h"
#include "match/player_controller.h"
#include "match/player_info.h"
#include "match/states/shoot.h"
#include "match/states/special_bricks.h"
#include "pvp/end_game_pvp.h"
#include "pvp/gameplay_controller_pvp.h"
#include "pvp/shoot_pvp.h"
#include "tests/engine/engine_test.h"

namespace {
// A duel in its real scene, which only tests drive.
class DuelRules : public EngineTest {
protected:
    Ref<GameplayControllerPVP> duel;

    void Begin(int turnsBeforeSuddenDeath = 20) {
        ArenaConfigs configs;
        // The loop works on copies, so the changed limits reach the arena set but not the asset
        // they were read from.
        for (ArenaData arena : Resources::FindAsset<InitData>("InitData")->ArenaConfig.ArenaData) {
            if (arena.Id != "arena_1") continue;
            arena.BaseGameplayMaxTurns = turnsBeforeSuddenDeath;
            arena.SuddenDeathMaxTurns = 1;
            arena.ShootTime = 3;
            configs.ArenaData = {arena};
        }
        auto* arenas = Resources::FindAsset<ArenaSet>("ArenaSet");
        arenas->Fill(configs);
        arenas->SelectArena("arena_1");
        // A test may call this several times. Without unloading, the search below could find the
        // controller of the duel before.
        Scenes::UnloadAll();
        Scenes::Load("GameplayPVP");
        Frames(3);
        duel = Scenes::FindFirst<GameplayControllerPVP>();
    }
    void Defeat(PlayerController* player) { player->DealDamage(1000, DamageSourceType::Other, true); }
};
}  // namespace

TEST_F(DuelRules, WhoeverHasNoHealthLeftHasLost) {
    struct Case {
        PlayerType current;
        bool bottomFalls, topFalls;
        // Seen from the bottom side: Lose means that the top side has won.
        MatchResult result;
    } cases[] = {
        {PlayerType::Bottom, false, true, MatchResult::Win},
        {PlayerType::Top, true, false, MatchResult::Lose},
        {PlayerType::Top, false, true, MatchResult::Win},
        {PlayerType::Bottom, true, true, MatchResult::Win},  // the current side has struck first
        {PlayerType::Top, true, true, MatchResult::Lose},
    };
    for (auto [current, bottomFalls, topFalls, result] : cases) {
        // A new duel for each case, since lost health and a settled result would carry over into
        // the next.
        Begin();
        duel->SetCurrentPlayer(current == PlayerType::Top ? duel->TopPlayer() : duel->BottomPlayer());
        if (bottomFalls) Defeat(duel->BottomPlayer());
        if (topFalls) Defeat(duel->TopPlayer());
        duel->GoToState<GameplayStateEndGamePVP>();
        EXPECT_TRUE(duel->HasEnded());
        EXPECT_EQ(duel->PvpGameInfo()->LocalPlayerMatchResult, result)
            << int(current) << bottomFalls << topFalls;
        EXPECT_EQ(duel->BottomPlayer()->Info->IsWinner(), result == MatchResult::Win);
        EXPECT_EQ(duel->TopPlayer()->Info->IsWinner(), result == MatchResult::Lose);
    }
}

TEST_F(DuelRules, NobodyLosesHealthOnceItIsDecided) {
    Begin(0);
    PlayerController *winner = duel->BottomPlayer(), *loser = winner->Enemy;
    duel->SetCurrentPlayer(winner);
    // An empty board leaves the tank as the one brick that can act.
    duel->Grid()->Clear();
    auto tank = std::make_shared<BrickObjectModel>(ObjectType::TankBrick);
    // As strong as the loser's whole health, so that a single blow ends the duel at exactly 0.
    tank->Value = tank->MaxValue = loser->Health();
    duel->Grid()->CreateArenaObject(tank, 3, 1, winner->Type, false);
    std::vector<std::pair<PlayerController*, int>> losses;
    PlayerController::onAnyHealthValueChanged.Add(
        duel, [&](PlayerController* player, int, int health) { losses.emplace_back(player, health); });
    duel->GoToState<GameplayStateSpecialBricks>();
    for (int frame = 0; frame < 60 * 10 && !duel->HasEnded(); ++frame) Frames(1);
    EXPECT_TRUE(winner->Info->IsWinner());
    // With no turns before sudden death, its health drop is due as well. One entry proves that it
    // took nothing from either side after the deciding blow.
    EXPECT_THAT(losses, testing::ElementsAre(std::pair(loser, 0))) << "sudden death came too late";
}

TEST_F(DuelRules, SuddenDeathEndsInADraw) {
    Begin(0);
    // Nobody has been hurt, so there is no fallen side to decide the duel, unlike in the cases
    // above.
    duel->GoToState<GameplayStateEndGamePVP>();
    EXPECT_TRUE(duel->HasEnded());
    EXPECT_EQ(duel->PvpGameInfo()->LocalPlayerMatchResult, MatchResult::Draw);
}

TEST_F(DuelRules, ATurnWithoutAShotEndsWithItsTime) {
    Begin();
    while (!duel->BottomPlayer()->HasTurn()) Frames(1);  // the bot may have the first turn
    std::vector<std::string> story;
    GameplayStateShoot::onPlayerShoot.Add(duel, [&](PlayerController*) { story.push_back("shoots"); });
    GameplayStateShoot::onTurnEnded.Add(duel, [&](PlayerController*) { story.push_back("ends"); });
    // The arena gives 3 seconds, 180 frames. Nothing may happen up to frame 170, and by frame 190
    // the turn is over; the end of the time is announced as a shoot, too, before the end.
    Frames(60 * 3 - 10);
    EXPECT_THAT(story, testing::IsEmpty());
    Frames(20);
    EXPECT_THAT(story, testing::ElementsAre("shoots", "ends"));
}

TEST_F(DuelRules, TheNextDuelBeginsAnewWhenItIsWanted) {
    Begin();
    Frames(60 * 4);  // the bricks stand
    // The reference turns false once its object is gone, which tells below whether the old players
    // have been replaced.
    Ref<PlayerController> oldSide = duel->BottomPlayer();
    duel->Surrender();
    EXPECT_TRUE(duel->PvpGameInfo()->PlayerQuit);
    EXPECT_EQ(duel->PvpGameInfo()->LocalPlayerMatchResult, MatchResult::Lose);
    Frames(60 * 4);
    EXPECT_TRUE(oldSide) << "nobody wants another one yet";
    duel->OnBallSelected();
    Frames(60 * 3 + 10);
    // The players are new, but the controller is the same one: duel is still used after the
    // change.
    EXPECT_FALSE(oldSide);
    EXPECT_TRUE(duel->IsRematch());
    EXPECT_FALSE(duel->HasEnded());
    EXPECT_FALSE(duel->PvpGameInfo()->PlayerQuit);
    EXPECT_EQ(duel->CurrentTurn(), 1);
    EXPECT_EQ(duel->Players().size(), 2u);
    EXPECT_EQ(duel->BottomPlayer()->Health(), duel->BottomPlayer()->MaxHealth());
    // The board is still empty this early, as the new bricks have not come yet.
    for (const auto& cell : duel->Grid()->Cells()) EXPECT_FALSE(cell->Taken());
}
