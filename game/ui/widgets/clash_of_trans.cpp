/*
 * Moves two transforms between their start and end places, in for a clash and out again after a
 * pause. Clash picks the times and starts the routine Run, which calls Place and ShowEffect frame
 * by frame and the two callbacks at the end of each way. The effect appears at most once in a run,
 * at a set share of the whole movement.
 */
#include "ui/widgets/clash_of_trans.h"
#include "base/register.h"
#include "core/sound/play_sound.h"
#include "engine/app/time.h"
#include "engine/motion/pool.h"
#include "engine/ui/rect_transform.h"

// Place reads the start's position anew each frame. A transform that is its own start would begin
// each step where the last one ended and no longer follow the curve.
void ClashOfTrans::Awake() {
    if (_transToMove1 && _transToMove1 == _startTrans1)
        LogWarning("_transToMove1 has to be different than _startTrans1");
    if (_transToMove2 && _transToMove2 == _startTrans2)
        LogWarning("_transToMove2 has to be different than _startTrans2");
}

void ClashOfTrans::Clash(std::function<void()> onClash, std::function<void()> onClashOut,
                         float forceClashTime, float forceClashOutTime, float forceClashStopTime) {
    if (_enableDisableRootOnClash) object->SetActive(true);
    // A time of 0 or less stands for the component's own, so a caller can't force a time of 0.
    StartRoutine(Run(std::move(onClash), std::move(onClashOut),
                     {forceClashTime > 0 ? forceClashTime : _clashTime,
                      forceClashOutTime > 0 ? forceClashOutTime : _clashOutTime,
                      forceClashStopTime > 0 ? forceClashStopTime : _clashStopTime}));
}

Routine ClashOfTrans::Run(std::function<void()> onClash, std::function<void()> onClashOut, Times times) {
    bool isEffectShown = false;
    PlaySound(SoundId::menu_pvpwall_closing);
    // With a time of 0 the loop is skipped, so nothing is divided by 0.
    for (float elapsed = 0; elapsed < times.in; elapsed += Time::Delta()) {
        float progress = elapsed / times.in;
        Place(_clashCurve.At(progress));
        // The way in counts as 0 to 0.5 and the way out as 0.5 to 1: a threshold of 0.25 shows the
        // effect halfway in, 0.75 halfway out.
        ShowEffect(progress / 2, isEffectShown);
        co_await NextFrame{};
    }
    Place(_clashCurve.At(1));  // no gap, however long the last frame was
    if (onClash) onClash();
    co_await Seconds{times.stop};

    PlaySound(SoundId::menu_pvpwall_opening);
    for (float elapsed = 0; elapsed < times.out; elapsed += Time::Delta()) {
        float progress = elapsed / times.out;
        Place(_clashOutCurve.At(progress));
        ShowEffect(0.5f + progress / 2, isEffectShown);
        co_await NextFrame{};
    }
    if (onClashOut) onClashOut();
    if (_enableDisableRootOnClash) object->SetActive(false);
}

void ClashOfTrans::Place(float share) {
    auto place = [share](RectTransform* moved, RectTransform* start, RectTransform* end) {
        moved->object->SetPosition(Lerp(start->object->Position(), end->object->Position(), share));
    };
    place(_transToMove1, _startTrans1, _endTrans1);
    place(_transToMove2, _startTrans2, _endTrans2);
}

void ClashOfTrans::ShowEffect(float progress, bool& isShown) {
    if (isShown || progress < _progressToEffectOnClash) return;
    // Set even when there is no effect, so later frames return at once.
    isShown = true;
    if (!_effectOnClash) return;
    Object* place = _effectOnClashTransSpawPos ? _effectOnClashTransSpawPos.Get() : object;
    Pool::Take(_effectOnClash, place->Position(), place->Angle());
}

REGISTER(ClashOfTrans);
