#pragma once
#include "config/init_data.h"
#include "engine/motion/curve.h"
#include "engine/motion/tween.h"
#include "ui/framework/ui_popup.h"

class AvatarFrame;
class AvatarItem;
class CardProgressBar;
class ClipPlayer;
class ExplosionGlow;
class Image;
class Text;

struct UIUpgradeAvatarPopupDM : UIPopupDM {
    std::shared_ptr<AvatarItem> Avatar;  // at his new level already
    SkillDataPVP Skill;

    UIUpgradeAvatarPopupDM(AvatarItem& avatar, SkillDataPVP skill);
    const ::RarityUpgradeCost& RarityUpgradeCost() const;  // what his levels cost

    BOOST_DESCRIBE_CLASS(UIUpgradeAvatarPopupDM, (UIPopupDM), (), (), ())
};

// Celebrates an avatar's new level. Every update flips between the old values and the new ones, so only its
// clip may update it: that calls ShowStatisticsPanel, UpdateView and ExplosionGlow, in this order.
class UIUpgradeAvatarPopup : public ViewOf<UIUpgradeAvatarPopupDM, UIPopup> {
public:
    void ShowStatisticsPanel();
    void UpdateView() { UIView::UpdateView(); }  // for the clip, which finds methods by name
    void ExplosionGlow();

private:
    Ref<ClipPlayer> _celebration;
    Ref<AvatarFrame> _avatarFrame;
    Ref<CardProgressBar> _upgradeProgress;
    Ref<::ExplosionGlow> _explosionGlow;
    Ref<Object> _statisticsPanel;
    Ref<Image> _skillIcon;
    Ref<Text> _avatarNameTMP, _hpValueTMP, _ballsValueTMP, _skillNameTMP, _skillDescriptionTMP;
    Curve _zoomInEffect{{{0, 1}, {0.4f, 1.35f}, {1, 1}}};  // a number's size over the share of the time
    bool _shownOldValues = false;
    Tween _filling;
    RoutineHandle _counting;

    void OnPrepare() override;
    void OnUpdateView() override;
    void ShowSkill(int fromLevel);
    Routine CountUp(std::shared_ptr<AvatarItem> avatar);
    void ShowStat(Text* text, int newValue, int gainLeft);

    BOOST_DESCRIBE_CLASS(UIUpgradeAvatarPopup, (UIPopup), (ShowStatisticsPanel, UpdateView, ExplosionGlow),
                         (),
                         (_celebration, _avatarFrame, _upgradeProgress, _explosionGlow, _statisticsPanel,
                          _skillIcon, _avatarNameTMP, _hpValueTMP, _ballsValueTMP, _skillNameTMP,
                          _skillDescriptionTMP, _zoomInEffect))
};
