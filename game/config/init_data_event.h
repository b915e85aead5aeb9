#pragma once
#include "config/init_data.h"
#include "core/game_event.h"

// An event with the configuration, and its listener, for scenes to wire.
class InitDataGameEvent : public GameEventOf<InitData*> {
    BOOST_DESCRIBE_CLASS(InitDataGameEvent, (GameEventOf<InitData*>), (), (), ())
};
class InitDataGameEventListener : public GameEventListenerOf<InitData*> {
    BOOST_DESCRIBE_CLASS(InitDataGameEventListener, (GameEventListenerOf<InitData*>), (), (), ())
};
