#pragma once
#include "ui/framework/ui_view.h"

class BaseItemSet;
class Image;
class InitData;
class Slider;
class Text;
class UserProfileInventory;
enum class ChestRewardType;
struct ChestReward;
struct Sprite;

struct UIChestRewardInfoPanelDM : UIPanelDM {
    const Sprite* Icon = nullptr;
    ChestRewardType RewardType{};
    std::string DisplayName, CountPrefix = "+";
    int Count = 0;
    Color GlowColor;
    bool ShouldColorTopBar = false, IsFrameVisible = false;
    int PreviousCount = 0;  // owned before the chest
    int MaxCount = -1;      // what fills the bar; -1 when nothing does

    BOOST_DESCRIBE_CLASS(UIChestRewardInfoPanelDM, (UIPanelDM), (), (), ())
};

using RewardCards = std::vector<std::shared_ptr<UIChestRewardInfoPanelDM>>;

// Coins, bucks, then the items that the catalogue knows. The reward must be booked already.
RewardCards MakeRewardCards(const ChestReward& reward, const UserProfileInventory& inventory,
                            const BaseItemSet& items, const InitData& initData);

// One thing out of a chest. A bar slides out under it and counts up to what the player has now. The scene may
// leave out any of its parts.
class UIChestRewardInfoPanel : public ViewOf<UIChestRewardInfoPanelDM, UIPanel> {
public:
    void ShowProgress();
    void HideProgress();
    void UpdateProgress(float gained);

private:
    Ref<Image> _iconImage, _glowImage, _glowStaticImage, _glowExplosionImage, _topBarImage;
    Ref<Text> _nameTMP, _countTMP;
    Ref<Object> _frameGO, _progressBall;
    Ref<Slider> _sliderDefault, _sliderAvatar;
    Ref<Slider> _currentSlider;
    Ref<Text> _tmp;  // in that bar

    void OnPrepare() override;
    void OnUpdateView() override;

    std::string ProgressText(int owned) const;

    BOOST_DESCRIBE_CLASS(UIChestRewardInfoPanel, (UIPanel), (), (),
                         (_iconImage, _glowImage, _glowStaticImage, _glowExplosionImage, _topBarImage,
                          _nameTMP, _countTMP, _frameGO, _progressBall, _sliderDefault, _sliderAvatar))
};
