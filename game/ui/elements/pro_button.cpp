/*
 * Gives a button its answers to the finger: it grows while pressed, makes a sound, and pops and
 * shows a text when tapped while switched off. Awake remembers the target's normal look in
 * _default and listens to the InteractableElement beside it. The press handlers and the pop write
 * the wanted look into _proper and raise _doLateUpdate, and LateUpdate puts it on the target.
 * SetAnimationTargetToDefaultState puts the normal look back at once and lets LateUpdate repeat it
 * one last time. Custom animations go to UIViewAnimation instead.
 */
#include "ui/elements/pro_button.h"
#include <algorithm>
#include "base/register.h"
#include "core/sound/sound_manager.h"
#include "engine/app/time.h"
#include "engine/objects/object.h"
#include "engine/ui/rect_transform.h"
#include "ui/elements/interactable_element.h"
#include "ui/elements/interactable_element_binder.h"
#include "ui/elements/pro_image.h"
#include "ui/framework/floating_text.h"
#include "ui/framework/ui_global.h"
#include "ui/framework/ui_view.h"
#include "ui/localization/localization_service.h"

namespace {
constexpr float pressedScale = 1.1f;
constexpr float popTime = 0.2f, popScale = 1.1f;             // a tap while it is switched off
constexpr float showTime = 0.2f, hideTime = 0.15f;           // seconds
constexpr float shownPopTime = 0.2f, shownPopScale = 1.06f;  // it settles with a small pop
constexpr Vector3 hiddenScale{0.8f, 0.8f, 0.8f};

// The part of a span that has passed, from 0 to 1. With begin 10 and 0.2 seconds, it is 0.25 at
// 10.05, 0 at any time before 10 and 1 from 10.2 on. The seconds must not be 0.
float ShareSince(double begin, float seconds) {
    return std::clamp(float(Time::Now() - begin) / seconds, 0.f, 1.f);
}
}  // namespace

void ProButton::Awake() {
    Selectable::Awake();
    if (InteractableElement* element = IElement()) {
        // The always-called events are used because a button that is switched off must still
        // answer a tap. Without an element the button gets none of these calls.
        element->alwaysCalledPointerClick.Add(this, &ProButton::AlwaysCalledPointerClick);
        element->alwaysCalledPointerDown.Add(this, &ProButton::AlwaysCalledPointerDown);
        element->alwaysCalledPointerUp.Add(this, &ProButton::AlwaysCalledPointerUp);
        element->alwaysCalledPointerExit.Add(this, &ProButton::AlwaysCalledPointerExit);
    }
    _animationTarget = customAnimationTarget ? customAnimationTarget.Get() : object->Rect();
    // Taken once, before anything here has scaled the target. Later pops and resets all go back to
    // this scale, even if other code has changed it since.
    _default.scale = _animationTarget->object->LocalScale();
    if (KeepsColor()) _default.color = ButtonGraphic()->GetColor();
    _proper = _default;
}

void ProButton::CheckContent() {
    const InactiveClickFTSettings& settings = inactiveClickFTSettings;
    // Only CustomText has its key in the settings, so only that can be looked up ahead of a click.
    // The key of Conditional comes from the model at the click itself.
    if (settings.workMode == InactiveClickWorkMode::CustomText)
        LocalizationService::Instance()->CheckText(settings.customTextLocFile, settings.customTextLocKey);
}

void ProButton::OnEnable() {
    Selectable::OnEnable();
    // The up event may never have come if the button was disabled during the press.
    _isPressed = false;
    if (_doLateUpdate) SetAnimationTargetToDefaultState();  // it was put away under the finger
}

Graphic* ProButton::ButtonGraphic() const {
    // An assigned target graphic goes before the ProImage beside it. With neither, the result is
    // null.
    if (targetGraphic()) return targetGraphic();
    return Get<ProImage>();
}

InteractableElementBinder* ProButton::IEBinder() const { return Get<InteractableElementBinder>(); }

Value ProButton::GetDataInstance() const {
    InteractableElementBinder* binder = IEBinder();
    return binder ? binder->GetDataInstanceFromContext() : Value();
}

std::string ProButton::GenerateButtonID() const {
    Value instance = GetDataInstance();
    // A model type ShopModel and an object Buy give "BID_ShopModel_Buy". Renaming either changes
    // the ID, and one stored in the settings before then no longer fits. Without a data instance
    // it is empty.
    return instance.IsNone() ? "" : "BID_" + std::string(instance.GetType()->name) + "_" + object->name;
}

// ---- Answers to the finger

void ProButton::AlwaysCalledPointerDown(PointerEventData*, bool, bool interactable) {
    if (!interactable || !useGenericClick) return;
    _isPressed = true;
    _proper.scale = _default.scale * pressedScale;
    _doLateUpdate = true;
    // A release just before may have left this set, and LateUpdate would then stop after one frame
    // though the finger is down again.
    _isLastLateUpdate = false;
}

