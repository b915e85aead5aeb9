#pragma once
#include <vector>
#include "engine/draw/sprite_renderer.h"
#include "engine/motion/curve.h"
#include "engine/objects/behaviour.h"

// Plays through a row of sprites, from the place where it stands to another one; both are shares from 0 to 1.
class BrickAnimation : public Behaviour {
public:
    void Start() override;
    void Update() override;

    void Play(float end);
    void Reset();

private:
    Curve _animationCurve;
    float _desiredTime = 0;
    std::vector<const Sprite*> _sprites;
    float _playbackSpeed = 1;  // shares of the way a second
    Ref<SpriteRenderer> _spriteRenderer;
    float _currentTime = 0, _animationStartTime = 0, _animationEndTime = 0, _animationProgress = 0;
    bool _playing = false;

    Routine PlayLater();
    void ShowSprite();

    BOOST_DESCRIBE_CLASS(BrickAnimation, (Behaviour), (Play, Reset), (),
                         (_animationCurve, _desiredTime, _sprites, _playbackSpeed, _spriteRenderer))
};

// Shows how broken a brick is, in one of several ways to break.
class BrickAnimation2 : public Behaviour {
public:
    struct Animation {
        std::vector<const Sprite*> sprites;  // from whole to broken
        BOOST_DESCRIBE_CLASS(Animation, (), (sprites), (), ())
    };

    void Initialize();  // picks a way, and one of four turns
    void UpdateSprite(float health);
    void SetColor(Color color) { _spriteRenderer->SetColor(color); }

private:
    std::vector<Animation> _animations;
    Ref<SpriteRenderer> _spriteRenderer;
    const Animation* _animation = nullptr;

    BOOST_DESCRIBE_CLASS(BrickAnimation2, (Behaviour), (Initialize, UpdateSprite, SetColor), (),
                         (_animations, _spriteRenderer))
};
