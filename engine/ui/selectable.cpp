/*
 * Turns pointer and selection events into a few flags and shows the state that follows from them
 * as a tint, a sprite and an animator trigger. The handlers change their flag first and then call
 * ShowState, which works the look out anew. Enabled controls stand in one shared list, where
 * FindSelectable looks for the neighbour that OnMove selects. A derived class that overrides
 * OnEnable or OnDisable has to call these, or the list goes wrong.
 */
#include "engine/ui/selectable.h"
#include <algorithm>
#include "base/register.h"
#include "engine/motion/animator.h"
#include "engine/objects/object.h"
#include "engine/ui/event_system.h"
#include "engine/ui/image.h"
#include "engine/ui/rect_transform.h"

namespace {
std::vector<Selectable*> selectables;
}

// This is the live list: enabling or disabling a control during a loop over it makes the loop's
// iterators invalid.
const std::vector<Selectable*>& Selectable::All() { return selectables; }

void Selectable::OnEnable() {
    selectables.push_back(this);
    if (!targetGraphic) targetGraphic = Get<Graphic>();
    ShowState(true);
}

void Selectable::OnDisable() {
    std::erase(selectables, this);
    // Otherwise it would still look pressed or highlighted when it is enabled again.
    _isInside = _isPressed = _isSelected = false;
    ShowState(true);
}

void Selectable::SetInteractable(bool interactable) {
    _interactable = interactable;
    if (!interactable && EventSystem::Selected() == object && !EventSystem::IsSelecting())
        EventSystem::Select(nullptr);
    ShowState();
}

bool Selectable::IsInteractable() const {
    const CanvasGroup* group = object->Rect() ? object->Rect()->Group() : nullptr;
    return _interactable && (!group || group->AllowsInteraction());
}

void Selectable::ShowState(bool atOnce) {
    struct {
        Color color;
        const Sprite* sprite;
        const std::string* trigger;
    } look{colors.normal, nullptr, &triggers.normal};
    // The order ranks the states: disabled hides a press, and a press hides the highlight. A
    // finger that slides off ends the pressed look, but a selected control stays highlighted.
    if (!IsInteractable())
        look = {colors.disabled, sprites.disabled, &triggers.disabled};
    else if (IsPressed())
        look = {colors.pressed, sprites.pressed, &triggers.pressed};
    else if (_isSelected || _isInside)
        look = {colors.highlighted, sprites.highlighted, &triggers.highlighted};

    if (targetGraphic) {
        float m = colors.multiplier;
        targetGraphic->FadeTint(look.color * Color{m, m, m, 1}, atOnce ? 0 : colors.fadeTime);
    }
    // With no state sprite set, an overrideSprite from elsewhere is left alone. With one set, the
    // states that have none go back to the image's own.
    if (sprites != StateSprites{})
        if (auto* image = dynamic_cast<Image*>(targetGraphic.Get())) image->overrideSprite = look.sprite;
    if (auto* animator = Get<Animator>(); animator && animator->IsActiveAndEnabled()) {
        // A trigger still waiting from an earlier state would compete with the new one.
        for (const std::string* other :
             {&triggers.normal, &triggers.highlighted, &triggers.pressed, &triggers.disabled})
            animator->ResetTrigger(*other);
        animator->SetTrigger(*look.trigger);
    }
}

void Selectable::Select() {
    if (!EventSystem::IsSelecting()) EventSystem::Select(object);
}

void Selectable::OnPointerEnter(PointerEventData*) {
    _isInside = true;
    ShowState();
}

void Selectable::OnPointerExit(PointerEventData*) {
    _isInside = false;
    ShowState();
}

void Selectable::OnPointerDown(PointerEventData* event) {
    if (event->id < -1) return;  // another button of the mouse
    if (IsInteractable()) EventSystem::Select(object, event);
    // Noted even when it can't be used, so a control that is enabled under the finger shows as
    // pressed.
    _isPressed = true;
    ShowState();
}

void Selectable::OnPointerUp(PointerEventData*) {
    _isPressed = false;
    ShowState();
}

void Selectable::OnSelect(EventData*) {
    _isSelected = true;
    ShowState();
}

void Selectable::OnDeselect(EventData*) {
    _isSelected = false;
    ShowState();
}

void Selectable::OnMove(MoveEventData* event) {
    Selectable* next = nullptr;
    switch (event->direction) {
        case MoveDirection::Left: next = FindSelectableOnLeft(); break;
        case MoveDirection::Right: next = FindSelectableOnRight(); break;
        case MoveDirection::Up: next = FindSelectableOnUp(); break;
        case MoveDirection::Down: next = FindSelectableOnDown(); break;
        case MoveDirection::None: break;
    }
    if (next) EventSystem::Select(next->object, event);
}

// The nearest one counts, and one that lies straight ahead counts as nearer.
Selectable* Selectable::FindSelectable(Vector2 direction) const {
    if (!object->Rect()) return nullptr;
    Vector2 from = object->Rect()->WorldCenter();
    Selectable* best = nullptr;
    float bestScore = 0;
    for (Selectable* other : selectables) {
        if (other == this || !other->object->Rect() || !other->IsInteractable()) continue;
        Vector2 way = Vector2(other->object->Rect()->WorldCenter()) - from;
        float ahead = Dot(way, direction.Normalized());
        // Leaves out what lies behind or exactly here, which also keeps the division below from
        // being by 0.
        if (ahead <= 0) continue;
        // The cosine of the angle over the distance. Looking right, one at (100, 0) scores 0.01
        // and beats the nearer one at (60, 60) with 0.0083. On a tie the one enabled first stays.
        float score = ahead / way.SquaredLength();
        if (score <= bestScore) continue;
        bestScore = score;
        best = other;
    }
    return best;
}

REGISTER(Selectable);
