#pragma once
#include "base/describe.h"
#include "base/math/vector.h"
#include "engine/motion/curve.h"
#include "engine/objects/behaviour.h"

class GameplayController;
class PlayerController;
class Text;

// The number beside a launcher: how many balls the next volley has, and how many of a running one are still
// to come. A small label tells what a side won or lost since its last turn.
class AvailableBallsText : public Behaviour {
public:
    void Awake() override;
    void OnEnable() override;
    void Start() override;

    void UpdateCount(int count);
    void Show();
    void Hide();
    void Reset();  // shows the next volley, extra balls included

private:
    Ref<Text> _text;
    Ref<PlayerController> _player;
    Vector3 _originalScale;
    float _animationVelocity = 0.4f;  // scale a second
    bool _isHidden = false;
    int _lastCount = 0;
    RoutineHandle _scaling;
    Ref<Text> _plusXText;
    float _plusXTime = 1.6f;  // seconds
    Curve _plusXFadeAnimationCurve;
    Color _addColor, _removeColor;

    void OnGameStarted(GameplayController* controller);
    void OnTurnChanged(GameplayController* controller);
    void ShootHandlerBallFired(int ballsToShoot, PlayerController* player);
    void OnRemoveBall(PlayerController* player, int change);
    void ShowChange(int change);
    Routine ScaleTo(Vector3 scale, bool afterVolley);

    BOOST_DESCRIBE_CLASS(AvailableBallsText, (Behaviour), (), (),
                         (_animationVelocity, _plusXText, _plusXTime, _plusXFadeAnimationCurve, _addColor,
                          _removeColor))
};
