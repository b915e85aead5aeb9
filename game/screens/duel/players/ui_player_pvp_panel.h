#pragma once
#include <memory>
#include <vector>
#include "base/event.h"
#include "engine/draw/material.h"
#include "engine/motion/tween.h"
#include "ui/framework/ui_view.h"

class GameplayController;
class Image;
class InteractableElement;
class PlayerController;
class Slider;
class Text;
class UISpeechBubblePanel;
class UISteeringSlider;

// One side of a duel: who plays, his health, the time left of his turn, and how far his skill is charged.
class UIPlayerPVPPanel : public ViewOf<UIPanelDM, UIPanel> {
public:
    static inline Event<UIPlayerPVPPanel*> onPanelInitialized;  // it has its player

    Ref<Object> TutorialSkillHand;

    void Awake() override;

    bool LocalPlayerPanel() const { return _isLocalPlayer; }
    Object* Portrait() const { return _portrait; }  // the face in its ring
    Vector3 AvatarPosition() const;
    UISpeechBubblePanel* SpeechBubble() const;
    PlayerController* Player() const;  // none before the first duel
    void DisableCooldownLabel();       // for the rest of this duel

    void OnSkillButtonStartHolding();
    void OnSkillButtonStopHolding();
    void OnSkillButtonUp();
    void OnSkillButtonClick();
    void OnSteeringSliderButtonClick();
    // Spare from here on: no caller in the game yet.
    Object* SkillButton() const { return _skillButton; }

private:
    bool _isLocalPlayer = false;
    Ref<Image> _avatar, _skillIcon, _turnTimer, _vipFrame, _vipBadge;
    Ref<Text> _nameLabel, _healthLabel, _cooldownLabel;
    Ref<RectTransform> _healthMask, _totalDamageMask;  // the bar, and what was just lost behind it
    Ref<Object> _portrait, _skillButton, _glow, _chargedGlow, _endSign;
    Ref<Slider> _skillIconSlider;           // covers what is not charged yet
    Ref<UISteeringSlider> _steeringSlider;  // these two only on the local panel
    Ref<InteractableElement> _steeringSliderButton;
    std::vector<Ref<Image>> _tintedImages;  // pulse while the turn runs out
    Color _tintStart, _tintEnd;
    Ref<Material> _tintMaterial;
    Ref<UISpeechBubblePanel> _speechBubble;

    Ref<PlayerController> _playerController;
    float _healthMaskSize = 0;
    std::unique_ptr<Material> _ownTintMaterial;
    Tween _tint;
    bool _isCooldownLabelDisabled = false;
    bool _isSkillHeld = false;
    bool _isSkillAskedFor = false;  // by the tutorial

    void OnGameStarted(GameplayController* controller);
    void OnGameRestart();
    void OnTurnStarted(PlayerController* player);
    void OnTurnEnded(PlayerController* player);
    void OnTimer(PlayerController* player, float left, float total);
    void OnHealthValueChanged(PlayerController* player, int health);
    void OnDamageDoneChanged(PlayerController* player, int damageDone);
    void OnTutorialStateUseSkill(PlayerController* player);

    void ShowHealth();
    void ResizeBar(RectTransform* bar, float seconds, float delay);
    void ShowCharge();
    void OpenToolTip();
    void AllowSliderToggle(bool isAllowed);
    void StartTint();
    void StopTint();

    BOOST_DESCRIBE_CLASS(UIPlayerPVPPanel, (UIPanel),
                         (TutorialSkillHand, OnSkillButtonStartHolding, OnSkillButtonStopHolding,
                          OnSkillButtonUp, OnSkillButtonClick, OnSteeringSliderButtonClick),
                         (),
                         (_isLocalPlayer, _portrait, _avatar, _skillIcon, _turnTimer, _vipFrame, _vipBadge,
                          _nameLabel, _healthLabel, _cooldownLabel, _healthMask, _totalDamageMask, _endSign,
                          _skillButton, _glow, _chargedGlow, _skillIconSlider, _steeringSlider,
                          _steeringSliderButton, _tintedImages, _tintStart, _tintEnd, _tintMaterial,
                          _speechBubble))
};
