/*
 * Switches a shop window between its list of categories and one open category. Initialize picks
 * the category and notes whether the window was still closed, which later decides if "back"
 * returns to the list or closes the window.
 */
#include "devtools/old_windows/shop_window.h"
#include "base/register.h"
#include "engine/objects/object.h"
#include "profile/items/base_item.h"

void UIWindowShop::Initialize(ItemClass category) {
    Set(_initialized, true, "SpecialOfferVisible");
    // This holds only if Initialize runs before Open: once the window is active, the category
    // counts as opened from the list.
    if (category != ItemClass::None && !object->IsActive()) _initializedCategory = true;
    ShowCategory(category);
}

void UIWindowShop::Open() {
    if (!object->IsActive()) UIWindow::Open();
}

void UIWindowShop::Close() {
    _initializedCategory = false;
    UIWindow::Close();
}

// All five are notified, since a switch turns one category off and another on.
void UIWindowShop::ShowCategory(ItemClass category) {
    _currentCategory = category;
    NotifyProperty("CategoryOpened", CategoryOpened());
    NotifyProperty("BallsVisible", BallsVisible());
    NotifyProperty("AvatarsVisible", AvatarsVisible());
    NotifyProperty("SCPacksVisible", SCPacksVisible());
    NotifyProperty("HCPacksVisible", HCPacksVisible());
}

void UIWindowShop::OnCategoryButtonClick(ItemClass category) {
    if (category != _currentCategory) ShowCategory(category);
}

void UIWindowShop::OnBackButtonClick() {
    _initializedCategory || !CategoryOpened() ? Close() : HideCurrentCategory();
}

void UIWindowShop::AddNotBuyableItem(BaseItem* item) {
    if (!_initialized) return;
    if (item->ItemClass() == ItemClass::Ball) Balls.Add(Ref(item));
    if (item->ItemClass() == ItemClass::Avatar) Avatars.Add(Ref(item));
}

REGISTER(UIWindowShop);
