/*
 * Builds the inventory's ball sections, draws their tiles and buys balls for the info popup. Balls
 * are grouped with events first and then by arena, and empty groups are dropped. A tap on a tile
 * opens the popup if the ball is unlocked; a purchase there returns to the tab, which sends it to
 * the profile's inventory under a loading throbber. On success the tab is redrawn first, and then
 * the popup is told.
 */
#include "screens/inventory/balls_tab.h"
#include <algorithm>
#include "base/register.h"
#include "config/colors.h"
#include "config/init_data.h"
#include "engine/ui/image.h"
#include "engine/ui/text.h"
#include "profile/items/base_item_set.h"
#include "profile/items/item_name.h"
#include "profile/user_profile.h"
#include "profile/user_profile_inventory.h"
#include "profile/user_profile_settings.h"
#include "screens/inventory/ball_info_popup.h"
#include "screens/shop/purchase.h"
#include "screens/shop/shop_texts.h"
#include "ui/framework/loading_throbber.h"
#include "ui/kit/goods.h"

// ---- Tab

UIBallsInventoryPanel::BallGroup UIBallsInventoryPanel::CreateGroup(
    const std::string& key, const std::function<bool(const BallItem&)>& filter) const {
    // An empty list is a valid result; the caller decides whether such a group is shown.
    BallGroup group{key, {}};
    for (BallItem* ball : _baseItemSet->Balls)
        if (ball->IsEnabled() && filter(*ball)) group.List.push_back(ball);
    return group;
}

UIBallsTierDM::UIBallsTierDM(std::string arenaName, int tier, const std::vector<BallItem*>& balls)
    : ArenaName(std::move(arenaName)), Tier(tier) {
    for (BallItem* ball : balls) Balls.push_back(std::make_shared<UIBallPanelDM>(*ball));
}

void UIBallsInventoryPanel::AddSections() {
    std::vector groups{CreateGroup("INVENTORY_BADGE_EVENT", &BallItem::IsEvent)};
    int lastArena = 0;
    // The arenas need not be listed by tier, so the highest is searched for. Without arenas it
    // stays 0 and only the event group remains.
    for (const ArenaData& arena : _initData->ArenaConfig.ArenaData)
        lastArena = std::max(lastArena, arena.Tier);
    for (int arena = 1; arena <= lastArena; ++arena)
        groups.push_back(CreateGroup(ArenaTitleKey(arena), [arena](const BallItem& ball) {
            // A ball with tier 0 or less belongs to the first arena. Event balls are left out here
            // because their own group already has them, so none appears twice.
            return !ball.IsEvent() && std::max(ball.Tier(), 1) == arena;
        }));
    int sections = 0;
    for (const BallGroup& group : groups) {
        if (group.List.empty()) continue;
        // Numbers count only the sections shown. With no event balls the first filled arena gets
        // 0; with some, it gets 1.
        AddSection(std::make_shared<UIBallsTierDM>(group.Key, sections++, group.List));
    }
}

// Owning the ball is enough. Otherwise its id must appear in the PVP ball history, which keeps a
// ball unlocked after the last one is spent. Without settings there is no history to ask, so the
// ball counts as locked.
bool UIBallsInventoryPanel::IsUnlocked(const BallItem& ball) const {
    if (ball.Owned()) return true;
    if (!_userProfile->Settings) return false;
    return std::ranges::any_of(_userProfile->Settings->PVPBallHistoryChange(),
                               [&](const auto& entry) { return entry.first == ball.ItemId(); });
}

void UIBallsInventoryPanel::OnBallPanelClick(const UIBallPanelDM& dataModel) {
    // The same test decides how the tile is drawn, so a card drawn as locked also answers as
    // locked.
    if (!IsUnlocked(*dataModel.Ball)) return ShowNotice("FT_INVENTORY_BALL_LOCKED");
    auto info = std::make_shared<UIBallInfoPopupDM>();
    info->Ball = dataModel.Ball;
    info->Config = _initData->GameConfigs;
    info->OnBuyClick = [tab = Ref(this)](auto& popup, int count) { tab->OnBallsBuyClick(popup, count); };
    UIPopupGroup::Open(info);
}

