/*
 * Puts small probe parts through real engine frames and compares what they recorded with the exact
 * order expected. Witness parts add a line for each hook to the shared list `calls`, which SetUp
 * clears and TakeCalls empties, so a check sees just what happened since the one before.
 * Storyteller does the same for routines with a list of its own. The expectations depend on frame
 * lengths: a fixed step takes 0.02 seconds, so a frame of 0.04 holds two of them.
 */
#include <gmock/gmock.h>
#include <sanitizer/asan_interface.h>
#include "engine/objects/routine.h"
#include "engine/scenes/scene.h"
#include "tests/engine/engine_test.h"

using testing::ElementsAre;
using testing::HasSubstr;

namespace {
std::vector<std::string> calls;

// Writes down which of its hooks ran.
struct Witness : Behaviour {
    void Awake() override { Note("Awake"); }
    void OnEnable() override { Note("OnEnable"); }
    void Start() override { Note("Start"); }
    void FixedUpdate() override { Note("FixedUpdate"); }
    void Update() override { Note("Update"); }
    void LateUpdate() override { Note("LateUpdate"); }
    void OnDisable() override { Note("OnDisable"); }
    void OnDestroy() override { Note("OnDestroy"); }
    // The name is read while the hook runs, so the object must still be readable in OnDestroy.
    void Note(const std::string& hook) { calls.push_back(object->name + " " + hook); }
};
// The test adds this part first and still expects it last in Start, Update and LateUpdate:
// stepOrder outranks the order of enabling.
struct Late : Witness {
    static constexpr int stepOrder = 1;
};

class Objects : public EngineTest {
protected:
    void SetUp() override {
        EngineTest::SetUp();
        calls.clear();
    }
    std::vector<std::string> TakeCalls() { return std::exchange(calls, {}); }
};
}  // namespace

TEST_F(Objects, RunTheirHooksInTheOrderOfAFrame) {
    auto* witness = Object::Create("A")->Add<Witness>();
    EXPECT_THAT(TakeCalls(), ElementsAre("A Awake", "A OnEnable"));
    App::Frame(0.02);
    EXPECT_THAT(TakeCalls(), ElementsAre("A Start", "A FixedUpdate", "A Update", "A LateUpdate"));
    witness->SetEnabled(false);
    App::Frame(0.02);
    EXPECT_THAT(TakeCalls(), ElementsAre("A OnDisable"));
    witness->SetEnabled(true);
    // Destroy waits for the end of the frame, so Update and LateUpdate still come before OnDisable
    // and OnDestroy. Start is missing from the list below because a second enabling does not
    // repeat it.
    witness->object->Destroy();
    TakeCalls();
    App::Frame(0.01);
    EXPECT_THAT(TakeCalls(), ElementsAre("A Update", "A LateUpdate", "A OnDisable", "A OnDestroy"));
}

// Loader's own Start leaves no line. Other was enabled after Loader, yet its Start is expected
// before Made wakes, so it has to run inside Load, while Loader's Start is still under way. Made
// then gets its Start before the first Update of that same frame.
TEST_F(Objects, StartWhatAStartHookMakesAfterLoadingAScene) {
    struct Loader : Witness {
        void Start() override {
            Scenes::Load("Title");
            Object::Create("Made")->Add<Witness>();
        }
    };
    Object::Create("Loader")->Add<Loader>();
    Object::Create("Other")->Add<Witness>();
    TakeCalls();
    App::Frame(0.01);
    EXPECT_THAT(TakeCalls(), ElementsAre("Other Start", "Made Awake", "Made OnEnable", "Made Start",
                                         "Loader Update", "Other Update", "Made Update", "Loader LateUpdate",
                                         "Other LateUpdate", "Made LateUpdate"));
}

