#pragma once
#include "engine/draw/sprite_renderer.h"
#include "engine/objects/behaviour.h"

class PlayerController;

// The barrier that closes before a side's edge while its shield is up: two walls that meet in the middle.
class ShieldWall : public Behaviour {
public:
    void Awake() override;
    void CloseShieldWall();
    void OpenShieldWall();

private:
    Ref<SpriteRenderer> _leftWall, _rightWall;
    float _animationTime = 0.3f;  // seconds
    bool _isClosed = false;       // has finished closing

    void OnTurnEnded(PlayerController* player);
    Routine Animate(Vector2 end, bool isClosed);

    BOOST_DESCRIBE_CLASS(ShieldWall, (Behaviour), (), (), (_leftWall, _rightWall, _animationTime))
};
