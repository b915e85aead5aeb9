#pragma once
#include <functional>
#include <string>
#include "base/value.h"
#include "core/sound/sound_id.h"
#include "engine/objects/routine.h"
#include "engine/scenes/checked_content.h"
#include "ui/elements/selectable.h"
#include "ui/framework/vidaz_settings.h"

class InteractableElementBinder;
class RectTransform;

// What a player reads when he taps a button that is switched off.
struct InactiveClickFTSettings {
    // CustomText takes a text by file and key. Conditional asks what the button is bound to, by the button's
    // id: see IInactiveButtonClickHandler.
    InactiveClickWorkMode workMode = InactiveClickWorkMode::Disabled;
    std::string customTextLocFile, customTextLocKey;
    std::string buttonID;

    BOOST_DESCRIBE_CLASS(InactiveClickFTSettings, (),
                         (workMode, customTextLocFile, customTextLocKey, buttonID), (), ())
};

// The button of every screen. It answers the finger with growth and sound; what it does is up to the
// InteractableElementBinder beside it, or to code that listens to its element's pointerClick.
class ProButton : public VIDaz::Selectable, public ICheckedContent {
public:
    bool useGenericAnimations = true;  // off: nothing below moves
    bool useGenericClick = false;      // grows while it is pressed
    // Either one lets the button keep its graphic's colour as it was.
    bool useGenericShow = false, useGenericHide = false;
    Ref<RectTransform> customAnimationTarget;  // what grows; the button itself when none is set

    bool showMoreAnimations = false;  // allows these three:
    Ref<UIViewAnimation> customShowAnimation, customHideAnimation, customClickAnimation;

    bool clickSound = true;
    SoundId customClickSound = SoundId::menu_click;
    SoundId customDisabledClickSound = SoundId::menu_click_disabled;
    InactiveClickFTSettings inactiveClickFTSettings;

    Graphic* ButtonGraphic() const;
    InteractableElementBinder* IEBinder() const;  // may be none
    Value GetDataInstance() const;                // what the button is bound to

    void Show(std::function<void()> callback = {});
    // Plays customHideAnimation, which switches it off at its end. Without one nothing happens, unless
    // useGenericAnimations is off: then it is switched off at once.
    void Hide(std::function<void()> callback = {});
    void FinishHide(std::function<void()> callback = {});
    Routine AnimateDisabledClick(float animTime, float popScaleModifier);  // a short pop; seconds
    void PlayAnimation(UIViewAnimation* animation, RectTransform* animationRoot, bool hideOnComplete);
    void PlayAudio(bool interactable);
    void HandleInactiveClick(bool interactable);  // says why it doesn't work, as the settings want it
    void SetAnimationTargetToDefaultState();

    void Awake() override;
    void OnEnable() override;
    void LateUpdate() override;
    void CheckContent() override;
    // Spare from here on: no caller in the game yet.
    std::string GenerateButtonID() const;  // for the settings' buttonID
    Routine AnimateShowAndHide(bool doShow, std::function<void()> callback);
    void DebugButtonImageInfo() const;  // logs its sizes and colours

private:
    // The button's scale and colour are written late in the frame, after whatever else moves them.
    struct Look {
        Vector3 scale{1, 1, 1};
        Color color;
    };
    Look _default, _proper;
    bool _doLateUpdate = false, _isLastLateUpdate = false;
    bool _isPressed = false;
    Ref<RectTransform> _animationTarget;
    RoutineHandle _pop;

    void AlwaysCalledPointerDown(PointerEventData* event, bool isMainPointer, bool interactable);
    void AlwaysCalledPointerUp(PointerEventData* event, bool isMainPointer, bool interactable);
    void AlwaysCalledPointerExit(PointerEventData* event, bool isMainPointer, bool interactable);
    void AlwaysCalledPointerClick(PointerEventData* event, bool isMainPointer, bool interactable);
    bool KeepsColor() const { return (useGenericShow || useGenericHide) && ButtonGraphic(); }
    void ApplyProperLook();

    BOOST_DESCRIBE_CLASS(ProButton, (VIDaz::Selectable),
                         (useGenericAnimations, useGenericClick, useGenericShow, useGenericHide,
                          customAnimationTarget, showMoreAnimations, customShowAnimation, customHideAnimation,
                          customClickAnimation, clickSound, customClickSound, customDisabledClickSound,
                          inactiveClickFTSettings),
                         (), ())
};
