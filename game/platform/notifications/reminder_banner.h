#pragma once
#include "engine/objects/behaviour.h"

class InteractableElement;
class Text;

// Slides in from the top with the reminder that the player has missed. It leaves by itself, or at a tap.
class ReminderBanner : public Behaviour {
public:
    void Awake() override;
    void Update() override;

private:
    Ref<InteractableElement> _banner;
    Ref<Text> _title, _text;
    RoutineHandle _showing;
    bool _isTapped = false;

    Routine Show();
    Routine Slide(float from, float to);  // 0 is above the screen, 1 in its place

    BOOST_DESCRIBE_CLASS(ReminderBanner, (Behaviour), (), (), (_banner, _title, _text))
};
