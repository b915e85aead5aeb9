/*
 * Runs a stack of full-screen menus, kept as data models in the static _menusHistory. TryOpen
 * either pushes an entry and moves its menu below the active root, or sends the strip to a page,
 * which becomes current through SetCurrentMenu. CloseCurrent pops the last entry and brings back
 * the menu of the one before. The history is shared by all groups while each searches only its own
 * _menus, so CurrentMenu may be null although the history has entries.
 */
#include "ui/framework/ui_menu.h"
#include <algorithm>
#include "base/log.h"
#include "base/register.h"
#include "engine/ui/rect_transform.h"
#include "ui/framework/tivane_menu_scroll_rect.h"
#include "ui/framework/ui_tivane_menu.h"

std::vector<std::shared_ptr<UIMenuDM>> UIMenuGroup::_menusHistory;

UIMenuGroup* UIMenu::Parent() const { return dynamic_cast<UIMenuGroup*>(UIView::Parent()); }

void UIMenu::SetAsCurrent(std::shared_ptr<UIMenuDM> dataModel) {
    if (Parent()) Parent()->SetCurrentMenu(this, std::move(dataModel));
}

void UIMenu::Close() { Parent()->Close(this); }

// ---- The group

bool UIMenuGroup::Open(const std::shared_ptr<UIMenuDM>& dataModel) { return UIGroup::Open(dataModel); }

bool UIMenuGroup::IsOpen(const Type& dataModelType) {
    return !_menusHistory.empty() && TypeOfObject(*_menusHistory.back()) == &dataModelType;
}

bool UIMenuGroup::IsTopMenuTivan() {
    return _menusHistory.empty() || dynamic_cast<UITivanMenuDM*>(_menusHistory.back().get());
}

void UIMenuGroup::OnInit() {
    _tivaneMenuScrollRect = FindInChildren<TivaneMenuScrollRect>();
    _tivaneMenuAnimation = FindInParents<TivaneMenuAnimation>();
    bool hasPages = _tivaneMenuScrollRect && _tivaneMenuAnimation;
    // Pages need both the strip and its animation. Dropping the strip when either is missing lets
    // later code test _tivaneMenuScrollRect alone.
    if (!hasPages) _tivaneMenuScrollRect = nullptr;

    AddToGroups(this);
    _menus = FindViews<UIMenu>("An object supposed to be Menu, but is not: ");
    for (const Ref<UIMenu>& menu : _menus) {
        if (hasPages) {
            const auto& pages = _tivaneMenuAnimation->Elements();
            bool isPage = std::find(pages.begin(), pages.end(), menu->RTransform()) != pages.end();
            menu->_animType = isPage ? UIMenu::AnimationType::Tivane : UIMenu::AnimationType::Default;
        }
        menu->Init(this);
    }
    if (IsActiveAndEnabled()) StartRoutine(PutAwayWaitingMenus());
    if (hasPages) {
        // Menus cover the strip, which would take their presses.
        _activeRoot->SetSiblingIndex(int(_activeRoot->Parent()->Children().size()) - 1);
        _defaultMenu = _tivaneMenuAnimation->DefaultElement()->Get<UIMenu>();
        _tivaneMenuScrollRect->GoToElement(CreateNew<UIMenuDM>(_defaultMenu->DataModelType()));
        // The history gets its first entry here, without waiting for the strip to arrive, so
        // CurrentMenu can find the default page from now on.
        SetCurrentMenu(_defaultMenu, nullptr);
    }
    UITivaneMenuGroup::onMenuChange.Add(this, &UIMenuGroup::OnPageChange);
}

// Menus wake and start with their scene, so that they hear its events. Then they rest until they are opened.
Routine UIMenuGroup::PutAwayWaitingMenus() {
    co_await EndOfFrame{};
    // A menu opened before the frame ended already lies below the active root and stays on.
    for (const Ref<UIMenu>& menu : std::vector(_menus))
        if (menu && menu->object->Parent() == _inactiveRoot) menu->object->SetActive(false);
}

