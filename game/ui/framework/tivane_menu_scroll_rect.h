#pragma once
#include "core/pointer_controller.h"
#include "engine/motion/curve.h"
#include "ui/elements/scroll_rects.h"
#include "ui/framework/ui_menu.h"

class ProImage;

// Names the pages of a strip. Stands above the menu group.
class TivaneMenuAnimation : public UIController {
public:
    const std::vector<Ref<RectTransform>>& Elements() const { return _elements; }  // from left to right
    RectTransform* DefaultElement() const { return _defaultElement; }

private:
    std::vector<Ref<RectTransform>> _elements;
    Ref<RectTransform> _defaultElement;

    BOOST_DESCRIBE_CLASS(TivaneMenuAnimation, (UIController), (), (), (_elements, _defaultElement))
};

// The pages of a menu group as a strip that follows the finger. Only the current page is laid out, and its
// neighbours while it moves; the others wait, flat. Stands below the menu group. Only the sample scene
// "Examples" has one: the pages of the main menu are a UITivaneMenuGroup.
//
// The content is as wide as the pages that are laid out in it, its left edge at the viewport's, and the
// viewport is as wide as one page. Pages count their places from the content's middle.
class TivaneMenuScrollRect : public ProScrollRect {
public:
    void GoToElement(const std::shared_ptr<UIMenuDM>& dataModel);  // the page that shows it
    void GoToElement(int elementId);
    void GoToElement(RectTransform* element, std::shared_ptr<UIMenuDM> dataModel);
    void HideAllElements();  // something else covers the strip
    bool IsSnapping() const { return _isSnapping; }

    // With the place of the page: the one that is left, and the one that has come.
    Event<int> onDragStarted, onDragEnded;
    Event<int, float> onPositionChanged;

    // After the scene's groups, which look for their menus where the scene has put them.
    static constexpr int stepOrder = 1;
    void Start() override;
    void OnDisable() override;
    void OnPotentialDrag(PointerEventData* event) override;
    void OnBeginDrag(PointerEventData* event) override;
    void OnDrag(PointerEventData* event) override;
    // Spare from here on: no caller in the game yet.
    void CalculateSnapDistance();

private:
    using Pointer = PointerController::Pointer;
    Ref<TivaneMenuAnimation> _tivaneMenuAnimation;
    Ref<Object> _activeRoot;               // of the pages that are shown
    float _snapDistancePercentage = 0.5f;  // of a page, for CalculateSnapDistance
    float _snapTime = 0.25f;               // seconds
    Curve _snapTimeCurve{{{0, 0, 1, 1}, {1, 1, 1, 1}}};
    bool _fastSwipe = true;
    Ref<ProImage> _inputCatcher;  // only presses that have met it move the strip

    std::vector<float> _places;  // where the pages wait
    float _width = 0;            // of a page
    float _snapDistance = 0;
    Ref<RectTransform> _currentElement;
    RoutineHandle _snap;
    bool _isSnapping = false, _isDragInitialized = false, _hasDragBegun = false;
    bool _areNecessaryElementsVisible = false;

    const std::vector<Ref<RectTransform>>& Elements() const { return _tivaneMenuAnimation->Elements(); }
    int IndexOf(const RectTransform* element) const;
    RectTransform* Neighbour(int step) const;
    void Measure();
    bool IsOnStrip(const Pointer* pointer) const;
    void SetContentX(float x);
    void SetPages(float count, float contentX);
    void ShowElement(RectTransform* element, float x);
    void HideElement(RectTransform* element);
    void HideElements(const RectTransform* except = nullptr);
    void ShowNecessaryElements();
    void ShowOnlyElement(RectTransform* element, const std::shared_ptr<UIMenuDM>& dataModel);
    void SnapToElement(RectTransform* element, const std::shared_ptr<UIMenuDM>& dataModel);
    void SnapByPosition();
    void Snap(float from, float to, float time, RectTransform* element, std::shared_ptr<UIMenuDM> dataModel);
    Routine SnapToPosition(float from, float to, float time, Ref<RectTransform> element,
                           std::shared_ptr<UIMenuDM> dataModel);

    void OnPointerUp(Pointer* pointer);
    void OnHorizontalSwipe(Pointer* pointer);
    void OnScrolled(Vector2 normalizedPosition);

    BOOST_DESCRIBE_CLASS(TivaneMenuScrollRect, (ProScrollRect), (), (),
                         (_tivaneMenuAnimation, _activeRoot, _snapDistancePercentage, _snapTime,
                          _snapTimeCurve, _fastSwipe, _inputCatcher))
};
