/*
 * Keeps a table of actions with due times, and one object whose Update runs those that have come
 * due. When a job is added and there is no such object, one is made, the table is emptied and the
 * ids start again at 0.
 */
#include "core/time/delayed_job.h"
#include <vector>
#include "base/log.h"
#include "engine/app/time.h"
#include "engine/objects/object.h"

Ref<DelayedJob> DelayedJob::_instance;
int DelayedJob::_lastId;
std::map<int, DelayedJob::Job> DelayedJob::_jobs;

DelayedJob* DelayedJob::Instance() {
    if (!_instance) {
        _instance = Object::Create("DelayedJobSingleton")->Add<DelayedJob>();
        _instance->object->SurviveSceneLoads();
        _lastId = -1;
        _jobs.clear();
    }
    return _instance;
}

int DelayedJob::AddJob(float delay, std::function<void()> action) {
    Instance();
    _jobs[++_lastId] = {std::move(action), Time::Now() + delay};
    return _lastId;
}

void DelayedJob::AbortJob(int id) { _jobs.erase(id); }
void DelayedJob::AbortAll() { _jobs.clear(); }

void DelayedJob::Update() {
    // The ids are gathered first because an action may add or abort jobs. Jobs due in one frame
    // run in the order they were added.
    std::vector<int> due;
    for (const auto& [id, job] : _jobs)
        if (Time::Now() + Time::rounding >= job.dueAt) due.push_back(id);
    for (int id : due) {
        auto job = _jobs.extract(id);  // before it runs, so that nothing it does can run it again
        if (!job) continue;            // an earlier one has aborted it
        try {
            job.mapped().action();
        } catch (const std::exception& error) {
            LogError("A delayed job failed: ", error.what());
        }
    }
}
