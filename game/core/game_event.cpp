/*
 * Registers the event and listener types, including those for int, with the engine.
 */
#include "core/game_event.h"
#include "engine/register.h"

REGISTER(GameEventOf<>);
REGISTER(GameEventListenerOf<>);
REGISTER(GameEvent);
REGISTER(GameEventListener);
REGISTER(GameEventOf<int>);
REGISTER(IntGameEvent);
