#pragma once
#include "core/singleton.h"

// Runs the routines of models that are no behaviours. The first scene holds the one there is.
class ObservableHandler : public Singleton<ObservableHandler> {
public:
    // Logs an error, and drops the routine, while there is no handler.
    static RoutineHandle Run(Routine routine);

    BOOST_DESCRIBE_CLASS(ObservableHandler, (Singleton), (), (), ())
};
