/*
 * Makes bricks explode once their shown life is gone. Blast names the cells, and DestroyBricks
 * strikes the bricks there, which can set off further explosions. Laser bricks also lend out their
 * beams, which outlast the brick's return to the pool and are fetched back later.
 */
#include "match/objects/explosive_bricks.h"
#include "base/register.h"
#include "core/sound/play_sound.h"
#include "core/time/delayed_job.h"
#include "match/board/grid_controller.h"
#include "match/gameplay_controller.h"

namespace {
constexpr float beamTime = 4;  // seconds that beams stay behind
}

// One that a knight or tank has taken stands nowhere any more, and does no harm.
void BombBrick::OnDestroyedByLifeLoss(Ball*) {
    if (!Cell()) return;
    PlaySound(SoundId::generic_explosion);
    DestroyBricks(Blast());
}

std::vector<GridCell*> BombBrick::Blast() const {
    return Controller()->Grid()->GetSquareAround(Cell()->X(), Cell()->Y(), 1);
}

void LaserBrick::OnCreated() {
    // Comes first, so a brick reused before the beams' time is up has them back when it is set up.
    TakeBeamsHome();
    Brick::OnCreated();
}

void LaserBrick::OnDestroyedByLifeLoss(Ball*) {
    if (!Cell()) return;
    for (Animator* animator : _animators) {
        animator->SetTrigger("Hyperbeam");
        Object* beam = animator->object->Parent();
        _beamsAway.push_back({beam, beam->Parent()});
        // The brick goes back to the pool right after this, and a beam still attached would go
        // with it.
        beam->SetParent(nullptr);
    }
    // The Ref lets the job do nothing if the brick is gone by then.
    _returnJob = DelayedJob::AddJob(beamTime, [self = Ref<LaserBrick>(this)] {
        if (self) self->TakeBeamsHome();
    });
    PlaySound(SoundId::gameplay_powerup_laser);
    DestroyBricks(Blast());
}

void LaserBrick::TakeBeamsHome() {
    if (_beamsAway.empty()) return;
    // If the brick is reused early, the job is still waiting and must not run into its next use.
    DelayedJob::AbortJob(_returnJob);
    for (auto& [beam, home] : _beamsAway) {
        // Either one may have been destroyed while they were apart.
        if (!beam || !home) continue;
        beam->SetActive(false);  // ends what it still shows
        beam->SetParent(home, false);
        beam->SetLocalPosition({});
        beam->SetLocalAngles({});
        beam->SetLocalScale({1, 1, 1});
        beam->SetActive(true);
    }
    _beamsAway.clear();
}

std::vector<GridCell*> LaserBrickVertical::Blast() const {
    return Controller()->Grid()->GetVerticalLine(Cell()->X());
}

std::vector<GridCell*> LaserBrickHorizontal::Blast() const {
    return Controller()->Grid()->GetHorizontalLine(Cell()->Y());
}

std::vector<GridCell*> LaserBrickCross::Blast() const {
    std::vector<GridCell*> lines = Controller()->Grid()->GetVerticalLine(Cell()->X());
    std::vector<GridCell*> row = Controller()->Grid()->GetHorizontalLine(Cell()->Y());
    // The brick's own cell is in both lines. That does no harm, as DestroyBricks passes over
    // bricks without life.
    lines.insert(lines.end(), row.begin(), row.end());
    return lines;
}

REGISTER(BombBrick);
REGISTER(LaserBrick);
REGISTER(LaserBrickVertical);
REGISTER(LaserBrickHorizontal);
REGISTER(LaserBrickCross);
