#pragma once
#include <vector>
#include "base/describe.h"
#include "base/math/vector.h"

// A line drawn by a designer: smooth between its keys, flat or repeating outside them.
struct Curve {
    struct Key {
        float time = 0, value = 0;
        float slopeIn = 0, slopeOut = 0;       // value per time, before and after the key
        static constexpr bool isTuple = true;  // [time, value, slopeIn, slopeOut] in files
        BOOST_DESCRIBE_CLASS(Key, (), (time, value, slopeIn, slopeOut), (), ())
    };
    std::vector<Key> keys;  // by time
    bool repeats = false;

    float At(float time) const;  // 0 without keys
    BOOST_DESCRIBE_CLASS(Curve, (), (keys, repeats), (), ())
};

struct Gradient {
    struct Key {
        float time = 0;
        Color color;
        static constexpr bool isTuple = true;  // [0.5, "#ff8800"]
        BOOST_DESCRIBE_CLASS(Key, (), (time, color), (), ())
    };
    std::vector<Key> keys;  // by time, 0 to 1

    Color At(float time) const;  // white without keys
    BOOST_DESCRIBE_CLASS(Gradient, (), (keys), (), ())
};

// The same for plain lists of keys.
float ValueAt(const std::vector<Curve::Key>& keys, float time);
Color ValueAt(const std::vector<Gradient::Key>& keys, float time);
