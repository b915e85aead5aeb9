#include "base/random.h"
#include <chrono>
#include <limits>
#include <stdexcept>

namespace {
// Every bit of the result depends on every bit of the value. Sebastiano Vigna's SplitMix64.
uint64_t Mix(uint64_t value) {
    value = (value ^ (value >> 30)) * 0xbf58476d1ce4e5b9;
    value = (value ^ (value >> 27)) * 0x94d049bb133111eb;
    return value ^ (value >> 31);
}
constexpr uint64_t stride = 0x9e3779b97f4a7c15;

Random& Shared() {
    static Random random(int32_t(std::chrono::system_clock::now().time_since_epoch().count() / 1000));
    return random;
}
}  // namespace

// Mixed once already, or the seeds 0 and -1 would give one sequence that begins at different places.
Random::Random(int32_t seed) : _state(Mix(uint64_t(uint32_t(seed)) + stride)) {}

uint64_t Random::Draw() { return Mix(_state += stride); }

int32_t Random::Next() { return Next(0, std::numeric_limits<int32_t>::max()); }

int32_t Random::Next(int32_t end) { return Next(0, end); }

// The upper half of draw x count: no division, and a bias below 1 in 4 billion.
int32_t Random::Next(int32_t begin, int32_t end) {
    if (begin > end)
        throw std::out_of_range("A random number was asked from a range that ends before it begins");
    uint64_t count = uint64_t(int64_t(end) - begin);
    auto drawn = uint64_t((static_cast<unsigned __int128>(Draw()) * count) >> 64);
    return int32_t(begin + int64_t(drawn));
}

double Random::NextDouble() { return double(Draw() >> 11) * 0x1p-53; }

void SharedRandom::Seed(int32_t seed) { Shared() = Random(seed); }

int32_t SharedRandom::Range(int32_t begin, int32_t end) { return Shared().Next(begin, end); }

float SharedRandom::Range(float begin, float end) {
    constexpr int32_t steps = 1 << 24;  // as many as a float can tell apart
    double part = double(Shared().Next(steps + 1)) / steps;
    return float(begin + (double(end) - begin) * part);
}

Vector2 SharedRandom::InsideCircle() {
    while (true) {
        Vector2 point{Range(-1.0f, 1.0f), Range(-1.0f, 1.0f)};
        if (point.SquaredLength() <= 1) return point;
    }
}

Vector3 SharedRandom::InsideSphere() {
    while (true) {
        Vector3 point{Range(-1.0f, 1.0f), Range(-1.0f, 1.0f), Range(-1.0f, 1.0f)};
        if (point.x * point.x + point.y * point.y + point.z * point.z <= 1) return point;
    }
}
