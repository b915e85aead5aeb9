#pragma once
#include <boost/json/value.hpp>
#include <string>
#include <vector>
#include "base/describe.h"
#include "base/value.h"
#include "engine/objects/behaviour.h"
#include "engine/scenes/asset.h"

// What scenes let happen at an event, as a member `std::vector<Callback>`:
//
//     "_response": [{"target": "/Menu", "method": "Open"},
//                   {"target": "Title", "method": "SetText", "argument": "Ready"},
//                   {"asset": "DoorOpened", "method": "Raise"}]
struct Callback {
    Ref<Behaviour> target;
    std::string method;           // one that its class lists, or a property to set
    boost::json::value argument;  // a fixed one; without it the method gets the event's own, if it takes any
    Ref<Asset> asset = {};        // in place of a target

    BOOST_DESCRIBE_CLASS(Callback, (), (target, method, argument, asset), (), ())
};

// Calls them in their order. One that fails is logged, and the others still follow.
void Call(const std::vector<Callback>& callbacks, const Value& eventArgument = {});
