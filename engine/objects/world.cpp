/*
 * Drives the life of objects, behaviours and scenes. Activate and Add wake a behaviour and pass it
 * to UpdateRunning, which enters it in the step lists of its class and in toStart; each phase call
 * runs pending starts before its own list. Destroy and Forget only queue, and DestroyPending later
 * runs the last hooks, expires the references and then deletes. Hooks may re-enter much of this,
 * so walks go over snapshots on the shared stack, which each user must cut back to the size it
 * found. Scene requests wait in sceneTasks until RunSceneOperations or a Load of the same name
 * takes them.
 */
#include "engine/objects/world.h"
#include <algorithm>
#include <deque>
#include "base/log.h"
#include "engine/scenes/scene_file.h"
#include "engine/ui/rect_transform.h"

namespace {
// An error in a hook ends that hook alone.
template <class Hook>
void Guard(Behaviour* behaviour, const char* name, Hook hook) {
    try {
        hook();
    } catch (const std::exception& error) {
        LogError(name, " failed on ", behaviour->object->Path(), ": ", error.what());
    }
}

// The behaviours that take part in one phase of the frame, by class order, then by the order of enabling.
class StepList {
public:
    void Add(Behaviour* behaviour, int order, uint64_t number) {
        _joining.push_back({behaviour, order, number});
    }

    void Remove(Behaviour* behaviour, int order, uint64_t number) {
        Entry wanted{behaviour, order, number};
        // The order and number must be those given to Add, as the binary search relies on them. A
        // cleared entry keeps both, so the list stays sorted; a behaviour not found here can only
        // be in _joining.
        auto at = std::lower_bound(_entries.begin(), _entries.end(), wanted);
        if (at != _entries.end() && at->behaviour == behaviour) {
            at->behaviour = nullptr;  // the list may be in use
            _hasGaps = true;
        } else {
            std::erase_if(_joining, [&](const Entry& entry) { return entry.behaviour == behaviour; });
        }
    }

    template <class Step>
    void Run(const char* name, Step step) {
        if (_hasGaps) std::erase_if(_entries, [](const Entry& entry) { return !entry.behaviour; });
        _hasGaps = false;
        // Behaviours enabled during a run enter _entries only here, at the next one. Adding them
        // at once would invalidate the loop below.
        if (!_joining.empty()) {
            _entries.insert(_entries.end(), _joining.begin(), _joining.end());
            _joining.clear();
            std::sort(_entries.begin(), _entries.end());
        }
        for (const Entry& entry : _entries)
            if (Behaviour* behaviour = entry.behaviour) Guard(behaviour, name, [&] { step(behaviour); });
    }

private:
    struct Entry {
        Behaviour* behaviour;
        int order;
        uint64_t number;
        bool operator<(const Entry& other) const {
            return order != other.order ? order < other.order : number < other.number;
        }
    };
    std::vector<Entry> _entries, _joining;
    bool _hasGaps = false;
};

StepList earlyUpdates, updates, lateUpdates, fixedUpdates;
std::vector<Ref<Behaviour>> toStart;
std::vector<Ref<Object>> toDestroy;
std::vector<Ref<Behaviour>> toForget;
std::vector<Object*> buried;
std::vector<Behaviour*> forgotten;
uint64_t enablings = 0;
uint32_t hierarchyVersion = 1, numberedVersion = 0;

// Behaviours of the subtrees that are being switched: hooks may change the hierarchy under our feet. One
// growing stack serves nested calls, so that switching an object allocates nothing.
std::vector<Ref<Behaviour>> walked;

struct SceneTask {
    bool load;
    std::string name;
    std::shared_ptr<bool> done;
};
std::deque<SceneTask> sceneTasks;

std::vector<std::unique_ptr<Scene>>& OpenScenes() {
    static std::vector<std::unique_ptr<Scene>> scenes;
    return scenes;
}
constexpr std::string_view survivorsName = "Survivors";
}  // namespace

void Behaviour::SetEnabled(bool enabled) {
    _enabled = enabled;
    World::UpdateRunning(this);
}