void ProButton::AlwaysCalledPointerUp(PointerEventData*, bool, bool interactable) {
    if (!interactable || !useGenericClick) return;
    _isPressed = false;
    SetAnimationTargetToDefaultState();
}

void ProButton::AlwaysCalledPointerExit(PointerEventData*, bool, bool interactable) {
    // Only a press makes the exit count, so a pointer that merely passes over changes nothing.
    // _isPressed stays set until the up, but coming back doesn't enlarge the button again.
    if (interactable && useGenericClick && _isPressed) SetAnimationTargetToDefaultState();
}

void ProButton::AlwaysCalledPointerClick(PointerEventData*, bool, bool interactable) {
    using enum InteractableElement::InputEvent;
    // When the binder beside it doesn't send clicks, a tap has no sound, text or animation either.
    // A button without a binder goes on.
    if (IEBinder() && !IEBinder()->IsInputEventInEventsMask(OnClick)) return;
    PlayAudio(interactable);
    HandleInactiveClick(interactable);
    // Sound and text come before this, so they work with the generic animations off too.
    if (!useGenericAnimations) return;
    if (!interactable) {
        // Two pops at once would both write _proper.scale, so quick taps restart the movement.
        _pop.Stop();
        _pop = StartRoutine(AnimateDisabledClick(popTime, popScale));
    } else if (showMoreAnimations && customClickAnimation) {
        PlayAnimation(customClickAnimation, _animationTarget, false);
    }
}

void ProButton::PlayAudio(bool interactable) {
    SoundManager* sounds = SoundManager::Instance();
    if (clickSound && sounds) sounds->PlaySound(interactable ? customClickSound : customDisabledClickSound);
}

void ProButton::HandleInactiveClick(bool interactable) {
    // A tap on a button that is switched on needs no explanation.
    if (interactable) return;
    using enum InactiveClickWorkMode;
    const InactiveClickFTSettings& settings = inactiveClickFTSettings;
    // Returns nothing, so that a wrong setting can be logged and left in one statement. No text is
    // shown then.
    auto fail = [this](const char* what) { LogError(what, " ", object->Path()); };
    auto texts = LocalizationService::Instance();
    std::string text;
    switch (settings.workMode) {
        case Disabled: return;
        case DefaultText: text = texts->Get(UIGlobal::InactiveButtonClickDefaultTextLocKey); break;
        case CustomText:
            if (settings.customTextLocFile.empty())
                return fail(
                    "'customTextLocFile' is null or empty! Select proper file, in order to use CustomText "
                    "Mode.");
            if (settings.customTextLocKey.empty())
                return fail(
                    "'customTextLocKey' is null or empty! Select proper key, in order to use CustomText "
                    "Mode.");
            text = texts->GetFromFile(settings.customTextLocFile, settings.customTextLocKey);
            break;
        case Conditional: {
            if (settings.buttonID.empty())
                return fail(
                    "'buttonID' is null or empty! Generate 'buttonID', in order to use Conditional Mode.");
            Value instance = GetDataInstance();
            // The model itself must implement the handler. The cast gives null for another type
            // and for a null target, so both end in the same message.
            auto* handler = dynamic_cast<IInactiveButtonClickHandler*>(instance.Target());
            if (!handler)
                return fail(
                    "'clickHandler' not found! Implement 'IInactiveButtonClickHandler' in dataInstance "
                    "class, in order to use Conditional Mode.");
            // The handler gets its own generators back together with the button's ID, and the key
            // it returns is then looked up like the default one.
            std::string key = handler->GetInactiveButtonClickKey(settings.buttonID,
                                                                 handler->InactiveButtonClickKeyGenerators());
            if (key.empty())
                return fail(
                    "'locKey' not found in 'clickHandler'! Did you forgot to add 'buttonID' to "
                    "'InactiveButtonClickKeyGenerators'?");
            text = texts->Get(key);
        }
    }
    FloatingTextController::Show(text);
}

// ---- Movement

void ProButton::ApplyProperLook() {
    _animationTarget->object->SetLocalScale(_proper.scale);
    if (KeepsColor()) ButtonGraphic()->SetColor(_proper.color);
}

void ProButton::LateUpdate() {
    // With the generic animations off, the flags stay as they are and nothing is applied here.
    if (!_doLateUpdate || !useGenericAnimations) return;
    // After a reset both flags are set: this frame clears them and still applies the look below,
    // and the next one returns above. During a press only _doLateUpdate is set, so the look is
    // applied anew in each frame.
    if (_isLastLateUpdate) _doLateUpdate = _isLastLateUpdate = false;
    ApplyProperLook();
}

