/*
 * Keeps the number beside a launcher in step with its shoot handler by events. Each shot counts it
 * down and the last one hides it; the side's next turn brings it back, with the difference from
 * _lastCount on the small label. Show and Hide share one routine handle, so each stops the scaling
 * the other began.
 */
#include "match/show/available_balls_text.h"
#include <cmath>
#include "base/register.h"
#include "engine/app/time.h"
#include "engine/motion/tween.h"
#include "engine/objects/object.h"
#include "engine/ui/text.h"
#include "match/aiming/shoot_handler.h"
#include "match/balls/balls_container.h"
#include "match/gameplay_controller.h"
#include "match/player_controller.h"
#include "match/states/change_player.h"

namespace {
constexpr float roomBeside = 3.9f;  // board units from the middle; farther out it stands on the inner side
}

void AvailableBallsText::Awake() {
    _player = FindInParents<PlayerController>();
    _text = Get<Text>();
    _originalScale = object->LocalScale();
}

void AvailableBallsText::OnEnable() {
    // The object may be enabled before its launcher is set; Start then brings the first number
    // through Reset.
    if (!_player->shootHandler) return;
    UpdateCount(_player->shootHandler->Ammos());
    Show();
}

void AvailableBallsText::Start() {
    GameplayController::onGameStarted.Add(this, &AvailableBallsText::OnGameStarted);
    GameplayController::onTurnChanged.Add(this, &AvailableBallsText::OnTurnChanged);
    // If both events come for one change, the second finds a difference of 0 and shows no label.
    if (GameplayController::Tutorial())
        GameplayStateChangePlayer::OnPlayerChanged.Add(this, &AvailableBallsText::OnTurnChanged);
    _player->shootHandler->onBallFired.Add(this, &AvailableBallsText::ShootHandlerBallFired);
    _player->onRemoveBall.Add(this, &AvailableBallsText::OnRemoveBall);
    if (_plusXText) _plusXText->SetText("");
    Reset();
}

void AvailableBallsText::UpdateCount(int count) { _text->SetText(ToText(count)); }

void AvailableBallsText::Show() {
    _scaling.Stop();
    if (object->IsActive()) {
        // In this case _isHidden is cleared only later, by the routine, once the volley has
        // landed.
        _scaling = StartRoutine(ScaleTo(_originalScale, true));
        return;
    }
    _isHidden = false;
    object->SetLocalScale(_originalScale);
}

void AvailableBallsText::Hide() {
    _isHidden = true;
    _scaling.Stop();
    if (object->IsActive())
        _scaling = StartRoutine(ScaleTo({}, false));
    else
        object->SetLocalScale({});
}

void AvailableBallsText::Reset() {
    _lastCount = _player->RemainingBalls();
    UpdateCount(_lastCount);
    if (_isHidden) Show();
}

void AvailableBallsText::OnGameStarted(GameplayController*) {
    _lastCount = _player->shootHandler->Ammos();
    UpdateCount(_lastCount);
    if (_plusXText) _plusXText->object->SetActive(false);
}

void AvailableBallsText::ShootHandlerBallFired(int ballsToShoot, PlayerController*) {
    UpdateCount(ballsToShoot);
    if (ballsToShoot == 0 && !_isHidden) Hide();
}

void AvailableBallsText::OnTurnChanged(GameplayController* controller) {
    // The other side's turns are skipped, so _lastCount still dates from this side: 12 then and 15
    // now shows +3.
    if (controller->CurrentPlayer() != _player) return;
    int ammos = _player->shootHandler->Ammos();
    ShowChange(ammos - _lastCount);
    _lastCount = ammos;
    UpdateCount(ammos);
    if (_isHidden) Show();
}

void AvailableBallsText::OnRemoveBall(PlayerController*, int change) {
    ShowChange(change);
    // Brought up to date at once, or the next turn would show the same loss again.
    _lastCount = _player->shootHandler->Ammos();
    UpdateCount(_lastCount);
}

void AvailableBallsText::ShowChange(int change) {
    if (change == 0 || !_plusXText) return;
    _plusXText->SetText(change > 0 ? Concat("+", change) : ToText(change));
    // Starts invisible; the curve then sets the alpha over the label's time.
    _plusXText->SetColor((change > 0 ? _addColor : _removeColor).WithAlpha(0));
    _plusXText->object->SetActive(true);
    Tweens::CancelAll(_plusXText);  // an earlier change would hide this one
    ValueTo(_plusXText, 0, 1, _plusXTime, [this](float share) {
        _plusXText->SetAlpha(_plusXFadeAnimationCurve.At(share));
    }).OnDone([label = _plusXText] { label->object->SetActive(false); });
}

// Runs at most once at a time, under _scaling. With afterVolley it first waits until no ball is
// left in the container, so the number doesn't move or grow while balls still fly.
Routine AvailableBallsText::ScaleTo(Vector3 scale, bool afterVolley) {
    if (afterVolley) {
        while (_player->ballsContainer && _player->ballsContainer->childCount() > 0) co_await EndOfFrame{};
        _isHidden = false;
        Vector3 place = object->LocalPosition();
        // The absolute value makes this repeatable: an offset of 1.5 becomes -1.5 for a launcher
        // at 4.5, and 1.5 again once it is back at 2.
        place.x = std::abs(place.x) * (object->Parent()->Position().x > roomBeside ? -1.0f : 1.0f);
        object->SetLocalPosition(place);
    }
    while (object->LocalScale() != scale) {
        co_await EndOfFrame{};
        Vector3 way = scale - object->LocalScale();
        float step = Time::Delta() * _animationVelocity;
        // The last step lands exactly on the target; stepping past it would keep the loop from
        // ending.
        object->SetLocalScale(way.Length() <= step ? scale
                                                   : object->LocalScale() + way * (step / way.Length()));
    }
}

REGISTER(AvailableBallsText);
