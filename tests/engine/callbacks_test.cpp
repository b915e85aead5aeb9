/*
 * Checks callbacks wired up in a scene file: a switch calls methods of a lamp by name, with or
 * without an argument. The scene is loaded from JSON, the switch is pressed, and the lamp notes
 * each call in a shared list. Failing, unknown and destroyed targets are covered as well.
 */
#include "engine/objects/callbacks.h"
#include <gmock/gmock.h>
#include "base/json.h"
#include "base/register.h"
#include "engine/scenes/scene.h"
#include "tests/engine/content_test.h"

using testing::ElementsAre;
using testing::HasSubstr;

namespace {
std::vector<std::string> heard;
}

// A lamp that a switch can turn on.
struct Lamp : Behaviour {
    void Shine() { heard.push_back("shine"); }
    void SetBrightness(int percent) { heard.push_back("brightness " + std::to_string(percent)); }
    void Write(std::string text) { heard.push_back("text " + text); }
    Routine Blink() {
        heard.push_back("on");
        co_await NextFrame{};
        heard.push_back("off");
    }
    void Break() { throw std::runtime_error("no bulb"); }

    BOOST_DESCRIBE_CLASS(Lamp, (Behaviour), (Shine, SetBrightness, Write, Blink, Break), (), ())
};
REGISTER(Lamp);

struct Switch : Behaviour {
    // The strength is for callbacks that bring no argument of their own.
    void Press(int strength) { Call(_onPress, strength); }

private:
    std::vector<Callback> _onPress;
    // Scene files write this private field without its underscore, as "onPress".
    BOOST_DESCRIBE_CLASS(Switch, (Behaviour), (), (), (_onPress))
};
REGISTER(Switch);

namespace {
using Callbacks = ContentTest;
}

TEST_F(Callbacks, AreWiredByScenes) {
    heard.clear();
    Write("scenes/Room.json", R"([
        {"name": "Switch", "Switch": {"onPress": [
            {"target": "/Lamp", "method": "Shine"},
            {"target": "/Lamp", "method": "Break"},
            {"target": "/Lamp", "method": "SetBrightness"},
            {"target": "/Lamp", "method": "SetBrightness", "argument": 30},
            {"target": "/Lamp", "method": "Write", "argument": "hello"},
            {"target": "/Lamp", "method": "Blink"},
            {"target": "/Lamp", "method": "Explode"}]}},
        {"name": "Lamp", "Lamp": {}}])");
    ASSERT_TRUE(Scenes::Load("Room"));
    auto* button = Scenes::FindFirst<Switch>();
    button->Press(80);
    // An argument from the scene wins over the pressed strength: 80 is passed on once, then 30 is
    // used. "Shine" takes none and ignores it. "Break" throws, yet the calls after it are still
    // made.
    EXPECT_THAT(heard, ElementsAre("shine", "brightness 80", "brightness 30", "text hello", "on"));
    EXPECT_THAT(TakeErrors(), ElementsAre(HasSubstr("Break failed: no bulb"), HasSubstr("Explode")));
    // Lets the coroutine go on after its wait.
    Frames(1);
    EXPECT_EQ(heard.back(), "off");

    heard.clear();
    // The switch still holds its callbacks to the lamp, which now lead nowhere.
    Scenes::FindFirst<Lamp>()->object->DestroyNow();
    button->Press(5);
    EXPECT_THAT(heard, ElementsAre()) << "what is gone is skipped";
}
