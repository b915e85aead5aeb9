/*
 * Opens, edits, saves and test-plays one level inside the editor's scene. The objects exist twice,
 * as cells in _levelMap and as waves in _levelData; SaveMap brings the grid into the level, so
 * comparing, saving and testing all go through it first. Before something is dropped or replaced,
 * the present texts are compared with _safeText and _ownText, and a difference leads to a
 * question. A test hands the level to the mission through LevelData::current, hides the editor,
 * and ends in UnloadMission, which brings the editor back or starts the next run.
 */
#include "devtools/level_editor/level_editor_controller.h"
#include <algorithm>
#include <filesystem>
#include "base/file.h"
#include "base/json.h"
#include "base/register.h"
#include "base/string_extensions.h"
#include "core/editor_request.h"
#include "core/time/delayed_job.h"
#include "devtools/level_editor/level_editor_carousel.h"
#include "devtools/level_editor/level_editor_map.h"
#include "devtools/level_editor/level_editor_parser.h"
#include "devtools/level_editor/level_editor_setting.h"
#include "engine/app/input.h"
#include "engine/app/window.h"
#include "engine/scenes/resources.h"
#include "engine/scenes/scene.h"
#include "engine/ui/canvas_group.h"
#include "engine/ui/input_field.h"
#include "engine/ui/tap_guard.h"
#include "engine/ui/text.h"
#include "match/aiming/auto_test_data.h"
#include "match/match_mode.h"
#include "pve/gameplay_controller_pve.h"

namespace {
constexpr int windowWidth = 540, windowHeight = 960;
// Upper limits of the settings: balls go from 1 to 999, the score of a rank from 0 to 100000.
constexpr int mostBalls = 999, highestScore = 100000;
constexpr Color newsColor{0.86f, 1, 0.69f, 1}, faultColor{1, 0.62f, 0.58f, 1};
constexpr const char *missionScene = "GameplayPVE", *interfaceScene = "UIGameplayPVE";

// Throws for a name that EditorRequest refuses; the catch blocks of LoadLevel and Save turn that
// into a status line.
std::string PathOfLevel(const std::string& name) {
    if (!EditorRequest::IsLevelName(name))
        throw std::runtime_error("a name has only letters, digits, \"_\" and \"-\"");
    return Resources::PathOf("texts/Levels", name, ".json");
}
}  // namespace

void LevelEditorController::Start() {
    Window::SetSize(windowWidth, windowHeight);
    _ballsSetting->Initialize(1, mostBalls, "BALLS");
    _ballsSetting->onValueChanged.Add(this, &LevelEditorController::OnBallsChanged);
    for (size_t i = 0; i < _rankSettings.size(); ++i) {
        _rankSettings[i]->Initialize(0, highestScore, Concat("RANK ", i + 1));
        _rankSettings[i]->onValueChanged.Add(this, [this, i](int value) { OnRankValueChanged(i, value); });
    }
    // The grid has to be built before LevelText, which reads the level back from its cells.
    _levelMap->Initialize();
    ShowSettings();
    _safeText = LevelText();
    GameplayControllerPVE::onTestGameEnded.Add(this, &LevelEditorController::OnTestGameEnded);

    if (!EditorRequest::level.empty()) LoadLevel(EditorRequest::level);
    _importButton->SetActive(!EditorRequest::importFile.empty());
    if (!EditorRequest::importFile.empty()) Parse();
}

void LevelEditorController::ShowSettings() {
    _ballsSetting->Set(_levelData->Balls);
    for (size_t i = 0; i < _rankSettings.size(); ++i) {
        // Only ranks that have a score get a visible row, because OnRankValueChanged uses the
        // row's index directly in ScorePerRank.
        const bool hasRank = i < _levelData->ScorePerRank.size();
        _rankSettings[i]->object->SetActive(hasRank);
        if (hasRank) _rankSettings[i]->Set(_levelData->ScorePerRank[i]);
    }
}

// The result points into the palette's own vector, so it holds only as long as that vector isn't
// changed.
const LevelEditorSprite* LevelEditorController::TypeToSprite(ObjectType type) const {
    const std::vector<CarouselItemData>& palette = _carousel->CarouselItemsData();
    auto entry = std::ranges::find(palette, type, &CarouselItemData::type);
    return entry == palette.end() ? nullptr : &entry->sprite;
}

void LevelEditorController::Tell(const std::string& news) {
    _status->SetText(news);
    _status->SetColor(newsColor);
}

void LevelEditorController::Complain(const std::string& fault) {
    _status->SetText(fault);
    _status->SetColor(faultColor);
}