TEST_F(Objects, WakeAllPartsBeforeTheFirstIsEnabled) {
    Object* root = Object::CreateAsleep("Root");
    // A part that is switched off still wakes with its object but gets no OnEnable; a part on an
    // inactive object gets neither.
    root->Add<Witness>()->SetEnabled(false);
    Object* child = Object::Create("Child", root);
    child->Add<Witness>();
    Object* hidden = Object::Create("Hidden", root);
    hidden->SetActive(false);
    hidden->Add<Witness>();
    EXPECT_THAT(TakeCalls(), ElementsAre());
    root->Wake();
    EXPECT_THAT(TakeCalls(), ElementsAre("Root Awake", "Child Awake", "Child OnEnable"));
    hidden->DestroyNow();  // was never active: no hook at all
    EXPECT_THAT(TakeCalls(), ElementsAre());
}

TEST_F(Objects, StepByClassOrderThenByEnabling) {
    Object::Create("A")->Add<Late>();
    Object::Create("B")->Add<Witness>();
    Object::Create("C")->Add<Witness>();
    TakeCalls();
    App::Frame(0.01);
    EXPECT_THAT(TakeCalls(), ElementsAre("B Start", "C Start", "A Start", "B Update", "C Update", "A Update",
                                         "B LateUpdate", "C LateUpdate", "A LateUpdate"));
}

TEST_F(Objects, AreReadAsNoneOnceTheyAreGone) {
    Ref<Object> parent = Object::Create("Parent");
    // The child is held by a Ref too, since it goes down with its parent and a plain pointer would
    // dangle after the frame.
    Ref<Witness> witness = Object::Create("Child", parent)->Add<Witness>();
    parent->Destroy();
    EXPECT_TRUE(parent) << "lives until the end of the frame";
    App::Frame(0.01);
    EXPECT_FALSE(parent);
    EXPECT_FALSE(witness);
    EXPECT_THROW(witness->Note(""), DeadReference);
}

TEST_F(Objects, DropTheirLaterHooksWhenDestroyedInTheFirst) {
    struct Shy : Witness {
        // Shy gets OnDestroy because its Awake had begun, but no OnDisable because it was never
        // enabled. The Witness behind it must not wake on an object that is already gone.
        void Awake() override { object->DestroyNow(); }
    };
    Ref<Object> shy = Object::CreateAsleep("Shy");
    shy->Add<Shy>();
    shy->Add<Witness>();
    shy->Wake();
    EXPECT_FALSE(shy);
    App::Frame(0.02);
    EXPECT_THAT(TakeCalls(), ElementsAre("Shy OnDestroy")) << "only the one that had woken";
}

TEST_F(Objects, LogAnErrorInAHookAndGoOn) {
    struct Broken : Behaviour {
        int updates = 0;
        void Update() override {
            ++updates;
            // An empty Ref throws when it is followed. The engine has to catch this per hook and
            // call Update again in the next frame, hence two updates and two errors.
            Ref<Object>()->Path();
        }
    };
    auto* broken = Object::Create("Broken")->Add<Broken>();
    Frames(2);
    EXPECT_EQ(broken->updates, 2);
    EXPECT_THAT(TakeErrors(), ElementsAre(HasSubstr("Update failed on Broken"), testing::_));
}

TEST_F(Objects, KeepTheirWorldPoseUnderANewParent) {
    Object* parent = Object::Create("Parent");
    parent->SetPosition({1, 2});
    parent->SetAngle(90);
    parent->SetLocalScale({2, 2, 1});
    Object* child = Object::Create("Child");
    child->SetPosition({3, 3});
    // The child stands (2, 1) away from the parent. Turned back by 90 degrees that is (1, -2), and
    // divided by the scale of 2 it is (0.5, -1), the local position expected below.
    child->SetParent(parent);
    EXPECT_NEAR(child->Position().x, 3, 1e-5);
    EXPECT_NEAR(child->Position().y, 3, 1e-5);
    EXPECT_NEAR(child->LocalPosition().x, 0.5, 1e-5);
    EXPECT_NEAR(child->LocalPosition().y, -1, 1e-5);
    EXPECT_FLOAT_EQ(child->Angle(), 0);
    parent->SetPosition({2, 2});
    EXPECT_NEAR(child->Position().x, 4, 1e-5);
    EXPECT_EQ(Scenes::FindObject("Parent/Child"), child);
}

namespace {
struct Storyteller : Behaviour {
    std::vector<std::string> told;

