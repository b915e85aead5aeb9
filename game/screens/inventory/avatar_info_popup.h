/*
 * Declares a popup that shows one avatar with its skill, and the data model that feeds it. The
 * model holds the avatar by shared pointer and the skill as its own copy. Its two callbacks take
 * the model itself, so whoever opens the popup decides what upgrading and selecting do; the
 * inventory's tab of avatars fills them in before opening it.
 */
#pragma once
#include "base/event.h"
#include "config/init_data.h"
#include "ui/framework/ui_popup.h"

class AvatarFrame;
class AvatarItem;
class CardProgressBar;
class Image;
class ProButton;
class Text;
class UIAvatarSpeechBubblePanel;

struct UIAvatarInfoPopupDM : UIPopupDM {
    std::shared_ptr<AvatarItem> Avatar;
    SkillDataPVP Skill;
    // Both start empty, and the constructor takes neither, so the opener assigns them after
    // creating the model.
    std::function<void(const UIAvatarInfoPopupDM&)> OnUpgradeClick, OnSelectClick;
    Event<> OnAvatarChanged;

    UIAvatarInfoPopupDM(AvatarItem& avatar, SkillDataPVP skill);

    BOOST_DESCRIBE_CLASS(UIAvatarInfoPopupDM, (UIPopupDM), (), (), ())
};

// What an avatar can do, and what his next level would add.
class UIAvatarInfoPopup : public ViewOf<UIAvatarInfoPopupDM, UIPopup> {
public:
    void OnUpgradeClick();
    void OnSelectClick();

private:
    Ref<AvatarFrame> _avatarFrame;
    Ref<CardProgressBar> _upgradeProgress;
    Ref<Text> _avatarNameTMP, _hpTMP, _hpUpgradeTMP, _bonusBallsTMP, _bonusBallsUpgradeTMP;
    Ref<Image> _skillImage;
    Ref<Text> _skillNameTMP, _skillDescriptionTMP;
    Ref<ProButton> _upgradeButton, _selectButton;
    Ref<Text> _upgradeCostTMP, _selectedTMP;
    Ref<UIAvatarSpeechBubblePanel> _speechBubble;
    Ref<CanvasGroup> _speechBubbleRoot;
    // Left out of the described members below, unlike the widgets, since it is state of the
    // running popup.
    Ref<UIAvatarInfoPopupDM> _followed;

    void OnUpdateView() override;
    void OnShowAnimationComplete() override;
    // Following lasts until the popup has finished hiding, not merely until hiding starts.
    void OnHideAnimationComplete() override { StopFollowing(); }
    void StopFollowing();
    void ShowButtons(const AvatarItem& avatar);

    BOOST_DESCRIBE_CLASS(UIAvatarInfoPopup, (UIPopup), (OnUpgradeClick, OnSelectClick), (),
                         (_avatarFrame, _upgradeProgress, _avatarNameTMP, _hpTMP, _hpUpgradeTMP,
                          _bonusBallsTMP, _bonusBallsUpgradeTMP, _skillImage, _skillNameTMP,
                          _skillDescriptionTMP, _upgradeButton, _selectButton, _upgradeCostTMP, _selectedTMP,
                          _speechBubble, _speechBubbleRoot))
};
