/*
 * Builds the shop page and carries its purchases through. On init it gathers the promotions,
 * chests and currency packs into data models, and adds a panel for each category to one vertical
 * stack. A tap on a pack opens a confirmation popup, and its yes leads to OnAccept, which buys
 * behind the throbber. When the page is opened with a starting category, updating the view scrolls
 * to that category's panel.
 */
#include "screens/shop/shop_menu.h"
#include <algorithm>
#include "base/register.h"
#include "config/arena_set.h"
#include "config/init_data.h"
#include "profile/items/base_item_set.h"
#include "profile/shop/promotions_data.h"
#include "profile/user_profile.h"
#include "profile/user_profile_inventory.h"
#include "profile/user_profile_statistics.h"
#include "screens/chests/open_chest_popup.h"
#include "screens/shop/promotion_category.h"
#include "screens/shop/purchase.h"
#include "screens/shop/purchase_popups.h"
#include "screens/shop/shop_categories.h"
#include "services/analytics/analytics_manager.h"
#include "ui/elements/scroll_rects.h"
#include "ui/widgets/stacked_content.h"

namespace {
constexpr float scrollTime = 0.45f;  // seconds
}

// The order of the blocks is the order on the page. Each data model must be complete before it is
// added, because AddCategoryPanel prepares the panel at once and the cards are made then.
void UIShopMenu::OnInit() {
    // Without an available promotion the category isn't made at all. Otherwise it gets the whole
    // list, and the panel itself picks those that run.
    if (std::ranges::any_of(_promotionsData->Promotions(), &BasePromotion::IsAvailable)) {
        auto offers = std::make_shared<UIShopPromotionsCategoryDM>();
        offers->Category = "UIShopPromotionsDM";
        offers->Promotions = _promotionsData->Promotions();
        AddCategoryPanel(offers);
    }

    auto chests = std::make_shared<UIShopChestsCategoryDM>();
    chests->Category = "UIShopChestsCategoryDM";
    // None without a login.
    int trophies = _userProfile->Statistics ? _userProfile->Statistics->Trophies() : 0;
    // The trophies decide the arena tier, and with it the version of each chest on sale. A player
    // without statistics counts as having 0 trophies.
    int tier = _arenaSet->GetAffordableArenaTier(trophies);
    // An id that has no chest for this tier is left out.
    for (const std::string& id : _initData->LootboxConfigs.LootboxesInShop)
        if (const Lootbox* box = _initData->GetLootbox(id, tier)) chests->Lootboxes.push_back(*box);
    AddCategoryPanel(chests);

    auto bucks = std::make_shared<UIShopHardCategoryDM>();
    bucks->Category = UiShopDefaultPanel::bucksCategory;
    bucks->Items = _baseItemSet->HardCurrencyPacks;
    AddCategoryPanel(bucks);

    auto coins = std::make_shared<UIShopSoftCategoryDM>();
    coins->Category = UiShopDefaultPanel::coinsCategory;
    coins->Items = _baseItemSet->SoftCurrencyPacks;
    AddCategoryPanel(coins);
}

void UIShopMenu::AddCategoryPanel(std::shared_ptr<UIShopCategoryDM> category) {
    // There is one panel for each data model class, so a second category of the same class is
    // dropped. GetCategoryPanel relies on this to give a clear answer.
    if (GetCategoryPanel(*TypeOfObject(*category))) return;
    _shopPanels.push_back(CreatePanel(std::move(category)));
    _content->AddObject(_shopPanels.back()->RTransform());
}

UIView* UIShopMenu::CreatePanel(std::shared_ptr<UIShopCategoryDM> category) {
    const Type* type = TypeOfObject(*category);
    // Types are compared exactly, so a class derived from one of these two would get the default
    // template. UIShopHardCategoryDM and UIShopSoftCategoryDM both end there.
    const Object* panelTemplate = type == &TypeOf<UIShopPromotionsCategoryDM>() ? _promotionsPanel
                                  : type == &TypeOf<UIShopChestsCategoryDM>()   ? _chestsPanel
                                                                                : _defaultPanel;
    // The menu is passed as parent. The panels hand it on to their cards and rows, which look for
    // a UIShopMenu.
    return CreatePart(panelTemplate, _content->object, this, std::move(category));
}

