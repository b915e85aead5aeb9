#pragma once
#include <functional>
#include <map>
#include "engine/objects/behaviour.h"

// Runs actions after a time, whatever becomes of the scene that asked for them. So an action outlives the
// objects it speaks of: let it capture a Ref, and ask that first.
//
//     DelayedJob::AddJob(2.25f, [self = Ref(this)] { if (self) self->Complete(); });
class DelayedJob : public Behaviour {
public:
    static DelayedJob* Instance();

    // Seconds of game time; the id is for AbortJob. Runs in a later frame, also after 0 seconds.
    static int AddJob(float delay, std::function<void()> action);
    static void AbortJob(int id);
    static void AbortAll();

    void Update() override;

private:
    struct Job {
        std::function<void()> action;
        double dueAt;  // game time
    };
    static Ref<DelayedJob> _instance;
    static int _lastId;
    static std::map<int, Job> _jobs;
};
