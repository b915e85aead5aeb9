#pragma once
#include <vector>
#include "engine/objects/routine.h"
#include "ui/binding/observable_model.h"

// A model made by code: a row of a list, the data of a popup. Whoever makes it keeps it.
class ObservableObject : public Referable, public ObservableModel {
public:
    ~ObservableObject() override;

    // Runs on the ObservableHandler, and ends with this model.
    RoutineHandle StartRoutine(Routine routine);

private:
    std::vector<RoutineHandle> _routines;

    Referable* Self() final { return this; }

    BOOST_DESCRIBE_CLASS(ObservableObject, (), (), (), ())
};
