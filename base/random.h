#pragma once
#include <cstdint>
#include "base/math/vector.h"

// A seeded generator: equal seeds give equal numbers on every machine, neighbouring seeds unrelated ones.
// Both sides of a duel draw from it in the same order, so every call uses exactly one draw.
class Random {
public:
    explicit Random(int32_t seed);
    int32_t Next();                            // 0 to the largest int32 - 1
    int32_t Next(int32_t end);                 // 0 to end - 1
    int32_t Next(int32_t begin, int32_t end);  // without end; begin when both are equal
    double NextDouble();                       // 0 to below 1

private:
    uint64_t _state;
    uint64_t Draw();
};

// For looks, bots and names: everything that needs no agreement.
class SharedRandom {
public:
    static void Seed(int32_t seed);                    // starts from the clock
    static int32_t Range(int32_t begin, int32_t end);  // without end; begin when both are equal
    static float Range(float begin, float end);        // end may come up
    static float Value() { return Range(0.0f, 1.0f); }
    static Vector2 InsideCircle();  // of radius 1
    static Vector3 InsideSphere();
};
