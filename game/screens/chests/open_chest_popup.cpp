/*
 * Runs the opening of a chest, from the wait for its reward to the summary of its cards. The data
 * model stores the reward, whether that comes before or after the popup is ready, and the popup
 * makes cards of it and starts the ShowCards routine. That routine waits on flags which the
 * animation callbacks raise as a card flies out. Taps drive the chest's animator, ask for the next
 * card, or raise the same flags themselves to skip a flight.
 */
#include "screens/chests/open_chest_popup.h"
#include "backend/untold.h"
#include "base/register.h"
#include "config/init_data.h"
#include "config/sprites_manager.h"
#include "core/sound/sound_manager.h"
#include "engine/app/time.h"
#include "engine/motion/animator.h"
#include "engine/motion/tween.h"
#include "engine/ui/canvas_group.h"
#include "engine/ui/image.h"
#include "engine/ui/text.h"
#include "match/show/camera_controller.h"
#include "profile/items/base_item_set.h"
#include "profile/user_profile.h"
#include "profile/user_profile_settings.h"
#include "screens/chests/chest_summary_panel.h"
#include "services/analytics/analytics_manager.h"
#include "ui/framework/notice.h"
#include "ui/widgets/explosion_glow.h"

namespace {
constexpr float growTime = 0.3f, shakeTime = 0.2f, backdropTime = 0.15f;  // seconds

void Grow(Object* thing, Ease ease) {
    thing->SetActive(true);
    thing->SetLocalScale({0, 0, 1});
    ScaleTo(thing, {1, 1, 1}, growTime).WithEase(ease);
}

std::shared_ptr<UIOpenChestPopupDM> MakeChest(const std::string& lootboxId) {
    auto chest = std::make_shared<UIOpenChestPopupDM>();
    chest->LootboxId = lootboxId;
    return chest;
}

void OpenHopping(const std::shared_ptr<UIOpenChestPopupDM>& chest) {
    // Without a popup opened here there is neither a log entry nor a hopping sound.
    if (!UIPopupGroup::Open(chest)) return;
    AnalyticsManager::LogScreen("OpenChest");
    SoundManager::Instance()->PlayLoop(SoundId::menu_chest_hop);
}
}  // namespace

void UIOpenChestPopupDM::TriggerChestRewardReceived(const ChestReward& reward) {
    // The first reward stands, and a second one is ignored.
    if (Reward) return;
    // Stored before the event is raised, so a popup that is not listening yet finds it in
    // OnPrepare.
    Reward = reward;
    onChestRewardReceived(reward);
}

// ---- Ways in

void UIOpenChestPopup::CustomOpen(const std::string& lootboxId) {
    auto chest = MakeChest(lootboxId);
    // Queued whether or not the popup opens now, so that the answer can still find its chest.
    _dmQueue.push_back(chest);
    OpenHopping(chest);
}

void UIOpenChestPopup::CustomOpen(const std::string& lootboxId, const ChestReward& reward) {
    auto chest = MakeChest(lootboxId);
    OpenHopping(chest);
    // Works in either case: a prepared popup hears the event, and a later one finds the stored
    // reward.
    chest->TriggerChestRewardReceived(reward);
}

std::shared_ptr<UIOpenChestPopupDM> UIOpenChestPopup::GetLastDataModel() {
    if (_dmQueue.empty()) return nullptr;
    // The front is the chest that has waited longest, so answers are matched to chests in the
    // order of asking.
    auto oldest = _dmQueue.front();
    _dmQueue.pop_front();
    return oldest;
}

void UIOpenChestPopup::FailOldest() {
    auto chest = GetLastDataModel();
    if (!chest) return;
    // A popup that is covered now is not closed below; it reads this flag when it is next prepared
    // and closes then.
    chest->HasFailed = true;
    ShowNotice("FT_SOMETHINGWENTWRONG");
    if (UIPopupGroup::CurrentPopupDM() == chest) UIPopupGroup::Close(TypeOf<UIOpenChestPopupDM>());
}

void UIOpenChestPopup::OpenWithReward(const std::string& lootboxId, const ChestReward& reward) {
    auto chest = MakeChest(lootboxId);
    UIPopupGroup::Open(chest, [chest, reward] { chest->TriggerChestRewardReceived(reward); });
}

// ---- The popup's life

void UIOpenChestPopup::OnInit() {
    _animatedRewardInfoPanel->Init(this);
    _summaryPanel->Init(this);
}

