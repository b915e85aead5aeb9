/*
 * Keeps the list of balls that fit an arena's tier, shows one of them, and selects it or sells
 * more of it. Initialize must come first, as it builds the list and the index that the other
 * methods read. Turning moves the index and redraws, and may select the ball on the way. A ball
 * that has run out can be shown and bought, but not selected. A selection is stored in Prefs under
 * the tier and announced by OnBallSelected.
 */
#include "screens/arena_select/ui_ball_select_panel.h"
#include <algorithm>
#include "base/format.h"
#include "base/register.h"
#include "config/colors.h"
#include "config/sprites_manager.h"
#include "core/store/prefs_keys.h"
#include "engine/app/prefs.h"
#include "engine/draw/particles.h"
#include "engine/motion/tween.h"
#include "engine/ui/image.h"
#include "engine/ui/text.h"
#include "profile/items/base_item_set.h"
#include "profile/items/item_name.h"
#include "profile/user_profile.h"
#include "profile/user_profile_inventory.h"
#include "profile/user_profile_settings.h"
#include "screens/shop/purchase.h"
#include "ui/framework/loading_throbber.h"
#include "ui/framework/notice.h"
#include "ui/localization/gui_text.h"
#include "ui/localization/sprite_strings.h"

namespace {
constexpr int ballsInPack = 9;
constexpr float popScale = 0.6f, popTime = 0.25f;  // of the next ball's picture; seconds
}  // namespace

std::string UIBallSelectPanel::GetSelectedBall(int arenaTier) {
    // The tier is part of the key, so a choice for tier 2 leaves that of tier 3 as it was.
    return Prefs::GetString(Concat(PrefsKeys::SelectedBall, arenaTier));
}

void UIBallSelectPanel::SetSelectedBall(int arenaTier, const std::string& ballId) {
    Prefs::SetString(Concat(PrefsKeys::SelectedBall, arenaTier), ballId);
}

void UIBallSelectPanel::Initialize(int arenaTier) {
    _arenaTier = arenaTier;
    _index = 0;
    _availableBalls.clear();
    for (BallItem* ball : _items->Balls)
        if (IsAvailable(*ball)) _availableBalls.push_back(Shared(ball));
    object->SetActive(HasBalls());
    _previousButton->SetActive(_availableBalls.size() > 1);
    _nextButton->SetActive(_availableBalls.size() > 1);
    // Display needs a ball: on an empty list its at() would throw.
    if (!HasBalls()) return;
    // The last choice is another one only when it has run out: there he may buy more of it.
    for (const std::string& id :
         {_userProfile->Inventory->GetBallFor(arenaTier)->ItemId(), GetSelectedBall(arenaTier)}) {
        // The later match wins: with balls A, B and C, A in the inventory and B remembered, the
        // index goes to 0 and then to 1. An id that is not in the list changes nothing, and
        // without a match the first ball stays.
        auto ball = std::ranges::find(_availableBalls, id, &BallItem::ItemId);
        if (ball != _availableBalls.end()) _index = size_t(ball - _availableBalls.begin());
    }
    Display();
}

// Also one that has run out, if there is more of it to buy.
bool UIBallSelectPanel::IsAvailable(const BallItem& ball) const {
    // Without settings nothing is available, not even a ball in stock, and the panel hides.
    if (!_userProfile->Settings || ball.Tier() > _arenaTier) return false;
    return ball.Count() != 0 ||
           (ball.IsBuyable() &&
            std::ranges::any_of(_userProfile->Settings->PVPBallHistoryChange(),
                                [&](const auto& had) { return had.first == ball.ItemId(); }));
}

void UIBallSelectPanel::Turn(int step) {
    // The size is added so that a step back from the first ball wraps: with 3 balls, index 0 and
    // step -1 give (0 + 3 - 1) % 3 = 2. The cast of -1 works because unsigned sums wrap around.
    // The list must not be empty, as its size is the divisor.
    _index = (_index + _availableBalls.size() + size_t(step)) % _availableBalls.size();
    DisplayChosen();
    _ballIcon->object->SetLocalScale({popScale, popScale, 1});
    ScaleTo(_ballIcon->object, {1, 1, 1}, popTime).WithEase(Ease::OutBack);
}

void UIBallSelectPanel::Display() {
    const BallItem& ball = *_availableBalls.at(_index);
    _ballName->SetText(ItemName(ball));
    _ballIcon->sprite = SpritesManager::GetSprite(SpriteType::Ball, ball.ItemId());
    _header->SetColor(RarityColors::BallRarityToColor(ball.Rarity()));
    _initialCountTMP->SetText(std::to_string(ball.InitialCount()));
    _bounceCountTMP->SetText(std::to_string(ball.BounceCount()));
    _guidelineCountTMP->SetText(Format("{0}", ball.BallStat().GuidelineLength));

    _progressContainer->SetActive(ball.Count() != 0);
    _buyBallsContainer->SetActive(ball.Count() == 0);
    // The price is for the whole pack: at 5 for one ball it shows 45.
    _buyBallsCostTMP->SetText(TMPSpriteStrings::GetPrice(ball.Currency(), ballsInPack * ball.Price()));
    _amountLabel->SetText(ball.IsDefault() ? GuiText("INVENTORY_BALLS_UNLIMITED")
                                           : GuiText("CHOOSER_STOCK", ball.Count()));
}

// One that has run out is only looked at: a friend may challenge him at any time, and he plays the last one
// that he can.
void UIBallSelectPanel::DisplayChosen() {
    Display();
    if (_selectCurrentlyDisplayed && _availableBalls[_index]->Count() != 0) Select();
}

bool UIBallSelectPanel::TakeBall() {
    // Having nothing to choose from is no obstacle, so the caller may go on.
    if (!HasBalls()) return true;
    if (_availableBalls[_index]->Count() != 0) {
        Select();
        return true;
    }
    ShowNotice("FT_PLAY_WITHOUT_BALL");
    _panelGlow->Play();
    return false;
}

// Doesn't look at the stock itself: both callers check that the count isn't 0.
void UIBallSelectPanel::Select() {
    BallItem& ball = *_availableBalls.at(_index);
    ball.Select();
    SetSelectedBall(_arenaTier, ball.ItemId());
    OnBallSelected();
}

void UIBallSelectPanel::OnBuyBallsClick() {
    // Drops a second click while the first purchase is unanswered: exchange sets the flag and
    // returns its old value.
    if (std::exchange(_isBuying, true)) return;
    BallItem& ball = *_availableBalls.at(_index);
    _userProfile->Inventory->BuyBalls(ball, ballsInPack, [self = Ref(this)](bool isBought) {
        if (isBought) PlayBoughtSound();
        // The sound above needs no panel; what follows touches its members, and the panel may be
        // gone when the answer comes.
        if (!self) return;
        self->_isBuying = false;
        // Redraws the new count, and may select the ball now that it is in stock.
        if (isBought) self->DisplayChosen();
    });
    GlobalLoadingThrobber::Show(this, [this] { return !_isBuying; });
}

REGISTER(UIBallSelectPanel);
