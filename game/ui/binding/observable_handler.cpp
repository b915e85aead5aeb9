/*
 * Passes routines to the one handler; without it, the caller gets an empty handle after the logged
 * error.
 */
#include "ui/binding/observable_handler.h"
#include "base/log.h"
#include "base/register.h"

RoutineHandle ObservableHandler::Run(Routine routine) {
    if (ObservableHandler* handler = Instance()) return handler->StartRoutine(std::move(routine));
    LogError("A model's routine was started, but no scene holds an ObservableHandler");
    return {};
}

REGISTER(ObservableHandler);
