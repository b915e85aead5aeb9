/*
 * Exercises events that objects and scenes listen to, a runtime set that reports its changes, and
 * a bus that delivers by event type. A raised value runs through the response list of each
 * listener, where ScoreListener records it and may then react by disabling listeners or raising
 * again in the middle of the round. The tests fix who is told in such cases, in which order, and
 * what a late listener still gets.
 */
#include <gmock/gmock.h>
#include "base/register.h"
#include "core/collections/runtime_set.h"
#include "engine/scenes/resources.h"
#include "engine/scenes/scene.h"
#include "spare/core/events/event_bus.h"
#include "spare/core/events/game_event.h"
#include "tests/engine/content_test.h"

using testing::ElementsAre;

struct ScoreEvent : GameEventOf<int> {
    explicit ScoreEvent(bool isInit) { _isInitEvent = isInit; }
};
// Hears scores through the callbacks that a scene would wire.
struct ScoreListener : GameEventListenerOf<int> {
    std::vector<int> heard;
    std::function<void()> reaction = [] {};

    void ListenTo(ScoreEvent* event) {
        _event = event;
        // Hear stands before React, so a reaction finds the value just raised in heard.back().
        _response = {{this, "Hear", nullptr}, {this, "React", nullptr}};
    }
    void Hear(int score) { heard.push_back(score); }
    void React() { reaction(); }

    BOOST_DESCRIBE_CLASS(ScoreListener, (GameEventListenerOf<int>), (Hear, React), (), ())
};
REGISTER(GameEventListenerOf<int>);
REGISTER(ScoreListener);

namespace {
struct Rain : IEvent {
    int drops;
    explicit Rain(int drops) : drops(drops) {}
};
struct Gauge : Referable, IEventReceiver<Rain>, IEventReceiver<OnMapGenerated> {
    int drops = 0, maps = 0;
    void OnEvent(const Rain& rain) override { drops += rain.drops; }
    void OnEvent(const OnMapGenerated&) override { ++maps; }
};

struct Friends : RuntimeSetWithDictionary<char, std::string> {
    char GetKey(const std::string& name) const override { return name[0]; }
};

using SharedEvents = ContentTest;

class SharedData : public EngineTest {
protected:
    ScoreListener* Listen(ScoreEvent& event) {
        // Asleep, so that the event is set before the listener becomes active. Wake then signs it
        // up, and an init event replays its value at once.
        Object* object = Object::CreateAsleep("Listener");
        auto* listener = object->Add<ScoreListener>();
        listener->ListenTo(&event);
        object->Wake();
        return listener;
    }
};
}  // namespace

TEST_F(SharedData, EventsReachEnabledListenersAndReplayOnlyInitEvents) {
    ScoreEvent plain{false}, init{true};
    plain.Raise(1);
    init.Raise(1);
    ScoreListener* ofPlain = Listen(plain);
    ScoreListener* ofInit = Listen(init);
    EXPECT_THAT(ofPlain->heard, ElementsAre());
    EXPECT_THAT(ofInit->heard, ElementsAre(1));
    plain.Raise(2);
    ofPlain->SetEnabled(false);
    plain.Raise(3);
    EXPECT_THAT(ofPlain->heard, ElementsAre(2));
    // Clear forgets the remembered value, so the next listener gets no replay.
    init.Clear();
    EXPECT_THAT(Listen(init)->heard, ElementsAre());
}

TEST_F(SharedData, ListenersMayLeaveWhileTheyAreTold) {
    ScoreEvent event{false};
    std::vector<ScoreListener*> listeners{Listen(event), Listen(event), Listen(event), Listen(event)};
    // The last one is told first, and takes all but the first listener away.
    listeners[3]->reaction = [&] {
        // Listeners are told from the last to the first. During its own turn index 3 removes
        // itself, 2 and 1, and the round must still find its way to index 0 in the shrunken list.
        for (int i : {1, 2, 3}) listeners[i]->SetEnabled(false);
    };
    event.Raise(5);
    EXPECT_THAT(listeners[0]->heard, ElementsAre(5));
    EXPECT_THAT(listeners[1]->heard, ElementsAre());
    EXPECT_EQ(event.EventListeners().size(), 1u);
}

