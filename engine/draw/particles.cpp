/*
 * Simulates small pictures in world space and draws them as sprites. Play starts a clock and emits
 * the burst; from then on Update ages and moves the particles, emits what the rate has earned, and
 * ends or restarts the play. Stopping sets the clock to -1 but lets Update carry on with the
 * particles that are left.
 */
#include "engine/draw/particles.h"
#include <cmath>
#include "base/math/trigonometry.h"
#include "base/register.h"
#include "engine/app/time.h"
#include "engine/draw/batch.h"
#include "engine/objects/object.h"

namespace {
// The game's own generators must not feel how many sparks were seen: both sides of a duel draw from them.
float Between(Vector2 range) {
    // One state for all systems. The shifts never turn a state other than 0 into 0, where it would
    // be stuck, so the seed must not be 0.
    static uint32_t state = 0x9e3779b9;
    state ^= state << 13;
    state ^= state >> 17;
    state ^= state << 5;
    // The upper 24 bits fit a float exactly, so the share runs from 0 to just below 1.
    return Lerp(range.x, range.y, float(state >> 8) / float(1 << 24));
}

// Turns counterclockwise: 0 gives (0, 1) and 90 gives (-1, 0).
Vector2 AtAngle(float degreesFromUp) {
    return {-float(SinDegrees(degreesFromUp)), float(CosDegrees(degreesFromUp))};
}

// Visits systems at any depth below the object, but not those on the object itself. The calls
// therefore pass false for withChildren; with true, deeper systems would be reached several times.
template <class Call>
void EachBelow(Object* object, Call call) {
    for (Object* child : object->Children()) {
        for (Behaviour* behaviour : child->Behaviours())
            if (auto* system = dynamic_cast<ParticleSystem*>(behaviour)) call(system);
        EachBelow(child, call);
    }
}
}  // namespace

void ParticleSystem::Play(bool withChildren) {
    _playedFor = 0;
    _owed = 0;
    // Room for the burst and what the rate adds within the longest lifetime: burst 10, rate 20 and
    // lifetime.y 0.5 make 21. It saves moving the vector about and is no limit.
    _particles.reserve(size_t(float(burst) + rate * lifetime.y) + 1);
    Emit(burst);
    if (withChildren) EachBelow(object, [](ParticleSystem* system) { system->Play(false); });
}

void ParticleSystem::Stop(bool withChildren) {
    _playedFor = -1;
    if (withChildren) EachBelow(object, [](ParticleSystem* system) { system->Stop(false); });
}

void ParticleSystem::Clear(bool withChildren) {
    _particles.clear();
    if (withChildren) EachBelow(object, [](ParticleSystem* system) { system->Clear(false); });
}

void ParticleSystem::Emit(int count) {
    const Matrix& place = object->ToWorld();
    float scale = Vector2(place.y).Length(), angle = object->Angle();
    for (; count > 0; --count) {
        // The root spreads the starts evenly over the disc: a quarter of them lie within half the
        // radius, as their share of the area demands. Without it they would crowd at the centre.
        Vector2 start = AtAngle(Between({0, 360})) * (radius * std::sqrt(Between({0, 1})));
        Vector2 direction = AtAngle(Between({-spread / 2, spread / 2}));
        _particles.push_back({place.Point(start), place.Direction(direction * Between(speed)), 0,
                              Between(lifetime), Between(startSize) * scale, angle + Between(startAngle),
                              Between(spin), _color});
    }
}

void ParticleSystem::OnEnable() {
    Drawable::OnEnable();
    if (playsOnEnable) Play(false);
}

// A pooled one starts afresh.
void ParticleSystem::OnDisable() {
    Drawable::OnDisable();
    Stop(false);
    Clear(false);
}

void ParticleSystem::Update() {
    float seconds = Time::Delta();
    // Ages and removes in one pass, before anything moves. Particles emitted further down start at
    // age 0 and first move in the next update.
    std::erase_if(_particles, [=](Particle& p) { return (p.age += seconds) >= p.lifetime; });
    for (Particle& p : _particles) {
        p.velocity.y -= gravity * seconds;
        p.position += p.velocity * seconds;
        p.angle += p.spin * seconds;
    }
    if (_playedFor < 0) return;
    _playedFor += seconds;
    _owed += rate * seconds;
    // Only whole particles are emitted and the fraction is kept: rate 10 with steps of 0.25
    // seconds earns 2.5, so 2 now, and 3 in the next step.
    int due = int(_owed);
    _owed -= float(due);
    Emit(due);
    if (_playedFor < duration) return;
    if (loops)
        Play(false);
    else
        _playedFor = -1;
}

void ParticleSystem::Draw(Batch& batch) {
    if (!sprite) return;
    // Makes the longer side 1, so that a particle's size is the length of that side: 200 by 100
    // becomes 1 by 0.5.
    Vector2 shape = sprite->size / std::max(sprite->size.x, sprite->size.y);
    for (const Particle& p : _particles) {
        float share = p.age / p.lifetime;
        float size = sizeOverLife.keys.empty() ? p.size : p.size * sizeOverLife.At(share);
        Vector2 up = AtAngle(p.angle) * size;
        // The first axis is up turned a quarter clockwise. Both axes have the length of size, so
        // the matrix scales as well as turns, and the area stays centred on the particle whatever
        // the sprite's pivot.
        Matrix place{{up.y, -up.x}, up, {}, p.position};
        Rect area{-shape.x / 2, -shape.y / 2, shape.x, shape.y};
        batch.AddSprite(*sprite, place, area, p.color * colorOverLife.At(share), material);
    }
}

REGISTER(ParticleSystem);