Behaviour* Object::Add(const BehaviourClass& behaviourClass) {
    Behaviour* behaviour = behaviourClass.create();
    behaviour->object = this;
    behaviour->_class = &behaviourClass;
    _behaviours.push_back(behaviour);
    if (&behaviourClass == &BehaviourClassOf<RectTransform>()) {
        _rect = static_cast<RectTransform*>(behaviour);
        _rect->Reshape();
    }
    if (_activeInHierarchy) {
        World::Wake(behaviour);
        World::UpdateRunning(behaviour);
    }
    return behaviour;
}

void World::Wake(Behaviour* behaviour) {
    if (behaviour->_awake) return;
    behaviour->_awake = true;
    Guard(behaviour, "Awake", [&] { behaviour->Awake(); });
}

// Compares what should be with _running and acts only on a change, so a call without one does
// nothing. Routines are left alone here: disabling a behaviour doesn't stop them, while Deactivate
// does.
void World::UpdateRunning(Behaviour* behaviour) {
    if (behaviour->IsExpired()) return;  // it destroyed itself in its creation hook
    bool runs = behaviour->_enabled && behaviour->_awake && behaviour->object->_activeInHierarchy;
    if (runs == behaviour->_running) return;
    // Stored before the hooks run, so a hook that switches the behaviour again sees the current
    // state.
    behaviour->_running = runs;
    const BehaviourClass& c = *behaviour->_class;
    auto each = [&](auto change) {
        // An order of -5 puts Update into the early list, while 0 and above go into the normal
        // one.
        if (c.updates) change(c.order < 0 ? earlyUpdates : updates);
        if (c.lateUpdates) change(lateUpdates);
        if (c.fixedUpdates) change(fixedUpdates);
    };
    if (runs) {
        behaviour->_enableNumber = ++enablings;
        each([&](StepList& list) { list.Add(behaviour, c.order, behaviour->_enableNumber); });
        // A behaviour switched off and on again before its start is listed twice; _started in
        // RunStarts makes sure that the hook runs once.
        if (!behaviour->_started) toStart.push_back(behaviour);
        Guard(behaviour, "OnEnable", [&] { behaviour->OnEnable(); });
    } else {
        each([&](StepList& list) { list.Remove(behaviour, c.order, behaviour->_enableNumber); });
        Guard(behaviour, "OnDisable", [&] { behaviour->OnDisable(); });
    }
}

void World::Collect(Object* object) {
    for (Behaviour* behaviour : object->_behaviours) walked.push_back(behaviour);
    for (Object* child : object->_children) Collect(child);
}

// All creation hooks come before the first enable hook, so that these find everything ready.
void World::Activate(Object* const* roots, size_t count) {
    // Only the entries from begin to end belong to this call. Nested calls push above end and cut
    // back, possibly moving the storage, hence indices instead of iterators.
    size_t begin = walked.size();
    for (size_t i = 0; i < count; ++i) {
        roots[i]->MarkActive(true);
        Collect(roots[i]);
    }
    size_t end = walked.size();
    // A creation hook may have switched off or destroyed a later object, so each is asked again.
    // One that is passed over here isn't awake, and UpdateRunning then keeps it from running.
    for (size_t i = begin; i < end; ++i)
        if (Behaviour* behaviour = walked[i]; behaviour && behaviour->object->_activeInHierarchy)
            Wake(behaviour);
    for (size_t i = begin; i < end; ++i)
        if (Behaviour* behaviour = walked[i]) UpdateRunning(behaviour);
    walked.resize(begin);
}

void World::Deactivate(Object* object) {
    size_t begin = walked.size();
    object->MarkActive(false);
    Collect(object);
    size_t end = walked.size();
    for (size_t i = begin; i < end; ++i)
        if (Behaviour* behaviour = walked[i]) UpdateRunning(behaviour);
    // Routines end after the disable hooks, and only where no hook has switched the object on
    // again in the meantime.
    for (size_t i = begin; i < end; ++i)
        if (Behaviour* behaviour = walked[i]; behaviour && !behaviour->object->_activeInHierarchy)
            Routines::StopAll(behaviour);
    walked.resize(begin);
}

