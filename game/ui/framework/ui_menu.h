#pragma once
#include "base/event.h"
#include "ui/framework/ui_group.h"

class TivaneMenuAnimation;
class TivaneMenuScrollRect;
class UIMenuGroup;

// A full-screen view. Opening another one covers it, closing that uncovers it as it was: it is not prepared
// again.
class UIMenu : public VIDaz::UIWindow {
public:
    enum class AnimationType { Default, Tivane };  // the latter is a page of a strip that is swiped
    bool IsPage() const { return _animType == AnimationType::Tivane; }

    UIMenuGroup* Parent() const;
    void SetAsCurrent(std::shared_ptr<UIMenuDM> dataModel = nullptr);  // for the strip that has shown it
    void Close();
    // Spare from here on: no caller in the game yet.
    AnimationType AnimType() const { return _animType; }

private:
    friend class UIMenuGroup;
    AnimationType _animType = AnimationType::Default;

    BOOST_DESCRIBE_CLASS(UIMenu, (VIDaz::UIWindow), (Close), (), ())
};

// The menus of a scene, and the stack of those that are open; the last one is seen. When the scene has a
// TivaneMenuScrollRect, some of them are its pages, and the stack begins with the current page. Only the
// sample scene "Examples" has one: the pages of the main menu are a UITivaneMenuGroup.
class UIMenuGroup : public UIGroup {
public:
    static bool Open(const std::shared_ptr<UIMenuDM>& dataModel);
    static bool IsAnyMenuOpened() { return !_menusHistory.empty(); }
    static bool IsOpen(const Type& dataModelType);  // the last one, of exactly this class
    static bool IsTopMenuTivan();                   // a page, or nothing at all: it may be swiped

    // The data model that is now on top, and its place in the stack; none and -1 when it is empty.
    static inline Event<UIMenuDM*, int> onMenuChanged;

    void SetCurrentMenu(UIMenu* menu, std::shared_ptr<UIMenuDM> dataModel);
    void Close(UIMenu* menu);  // only the last one can be closed
    void CloseCurrent();       // a page gives way to the default page
    void CloseAll();

    bool IsDataModelAvailable(const Type& dataModelType) const override;
    bool TryOpen(const std::shared_ptr<UIDataModel>& dataModel, bool isSimpleOpen,
                 std::function<void()> onOpenFinish) override;
    bool TryClose(const Type& dmType, bool isSimpleClose, std::function<void()> onCloseFinish) override;

protected:
    void OnInit() override;
    void OnDeInit() override;

private:
    static std::vector<std::shared_ptr<UIMenuDM>> _menusHistory;
    std::vector<Ref<UIMenu>> _menus;
    Ref<TivaneMenuScrollRect> _tivaneMenuScrollRect;
    Ref<TivaneMenuAnimation> _tivaneMenuAnimation;
    Ref<UIMenu> _defaultMenu;

    UIMenu* FindMenu(const UIDataModel& dataModel) const;
    UIMenu* CurrentMenu() const;
    Routine PutAwayWaitingMenus();
    void BringUp(UIMenu* menu);
    void PutAway(UIMenu* menu);
    void OnPageChange(const Type& dataModelType);

    BOOST_DESCRIBE_CLASS(UIMenuGroup, (UIGroup), (CloseCurrent, CloseAll), (), ())
};