TEST_F(SharedData, ListenersHearWhatWasRaisedWhateverOthersDo) {
    ScoreEvent event{true};
    ScoreListener *last = Listen(event), *first = Listen(event);
    // first signed up later and so is told earlier. On 1 it raises 2 inside the round: last hears
    // 2, and then the outer round goes on and gives it 1. Clear drops the remembered value, not
    // the one being delivered.
    first->reaction = [&] {
        if (first->heard.back() == 1) event.Raise(2);
        event.Clear();
    };
    event.Raise(1);
    EXPECT_THAT(last->heard, ElementsAre(2, 1));
}

TEST_F(SharedEvents, AreRaisedByScenes) {
    Write("assets/Goal.json", R"({"GameEvent": {}})");
    Write("assets/Score.json", R"({"IntGameEvent": {}})");
    Write("scenes/Field.json", R"([
        {"name": "Referee", "GameEventListener": {"event": "Goal", "response": [
            {"asset": "Score", "method": "Raise", "argument": 3}]}},
        {"name": "Board", "ScoreListener": {"event": "Score", "response": [
            {"target": "/Board", "method": "Hear"}]}}])");
    ASSERT_TRUE(Scenes::Load("Field"));
    // Goal makes the Referee raise Score with the fixed argument 3. The response of the Board
    // names no argument, so Hear gets the raised value.
    Call({{.target = {}, .method = "Raise", .argument = {}, .asset = Resources::FindAsset("Goal")}});
    EXPECT_THAT(Scenes::FindFirst<ScoreListener>()->heard, ElementsAre(3));
}

TEST_F(SharedData, SetsTellOfEveryCallButHoldEachItemOnce) {
    Friends friends;
    std::vector<std::string> told;
    friends.onItemAdded.Add(&friends, [&](std::string name) { told.push_back("+" + name); });
    friends.onItemRemoved.Add(&friends, [&](std::string name) { told.push_back("-" + name); });
    friends.onItemsAdded.Add(
        &friends, [&](const std::vector<std::string>& all) { told.push_back(std::to_string(all.size())); });
    friends.Add("Ada");
    friends.Add("Ada");
    // A call is reported even if it changes nothing: Bob was not in the set, just as the second
    // Ada added no item.
    friends.Remove("Bob");
    EXPECT_THAT(friends.Items, ElementsAre("Ada"));
    // The batch event passes the whole set, Ada, Cleo and Dan, hence the 3.
    friends.Add(std::vector<std::string>{"Cleo", "Dan"});
    EXPECT_THAT(told, ElementsAre("+Ada", "+Ada", "-Bob", "3"));
    EXPECT_EQ(friends.ItemDictionary.size(), 2u) << "a batch replaces the index";
    friends.Clear();
    EXPECT_TRUE(friends.Items.empty() && friends.ItemDictionary.empty());
}

TEST(EventBus, TellsEachReceiverOnceOfWhatItHears) {
    Gauge gauge;
    EventBus::Raise(Rain(1));
    EventBus::Register(&gauge);
    EventBus::Register(&gauge);
    {
        Gauge gone;
        // gone is destroyed while it is registered, and the next Rain must pass it by.
        EventBus::Register(&gone);
    }
    EventBus::Raise(Rain(2));
    EXPECT_EQ(gauge.drops, 2);
    EXPECT_EQ(gauge.maps, 0);
    // Affects the receivers of Rain alone. The gauge stays registered for maps, and registering it
    // again below brings back Rain.
    EventBus::Clear<Rain>();
    EventBus::Raise(Rain(4));
    EventBus::Raise(OnMapGenerated{});
    EXPECT_EQ(gauge.drops, 2);
    EXPECT_EQ(gauge.maps, 1) << "other events go on";
    EventBus::Register(&gauge);
    EventBus::Raise(Rain(8));
    EventBus::UnRegister(&gauge);
    EventBus::Raise(Rain(16));
    // The drops are powers of two, so the sum tells which rains arrived: 2 + 8.
    EXPECT_EQ(gauge.drops, 10);
}
