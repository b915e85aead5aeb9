#pragma once
#include "base/event.h"
#include "engine/objects/callbacks.h"
#include "engine/ui/selectable.h"

class RectTransform;

enum class SliderDirection { LeftToRight, RightToLeft, BottomToTop, TopToBottom };
BOOST_DESCRIBE_ENUM(SliderDirection, LeftToRight, RightToLeft, BottomToTop, TopToBottom)

// A number in a range. It jumps to the finger and follows it. Its fill and its handle are moved by their
// anchors, inside their parents.
class Slider : public Selectable, public IPotentialDragHandler, public IDragHandler {
public:
    Ref<RectTransform> fill, handle;
    Event<float> onValueChanged;

    float Value() const { return _value; }
    void SetValue(float value);  // clamped; told when it really changes
    void SetMinValue(float value);
    float MaxValue() const { return _maxValue; }
    void SetMaxValue(float value);
    SliderDirection Direction() const { return _direction; }
    void SetDirection(SliderDirection direction);
    float NormalizedValue() const;  // 0 to 1; 0 in an empty range
    void SetNormalizedValue(float share);

    void OnEnable() override;
    void OnPointerDown(PointerEventData* event) override;
    void OnPotentialDrag(PointerEventData* event) override;
    void OnDrag(PointerEventData* event) override;
    void OnMove(MoveEventData* event) override;

private:
    float _minValue = 0, _maxValue = 1, _value = 0;
    SliderDirection _direction = SliderDirection::LeftToRight;
    float _grip = 0;  // from the handle's middle to the finger that holds it, as a share
    std::vector<Callback> _changed;

    void Show();
    void Change(float value, bool isForced = false);
    bool ShareAt(PointerEventData* event, float& share) const;  // under the pointer; false when it is unknown

    BOOST_DESCRIBE_CLASS(Slider, (Selectable), (fill, handle), (),
                         (_minValue, _maxValue, _value, _direction, _changed))
};
