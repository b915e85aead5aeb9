/*
 * Fixes the life of objects that exist once: a Singleton has to be created by someone, a
 * SimpleSingleton appears on first use, and both outlive the unloading of scenes. It also covers
 * InitEvent, which tells receivers that something is ready, even if they come late, and a routine
 * that waits for an animation to end.
 */
#include <gmock/gmock.h>
#include "base/json.h"
#include "core/events/init_event.h"
#include "core/singleton.h"
#include "core/time/custom_waits.h"
#include "engine/scenes/scene.h"
#include "tests/engine/engine_test.h"

using testing::ElementsAre;

namespace {
struct Manager : Singleton<Manager> {
    bool started = false;
    void Awake() override {
        // The base call settles who the instance is and destroys the object of a latecomer, so the
        // rest of Awake must stop unless this one won.
        Singleton::Awake();
        if (Instance() != this) return;
        started = true;
    }
};
struct Helper : SimpleSingleton<Helper> {};

struct Listener : Referable {
    std::vector<int> heard;
    void Hear(int value) { heard.push_back(value); }
};

using Singletons = EngineTest;
}  // namespace

TEST_F(Singletons, KeepTheFirstOfTheirKindUntilItIsDestroyed) {
    EXPECT_EQ(Manager::Instance(), nullptr);
    Manager* first = Object::Create("Managers")->Add<Manager>();
    Ref<Object> second = Object::CreateAsleep("Managers");
    Object::Create("Child", second);
    second->Add<Manager>();
    second->Wake();
    EXPECT_EQ(Manager::Instance(), first);
    EXPECT_TRUE(first->started);
    EXPECT_FALSE(second) << "its whole object goes at once";

    Scenes::UnloadAll();
    Frames(1);
    EXPECT_EQ(Manager::Instance(), first);
    first->object->DestroyNow();
    EXPECT_EQ(Manager::Instance(), nullptr);
    Manager* third = Object::Create("Managers")->Add<Manager>();
    EXPECT_EQ(Manager::Instance(), third);
}

TEST_F(Singletons, ComeWithTheirFirstUse) {
    Helper* helper = Helper::Instance();
    Scenes::UnloadAll();
    Frames(1);
    EXPECT_EQ(Helper::Instance(), helper);
    helper->object->DestroyNow();
    EXPECT_NE(Helper::Instance(), nullptr);
}

TEST_F(Singletons, TellOnceThatTheyAreReady) {
    InitEvent<int> ready;
    Listener early, late, nested;
    ready.Add(&early, &Listener::Hear);
    // Adds a receiver while the event is firing; nested must hear 1 all the same.
    ready.Add(&early, [&](int) { ready.Add(&nested, &Listener::Hear); });
    ready.FireEvents(1);
    ready.Add(&late, &Listener::Hear);
    EXPECT_THAT(nested.heard, ElementsAre(1));

    // A second firing logs an error and doesn't call early again, yet it replaces the kept value:
    // late, added next, hears 2.
    ready.FireEvents(2);
    EXPECT_THAT(TakeErrors(), ElementsAre("Double init!"));
    EXPECT_THAT(early.heard, ElementsAre(1));
    ready.Add(&late, &Listener::Hear);
    EXPECT_THAT(late.heard, ElementsAre(1, 2));

    InitEvent<> other;
    { InitEvent<> gone; }
    bool told = false;
    other.Add(&late, [&] { told = true; });
    // gone no longer exists here, so it must have left whatever ResetAll walks over. The reset
    // also takes the value from ready, so adding late once more tells it nothing.
    IInitEvent::ResetAll();
    other.FireEvents();
    EXPECT_FALSE(told) << "who waited before the reset is forgotten";
    EXPECT_FALSE(ready.IsInited());
    ready.Add(&late, &Listener::Hear);
    EXPECT_THAT(late.heard, ElementsAre(1, 2));
}

TEST_F(Singletons, CanWaitForAnAnimationToEnd) {
    struct Button : Behaviour {
        bool isDone = false;
        Routine WaitForEnd() {
            co_await CustomWaits::WaitForAnimationToEnd{Get<Animator>()};
            isDone = true;
        }
    };
    Animation animation;
    ASSERT_TRUE(FromJson(R"([{"name": "Press", "length": 1}])", animation.states));
    animation.OnEnable();
    Object* object = Object::CreateAsleep("Button");
    object->Add<Animator>()->animation = &animation;
    auto* button = object->Add<Button>();
    object->Wake();
    button->StartRoutine(button->WaitForEnd());
    // Three frames make 0.9 seconds of a state that lasts 1; the two short ones below bring it to
    // 1.02.
    Frames(3, 0.3);
    EXPECT_FALSE(button->isDone);
    Frames(2, 0.06);
    EXPECT_TRUE(button->isDone);

    button->isDone = false;
    // The state is over, so the routine runs to its end inside StartRoutine, without a frame.
    button->StartRoutine(button->WaitForEnd());
    EXPECT_TRUE(button->isDone) << "nothing is left to wait for";
}
