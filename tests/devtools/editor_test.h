/*
 * Starts the level editor on a private copy of the levels and gives tests short ways to open,
 * paint, type and read back. Open sets the request and loads the scene, so it or OpenText comes
 * before anything that looks for objects. Input is fed frame by frame, and the map is read as
 * lines of text that are easy to compare.
 */
#pragma once
#include <gmock/gmock.h>
#include "core/editor_request.h"
#include "devtools/level_editor/level_editor_carousel.h"
#include "devtools/level_editor/level_editor_controller.h"
#include "devtools/level_editor/level_editor_map.h"
#include "engine/scenes/scene.h"
#include "engine/ui/input_field.h"
#include "engine/ui/rect_transform.h"
#include "testing/game_test.h"

using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;

// The editor, worked with the mouse. It saves into a copy of the levels.
class LevelEditor : public GameTest {
protected:
    std::string Content() override {
        namespace fs = std::filesystem;
        fs::create_directories(folder / "content");
        // The texts are copied because Save writes there; through a link it would change the real
        // levels. The rest is just read, so links do.
        for (const fs::path& part : fs::directory_iterator(BesideProgram("content"))) {
            if (part.filename() == "texts")
                fs::copy(part, folder / "content/texts", fs::copy_options::recursive);
            else
                fs::create_symlink(part, folder / "content" / part.filename());
        }
        return folder / "content";
    }

    std::string PathOf(const std::string& level) {
        return folder / "content/texts/Levels" / (level + ".json");
    }

    void Open(const std::string& level, const std::string& import = "") {
        EditorRequest::level = level;
        // The request is static and outlives a test, so an import left by an earlier Open is
        // cleared here.
        EditorRequest::importFile = import.empty() ? "" : folder / "import.txt";
        if (!import.empty()) WriteFile(EditorRequest::importFile, import);
        Input::SetScreen(540, 960);
        Scenes::Load("LevelEditor");
        Frames(2);
    }
    // It reuses one file name, so a second call replaces the level of the first.
    void OpenText(const std::string& json) {
        WriteFile(PathOf("Tried"), json);
        Open("Tried");
    }

    static LevelEditorController& Editor() { return *Scenes::FindFirst<LevelEditorController>(); }
    static Vector2 CellPlace(int x, int y) {
        return PlaceOf(Scenes::FindObject(Concat("Cells/", x, "_", y)));
    }
    // A line holds kind, x, y, health and rotation, as in "Brick, 0, 12, 2, 0".
    static std::vector<std::string> Objects() {
        std::vector<std::string> objects;
        for (const LevelObjectData& data : Scenes::FindFirst<LevelEditorMap>()->GetAllObjects())
            objects.push_back(data.ToString());
        return objects;
    }
    static std::string Shown(const std::string& setting) { return TextOf(setting + "/Input/Text"); }

    void Click(Vector2 place, PointerButton button = PointerButton::Left) {
        Input::FeedPointer(place);
        // Press and release get a frame each; within a single frame the press could go unseen.
        for (bool isDown : {true, false}) {
            Input::FeedButton(button, isDown);
            Frames(1);
        }
    }
    // Depending on the editor's state and the cell, the same click paints, takes up the object
    // there or erases it.
    void Paint(int x, int y) { Click(CellPlace(x, y), PointerButton::Right); }
    void Write(const std::string& field, const std::string& text) {
        Tap(field);
        // The old text is removed directly, so the outcome doesn't depend on what the tap marked.
        // Return then ends the input.
        Find(field)->Get<InputField>()->SetText("");
        Input::FeedText(text);
        PressKey("Return");
    }
};
