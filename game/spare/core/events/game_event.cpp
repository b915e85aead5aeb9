/*
 * Registers the event and listener classes by type, template instances included.
 */
#include "spare/core/events/game_event.h"
#include "base/register.h"

REGISTER(GameEventOf<>);
REGISTER(GameEventListenerOf<>);
REGISTER(GameEvent);
REGISTER(GameEventListener);
REGISTER(GameEventOf<int>);
REGISTER(IntGameEvent);
