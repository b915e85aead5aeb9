/*
 * Counts down the last seconds of a turn in big numbers. The turn's timer only sets it off: from
 * then on CountDown keeps its own time, and further timer calls change nothing while it runs. The
 * other events just set two flags that CountDown reads, of which a shot ends the count and a skill
 * holds it.
 */
#include "screens/duel/counters/ui_time_counter.h"
#include <cmath>
#include "base/register.h"
#include "engine/app/time.h"
#include "engine/objects/object.h"
#include "engine/ui/rect_transform.h"
#include "engine/ui/text.h"
#include "match/gameplay_controller.h"
#include "match/skill.h"
#include "pvp/online/online_events.h"
#include "pvp/shoot_pvp.h"

namespace {
constexpr float countedTime = 5;  // seconds
constexpr int firstRedNumber = 3;
constexpr Color red{1, 0.2f, 0.2f, 1};
}  // namespace

void UITimeCounter::Awake() {
    GameplayStateShootPVP::onTimer.Add(this, &UITimeCounter::OnTimer);
    SkillPVP::OnSkillUsed.Add(this, [this](PlayerController*) { _isSkillAnimating = true; });
    GameplayStateShootPVP::onTimerResume.Add(this, [this] { _isSkillAnimating = false; });
    for (auto* shot : {&GameplayStateShoot::onPlayerShoot, &OnlineEvents::onNetworkShoot})
        shot->Add(this, [this](PlayerController*) { _isShootStarted = true; });
    // After a reconnect a turn may begin again.
    GameplayStateShoot::onTurnStarted.Add(this, [this](PlayerController*) { _isShootStarted = false; });
    // Both flags are cleared, so that one left over from the last turn can't end or hold the next
    // count.
    for (auto* newTurn : {&GameplayController::onGameStarted, &GameplayController::onTurnChanged})
        newTurn->Add(this, [this](GameplayController*) { _isShootStarted = _isSkillAnimating = false; });
}

void UITimeCounter::OnDisable() {
    if (_timeCounter) _timeCounter->object->SetActive(false);
}

void UITimeCounter::OnTimer(PlayerController*, float left, float) {
    // Rounded to a whole number: 4.9 starts the count at 5. With 0.4 left it becomes 0, and
    // CountDown shows nothing.
    if (left <= countedTime && !_animation.IsRunning()) Show(std::nearbyint(left));
}

void UITimeCounter::Show(float timeLeft) {
    _animation.Stop();
    if (object->IsActive()) _animation = StartRoutine(CountDown(timeLeft));
}

// It runs on its own clock, and rests unseen while a skill plays.
Routine UITimeCounter::CountDown(float timeLeft) {
    Object* number = _timeCounter->object;
    // The shot is looked for only between two numbers, so the one on view still finishes its
    // second.
    for (; timeLeft > 0 && !_isShootStarted; --timeLeft) {
        number->SetActive(true);
        _timeCounterText->SetText(ToText(int(timeLeft)));
        _timeCounterText->SetColor(int(timeLeft) <= firstRedNumber ? red : Color{1, 1, 1, 1});
        for (float time = 0; time < 1; time += Time::Delta()) {
            number->SetLocalScale(_endScale * _animationCurve.At(time));
            co_await NextFrame{};
        }
        number->SetLocalScale(_endScale);
        // A skill used during the 3 lets that number finish and then hides it. The count goes on
        // with 2 once the flag is cleared.
        if (_isSkillAnimating) number->SetActive(false);
        while (_isSkillAnimating) co_await NextFrame{};
        co_await NextFrame{};
    }
    number->SetActive(false);
}

REGISTER(UITimeCounter);
