#pragma once
#include <array>
#include <string_view>
#include "base/type.h"
#include "engine/motion/clip.h"
#include "engine/objects/object.h"

// A behaviour that must know when an animation has written its members.
class IAnimated {
public:
    virtual ~IAnimated() = default;
    virtual void OnAnimated() = 0;
};

// What a track changes, by its path from the animated object: "Face:SpriteRenderer._color.a" is the alpha of
// the child Face, "Body/Lid:angle" a place. Without a child it is the object itself. Objects have position,
// angles, angle, scale and active, relative to their parents, and on a canvas anchoredPosition and sizeDelta.
class AnimatedMember {
public:
    struct Value {
        std::array<float, 4> numbers{};
        const Sprite* sprite = nullptr;
    };

    // One that leads nowhere when there is no such member; the error is logged.
    static AnimatedMember Find(Object* root, std::string_view path);

    Value Read() const;
    void Write(const Value& value) const;
    Value At(const Clip::Track& track, float time) const;
    Value Blend(const Value& from, const Value& to, float share) const;

private:
    enum Own { Position, Angles, Scale, Active, AnchoredPosition, SizeDelta, None };
    Ref<Object> _object;
    Own _own = None;
    int _part = -1;  // of a place: x, y or z; -1 is all of them
    Ref<Behaviour> _behaviour;
    IAnimated* _animated = nullptr;  // the same behaviour
    char* _place = nullptr;          // in it
    const Type* _type = nullptr;

    bool FindOwn(std::string_view path);
    Vector3 ReadOwn() const;
    bool FindInBehaviour(std::string_view path);
    bool HoldsSteps() const;
};
