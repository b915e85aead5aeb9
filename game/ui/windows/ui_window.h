#pragma once
#include "base/event.h"
#include "ui/binding/observable_behaviour.h"

// A window of the older kind: it opens by switching its object on. The views of ui/framework are what new
// screens are made of.
//
// A tweened one asks for its show and hide with events. Whoever performs them says so with
// SetIsTweening, and calls OnShowTweenCompleted or CloseInstantly at the end.
class UIWindow : public ObservableBehaviour {
public:
    using WindowEvent = Event<UIWindow*>;
    WindowEvent onShownEvent, onHiddenEvent;
    WindowEvent onTweenedShowEvent, onTweenedHideEvent;
    WindowEvent onShowTweenCompleted;

    bool IsStackable() const { return _isStackable; }
    bool IsFullscreen() const { return _isFullscreen; }
    bool IsTweened() const { return _isTweened; }
    void SetIsTweened(bool tweened) { _isTweened = tweened; }
    bool IsTweening() const { return _isTweening; }
    void SetIsTweening(bool tweening) { _isTweening = tweening; }

    virtual void Open();
    virtual void Close();
    virtual void OpenInstantly();
    virtual void CloseInstantly();
    virtual void OnBackButtonPress() { Close(); }
    virtual void OnShowTweenCompleted() { onShowTweenCompleted(this); }

private:
    bool _isStackable = true;    // the manager shows one of these at a time
    bool _isFullscreen = false;  // the manager tells when it covers the screen
    bool _isTweened = false, _isTweening = false;

    BOOST_DESCRIBE_CLASS(UIWindow, (ObservableBehaviour),
                         (IsStackable, IsFullscreen, IsTweened, SetIsTweened, IsTweening, SetIsTweening, Open,
                          Close, OpenInstantly, CloseInstantly, OnBackButtonPress, OnShowTweenCompleted),
                         (), (_isStackable, _isFullscreen, _isTweened))
};
