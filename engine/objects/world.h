#pragma once
#include <string_view>
#include "engine/objects/object.h"
#include "engine/scenes/scene.h"

// What stands behind objects, behaviours and scenes. Only the frame loop and the file readers call it.
class World {
public:
    static void RunStarts();
    static void FixedUpdate();
    static void EarlyUpdate();  // classes with a negative order number
    static void Update();
    static void LateUpdate();
    static void RunSceneOperations();
    static void DestroyPending();  // ends the frame: what was destroyed in it is gone
    static void Clear();           // everything, survivors too

    static void TellPause(bool paused);
    static void TellFocus(bool focused);
    static void TellQuit();

    // Grows with every object that comes, goes or changes its place among the others.
    static uint32_t HierarchyVersion();
    static void HierarchyChanged();

    // The place of templates: outside all scenes, never awake.
    static Scene& Templates();

private:
    friend class Object;
    friend class Behaviour;
    friend class Scenes;
    static void Attach(Object* object, Object* parent, Scene* scene);
    static void Detach(Object* object);
    static void Collect(Object* object);
    static void Number(Object* object, uint32_t& place);
    static void Activate(Object* const* roots, size_t count);
    static void Deactivate(Object* object);
    static void UpdateRunning(Behaviour* behaviour);
    static void Wake(Behaviour* behaviour);
    static void Bury(Object* object);
    static void Forget(Behaviour* behaviour);
    static Scene* OpenScene(std::string_view name);
    static void CloseScene(std::string_view name);
    template <class Hook>
    static void TellAll(Hook hook);
};
