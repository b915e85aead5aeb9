/*
 * Keeps an object's links in the hierarchy, its activity and its place. Changes of activity end in
 * UpdateActive, which calls World only when the outcome differs from the present state. Changes of
 * place only mark the object and those below it; ToWorld works the matrix out when it is next
 * asked for.
 */
#include "engine/objects/object.h"
#include <algorithm>
#include "base/log.h"
#include "engine/objects/world.h"
#include "engine/physics/collider.h"
#include "engine/ui/rect_transform.h"

Object* Object::Create(std::string name, Object* parent, Scene* scene) {
    Object* object = CreateAsleep(std::move(name), parent, scene);
    object->Wake();
    return object;
}

Object* Object::CreateAsleep(std::string name, Object* parent, Scene* scene) {
    auto* object = new Object;
    object->name = std::move(name);
    object->_asleep = true;
    World::Attach(object, parent, parent ? parent->_scene : scene);
    return object;
}

void Object::Wake() {
    _asleep = false;
    UpdateActive();
}

// Behaviours go with their object, but children don't: whoever deletes an object has to see to
// them.
Object::~Object() {
    for (Behaviour* behaviour : _behaviours) delete behaviour;
}

void Object::Destroy(Behaviour* behaviour) { World::Forget(behaviour); }

void Object::SetActive(bool active) {
    _activeSelf = active;
    UpdateActive();
}

// Under an inactive parent, SetActive(true) changes only the object's own flag; MarkActive reads
// it when the parent is marked active.
void Object::UpdateActive() {
    bool active =
        _activeSelf && !_asleep && _scene != &World::Templates() && (!_parent || _parent->_activeInHierarchy);
    if (active == _activeInHierarchy) return;
    if (active) {
        Object* self = this;
        World::Activate(&self, 1);
    } else {
        World::Deactivate(this);
    }
}

void Object::MarkActive(bool active) {
    _activeInHierarchy = active;
    for (Object* child : _children) child->MarkActive(active && child->_activeSelf && !child->_asleep);
}

void Object::SetParent(Object* parent, bool keepWorldPose) {
    // Begins with the new parent itself, so an object can't become its own parent either.
    for (Object* above = parent; above; above = above->_parent)
        if (above == this) return LogError("An object can't become its own descendant's child: ", Path());
    // Read before detaching, while the old parent still counts.
    Vector3 position = Position(), scale = Scale();
    float angle = Angle();
    World::Detach(this);
    World::Attach(this, parent, parent ? parent->_scene : _scene);
    // Needed even if the local values stay, because they now count from another parent.
    PlaceChanged();
    if (keepWorldPose) {
        // A world scale of 6 under a parent of scale 2 becomes a local 3. Where the parent's scale
        // is 0, the world value is taken as it is.
        Vector3 outer = parent ? parent->Scale() : Vector3{1, 1, 1};
        auto divide = [](float a, float b) { return b != 0 ? a / b : a; };
        _scale = {divide(scale.x, outer.x), divide(scale.y, outer.y), divide(scale.z, outer.z)};
        SetAngle(angle);
        SetPosition(position);
    }
    if (_rect) _rect->Reshape(keepWorldPose);
    UpdateActive();
}

int Object::SiblingIndex() const {
    const auto& siblings = _parent ? _parent->_children : _scene->Roots();
    return int(std::find(siblings.begin(), siblings.end(), this) - siblings.begin());
}

// The index counts without the object itself: in A, B, C, moving A to 1 gives B, A, C. Values out
// of range go to the nearest end.
void Object::SetSiblingIndex(int index) {
    auto& siblings = _parent ? _parent->_children : _scene->_roots;
    std::erase(siblings, this);
    siblings.insert(siblings.begin() + std::clamp(index, 0, int(siblings.size())), this);
    World::HierarchyChanged();
}

Object* Object::FindChild(std::string_view path) const {
    std::string_view first = path.substr(0, path.find('/'));
    for (Object* child : _children) {
        if (child->name != first) continue;
        if (first.size() == path.size()) return child;
        // Siblings may share a name: if the rest of the path isn't below this one, the search goes
        // on with the next.
        if (Object* found = child->FindChild(path.substr(first.size() + 1))) return found;
    }
    return nullptr;
}

std::string Object::Path() const { return _parent ? _parent->Path() + "/" + name : name; }

void Object::SetLocalPosition(Vector3 position) {
    _position = position;
    PlaceChanged();
}

void Object::SetLocalAngles(Vector3 degrees) {
    _angles = degrees;
    PlaceChanged();
}

void Object::SetLocalScale(Vector3 scale) {
    _scale = scale;
    PlaceChanged();
}

// Angles are added without wrapping: 90 under a parent at 300 gives 390.
float Object::Angle() const { return _parent ? _parent->Angle() + _angles.z : _angles.z; }
Vector3 Object::Scale() const { return _parent ? _parent->Scale() * _scale : _scale; }
void Object::SetPosition(Vector3 position) {
    SetLocalPosition(_parent ? _parent->ToLocal(position) : position);
}
void Object::SetAngle(float degrees) { SetLocalAngle(_parent ? degrees - _parent->Angle() : degrees); }

// A changed parent always has changed children, so an object that is already marked needs no second walk.
void Object::PlaceChanged() {
    if (_placeChanged) return;
    _placeChanged = true;
    if (_colliders) _colliders->ObjectMoved();
    for (Object* child : _children) child->PlaceChanged();
}

const Matrix& Object::ToWorld() const {
    if (_placeChanged) {
        const Matrix before = _toWorld;
        _toWorld = Matrix::From(_position, _angles, _scale);
        // This brings the parent up to date first, so no object is left unmarked below a marked
        // one, which is what PlaceChanged relies on when it stops early.
        if (_parent) _toWorld = _parent->ToWorld() * _toWorld;
        _placeChanged = false;
        if (_toWorld != before) ++_placeVersion;  // many are put again and again where they are
    }
    return _toWorld;
}

// The number rises only when the matrix is worked out, so that comes first. Moving away and back
// between two calls leaves it as it was.
uint32_t Object::PlaceVersion() const {
    ToWorld();
    return _placeVersion;
}
