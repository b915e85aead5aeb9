#pragma once
#include "engine/motion/animated_member.h"
#include "engine/ui/selectable.h"

class Animator;
class Image;
class InteractableElement;

// Named apart from the toolkit's own control, whose looks and rules it shares.
namespace VIDaz {
class Selectable;

// Where the arrow keys lead from a control.
struct Navigation {
    enum class Mode { None, Horizontal, Vertical, Automatic, Explicit };
    Mode mode = Mode::Automatic;
    Ref<Selectable> selectOnUp, selectOnDown, selectOnLeft, selectOnRight;  // when explicit
    bool operator==(const Navigation&) const = default;

    BOOST_DESCRIBE_CLASS(Navigation, (), (mode, selectOnUp, selectOnDown, selectOnLeft, selectOnRight), (),
                         ())
};
BOOST_DESCRIBE_ENUM(Navigation::Mode, None, Horizontal, Vertical, Automatic, Explicit)

// Shows whether the InteractableElement on its object is pressed, selected or disabled. A canvas group that
// forbids interaction makes it look disabled, but its element still tells of clicks.
class Selectable : public Behaviour,
                   public ICanvasGroupListener,
                   public IAnimated,
                   public ISelectHandler,
                   public IDeselectHandler,
                   public IMoveHandler {
public:
    enum class Transition { None, ColorTint, SpriteSwap, Animation };
    enum class SelectionState { Normal, Highlighted, Pressed, Disabled };

    Transition transition() const { return _transition; }
    const StateColors& colors() const { return _colors; }
    Graphic* targetGraphic() const { return _targetGraphic; }  // the one on the same object when none is set
    Image* image() const;                                      // the target, if it is one
    Animator* animator() const;
    void OnSetProperty() { Show(false); }

    InteractableElement* IElement() const;
    bool Interactable() const;  // the element's flag
    void SetInteractable(bool interactable);
    bool IsInteractable() const;  // with the canvas groups above
    void Select();

    virtual void DoStateTransition(SelectionState state, bool instant);
    virtual void InstantClearState();  // forgets pointer and selection, and looks as if nothing were

    // The nearest one that lies in a direction of the world.
    Selectable* FindSelectable(Vector2 direction) const;
    Selectable* FindSelectable(MoveDirection direction) const;  // as the navigation says
    Selectable* FindSelectableOnLeft() const { return FindSelectable(MoveDirection::Left); }
    Selectable* FindSelectableOnRight() const { return FindSelectable(MoveDirection::Right); }
    Selectable* FindSelectableOnUp() const { return FindSelectable(MoveDirection::Up); }
    Selectable* FindSelectableOnDown() const { return FindSelectable(MoveDirection::Down); }
    // Where a ray from the rect's middle leaves it, in the rect's own units.
    static Vector2 GetPointOnRectEdge(const RectTransform* rect, Vector2 direction);

    void Awake() override;
    void OnEnable() override;
    void OnDisable() override;
    void OnCanvasGroupChanged() override { OnSetProperty(); }
    void OnAnimated() override { OnSetProperty(); }
    void OnSelect(EventData* event) override;
    void OnDeselect(EventData* event) override;
    void OnMove(MoveEventData* event) override;
    // Spare from here on: no caller in the game yet.
    // Each setter shows what it changes.
    const Navigation& navigation() const { return _navigation; }
    void SetNavigation(const Navigation& navigation) { Set(_navigation, navigation); }
    void SetTransition(Transition transition) { Set(_transition, transition); }
    void SetColors(const StateColors& colors) { Set(_colors, colors); }
    const StateSprites& spriteState() const { return _spriteState; }
    void SetSpriteState(const StateSprites& sprites) { Set(_spriteState, sprites); }
    const StateTriggers& animationTriggers() const { return _animationTriggers; }
    void SetAnimationTriggers(const StateTriggers& triggers) { Set(_animationTriggers, triggers); }
    void SetTargetGraphic(Graphic* graphic);
    SelectionState CurrentSelectionState() const { return _currentSelectionState; }  // never Disabled
    static const std::vector<Selectable*>& allSelectables();  // the enabled ones, in order of enabling

private:
    struct Look {
        Color color;
        const Sprite* sprite = nullptr;
        const std::string* trigger = nullptr;
    };
    Navigation _navigation;
    Transition _transition = Transition::ColorTint;
    StateColors _colors;
    StateSprites _spriteState;
    StateTriggers _animationTriggers;
    Ref<Graphic> _targetGraphic;

    mutable Ref<InteractableElement> _iElement;
    SelectionState _currentSelectionState = SelectionState::Normal;
    bool _isPointerInside = false, _isPointerDown = false, _hasSelection = false;

    template <class T>
    void Set(T& property, const T& value) {
        if (property == value) return;
        property = value;
        OnSetProperty();
    }
    void PointerEnter(PointerEventData* event, bool isMainPointer);
    void PointerExit(PointerEventData* event, bool isMainPointer);
    void PointerDown(PointerEventData* event, bool isMainPointer);
    void PointerUp(PointerEventData* event, bool isMainPointer);
    void Evaluate(EventData* event);
    bool IsPressed() const { return IsActiveAndEnabled() && _isPointerInside && _isPointerDown; }
    bool IsHighlighted(EventData* event) const;
    void Show(bool instant);
    void ShowLook(const Look& look, bool instant);

    BOOST_DESCRIBE_CLASS(Selectable, (Behaviour), (Interactable, SetInteractable), (),
                         (_navigation, _transition, _colors, _spriteState, _animationTriggers,
                          _targetGraphic))
};
BOOST_DESCRIBE_ENUM(Selectable::Transition, None, ColorTint, SpriteSwap, Animation)
}  // namespace VIDaz
