#pragma once
#include "base/event.h"
#include "core/pointer_controller.h"
#include "ui/elements/scroll_rects.h"
#include "ui/framework/ui_menu.h"

class Camera;
class Canvas;
class CanvasGroup;
class VisibilityBinder;

// A page's data model. Page and data model answer the same place in the strip, from 0 at the left.
struct UITivanMenuDM : UIMenuDM {
    virtual int MenuIndex() const { return _menuIndex; }

protected:
    int _menuIndex = 0;

    BOOST_DESCRIBE_CLASS(UITivanMenuDM, (UIMenuDM), (MenuIndex), (_menuIndex), ())
};

// One of the pages that lie side by side.
class UITivanMenu : public UIMenu {
public:
    virtual int MenuIndex() const;
    ::VisibilityBinder* VisibilityBinder() const;  // may be none
    void UpdateHierarchyIndex();  // takes the place that its order among its siblings gives it
    void UpdateHierarchyIndexWithAllSiblings();
    // Spare from here on: no caller in the game yet.
    bool IsLastElementInHierarchy() const;

    BOOST_DESCRIBE_CLASS(UITivanMenu, (UIMenu), (), (), ())
};

// The main menu: full-screen pages side by side. The pages stand still, and the canvas's camera slides over
// them: it follows the finger and comes to rest on one page. So the camera must lie inside the canvas, at
// first over the third page, and the pages' places count from there.
//
// Pages that stretch over the screen find their places by their order. All stay active; those that are out of
// sight are flat.
class UITivaneMenuGroup : public UIGroup {
public:
    static UITivaneMenuGroup* Instance() { return _instance; }
    static bool Open(const std::shared_ptr<UIMenuDM>& dataModel);
    static void SetVisible(bool visible);
    static void SetInTutorial(bool inTutorial);  // pages can't be dragged in it; ends with the group
    static bool IsInTutorial() { return _instance && _instance->_inTutorial; }

    static float NormalizedPosition() { return _normalizedPosition; }  // from 0 at the first page to 1
    static bool IsDragging() { return ScrollRectNested::PageDragging; }

    // With the data model's class of the page that is current, after each snap; and of the one that will be,
    // before the snap, when Open asks for it.
    static inline Event<const Type&> onMenuChanged, onMenuChange;

    const Type* CurrentMenuType() const { return _currentMenu ? &_currentMenu->DataModelType() : nullptr; }
    void Show();
    void Hide();

    bool IsDataModelAvailable(const Type& dataModelType) const override;
    bool TryOpen(const std::shared_ptr<UIDataModel>& dataModel, bool isSimpleOpen,
                 std::function<void()> onOpenFinish) override;
    bool TryClose(const Type&, bool, std::function<void()>) override { return false; }

    void Awake() override { _instance = this; }
    void Update() override;
    void OnDestroy() override;

protected:
    void OnInit() override;
    void OnDeInit() override;

private:
    using Pointer = PointerController::Pointer;
    static Ref<UITivaneMenuGroup> _instance;
    static float _normalizedPosition;

    float _scrollSpeed = 1;         // of the camera, in speeds of the finger
    float _snapTime = 0.3f;         // seconds, at the longest
    Ref<CanvasGroup> _canvasGroup;  // over all pages
    Ref<Object> _scrollBlock;       // keeps presses from the pages while they move

    std::vector<Ref<UIMenu>> _menus;  // from left to right
    Ref<UIMenu> _currentMenu;
    Ref<Object> _camera;
    Ref<Canvas> _canvas;
    bool _isSnapping = false, _canDrag = true, _visible = true, _inTutorial = false;

    int IndexOf(const UIMenu* menu) const;
    float CameraX() const;
    bool IsDraggingDisabled() const;
    void SetCameraX(float x);
    void SetScrollBlock(bool isOn);
    void PlacePages();
    void ShowBetween(int from, int to);
    void ShowNeighbours();
    void ShowAroundCamera();
    void RestOnCurrent();
    static void EndPresses();
    void SetClosestAsCurrentMenu();
    void PrepareAndSnap();
    void SnapToCurrentMenu();
    void EndSnap();

    void OnPointerDragStart(Pointer* pointer);
    void OnPointerDragMove(Pointer* pointer);
    void OnPointerDragStop(Pointer* pointer);
    void OnHorizontalSwipe(Pointer* pointer);

    BOOST_DESCRIBE_CLASS(UITivaneMenuGroup, (UIGroup), (Show, Hide), (),
                         (_scrollSpeed, _snapTime, _canvasGroup, _scrollBlock))
};