// ---- Files

void LevelEditorController::SetFileName(const std::string& name) { _fileName->SetText(name); }

void LevelEditorController::Ask(const std::string& question) {
    Complain(question);
    TapGuard::OverlookTaps();  // the second half of a double click is no answer
}

void LevelEditorController::Load() {
    // std::exchange stores the current text and answers the old one. The first press on a changed
    // level therefore asks, and the second finds both equal and goes on; an edit in between makes
    // it ask again.
    if (std::string text = LevelText(); text != std::exchange(_safeText, text))
        return Ask("This level has unsaved changes. Open once more to drop them.");
    LoadLevel(std::string(_fileName->GetText()));
}

void LevelEditorController::LoadLevel(const std::string& name) try {
    SetFileName(name);
    const std::string path = PathOfLevel(name);
    const bool isNew = !std::filesystem::exists(path);
    // Filled apart from _levelData, so that a file which fails leaves the edited level and the
    // grid as they were.
    auto level = std::make_shared<LevelData>();
    std::string text = isNew ? "" : ReadFile(path), fault;
    // FindMisfit runs only when parsing succeeded; otherwise fault already has the parser's
    // message.
    if (!isNew && FromJson(text, *level, &fault)) fault = _levelMap->FindMisfit(*level);
    if (!fault.empty()) throw std::runtime_error(fault);

    _levelData = level;
    _levelMap->Load(*level);
    // Empty for a new level: if a file of that name turns up before the first save, Save refuses
    // to replace it.
    _ownFile = isNew ? "" : path;
    _ownText = std::move(text);
    // Serialized from the grid rather than copied from the file, since Load compares with this
    // form. It also computes the first rank, which ShowSettings then shows.
    _safeText = LevelText();
    ShowSettings();
    Tell(Concat(isNew ? "A new level" : "Opened " + name, ". Pick a kind, and paint with the right button."));
} catch (const std::exception& error) {
    const std::string fault = Concat('"', name, "\" can't be opened: ", error.what());
    LogError(fault);
    Complain(fault);
}

void LevelEditorController::SaveMap() {
    std::vector<LevelWaveData> waves = _levelMap->GetWaves();
    auto cellOf = [](const LevelObjectData& object) { return std::pair(object.x, object.y); };
    for (size_t i = 0; i < std::min(waves.size(), _levelData->Waves.size()); ++i) {
        const std::vector<LevelObjectData>& before = _levelData->Waves[i].objects;
        // The grid doesn't know this flag, so it is carried over by the wave's index.
        waves[i].instantSkip = _levelData->Waves[i].instantSkip;
        // In the file's order, so that a change to a level can be read.
        std::ranges::stable_sort(waves[i].objects, {}, [&](const LevelObjectData& object) {
            // Objects in new cells get before.size() as their key and go last. With (2,0) and
            // (5,1) in the file, a grid that gives (1,3), (2,0), (5,1) has the keys 2, 0, 1 and
            // becomes (2,0), (5,1), (1,3).
            return std::ranges::find(before, cellOf(object), cellOf) - before.begin();
        });
    }
    // Not before the loop is done, as it reads the old waves by reference.
    _levelData->Waves = std::move(waves);
    _levelData->ComputeFirstRank();
}

std::string LevelEditorController::LevelText() {
    SaveMap();
    return LevelData::Serialize(*_levelData);
}

void LevelEditorController::Save() try {
    const std::string name = _fileName->GetText(), path = PathOfLevel(name);
    if (std::filesystem::exists(path)) {
        if (path != _ownFile) throw std::runtime_error("another level is called " + name);
        // _ownText takes over what is on the disk even when it differs, so the second press passes
        // unless the file has changed again.
        if (std::string present = ReadFile(path); present != std::exchange(_ownText, present))
            return Ask(name + " was changed meanwhile. Save once more to replace that.");
    }
    const std::string text = LevelText();
    WriteFile(path, text);
    std::error_code unsupported;  // some disks know no rights
    std::filesystem::permissions(path, std::filesystem::perms(0644), unsupported);
    // Updated only after the write, so a write that throws doesn't make the new text count as
    // saved.
    _ownFile = path;
    _ownText = _safeText = text;
    ShowSettings();
    Tell(Concat("Saved as Levels/", name, ".json"));
} catch (const std::exception& error) {
    LogError("Saving level failed");
    LogError(error.what());
    Complain(Concat("Saving level failed: ", error.what()));
}

