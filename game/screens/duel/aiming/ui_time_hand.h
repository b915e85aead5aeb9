#pragma once
#include "base/math/vector.h"
#include "engine/objects/behaviour.h"

class AimingGuide;
class GameplayController;
class Image;
class PlayerController;
class UISteeringSlider;

// A hand that shows an idle player how to aim: along the slider, or by a pull on the board when that is
// hidden.
class UITimeHand : public Behaviour {
public:
    // World units: how far the fingertip is above the hand's place, and goes to either side.
    static constexpr float HandOffsetY = 1.35f, TargetPosX = 3;

    void Awake() override;
    void Start() override { HideHand(); }
    void LateUpdate() override;

    void ShowHand(bool isSliderVisible);
    void HideHand();

private:
    Ref<UISteeringSlider> _steeringSlider;
    Ref<Image> _handImage;
    Ref<AimingGuide> _aimingGuide;
    RoutineHandle _animation;
    Vector2 _offset;  // from the slider's middle, in world units

    void OnGameStarted(GameplayController* controller);
    void OnGameEnded(GameplayController* controller);
    void OnTimer(PlayerController* player, float left, float total);
    Routine Animate(bool isSliderVisible);
    Routine Fade(float from, float to);
    Routine SlideTo(Vector2 goal);

    BOOST_DESCRIBE_CLASS(UITimeHand, (Behaviour), (), (), (_steeringSlider))
};
