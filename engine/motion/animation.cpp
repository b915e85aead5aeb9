/*
 * Finds states by name, the first where names repeat, and checks the ways between them when
 * enabled.
 */
#include "engine/motion/animation.h"
#include "base/log.h"
#include "base/register.h"

const Animation::State* Animation::Find(std::string_view state) const {
    for (const State& known : states)
        if (known.name == state) return &known;
    return nullptr;
}

void Animation::OnEnable() {
    auto check = [this](const std::vector<Way>& ways) {
        // A wrong way is only logged; it stays in the list, and Animator::TakeWay passes over it.
        for (const Way& way : ways)
            if (!Find(way.to)) LogError("A way leads to the state ", way.to, ", which does not exist");
    };
    check(fromAny);
    for (const State& state : states) check(state.ways);
}

REGISTER(Animation);
