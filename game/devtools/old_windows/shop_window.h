/*
 * Declares a shop window whose visible part follows from one field, the current category. The
 * getters compare it with their own class, so at most one category is visible at a time, and None
 * means that the list alone shows. ShowCategory is where the field changes and the bound
 * properties are told.
 */
#pragma once
#include "protocol/config/item_records.h"
#include "ui/binding/observable_collection.h"
#include "ui/windows/ui_window.h"

class BaseItem;

// A list of categories, one of which may be open over it.
class UIWindowShop : public UIWindow {
public:
    ObservableCollection<Ref<BaseItem>> Balls, Avatars, SCPacks, HCPacks;

    // The same flag also lets AddNotBuyableItem through, so both wait for Initialize.
    bool SpecialOfferVisible() const { return _initialized; }
    bool SCPacksVisible() const { return _currentCategory == ItemClass::SCPack; }
    bool HCPacksVisible() const { return _currentCategory == ItemClass::HCPack; }
    bool BallsVisible() const { return _currentCategory == ItemClass::Ball; }
    bool AvatarsVisible() const { return _currentCategory == ItemClass::Avatar; }
    bool CategoryOpened() const { return _currentCategory != ItemClass::None; }

    void Initialize(ItemClass category);
    void Open() override;
    void Close() override;
    void ShowCategory(ItemClass category);
    void HideCurrentCategory() { ShowCategory(ItemClass::None); }

    void OnCategoryButtonClick(ItemClass category);
    void OnBackButtonClick();
    // Spare from here on: no caller in the game yet.
    void InitializeItems() {}
    void HideAllCategories() { ShowCategory(ItemClass::None); }
    // Sorts balls and avatars into their collections; an item of another class is ignored.
    void AddNotBuyableItem(BaseItem* item);
    void OnBackCategoryButtonClick() { HideAllCategories(); }
    void OnBallInformationButtonClick() {}

private:
    ItemClass _currentCategory = ItemClass::None;
    bool _initialized = false;
    bool _initializedCategory = false;  // it was opened straight into one, so that "back" leaves

    // ShowCategory and Initialize pass some of these names as strings to their notifications, so a
    // property must be renamed in both places.
    BOOST_DESCRIBE_CLASS(UIWindowShop, (UIWindow),
                         (SpecialOfferVisible, SCPacksVisible, HCPacksVisible, BallsVisible, AvatarsVisible,
                          CategoryOpened, OnCategoryButtonClick, OnBackButtonClick, OnBackCategoryButtonClick,
                          OnBallInformationButtonClick, Balls, Avatars, SCPacks, HCPacks),
                         (), ())
};