void LevelEditorController::Parse() try {
    _parser->Load(ReadFile(EditorRequest::importFile));
    _parser->GeneratePreview();
} catch (const std::exception& error) {
    const std::string fault = Concat("The file can't be imported: ", error.what());
    LogError(fault);
    Complain(fault);
}

// ---- Test runs

void LevelEditorController::TestLevelWithAI() {
    if (MatchMode::inTestMode) return;
    // Comes before TestLevel, because LoadMission asks AutoTestData::Active() whether to load the
    // mission's interface.
    AutoTestData::Init();
    TestLevel();
}

void LevelEditorController::TestLevel() {
    if (MatchMode::inTestMode) return;
    SaveMap();
    // SaveMap has just computed the first rank anew, so the settings are refreshed.
    ShowSettings();
    SetInterfaceShown(false);
    LevelData::current = _levelData;
    // Set before the scenes load, so that the mission starts as a test and the map's Update stops
    // painting at once.
    MatchMode::inTestMode = true;
    StartRoutine(LoadMission());
}

Routine LevelEditorController::LoadMission() {
    if (!AutoTestData::Active()) Scenes::LoadAsync(interfaceScene);
    co_await Scenes::LoadAsync(missionScene);
    _camera->SetActive(false);  // not before the mission's is there: every frame needs one
}

void LevelEditorController::SetInterfaceShown(bool isShown) {
    // Hidden through the group's alpha and not deactivated, so the objects under it stay active
    // during a test.
    _canvasGroup->SetAlpha(isShown ? 1 : 0);
    _canvasGroup->blocksPointers = isShown;
    _canvasGroup->SetInteractable(isShown);
}

void LevelEditorController::Update() {
    // A text field has the first claim on Escape. Otherwise the key closes the report and, in a
    // test, ends the run too.
    if (!Input::IsKeyDown("Escape") || InputField::TakesEscape()) return;
    CloseReport();
    if (!MatchMode::inTestMode) return;
    Tell("The test was left.");
    UnloadTest(true);
}

void LevelEditorController::OnTestGameEnded(bool wantsAnother) {
    if (wantsAnother) return ReloadTest();
    // The result is read before UnloadTest, which takes the mission's scene away.
    auto* mission = Scenes::FindFirst<GameplayControllerPVE>();
    Tell(!mission->HasEnded()
             ? "The test was left."
             : Concat(mission->LocalPlayerWon ? "Won" : "Lost", " in turn ", mission->CurrentTurn(),
                      ", with ", mission->Score(), " points and rank ", mission->Rank(), "."));
    if (AutoTestData::Active()) {
        LogInfo(AutoTestData::instance->ToString());
        // The font's blanks are so narrow that "1 1 1" would read as one number.
        _reportText->SetText(Join(SplitToList(AutoTestData::instance->ToString(), ' '), "  "));
        _report->SetActive(true);
    }
    UnloadTest(true);
}

void LevelEditorController::CloseReport() { _report->SetActive(false); }

void LevelEditorController::ReloadTest() {
    auto* editor = Scenes::FindFirst<LevelEditorController>();
    if (!editor || !MatchMode::inTestMode || editor->_unloading) return;
    editor->UnloadTest(true);
    // Must follow UnloadTest, which clears the flag. UnloadMission reads it only after the
    // mission's scene is gone, so this is in time.
    editor->_playsAgain = true;
}

void LevelEditorController::UnloadTest(bool unloadUI) {
    // Cleared even while an unload is running, so leaving the test overrides a replay asked for
    // just before.
    _playsAgain = false;
    if (MatchMode::inTestMode && !_unloading) _unloading = StartRoutine(UnloadMission(unloadUI));
}

// The mission lives to the end of the frame, and may still end in it. It must know that it is a test.
Routine LevelEditorController::UnloadMission(bool unloadUI) {
    if (unloadUI) Scenes::Unload(interfaceScene);
    DelayedJob::AbortAll();
    co_await Scenes::Unload(missionScene);
    // Once more, for jobs that the mission started in its last frame.
    DelayedJob::AbortAll();
    // Has to precede TestLevel below, which returns at once while the flag is set.
    MatchMode::inTestMode = false;
    LevelData::current = nullptr;
    _camera->SetActive(true);
    SetInterfaceShown(true);
    // A replay keeps AutoTestData, so a run with AI is followed by another such run.
    _playsAgain ? TestLevel() : AutoTestData::Dispose();
}

void LevelEditorController::OnDestroy() {
    // Static state outlives the editor, so it is reset here in case the scene goes in the middle
    // of a test.
    MatchMode::inTestMode = false;
    AutoTestData::Dispose();
}

REGISTER(LevelEditorController);
