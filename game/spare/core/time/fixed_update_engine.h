#pragma once
#include <functional>
#include "engine/objects/behaviour.h"
#include "spare/core/collections/queue_r.h"

// Advances sequences in lock step: each by exactly one step in every fixed step, in the order they were
// added.
class FixedUpdateEngine : public Behaviour {
public:
    using Steps = std::function<bool()>;  // does the next step and tells whether more follow

    static void Run(Behaviour* caller, Steps steps);  // ends with its caller
    static void RemoveAllRutines(Behaviour* caller);

    void FixedUpdate() override;

private:
    struct Sequence {
        Ref<Behaviour> caller;
        Steps steps;
    };
    static Ref<FixedUpdateEngine> _instance;
    static QueueR<Sequence> _queue;
};
