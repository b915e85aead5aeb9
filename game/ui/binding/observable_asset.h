#pragma once
#include "engine/objects/routine.h"
#include "engine/scenes/asset.h"
#include "ui/binding/observable_model.h"

// A stored asset that interface parts can bind, such as the profile's data.
class ObservableScriptableObject : public Asset, public ObservableModel {
public:
    // Spare from here on: no caller in the game yet.
    static RoutineHandle StartRoutine(Routine routine);  // runs on the ObservableHandler

private:
    Referable* Self() final { return this; }

    BOOST_DESCRIBE_CLASS(ObservableScriptableObject, (Asset), (), (), ())
};
