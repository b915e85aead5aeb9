/*
 * Shows one word, moves it from slot to slot and removes it. Init starts the clock for its fade;
 * MoveTo may be called again for each new slot, and can destroy the word at the end of the move. A
 * fade ends in destruction too.
 */
#include "screens/feedback/damage_spree_float_text.h"
#include <algorithm>
#include "base/register.h"
#include "base/text.h"
#include "engine/motion/tween.h"
#include "engine/objects/object.h"
#include "engine/ui/text.h"
#include "ui/localization/gui_text.h"

namespace {
constexpr float moveTime = 0.5f, expiryTime = 0.5f;  // seconds
constexpr float largestPop = 3, damageOfLargestPop = 500;
}  // namespace

std::string SpreeText::Text() const { return GuiText(Key); }

void DamageSpreeFloatText::Init(const SpreeText& entry, float hideAfter, int count) {
    _entry = entry;
    _text->SetColor(entry.Color);
    _text->SetText(count < 2 ? entry.Text() : Concat(count, "x ", entry.Text()));
    FadeAfter(hideAfter);
}

// In its parent's space: the canvas shakes and turns with the camera.
void DamageSpreeFloatText::MoveTo(const Object* slot, float alpha, bool destroyOnComplete, Ease ease) {
    Tween move = MoveLocalTo(object, slot->LocalPosition(), moveTime).WithEase(ease);
    if (destroyOnComplete) move.OnDone([this] { object->Destroy(); });
    AlphaTo(_text, alpha, moveTime);

    // The exchange stands first so that it runs for events as well. Only the first move of a
    // damage word pops.
    if (std::exchange(_wasMovedOnce, true) || _entry.Type != SpreeEventType::Damage) {
        ScaleTo(object, slot->LocalScale(), moveTime).WithEase(ease);
        return;
    }
    // 250 damage pops to twice the slot's scale, 500 and more to three times.
    float pop = Lerp(1.0f, largestPop, std::min(float(_entry.Value) / damageOfLargestPop, 1.0f));
    ScaleTo(object, slot->LocalScale() * pop, moveTime / 2).WithEase(ease);
    ScaleTo(object, slot->LocalScale(), moveTime / 2).After(moveTime / 2).WithEase(ease);
}

void DamageSpreeFloatText::FadeAfter(float seconds) {
    CallAfter(this, seconds, [this] { FadeOutAndDestroy(expiryTime); });
}

void DamageSpreeFloatText::FadeOutAndDestroy(float fadeTime) {
    // The timer and an outside call may both ask; the first fade wins.
    if (std::exchange(_isDestroyed, true)) return;
    AlphaTo(_text, 0, fadeTime).OnDone([this] { object->Destroy(); });
}

REGISTER(DamageSpreeFloatText);
