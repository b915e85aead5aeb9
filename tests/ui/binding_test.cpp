/*
 * Checks the layer between models and binders: announcing changes, reading and writing members by
 * name, converting arguments, calling methods and running routines. Models list their members in a
 * description, and GetValue and Command look names up there. A listener subscribes to
 * onBindingUpdate and records what is raised, either by a model directly or by a binder that
 * passes it on.
 */
#include <gmock/gmock.h>
#include "base/register.h"
#include "engine/scenes/scene.h"
#include "tests/engine/engine_test.h"
#include "ui/binding/element_colored_by_index.h"
#include "ui/binding/model_binder.h"
#include "ui/binding/observable_behaviour.h"
#include "ui/binding/observable_collection.h"
#include "ui/binding/observable_handler.h"
#include "ui/binding/observable_object.h"

using testing::ElementsAre;

enum class Mood { Calm, Angry };
// These names are what Command accepts as text, letter for letter: "Angry" is taken and "calm" is
// not.
BOOST_DESCRIBE_ENUM(Mood, Calm, Angry)

struct Opponent : ObservableObject {
    std::string Name = "Vindrax";
    BOOST_DESCRIBE_CLASS(Opponent, (ObservableObject), (Name), (), ())
};
REGISTER(Opponent);

class Panel : public ObservableObject {
public:
    std::string Title = "Duel";
    float Width = 2.5f;
    Mood Temper = Mood::Calm;
    Color Tint;
    Value Anything;
    Ref<Opponent> Rival;
    std::shared_ptr<Opponent> Partner;
    std::optional<int> Limit;
    int resets = 0, sum = 0, started = 0;

    int Score() const { return _score; }
    // Returns whether the value changed; an equal value is neither stored nor announced.
    bool SetScore(int value) { return Set(_score, value, "Score"); }
    // Has no matching setter, so by name it can be read but not written.
    bool IsFull() const { return _score > 10; }
    void Reset() { ++resets; }
    void Add(int a, int b) { sum = a + b; }
    std::string Greet(std::string_view name) { return "Hello " + std::string(name); }
    void Challenge(Opponent* rival) { Rival = rival; }
    void Unlisted() {}
    // The counter goes up as soon as the body runs, so it tells a routine that was started from
    // one that was merely created.
    Routine Count(int steps) {
        while (steps-- > 0) {
            ++started;
            co_await NextFrame{};
        }
    }

private:
    int _score = 0;

    // Unlisted is public but left out, while _score is listed as private. Neither may be reached
    // by name.
    BOOST_DESCRIBE_CLASS(Panel, (ObservableObject),
                         (Title, Width, Temper, Tint, Anything, Rival, Partner, Limit, Score, SetScore,
                          IsFull, Reset, Add, Greet, Challenge, Count),
                         (), (_score))
};
REGISTER(Panel);

// Has no default constructor, like most rows.
struct Row : ObservableObject {
    explicit Row(int number) : Number(number) {}
    int Number;
    BOOST_DESCRIBE_CLASS(Row, (ObservableObject), (Number), (), ())
};
REGISTER(Row);

struct Shop : ObservableObject {
    ObservableCollection<std::shared_ptr<Row>> Rows;
    const std::shared_ptr<Row>& Selected() const { return _selected; }
    void SetSelected(std::shared_ptr<Row> row) { Set(_selected, row, "Selected"); }

private:
    std::shared_ptr<Row> _selected;

    BOOST_DESCRIBE_CLASS(Shop, (ObservableObject), (Rows, Selected, SetSelected), (), ())
};
REGISTER(Shop);

class Gate : public ObservableBehaviour {
public:
    int opened = 0;
    // Never ends by itself, so each frame adds one for as long as the behaviour runs it.
    Routine Open() {
        while (true) {
            ++opened;
            co_await NextFrame{};
        }
    }
    void Announce() { NotifyProperty("opened", opened); }
    BOOST_DESCRIBE_CLASS(Gate, (ObservableBehaviour), (opened, Open), (), ())
};
REGISTER(Gate);

struct ChangeListener : Referable {
    std::vector<std::string> heard;
    // Keeps addresses, not copies. The message object is used again for later raises, so reading
    // an old entry shows the latest contents; the texts in heard are the lasting record.
    std::vector<const ObservableMessage*> messages;
    void Hear(const ObservableMessage& message) {
        heard.push_back(message.name + "=" + message.value.ToText());
        messages.push_back(&message);
    }
    void Fail(const ObservableMessage&) { throw std::runtime_error("broken"); }
};

class Binding : public EngineTest {
protected:
    Panel panel;
    ChangeListener listener;
};

