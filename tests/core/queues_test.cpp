/*
 * Pins down the order, removal and failure rules of small collections and of the fixed-step runner
 * by comparing exact results of short runs. In a walked QueueR the callback decides about its
 * item: true keeps it, false takes it out, which is how Drain empties a queue. Only the engine
 * test needs frames to pass; the others work on plain local objects.
 */
#include <gmock/gmock.h>
#include "core/collections/priority_queue.h"
#include "core/collections/weight_randomizer.h"
#include "spare/core/collections/queue_r.h"
#include "spare/core/time/fixed_update_engine.h"
#include "tests/engine/engine_test.h"

using testing::ElementsAre;

TEST(PriorityQueue, ServesTheLowestValueFirstAndThenWhoCameFirst) {
    PriorityQueue<int, char> queue;
    EXPECT_THROW(queue.Dequeue(), std::logic_error);
    for (auto [item, priority] : {std::pair{'a', 3}, {'b', 1}, {'c', 3}, {'d', 1}, {'e', -2}})
        queue.Enqueue(item, priority);
    EXPECT_EQ(queue.Peek(), 'e');
    EXPECT_EQ(queue.Dequeue(5), std::nullopt);
    // Takes the older of the two items with priority 3, so c stays behind and is served last.
    EXPECT_EQ(queue.Dequeue(3), 'a');
    std::string served;
    while (!queue.IsEmpty()) served += queue.Dequeue();
    EXPECT_EQ(served, "ebdc");
}

TEST(PriorityQueue, RemovesTheMatchesOfOnePriorityOnly) {
    PriorityQueue<int, int> queue;
    for (int item : {1, 2, 3}) queue.Enqueue(item, 1);
    queue.Enqueue(3, 2);
    auto isOdd = [](int item) { return item % 2 == 1; };
    // Odd items are 1 and 3 at priority 1 and another 3 at priority 2. The first call stops at
    // priority 1, so Count falls from 4 to 2; the second takes the remaining 3.
    EXPECT_TRUE(queue.Remove(isOdd));
    EXPECT_EQ(queue.Count(), 2);
    EXPECT_TRUE(queue.Contains(isOdd));
    EXPECT_TRUE(queue.Remove(isOdd));
    EXPECT_FALSE(queue.Remove(isOdd));
}

namespace {
std::vector<int> Drain(QueueR<int>& queue) {
    std::vector<int> items;
    queue.ForEach([&](int item) {
        items.push_back(item);
        return false;
    });
    return items;
}
}  // namespace

TEST(QueueR, MayBeChangedWhileItIsWalked) {
    QueueR<int> queue;
    for (int item : {1, 2, 3, 4, 5}) queue.Enqueue(item);
    std::vector<int> visited;
    queue.ForEach([&](int item) {
        visited.push_back(item);
        if (item == 3) {
            // At this point 1 was visited, 3 is current and 5 is still to come. 5 is then skipped,
            // and 6 has to wait for the next walk.
            queue.Remove([](int other) { return other == 1 || other == 3 || other == 5; });
            queue.Enqueue(6);
        }
        EXPECT_THROW(queue.ForEach([](int) { return true; }), std::logic_error);
        return item != 2;
    });
    EXPECT_THAT(visited, ElementsAre(1, 2, 3, 4));
    EXPECT_THAT(Drain(queue), ElementsAre(4, 6));
}

TEST(QueueR, OutlivesAFailedAction) {
    QueueR<int> queue;
    for (int item : {1, 2, 3}) queue.Enqueue(item);
    auto fail = [](int item) { return item != 2 ? true : throw std::runtime_error("no"); };
    EXPECT_THROW(queue.ForEach(fail), std::runtime_error);
    // 2 is gone with its exception, the unvisited 3 stays. Drain would throw std::logic_error if
    // the queue still counted as being walked.
    EXPECT_THAT(Drain(queue), ElementsAre(1, 3));
}

namespace {
using FixedSteps = EngineTest;
}

TEST_F(FixedSteps, AdvanceEverySequenceByOne) {
    struct Caller : Behaviour {};
    auto* stays = Object::Create("Stays")->Add<Caller>();
    auto* goes = Object::Create("Goes")->Add<Caller>();
    int steps = 0, stepsOfGone = 0;
    FixedUpdateEngine::Run(stays, [&] { return ++steps < 3; });
    FixedUpdateEngine::Run(stays, []() -> bool { throw std::runtime_error("broken"); });
    FixedUpdateEngine::Run(goes, [&] { return ++stepsOfGone > 0; });
    // 0.04 seconds make two fixed steps. The broken sequence ends at its first throw, so it logs a
    // single error over all the frames.
    Frames(1, 0.04);
    EXPECT_EQ(steps, 2);
    goes->object->DestroyNow();
    Frames(5, 0.02);
    EXPECT_EQ(steps, 3);
    EXPECT_EQ(stepsOfGone, 2);
    EXPECT_THAT(TakeErrors(), ElementsAre("A sequence of fixed steps failed: broken"));
}

TEST(WeightRandomizer, DrawsByWeight) {
    WeightRandomizer<char> names({{'n', 0}, {'a', 15}, {'b', 5}});
    EXPECT_EQ(names.At(0), 'a') << "weight 0 is never drawn";
    // The weights add up to 20, so a covers 0 up to 15/20 = 0.75 and b the rest.
    EXPECT_EQ(names.At(0.7499), 'a');
    EXPECT_EQ(names.At(0.75), 'b');
    int count = 0;
    for (int i = 0; i < 10000; ++i) count += names.Next() == 'a';
    // The standard deviation is about 43 here, so chance alone hardly ever strays by 300.
    EXPECT_NEAR(count, 7500, 300);
}
