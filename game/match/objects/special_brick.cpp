/*
 * Gives special bricks their common frame: a list of tweens that can be broken off, one completion
 * event, and the way knights and tanks move. Advance changes lives and cells at once, and
 * ShowOutcome later brings place and life text up to date. A special ends either in
 * SpecialCompleted or in BreakOffSpecial, and only the first raises the event.
 */
#include "match/objects/special_brick.h"
#include <algorithm>
#include <utility>
#include "base/register.h"
#include "engine/draw/sorting_group.h"
#include "match/board/grid_controller.h"
#include "match/gameplay_controller.h"
#include "match/player_controller.h"

int SpecialBrick::_delay = 0;

Tween SpecialBrick::Act(Tween tween) { return _acts.emplace_back(tween); }

void SpecialBrick::SpecialCompleted() {
    _acts.clear();
    onSpecialCompleted(this);
}

void SpecialBrick::BreakOffSpecial() {
    for (Tween& tween : std::exchange(_acts, {})) tween.Cancel();
    // Only specials that called StartAction have one, and only while they run.
    if (auto* overOthers = Get<SortingGroup>()) Object::Destroy(overOthers);
    OnSpecialBrokenOff();
}

bool SpecialBrick::BelongsToLocalPlayer() const {
    return Owner() == Controller()->LocalPlayerController()->Type;
}

GridCell* SpecialBrick::CellAhead(int rows) const {
    GridController* grid = Controller()->Grid();
    // From row 1, two rows in direction -1 would be row -1; the clamp makes it 0.
    return grid->GetCell(Cell()->X(),
                         std::clamp(Cell()->Y() + rows * MoveDirection(), 0, grid->Height() - 1));
}

bool SpecialBrick::IsOnEnemyEdge() const {
    return Cell() && Cell()->Y() == Controller()->Grid()->GetMaxLineIndex(Opponent(Owner()));
}

Brick* SpecialBrick::Advance(GridCell* target) {
    if (target == Cell()) return nullptr;
    auto* met = dynamic_cast<Brick*>(target->ArenaObject());
    if (met) {
        // Both results come from the lives before the meeting. Life 5 against an enemy's 3 gives 2
        // and -2, so this brick loses 3 and the other 3 - (-2) = 5. With an ally of 3 it gets 8
        // and the ally loses its 3.
        const auto [life, metLife] = LivesAfterMeeting(Life(), met->Life(), met->Owner() == Owner());
        if (life < Life()) {
            TakeDamage(Life() - life, nullptr, false);
        } else {
            SetLife(life);
            LifeSteps().push_back(life);  // shown on arrival
        }
        if (met->Life() > 0) met->TakeDamage(met->Life() - metLife, nullptr, false);
    }
    if (!met || met->Life() <= 0) target->Empty(!met);
    // With equal lives both are dead: the target was emptied above, and this brick's own cell is
    // emptied here.
    if (Life() > 0)
        target->Swap(Cell());
    else
        Cell()->Empty(false);
    return met;
}

void SpecialBrick::StartAction() { object->Add<SortingGroup>()->sortingLayer = SortingLayer::Effects; }

void SpecialBrick::EndAction() {
    Object::Destroy(Get<SortingGroup>());
    SpecialCompleted();
}

void SpecialBrick::ShowOutcome(Brick* met) {
    if (Cell()) object->SetLocalPosition(Controller()->Grid()->GetWorldPosition(Cell()));
    if (!IsDestroyed()) UpdateVisuals(nullptr, false);
    if (met && !met->IsDestroyed()) met->UpdateVisuals(nullptr, false);
}

REGISTER(SpecialBrick);