TEST_F(Binding, ModelAnnouncesOnlyWhatChanged) {
    panel.onBindingUpdate.Add(&listener, &ChangeListener::Hear);
    EXPECT_TRUE(panel.SetScore(12));
    EXPECT_FALSE(panel.SetScore(12));
    // Nothing changed here: NotifyProperty announces without comparing, unlike the setter.
    panel.NotifyProperty("Title", panel.Title);
    EXPECT_THAT(listener.heard, ElementsAre("Score=12", "Title=Duel"));
    EXPECT_EQ(listener.messages[0], listener.messages[1]) << "one message serves all raises";
}

TEST_F(Binding, AnErrorInAHandlerReachesTheSetter) {
    panel.onBindingUpdate.Add(&listener, &ChangeListener::Fail);
    // Handlers run in the order they were added, so the failing one ends the raise before this one
    // hears anything.
    panel.onBindingUpdate.Add(&listener, &ChangeListener::Hear);
    EXPECT_THROW(panel.SetScore(1), std::runtime_error);
    EXPECT_TRUE(listener.heard.empty());
}

TEST_F(Binding, MembersAreReadByName) {
    panel.SetScore(11);
    panel.Rival = nullptr;
    EXPECT_EQ(panel.GetValue("Score").As<int>(), 11);
    EXPECT_TRUE(panel.GetValue("IsFull").As<bool>());
    EXPECT_EQ(panel.GetValue("Greet", "Quenly").As<std::string>(), "Hello Quenly");
    EXPECT_EQ(panel.GetValue("Greet", 5).ToText(), "Hello 5");
    EXPECT_TRUE(panel.GetValue("Rival").IsNone());
    panel.GetValue("Reset");
    EXPECT_EQ(panel.resets, 1) << "reading a method calls it";
    panel.GetValue("Count", 3);
    EXPECT_EQ(panel.started, 0) << "reading starts no routine";
}

TEST_F(Binding, CommandsConvertTheirArgument) {
    panel.Command("Score", "12");
    EXPECT_EQ(panel.Score(), 12);
    // An int can't hold 12.5, and the command throws instead of cutting off the fraction.
    EXPECT_THROW(panel.Command("Score", 12.5), WrongType);
    panel.Command("Title", 5);
    EXPECT_EQ(panel.Title, "5");
    panel.Command("Width", "0.5");
    EXPECT_EQ(panel.Width, 0.5f);
    panel.Command("Temper", "Angry");
    EXPECT_EQ(panel.Temper, Mood::Angry);
    EXPECT_THROW(panel.Command("Temper", "calm"), WrongType);
    panel.Command("Temper", 0);
    EXPECT_EQ(panel.Temper, Mood::Calm);
    // A member of type Value takes the argument as it is, so the enum keeps its type.
    panel.Command("Anything", Mood::Angry);
    EXPECT_EQ(panel.Anything.As<Mood>(), Mood::Angry);

    panel.Command("Limit", 7);
    EXPECT_EQ(panel.Limit, 7);
    panel.Command("Limit", "8");
    EXPECT_EQ(panel.Limit, 8);
    panel.Command("Limit", std::optional(9));
    EXPECT_EQ(panel.GetValue("Limit").As<int>(), 9);
    // A command without an argument passes none, which empties an optional; members that can't be
    // empty get their zero value, as shown below.
    panel.Command("Limit");
    EXPECT_FALSE(panel.Limit);

    panel.Command("Width");
    panel.Command("Tint");
    EXPECT_EQ(panel.Width, 0);
    EXPECT_EQ(panel.Tint, (Color{0, 0, 0, 0})) << "none is the zero value, not the starting one";
}

TEST_F(Binding, CommandsHandOverReferences) {
    Opponent rival;
    panel.Command("Challenge", &rival);
    EXPECT_EQ(panel.GetValue("Rival").As<Opponent*>(), &rival);
    panel.Command("Rival", "not an opponent");
    EXPECT_FALSE(panel.Rival);
    panel.Command("Challenge", &panel);
    EXPECT_FALSE(panel.Rival) << "a model of another class is none";

    auto partner = std::make_shared<Opponent>();
    panel.Command("Partner", partner);
    EXPECT_EQ(panel.Partner, partner);
    // Neither value is an Opponent. The partner is put back on each pass, so the null found
    // afterwards comes from that command and not from the one before.
    for (const Value& wrong : {Value(&panel), Value("text")}) {
        panel.Partner = partner;
        panel.Command("Partner", wrong);
        EXPECT_FALSE(panel.Partner) << wrong.ToText();
    }
    // The class is right this time, but a plain pointer can't give a share in ownership, so it
    // throws instead of storing null.
    EXPECT_THROW(panel.Command("Partner", &rival), WrongType) << "nobody else shares it";
}

