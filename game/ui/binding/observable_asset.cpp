/*
 * Registers the asset model and runs its routines on the shared handler.
 */
#include "ui/binding/observable_asset.h"
#include "base/register.h"
#include "ui/binding/observable_handler.h"

RoutineHandle ObservableScriptableObject::StartRoutine(Routine routine) {
    return ObservableHandler::Run(std::move(routine));
}

REGISTER(ObservableScriptableObject);
