/*
 * Resolves a track's path once, so that reading and writing need no search by name. The result is
 * either a property of the object, reached through its getters and setters, or an address inside
 * one of its behaviours, whose bytes are copied directly. Find tries the first kind, then the
 * second. At computes a track's value at a time and Blend mixes two values, both in the form that
 * Write takes.
 */
#include "engine/motion/animated_member.h"
#include <algorithm>
#include <cmath>
#include <cstring>
#include "base/log.h"
#include "base/reflect/type_info.h"
#include "engine/ui/rect_transform.h"

namespace {
// Cuts off what stands before the separator; all of it when there is none.
std::string_view TakeUpTo(char separator, std::string_view& text) {
    // Without a separator find gives a huge number, which min turns into the whole length.
    // "Lid:angle" cut at the colon returns "Lid" and leaves "angle".
    size_t end = std::min(text.find(separator), text.size());
    std::string_view first = text.substr(0, end);
    text.remove_prefix(std::min(end + 1, text.size()));
    return first;
}

// The last key that has come, or the first.
template <class Key>
const Key& KeyAt(const std::vector<Key>& keys, float time) {
    // The keys must be sorted by time and not be empty. With keys at 0, 1 and 2, time 1 finds the
    // key at 2 and steps back to the one at 1.
    auto next = std::upper_bound(keys.begin(), keys.end(), time,
                                 [](float t, const Key& key) { return t < key.time; });
    return next == keys.begin() ? *next : next[-1];
}
}  // namespace

AnimatedMember AnimatedMember::Find(Object* root, std::string_view path) {
    AnimatedMember member;
    std::string_view rest = path, child;
    // Asked first, because TakeUpTo would otherwise take a path without a child for the child's
    // name.
    if (path.find(':') != path.npos) child = TakeUpTo(':', rest);
    member._object = child.empty() ? root : root->FindChild(child);
    if (member._object && (member.FindOwn(rest) || member.FindInBehaviour(rest))) return member;
    LogError("There is no member ", path, " to animate on ", root->Path());
    // Not the member itself, which a failed search may have left half filled.
    return {};
}

bool AnimatedMember::FindOwn(std::string_view path) {
    std::string_view name = TakeUpTo('.', path);
    if (name == "angle" && path.empty()) {
        _own = Angles;
        _part = 2;
        return true;
    }
    constexpr std::string_view names[] = {"position", "angles",           "scale",
                                          "active",   "anchoredPosition", "sizeDelta"};
    auto own = std::find(std::begin(names), std::end(names), name);
    // An empty path is found at 0 and so passes, leaving _part at -1 for the whole place. "xy"
    // would be found too, which is why longer paths are refused by their size.
    size_t part = std::string_view("xyz").find(path);
    if (own == std::end(names) || path.size() > 1 || part == path.npos) return false;
    // The names must stand in the order of the enum Own, since the index becomes its value.
    _own = Own(own - names);
    if (_own >= AnchoredPosition && !_object->Rect()) return false;
    if (!path.empty()) _part = int(part);
    return true;
}

bool AnimatedMember::FindInBehaviour(std::string_view path) {
    const ClassType* wanted = FindClass(TakeUpTo('.', path));
    if (!wanted) return false;
    for (Behaviour* behaviour : _object->Behaviours()) {
        const ClassType* found = FindClass(typeid(*behaviour));
        if (!found || !found->Is(*wanted)) continue;
        // Starts from the behaviour's actual class, not the one named in the path. The first
        // behaviour that fits decides: if it lacks the member, later ones are not tried.
        _type = found;
        // Offsets count from the start of the complete object, which a pointer to a base class
        // need not point at; the cast to void* finds it.
        _place = static_cast<char*>(dynamic_cast<void*>(behaviour));
        while (!path.empty()) {
            if (_type->kind != Type::Class) return false;
            const Member* member = static_cast<const ClassType*>(_type)->Find(TakeUpTo('.', path));
            if (!member) return false;
            // Offsets add up along the path: for "_color.a" first that of _color, then that of a
            // within it.
            _place += member->offset;
            _type = &member->type();
        }
        _behaviour = behaviour;
        _animated = dynamic_cast<IAnimated*>(behaviour);
        // Lets through only types that Read and Write can copy. A double, for one, is refused, as
        // its bytes would be taken for floats.
        switch (_type->kind) {
            case Type::Bool:
            case Type::Integer:
            case Type::Enumeration: return true;
            case Type::Float: return _type->size == sizeof(float);
            default:
                return _type == &TypeOf<Color>() || _type == &TypeOf<Vector2>() ||
                       _type == &TypeOf<Vector3>() || _type == &TypeOf<const Sprite*>();
        }
    }
    return false;
}