void ProButton::SetAnimationTargetToDefaultState() {
    // _proper has to change as well, or the repeat in LateUpdate would bring the old look back.
    _proper = _default;
    ApplyProperLook();
    _doLateUpdate = _isLastLateUpdate = true;  // once more, should something else have moved it
}

Routine ProButton::AnimateDisabledClick(float animTime, float popScaleModifier) {
    const double begin = Time::Now();
    const float half = animTime / 2;
    const Vector3 peak = _default.scale * popScaleModifier;
    while (Time::Now() <= begin + animTime) {
        // Rises in the first half and falls in the second. With 0.2 seconds, up - down is 0.5 at
        // 0.05, 1 at 0.1 and 0.5 again at 0.15; a scale of 1 with popScale 1.1 thus goes over 1.05
        // to 1.1 and back. The second span begins in the future, where ShareSince gives 0.
        float up = ShareSince(begin, half), down = ShareSince(begin + half, half);
        _proper.scale = Lerp(_default.scale, peak, up - down);
        // Raised in every round, since a LateUpdate that was the last after a reset clears it.
        _doLateUpdate = true;
        co_await NextFrame{};
    }
    // The last round seldom falls exactly on the end, so the rest of the pop is removed here.
    SetAnimationTargetToDefaultState();
}

Routine ProButton::AnimateShowAndHide(bool doShow, std::function<void()> callback) {
    const double begin = Time::Now();
    const float duration = doShow ? showTime : hideTime;
    while (Time::Now() <= begin + duration) {
        float share = ShareSince(begin, duration);
        if (!doShow) share = 1 - share;
        _proper.scale = Lerp(hiddenScale, _default.scale, share);
        if (ButtonGraphic()) _proper.color = ButtonGraphic()->GetColor().WithAlpha(_default.color.a * share);
        _doLateUpdate = true;
        co_await NextFrame{};
    }
    if (doShow)
        co_await AnimateDisabledClick(shownPopTime, shownPopScale);
    else
        _isLastLateUpdate = true;
    if (callback) callback();
}

void ProButton::PlayAnimation(UIViewAnimation* animation, RectTransform* animationRoot, bool hideOnComplete) {
    animation->PlayAnimation(animationRoot, animationRoot, nullptr, {}, hideOnComplete);
}

void ProButton::Show(std::function<void()> callback) {
    // Done before the animation starts, because OnEnable may put the normal look on the same
    // target.
    object->SetActive(true);
    if (useGenericAnimations && showMoreAnimations && customShowAnimation)
        PlayAnimation(customShowAnimation, _animationTarget, false);
    else if (useGenericAnimations && useGenericShow)
        return;
    if (callback) callback();
}

void ProButton::Hide(std::function<void()> callback) {
    // Without animations the object is hidden and the callback called before this returns.
    if (!useGenericAnimations) return FinishHide(callback);
    if (showMoreAnimations && customHideAnimation) PlayAnimation(customHideAnimation, _animationTarget, true);
}

void ProButton::FinishHide(std::function<void()> callback) {
    // Comes before the callback, which thus finds the object hidden and can show it again without
    // being undone.
    object->SetActive(false);
    if (callback) callback();
}

void ProButton::DebugButtonImageInfo() const {
    auto text = [](Color color) { return Concat(color.r, ", ", color.g, ", ", color.b, ", ", color.a); };
    auto look = [](const char* what, const RectTransform& rect) {
        // Takes x and y only, so the z of a scale isn't printed.
        auto pair = [](Vector2 value) { return Concat(value.x, ", ", value.y); };
        return Concat(what, ".sizeDelta: ", pair(rect.SizeDelta()), ", ", what,
                      ".localScale: ", pair(rect.object->LocalScale()), ", ", what,
                      ".anchoredPosition: ", pair(rect.AnchoredPosition()));
    };
    const Graphic* graphic = ButtonGraphic();
    // The target and the graphic can both be missing, and each has a text of its own for that. The
    // default and proper scales are printed by their x alone, so an uneven scale doesn't show
    // there.
    LogInfo("DebufButtonImageInfo(): ", object->name, "\n", look("proButRT", *object->Rect()), "\n",
            _animationTarget ? Concat("animationTarget: ", _animationTarget->object->name, ", ",
                                      look("animationTarget", *_animationTarget))
                             : "animationTarget is null",
            "\n",
            graphic ? Concat("ButtonGraphic.name: ", graphic->object->name,
                             ", ButtonGraphic.color: ", text(graphic->GetColor()))
                    : "ButtonGraphic is null",
            "\nanimationTargetDefaultScale: ", _default.scale.x,
            "\nanimationTargetDefaultColor: ", text(_default.color),
            "\nanimationTargetProperScale: ", _proper.scale.x,
            "\nanimationTargetProperColor: ", text(_proper.color));
}

REGISTER(ProButton);
