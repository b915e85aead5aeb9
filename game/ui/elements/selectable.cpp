/*
 * Turns the events of an InteractableElement and of the selection into a visible state, and finds
 * the control to which a move leads. Pointer and selection handlers set one of three flags and
 * then call Evaluate, which derives the stored state from them. Show puts Disabled in its place
 * where interaction is forbidden, DoStateTransition looks up what belongs to the state, and
 * ShowLook applies it by the chosen transition. Moves without an explicit neighbour search a
 * shared list of the enabled controls. Without an element beside it the control gets no pointer
 * events and counts as not interactable.
 */
#include "ui/elements/selectable.h"
#include <algorithm>
#include "base/register.h"
#include "engine/motion/animator.h"
#include "engine/objects/object.h"
#include "engine/ui/event_system.h"
#include "engine/ui/image.h"
#include "engine/ui/rect_transform.h"
#include "ui/elements/interactable_element.h"

namespace VIDaz {

namespace {
// Raw pointers, so each control enters in OnEnable and must leave in OnDisable before it goes.
std::vector<Selectable*> selectables;
}  // namespace

InteractableElement* Selectable::IElement() const {
    if (!_iElement) _iElement = Get<InteractableElement>();
    return _iElement;
}

bool Selectable::Interactable() const { return IElement() && IElement()->Interactable(); }

void Selectable::SetInteractable(bool interactable) {
    if (IElement()) IElement()->SetInteractable(interactable);
}

bool Selectable::IsInteractable() const {
    const CanvasGroup* group = object->Rect() ? object->Rect()->Group() : nullptr;
    return Interactable() && (!group || group->AllowsInteraction());
}

Image* Selectable::image() const { return dynamic_cast<Image*>(_targetGraphic.Get()); }
Animator* Selectable::animator() const { return Get<Animator>(); }

void Selectable::Awake() {
    if (!_targetGraphic) _targetGraphic = Get<Graphic>();
    InteractableElement* element = IElement();
    if (!element) return LogError("There is no InteractableElement beside ", object->Path());
    element->eventInteractableChanged.Add(this, [this](bool) { OnSetProperty(); });
    element->pointerEnter.Add(this, &Selectable::PointerEnter);
    element->pointerExit.Add(this, &Selectable::PointerExit);
    element->pointerDown.Add(this, &Selectable::PointerDown);
    element->pointerUp.Add(this, &Selectable::PointerUp);
}

void Selectable::OnEnable() {
    selectables.push_back(this);
    // OnSelect notes a selection even while the control is off, when Evaluate returns early; here
    // that selection becomes visible.
    _currentSelectionState = _hasSelection ? SelectionState::Highlighted : SelectionState::Normal;
    Show(true);
}

void Selectable::OnDisable() {
    std::erase(selectables, this);
    InstantClearState();
}

void Selectable::InstantClearState() {
    _isPointerInside = _isPointerDown = _hasSelection = false;
    // Goes straight to ShowLook, because DoStateTransition does nothing on an inactive object.
    // White and a null sprite take tint and override away.
    ShowLook({{1, 1, 1, 1}, nullptr, &_animationTriggers.normal}, true);
}

void Selectable::Select() {
    if (!EventSystem::IsSelecting()) EventSystem::Select(object);
}

void Selectable::PointerEnter(PointerEventData* event, bool) {
    _isPointerInside = true;
    Evaluate(event);
}

void Selectable::PointerExit(PointerEventData* event, bool) {
    _isPointerInside = false;
    Evaluate(event);
}

void Selectable::PointerDown(PointerEventData* event, bool) {
    if (IsInteractable() && _navigation.mode != Navigation::Mode::None) EventSystem::Select(object, event);
    // Noted even when interaction is forbidden: Show then covers the pressed state with Disabled.
    _isPointerDown = true;
    Evaluate(event);
}

void Selectable::PointerUp(PointerEventData* event, bool) {
    _isPointerDown = false;
    Evaluate(event);
}

void Selectable::OnSelect(EventData* event) {
    _hasSelection = true;
    Evaluate(event);
}

void Selectable::OnDeselect(EventData* event) {
    _hasSelection = false;
    Evaluate(event);
}

void Selectable::Evaluate(EventData* event) {
    if (!IsActiveAndEnabled()) return;
    // Pressed is asked first: it needs the pointer down and inside, and IsHighlighted counts on
    // that case being gone.
    _currentSelectionState = IsPressed()            ? SelectionState::Pressed
                             : IsHighlighted(event) ? SelectionState::Highlighted
                                                    : SelectionState::Normal;
    Show(false);
}

// Also while the finger has slid off, and while nothing else is pressed below a mouse.
bool Selectable::IsHighlighted(EventData* event) const {
    if (_hasSelection) return true;
    auto* pointer = dynamic_cast<PointerEventData*>(event);
    if (!pointer) return _isPointerInside;
    bool isOurs = pointer->pressed == object;
    if (_isPointerDown) return !_isPointerInside && isOurs;
    return _isPointerInside && (isOurs || !pointer->pressed);
}

// Disabled is only shown, never stored: switched on again, the control looks as before.
void Selectable::Show(bool instant) {
    bool isDisabled = IsActiveAndEnabled() && !IsInteractable();
    DoStateTransition(isDisabled ? SelectionState::Disabled : _currentSelectionState, instant);
}

void Selectable::DoStateTransition(SelectionState state, bool instant) {
    if (!object->IsActive()) return;
    Look look;
    switch (state) {
        case SelectionState::Normal: look = {_colors.normal, nullptr, &_animationTriggers.normal}; break;
        case SelectionState::Highlighted:
            look = {_colors.highlighted, _spriteState.highlighted, &_animationTriggers.highlighted};
            break;
        case SelectionState::Pressed:
            look = {_colors.pressed, _spriteState.pressed, &_animationTriggers.pressed};
            break;
        case SelectionState::Disabled:
            look = {_colors.disabled, _spriteState.disabled, &_animationTriggers.disabled};
            break;
    }
    // Alpha is left out: with a multiplier of 2, (0.4, 0.3, 0.2, 0.5) becomes (0.8, 0.6, 0.4,
    // 0.5).
    look.color = look.color * Color{_colors.multiplier, _colors.multiplier, _colors.multiplier, 1};
    ShowLook(look, instant);
}

void Selectable::ShowLook(const Look& look, bool instant) {
    switch (_transition) {
        case Transition::None: break;
        case Transition::ColorTint:
            if (_targetGraphic) _targetGraphic->FadeTint(look.color, instant ? 0 : _colors.fadeTime);
            break;
        case Transition::SpriteSwap:
            if (Image* picture = image()) picture->overrideSprite = look.sprite;
            break;
        case Transition::Animation: {
            Animator* own = animator();
            // An empty trigger name leaves the animator as it is. The pointer itself is set by
            // both callers.
            if (!own || !own->IsActiveAndEnabled() || look.trigger->empty()) break;
            // All four are reset first, lest a trigger that was set earlier and not yet used still
            // fire after the new one.
            const StateTriggers& all = _animationTriggers;
            for (const std::string* other : {&all.normal, &all.pressed, &all.highlighted, &all.disabled})
                own->ResetTrigger(*other);
            own->SetTrigger(*look.trigger);
        }
    }
}

void Selectable::OnMove(MoveEventData* event) {
    Selectable* next = FindSelectable(event->direction);
    if (next && next->IsActiveAndEnabled()) EventSystem::Select(next->object, event);
}

Selectable* Selectable::FindSelectable(MoveDirection direction) const {
    using Mode = Navigation::Mode;
    // The rows stand in the order of MoveDirection's values, since the direction is the index;
    // None has no row and must return before the lookup.
    struct {
        const Ref<Selectable>& explicitly;
        Vector2 way;
        Mode along;
    } const ways[] = {{_navigation.selectOnLeft, {-1, 0}, Mode::Horizontal},
                      {_navigation.selectOnUp, {0, 1}, Mode::Vertical},
                      {_navigation.selectOnRight, {1, 0}, Mode::Horizontal},
                      {_navigation.selectOnDown, {0, -1}, Mode::Vertical}};
    if (direction == MoveDirection::None) return nullptr;
    const auto& [explicitly, way, along] = ways[int(direction)];
    // An explicit neighbour that is not set means no move; nothing is searched in its place.
    if (_navigation.mode == Mode::Explicit) return explicitly;
    if (_navigation.mode != Mode::Automatic && _navigation.mode != along) return nullptr;
    return FindSelectable(object->ToWorld().Direction(way));
}

Vector2 Selectable::GetPointOnRectEdge(const RectTransform* rect, Vector2 direction) {
    if (!rect) return {};
    // Dividing by the larger part puts the direction on the edge of a square from -1 to 1, which
    // is then stretched to the rect. For a size of (200, 100), (3, 1) becomes (1, 0.33) and gives
    // a point (100, 16.7) away from the centre. A zero direction gives the centre.
    float longest = std::max(std::abs(direction.x), std::abs(direction.y));
    if (longest > 0) direction = direction / longest;
    return rect->GetRect().Center() + rect->Size() * direction * 0.5f;
}

// What lies near and straight ahead scores best.
Selectable* Selectable::FindSelectable(Vector2 direction) const {
    if (!object->Rect()) return nullptr;
    direction = direction.Normalized();
    const Vector2 ahead = object->ToWorld().Inverse().Direction(direction);
    Vector2 from = object->ToWorld().Point(GetPointOnRectEdge(object->Rect(), ahead));
    Selectable* best = nullptr;
    float bestScore = 0;
    for (Selectable* other : selectables) {
        if (other == this || other->_navigation.mode == Navigation::Mode::None || !other->IsInteractable())
            continue;
        Vector2 center =
            other->object->Rect() ? other->object->Rect()->WorldCenter() : other->object->Position();
        Vector2 way = center - from;
        float ahead = Dot(way, direction);
        // The score is the cosine of the angle divided by the distance. Straight ahead, 100 away
        // gives 0.01 and 50 away 0.02; 100 ahead and 100 aside gives 0.005. What lies behind, or
        // at the very same point, leaves before the division. On a tie the control enabled first
        // stays.
        if (ahead <= 0 || ahead / way.SquaredLength() <= bestScore) continue;
        bestScore = ahead / way.SquaredLength();
        best = other;
    }
    return best;
}

// This is the live list: enabling or disabling a control while going through it changes it
// underfoot.
const std::vector<Selectable*>& Selectable::allSelectables() { return selectables; }

void Selectable::SetTargetGraphic(Graphic* graphic) { Set(_targetGraphic, Ref<Graphic>(graphic)); }

}  // namespace VIDaz

REGISTER(VIDaz::Selectable);
