#pragma once
#include "engine/ui/selectable.h"

enum class FocusDirection { UpDown, LeftRight };
BOOST_DESCRIBE_ENUM(FocusDirection, UpDown, LeftRight)

// Lets the Tab key go through the fields of a form.
class TabNavigation : public Behaviour {
public:
    Ref<Selectable> Default;  // comes first, and after the last
    FocusDirection Direction = FocusDirection::UpDown;

    void Awake() override;
    void LateUpdate() override;
    Selectable* Next(const Selectable* current) const;

private:
    BOOST_DESCRIBE_CLASS(TabNavigation, (Behaviour), (Default, Direction), (), ())
};

// Selects its object whenever it is switched on, so that the player can write at once.
class SelectOnEnable : public Behaviour {
public:
    bool DisableOnMobile = false;  // where it would open the keyboard on the screen

    void OnEnable() override;

private:
    Routine SelectLater();

    BOOST_DESCRIBE_CLASS(SelectOnEnable, (Behaviour), (DisableOnMobile), (), ())
};
