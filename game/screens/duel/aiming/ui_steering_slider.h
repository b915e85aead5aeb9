#pragma once
#include "base/event.h"
#include "engine/motion/tween.h"
#include "engine/objects/behaviour.h"
#include "engine/ui/pointer_events.h"

class CanvasGroup;
class GameplayController;
class PlayerController;
class RectTransform;
class Slider;
class UICancelShot;

// The second way to aim: slide, and let go to fire. A finger that strays far from it takes the aim back.
// Put it after the Slider on its object, or it reads that one's value a step too early.
class UISteeringSlider : public Behaviour,
                         public IPointerDownHandler,
                         public IPointerUpHandler,
                         public IDragHandler {
public:
    Event<> onStartedAiming;
    Event<bool> onChangedVisibility, onChangedDragState;

    void Awake() override;
    void OnDisable() override;
    void OnFocus(bool isFocused) override;
    void OnPointerDown(PointerEventData* event) override;
    void OnPointerUp(PointerEventData* event) override;
    void OnDrag(PointerEventData* event) override;

    bool IsAiming() const { return _isAiming; }
    bool IsActive() const { return _isActive && _player; }  // from the start of the player's turn to his shot
    bool IsVisible() const { return _isVisible; }
    void SetIsVisible(bool isVisible);  // the player's choice: it is kept
    void ChangeSliderVisibility() { SetIsVisible(!_isVisible); }

private:
    float _slideToMidTime = 0.3f;  // seconds
    Ref<RectTransform> _container;
    bool _animateOnTurnChange = true;
    Ref<CanvasGroup> _canvasGroup;
    Ref<UICancelShot> _cancelShot;

    Ref<Slider> _slider;
    Ref<PlayerController> _player;
    Ref<PointerEventData> _finger;  // that aims
    bool _isAiming = false, _isActive = false, _isVisible = true;
    Vector2 _initAnchorPosition;
    Tween _slide, _returnToMiddle, _bouncyAnimation;
    bool _canPlayBouncyAnimation = true;
    int _shotsCount = 1;
    double _focusedAt = -1;  // seconds since the start

    void OnGameStarted(GameplayController* controller);
    void OnGameEnded(GameplayController* controller);
    void OnTurnStarted(PlayerController* player);
    void OnTurnEnded(PlayerController* player);
    void SetIsActive(bool isActive);
    void SetDragState(bool isDragging);
    void AimByHandle();
    void SlideTo(Vector2 position, float seconds);
    void StopBouncing();
    void CountTutorialTouch();

    BOOST_DESCRIBE_CLASS(UISteeringSlider, (Behaviour), (), (),
                         (_slideToMidTime, _container, _animateOnTurnChange, _canvasGroup, _cancelShot))
};