bool AnimatedMember::HoldsSteps() const {
    if (_own == Active) return true;
    return _own == None && _type && _type->kind != Type::Float && _type->kind != Type::Class;
}

Vector3 AnimatedMember::ReadOwn() const {
    // The callers deal with None and Active before, so the default is left for Scale.
    switch (_own) {
        case Position: return _object->LocalPosition();
        case Angles: return _object->LocalAngles();
        case AnchoredPosition: return _object->Rect()->AnchoredPosition();
        case SizeDelta: return _object->Rect()->SizeDelta();
        default: return _object->LocalScale();
    }
}

AnimatedMember::Value AnimatedMember::Read() const {
    Value value;
    auto& numbers = value.numbers;
    if (_own != None) {
        if (!_object) return value;
        if (_own == Active) {
            numbers[0] = _object->IsActiveSelf();
            return value;
        }
        Vector3 all = ReadOwn();
        numbers = {all.x, all.y, all.z};
        // A single part stands in numbers[0], where Write looks for it: an angle of 30 is read as
        // 0, 0, 30 and becomes 30, 0, 0.
        if (_part > 0) std::swap(numbers[0], numbers[size_t(_part)]);
    } else if (_behaviour) {
        if (_type->kind == Type::Named) {
            std::memcpy(&value.sprite, _place, sizeof value.sprite);
        } else if (_type->kind == Type::Float || _type->kind == Type::Class) {
            std::memcpy(numbers.data(), _place, _type->size);
        } else {
            int64_t number = 0;
            std::memcpy(&number, _place, _type->size);
            // Shifting up and back down spreads the sign: a byte of -1 arrives as 255, and 56 bits
            // each way make it -1 again.
            int unused = 64 - 8 * int(_type->size);  // the sign is in the last byte
            numbers[0] = float(number << unused >> unused);
        }
    }
    return value;
}

void AnimatedMember::Write(const Value& value) const {
    const auto& numbers = value.numbers;
    if (_own != None) {
        if (!_object) return;
        if (_own == Active) {
            // Switches only on a change, so writing the same value in every frame does not call
            // SetActive again.
            if (bool active = numbers[0] >= 0.5f; active != _object->IsActiveSelf())
                _object->SetActive(active);
            return;
        }
        auto place = [&](Vector3 all) -> Vector3 {
            // One part replaces only its own number, and the other two keep what the object has
            // now.
            if (_part < 0) return {numbers[0], numbers[1], numbers[2]};
            (_part == 0 ? all.x : _part == 1 ? all.y : all.z) = numbers[0];
            return all;
        };
        Vector3 all = place(ReadOwn());
        if (_own == Position) _object->SetLocalPosition(all);
        if (_own == Angles) _object->SetLocalAngles(all);
        if (_own == Scale) _object->SetLocalScale(all);
        if (_own == AnchoredPosition) _object->Rect()->SetAnchoredPosition(all);
        if (_own == SizeDelta) _object->Rect()->SetSizeDelta(all);
    } else if (_behaviour) {
        if (_type->kind == Type::Named) {
            std::memcpy(_place, &value.sprite, sizeof value.sprite);
        } else if (_type->kind == Type::Float || _type->kind == Type::Class) {
            std::memcpy(_place, numbers.data(), _type->size);
        } else {
            // Rounds to the nearest, 2.6 to 3, where a cast would cut it to 2. Only as many bytes
            // as the member has are copied.
            int64_t number = std::lround(numbers[0]);
            std::memcpy(_place, &number, _type->size);
        }
        // Comes after the copy, which went past any setter, so that the behaviour sees the new
        // value.
        if (_animated) _animated->OnAnimated();
    }
}

AnimatedMember::Value AnimatedMember::At(const Clip::Track& track, float time) const {
    Value value;
    if (!track.sprites.empty()) {
        value.sprite = KeyAt(track.sprites, time).sprite;
    } else if (!track.colors.empty()) {
        Color color = ValueAt(track.colors, time);
        value.numbers = {color.r, color.g, color.b, color.a};
    } else if (!track.keys.empty()) {
        // Fills all four numbers, so one key value serves a single part as well as a whole place:
        // 2 on "scale" sets x, y and z to 2.
        value.numbers.fill(HoldsSteps() ? KeyAt(track.keys, time).value : ValueAt(track.keys, time));
    }
    return value;
}

AnimatedMember::Value AnimatedMember::Blend(const Value& from, const Value& to, float share) const {
    // Steps have nothing between them and take the new value at once, even at share 0. Numbers
    // going from 0 to 10 stand at 2.5 for a share of 0.25.
    if (share >= 1 || HoldsSteps()) return to;
    Value value;
    for (size_t i = 0; i < 4; ++i) value.numbers[i] = Lerp(from.numbers[i], to.numbers[i], share);
    return value;
}