void UIMenuGroup::OnDeInit() {
    UITivaneMenuGroup::onMenuChange.Remove(this, &UIMenuGroup::OnPageChange);
    RemoveFromGroups(this);
    _menusHistory.clear();
    // _menus is emptied before the first DeInit runs, so a lookup made from one of them finds
    // nothing.
    for (const Ref<UIMenu>& menu : std::exchange(_menus, {}))
        if (menu) menu->DeInit();
}

void UIMenuGroup::OnPageChange(const Type&) {
    if (IsAnyMenuOpened()) CloseAll();
}

bool UIMenuGroup::IsDataModelAvailable(const Type& dataModelType) const {
    return std::any_of(_menus.begin(), _menus.end(), [&](const Ref<UIMenu>& menu) {
        return menu && &menu->DataModelType() == &dataModelType;
    });
}

// Pages go by their place in the strip, other menus by their exact class.
UIMenu* UIMenuGroup::FindMenu(const UIDataModel& dataModel) const {
    auto* pageDM = dynamic_cast<const UITivanMenuDM*>(&dataModel);
    const Type* type = TypeOfObject(dataModel);
    for (const Ref<UIMenu>& menu : _menus) {
        if (!menu) continue;
        auto* page = dynamic_cast<UITivanMenu*>(menu.Get());
        // A page data model with index 2 matches the page whose MenuIndex is 2, whatever its
        // class. Any other needs the exact class, and one without a registered type matches no
        // menu.
        if (pageDM ? page && page->MenuIndex() == pageDM->MenuIndex() : &menu->DataModelType() == type)
            return menu;
    }
    return nullptr;
}

// The one that shows the last entry; none when another group does.
UIMenu* UIMenuGroup::CurrentMenu() const {
    if (_menusHistory.empty()) return nullptr;
    const UIMenuDM& current = *_menusHistory.back();
    if (UIMenu* menu = FindMenu(current)) return menu;
    for (const Ref<UIMenu>& menu : _menus)
        if (menu && menu->Shows(current)) return menu;
    return nullptr;
}

bool UIMenuGroup::TryOpen(const std::shared_ptr<UIDataModel>& dataModel, bool, std::function<void()>) {
    auto menuDM = std::dynamic_pointer_cast<UIMenuDM>(dataModel);
    UIMenu* menu = menuDM ? FindMenu(*menuDM) : nullptr;
    if (!menu) return false;
    // This holds for menus that are not pages, too: when the strip comes to rest, SetCurrentMenu
    // replaces the whole history, and an entry pushed meanwhile would be lost.
    if (_tivaneMenuScrollRect && _tivaneMenuScrollRect->IsSnapping()) {
        LogError("Can't open menu, because tivane scroll is still snapping!");
        return false;
    }
    if (auto* pageDM = dynamic_cast<UITivanMenuDM*>(menuDM.get())) {
        auto* current =
            _menusHistory.empty() ? nullptr : dynamic_cast<UITivanMenuDM*>(_menusHistory.back().get());
        if (current && current->MenuIndex() == pageDM->MenuIndex()) {
            LogInfo("Same tivan menu is opened. Just prepare and refresh view with new provided datamodel.");
            menu->Prepare(menuDM);
            menu->UpdateView();
            return false;
        }
    } else if (IsOpen(*TypeOfObject(*menuDM))) {
        LogError("Can't open a Menu, which is the current opened Menu!");
        return false;
    }

    menu->Init(this);
    menu->Prepare(menuDM);
    // Looked up before the history changes, for this is the menu that is to be covered or left.
    UIMenu* current = CurrentMenu();
    if (menu->IsPage()) {
        // The strip makes the page current when it has come to rest. What was stacked above the strip goes.
        while (current && !current->IsPage()) {
            // With a page, A and B in the history, B and then A are put away and popped. The entry
            // of the page goes after the loop, which leaves the history empty until the strip
            // makes the new page current. An entry without a menu in this group also ends the
            // loop.
            PutAway(current);
            _menusHistory.pop_back();
            current = CurrentMenu();
        }
        if (current) _menusHistory.pop_back();
        _tivaneMenuScrollRect->GoToElement(menuDM);
    } else {
        if (current && current->IsPage())
            _tivaneMenuScrollRect->HideAllElements();
        else if (current)
            PutAway(current);
        // The entry is pushed before the menu is switched on, so code that runs on waking already
        // finds it on top.
        _menusHistory.push_back(menuDM);
        BringUp(menu);
        menu->Prepare(menuDM);
        menu->UpdateView();
    }
    onMenuChanged(menuDM.get(), int(_menusHistory.size()) - 1);
    return true;
}