    // The name is taken by value because the routine outlives the call: a reference to a temporary
    // string would dangle after the first wait.
    Routine Tell(std::string who, int times, float pause) {
        for (int i = 0; i < times; ++i) {
            told.push_back(who + std::to_string(i));
            co_await Seconds{pause};
        }
    }
    Routine TellBoth() {
        co_await Tell("a", 2, 0.1f);
        told.push_back("then");
        co_await Tell("b", 1, 0.1f);
    }
    // Waits on a handle to a routine that somebody else started, whereas TellBoth starts its inner
    // routines by awaiting them.
    Routine TellAfter(RoutineHandle other) {
        co_await other;
        told.push_back("after it");
    }
    Routine CountSteps() {
        while (true) {
            co_await NextFixedStep{};
            told.push_back("step");
        }
    }
    Routine Fail() {
        co_await NextFrame{};
        throw std::runtime_error("lost the thread");
    }
};
}  // namespace

TEST_F(Objects, RunRoutinesOverTime) {
    auto* teller = Object::Create("Teller")->Add<Storyteller>();
    RoutineHandle story = teller->StartRoutine(teller->TellBoth());
    EXPECT_THAT(teller->told, ElementsAre("a0")) << "the first part runs at once";
    Frames(1, 0.05);
    EXPECT_THAT(teller->told, ElementsAre("a0"));
    // The time is now 0.17. The first pause ran out at 0.11, the second cannot end before 0.2, so
    // "a1" is the only news. The next frame reaches 0.27 and brings both "then" and "b0".
    Frames(2, 0.06);
    EXPECT_THAT(teller->told, ElementsAre("a0", "a1"));
    Frames(1, 0.1);
    EXPECT_THAT(teller->told, ElementsAre("a0", "a1", "then", "b0"));
    Frames(1, 0.2);
    EXPECT_TRUE(story.IsDone());
}

TEST_F(Objects, GoOnAfterARoutineThatWasStopped) {
    auto* teller = Object::Create("Teller")->Add<Storyteller>();
    RoutineHandle story = teller->StartRoutine(teller->Tell("a", 9, 1));
    teller->StartRoutine(teller->TellAfter(story));
    // A stopped routine counts as ended for those who wait for it; otherwise TellAfter would hang
    // forever.
    story.Stop();
    Frames(2);
    EXPECT_THAT(teller->told, ElementsAre("a0", "after it"));
}

TEST_F(Objects, WaitTheSameNumberOfFramesAtAnyTimeOfTheGame) {
    auto* teller = Object::Create("Teller")->Add<Storyteller>();
    // One tick comes at once and one after every second frame: 1 + 1000 / 2 = 501. As a float, 0.2
    // is slightly more than two times 0.1, so an exact comparison could cost a third frame now and
    // then and lower the count.
    teller->StartRoutine(teller->Tell("tick", 1000, 0.2f));
    Frames(1000, 0.1);
    EXPECT_EQ(teller->told.size(), 501u);
}

TEST_F(Objects, EndTheirRoutinesWhenSwitchedOff) {
    auto* teller = Object::Create("Teller")->Add<Storyteller>();
    teller->StartRoutine(teller->CountSteps());
    teller->SetEnabled(false);  // ends nothing
    Frames(2, 0.04);
    EXPECT_EQ(teller->told.size(), 4u);
    // Unlike switching off the part, this ends the routine. The count stays at the 4 steps that
    // two frames of 0.04 gave.
    teller->object->SetActive(false);
    Frames(2, 0.04);
    EXPECT_EQ(teller->told.size(), 4u);
    EXPECT_FALSE(teller->StartRoutine(teller->CountSteps()));
    EXPECT_THAT(TakeErrors(), ElementsAre(HasSubstr("inactive object Teller")));

    teller->object->SetActive(true);
    teller->StartRoutine(teller->Fail());
    Frames(2);
    EXPECT_THAT(TakeErrors(), ElementsAre(HasSubstr("lost the thread")));
}

