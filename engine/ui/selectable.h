#pragma once
#include <string>
#include <vector>
#include "engine/draw/sprite.h"
#include "engine/objects/behaviour.h"
#include "engine/ui/canvas_group.h"
#include "engine/ui/pointer_events.h"

class Graphic;

// How controls show their state. All share these defaults.
struct StateColors {
    Color normal{1, 1, 1, 1}, highlighted{1, 1, 1, 1}, pressed{0.8f, 0.8f, 0.8f, 1};
    Color disabled{0.6f, 0.6f, 0.6f, 0.7f};
    float multiplier = 1;
    float fadeTime = 0.1f;  // seconds
    bool operator==(const StateColors&) const = default;
};
// None shows the image's own.
struct StateSprites {
    const Sprite *highlighted = nullptr, *pressed = nullptr, *disabled = nullptr;
    bool operator==(const StateSprites&) const = default;
};
struct StateTriggers {
    std::string normal = "Normal", highlighted = "Highlighted", pressed = "Pressed", disabled = "Disabled";
    bool operator==(const StateTriggers&) const = default;
};
BOOST_DESCRIBE_STRUCT(StateColors, (), (normal, highlighted, pressed, disabled, multiplier, fadeTime))
BOOST_DESCRIBE_STRUCT(StateSprites, (), (highlighted, pressed, disabled))
BOOST_DESCRIBE_STRUCT(StateTriggers, (), (normal, highlighted, pressed, disabled))

// The base of the toolkit's controls: shows whether it is pressed or disabled, and can be selected.
class Selectable : public Behaviour,
                   public ICanvasGroupListener,
                   public IPointerEnterHandler,
                   public IPointerExitHandler,
                   public IPointerDownHandler,
                   public IPointerUpHandler,
                   public ISelectHandler,
                   public IDeselectHandler,
                   public IMoveHandler {
public:
    StateColors colors;
    StateSprites sprites;
    StateTriggers triggers;      // for an Animator on the same object
    Ref<Graphic> targetGraphic;  // shows the state; the one on the same object when none is set

    // Its own flag. A canvas group above may still disable it.
    bool Interactable() const { return _interactable; }
    void SetInteractable(bool interactable);
    bool IsInteractable() const;
    bool IsPressed() const { return _isPressed && _isInside; }
    void Select();

    // The nearest control that lies in a direction of the world; none when there is none.
    Selectable* FindSelectable(Vector2 direction) const;
    Selectable* FindSelectableOnLeft() const { return FindSelectable({-1, 0}); }
    Selectable* FindSelectableOnRight() const { return FindSelectable({1, 0}); }
    Selectable* FindSelectableOnUp() const { return FindSelectable({0, 1}); }
    Selectable* FindSelectableOnDown() const { return FindSelectable({0, -1}); }
    static const std::vector<Selectable*>& All();  // the enabled ones, in order of enabling

    void OnEnable() override;
    void OnDisable() override;
    void OnCanvasGroupChanged() override { ShowState(); }
    void OnPointerEnter(PointerEventData* event) override;
    void OnPointerExit(PointerEventData* event) override;
    void OnPointerDown(PointerEventData* event) override;
    void OnPointerUp(PointerEventData* event) override;
    void OnSelect(EventData* event) override;
    void OnDeselect(EventData* event) override;
    void OnMove(MoveEventData* event) override;

private:
    bool _interactable = true;
    bool _isInside = false, _isPressed = false, _isSelected = false;

    void ShowState(bool atOnce = false);

    BOOST_DESCRIBE_CLASS(Selectable, (Behaviour), (colors, sprites, triggers, targetGraphic), (),
                         (_interactable))
};
