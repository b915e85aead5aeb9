/*
 * Draws one formation in turn 1 and lays out both sides at the same time, brick by brick, from
 * each side's edge toward the middle. The next state begins when both layouts have ended. In later
 * turns, or without a usable formation, it begins at once.
 */
#include "match/states/create_formation.h"
#include "base/register.h"
#include "config/init_data.h"
#include "match/board/grid_controller.h"
#include "match/gameplay_controller.h"

namespace {
constexpr float delayBeforeFirstBrick = 2;  // seconds
constexpr float delayPerBrick = 0.05f;
}  // namespace

void GameplayStateCreateFormation::OnEnter() {
    const PVPFormation* formation = _controller->CurrentTurn() == 1 ? DrawFormation() : nullptr;
    if (!formation) return _controller->NextState();
    // Without a list of its own the top side gets the same formation as the bottom.
    const std::vector<int>& enemyFormation =
        formation->EnemyFormation.empty() ? formation->Formation : formation->EnemyFormation;
    StartRoutine(LayOutBoth(formation->Formation, enemyFormation));
}

// The lists are taken by value because the routine runs on after OnEnter has returned.
Routine GameplayStateCreateFormation::LayOutBoth(std::vector<int> bottom, std::vector<int> top) {
    // Started as its own routine, this side runs beside the other instead of before it. The longer
    // one sets the end: 20 bricks take about 2 + 20 * 0.05 = 3 seconds.
    RoutineHandle bottomSide = StartRoutine(LayOut(std::move(bottom), PlayerType::Bottom));
    co_await LayOut(std::move(top), PlayerType::Top);
    co_await bottomSide;
    _controller->NextState();
}

const PVPFormation* GameplayStateCreateFormation::DrawFormation() {
    const std::vector<PVPFormation>& all = _controller->InitData()->PVPFormations.PVPFormations;
    std::vector<const PVPFormation*> candidates;
    for (const PVPFormation& formation : all)
        if ((formation.Key.find("Tutorial") != std::string::npos) == GameplayController::Tutorial())
            candidates.push_back(&formation);
    if (candidates.empty()) {
        LogError("No available pvp formations");
        return nullptr;
    }
    const PVPFormation* drawn = candidates[size_t(_controller->Random().Next(0, int(candidates.size())))];
    // A formation has to fill whole rows. One that does not is not replaced by another draw: the
    // duel then starts without bricks from here.
    if (int(drawn->Formation.size()) % Grid()->Width() == 0) return drawn;
    LogError("Grid width doesn't seem right for formation ", drawn->Key);
    return nullptr;
}

// From the edge outward: the list is in its owner's reading order, so it begins at its end.
Routine GameplayStateCreateFormation::LayOut(std::vector<int> formation, PlayerType side) {
    co_await Seconds{delayBeforeFirstBrick};
    int width = Grid()->Width();
    for (int i = 0; i < int(formation.size()); ++i) {
        // With width 7, height 12 and 14 entries, i = 0 reads entry 13: column 0, row 1 for the
        // top side, column 6, row 10 for the bottom. i = 7 reads entry 6, one row farther out.
        int life = formation[formation.size() - 1 - size_t(i)];
        // Zero is a hole: it keeps its place in the count but costs no delay.
        if (life == 0) continue;
        int x = i % width, row = i / width + 1;
        if (side == PlayerType::Bottom) {
            x = width - 1 - x;
            row = Grid()->Height() - 1 - row;
        }
        auto model = std::make_shared<ArenaObjectModel>(ObjectType::Brick);
        model->Value = life;
        model->MaxValue = 2 * life;
        if (ArenaObject* brick = Grid()->CreateArenaObject(model, x, row, side, false))
            brick->SpawnAnimation();
        co_await Seconds{delayPerBrick};
    }
}

REGISTER(GameplayStateCreateFormation);
