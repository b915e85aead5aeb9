/*
 * Makes a named class from the event and listener templates for each of three payload types, so
 * that each can be described and registered by its own name. Behaviour comes from the templates
 * alone.
 */
#pragma once
#include "spare/core/events/game_event.h"

// Declarations are enough here, as the events carry pointers.
class BaseItemSet;
class InitData;
class UserProfile;

// Events that scenes name, with what the backend's answers are made into.

class InitDataGameEvent : public GameEventOf<InitData*> {
    // The lists are empty because the class adds nothing; a member added later must be listed to
    // be seen through the description.
    BOOST_DESCRIBE_CLASS(InitDataGameEvent, (GameEventOf<InitData*>), (), (), ())
};
class InitDataGameEventListener : public GameEventListenerOf<InitData*> {
    BOOST_DESCRIBE_CLASS(InitDataGameEventListener, (GameEventListenerOf<InitData*>), (), (), ())
};

class BaseItemSetGameEvent : public GameEventOf<BaseItemSet*> {
    BOOST_DESCRIBE_CLASS(BaseItemSetGameEvent, (GameEventOf<BaseItemSet*>), (), (), ())
};
class BaseItemSetGameEventListener : public GameEventListenerOf<BaseItemSet*> {
    BOOST_DESCRIBE_CLASS(BaseItemSetGameEventListener, (GameEventListenerOf<BaseItemSet*>), (), (), ())
};

class UserProfileGameEvent : public GameEventOf<UserProfile*> {
    BOOST_DESCRIBE_CLASS(UserProfileGameEvent, (GameEventOf<UserProfile*>), (), (), ())
};
class UserProfileGameEventListener : public GameEventListenerOf<UserProfile*> {
    BOOST_DESCRIBE_CLASS(UserProfileGameEventListener, (GameEventListenerOf<UserProfile*>), (), (), ())
};
