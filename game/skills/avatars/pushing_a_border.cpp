/*
 * Pushes enemy bricks and then the user's own in the same direction, and settles collisions and
 * edge hits on the grid at once. Each move leaves an entry in _affectedBricks, which the effect
 * replays: it marks and shoves the enemy's bricks one after another, then the user's all together.
 * Without an effect the bricks just animate to their new cells.
 */
#include "skills/avatars/pushing_a_border.h"
#include <algorithm>
#include <cmath>
#include "base/register.h"
#include "core/extensions/utils.h"
#include "engine/app/time.h"
#include "match/board/grid_controller.h"
#include "match/gameplay_controller.h"
#include "match/match_mode.h"
#include "match/objects/brick.h"
#include "match/player_controller.h"
#include "skills/sound_cue.h"

namespace {
// Seconds.
constexpr float windUpTime = 0.9f, timePerBrick = 0.15f, markedTime = 0.75f, turnAroundTime = 0.4f;
constexpr float advanceTime = 0.7f, endTime = 1, stepTime = 0.2f;
constexpr float enemyStarTime = 1.75f, allyStarTime = 1;
}  // namespace

void SkillPushingABorder::OnUse() {
    _affectedBricks.clear();
    int direction = CurrentPlayerType() == PlayerType::Bottom ? -1 : 1;
    // The enemy's side goes first, since the cells it leaves give the user's bricks room to
    // follow.
    Push(EnemyPlayerType(), direction);
    Push(CurrentPlayerType(), direction);
    if (Effect()) return Show(EffectPushingABorder::DataModel{CurrentPlayer(), _affectedBricks});
    for (const AffectedBrick& entry : _affectedBricks)
        if (Brick* brick = entry.Brick.Get()) brick->AnimateMovement();
}

// In passes: a brick that its own side blocked may have room in the next one.
void SkillPushingABorder::Push(PlayerType side, int direction) {
    Bricks candidates = Grid()->GetObjectsOfType<Brick>(side);
    // Takes a single number from the match's generator, however many bricks there are to shuffle.
    Random order(_gameplayController->Random().Next());
    Utils::Shuffle(order, candidates);
    auto canMove = [&](Brick* brick) {
        if (brick->Life() <= 0) return false;
        GridCell* target = Grid()->GetCell(brick->Cell()->X(), brick->Cell()->Y() + direction);
        // A cell off the board or one held by the brick's own side stops it. One held by the other
        // side does not, as that means a collision.
        return target && (!target->Taken() || target->ContainsBrick(Opponent(side)));
    };
    // Nothing moves between the copy and the erase, so both pick the same bricks, and each brick
    // gets one turn at most. Going up, bricks in rows 5 and 6 of a column need two passes: the one
    // in row 5 moves first, then the other finds row 5 free. The loop ends when the budget is
    // spent or nobody can move.
    for (int budget = Value2(); budget > 0;) {
        Bricks movers;
        std::ranges::copy_if(candidates, std::back_inserter(movers), canMove);
        if (movers.empty()) return;
        std::erase_if(candidates, canMove);
        for (Brick* mover : movers)
            if (budget-- > 0 && mover->Cell()) Move(mover, direction);
    }
}

void SkillPushingABorder::Move(Brick* mover, int direction) {
    const PlayerType side = mover->Owner();
    // Index of the mover's own entry, which is pushed first below; the damage to the enemy is
    // written there later.
    const size_t entry = _affectedBricks.size();
    GridCell* target = Grid()->GetCell(mover->Cell()->X(), mover->Cell()->Y() + direction);
    if (target->ContainsBrick(Opponent(side))) {
        auto* blocker = static_cast<Brick*>(target->ArenaObject());
        // Read before the first hit changes it. A mover with 5 life that meets a blocker with 3 is
        // hit for 3, and the blocker for 5.
        int life = mover->Life();
        HeldBrick one = HitBrick(mover, blocker->Life(), false), other = HitBrick(blocker, life, false);
        // Only a mover that survives takes the cell; otherwise it stays where it was.
        if (mover->Life() > 0) mover->Cell()->Swap(target);
        _affectedBricks.push_back({one, true, other});
        _affectedBricks.push_back({other, true, one});
    } else {
        mover->Cell()->Swap(target);
        _affectedBricks.push_back({Hold(mover), false, {}});
    }

    const int life = mover->Life();
    // A living brick that comes to either outermost row is used up, whichever side owns it. Only
    // the user's bricks pass their remaining life on as damage to the enemy.
    if (life <= 0 || (mover->Cell()->Y() != 0 && mover->Cell()->Y() != Grid()->Height() - 1)) return;
    HitBrick(mover, life, false);
    if (side == CurrentPlayerType())
        _affectedBricks[entry].HealthTaken =
            CurrentPlayer()->Enemy->DealDamage(life, DamageSourceType::Skill, !Effect());
}

