#pragma once
#include "base/describe.h"
#include "engine/objects/behaviour.h"

class Collider;
class ParticleSystem;
class Text;

// A brick behind the game's title: counts down at every hit, bursts, and comes back after a while.
class TitleBrick : public Behaviour {
public:
    void Start() override;
    void Hit();

private:
    int _life = 5;
    Ref<Object> _look;
    Ref<Text> _label;
    Ref<ParticleSystem> _burst;
    Ref<Collider> _collider;
    int _left = 0;

    Routine ComeBack();

    BOOST_DESCRIBE_CLASS(TitleBrick, (Behaviour), (), (), (_life, _look, _label, _burst, _collider))
};
