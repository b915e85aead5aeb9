/*
 * Keeps one static queue of sequences, which a single engine object, made by the first Run, goes
 * through in every fixed step.
 */
#include "spare/core/time/fixed_update_engine.h"
#include "base/log.h"
#include "engine/objects/object.h"

Ref<FixedUpdateEngine> FixedUpdateEngine::_instance;
QueueR<FixedUpdateEngine::Sequence> FixedUpdateEngine::_queue;

void FixedUpdateEngine::Run(Behaviour* caller, Steps steps) {
    if (!_instance) _instance = Object::Create("FixedUpdateEngine")->Add<FixedUpdateEngine>();
    _queue.Enqueue({caller, std::move(steps)});
}

void FixedUpdateEngine::RemoveAllRutines(Behaviour* caller) {
    _queue.Remove([&](const Sequence& sequence) { return sequence.caller == caller; });
}

void FixedUpdateEngine::FixedUpdate() {
    _queue.ForEach([](Sequence& sequence) {
        try {
            // Once the caller is gone, the steps are not called again.
            return sequence.caller && sequence.steps();
        } catch (const std::exception& error) {
            LogError("A sequence of fixed steps failed: ", error.what());
            // A failure counts as the end of its sequence, and caught here it can't break off the
            // pass over the others.
            return false;
        }
    });
}
