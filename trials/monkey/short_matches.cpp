/*
 * Cuts matches down as their controllers announce them. A mission is shortened when its controller
 * is created, by putting a smaller level in place of the current one, and a duel once it has
 * started, by wounding its players and laying bricks.
 */
#include "trials/monkey/short_matches.h"
#include <algorithm>
#include <cstdlib>
#include <functional>
#include "match/board/grid_controller.h"
#include "match/level_data.h"
#include "match/player_controller.h"
#include "pvp/gameplay_controller_pvp.h"

namespace {
constexpr size_t bricks = 3;
constexpr int health = 2;
constexpr int stepsToEdge = 2;  // of the first bricks
}  // namespace

ShortMatches::ShortMatches() {
    GameplayController::onControllerCreated.Add(this, &ShortMatches::ShortenMission);
    GameplayController::onGameStarted.Add(this, &ShortMatches::ShortenDuel);
}

void ShortMatches::ShortenMission(GameplayController* match) {
    // Only missions that have a level are counted, and the first, third and fifth of them are
    // shortened.
    if (!match->IsMission() || !LevelData::current || ++_missions % 2 == 0) return;
    // The changes go into a copy, so whoever still holds the former level sees it whole.
    auto level = std::make_shared<LevelData>(*LevelData::current);
    level->Waves.resize(1);
    auto& objects = level->Waves[0].objects;
    objects.resize(std::min(objects.size(), bricks));
    for (LevelObjectData& object : objects) object.health = std::min(object.health, 1);
    level->ScorePerRank = {0, 1, 2};  // a win brings all stars, so that there is something to lose
    LevelData::current = level;
}

void ShortMatches::ShortenDuel(GameplayController* match) {
    auto* duel = dynamic_cast<GameplayControllerPVP*>(match);
    if (!duel || GameplayController::Tutorial()) return;
    // Equal ids give equal numbers, so two games agree without a message. Offline, each fourth
    // duel stays long.
    const size_t number = duel->Online() ? std::hash<std::string>{}(duel->GameId()) : size_t(++_duels);
    if (number % 4 == 0) return;
    for (PlayerController* player : duel->Players()) {
        player->DealDamage(player->Health() - health, DamageSourceType::Other, true);
        // The absolute value serves either edge: a last line of 0 gives row 2, and one of 12 gives
        // row 10.
        const int row = std::abs(duel->Grid()->GetMaxLineIndex(player->Type) - stepsToEdge);
        for (int x = 0; x < duel->Grid()->Width(); ++x) {
            auto brick = std::make_shared<ArenaObjectModel>(ObjectType::Brick);
            brick->Value = brick->MaxValue = 1;
            duel->Grid()->CreateArenaObject(brick, x, row, player->Enemy->Type, false);
        }
    }
}
