#include "ui/framework/floating_text.h"
#include <algorithm>
#include "base/register.h"
#include "engine/app/app.h"
#include "engine/app/time.h"
#include "engine/motion/clip_player.h"
#include "engine/ui/text.h"

namespace {
constexpr float shortestTime = 2.6f, timeToNotice = 1;  // seconds
constexpr float lettersPerSecond = 15;

// A tag is an icon or a new line, and no bytes that only continue a letter count.
float ReadingTime(const std::string& text) {
    int letters = 0;
    bool isInTag = false;
    for (const char byte : text) {
        isInTag |= byte == '<';
        if (!isInTag && (byte & 0xc0) != 0x80) ++letters;
        isInTag &= byte != '>';
    }
    return timeToNotice + float(letters) / lettersPerSecond;
}

// Nobody reads it while he looks at another window.
Routine Stay(float time) {
    for (; time > 0; time -= App::IsFocused() ? Time::Delta() : 0) co_await NextFrame{};
}
}  // namespace

void FloatingText::Show(const std::string& text, Color color, std::function<void()> onRead) {
    object->SetActive(true);
    StopRoutines();
    _text->SetText(text);
    _text->SetColor(color);
    // The text gets its width now, so that the frame's own layout finds the height of its lines.
    if (auto* plate = _text->FindInParents<LayoutGroup>()) plate->LayOutNow();
    StartRoutine(Stand(ReadingTime(text), std::move(onRead)));
}

Routine FloatingText::Stand(float readingTime, std::function<void()> onRead) {
    if (!_animation) _animation = Get<ClipPlayer>();
    _animation->Stop();
    _animation->Play("Show");
    co_await Stay(readingTime);
    if (onRead) onRead();
    co_await Stay(shortestTime - readingTime);
    _animation->Play("Hide");
    while (_animation->IsPlaying()) co_await NextFrame{};
    Hide();
}

void FloatingText::Hide() { object->SetActive(false); }

Ref<FloatingTextController> FloatingTextController::_instance;

void FloatingTextController::Show(const std::string& text, Color color, std::function<void()> onRead) {
    if (!_instance || !_instance->_floatingText) return;
    _instance->_isToldAgain = bool(onRead);
    _instance->_floatingText->Show(text, color, std::move(onRead));
}

void FloatingTextController::GiveWay() {
    if (!IsShown() || !_instance->_isToldAgain) return;
    _instance->_floatingText->StopRoutines();
    _instance->_floatingText->Hide();
}

bool FloatingTextController::IsShown() {
    return _instance && _instance->_floatingText && !_instance->_floatingText->IsHidden();
}

REGISTER(FloatingText);
REGISTER(FloatingTextController);