uint32_t World::HierarchyVersion() { return hierarchyVersion; }
void World::HierarchyChanged() { ++hierarchyVersion; }

void World::Number(Object* object, uint32_t& place) {
    object->_hierarchyPlace = place++;
    for (Object* child : object->_children) Number(child, place);
}

// Places are numbered lazily: a change of the hierarchy raises the version, and the first question
// after it renumbers all open scenes depth first. A root with two children followed by another
// root gives 0, 1, 2 and 3.
uint32_t Object::HierarchyPlace() const {
    if (std::exchange(numberedVersion, hierarchyVersion) != hierarchyVersion) {
        uint32_t place = 0;
        for (auto& scene : OpenScenes())
            for (Object* root : scene->Roots()) World::Number(root, place);
    }
    return _hierarchyPlace;
}

void World::Attach(Object* object, Object* parent, Scene* scene) {
    HierarchyChanged();
    if (!scene) {
        if (OpenScenes().empty()) OpenScenes().emplace_back(new Scene(std::string(survivorsName)));
        scene = OpenScenes().back().get();
    }
    object->_parent = parent;
    object->SetScene(scene);
    (parent ? parent->_children : scene->_roots).push_back(object);
}

void World::Detach(Object* object) {
    HierarchyChanged();
    std::erase(object->_parent ? object->_parent->_children : object->_scene->_roots, object);
}

void Object::SetScene(Scene* scene) {
    if (_scene == scene) return;
    _scene = scene;
    for (Object* child : _children) child->SetScene(scene);
}

void Object::SurviveSceneLoads() {
    auto& scenes = OpenScenes();
    // The survivors stay at the front, so the last opened scene remains the active one: {A}
    // becomes {Survivors, A}.
    if (scenes.empty() || scenes.front()->name != survivorsName)
        scenes.emplace(scenes.begin(), new Scene(std::string(survivorsName)));
    World::Detach(this);
    World::Attach(this, nullptr, scenes.front().get());
    PlaceChanged();
}

void Object::Destroy() { toDestroy.push_back(this); }

void Object::DestroyNow() {
    if (IsExpired()) return;
    if (_activeInHierarchy) {
        _activeSelf = false;
        World::Deactivate(this);
    }
    // Collected anew, because the disable hooks may have changed the subtree. Clearing _awake
    // gives a behaviour a single OnDestroy even when a hook destroys the same object again, and
    // none to one that never woke.
    size_t begin = walked.size();
    World::Collect(this);
    for (size_t i = begin, end = walked.size(); i < end; ++i)
        if (Behaviour* behaviour = walked[i]; behaviour && std::exchange(behaviour->_awake, false))
            Guard(behaviour, "OnDestroy", [&] { behaviour->OnDestroy(); });
    walked.resize(begin);
    if (IsExpired()) return;  // a destruction hook was faster
    World::Detach(this);
    World::Bury(this);
}

// References read as none from here on; the memory stays until the end of the frame.
void World::Bury(Object* object) {
    for (Behaviour* behaviour : object->_behaviours) behaviour->Expire();
    object->Expire();
    buried.push_back(object);
    for (Object* child : object->_children) Bury(child);
}

void World::Forget(Behaviour* behaviour) { toForget.push_back(behaviour); }

void World::DestroyPending() {
    // Hooks may destroy more: the lists grow while they are walked.
    for (size_t i = 0; i < toForget.size(); ++i) {
        Behaviour* behaviour = toForget[i];
        if (!behaviour) continue;
        behaviour->_enabled = false;
        UpdateRunning(behaviour);
        Routines::StopAll(behaviour);
        if (behaviour->_awake) Guard(behaviour, "OnDestroy", [&] { behaviour->OnDestroy(); });
        std::erase(behaviour->object->_behaviours, behaviour);
        if (behaviour->object->_rect == behaviour) behaviour->object->_rect = nullptr;
        behaviour->Expire();
        forgotten.push_back(behaviour);
    }
    toForget.clear();
    for (size_t i = 0; i < toDestroy.size(); ++i)
        if (Object* object = toDestroy[i]) object->DestroyNow();
    toDestroy.clear();
    // Deleted only after the hooks of both lists have run, as hooks and nested walks may still
    // hold plain pointers.
    for (size_t i = 0; i < buried.size(); ++i) delete buried[i];
    buried.clear();
    for (size_t i = 0; i < forgotten.size(); ++i) delete forgotten[i];
    forgotten.clear();
}

