#pragma once
#include <optional>
#include "base/describe.h"
#include "base/math/vector.h"
#include "engine/objects/behaviour.h"

class Ball;
class BallItem;
class PlayerController;

// The ball that waits at the launcher, and the model of all balls of a volley.
class MainBall : public Behaviour {
public:
    void Awake() override;
    void Update() override;

    void SetBall(class BallItem* item, std::optional<int> ballCount);
    void SetDefaultBall();
    void SetStartingPosition(Vector3 localPosition);
    void Show();
    void Hide();
    void Reset() { Show(); }
    class Ball* Ball() const {
        return _ball;
    }
    class BallItem* BallItem() const {
        return _ballItem;
    }

private:
    Ref<PlayerController> _player;
    Ref<class Ball> _ball;
    Ref<class BallItem> _ballItem;  // of the catalogue
    Vector3 _originalPosition;

    BOOST_DESCRIBE_CLASS(MainBall, (Behaviour), (), (), (_player, _ball))
};
