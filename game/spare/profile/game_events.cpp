/*
 * Registers the events and listeners together with the template instances they derive from. The
 * includes supply the payload types in full, which the header only declares.
 */
#include "spare/profile/game_events.h"
#include "base/register.h"
#include "config/init_data.h"
#include "profile/items/base_item_set.h"
#include "profile/user_profile.h"

REGISTER(GameEventOf<InitData*>);
REGISTER(GameEventListenerOf<InitData*>);
REGISTER(InitDataGameEvent);
REGISTER(InitDataGameEventListener);
REGISTER(GameEventOf<BaseItemSet*>);
REGISTER(GameEventListenerOf<BaseItemSet*>);
REGISTER(BaseItemSetGameEvent);
REGISTER(BaseItemSetGameEventListener);
REGISTER(GameEventOf<UserProfile*>);
REGISTER(GameEventListenerOf<UserProfile*>);
REGISTER(UserProfileGameEvent);
REGISTER(UserProfileGameEventListener);
