/*
 * Fills the shop's grids with cards for currency packs and chests. When a category panel is
 * prepared, it makes one card from each entry of its data model. Each card then shows its name,
 * picture and price through the shared base card. A tap on a pack goes to the shop menu, which
 * asks before buying, while a tap on a chest opens its info popup.
 */
#include "screens/shop/shop_categories.h"
#include "base/format.h"
#include "base/log.h"
#include "base/register.h"
#include "config/sprites_manager.h"
#include "engine/ui/image.h"
#include "engine/ui/text.h"
#include "profile/items/bundle_item.h"
#include "screens/chests/chest_info_popup.h"
#include "screens/shop/shop_texts.h"
#include "ui/localization/localized_text.h"
#include "ui/localization/sprite_strings.h"

namespace {
// Each currency is sold for the other one.
bool HoldsCoins(const BaseItem& pack) { return pack.Currency() == CurrencyCode::Bucks; }
}  // namespace

// ---- Categories

void UiShopDefaultPanel::OnPrepare() {
    // One panel class serves both currencies, and the category's string alone picks title and
    // ribbon. A string other than bucksCategory gives the coin look.
    bool sellsBucks = DataModel()->Category == bucksCategory;
    _categoryText->Key = sellsBucks ? "SHOP_HARDCURRENCY_TITLE" : "SHOP_SOFTCURRENCY_TITLE";
    // The key was changed just above, so the text has to be looked up again.
    _categoryText->Localize();
    _titleImage->sprite = sellsBucks ? _bucksOffersRibbon : _goldOffersRibbon;
    // Each card shares ownership of its pack, while the category's list holds bare pointers.
    for (BundleItem* pack : DataModel()->Items)
        AddElement(std::make_shared<UIShopSingleElementDM>(Shared(pack)))->object->name = pack->ItemId();
}

void UiShopChestCategoryPanel::OnPrepare() {
    for (const Lootbox& box : DataModel()->Lootboxes)
        AddElement(std::make_shared<UIShopSingleChestElementDM>(box))->object->name = box.Id;
}

// ---- Cards

void UIShopCard::Show(const std::string& nameKey, const Sprite* icon, const std::string& price) {
    _itemNameText->SetText(GuiText(nameKey));
    _itemIcon->sprite = icon;
    _priceText->SetText(price);
}

std::string UIShopSingleElementDM::ContentText() const {
    std::string icon = HoldsCoins(*Item) ? TMPSpriteStrings::SoftCurrency : TMPSpriteStrings::HardCurrency;
    auto* pack = dynamic_cast<BundleItem*>(Item.get());
    // The larger quantity is taken as the one the pack holds: with 0 bucks and 1200 coins the
    // amount is 1200. An item that isn't a BundleItem shows the icon alone.
    return pack ? Format("{0}{1:n0}", icon, std::max(pack->HcQuantity, pack->ScQuantity)) : icon;
}

void UIShopElementPanel::OnInit() {
    // The parent is the menu itself, because AddElement hands its panel's own parent to the card.
    // Without a menu the card is still shown, but taps on it do nothing.
    _controller = dynamic_cast<UIShopMenu*>(Parent());
    if (!_controller) LogError("Cannot find a UIShopMenu into parent.");
}

void UIShopElementPanel::OnPrepare() {
    const BaseItem& item = *DataModel()->Item;
    Show(PackNameKey(item.ItemId()), item.Icon(), item.PriceText());
    _contentText->SetText(DataModel()->ContentText());
    _background->SetColor(HoldsCoins(item) ? _coinsColor : _bucksColor);
}

void UIShopElementPanel::OnShopButtonClick() {
    if (_controller) _controller->OnShopElementButtonClick(*DataModel());
}

void UIShopChestElementPanel::OnPrepare() {
    const Lootbox& box = DataModel()->Box;
    Show(ChestNameKey(box.Id), SpritesManager::GetSprite(SpriteType::Chest, box.Id),
         TMPSpriteStrings::GetPrice(box.Currency, box.Price));
}

void UIShopChestElementPanel::OnShopButtonClick() {
    // Nothing is bought here. The popup gets the chest's record and takes over.
    auto info = std::make_shared<UIChestShopInfoPopupDM>();
    info->Lootbox = DataModel()->Box;
    UIPopupGroup::Open(info);
}

REGISTER(UiShopDefaultPanel);
REGISTER(UIShopChestsCategoryDM);
REGISTER(UiShopChestCategoryPanel);
REGISTER(UIShopCard);
REGISTER(UIShopSingleElementDM);
REGISTER(UIShopElementPanel);
REGISTER(UIShopSingleChestElementDM);
REGISTER(UIShopChestElementPanel);
