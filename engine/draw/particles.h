#pragma once
#include <vector>
#include "engine/draw/drawable.h"
#include "engine/draw/sprite.h"
#include "engine/motion/curve.h"

// A burst or a stream of small pictures, set up in a template.
class ParticleSystem : public Drawable {
public:
    const Sprite* sprite = nullptr;
    int burst = 0;       // at the start of each play
    float rate = 0;      // a second, while it plays
    float duration = 1;  // seconds of a play
    bool loops = false, playsOnEnable = true;
    Vector2 lifetime{0.4f, 0.8f};  // seconds, from and to
    Vector2 speed{1, 3};           // world units a second
    Vector2 startSize{0.1f, 0.2f};
    Vector2 spin{-180, 180};  // degrees a second
    float spread = 360;       // degrees around its own up
    float radius = 0;         // of the disc they start in
    float gravity = 0;        // world units a second, every second, downwards
    Curve sizeOverLife;       // factor; 1 without keys
    Gradient colorOverLife;

    void Play(bool withChildren = true);
    void Stop(bool withChildren = true);  // those in the air live on
    void Clear(bool withChildren = true);
    void Emit(int count);
    bool IsAlive() const;

    void OnEnable() override;
    void Update() override;
    void Draw(Batch& batch) override;

private:
    struct Particle {
        Vector2 position, velocity;
        float age, lifetime, size, angle, spin;
    };
    std::vector<Particle> _particles;
    float _playedFor = -1, _owed = 0;

    BOOST_DESCRIBE_CLASS(ParticleSystem, (Drawable),
                         (sprite, burst, rate, duration, loops, playsOnEnable, lifetime, speed, startSize,
                          spin, spread, radius, gravity, sizeOverLife, colorOverLife),
                         (), ())
};
