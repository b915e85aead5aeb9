/*
 * Registers the event that carries the configuration, and its listener.
 */
#include "config/init_data_event.h"
#include "base/register.h"

REGISTER(InitDataGameEvent);
REGISTER(InitDataGameEventListener);
