/*
 * Checks behaviours that change the interface by values from the server: a place among siblings,
 * the key of a text and a button's place in the page bar. SentValues takes the place of the remote
 * config and answers from two maps, and PageBar is a bare list of buttons. Objects are created
 * asleep, get their key through AddTest and are then woken, and some frames pass before the result
 * is read.
 */
#include "ui/widgets/ab_tests.h"
#include <gmock/gmock.h>
#include "base/register.h"
#include "core/remote_config.h"
#include "engine/ui/image.h"
#include "engine/ui/text.h"
#include "tests/engine/ui_test.h"
#include "ui/localization/localized_text.h"

using testing::ElementsAre;

namespace {
struct SentValues : RemoteConfig {
    bool isInit = true;
    std::map<std::string, std::string> texts;
    std::map<std::string, int> numbers;

    SentValues() { instance = this; }
    bool IsInit() const override { return isInit; }
    bool TryToGetString(const std::string& key, std::string& value) const override {
        return Find(texts, key, value);
    }
    bool TryToGetInt(const std::string& key, int& value) const override { return Find(numbers, key, value); }

private:
    template <class T>
    static bool Find(const std::map<std::string, T>& values, const std::string& key, T& value) {
        auto at = values.find(key);
        // A missing key also resets the value, to 0 or an empty text. Callers must go by the
        // result, since 0 is a valid place too.
        value = at == values.end() ? T{} : at->second;
        return at != values.end();
    }
};

struct PageBar : Behaviour, IPageBar {
    std::vector<Ref<RectTransform>> buttons;
    std::vector<Ref<RectTransform>> Buttons() const override { return buttons; }
    void SetButtons(std::vector<Ref<RectTransform>> moved) override { buttons = std::move(moved); }
};

class ABTests : public UiTest {
protected:
    SentValues config;

    template <class Test>
    Test* AddTest(Object* object, const char* key) {
        auto* test = object->Add<Test>();
        // The key is set through the registered type, by the field's name. The pointer is cast to
        // ABTestBehaviour first, as that is the type in which the field is looked up.
        auto& type = static_cast<const ClassType&>(TypeOf<ABTestBehaviour>());
        *static_cast<std::string*>(type.Find("_remoteConfigKey")->In(static_cast<ABTestBehaviour*>(test))) =
            key;
        return test;
    }
};
}  // namespace

TEST_F(ABTests, ApplyWhatTheServerSentOnceItIsThere) {
    // The values are in the maps from the start, but nothing may move until the config says that
    // it is ready.
    config.isInit = false;
    config.numbers = {{"place", 0}, {"wrong", 7}};
    config.texts = {{"text", "FT_PURCHASE_SUCCEEDED"}};
    Object* objects[3];
    const char* keys[] = {"missing", "wrong", "place"};
    for (int i = 0; i < 3; ++i) {
        objects[i] = Object::CreateAsleep(keys[i], canvas);
        AddTest<ABTestHierarchyIndex>(objects[i], keys[i]);
    }
    for (Object* object : objects) object->Wake();
    Object* label = Object::CreateAsleep("Label", canvas);
    label->Add<Text>();
    auto* text = label->Add<LocalizedTextMeshProUI>();
    text->File = "Texts";
    text->Key = "FT_SOMETHINGWENTWRONG";
    AddTest<ABTestLocalizationKey>(label, "text");
    label->Wake();

    Frames(30);
    EXPECT_EQ(objects[2]->SiblingIndex(), 2);
    config.isInit = true;
    Frames(10);
    // Moving the last of the three to place 0 pushes the others from 0 and 1 to 1 and 2.
    EXPECT_EQ(objects[2]->SiblingIndex(), 0);
    EXPECT_EQ(objects[0]->SiblingIndex(), 1) << "no value";
    EXPECT_EQ(objects[1]->SiblingIndex(), 2) << "there is no place 7";
    EXPECT_EQ(label->Get<Text>()->GetText(), "It's yours!");
}

TEST_F(ABTests, LeaveATextItsKeyWithoutAValue) {
    Object* label = Object::CreateAsleep("Label", canvas);
    label->Add<Text>();
    auto* text = label->Add<LocalizedTextMeshProUI>();
    text->Key = "FT_SOMETHINGWENTWRONG";
    AddTest<ABTestLocalizationKey>(label, "missing");
    label->Wake();
    Frames(10);
    // The failed lookup has emptied its value, so using that without a look at the result would
    // wipe the key.
    EXPECT_EQ(text->Key, "FT_SOMETHINGWENTWRONG");
}

TEST_F(ABTests, MoveAButtonInThePageBar) {
    // C starts at place 2. Place 0 puts it first and 3 puts it last, while 4 is one past the end
    // of four buttons and changes nothing.
    struct Case {
        int place;
        std::vector<std::string> order;
    } cases[] = {{0, {"C", "A", "B", "D"}}, {3, {"A", "B", "D", "C"}}, {4, {"A", "B", "C", "D"}}};
    for (const Case& c : cases) {
        config.numbers = {{"shop", c.place}};
        Object* bar = Add("Bar", canvas, {800, 100});
        auto* panel = bar->Add<PageBar>();
        for (const char* name : {"A", "B", "C", "D"}) {
            Object* button = Object::CreateAsleep(name, bar);
            panel->buttons.push_back(button->Add<RectTransform>());
            if (*name == 'C') AddTest<ABTestTivaneMenuButton>(button, "shop");
        }
        // Goes over a copy, since a button that wakes may change the order of the bar's children.
        for (Object* button : std::vector(bar->Children())) button->Wake();
        Frames(10);
        std::vector<std::string> order;
        for (const auto& button : panel->buttons) order.push_back(button->object->name);
        EXPECT_EQ(order, c.order);
        bar->DestroyNow();
    }
}
