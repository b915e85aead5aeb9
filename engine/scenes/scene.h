#pragma once
#include <memory>
#include <string>
#include <string_view>
#include <vector>
#include "engine/objects/object.h"

// A file of objects, content/scenes/<name>.json, that is loaded and unloaded as one.
class Scene final : public Referable {
public:
    const std::string name;
    const std::vector<Object*>& Roots() const { return _roots; }

private:
    friend class Object;
    friend class World;
    explicit Scene(std::string name) : name(std::move(name)) {}
    std::vector<Object*> _roots;
};

// Tells when a scene has come or gone: `co_await Scenes::LoadAsync("UIOutgame")`.
class SceneOperation {
public:
    bool IsDone() const { return !_done || *_done; }

private:
    friend class Scenes;
    friend class World;
    std::shared_ptr<bool> _done;
};

// Scenes are loaded beside those already there. A load is done when the scene's start hooks have run.
// Operations on one scene happen in the order asked for.
class Scenes {
public:
    // At once. None, and a logged error, when the file is unusable.
    static Scene* Load(std::string_view name);
    static SceneOperation LoadAsync(std::string_view name);
    static SceneOperation Unload(std::string_view name);  // when scenes load next
    static void UnloadAll();                              // at once; objects that survive scene loads stay
    static Scene* Find(std::string_view name);
    static Scene* Active();            // the one loaded last: new objects go there; none before the first
    static std::vector<Scene*> All();  // those that survive scene loads come first, then in load order

    // The first or all of a class among the active objects of all scenes, in load and hierarchy order.
    template <class T>
    static T* FindFirst() {
        for (Scene* scene : All())
            for (Object* root : scene->Roots())
                if (T* found = root->FindInChildren<T>()) return found;
        return nullptr;
    }
    template <class T>
    static std::vector<T*> FindAll() {
        std::vector<T*> all;
        for (Scene* scene : All())
            for (Object* root : scene->Roots())
                for (T* found : root->FindAllInChildren<T>()) all.push_back(found);
        return all;
    }
    // Of the active ones. The path "A/B" may begin at any depth.
    static Object* FindObject(std::string_view path);
};