Routine EffectPushingABorder::Animation() {
    const auto model = EffectModel<DataModel>();
    PlayerController* user = model.PlayerController;
    PlaySound(SoundId::gameplay_skill_harvel);
    ShowOwnBricks();
    Object* bear = (Forward() > 0) != MatchMode::isRotated ? _bearFX : _bearOpponentFX;
    bear->SetPosition({_bearInitialPosition.x, -Forward() * std::abs(_bearInitialPosition.y)});
    bear->SetAngle(UprightAngle());
    bear->SetActive(true);

    // A collision has an entry for each of its two bricks. Shove moves both from one entry, so the
    // enemy's entry is left out here and the ally's does the work.
    std::vector<SkillPushingABorder::AffectedBrick> allies, pushed;
    bool allBroke = true;
    for (const auto& entry : model.Bricks) {
        Brick* brick = entry.Brick.Get();
        if (!brick) continue;
        allBroke &= brick->Life() < 0;
        if (brick->Owner() == user->Type)
            allies.push_back(entry);
        else if (!entry.HasAttacked)
            pushed.push_back(entry);
    }
    co_await Seconds{windUpTime};

    for (const auto& entry : pushed) {
        StartRoutine(StickTo(_enemyStarFX, entry.Brick, enemyStarTime));
        co_await Seconds{timePerBrick};
    }
    // All the pushed bricks are marked before the first one is shoved.
    co_await Seconds{markedTime};
    for (const auto& entry : pushed) {
        StartRoutine(Shove(entry));
        co_await Seconds{timePerBrick};
    }
    co_await Seconds{turnAroundTime};

    for (const auto& entry : allies) {
        StartRoutine(StickTo(_allyStarFX, entry.Brick, allyStarTime));
        StartRoutine(Shove(entry));
    }
    co_await Seconds{advanceTime};
    PlayerController* enemy = model.PlayerController->Enemy;
    // The health already changed in OnUse; its event is raised here, after the bricks have been
    // seen to advance.
    enemy->InvokeHealthChangedEvent(enemy->Health());
    co_await Seconds{endTime};
    if (allBroke) PlaySound(SoundId::gameplay_block_destroyed);
}

Routine EffectPushingABorder::StickTo(Object* prop, HeldBrick brick, float time) {
    Object* star = Spawn(prop, brick.place);
    Rotate(star);
    // Follows the brick frame by frame, and stops early if the brick is gone.
    for (double end = Time::Now() + time; brick && Time::Now() < end; co_await NextFrame{})
        star->SetPosition(brick.Get()->object->Position());
    star->SetActive(false);
}

// Both bricks of a collision go to their cells: they may have changed places.
Routine EffectPushingABorder::Shove(SkillPushingABorder::AffectedBrick entry) {
    for (Brick* brick : {entry.Brick.Get(), entry.CollidedBrick.Get()})
        if (brick) brick->AnimateMovement();
    co_await Seconds{stepTime};
    // Only a brick that dealt damage at the edge announces its arrival, and only if it still
    // exists.
    if (entry.HealthTaken && entry.Brick) Brick::onAnyArrived(entry.Brick.Get(), entry.HealthTaken);
    if (entry.HasAttacked) Burst(_clash, Lerp(entry.Brick.place, entry.CollidedBrick.place, 0.5f));
    entry.Brick.ShowLife();
    entry.CollidedBrick.ShowLife();
}

// The bears are switched on in place rather than spawned as copies, so they have to be hidden
// again for the next use.
void EffectPushingABorder::OnEffectComplete() {
    _bearFX->SetActive(false);
    _bearOpponentFX->SetActive(false);
}

REGISTER(EffectPushingABorder);