void UIOpenChestPopup::OnPrepare() {
    _summaryPanel->object->SetActive(false);
    _remainingRewardsRoot->SetActive(false);
    _tapTextTMP->object->SetActive(false);
    _spinner->SetActive(true);
    _chestAnimator->object->SetActive(true);
    _chestRewardAnimator->object->SetActive(true);
    _animatedRewardInfoPanel->HideProgress();
    _explosionGlow->Clean();
    _backdrop->SetAlpha(0);
    SetDisplayedRewardCount(0);
    ResetCardFlags();
    _closeChestTrigger = false;
    // Has to be set before a stored reward is handled below, since HandleChestReward clears it;
    // the other way round, taps would stay ignored.
    _waitingForChestReward = true;

    if (DataModel()->HasFailed) return Close();
    if (DataModel()->Reward) return HandleChestReward(*DataModel()->Reward);
    // Reached only while the outcome is still open.
    DataModel()->onChestRewardReceived.Add(this, &UIOpenChestPopup::HandleChestReward);
}

void UIOpenChestPopup::OnUpdateView() {
    const std::string& id = DataModel()->LootboxId;
    _chestBottom->sprite = SpritesManager::GetSprite(id + "_Bottom");
    _chestLidClosed->sprite = SpritesManager::GetSprite(id + "_Top_Closed");
    _chestLidOpen->sprite = SpritesManager::GetSprite(id + "_Top_Open");
}

void UIOpenChestPopup::OnCloseEnd() {
    _rewardInfoDMs.clear();
    DataModel()->onChestRewardReceived.Remove(this, &UIOpenChestPopup::HandleChestReward);
}

// The backdrop fills the screen, so it fades while the rest grows and shrinks.
void UIOpenChestPopup::Update() {
    // The share of a full fade that this frame covers: 0.03 of 0.15 seconds changes alpha by 0.2.
    // Unscaled time keeps the fade going when game time is slowed.
    float change = Time::UnscaledDelta() / backdropTime;
    _backdrop->SetAlpha(std::clamp(_backdrop->Alpha() + (IsCurrent() ? change : -change), 0.f, 1.f));
}

// ---- The cards

void UIOpenChestPopup::HandleChestReward(const ChestReward& reward) {
    // A popup that was covered comes through here again. The cards are kept from the first time,
    // because the inventory may have changed since and would give other counts.
    if (!DataModel()->Cards) {
        DataModel()->Cards = MakeRewardCards(reward, *_userProfile->Inventory, *_itemSet, *_initData);
        RememberNewBalls(reward);
    }
    if (!object->IsActive()) return;  // it has just been covered, and goes on when it is back
    // Set before the displayed count, whose label is worked out from the number of these cards.
    _rewardInfoDMs = *DataModel()->Cards;

    _spinner->SetActive(false);
    Grow(_tapTextTMP->object, Ease::OutSine);
    Grow(_remainingRewardsRoot, Ease::OutBack);
    SetDisplayedRewardCount(0);
    auto summary = std::make_shared<UIOpenChestSummaryPanelDM>();
    summary->RewardInfoPanels = _rewardInfoDMs;
    _summaryPanel->Prepare(summary);
    _waitingForChestReward = false;
    StartRoutine(ShowCards());
}

void UIOpenChestPopup::RememberNewBalls(const ChestReward& reward) {
    // An item that is not in the catalogue gives a null pointer, which the cast passes on, so it
    // is skipped.
    for (const ItemInstance& granted : reward.Items)
        if (dynamic_cast<BallItem*>(_itemSet->Find(granted.ItemId)))
            _userProfile->Settings->AddToBallHistory(granted.ItemId, 0);
}

void UIOpenChestPopup::SetDisplayedRewardCount(int count) {
    _displayedRewardCount = count;
    // Shows what is left, not what was shown: two out of five give "x3".
    _remainingRewardsCountTMP->SetText("x" + std::to_string(CardsLeft()));
}

