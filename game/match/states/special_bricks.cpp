/*
 * Lets the current side's special bricks act in a fixed order: shielded, shooting, then after a
 * pause knights, and last tanks, whereupon the next state follows. OnEnter builds this chain from
 * its last link to its first, since each UseSpecial is given the step to run when its kind is
 * done. A kind is done when all its bricks have begun and _specialsUsed is empty again, so a kind
 * without bricks passes at once.
 */
#include "match/states/special_bricks.h"
#include <algorithm>
#include "base/register.h"
#include "match/board/grid_controller.h"
#include "match/gameplay_controller.h"
#include "match/objects/knight_brick.h"
#include "match/objects/shielded_brick.h"
#include "match/objects/shooting_brick.h"
#include "match/objects/tank_brick.h"
#include "match/player_controller.h"

void GameplayStateSpecialBricks::OnEnter() {
    auto useTanks = [this] { UseSpecial<TankBrick>([this] { _controller->NextState(); }); };
    auto useKnights = [=, this] { UseSpecial<KnightBrick>(useTanks); };
    // _delayTime is read only when this step runs, after the shooting bricks have set it: 0.5 s by
    // default if there were some, 0 if there were none.
    auto pause = [=, this] { Delay(_delayTime, useKnights); };
    UseSpecial<ShieldedBrick>([=, this] { UseSpecial<ShootingBrick>(pause); });
}

void GameplayStateSpecialBricks::OnExit() {
    _canAdvance = false;
    for (SpecialBrick* brick : std::exchange(_specialsUsed, {})) {
        brick->onSpecialCompleted.RemoveAll(this);
        brick->BreakOffSpecial();
    }
}

template <class T>
void GameplayStateSpecialBricks::UseSpecial(std::function<void()> onComplete) {
    _onSpecialComplete = std::move(onComplete);
    SpecialBrick::ResetDelay();
    // Otherwise a first brick that completes at once would start the next kind before the others
    // of its own kind had begun.
    _canAdvance = false;
    PlayerType side = CurrentPlayer()->Type;
    std::vector<T*> bricks = Grid()->GetObjectsOfType<T>(side);
    if (side == PlayerType::Top) std::reverse(bricks.begin(), bricks.end());
    _delayTime = bricks.empty() ? 0 : _delayTimeAfterShootingSpecial;
    for (T* brick : bricks) {
        brick->onSpecialCompleted.Add(this, &GameplayStateSpecialBricks::OnSpecialCompleted);
        _specialsUsed.push_back(brick);  // first: some complete at once
        brick->UseSpecial();
    }
    _canAdvance = true;
    AdvanceWhenDone();
}

void GameplayStateSpecialBricks::OnSpecialCompleted(SpecialBrick* brick) {
    std::erase(_specialsUsed, brick);
    brick->onSpecialCompleted.Remove(this, &GameplayStateSpecialBricks::OnSpecialCompleted);
    AdvanceWhenDone();
}

void GameplayStateSpecialBricks::AdvanceWhenDone() {
    if (!_specialsUsed.empty() || !_canAdvance) return;
    auto onComplete = _onSpecialComplete;  // a copy: the next kind replaces it while it runs
    onComplete();
}

REGISTER(GameplayStateSpecialBricks);
