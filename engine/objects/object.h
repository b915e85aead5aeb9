#pragma once
#include <memory>
#include <string>
#include <string_view>
#include <vector>
#include "base/math/matrix.h"
#include "base/math/vector.h"
#include "engine/objects/behaviour.h"

class Collider;
class RectTransform;
class Scene;

// One thing in a scene: a name, a place, children, and the behaviours that make it what it is.
// Objects belong to their scene. Hold them as Ref<Object>.
class Object final : public Referable {
public:
    std::string name;
    std::string tag;
    int layer = 0;  // see engine/objects/layers.h

    // Without a parent it becomes a root of the scene, or of the active scene.
    static Object* Create(std::string name, Object* parent = nullptr, Scene* scene = nullptr);
    // Asleep until Wake: give it behaviours, children and members first, and their hooks then find all in
    // place.
    static Object* CreateAsleep(std::string name, Object* parent = nullptr, Scene* scene = nullptr);
    void Wake();

    // A copy with all children. What scenes may set comes along, references inside the copied part lead into
    // the copy; running things (routines, tweens, listeners) stay behind. Works on templates and on live
    // objects.
    Object* Copy(Object* parent = nullptr) const;
    Object* Copy(Vector3 position, float angle, Object* parent = nullptr) const;  // a place in the world
    Object* CopyAsleep(Object* parent = nullptr, Scene* scene = nullptr) const;   // until Wake

    void Destroy();                             // at the end of this frame; until then it lives on
    void DestroyNow();                          // with all children; references read as none at once
    static void Destroy(Behaviour* behaviour);  // one behaviour alone, at the end of this frame

    bool IsActive() const { return _activeInHierarchy; }
    bool IsActiveSelf() const { return _activeSelf; }
    void SetActive(bool active);

    // Behaviours. T may be an interface. Several of one class come in the order added.
    template <class T>
    T* Add() {
        return static_cast<T*>(Add(BehaviourClassOf<T>()));
    }
    template <class T>
    T* Get() const;
    template <class T>
    T* GetOrAdd();
    template <class T>
    std::vector<T*> GetAll() const;
    template <class T>
    T* FindInParents() const;  // begins with the object itself
    template <class T>
    T* FindInChildren(bool includeInactive = false) const;  // too; in hierarchy order
    template <class T>
    std::vector<T*> FindAllInChildren(bool includeInactive = false) const;
    Behaviour* Add(const BehaviourClass& behaviourClass);
    const std::vector<Behaviour*>& Behaviours() const { return _behaviours; }
    RectTransform* Rect() const { return _rect; }  // its place on a canvas; none in the world

    // Hierarchy.
    Object* Parent() const { return _parent; }
    void SetParent(Object* parent, bool keepWorldPose = true);
    const std::vector<Object*>& Children() const { return _children; }
    int SiblingIndex() const;
    void SetSiblingIndex(int index);                 // the last sibling of a canvas is drawn on top
    uint32_t HierarchyPlace() const;                 // rises in hierarchy order, through all scenes
    Object* FindChild(std::string_view path) const;  // "A/B", from the children down
    std::string Path() const;                        // "Root/Parent/Name"
    Scene* GetScene() const { return _scene; }
    void SurviveSceneLoads();

    // Place. "Local" is relative to the parent; the rest is in the world.
    Vector3 LocalPosition() const { return _position; }
    Vector3 LocalAngles() const { return _angles; }  // degrees about x, y and z
    float LocalAngle() const { return _angles.z; }
    Vector3 LocalScale() const { return _scale; }
    void SetLocalPosition(Vector3 position);
    void SetLocalAngles(Vector3 degrees);
    void SetLocalAngle(float degrees) { SetLocalAngles({_angles.x, _angles.y, degrees}); }
    void SetLocalScale(Vector3 scale);
    Vector3 Position() const { return ToWorld().origin; }
    float Angle() const;  // about the view axis
    Vector3 Scale() const;
    void SetPosition(Vector3 position);
    void SetAngle(float degrees);
    const Matrix& ToWorld() const;
    Vector3 ToLocal(Vector3 worldPoint) const { return ToWorld().Inverse().Point(worldPoint); }
    Vector3 Right() const { return ToWorld().x; }
    Vector3 Up() const { return ToWorld().y; }
    uint32_t PlaceVersion() const;  // changes with the place in the world

private:
    friend class Collider;
    friend class World;
    Object() = default;
    ~Object() override;

    Scene* _scene = nullptr;
    Object* _parent = nullptr;
    std::vector<Object*> _children;
    std::vector<Behaviour*> _behaviours;
    Vector3 _position, _angles, _scale{1, 1, 1};
    mutable Matrix _toWorld;
    mutable uint32_t _placeVersion = 0;
    uint32_t _hierarchyPlace = 0;
    mutable bool _placeChanged = true;
    RectTransform* _rect = nullptr;
    Collider* _colliders = nullptr;  // the enabled ones: they are told when the place changes
    bool _activeSelf = true;
    bool _activeInHierarchy = false;
    bool _asleep = false;  // a template, or a part still being built: neither it nor its children run hooks

    struct CopyWork;
    Object* CopyPart(CopyWork& work) const;
    void PlaceChanged();
    void SetScene(Scene* scene);
    void UpdateActive();
    void MarkActive(bool active);
};

template <class T>
T* Object::Get() const {
    for (Behaviour* behaviour : _behaviours)
        if (T* found = dynamic_cast<T*>(behaviour)) return found;
    return nullptr;
}

template <class T>
T* Object::GetOrAdd() {
    T* found = Get<T>();
    return found ? found : Add<T>();
}

template <class T>
std::vector<T*> Object::GetAll() const {
    std::vector<T*> all;
    for (Behaviour* behaviour : _behaviours)
        if (T* found = dynamic_cast<T*>(behaviour)) all.push_back(found);
    return all;
}

template <class T>
T* Object::FindInParents() const {
    for (const Object* at = this; at; at = at->_parent)
        if (T* found = at->Get<T>()) return found;
    return nullptr;
}

template <class T>
T* Object::FindInChildren(bool includeInactive) const {
    if (!includeInactive && !_activeInHierarchy) return nullptr;
    if (T* found = Get<T>()) return found;
    for (Object* child : _children)
        if (T* found = child->FindInChildren<T>(includeInactive)) return found;
    return nullptr;
}

template <class T>
std::vector<T*> Object::FindAllInChildren(bool includeInactive) const {
    std::vector<T*> all;
    if (!includeInactive && !_activeInHierarchy) return all;
    all = GetAll<T>();
    for (Object* child : _children)
        for (T* found : child->FindAllInChildren<T>(includeInactive)) all.push_back(found);
    return all;
}

template <class T>
T* Behaviour::Get() const {
    return object->Get<T>();
}
template <class T>
T* Behaviour::GetOrAdd() {
    return object->GetOrAdd<T>();
}
template <class T>
T* Behaviour::FindInParents() const {
    return object->FindInParents<T>();
}
template <class T>
T* Behaviour::FindInChildren(bool includeInactive) const {
    return object->FindInChildren<T>(includeInactive);
}
template <class T>
std::vector<T*> Behaviour::FindAllInChildren(bool includeInactive) const {
    return object->FindAllInChildren<T>(includeInactive);
}
