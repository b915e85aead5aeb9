/*
 * Shows running promotions as rows in the shop and keeps those rows in step with the promotions'
 * state. The category makes its first rows when it is prepared. After that, each state change
 * event adds or removes the matching row, and the stacks around it are laid out again. A row fills
 * its texts and countdown from its promotion, and a tap hands that promotion to the special offer
 * popup.
 */
#include "screens/shop/promotion_category.h"
#include "base/register.h"
#include "engine/ui/text.h"
#include "profile/items/base_item_set.h"
#include "profile/shop/promotion.h"
#include "profile/shop/reward_lines.h"
#include "screens/chests/timer_panel.h"
#include "screens/shop/shop_texts.h"
#include "screens/shop/special_offer_popup.h"
#include "ui/widgets/stacked_content.h"

namespace {
constexpr size_t rewardLines = 3;
}

// ---- Row

std::string UIShopPromoPanel::PromotionId() const { return DataModel() ? DataModel()->Promotion->Id : ""; }

void UIShopPromoPanel::OnInit() {
    if (!dynamic_cast<UIShopMenu*>(Parent())) LogError("Cannot find a UIShopMenu into parent.");
    _timerPanel->Init(this);
}

void UIShopPromoPanel::OnPrepare() {
    const BasePromotion& promotion = *DataModel()->Promotion;
    // This may be dereferenced because AddPromotionPanel makes no row for a promotion without a
    // bundle.
    const BundleItem& bundle = *BundleOf(promotion);
    std::vector<std::string> rewards = BundleItemExtension::GetTextRewards(bundle, *_baseItemSet);
    std::string list;
    // With five rewards the first three are listed, each on its own line, and the closing text
    // follows them.
    for (size_t i = 0; i < std::min(rewards.size(), rewardLines); ++i) list += "- " + rewards[i] + "\n";

    _promotionTitleTMP->SetText(promotion.Title());
    _promotionDescTMP->SetText(promotion.Description());
    _promotionRewardsTMP->SetText(list + GuiText("PROMOTION_ANDMORE"));
    _buyButtonPriceTMP->SetText(bundle.PriceText());
    SetTimer();
}

void UIShopPromoPanel::SetTimer() { ShowCountdown(_timerPanel, *DataModel()->Promotion); }

void UIShopPromoPanel::OnShopButtonClick() { UISpecialOfferPopup::Offer(DataModel()->Promotion); }

// ---- Category

void UiShopPromotionCategoryPanel::OnInit() {
    // This is subscribed before the data model is set, so the handler must cope with having none.
    BasePromotion::OnPromotionStateChanged.Add(this, &UiShopPromotionCategoryPanel::UpdatePromotionPanel);
}

void UiShopPromotionCategoryPanel::OnPrepare() {
    for (const auto& promotion : DataModel()->Promotions)
        if (promotion->IsRunning()) AddPromotionPanel(promotion);
    FollowRows();
}

void UiShopPromotionCategoryPanel::UpdatePromotionPanel(BasePromotion* promotion) {
    if (!DataModel()) return;
    // The event brings a raw pointer. It is matched by address to the shared one in the list, so
    // that a new row can share ownership. A promotion outside the list changes no row.
    for (const auto& listed : DataModel()->Promotions)
        if (listed.get() == promotion)
            IsDirty = promotion->IsRunning() ? AddPromotionPanel(listed) : RemovePromotionPanel(*promotion);
    FollowRows();
}

bool UiShopPromotionCategoryPanel::AddPromotionPanel(const std::shared_ptr<BasePromotion>& promotion) {
    // A repeated event for a running promotion ends here, as its id already has a row.
    if (RowOf(*promotion) || !BundleOf(*promotion)) return false;
    if (!promotion->IsRunning()) LogInfo("Panel for unactive promotion were created.");
    auto row = std::make_shared<UIShopSinglePromotionElementDM>();
    row->Promotion = promotion;
    // The row gets this panel's parent, not the panel itself, because its OnInit looks for a
    // UIShopMenu there.
    UIView* panel =
        CreatePart(_rowTemplate, _promotionsContent->object, dynamic_cast<UIView*>(Parent()), row);
    _panels.push_back(panel->Get<UIShopPromoPanel>());
    _promotionsContent->AddObject(panel->RTransform());
    return true;
}

bool UiShopPromotionCategoryPanel::RemovePromotionPanel(const BasePromotion& promotion) {
    UIShopPromoPanel* row = RowOf(promotion);
    if (!row) return false;
    // The row leaves the stack and the list before it is destroyed, so that neither keeps a
    // destroyed object.
    _promotionsContent->RemoveObject(row->RTransform());
    std::erase(_panels, row);
    row->object->Destroy();
    return true;
}

UIShopPromoPanel* UiShopPromotionCategoryPanel::RowOf(const BasePromotion& promotion) const {
    for (UIShopPromoPanel* row : _panels)
        if (row->PromotionId() == promotion.Id) return row;
    return nullptr;
}

// The stacks are laid out from the inside, so that the page's follows this one's new height.
void UiShopPromotionCategoryPanel::FollowRows() {
    // The title is hidden together with the last row, so an empty category shows no heading.
    _title->SetActive(!_panels.empty());
    for (Object* at = _promotionsContent->object; at; at = at->Parent())
        if (auto* stack = at->Get<GUIVerticalContent>()) stack->Refresh();
}

REGISTER(UIShopSinglePromotionElementDM);
REGISTER(UIShopPromoPanel);
REGISTER(UIShopPromotionsCategoryDM);
REGISTER(UiShopPromotionCategoryPanel);
