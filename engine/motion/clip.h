#pragma once
#include <string>
#include <vector>
#include "base/describe.h"
#include "engine/draw/sprite.h"
#include "engine/motion/curve.h"

// A short animation drawn by a designer: how members of an object and its children change, and which methods
// are called on the way.
struct Clip {
    struct SpriteKey {
        float time = 0;
        const Sprite* sprite = nullptr;
        static constexpr bool isTuple = true;
        BOOST_DESCRIBE_CLASS(SpriteKey, (), (time, sprite), (), ())
    };
    struct Track {
        std::string member;            // "Face:SpriteRenderer._color.a": see animated_member.h
        std::vector<Curve::Key> keys;  // numbers; flags and whole numbers hold theirs up to the next key,
        std::vector<Gradient::Key> colors;  // or colours,
        std::vector<SpriteKey> sprites;     // or sprites
        BOOST_DESCRIBE_CLASS(Track, (), (member, keys, colors, sprites), (), ())
    };
    // Calls a method on the animated object, or else on its nearest ancestor that has one of this name.
    struct Call {
        float time = 0;
        std::string method;
        static constexpr bool isTuple = true;
        BOOST_DESCRIBE_CLASS(Call, (), (time, method), (), ())
    };

    std::string name;
    float length = 0;  // seconds; 0 lasts up to the last key or call
    bool loops = false;
    std::vector<Track> tracks;
    std::vector<Call> calls;  // by time

    float Length() const;
    BOOST_DESCRIBE_CLASS(Clip, (), (name, length, loops, tracks, calls), (), ())
};