Routine UIOpenChestPopup::ShowCards() {
    // The tap on the finished chest ends every wait.
    auto until = [this](const bool& flag) {
        // The flag is held by reference so that each check sees its present value; pass members,
        // not temporaries.
        return Until{[this, &flag] { return flag || _closeChestTrigger; }};
    };
    while (CardsLeft() > 0) {
        co_await until(_spitAnimStart);
        _explosionGlow->Clean();
        _animatedRewardInfoPanel->HideProgress();
        // The count of cards shown so far is also the index of the next one, so it is raised only
        // after this.
        _animatedRewardInfoPanel->Prepare(_rewardInfoDMs[size_t(_displayedRewardCount)]);
        _animatedRewardInfoPanel->UpdateView();
        if (_playShowAnim) _chestRewardAnimator->SetTrigger("Show");
        SetDisplayedRewardCount(_displayedRewardCount + 1);

        co_await until(_spitAnimEnd);
        co_await until(_glowAnimTrigger);
        _animatedRewardInfoPanel->ShowProgress();
        CameraShakeTrigger::ShakeScreen(shakeTime);
        _explosionGlow->Trigger();
        // Done last, since it also lets the next tap ask for a card.
        ResetCardFlags();
    }
    co_await until(_closeChestTrigger);
    _chestRewardAnimator->object->SetActive(false);
    _chestAnimator->object->SetActive(false);
    _summaryPanel->object->SetActive(true);
    _summaryPanel->UpdateView();
    // The reward is surely there, as this routine is started only from the handling of one.
    Untold::StrikeOut(*DataModel()->Reward);
}

void UIOpenChestPopup::ResetCardFlags() {
    _isCardComing = _spitAnimStart = _spitAnimEnd = _glowAnimTrigger = false;
    _playShowAnim = true;
}

// A call that is left over from a skipped card must not hurry the next one.
void UIOpenChestPopup::OnAnimationSpitItem() {
    // The first call for a card marks its start and the second its end.
    if (_isCardComing) (_spitAnimStart ? _spitAnimEnd : _spitAnimStart) = true;
}

void UIOpenChestPopup::OnAnimationShowProgress() {
    // Before the card has started, such a call belongs to an earlier one.
    if (_spitAnimStart) _glowAnimTrigger = true;
}

// ---- Taps

void UIOpenChestPopup::OnClick() {
    if (!_waitingForChestReward) HandleClick();
}

void UIOpenChestPopup::HandleClick() {
    SoundManager* sounds = SoundManager::Instance();
    std::string_view state = _chestAnimator->State();
    if (state == ChestAnimator_IdleClosed) {
        _tapTextTMP->object->SetActive(false);
        _chestAnimator->SetTrigger(ChestAnimator_Open);
        sounds->StopLoop();
        sounds->PlaySound(SoundId::menu_chest_opening);
        AskForCard();
    } else if (state == ChestAnimator_Open) {
        // A tap while the lid is opening hurries the chest and the first card together.
        _chestAnimator->SetTrigger(ChestAnimator_Open);
        CheckAnimationState();
    } else if (state == ChestAnimator_Next) {
        CheckAnimationState();
        _chestAnimator->SetTrigger("Skip");
    } else if (state != ChestAnimator_IdleOpened) {
        // Any state but the four named ones counts as the finished chest.
        _closeChestTrigger = true;
    } else if (_isCardComing) {
        CheckAnimationState();  // in slow frames a card may lag behind the chest
    } else {
        // Cards already shown are not counted. A chest with a single card throws it out on
        // opening, so the next tap finds 0 left and only sends "Last"; with 1 left, both "Last"
        // and "Next" are sent.
        if (CardsLeft() <= 1) _chestAnimator->SetTrigger("Last");
        if (CardsLeft() == 0) return;
        _chestAnimator->SetTrigger(ChestAnimator_Next);
        sounds->PlaySound(SoundId::menu_chest_reward);
        sounds->PlaySound(SoundId::menu_chest_reward_wave);
        AskForCard();
    }
}

void UIOpenChestPopup::AskForCard() {
    _isCardComing = CardsLeft() > 0;
    // The card now asked for is the last, so the counter would have nothing more to tell.
    if (CardsLeft() <= 1) _remainingRewardsRoot->SetActive(false);
}

// Skips what is left of the coming card's flight.
void UIOpenChestPopup::CheckAnimationState() {
    if (!_isCardComing) return;
    // A card that has not started yet is not given its "Show" trigger later, which would play the
    // flight after the skip.
    if (!_spitAnimStart) _playShowAnim = false;
    _chestRewardAnimator->SetTrigger("Skip");
    // Raising all three carries ShowCards through its waits without the animation callbacks.
    _spitAnimStart = _spitAnimEnd = _glowAnimTrigger = true;
}

REGISTER(UIOpenChestPopupDM);
REGISTER(UIOpenChestPopup);
