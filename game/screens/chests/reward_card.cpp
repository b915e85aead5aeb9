/*
 * Turns a chest's reward into cards and draws a card with its progress bar. The cards are made
 * from the inventory as it stands after booking, so the count from before is worked out backwards.
 * A panel picks its slider when prepared and fills its pictures and texts when updated.
 * ShowProgress then drops the bar into place and counts from the old amount to the new one, and
 * HideProgress breaks that off.
 */
#include "screens/chests/reward_card.h"
#include "base/format.h"
#include "base/log.h"
#include "base/register.h"
#include "config/colors.h"
#include "config/init_data.h"
#include "config/sprites_manager.h"
#include "engine/motion/tween.h"
#include "engine/ui/image.h"
#include "engine/ui/rect_transform.h"
#include "engine/ui/slider.h"
#include "engine/ui/text.h"
#include "profile/chests/chest_slots_system.h"
#include "profile/items/base_item_set.h"
#include "profile/items/item_name.h"
#include "profile/user_profile_inventory.h"
#include "ui/localization/gui_text.h"
#include "ui/localization/sprite_strings.h"

namespace {
using Card = UIChestRewardInfoPanelDM;

constexpr float barDrop = 150;                      // canvas units
constexpr float dropTime = 0.3f, countTime = 0.3f;  // seconds

std::shared_ptr<Card> MakeCard(ChestRewardType type, std::string_view picture, std::string name, Color glow,
                               int gained, int owned) {
    auto card = std::make_shared<Card>();
    card->RewardType = type;
    card->Icon = SpritesManager::GetSprite(picture);
    card->DisplayName = std::move(name);
    card->GlowColor = glow;
    card->Count = gained;
    // The owned amount already includes the gain: 120 owned with 20 gained means 100 before.
    card->PreviousCount = owned - gained;
    return card;
}

int CardsToNextLevel(const AvatarItem& avatar, const InitData& initData) {
    const auto& tables = initData.RarityUpgradeCosts.RarityUpgradeCosts;
    // -1 stands for no next level. A negative rarity becomes a huge number in the cast, so it
    // fails the same test as one past the end.
    if (avatar.IsMaxed() || size_t(avatar.Rarity()) >= tables.size()) return -1;
    const auto& amounts = tables[size_t(avatar.Rarity())].AmountToUpgrade;
    // The present level is the index, so level 3 reads the fourth amount.
    return size_t(avatar.Level) < amounts.size() ? amounts[size_t(avatar.Level)] : -1;
}

std::shared_ptr<Card> MakeItemCard(const ItemInstance& granted, const BaseItem& item,
                                   const InitData& initData) {
    // Starts out as a power-up, and the casts below change that for balls and avatars. An absent
    // increment counts as 0.
    auto card = MakeCard(ChestRewardType::PowerUp, granted.ItemId, ItemName(item), Color{},
                         granted.UsesIncrementedBy.value_or(0), item.Count());
    card->CountPrefix = "x";  // a name has one form, so "+10 Bubble" would be no phrase
    if (auto* ball = dynamic_cast<const BallItem*>(&item)) {
        // Rarities 1 to 3 have colours of their own, and anything else gets the event colour.
        bool isUsual = ball->Rarity() >= 1 && ball->Rarity() <= 3;
        card->RewardType = ChestRewardType::Ball;
        card->GlowColor = isUsual ? RarityColors::BallRarityToColor(ball->Rarity()) : RarityColors::Event;
        card->MaxCount = initData.GameConfigs.BallPackSize;
        card->ShouldColorTopBar = true;
    } else if (auto* avatar = dynamic_cast<const AvatarItem*>(&item)) {
        card->RewardType = ChestRewardType::Avatar;
        card->GlowColor = RarityColors::Avatar;
        card->MaxCount = CardsToNextLevel(*avatar, initData);
        card->IsFrameVisible = true;
    }
    return card;
}
}  // namespace

RewardCards MakeRewardCards(const ChestReward& reward, const UserProfileInventory& inventory,
                            const BaseItemSet& items, const InitData& initData) {
    RewardCards cards;
    // The order here is the order in which the cards are shown: currencies first, then the items
    // as the reward lists them. A currency of zero gets no card.
    if (reward.SoftCurrency > 0)
        cards.push_back(MakeCard(ChestRewardType::SoftCurrency, "MiniCoins",
                                 GuiText("COINS", reward.SoftCurrency), RarityColors::Coins,
                                 reward.SoftCurrency, inventory.SoftCurrency()));
    if (reward.HardCurrency > 0)
        cards.push_back(MakeCard(ChestRewardType::HardCurrency, "MiniBucks",
                                 GuiText("BUCKS", reward.HardCurrency), RarityColors::Bucks,
                                 reward.HardCurrency, inventory.HardCurrency()));
    for (const ItemInstance& granted : reward.Items) {
        if (const BaseItem* item = items.Find(granted.ItemId))
            cards.push_back(MakeItemCard(granted, *item, initData));
        else
            LogWarning("A chest holds an item that is not in the catalogue: ", granted.ItemId);
    }
    return cards;
}

