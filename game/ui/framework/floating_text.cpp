#include "ui/framework/floating_text.h"
#include "base/register.h"
#include "engine/motion/clip_player.h"
#include "engine/ui/text.h"

void FloatingText::Show(const std::string& text, Color color) {
    _isHidden = false;
    object->SetActive(true);
    StopRoutines();
    if (!_animation) _animation = Get<ClipPlayer>();
    _animation->Stop();
    _animation->Play("Show");
    _text->SetText(text);
    _text->SetColor(color);
    // The text gets its width now, so that the frame's own layout finds the height of its lines.
    if (auto* plate = _text->FindInParents<LayoutGroup>()) plate->LayOutNow();
}

void FloatingText::Hide() {
    _isHidden = true;
    object->SetActive(false);
}

void FloatingText::Update() {
    if (!_isHidden && (!_animation || !_animation->IsPlaying())) Hide();
}

Ref<FloatingTextController> FloatingTextController::_instance;

void FloatingTextController::Show(const std::string& text, Color color) {
    if (_instance && _instance->_floatingText) _instance->_floatingText->Show(text, color);
}

REGISTER(FloatingText);
REGISTER(FloatingTextController);
