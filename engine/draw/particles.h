#pragma once
#include <vector>
#include "engine/draw/drawable.h"
#include "engine/draw/material.h"
#include "engine/draw/sprite.h"
#include "engine/motion/curve.h"

// A burst or a stream of small pictures, set up in a template. They fly on where they are when the object
// moves; its scale counts for those that start.
class ParticleSystem : public Drawable {
public:
    const Sprite* sprite = nullptr;
    Ref<Material> material;
    int burst = 0;       // at the start of each play, and of each loop
    float rate = 0;      // a second, while it plays
    float duration = 1;  // seconds of a play
    bool loops = false, playsOnEnable = true;
    Vector2 lifetime{0.4f, 0.8f};  // seconds, from and to
    Vector2 speed{1, 3};           // world units a second
    Vector2 startSize{0.1f, 0.2f};
    Vector2 startAngle;       // degrees
    Vector2 spin{-180, 180};  // degrees a second
    float spread = 360;       // degrees around its own up
    float radius = 0;         // of the disc they start in
    float gravity = 0;        // world units a second, every second, downwards
    Curve sizeOverLife;       // factor; 1 without keys
    Gradient colorOverLife;

    void Play(bool withChildren = true);
    void Stop(bool withChildren = true);  // those in the air live on
    void Clear(bool withChildren = true);
    void Emit(int count);  // in the present colour
    bool IsAlive() const { return _playedFor >= 0 || !_particles.empty(); }

    void OnEnable() override;
    void OnDisable() override;
    void Update() override;
    void Draw(Batch& batch) override;

private:
    struct Particle {
        Vector2 position, velocity;
        float age, lifetime, size, angle, spin;
        Color color;
    };
    std::vector<Particle> _particles;
    float _playedFor = -1;  // seconds; -1 when it doesn't play
    float _owed = 0;        // particles that the rate has earned

    BOOST_DESCRIBE_CLASS(ParticleSystem, (Drawable),
                         (sprite, material, burst, rate, duration, loops, playsOnEnable, lifetime, speed,
                          startSize, startAngle, spin, spread, radius, gravity, sizeOverLife, colorOverLife),
                         (), ())
};