TEST_F(Binding, ListsOfModelsAreFollowedByName) {
    Shop shop;
    auto* rows = shop.GetValue("Rows").As<IObservableCollection*>();
    ASSERT_TRUE(rows);
    // Works through the general collection interface and a property name, without knowing the row
    // type. The added row goes to SetSelected, which takes a share of its own and so keeps row 7
    // after Clear.
    rows->onObjectAdd.Add(&listener, [&](const Value& row) { shop.Command("Selected", row); });
    shop.Rows.Add(std::make_shared<Row>(7));
    shop.Rows.Clear();
    EXPECT_EQ(ModelBinder::Read(shop.GetValue("Selected"), "Number").As<int>(), 7)
        << "the row lives on where it was handed over";
    shop.Command("Selected");
    EXPECT_TRUE(shop.GetValue("Selected").IsNone());
}

TEST_F(Binding, CommandsCallMethods) {
    // Reset takes no parameters, so the surplus argument is ignored, whereas too few arguments for
    // Add are an error.
    panel.Command("Reset", "dropped");
    EXPECT_EQ(panel.resets, 1);
    // A list of values is spread over the parameters, and each is converted on its own: 2 and "3"
    // give 5.
    panel.Command("Add", std::vector<Value>{2, "3"});
    EXPECT_EQ(panel.sum, 5);
    EXPECT_THROW(panel.Command("Add", 2), WrongType);
    EXPECT_THROW(panel.Command("IsFull", true), WrongType) << "a property without a setter";
}

TEST_F(Binding, UnknownAndPrivateMembersAreReported) {
    for (const char* name : {"Unlisted", "score", "_score"}) {
        EXPECT_TRUE(panel.GetValue(name).IsNone());
        EXPECT_THAT(TakeErrors(), ElementsAre(std::string("Member not found ! ") + name + " Panel"));
    }
}

TEST_F(Binding, RoutineOfAPlainModelEndsWithIt) {
    // A plain model has no object in the scene to run its routines, so the handler has to exist
    // before the command.
    Object::Create("Handler")->Add<ObservableHandler>();
    auto model = std::make_unique<Panel>();
    model->Command("Count", 5);
    // The body runs at once up to its first wait, and the next frame brings the second step.
    EXPECT_EQ(model->started, 1);
    Frames(1);
    EXPECT_EQ(model->started, 2);
    // Three of the five steps are left. The next frame must not resume the routine, since its
    // counter went with the model.
    model.reset();
    Frames(1);
}

TEST_F(Binding, BehaviourTakesCommandsOnceAwake) {
    Object* object = Object::CreateAsleep("Gate");
    Gate* gate = object->Add<Gate>();
    gate->opened = 7;
    gate->onBindingUpdate.Add(&listener, &ChangeListener::Hear);
    gate->Announce();
    // While the object sleeps the command has no effect, yet announcing and reading already work.
    gate->Command("opened", 9);
    EXPECT_EQ(gate->GetValue("opened").As<int>(), 7);
    object->Wake();
    gate->Command("opened", 9);
    EXPECT_EQ(gate->opened, 9);
    gate->Command("Open");
    Frames(1);
    // The 9 became 10 when Open started and 11 after one frame.
    EXPECT_EQ(gate->opened, 11);

    gate->Dispose();
    EXPECT_TRUE(gate->GetValue("opened").IsNone());
    // Dispose ends reading by name, but an announcement still goes out, which is where the final
    // "opened=11" comes from. The commands that set the field to 9 weren't announced at all.
    gate->Announce();
    EXPECT_THAT(listener.heard, ElementsAre("opened=7", "opened=11"));
}

TEST_F(Binding, BinderPassesOnWhatItsModelAnnounces) {
    ModelBinder binder(&panel);
    binder.onBindingUpdate.Add(&listener, &ChangeListener::Hear);
    panel.SetScore(3);
    EXPECT_EQ(binder.GetValue("Score").As<int>(), 3);
    // From here on the binder no longer passes on the panel's announcements, so the 4 isn't heard.
    binder.Dispose();
    panel.SetScore(4);
    EXPECT_THAT(listener.heard, ElementsAre("Score=3"));
    EXPECT_TRUE(binder.GetValue("Score").IsNone());
}

TEST_F(Binding, RowsAlternateTheirBackground) {
    ElementColoredByIndex row;
    row.onBindingUpdate.Add(&listener, &ChangeListener::Hear);
    row.SetIndex(3);
    // Stops the test if nothing was raised, since the lines below read the first message. With
    // exactly one raise, the reused message still holds the contents of that raise.
    ASSERT_EQ(listener.messages.size(), 1);
    EXPECT_EQ(listener.messages[0]->name, "BackgroundColor");
    EXPECT_EQ(listener.messages[0]->CastValue<Color>(), row.OddColor);
}