void UIShopMenu::OnPrepare() {
    // All categories were added in OnInit, so one layout here covers them.
    _content->Refresh();
    // All pages are prepared when their scene starts, which is no visit.
    auto* pages = UITivaneMenuGroup::Instance();
    // A visit counts only if this page is the current one.
    if (pages && pages->CurrentMenuType() == &DataModelType()) AnalyticsManager::LogShopVisit();
}

void UIShopMenu::OnUpdateView() {
    // A plain UIShopMenuDM fails this cast, and the page then keeps its scroll position.
    auto* start = dynamic_cast<UIShopMenuStartingCategoryDM*>(DataModel());
    if (start && start->CategoryType) ScrollToCategory(*start->CategoryType);
}

UIView* UIShopMenu::GetCategoryPanel(const Type& categoryType) const {
    for (UIView* panel : _shopPanels)
        if (TypeOfObject(*panel->DataModel()) == &categoryType) return panel;
    return nullptr;
}

void UIShopMenu::ScrollToCategory(const Type& categoryType) {
    UIView* panel = GetCategoryPanel(categoryType);
    if (!panel) return LogInfo("Cant find panel of given type");
    ScrollTo(panel->RTransform());
}

void UIShopMenu::ScrollTo(const RectTransform* rect) {
    // The position comes from the stack, so the rect has to be one of the objects added to it.
    if (float position = _content->GetObjectPosition(rect); position != 0)
        _scrollRect->ScrollTo(position, scrollTime);
}

void UIShopMenu::OnShopElementButtonClick(const UIShopSingleElementDM& dataModel) {
    const BaseItem& item = *dataModel.Item;
    LogInfo("Try to buy item ", item.DisplayName(), " for ", item.Price(), " ", item.Currency());
    LogInfo(" HC ", _userProfile->Inventory->HardCurrency());
    // Only prices in coins or bucks go on to the question. With another currency the tap is logged
    // and nothing opens.
    if (item.Currency() != CurrencyCode::Coins && item.Currency() != CurrencyCode::Bucks) return;

    auto question = std::make_shared<UIShopItemPopupDM>();
    question->ItemId = item.ItemId();
    question->price = dataModel.ContentText();
    question->priceText = item.PriceText();
    question->itemIcon = item.Icon();
    // The answer comes later, when the card's data model may be gone. The callback therefore holds
    // the shared item and builds a new data model from it.
    question->onAccept = [shop = Ref(this), item = dataModel.Item] {
        shop->OnAccept(UIShopSingleElementDM(item));
    };
    UIPopupGroup::Open(question);
}

void UIShopMenu::OnAccept(const UIShopSingleElementDM& dataModel) {
    // The popup has already closed by now, so the throbber doesn't compete with it.
    BuyBehindThrobber(_shopData, *dataModel.Item, "item " + dataModel.Item->ItemId());
}

void UIShopMenu::OnShopChestsButtonClick(const UIShopSingleChestElementDM& dataModel) {
    const Lootbox& box = dataModel.Box;
    LogInfo("Try to open chest ", box.Id, ".");
    // The id is copied into the callback, because the reference to the chest may no longer be
    // valid when the purchase ends.
    BuyBehindThrobber(_shopData, &box, "lootbox with " + box.Id, [id = box.Id](Transaction* transaction) {
        auto* chest = dynamic_cast<LootboxTransaction*>(transaction);
        // The opening popup needs a reward to show. A transaction of another kind, or one without
        // a reward, opens nothing.
        if (chest && chest->Reward) UIOpenChestPopup::CustomOpen(id, *chest->Reward);
    });
}

void UIShopMenu::OnShopPromotionButtonClick(const UIShopSinglePromotionElementDM& dataModel) {
    LogInfo("Try to buy item ", dataModel.Promotion->Title(), ".");
    // The promotion itself is what is bought, and its id only names the purchase in the log.
    BuyBehindThrobber(_shopData, *dataModel.Promotion, "promotion with " + dataModel.Promotion->Id);
}

REGISTER(UIShopMenuDM);
REGISTER(UIShopMenu);
REGISTER(UIShopCategoryDM);
REGISTER(UiShopDefaultCategoryDM);
REGISTER(UIShopSoftCategoryDM);
REGISTER(UIShopHardCategoryDM);
REGISTER(UIShopMenuStartingCategoryDM);
// Each instance of the template is a type of its own and needs its own registration. A starting
// category for another class would need one more line here.
REGISTER(UIShopMenuStartingCategoryDMOf<UIShopSoftCategoryDM>);
REGISTER(UIShopMenuStartingCategoryDMOf<UIShopHardCategoryDM>);
