/*
 * Fills the popup of one ball: its figures, its rarity and the packs for sale. OnPrepare sets up
 * the pack panels and subscribes to purchases, while OnUpdateView redraws only the figures, so it
 * can run after each purchase without rebuilding the packs. A tap on a pack goes from its panel to
 * the popup, and from there to the callback in the popup's model, which does the buying.
 */
#include "screens/inventory/ball_info_popup.h"
#include "base/format.h"
#include "base/register.h"
#include "config/colors.h"
#include "engine/ui/image.h"
#include "engine/ui/rect_transform.h"
#include "engine/ui/text.h"
#include "profile/items/item_kinds.h"
#include "profile/items/item_name.h"
#include "ui/localization/gui_text.h"
#include "ui/localization/sprite_strings.h"

const Sprite* UIBallPackPanelDM::Icon() const { return Ball->Icon(); }

void UIBallPackPanel::OnUpdateView() {
    for (Image* image : _heap->FindAllInChildren<Image>(true)) image->sprite = DataModel()->Icon();
    _ballCountTMP->SetText(GuiText("INVENTORY_BALLS_POPUP_BALLS", DataModel()->BallCount));
    _priceTMP->SetText(TMPSpriteStrings::GetPrice(DataModel()->Ball->Currency(), DataModel()->Price));
}

void UIBallPackPanel::OnClick() {
    // Called through a copy, because preparing the panel anew replaces the model and would destroy
    // the function while it runs.
    auto onClick = DataModel()->OnClick;  // it may get this panel prepared anew
    onClick(DataModel()->BallCount);
}

void UIBallInfoPopup::OnInit() {
    // The panels get their parent here, once, before OnPrepare hands them their models.
    for (UIBallPackPanel* panel : _ballPackPanels) panel->Init(this);
}

void UIBallInfoPopup::OnPrepare() {
    // Removing first keeps a single subscription; otherwise one purchase would update the view
    // once for every preparation.
    DataModel()->OnBallsBought.RemoveAll(this);  // it is prepared again after a covering
    DataModel()->OnBallsBought.Add(this, &UIBallInfoPopup::UpdateView);

    const std::shared_ptr<BallItem>& ball = DataModel()->Ball;
    const GameConfig& config = DataModel()->Config;
    // Default and event balls are never sold here, even when marked buyable. They get no packs and
    // the lower window.
    const bool isSold = ball->IsBuyable() && !ball->IsDefault() && !ball->IsEvent();
    size_t packs = isSold ? config.BallPackBundlesAtShop.size() : 0;
    _window->SetHeight(packs > 0 ? _heightWithPacks : _heightWithoutPacks);
    for (size_t i = 0; i < _ballPackPanels.size(); ++i) {
        // Panels beyond the configured bundles are hidden, and bundles beyond the panels are not
        // shown: with 2 bundles and 3 panels the third is switched off.
        _ballPackPanels[i]->object->SetActive(i < packs);
        if (i >= packs) continue;
        auto pack = std::make_shared<UIBallPackPanelDM>();
        pack->Ball = ball;
        pack->PackCount = config.BallPackBundlesAtShop[i];
        // The price is per ball, not per pack: 3 packs of 10 make 30 balls, which at 2 each cost
        // 60.
        pack->BallCount = pack->PackCount * config.BallPackSize;
        pack->Price = ball->Price() * pack->BallCount;
        pack->OnClick = [this](int count) { OnBuyClick(count); };
        _ballPackPanels[i]->Prepare(pack);
        _ballPackPanels[i]->UpdateView();
    }
}

void UIBallInfoPopup::OnUpdateView() {
    const BallItem& ball = *DataModel()->Ball;
    _ballNameTMP->SetText(ItemName(ball));
    _ballImage->sprite = ball.Icon();
    _packsTMP->object->SetActive(!ball.IsDefault());
    _packsTMP->SetText(GuiText("INVENTORY_BALLS_POPUP_BALLS", ball.Count()));
    _ballHPValueTMP->SetText(ToText(ball.BounceCount()));
    _startingBallsValueTMP->SetText(ToText(ball.InitialCount()));
    _guidelineLengthValueTMP->SetText(Format("{0}", ball.BallStat().GuidelineLength));
    _ballRarityTMP->SetText(GetRarityName(ball.Rarity()));
    _topBarImage->SetColor(GetRarityColor(ball.Rarity()));
    _bottomBarImage->SetColor(GetRarityColor(ball.Rarity()));
}

void UIBallInfoPopup::OnBuyClick(int count) {
    // A tap can still arrive when the popup is no longer among the open ones; it then buys
    // nothing.
    if (UIPopupGroup::IsPopupOpen(DataModelType())) DataModel()->OnBuyClick(*DataModel(), count);
}

std::string UIBallInfoPopup::GetRarityName(int rarity) {
    switch (rarity) {
        case 2: return GuiText("INVENTORY_BALLS_RARITY_RARE");
        case 3: return GuiText("INVENTORY_BALLS_RARITY_EPIC");
        case 4: return GuiText("INVENTORY_BALLS_RARITY_EVENT");
        default: return GuiText("INVENTORY_BALLS_RARITY_COMMON");
    }
}

Color UIBallInfoPopup::GetRarityColor(int rarity) {
    // Takes the same range as GetRarityName gives names to, so an unknown rarity such as 7 is
    // common in both name and colour.
    return rarity >= 2 && rarity <= 4 ? RarityColors::BallRarityToColor(rarity) : RarityColors::Common;
}

REGISTER(UIBallPackPanelDM);
REGISTER(UIBallPackPanel);
REGISTER(UIBallInfoPopupDM);
REGISTER(UIBallInfoPopup);
