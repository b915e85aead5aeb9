#pragma once
#include <string>
#include <vector>
#include "devtools/level_editor/level_editor_icon.h"
#include "engine/ui/pointer_events.h"
#include "protocol/config/object_type.h"

class RectTransform;
class Text;

struct CarouselItemData {
    ObjectType type = ObjectType::Empty;
    std::string name;
    LevelEditorSprite sprite;

    BOOST_DESCRIBE_CLASS(CarouselItemData, (), (type, name, sprite), (), ())
};

class LevelEditorCarouselItem : public Behaviour {
public:
    CarouselItemData Data;

    void Initialize(const CarouselItemData& data);
    void SetHighlight(bool on);

private:
    Ref<LevelEditorIcon> _icon;
    Ref<Text> _name;
    Ref<Object> _highlight;

    BOOST_DESCRIBE_CLASS(LevelEditorCarouselItem, (Behaviour), (), (), (_icon, _name, _highlight))
};

// The palette: an endless strip of the kinds that can be painted.
class LevelEditorCarousel : public Behaviour,
                            public IPointerDownHandler,
                            public IPointerClickHandler,
                            public IScrollHandler {
public:
    static inline Ref<LevelEditorCarouselItem> HighlightedItem;  // the kind to paint, or none

    const std::vector<CarouselItemData>& CarouselItemsData() const { return _carouselItemsData; }
    void OnLeftButtonClicked() { Step(1); }
    void OnRightButtonClicked() { Step(-1); }
    // Canvas units, 1 or -1, seconds. A negative distance is a single push of that size to the right.
    void MoveItems(float distance, float direction, float time);
    void MoveItems(float movement, float time);

    void Start() override;
    void Update() override;
    void OnPointerDown(PointerEventData* event) override;
    void OnPointerClick(PointerEventData* event) override;
    void OnScroll(PointerEventData* event) override { Step(event->scroll.y > event->scroll.x ? 1 : -1); }

private:
    std::vector<CarouselItemData> _carouselItemsData;
    Ref<Object> _itemTemplate;
    Ref<RectTransform> _itemsContainer;
    float _paddingLeft = 30, _spacing = 32;
    bool _interactionEnabled = true;  // of the arrows and the wheel

    std::vector<Ref<LevelEditorCarouselItem>> _items;
    bool _scrollEnabled = false;
    float _cardsDistance = 0, _swapDistance = 0, _swapLeftPosition = 0, _swapRightPosition = 0;
    float _dragVelocity = 0;  // canvas units a frame
    float _targetDistance = 0, _direction = 0, _startTime = 0, _time = 0;
    Vector2 _pointerDownPosition;  // pixels; in a drag, where the pointer was last
    bool _pointerDown = false, _dragging = false;

    void Step(float direction);
    void DetectGesture();
    float Approach();  // these two answer the frame's movement
    float Drag();
    void Shift(float movement);

    BOOST_DESCRIBE_CLASS(LevelEditorCarousel, (Behaviour), (OnLeftButtonClicked, OnRightButtonClicked), (),
                         (_carouselItemsData, _itemTemplate, _itemsContainer, _paddingLeft, _spacing,
                          _interactionEnabled))
};