void UIMenuGroup::PutAway(UIMenu* menu) {
    // Switched off before the move, as BringUp moves before it switches on: a menu that was put
    // away changes its parent only while it is off.
    menu->object->SetActive(false);
    MoveTo(_inactiveRoot, menu);
}

void UIMenuGroup::BringUp(UIMenu* menu) {
    MoveTo(_activeRoot, menu);
    menu->object->SetActive(true);
}

void UIMenuGroup::SetCurrentMenu(UIMenu* menu, std::shared_ptr<UIMenuDM> dataModel) {
    if (IsOpen(menu->DataModelType())) return;
    if (!dataModel) dataModel = CreateNew<UIMenuDM>(menu->DataModelType());
    // Replaces the whole stack by one entry, whose place is therefore 0. The check above skips
    // this when the same class is already on top, even if the data model is a new one.
    _menusHistory.assign(1, dataModel);
    menu->Prepare(dataModel);
    menu->UpdateView();
    onMenuChanged(dataModel.get(), 0);
}

void UIMenuGroup::CloseCurrent() {
    if (_menusHistory.empty()) return;
    UIMenu* menu = CurrentMenu();
    if (menu && menu->IsPage()) {
        // A page is not popped here, since TryOpen changes the history itself. While the strip is
        // snapping it refuses, and the page stays.
        TryOpen(CreateNew<UIMenuDM>(_defaultMenu->DataModelType()), false, {});
        return;
    }
    // CurrentMenu goes by the last entry, so the menu had to be found before this pop.
    _menusHistory.pop_back();
    if (menu) PutAway(menu);
    if (_menusHistory.empty()) return onMenuChanged(nullptr, -1);

    // This copy keeps the data model alive for the event below, even if code run by BringUp
    // changes the history.
    std::shared_ptr<UIMenuDM> uncovered = _menusHistory.back();
    UIMenu* below = CurrentMenu();
    if (below && below->IsPage())
        _tivaneMenuScrollRect->GoToElement(below->RTransform(), uncovered);
    else if (below)
        BringUp(below);
    onMenuChanged(uncovered.get(), int(_menusHistory.size()) - 1);
}

void UIMenuGroup::Close(UIMenu* menu) {
    if (IsOpen(menu->DataModelType())) return CloseCurrent();
    LogError("[", menu->object->name, "] is not the last Menu in history [",
             _menusHistory.empty() ? "" : NameOf(*TypeOfObject(*_menusHistory.back())), "]");
}

// Pages never close. In their place the default page comes.
void UIMenuGroup::CloseAll() {
    // Asked anew each time, because every CloseCurrent changes the top. With a page, A and B open,
    // B and A are closed and the loop stops at the page; without pages it runs until the history
    // is empty.
    auto isPageCurrent = [this] { return CurrentMenu() && CurrentMenu()->IsPage(); };
    while (!_menusHistory.empty() && !isPageCurrent()) CloseCurrent();
    if (isPageCurrent() && CurrentMenu() != _defaultMenu) CloseCurrent();
}

bool UIMenuGroup::TryClose(const Type& dmType, bool, std::function<void()>) {
    // False lets UIGroup::Close ask the next group. A menu class throws even if this group has no
    // such menu.
    if (!DerivesFrom(dmType, TypeOf<UIMenuDM>())) return false;
    throw std::logic_error("Menus close by UIMenu::Close, CloseCurrent and CloseAll");
}

REGISTER(UIMenu);
REGISTER(UIMenuGroup);
