/*
 * Checks that delayed jobs run in a later frame once their game time has passed, and that they
 * outlive scenes but not their runner. AddJob returns the number by which AbortJob finds a job.
 * Jobs may add or abort others while they run.
 */
#include "core/time/delayed_job.h"
#include <gmock/gmock.h>
#include "engine/scenes/scene.h"
#include "tests/engine/engine_test.h"

using testing::ElementsAre;

namespace {
class DelayedJobs : public EngineTest {
protected:
    std::vector<std::string> done;
    std::function<void()> Note(std::string what) {
        return [this, what] { done.push_back(what); };
    }
};
}  // namespace

TEST_F(DelayedJobs, RunOnceWhenTheirTimeHasComeInAnyScene) {
    EXPECT_EQ(DelayedJob::AddJob(0, Note("at once")), 0);
    EXPECT_EQ(DelayedJob::AddJob(0.5f, Note("later")), 1);
    EXPECT_THAT(done, ElementsAre());
    Frames(1, 0.1);
    EXPECT_THAT(done, ElementsAre("at once"));
    Scenes::UnloadAll();
    // At scale 0 no game time passes, so three frames of a second each don't bring the half-second
    // job closer.
    Time::SetScale(0);
    Frames(3, 1);
    EXPECT_THAT(done, ElementsAre("at once")) << "they wait for game time";
    Time::SetScale(1);
    Frames(5, 0.25);
    EXPECT_THAT(done, ElementsAre("at once", "later"));

    DelayedJob::AddJob(0, Note("lost with its runner"));
    DelayedJob::Instance()->object->DestroyNow();
    // A new runner takes the place of the destroyed one and counts from 0 again.
    EXPECT_EQ(DelayedJob::AddJob(0, Note("new")), 0);
    Frames(2);
    EXPECT_THAT(done, ElementsAre("at once", "later", "new"));
}

TEST_F(DelayedJobs, MayAddAbortAndFail) {
    DelayedJob::AddJob(0, [&] {
        Note("first")();
        // Number 2 is the third job added, due in this same frame. The job added next has to wait
        // for the following frame, even with no delay.
        DelayedJob::AbortJob(2);
        DelayedJob::AddJob(0, Note("next frame"));
    });
    // The exception is logged and must not keep the jobs after it from running.
    DelayedJob::AddJob(0, [] { throw std::runtime_error("broken"); });
    DelayedJob::AddJob(0, Note("aborted"));
    DelayedJob::AddJob(0, Note("last"));
    Frames(1);
    EXPECT_THAT(done, ElementsAre("first", "last"));
    EXPECT_THAT(TakeErrors(), ElementsAre("A delayed job failed: broken"));
    DelayedJob::AddJob(0.01f, [&] {
        Note("end")();
        // Also drops the job below, which has the same delay.
        DelayedJob::AbortAll();
    });
    DelayedJob::AddJob(0.01f, Note("aborted"));
    Frames(3);
    EXPECT_THAT(done, ElementsAre("first", "last", "next frame", "end"));
}
