#include "pvp/fast_finish.h"
#include "base/register.h"
#include "engine/app/time.h"
#include "match/gameplay_controller.h"
#include "match/player_controller.h"
#include "match/states/special_bricks.h"
#include "match/states/sudden_death.h"

namespace {
constexpr float blowTime = 0.6f;  // seconds in which the last blow is seen
constexpr float speed = 4;        // of everything after that

class Haste {
public:
    Haste() { Time::SetScale(Time::Scale() * speed); }
    ~Haste() { Time::SetScale(Time::Scale() / speed); }  // also when the scene goes in the middle of it
};

bool IsFinishing(const GameplayController& duel) {
    return duel.IsDecided() && !duel.HasEnded() && !duel.HasAhead<GameplayStateSpecialBricks>() &&
           duel.HasAhead<GameplayStateSuddenDeath>();
}
}  // namespace

void FastFinish::Awake() {
    PlayerController::onAnyHealthValueChanged.Add(this, &FastFinish::OnHealthChanged);
}

void FastFinish::OnHealthChanged(PlayerController* player, int before, int now) {
    if (before <= 0 || now > 0) return;
    StopRoutines();  // knights that land together tell it one after the other
    StartRoutine(Hurry(player->Controller()));
}

Routine FastFinish::Hurry(GameplayController* duel) {
    co_await Seconds{blowTime};
    if (!IsFinishing(*duel)) co_return;
    Haste haste;
    co_await Until{[duel] { return !IsFinishing(*duel); }};
}

REGISTER(FastFinish);
