#pragma once
#include <array>
#include <memory>
#include <vector>
#include "base/describe.h"
#include "base/event.h"
#include "base/math/vector.h"
#include "core/singleton.h"

// Follows each finger from press to release and tells the interface what it does: hold, drag, pinch, swipe.
// The "main" events are those of the first finger, or of the mouse.
class PointerController : public Singleton<PointerController> {
public:
    // One finger's way. It is gone after the release: hold a Ref to it.
    struct Pointer : Referable {
        static constexpr int MainPointerID = 0;

        explicit Pointer(int id) : _id(id) {}
        int ID() const { return _id; }
        bool IsMain() const { return CheckIsMain(_id); }
        static bool CheckIsMain(int pointerID) { return pointerID == MainPointerID; }
        // Of this frame; zero while holding.
        Vector2 MoveDelta() const { return currentPosition - prevPosition; }
        Vector2 PositionDeltaSinceDown() const { return currentPosition - downPosition; }

        bool wasOverUIOnPhaseBegin = false, wasOverUIOnPhaseEnd = false;
        bool isHolding = false;
        bool isDragging = false;  // a listener may clear it: the drag then begins anew when it is due
        double downTime = 0;      // game time
        Vector2 downPosition, currentPosition, prevPosition;  // pixels
        Vector2 swipe;                                        // from press to release
        std::vector<Ref<Object>> uiObjectsHit;                // under the press

    private:
        int _id;
    };
    static constexpr int MaxPointersCount = 10;

    using PointerEvent = Event<Pointer*>;
    PointerEvent onPointerDown, onPointerHold, onPointerUp;
    PointerEvent onPointerDragStart, onPointerDragMove;
    PointerEvent onPointerDragStop;  // at every release, also without a drag, and so the pinch stop
    PointerEvent onPointerSwipeGesture, onPointerSwipeHorizontalGesture;
    PointerEvent onMainPointerDown, onMainPointerHold, onMainPointerUp;
    PointerEvent onMainPointerDragStart, onMainPointerDragMove, onMainPointerDragStop;
    Event<float> onPointerScrollEvent;
    // Both fingers' ids and places.
    Event<int, Vector2, int, Vector2> onPointerPinchStart, onPointerPinchMove;
    Event<> onPointerPinchStop;

    static constexpr int stepOrder = -10;  // before the interface's own pointer events
    void Start() override;
    void Update() override;
    // Spare from here on: no caller in the game yet.
    int ActivePointersNumber() const;
    double LastActivityTime() const { return _lastActivityTime; }  // game time

protected:
    // The interface elements under a point of the screen, the topmost first.
    virtual std::vector<Ref<Object>> ElementsUnder(Vector2 screenPoint) const;

private:
    std::array<std::unique_ptr<Pointer>, MaxPointersCount> _currentPointers;  // by finger
    float _minHoldTime = 0.5f;                                                // seconds
    float _minDragHoldTime = 0.1f;                                            // seconds
    float _minDragDistance = 10;          // pixels on a screen of 10 inches; more on a larger one
    float _minSwipeDistance = 10;         // pixels
    float _maxHorizontalSwipeAngle = 45;  // degrees
    float _maxSwipeTime = 0.5f;           // seconds
    float _clickTremble = 0;              // points by which a press may move and still be a click
    float _screenRatio = 1;               // the screen's diagonal, in tens of inches
    double _lastActivityTime = 0;

    Pointer* Find(int id) const;
    void Press(int id, Vector2 position);
    void Move(int id, Vector2 position);
    void Hold(int id, Vector2 position);
    void Release(int id, Vector2 position);
    void TellSwipe(Pointer* pointer);
    bool IsPinch(int id) const;
    bool IsTremble(const Pointer* pointer) const;

    BOOST_DESCRIBE_CLASS(PointerController, (Behaviour), (), (),
                         (_minHoldTime, _minDragHoldTime, _minDragDistance, _minSwipeDistance,
                          _maxHorizontalSwipeAngle, _maxSwipeTime, _clickTremble))
};