void UIChestRewardInfoPanel::OnPrepare() {
    // A panel that lacks either slider chooses none here, and the progress methods do nothing
    // while none is chosen.
    if (!_sliderDefault || !_sliderAvatar) return;
    _sliderDefault->object->SetActive(false);
    _sliderAvatar->object->SetActive(false);
    if (_progressBall) _progressBall->SetActive(false);
    _currentSlider = DataModel()->RewardType == ChestRewardType::Avatar ? _sliderAvatar : _sliderDefault;
}

void UIChestRewardInfoPanel::OnUpdateView() {
    const Card& card = *DataModel();
    // The parts are optional, so one class can serve panels that show less.
    if (_iconImage) _iconImage->sprite = card.Icon;
    if (_nameTMP) _nameTMP->SetText(card.DisplayName);
    if (_countTMP) _countTMP->SetText(Format("{0}{1:n0}", card.CountPrefix, card.Count));
    for (const Ref<Image>& glow : {_glowImage, _glowStaticImage, _glowExplosionImage})
        if (glow) glow->SetColor(card.GlowColor);
    if (_topBarImage) _topBarImage->SetColor(card.ShouldColorTopBar ? card.GlowColor : RarityColors::Common);
    if (_frameGO) _frameGO->SetActive(card.IsFrameVisible);
}

void UIChestRewardInfoPanel::ShowProgress() {
    if (!_currentSlider) return;
    Object* bar = _currentSlider->object;
    bar->SetActive(true);
    // Each slider has its own label, so it is looked up for the chosen one, and before
    // UpdateProgress writes to it.
    _tmp = bar->FindInChildren<Text>();
    _currentSlider->SetMinValue(0);
    // A limit of -1, for an avatar without a next level, becomes 0 here.
    _currentSlider->SetMaxValue(float(std::max(DataModel()->MaxCount, 0)));
    _currentSlider->SetValue(float(DataModel()->PreviousCount));
    // Puts the old amount on the label before the bar moves.
    UpdateProgress(0);

    bar->Rect()->SetAnchoredPosition({});
    // Runs only when the drop is done. Both tweens belong to the bar, so cancelling the bar's
    // tweens stops either of them.
    auto countUp = [this, bar] {
        ValueTo(bar, 0, float(DataModel()->Count), countTime, [this](float gained) {
            UpdateProgress(gained);
        }).WithEase(Ease::OutSine);
    };
    ValueTo(bar, 0, -barDrop, dropTime,
            [bar](float y) {
                bar->Rect()->SetAnchoredPosition({0, y});
            })
        .WithEase(Ease::OutBack)
        .OnDone(countUp);
}

void UIChestRewardInfoPanel::HideProgress() {
    if (!_currentSlider) return;
    // A count left running would go on writing, and with the data of the next card once the panel
    // is prepared anew.
    Tweens::CancelAll(_currentSlider->object);
    _currentSlider->object->SetActive(false);
}

void UIChestRewardInfoPanel::UpdateProgress(float gained) {
    const Card& card = *DataModel();
    // Rounded down, so the label shows only whole steps: 100 before and 3.7 gained reads 103, and
    // the full gain comes at the end.
    _tmp->SetText(ProgressText(card.PreviousCount + int(std::floor(gained))));
    // The bar of a ball stays at the old amount while its label counts; the others move smoothly,
    // fractions included.
    if (card.RewardType != ChestRewardType::Ball)
        _currentSlider->SetValue(float(card.PreviousCount) + gained);
}

std::string UIChestRewardInfoPanel::ProgressText(int owned) const {
    const Card& card = *DataModel();
    if (card.RewardType == ChestRewardType::Ball)
        return Format(GuiText("INVENTORY_BALLS_POPUP_BALLS"), owned);
    // Without a positive limit the second value goes unused: 30 of 50 reads "30/50", and 30 with
    // no limit reads "30".
    std::string amount = Format(card.MaxCount > 0 ? "{0:n0}/{1:n0}" : "{0:n0}", owned, card.MaxCount);
    if (card.RewardType == ChestRewardType::SoftCurrency)
        return " " + amount + TMPSpriteStrings::SoftCurrency;
    if (card.RewardType == ChestRewardType::HardCurrency)
        return " " + amount + TMPSpriteStrings::HardCurrency;
    return amount;
}

REGISTER(UIChestRewardInfoPanelDM);
REGISTER(UIChestRewardInfoPanel);