void World::RunStarts() {
    static size_t next = 0;  // a start hook may load a scene, whose starts then go on from here
    if (toStart.empty()) return;
    std::stable_sort(toStart.begin() + ptrdiff_t(next), toStart.end(), [](const auto& a, const auto& b) {
        return (a ? a->_class->order : 0) < (b ? b->_class->order : 0);
    });
    // With next at 2 of 5 entries, a nested call starts the other three and empties the list; back
    // here both next and the size are 0, so the loop ends.
    while (next < toStart.size()) {
        Behaviour* behaviour = toStart[next++];
        // The order of the tests matters: a behaviour that isn't running keeps _started unset, and
        // is listed again when it is next enabled.
        if (!behaviour || !behaviour->_running || std::exchange(behaviour->_started, true)) continue;
        Guard(behaviour, "Start", [&] { behaviour->Start(); });
    }
    toStart.clear();
    next = 0;
}

void World::FixedUpdate() {
    // Starts come before each phase, so a behaviour enabled during one phase has had its Start
    // before its first step in a later one.
    RunStarts();
    fixedUpdates.Run("FixedUpdate", [](Behaviour* behaviour) { behaviour->FixedUpdate(); });
}
void World::EarlyUpdate() {
    RunStarts();
    earlyUpdates.Run("Update", [](Behaviour* behaviour) { behaviour->Update(); });
}
void World::Update() {
    RunStarts();
    updates.Run("Update", [](Behaviour* behaviour) { behaviour->Update(); });
}
void World::LateUpdate() {
    RunStarts();
    lateUpdates.Run("LateUpdate", [](Behaviour* behaviour) { behaviour->LateUpdate(); });
}

// Reaches behaviours that are disabled or on inactive objects too, as long as they have been
// woken.
template <class Hook>
void World::TellAll(Hook hook) {
    size_t begin = walked.size();
    for (auto& scene : OpenScenes())
        for (Object* root : scene->_roots) Collect(root);
    for (size_t i = begin, end = walked.size(); i < end; ++i)
        if (Behaviour* behaviour = walked[i]; behaviour && behaviour->_awake)
            Guard(behaviour, "A notice", [&] { hook(behaviour); });
    walked.resize(begin);
}

void World::TellPause(bool paused) {
    TellAll([=](Behaviour* behaviour) { behaviour->OnPause(paused); });
}
void World::TellFocus(bool focused) {
    TellAll([=](Behaviour* behaviour) { behaviour->OnFocus(focused); });
}
void World::TellQuit() {
    TellAll([](Behaviour* behaviour) { behaviour->OnQuit(); });
}

// Kept outside OpenScenes, so Find, TellAll and the numbering of places pass these objects by.
Scene& World::Templates() {
    static Scene* templates = new Scene("Templates");
    return *templates;
}

Scene* World::OpenScene(std::string_view name) {
    auto* scene = OpenScenes().emplace_back(new Scene(std::string(name))).get();
    if (!ReadSceneFile(name, *scene)) {
        CloseScene(name);
        return nullptr;
    }
    // The roots are gathered first because hooks may change _roots, and woken in one call so that
    // the creation hooks of the whole scene precede its first enable hook.
    std::vector<Object*> waking;
    for (Object* root : scene->_roots) {
        root->_asleep = false;
        if (root->_activeSelf) waking.push_back(root);
    }
    Activate(waking.data(), waking.size());
    RunStarts();
    return scene;
}

