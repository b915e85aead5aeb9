/*
 * Declares the grid categories of the shop and the cards that stand in them. A category's data
 * model lists packs or chests, and its panel wraps each of them in a small data model for one
 * card. Both kinds of card share a base that shows name, icon and price, and they differ in what a
 * tap does.
 */
#pragma once
#include "protocol/config/item_records.h"
#include "screens/shop/category_panel.h"
#include "screens/shop/shop_menu.h"

class BaseItem;
class Image;
class LocalizedText;
class Text;
struct Sprite;

// The packs of bucks or of coins, below their ribbon.
class UiShopDefaultPanel : public ViewOf<UiShopDefaultCategoryDM, UIGridCategoryPanel> {
public:
    // UIShopMenu writes one of these into the category's data model, and OnPrepare compares it
    // with bucksCategory to choose title and ribbon.
    static constexpr const char *bucksCategory = "UIShopHardCategoryDM", *coinsCategory = "UIShopCategoryDM";

private:
    Ref<LocalizedText> _categoryText;
    Ref<Image> _titleImage;
    const Sprite *_goldOffersRibbon = nullptr, *_bucksOffersRibbon = nullptr;

    void OnPrepare() override;

    BOOST_DESCRIBE_CLASS(UiShopDefaultPanel, (UIGridCategoryPanel), (), (),
                         (_categoryText, _titleImage, _goldOffersRibbon, _bucksOffersRibbon))
};

struct UIShopChestsCategoryDM : UIShopCategoryDM {
    // Held by value, so the list doesn't depend on the configuration it was read from.
    std::vector<Lootbox> Lootboxes;

    BOOST_DESCRIBE_CLASS(UIShopChestsCategoryDM, (UIShopCategoryDM), (), (), ())
};

// The chests on sale, one card for each.
class UiShopChestCategoryPanel : public ViewOf<UIShopChestsCategoryDM, UIGridCategoryPanel> {
    void OnPrepare() override;

    BOOST_DESCRIBE_CLASS(UiShopChestCategoryPanel, (UIGridCategoryPanel), (), (), ())
};

// A card of the shop: a name, a picture and a price.
class UIShopCard : public UIPanel {
public:
    // It is described once, in this class, and the call reaches the override of the actual card.
    virtual void OnShopButtonClick() = 0;

protected:
    // The name is a key to be localized, while the price is shown as it comes.
    void Show(const std::string& nameKey, const Sprite* icon, const std::string& price);

private:
    Ref<Text> _itemNameText, _priceText;
    Ref<Image> _itemIcon;

    BOOST_DESCRIBE_CLASS(UIShopCard, (UIPanel), (OnShopButtonClick), (),
                         (_itemNameText, _priceText, _itemIcon))
};

struct UIShopSingleElementDM : UIPanelDM {
    // Shared, so that the item outlives the card when a confirmation popup still needs it.
    std::shared_ptr<BaseItem> Item;

    explicit UIShopSingleElementDM(std::shared_ptr<BaseItem> item) : Item(std::move(item)) {}
    std::string ContentText() const;  // what the player gets: an icon and an amount

    BOOST_DESCRIBE_CLASS(UIShopSingleElementDM, (UIPanelDM), (), (), ())
};

// A card for one pack. Its background colour tells packs of coins from packs of bucks.
class UIShopElementPanel : public ViewOf<UIShopSingleElementDM, UIShopCard> {
public:
    void OnShopButtonClick() override;

private:
    Ref<Text> _contentText;
    Ref<Image> _background;
    Color _coinsColor, _bucksColor;
    // Set in OnInit from the parent, and null if that is no UIShopMenu.
    Ref<UIShopMenu> _controller;

    void OnInit() override;
    void OnPrepare() override;

    BOOST_DESCRIBE_CLASS(UIShopElementPanel, (UIShopCard), (), (),
                         (_contentText, _background, _coinsColor, _bucksColor))
};

// One chest for a card, with its own copy of the record.
struct UIShopSingleChestElementDM : UIPanelDM {
    Lootbox Box;

    explicit UIShopSingleChestElementDM(Lootbox box) : Box(std::move(box)) {}

    BOOST_DESCRIBE_CLASS(UIShopSingleChestElementDM, (UIPanelDM), (), (), ())
};

// A card for one chest. It needs no link to the menu, since a tap opens a popup directly.
class UIShopChestElementPanel : public ViewOf<UIShopSingleChestElementDM, UIShopCard> {
public:
    void OnShopButtonClick() override;

private:
    void OnPrepare() override;

    BOOST_DESCRIBE_CLASS(UIShopChestElementPanel, (UIShopCard), (), (), ())
};