void UIBallsInventoryPanel::OnBallsBuyClick(UIBallInfoPopupDM& dataModel, int ballCount) {
    // Shared by the throbber and the answer, as both outlive this call.
    auto isAnswered = std::make_shared<bool>(false);
    GlobalLoadingThrobber::Show(this, [isAnswered] { return *isAnswered; });
    // The answer may come after the tab or the popup has gone, so both are held as Refs and tested
    // before use. The flag is set before anything else, so that a failed purchase or a vanished
    // tab still ends the waiting.
    auto onAnswer = [isAnswered, tab = Ref(this), popup = Ref(&dataModel)](bool success) {
        *isAnswered = true;
        if (!tab || !success) return;
        PlayBoughtSound();
        tab->UpdateView();
        // Makes the popup redraw its count, which OnPrepare subscribed for; a closed popup is
        // simply passed over.
        if (popup) popup->OnBallsBought();
    };
    _userProfile->Inventory->BuyBalls(*dataModel.Ball, ballCount, onAnswer);
}

// ---- Section

void UIBallsDefaultPanel::OnPrepare() {
    ShowHeader(DataModel()->ArenaName, DataModel()->Tier);
    for (const auto& tile : DataModel()->Balls)
        AddElement(tile)->object->name += " (" + tile->Ball->ItemId() + ")";
}

// ---- Tile

UIBallPanelDM::UIBallPanelDM(BallItem& ball) : UIInventoryTileDM(ball), Ball(Shared(&ball)) {}

bool UIBallPanel::DisplayIndicator() const { return DataModel()->Ball->DisplayIndicator(); }

void UIBallPanel::OnUpdateView() {
    const BallItem& ball = *DataModel()->Ball;
    // A tile without a balls tab as its parent is drawn as locked.
    bool isUnlocked = Tab() && Tab()->IsUnlocked(ball);
    // Having none left is what turns the stock label into a buy button. Default and event balls
    // never get one, even at a count of 0.
    bool wantsBuying = ball.Count() <= 0 && !ball.IsDefault() && !ball.IsEvent();  // those two have no packs
    _card->Show({.picture = ball.Icon(),
                 .name = ItemName(ball),
                 .color = RarityColors::BallRarityToColor(ball.Rarity()),
                 .isLocked = !isUnlocked,
                 .isNew = ball.DisplayIndicator()});
    // Stock and button never show together. A ball with 3 left shows its stock if unlocked; at 0
    // it shows the button instead. A locked default or event ball shows neither.
    _stock->SetActive(!wantsBuying && isUnlocked);
    _ballAmountTMP->SetText(ball.IsDefault() ? GuiText("INVENTORY_BALLS_UNLIMITED")
                                             : GuiText("INVENTORY_BALLS_POPUP_BALLS", ball.Count()));
    _buyButton->object->SetActive(wantsBuying);
    // A locked ball keeps the button's place, but its label points to chests and its colour is
    // navy, as a tap won't open the popup.
    _buyLabel->SetText(GuiText(isUnlocked ? "SHOP_BUY" : "INVENTORY_BALLS_IN_CHESTS"));
    _buyButton->sprite = Sprite::Find(isUnlocked ? "kit/button_green" : "kit/button_navy");
    DataModel()->IsDirty = false;
}

void UIBallPanel::OnClick() {
    if (!Tab()) return;
    // Cleared before the tab is updated, so that the new mark is gone on the next drawing, whether
    // or not the ball was unlocked.
    DataModel()->Ball->SetDisplayIndicator(false);
    Tab()->OnBallPanelClick(*DataModel());
    Tab()->UpdateView();
}

const std::string& UIBallPanel::BallId() const { return DataModel()->Ball->ItemId(); }

REGISTER(UIBallPanelDM);
REGISTER(UIBallsTierDM);
REGISTER(UIBallsInventoryPanel);
REGISTER(UIBallsDefaultPanel);
REGISTER(UIBallPanel);
