/*
 * Drives the blink through the object's own activity: a local loss of health switches it on, and
 * LateUpdate advances the progress until it switches itself off.
 */
#include "screens/feedback/ui_hit_effect.h"
#include "base/register.h"
#include "engine/app/time.h"
#include "engine/objects/object.h"
#include "match/player_controller.h"
#include "ui/elements/pro_image.h"

void UIHitEffect::Awake() {
    // An own copy, so that the visibility set here does not touch others that share the material.
    _material = _image->material->Copy();
    _image->material = _material.get();
    PlayerController::onAnyHealthValueChanged.Add(this, &UIHitEffect::OnHealthChanged);
    object->SetActive(false);
}

// A second hit joins the blink that is under way.
void UIHitEffect::OnHealthChanged(PlayerController* player, int oldHealth, int newHealth) {
    if (newHealth >= oldHealth || !player->IsLocal()) return;
    ShowProgress();
    object->SetActive(true);
}

void UIHitEffect::LateUpdate() {
    _blinkProgress += _blinkSpeed * Time::Delta();
    if (_blinkProgress >= 1) object->SetActive(false);
    ShowProgress();
}

void UIHitEffect::ShowProgress() { _material->SetFloat("_Visibility", _blinkCurve.At(_blinkProgress)); }

REGISTER(UIHitEffect);
