#pragma once
#include <gmock/gmock.h>
#include "base/register.h"
#include "engine/scenes/resources.h"
#include "tests/engine/ui_test.h"
#include "ui/framework/ui_group.h"
#include "ui/framework/ui_scene_controller.h"

using testing::ElementsAre;

// A scene with groups of views, which note what happens to them.
class Screens : public UiTest {
protected:
    static inline std::vector<std::string> journal;
    Object* screens;  // the parent of the groups

    void SetUp() override {
        UiTest::SetUp();
        journal.clear();
        canvas->Add<UICanvasController>();
        screens = Add("Screens", canvas, {1080, 1920});
    }
    static std::vector<std::string> Journal() { return std::exchange(journal, {}); }

    template <class Group>
    Group* AddGroup(const char* groupTemplate) {
        return Resources::Template(groupTemplate)->Copy(screens)->Get<Group>();
    }
    template <class View>
    View* AddView(UIGroup* group, const char* name = "View") {
        return Add(name, group->object->FindChild("Inactive"), {400, 400})->Add<View>();
    }
    // What only scenes set.
    template <class T, class Class>
    static T& Member(Class* behaviour, const char* name) {
        return *static_cast<T*>(static_cast<const ClassType&>(TypeOf<Class>()).Find(name)->In(behaviour));
    }
    // The groups are complete: their scene begins.
    UISceneController* Begin() {
        auto* controller = screens->Add<UISceneController>();
        Frames(1);
        return controller;
    }
};
