/*
 * Registers the event and listener types that carry InitData and BaseItemSet pointers, both the
 * template forms and the named ones.
 */
#include "profile/game_events.h"
#include "config/init_data.h"
#include "base/register.h"
#include "profile/base_item_set.h"

REGISTER(GameEventOf<InitData*>);
REGISTER(GameEventListenerOf<InitData*>);
REGISTER(InitDataGameEvent);
REGISTER(InitDataGameEventListener);
REGISTER(GameEventOf<BaseItemSet*>);
REGISTER(GameEventListenerOf<BaseItemSet*>);
REGISTER(BaseItemSetGameEvent);
REGISTER(BaseItemSetGameEventListener);
