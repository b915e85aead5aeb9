#pragma once
#include <deque>
#include <optional>
#include "protocol/player/chests.h"
#include "screens/chests/reward_card.h"
#include "ui/framework/ui_popup.h"

class Animator;
class ExplosionGlow;
class UIOpenChestSummaryPanel;
class UserProfile;

// One chest. It keeps what it is told, since its popup may be covered, or not there yet.
struct UIOpenChestPopupDM : UIPopupDM {
    std::string LootboxId;
    std::optional<ChestReward> Reward;
    std::optional<RewardCards> Cards;
    bool HasFailed = false;  // no reward will come
    Event<const ChestReward&> onChestRewardReceived;

    void TriggerChestRewardReceived(const ChestReward& reward);  // once it is booked

    BOOST_DESCRIBE_CLASS(UIOpenChestPopupDM, (UIPopupDM), (), (), ())
};

// Opens a chest: it waits for its reward, throws out a card at each tap, and ends with a summary.
class UIOpenChestPopup : public ViewOf<UIOpenChestPopupDM, UIPopup> {
public:
    // The chest's states. "Open" and "Next" are also the triggers that lead to them.
    static constexpr std::string_view ChestAnimator_IdleClosed = "IdleClosed", ChestAnimator_Open = "Open",
                                      ChestAnimator_IdleOpened = "IdleOpened", ChestAnimator_Next = "Next";

    // For a chest whose reward is still to come. It joins a queue, out of which the answer takes the oldest:
    // to give it its reward, or to fail it, which tells the player and closes its popup.
    static void CustomOpen(const std::string& lootboxId);
    static std::shared_ptr<UIOpenChestPopupDM> GetLastDataModel();  // none when none waits
    static void FailOldest();
    static void ClearQueue() { _dmQueue.clear(); }

    // For one whose reward is booked already. With the first it hops until it is opened, as above.
    static void CustomOpen(const std::string& lootboxId, const ChestReward& reward);
    static void OpenWithReward(const std::string& lootboxId, const ChestReward& reward);

    void OnClick();
    void OnAnimationSpitItem();  // twice for each card: it leaves the chest, and it has left
    void OnAnimationShowProgress();

    void Update() override;
    // Spare from here on: no caller in the game yet.
    int DisplayedRewardCount() const { return _displayedRewardCount; }

private:
    static inline std::deque<std::shared_ptr<UIOpenChestPopupDM>> _dmQueue;

    Ref<UserProfile> _userProfile;
    Ref<BaseItemSet> _itemSet;
    Ref<InitData> _initData;
    Ref<UIOpenChestSummaryPanel> _summaryPanel;
    Ref<UIChestRewardInfoPanel> _animatedRewardInfoPanel;
    Ref<Animator> _chestAnimator, _chestRewardAnimator;
    Ref<Image> _chestBottom, _chestLidOpen, _chestLidClosed;
    Ref<Text> _tapTextTMP, _remainingRewardsCountTMP;
    Ref<Object> _remainingRewardsRoot, _spinner;
    Ref<ExplosionGlow> _explosionGlow;
    Ref<CanvasGroup> _backdrop;

    RewardCards _rewardInfoDMs;
    int _displayedRewardCount = 0;
    bool _waitingForChestReward = false, _closeChestTrigger = false;
    // A tap has asked for a card, and how far that has come: by the animations, or by another tap.
    bool _isCardComing = false;
    bool _spitAnimStart = false, _spitAnimEnd = false, _glowAnimTrigger = false, _playShowAnim = true;

    void OnInit() override;
    void OnPrepare() override;
    void OnUpdateView() override;
    void OnCloseEnd() override;

    bool IsCurrent() const { return UIPopupGroup::CurrentPopupDM().get() == DataModel(); }
    int CardsLeft() const { return int(_rewardInfoDMs.size()) - _displayedRewardCount; }
    void SetDisplayedRewardCount(int count);
    void HandleChestReward(const ChestReward& reward);
    void RememberNewBalls(const ChestReward& reward);
    Routine ShowCards();
    void ResetCardFlags();
    void HandleClick();
    void AskForCard();
    void CheckAnimationState();

    BOOST_DESCRIBE_CLASS(UIOpenChestPopup, (UIPopup), (OnClick, OnAnimationSpitItem, OnAnimationShowProgress),
                         (),
                         (_userProfile, _itemSet, _initData, _summaryPanel, _animatedRewardInfoPanel,
                          _chestAnimator, _chestRewardAnimator, _chestBottom, _chestLidOpen, _chestLidClosed,
                          _tapTextTMP, _remainingRewardsCountTMP, _remainingRewardsRoot, _spinner,
                          _explosionGlow, _backdrop))
};
