/*
 * Places laser bonuses or special bricks on the board, and plays the bonuses' entrance. The
 * bonuses exist on the grid before their effect starts; the effect gets the list through Show and
 * only scales and decorates them. Brick boosters share one drawing loop, and the derived class
 * picks the type of each new brick.
 */
#include "skills/missions/boosters.h"
#include <algorithm>
#include "base/log.h"
#include "base/register.h"
#include "engine/motion/tween.h"
#include "engine/scenes/resources.h"
#include "match/board/grid_controller.h"
#include "match/gameplay_controller.h"
#include "match/objects/brick.h"
#include "skills/sound_cue.h"

namespace {
constexpr double crossFrom = 0.75, verticalFrom = 0.375;                // of a draw from 0 to 1
constexpr float hiddenTime = 0.5f, growTime = 0.5f, settleTime = 0.1f;  // seconds
constexpr float grownScale = 1.25f;
}  // namespace

void BoosterCreateLasers::OnUse() {
    std::vector<GridCell*> columns = Grid()->GetSpawnPositions(true, PlayerType::Top);
    std::vector<GridCell*> rows = Grid()->GetSpawnPositions(false, PlayerType::Top);
    // With a height of 10, cells at Y 9 and beyond drop out: that row is the player's edge, where
    // defense bricks are built.
    for (auto* cells : {&columns, &rows})
        std::erase_if(*cells, [&](GridCell* cell) { return cell->Y() >= Grid()->Height() - 1; });

    EffectCreateLasers::DataModel shown{{}, Resources::Template("Effects/respawn")};
    // Each turn removes a cell from its list, so the loop ends even if too few bonuses can be
    // created.
    while (int(shown.arenaObjects.size()) < Value1() && !(columns.empty() && rows.empty())) {
        bool prefersRow = _gameplayController->Random().NextDouble() >= 0.5;
        // Rows are used when the draw prefers them or no column is left. As one list still has
        // cells here, the chosen one is never empty, and size() - 1 below can't wrap around.
        bool inRow = columns.empty() || (prefersRow && !rows.empty());
        std::vector<GridCell*>& cells = inRow ? rows : columns;
        auto drawn = cells.begin() + long(DrawIndex(cells.size() - 1));
        auto model = std::make_shared<ArenaObjectModel>(inRow ? ObjectType::HorizontalBonus
                                                              : ObjectType::VerticalBonus);
        // A cell can be in both lists, and taken by now.
        if (ArenaObject* bonus =
                Grid()->CreateArenaObject(model, (*drawn)->X(), (*drawn)->Y(), PlayerType::Top, false)) {
            shown.arenaObjects.push_back(bonus);
            if (Effect()) Effect()->Owe(bonus);
        }
        // Goes whether or not a bonus was created, so a taken cell isn't tried again from this
        // list.
        cells.erase(drawn);
    }
    Show(shown);
}

Routine EffectCreateLasers::Animation() {
    // Appear runs beside this routine, whose length is set by _time alone. The entrance takes 0.5
    // + 0.5 + 0.1 = 1.1 s, which fits in the default 2 s.
    StartRoutine(Appear(EffectModel<DataModel>()));
    LogInfo("WAIT FOR");
    co_await Seconds{_time};
    LogInfo("EFFECT COMPLETE");
}

Routine EffectCreateLasers::Appear(DataModel model) {
    // The bonuses already stand on the board, so they are scaled to nothing before the first wait.
    for (const auto& bonus : model.arenaObjects) bonus->object->SetLocalScale({});
    co_await Seconds{hiddenTime};
    for (const auto& bonus : model.arenaObjects) {
        if (model.appearance) Burst(model.appearance, bonus->object->Position());
        ScaleTo(bonus->object, Vector3{1, 1, 1} * grownScale, growTime);
    }
    co_await Seconds{growTime};
    for (const auto& bonus : model.arenaObjects) ScaleTo(bonus->object, {1, 1, 1}, settleTime);
    co_await Seconds{settleTime};
    for (size_t i = 0; i < model.arenaObjects.size(); ++i) PlaySound(SoundId::gameplay_powerup_createlasers);
}

// The old brick stays in its cell while it shrinks away: the mark keeps the next booster off it.
void BrickBooster::OnUse() {
    Bricks candidates = EnemyBricks();
    std::erase_if(candidates, [](Brick* brick) { return brick->Cell()->BoosterPreTaken; });
    for (int i = 0; i < Value1() && !candidates.empty(); ++i) {
        auto drawn = candidates.begin() + long(DrawIndex(candidates.size() - 1));
        // Cell and life are read from the old brick before its replacement is created.
        GridCell* cell = (*drawn)->Cell();
        const int life = (*drawn)->Life();
        cell->BoosterPreTaken = true;
        if (CreateBrick(DrawType(), life, life, cell, PlayerType::Top, true)) candidates.erase(drawn);
    }
}

ObjectType BoosterCreateBeams::DrawType() {
    double drawn = _gameplayController->Random().NextDouble();
    // Below 0.375 comes a horizontal beam, from there to 0.75 a vertical one, and above that a
    // cross: a draw of 0.5 gives a vertical one.
    if (drawn >= crossFrom) return ObjectType::LaserBrickCross;
    return drawn >= verticalFrom ? ObjectType::LaserBrickVertical : ObjectType::LaserBrickHorizontal;
}

REGISTER(EffectCreateLasers);
