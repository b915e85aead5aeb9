#pragma once
#include <string>
#include <vector>
#include "engine/motion/clip.h"
#include "engine/scenes/asset.h"

// The clips of one thing, and when it goes over from one to the next:
//
//     {"Animation": {
//         "states": [{"name": "Closed"},
//                    {"name": "Open", "tracks": [{"member": "Lid:angle", "keys": [[0, 0], [0.3, 110]]}],
//                     "ways": [{"to": "Closed", "blend": 0.2}]}],
//         "fromAny": [{"to": "Open", "trigger": "Open"}]}}
class Animation : public Asset {
public:
    // The way to another state. All conditions that are given must hold; without any it is taken at the
    // clip's end.
    struct Way {
        std::string to;
        std::string trigger;       // is used up
        std::string flag, unless;  // a flag that must be set, and one that must not
        bool atEnd = false;
        float blend = 0;  // seconds from one pose to the other; 0 cuts
        BOOST_DESCRIBE_CLASS(Way, (), (to, trigger, flag, unless, atEnd, blend), (), ())
    };
    struct State : Clip {
        std::vector<Way> ways;  // the first that is open is taken
        BOOST_DESCRIBE_CLASS(State, (Clip), (ways), (), ())
    };
    std::vector<State> states;  // begins with the first
    std::vector<Way> fromAny;   // go before a state's own ways

    const State* Find(std::string_view state) const;
    void OnEnable() override;

    BOOST_DESCRIBE_CLASS(Animation, (Asset), (states, fromAny), (), ())
};