// Or no test would notice who still uses them, as the next routine lives there.
TEST_F(Objects, ShowTheSanitizerTheLocalsOfAnEndedRoutine) {
    auto* teller = Object::Create("Teller")->Add<Storyteller>();
    // Points into the routine's own memory, as `mine` is needed again after the wait. The test
    // asks about the address and never reads through it.
    const int* local = nullptr;
    auto tell = [&]() -> Routine {
        int mine = 0;
        local = &mine;
        co_await NextFrame{};
        teller->told.push_back(std::to_string(mine));
    };
    RoutineHandle story = teller->StartRoutine(tell());
    EXPECT_FALSE(__asan_address_is_poisoned(local));
    story.Stop();
    EXPECT_TRUE(__asan_address_is_poisoned(local));
}

TEST_F(Objects, ResumeRoutinesByOrderNumberThenByWaiting) {
    auto* teller = Object::Create("Teller")->Add<Storyteller>();
    // The routine reaches `teller` through the lambda object, so the lambda has to stay in scope
    // until the routines have ended.
    auto tell = [&](std::string who) -> Routine {
        for (int i = 0; i < 2; ++i) {
            co_await NextFixedStep{};
            teller->told.push_back(who);
        }
    };
    teller->StartRoutine(tell("late"), 1);
    teller->StartRoutine(tell("b"));
    teller->StartRoutine(tell("c"));
    Frames(1, 0.04);
    EXPECT_THAT(teller->told, ElementsAre("b", "c", "late", "b", "c", "late"));
}

TEST_F(Objects, HearEventsUntilTheyAreGone) {
    struct Ear : Behaviour {
        int heard = 0;
        Event<int>* event = nullptr;
        void Hear(int number) {
            heard += number;
            // Both calls happen in the middle of a raise. If the new handler already counted for
            // this one, the ear would hear the same number again, and `heard` would exceed 1 + 2 =
            // 3.
            event->Remove(this, &Ear::Hear);
            event->Add(this, &Ear::Hear);  // for the next raise
        }
    };
    Event<int> event;
    Ear* ears[2];
    for (Ear*& ear : ears) {
        ear = Object::Create("Ear")->Add<Ear>();
        ear->event = &event;
        event.Add(ear, &Ear::Hear);
    }
    event(1);
    event(2);
    EXPECT_EQ(ears[0]->heard, 3);
    ears[0]->object->DestroyNow();
    event(4);
    EXPECT_EQ(ears[1]->heard, 7);
    event.Remove(ears[1], &Ear::Hear);
    // Removing a handler that is no longer there does nothing.
    event.Remove(ears[1], &Ear::Hear);
    event(8);
    EXPECT_EQ(ears[1]->heard, 7);
    // The destroyed ear never removed itself, and it must not count as a handler either.
    EXPECT_FALSE(event.HasHandlers());
}

TEST_F(Objects, StopListeningWithoutDeafeningThoseBehindThem) {
    struct Ear : Referable {
        int heard = 0;
        void Hear() { ++heard; }
    };
    Event<> event;
    auto gone = std::make_unique<Ear>();
    Ear leaving, staying;
    // The order matters: the dead listener comes first, so removing the one behind it must not hit
    // its neighbour by mistake.
    for (Ear* ear : {gone.get(), &leaving, &staying}) event.Add(ear, &Ear::Hear);
    gone.reset();
    event.Remove(&leaving, &Ear::Hear);
    event();
    EXPECT_EQ(leaving.heard, 0);
    EXPECT_EQ(staying.heard, 1);
}

TEST_F(Objects, HaveMovedOnlyWhenTheyStandElsewhere) {
    Object* parent = Object::Create("Parent");
    Object* child = Object::Create("Child", parent);
    child->SetPosition({1, 2});
    const uint32_t before = child->PlaceVersion();
    parent->SetLocalScale({1, 1, 1});
    child->SetPosition({1, 2});
    // Setting values that are already there leaves the version alone, even on the parent. A real
    // move of the parent changes the child's version, though nobody touched the child.
    EXPECT_EQ(child->PlaceVersion(), before);
    parent->SetPosition({3, 0});
    EXPECT_NE(child->PlaceVersion(), before);
}
