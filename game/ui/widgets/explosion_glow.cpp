#include "ui/widgets/explosion_glow.h"
#include "base/register.h"
#include "core/sound/play_sound.h"
#include "engine/app/time.h"
#include "engine/objects/object.h"
#include "ui/elements/pro_image.h"

void ExplosionGlow::Trigger() {
    if (object->IsActive()) return;
    object->SetActive(true);
    StartRoutine(Burst());
}

// A burst may be cut off by its popup and cleaned up later, so the colour is kept until then.
void ExplosionGlow::Clean() {
    if (_fullColor) _imageToAlphaSet->SetDynamicColor(*_fullColor);
    _fullColor.reset();
    object->SetActive(false);
}

Routine ExplosionGlow::Burst() {
    _fullColor = _imageToAlphaSet->DynamicColor();
    PlaySound(SoundId::menu_chest_reward_wave);
    for (float elapsed = 0; elapsed < _animTime; elapsed += Time::Delta()) {
        float share = _fadeCurve.At(elapsed / _animTime), scale = share * _maxScale;
        object->SetLocalScale({scale, scale, scale});
        _imageToAlphaSet->SetDynamicColor(_fullColor->WithAlpha((1 - share) * _fullColor->a));
        co_await NextFrame{};
    }
    Clean();
}

REGISTER(ExplosionGlow);
