// Walks every screen and popup of the game in both languages, and looks at each in three shapes. It fails on
// what testing/screen_faults.h finds, on English words in another language, on an error in the log, and on
// a popup or menu that the walk has not come to.
//
//     trial_screens [--pictures FOLDER] [--language en|pl] [CHAPTER...]
//
// Only pictures need a display, of 720 x 1200 or more (an Xvfb with -noreset). They are
// FOLDER/LANGUAGE-SHAPE/NAME.png, to be looked at as sheets (`montage`). The way and its chapters are in
// testing/screen_walk.cpp.
//
// In every test run: --language pl
#include <sanitizer/lsan_interface.h>
#include <sys/wait.h>
#include <unistd.h>
#include <algorithm>
#include <cstdio>
#include <filesystem>
#include <optional>
#include <ranges>
#include <set>
#include "base/log.h"
#include "base/log_event.h"
#include "engine/app/app.h"
#include "engine/app/input.h"
#include "engine/draw/drawing.h"
#include "engine/scenes/scene.h"
#include "engine/ui/text.h"
#include "testing/screen_faults.h"
#include "testing/screen_walk.h"
#include "ui/framework/ui_view.h"
#include "ui/localization/localization_service.h"

namespace {
struct Shape {
    const char* name;
    int width, height;
};
constexpr Shape shapes[] = {
    {"9x20", 540, 1200}, {"3x4", 720, 960}, {"9x16", 540, 960}};  // it walks in the last

// The banner leaves at a tap, and a lesson's frame takes the tap for the button inside it.
constexpr const char* meantToCover[] = {"lies under Common/Reminders", "lies under Tutorials/Upgrade/To "};
constexpr const char* playersNames = "Guest Tutorial";  // they are the same in every language
constexpr const char* reviveCount = "How many player";  // a lost mission reports a figure as an error

// Beginnings of the names of classes that no player meets: bases, samples and the developers' spare parts.
constexpr const char* notInTheGame[] = {
    "UITivanMenu",     "UIPVPMenu",    "UIToolTip", "Gallery",             "Example",                    "Kit",
    "UINotTivaneMenu", "UITivaneMenu", "UIWindowA", "UIConfirmationPopup", "UIPurchaseConfirmationPopup"};

std::string language, pictureFolder;
std::set<std::string> faults;
std::set<const Type*> shownViews;

void Complain(const std::string& place, const std::string& fault) {
    if (faults.insert(fault).second)
        std::printf("FAULT %s %s: %s\n", language.c_str(), place.c_str(), fault.c_str());
}

// What slides in or out is off the screen for a moment, so a fault must still be there a little later.
std::vector<std::string> LastingFaults() {
    std::vector<std::string> found = FindScreenFaults();
    std::erase_if(found, [](const std::string& fault) {
        return std::ranges::any_of(meantToCover, [&](auto cover) { return fault.find(cover) != fault.npos; });
    });
    for (int look = 0; look < 6 && !found.empty(); ++look) {
        App::Frame(0.1);
        const std::vector<std::string> later = FindScreenFaults();
        std::erase_if(found, [&](const std::string& fault) { return std::ranges::count(later, fault) == 0; });
    }
    return found;
}

// In small letters, without marks such as <color=red>. Short ones are the same in many languages.
std::set<std::string> WordsOf(std::string_view text) {
    constexpr size_t shortest = 4;
    std::set<std::string> words;
    std::string word;
    bool isInMark = false;
    for (unsigned char letter : Concat(text, " ")) {
        if (letter == '<' || letter == '>') isInMark = letter == '<';
        if (!isInMark && (std::isalpha(letter) || letter > 127))
            word += char(std::tolower(letter));
        else if (std::string whole = std::exchange(word, {}); whole.size() >= shortest)
            words.insert(whole);
    }
    return words;
}

std::set<std::string> WordsOf(const LocalizationService& texts) {
    std::set<std::string> words;
    for (const std::string& text : texts.Strings() | std::views::values) words.merge(WordsOf(text));
    return words;
}

// Those that the English texts have and the present language's don't.
std::set<std::string> ForeignWords() {
    LocalizationService english;
    english.LoadTextAssets();
    std::set<std::string> words = WordsOf(english);
    for (const std::string& own : WordsOf(*LocalizationService::Instance())) words.erase(own);
    for (const std::string& name : WordsOf(playersNames)) words.erase(name);
    return words;
}

// What comes from the catalogue or from the code has no key that could be missed.
void FindUntranslatedTexts(const std::string& place) {
    static const std::set<std::string> foreign = ForeignWords();
    const std::set<std::string> ofFolder = WordsOf(App::DataFolder());  // whose path is shown once
    for (Text* text : Scenes::FindAll<Text>())
        for (const std::string& word : WordsOf(text->GetText()))
            if (foreign.contains(word) && !ofFolder.contains(word) && IsOnShow(text->object))
                Complain(place, Concat(text->object->Path(), ": an English word: ", text->GetText()));
}

void Look(const std::string& name) {
    for (const Shape& shape : shapes) {
        Input::SetScreen(shape.width, shape.height);
        for (int frame = 0; frame < 3; ++frame) App::Frame(0.001);
        for (const std::string& fault : LastingFaults()) Complain(Concat(name, " ", shape.name), fault);
        if (pictureFolder.empty()) continue;
        const std::string folder = Concat(pictureFolder, "/", language, "-", shape.name);
        std::filesystem::create_directories(folder);
        Drawing::SaveScreenshot(Concat(folder, "/", name, ".png"));
    }
    FindUntranslatedTexts(name);
    for (UIView* view : Scenes::FindAll<UIView>())
        if (IsOnShow(view->object)) shownViews.insert(TypeOfObject(*view));
}

void FindForgottenViews() {
    for (const char* kind : {"UIPopup", "UIMenu", "UIContextPanel", "UIHUD"})
        for (const Type* type : TypesDerivedFrom(*FindType(kind))) {
            auto isIt = [&](const char* beginning) { return NameOf(*type).starts_with(beginning); };
            if (!shownViews.contains(type) && std::ranges::none_of(notInTheGame, isIt))
                Complain("at the end", Concat("the walk has not come to ", NameOf(*type)));
        }
}

bool WalkThrough(const std::set<std::string_view>& wanted) {
    Drawing::onlyScreenshots = true;
#ifdef __SANITIZE_ADDRESS__
    std::optional<__lsan::ScopedDisabler> driversKeepSomeMemory;
    if (!pictureFolder.empty()) driversKeepSomeMemory.emplace();
#endif
    Referable listener;
    onLogLine.Add(&listener, [](const LogLine& line) {
        if (line.level == LogLevel::Error && !line.text.starts_with(reviveCount))
            Complain("in the log", line.text);
    });
    const ScreenWalk walk{pictureFolder.empty(), 720, 1200, language, Look};
    for (std::string_view name : ScreenWalk::Chapters()) {
        if (!wanted.empty() && !wanted.contains(name)) continue;
        try {
            walk.Go(name);
        } catch (const std::exception& error) {
            Complain(std::string(name), error.what());
        }
    }
    if (wanted.empty()) FindForgottenViews();
    std::printf("%s: %zu faults\n", language.c_str(), faults.size());
    return faults.empty();
}
}  // namespace

int main(int count, char** arguments) {
    std::set<std::string_view> wanted;
    for (int i = 1; i < count; ++i) {
        const std::string_view word = arguments[i];
        if (word == "--pictures" && i + 1 < count)
            pictureFolder = arguments[++i];
        else if (word == "--language" && i + 1 < count)
            language = arguments[++i];
        else if (std::ranges::count(ScreenWalk::Chapters(), word) > 0)
            wanted.insert(word);
        else
            return std::puts("trial_screens [--pictures FOLDER] [--language en|pl] [CHAPTER...]"), 2;
    }
    std::setvbuf(stdout, nullptr, _IOLBF, 0);
    if (!language.empty()) return !WalkThrough(wanted);

    // A process for each language: what is told once in a program's run is then told in both.
    const pid_t child = fork();
    if (child < 0) return std::perror("fork"), 2;
    language = child == 0 ? "pl" : "en";
    const bool isSound = WalkThrough(wanted);
    int status = 0;
    if (child > 0) waitpid(child, &status, 0);
    return !isSound || status != 0;
}
