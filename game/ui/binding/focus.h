#pragma once
#include "engine/ui/selectable.h"

inline bool isMobilePlatform = false;  // a phone has no keys; set before the first scene

// Lets the Tab key go through the fields of a form.
class TabNavigation : public Behaviour {
public:
    enum class DirectionEnum { UpDown, LeftRight };

    Ref<Selectable> Default;  // comes first, and after the last
    DirectionEnum Direction = DirectionEnum::UpDown;

    void Awake() override;
    void LateUpdate() override;
    Selectable* Next(const Selectable* current) const;

private:
    BOOST_DESCRIBE_CLASS(TabNavigation, (Behaviour), (Default, Direction), (), ())
};
BOOST_DESCRIBE_ENUM(TabNavigation::DirectionEnum, UpDown, LeftRight)

// Selects its object whenever it is switched on, so that the player can write at once.
class SelectOnEnable : public Behaviour {
public:
    bool DisableOnMobile = false;  // where it would open the keyboard on the screen

    void OnEnable() override;

private:
    Routine SelectLater();

    BOOST_DESCRIBE_CLASS(SelectOnEnable, (Behaviour), (DisableOnMobile), (), ())
};
