/*
 * Goes through the game's own content and checks that texts, templates and scenes are complete.
 * One test compares the text tables of two languages, one looks for a sound and a motion on
 * whatever can be pressed, and one simply loads everything. File names are collected from the
 * content folders, so new files are covered without a change here. Scenes are loaded one at a time
 * and unloaded before the next.
 */
#include <gmock/gmock.h>
#include <algorithm>
#include <regex>
#include <set>
#include "base/file.h"
#include "config/arena_set.h"
#include "engine/scenes/resources.h"
#include "engine/scenes/scene.h"
#include "engine/ui/input_field.h"
#include "tests/engine/engine_test.h"
#include "ui/elements/interactable_element_binder.h"
#include "ui/elements/pro_button.h"
#include "ui/localization/localization_service.h"

// What is wrong in a file (a name, a reference, a bound member, the key of a text) is logged when it is read,
// and fails the test.
class ScenesAndTemplates : public EngineTest {
protected:
    // Gives names relative to the folder and without extension, in the form the loaders take:
    // templates/UI/Tab.json becomes "UI/Tab".
    static std::vector<std::string> Files(const char* folder) {
        std::vector<std::string> names;
        std::filesystem::path root = std::filesystem::path(BesideProgram("content")) / folder;
        for (const auto& entry : std::filesystem::recursive_directory_iterator(root))
            if (entry.path().extension() == ".json")
                names.push_back(entry.path().lexically_relative(root).replace_extension().string());
        return names;
    }
};

// Scenes are read in one language only.
TEST_F(ScenesAndTemplates, FindTheSameTextsInEveryLanguage) {
    auto texts = LocalizationService::Instance();
    const std::regex placeholder(R"(\{[^|}]*\})");  // but no {0|row|rows}: words change in their own way
    auto all = [&](const LanguageInfo& language) {
        texts->SetLanguage(language);
        std::set<std::string> keys;  // each with the number of its placeholders
        for (const auto& [file, table] : texts->StringsByFile())
            for (const auto& [key, text] : table) {
                // A default-made iterator marks the end, so the distance is the number of matches.
                // A text "{0} of {1}" under key K in file F gives "F/K 2", and a translation that
                // drops a placeholder shows up as a difference.
                const std::sregex_iterator places(text.begin(), text.end(), placeholder);
                keys.insert(Concat(file, "/", key, " ", std::distance(places, {})));
            }
        return keys;
    };
    // The service holds one language at a time; the sets keep their own strings, so the Polish
    // ones survive the switch to English.
    std::set<std::string> polish = all(LanguageInfo::Polish), english = all(LanguageInfo::English);
    std::vector<std::string> different;
    // Needs both ranges sorted, which std::set provides.
    std::set_symmetric_difference(polish.begin(), polish.end(), english.begin(), english.end(),
                                  std::back_inserter(different));
    EXPECT_THAT(different, testing::IsEmpty());
    // Two empty sets would be equal as well, so this makes sure that texts were really read.
    EXPECT_GT(english.size(), 100u);
}

TEST_F(ScenesAndTemplates, AnswerEveryPressWithASoundAndAMotion) {
    // Has to match the whole name: the first group excludes everything that begins with one of its
    // words, but UI/Tab and UI/Toggle only themselves.
    const std::regex forDevelopers(
        "(Dev|Examples|Gallery|Kit|LevelEditor|OldWindows|Widgets).*|UI/Tab|UI/Toggle");
    // Surfaces that take a tap anywhere, and a text with links in it.
    const std::regex isNoButton(".*/(Sheet/Outside|Sheet/Plate|Waiting|Backdrop|Terms)");
    int buttons = 0;
    auto check = [&](const std::string& file, Object* root) {
        // The flag includes inactive objects, so windows that start hidden are checked too.
        for (Behaviour* part : root->FindAllInChildren<Behaviour>(true)) {
            Object* pressed = part->object;
            // Finds pressable parts by the click interface, not by a button class, so that a part
            // which isn't a ProButton is reported instead of passed over. Input fields are exempt.
            if (!dynamic_cast<IPointerClickHandler*>(part) || pressed->Get<InputField>()) continue;
            if (std::regex_match(pressed->Path(), isNoButton)) continue;
            ++buttons;
            auto* button = pressed->Get<ProButton>();
            auto* binder = pressed->Get<InteractableElementBinder>();
            // A binder on the same object can mask out clicks, and then the button would stay
            // silent even with a sound set.
            bool hearsClicks =
                pressed->Get<InteractableElement>() &&
                (!binder || binder->IsInputEventInEventsMask(InteractableElement::InputEvent::OnClick));
            EXPECT_TRUE(button && button->clickSound && hearsClicks)
                << "no sound in " << file << ": " << pressed->Path();
            EXPECT_TRUE(button && button->useGenericAnimations && button->useGenericClick)
                << "no motion in " << file << ": " << pressed->Path();
        }
    };
    for (const std::string& name : Files("templates"))
        if (!std::regex_match(name, forDevelopers)) check(name, Resources::Template(name));
    // Has to come before the scenes are loaded, since the match scenes need a selected arena.
    Resources::FindAsset<ArenaSet>("ArenaSet")->SelectArena("arena_1");
    for (const std::string& name : Files("scenes")) {
        if (std::regex_match(name, forDevelopers)) continue;
        for (Object* root : Scenes::Load(name)->Roots()) check(name, root);
        Scenes::UnloadAll();
    }
    // Fails if the search or the exceptions above leave almost nothing to check.
    EXPECT_GT(buttons, 200);
}

TEST_F(ScenesAndTemplates, AreReadWithoutErrors) {
    for (const std::string& name : Files("templates")) EXPECT_TRUE(Resources::Template(name)) << name;
    Resources::FindAsset<ArenaSet>("ArenaSet")->SelectArena("arena_1");  // for matches
    for (const std::string& name : Files("scenes")) {
        EXPECT_TRUE(Scenes::Load(name)) << name;
        Scenes::UnloadAll();
    }
}
