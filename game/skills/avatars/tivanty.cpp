/*
 * Picks enemy bricks next to the user's, and replaces each with a new brick of the user's in the
 * same cell. The list is fixed before the first change, so bricks won here do not bring in further
 * neighbours. The effect goes through the pairs one at a time.
 */
#include "skills/avatars/tivanty.h"
#include <algorithm>
#include "base/register.h"
#include "match/board/grid_controller.h"
#include "match/gameplay_controller.h"
#include "match/objects/brick.h"

namespace {
constexpr float tranceTime = 3.2f;  // seconds for each brick
}

void SkillTivanty::OnUse() {
    Bricks candidates = SurroundedBricks(false);
    const int towardsUser = CurrentPlayerType() == PlayerType::Bottom ? 1 : -1;
    // The bottom player sits at the high rows: of rows 4 and 6 it gets 6 first, while the top
    // player compares -4 with -6 and gets 4. Ties keep their order.
    std::ranges::stable_sort(candidates, std::greater(),
                             [&](Brick* brick) { return brick->Cell()->Y() * towardsUser; });
    // A negative `Value2` counts as 0, and the list can only shrink.
    candidates.resize(std::min(candidates.size(), size_t(std::max(0, Value2()))));
    EffectTivanty::DataModel shown;
    for (Brick* old : candidates) {
        GridCell* cell = old->Cell();
        shown.ConvertableBricks.push_back(Hold(old));
        // Frees the cell for the new brick. With an effect, the old brick is destroyed at the end
        // of its trance.
        cell->Empty(!Effect());
        Brick* won = CreateBrick(ObjectType::Brick, Value1(), 2 * Value1(), cell, CurrentPlayerType());
        shown.NewBricks.push_back(Hold(won));
    }
    Show(shown);
}

Skill::Bricks SkillTivanty::SurroundedBricks(bool findFirst) const {
    Bricks found;
    for (Brick* brick : EnemyBricks()) {
        if (BrickTouchesEnemy(brick)) found.push_back(brick);
        if (findFirst && !found.empty()) break;
    }
    return found;
}

bool SkillTivanty::BrickTouchesEnemy(const Brick* brick) const {
    int x = brick->Cell()->X(), y = brick->Cell()->Y();
    // Diagonal neighbours do not count.
    return CellTakenByAllyBrick(x - 1, y) || CellTakenByAllyBrick(x + 1, y) ||
           CellTakenByAllyBrick(x, y - 1) || CellTakenByAllyBrick(x, y + 1);
}

bool SkillTivanty::CellTakenByAllyBrick(int x, int y) const {
    GridCell* cell = Grid()->GetCell(x, y);
    return cell && cell->ContainsBrick(CurrentPlayerType());
}

Routine EffectTivanty::Animation() {
    const auto model = EffectModel<DataModel>();
    ShowOwnBricks();
    for (const HeldBrick& brick : model.NewBricks) brick.SetVisible(false);
    for (size_t i = 0; i < model.NewBricks.size(); ++i) {
        const HeldBrick& old = model.ConvertableBricks[i];
        Object* trance = Spawn(_trance, old.place);
        co_await Seconds{tranceTime};
        trance->SetActive(false);
        Burst(_awakening, old.place);
        if (Brick* brick = old.Get()) brick->DestroySelf();
        model.NewBricks[i].SetVisible(true);
    }
}

REGISTER(EffectTivanty);
