/*
 * Keeps the handles of the routines it starts, so that destroying the model stops them.
 */
#include "ui/binding/observable_object.h"
#include "base/register.h"
#include "ui/binding/observable_handler.h"

ObservableObject::~ObservableObject() {
    for (const RoutineHandle& routine : _routines) routine.Stop();
}

RoutineHandle ObservableObject::StartRoutine(Routine routine) {
    // Keeps finished handles from piling up.
    std::erase_if(_routines, [](const RoutineHandle& old) { return old.IsDone(); });
    return _routines.emplace_back(ObservableHandler::Run(std::move(routine)));
}

REGISTER(ObservableObject);
