#include "platform/notifications/reminder_banner.h"
#include <algorithm>
#include <cmath>
#include "base/register.h"
#include "engine/app/time.h"
#include "engine/objects/object.h"
#include "engine/ui/rect_transform.h"
#include "engine/ui/text.h"
#include "platform/notifications/reminders.h"
#include "ui/elements/interactable_element.h"

namespace {
// Seconds of frames: a paused match doesn't hold them up, and a hidden window does.
constexpr float slideTime = 0.35f, showTime = 6;
constexpr float hiddenY = 400, shownY = -30;  // canvas units from the upper edge
}  // namespace

void ReminderBanner::Awake() {
    _banner->pointerClick.Add(this, [this](PointerEventData*, bool) { _isTapped = true; });
}

void ReminderBanner::Update() {
    if (Reminders::missed && !_showing) _showing = StartRoutine(Show());
}

Routine ReminderBanner::Show() {
    _title->SetText(Text::Escape(Reminders::missed->title));
    _text->SetText(Text::Escape(Reminders::missed->text));
    _isTapped = false;
    _banner->object->SetActive(true);
    co_await Slide(0, 1);
    for (float time = 0; time < showTime && !_isTapped; time += Time::UnscaledDelta()) co_await NextFrame{};
    Reminders::missed.reset();  // only now: a long absence ends in a reload, and the next banner must show it
    co_await Slide(1, 0);
    _banner->object->SetActive(false);
}

Routine ReminderBanner::Slide(float from, float to) {
    for (float share = 0; share < 1;) {
        share = std::min(share + Time::UnscaledDelta() / slideTime, 1.f);
        const float away = 1 - std::lerp(from, to, share);
        _banner->object->Rect()->SetAnchoredPosition({0, std::lerp(shownY, hiddenY, away * away * away)});
        co_await NextFrame{};
    }
}

REGISTER(ReminderBanner);
