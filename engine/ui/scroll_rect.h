#pragma once
#include "base/event.h"
#include "engine/objects/behaviour.h"
#include "engine/objects/callbacks.h"
#include "engine/ui/pointer_events.h"

class RectTransform;

enum class ScrollEdges { Elastic, Clamped, Open };
BOOST_DESCRIBE_ENUM(ScrollEdges, Elastic, Clamped, Open)

// Lets the player move a content that is larger than what he sees of it.
class ScrollRect : public Behaviour,
                   public IPotentialDragHandler,
                   public IBeginDragHandler,
                   public IDragHandler,
                   public IEndDragHandler,
                   public IScrollHandler {
public:
    Ref<RectTransform> content;   // may be exchanged at any time
    Ref<RectTransform> viewport;  // its own rect when none is set
    bool horizontal = true, vertical = true;
    ScrollEdges edges = ScrollEdges::Elastic;
    float elasticity = 0.1f;  // seconds that the way back takes, about
    bool inertia = true;
    float deceleration = 0.135f;  // share of the speed that is left after a second
    float wheelStep = 60;         // canvas units
    Vector2 velocity;             // canvas units a second

    // Told whenever the content's place in the viewport changes, also by code.
    Event<Vector2> onValueChanged;

    // 0 shows the left and bottom end of the content, 1 the right and top.
    Vector2 NormalizedPosition() const;
    void SetNormalizedPosition(Vector2 position);
    void SetVerticalNormalizedPosition(float y) { SetNormalizedPosition({NormalizedPosition().x, y}); }
    void StopMovement() { velocity = {}; }
    bool IsDragging() const { return _isDragging; }
    RectTransform* Viewport() const;

    void OnEnable() override;
    void LateUpdate() override;
    void OnDisable() override;
    void OnPotentialDrag(PointerEventData* event) override;
    void OnBeginDrag(PointerEventData* event) override;
    void OnDrag(PointerEventData* event) override;
    void OnEndDrag(PointerEventData* event) override;
    void OnScroll(PointerEventData* event) override;

private:
    bool _isDragging = false;
    Vector2 _dragFrom, _contentFrom;  // finger and content at the beginning of the drag
    Vector2 _lastPosition;
    Vector2 _seenSpeed;  // of the content in the last frame, whatever has moved it
    Rect _toldContent, _toldView;
    std::vector<Callback> _changed;

    Rect ContentRect() const;  // in the viewport's space
    Vector2 Overshoot(Vector2 move) const;
    void MoveContent(Vector2 position);  // along the axes that it scrolls
    void Glide();
    void FollowFinger();
    Vector2 Speed() const;  // since the last frame

    BOOST_DESCRIBE_CLASS(ScrollRect, (Behaviour),
                         (content, viewport, horizontal, vertical, edges, elasticity, inertia, deceleration,
                          wheelStep),
                         (), (_changed))
};