void World::CloseScene(std::string_view name) {
    auto& scenes = OpenScenes();
    auto at = std::find_if(scenes.begin(), scenes.end(), [&](auto& scene) { return scene->name == name; });
    if (at == scenes.end()) return;
    Scene* scene = at->get();
    while (!scene->_roots.empty()) scene->_roots.back()->DestroyNow();
    // Looked up again by pointer: destruction hooks may have opened or closed scenes, and the
    // iterator would no longer be valid.
    std::erase_if(scenes, [&](auto& open) { return open.get() == scene; });
}

void World::RunSceneOperations() {
    for (size_t left = sceneTasks.size(); left-- > 0;) {  // what these ask for waits for the next frame
        if (sceneTasks.empty()) return;                   // a load at once has taken the rest
        // Taken out before it runs, since hooks may change the queue. Its flag is set even when
        // the scene couldn't be opened: it says that the operation is over, not that it succeeded.
        SceneTask task = std::move(sceneTasks.front());
        sceneTasks.pop_front();
        if (task.load)
            OpenScene(task.name);
        else
            CloseScene(task.name);
        *task.done = true;
    }
}

void World::Clear() {
    sceneTasks.clear();
    while (!OpenScenes().empty()) CloseScene(std::string(OpenScenes().back()->name));
    while (!Templates()._roots.empty()) Templates()._roots.back()->DestroyNow();
    DestroyPending();
    toStart.clear();
}

// Requests pending for this name run first, in their order. With an unload of A and a load of B
// queued, loading A closes the old A, marks that request as done and opens A again, while B stays
// queued.
Scene* Scenes::Load(std::string_view name) {
    for (size_t i = 0; i < sceneTasks.size();) {
        if (sceneTasks[i].name != name) {
            ++i;
            continue;
        }
        SceneTask task = std::move(sceneTasks[i]);
        sceneTasks.erase(sceneTasks.begin() + long(i));
        if (task.load)
            World::OpenScene(task.name);
        else
            World::CloseScene(task.name);
        *task.done = true;
    }
    return World::OpenScene(name);
}

SceneOperation Scenes::LoadAsync(std::string_view name) {
    SceneOperation operation;
    operation._done = std::make_shared<bool>(false);
    sceneTasks.push_back({true, std::string(name), operation._done});
    return operation;
}

SceneOperation Scenes::Unload(std::string_view name) {
    SceneOperation operation;
    operation._done = std::make_shared<bool>(false);
    sceneTasks.push_back({false, std::string(name), operation._done});
    return operation;
}

void Scenes::UnloadAll() {
    // Names are copied first, as CloseScene changes the list that would otherwise be walked.
    std::vector<std::string> names;
    for (auto& scene : OpenScenes())
        if (scene->name != survivorsName) names.push_back(scene->name);
    for (const std::string& name : names) World::CloseScene(name);
}

Scene* Scenes::Find(std::string_view name) {
    for (auto& scene : OpenScenes())
        if (scene->name == name) return scene.get();
    return nullptr;
}

Scene* Scenes::Active() { return OpenScenes().empty() ? nullptr : OpenScenes().back().get(); }

std::vector<Scene*> Scenes::All() {
    std::vector<Scene*> all;
    for (auto& scene : OpenScenes()) all.push_back(scene.get());
    return all;
}

namespace {
// Looks for the first segment at any depth; the rest of the path must lie below it. For
// "Hud/Score" the segment is "Hud" and FindChild gets "Score"; if that fails, the search goes on
// below and beside the object. An inactive object hides its whole subtree.
Object* FindBelow(const std::vector<Object*>& objects, std::string_view path) {
    std::string_view first = path.substr(0, path.find('/'));
    for (Object* object : objects) {
        if (!object->IsActive()) continue;
        if (object->name == first) {
            if (first.size() == path.size()) return object;
            Object* found = object->FindChild(path.substr(first.size() + 1));
            if (found && found->IsActive()) return found;
        }
        if (Object* found = FindBelow(object->Children(), path)) return found;
    }
    return nullptr;
}
}  // namespace

Object* Scenes::FindObject(std::string_view path) {
    for (Scene* scene : All())
        if (Object* found = FindBelow(scene->Roots(), path)) return found;
    return nullptr;
}
