#pragma once
#include <optional>
#include <vector>
#include "engine/motion/tween.h"
#include "ui/framework/ui_view.h"

class BaseItemSet;
class CanvasGroup;
class Image;
class Text;
struct PlayerProps;

// A player's card before and after a duel: face, name, trophies, and the coins that he stakes or wins.
class UIGameplayAvatarPanel : public ViewOf<UIPanelDM, UIPanel> {
public:
    void Awake() override;
    void OnDisable() override;

    void Initialize(const PlayerProps& props, bool winner);
    // Without an avatar's id it is not known yet who he is. The name is shown as it stands, with its tags.
    void Initialize(const std::string& avatarId, std::optional<int> trophiesCount, const std::string& name,
                    bool winner);
    void FlipAvatar();
    void SetAlternateColor();
    void ShowAvatarLevel(bool local, int avatarLevel);
    void HideAvatarLevel();
    void ActivateVipFrame(bool isVip);
    void FadeInVip(float time);

    void AnimateTrophies(int trophies);  // the change runs into the count
    void StartAnimating();               // faces roll by until he is known

    void ShowCoins(int amount);
    void HideCoins() { _coinsContainer->SetActive(false); }
    Text* CoinsLabel() const { return _coinsLabel; }
    Vector3 CoinsPosition() const;
    // Spare from here on: no caller in the game yet.
    Vector3 AvatarIconPosition() const;

private:
    Ref<Image> _avatarIcon, _trophiesBackground, _avatarBorder, _maskBorder, _flash;
    Ref<Text> _nameLabel, _trophiesLabel, _trophiesRewardLabel, _coinsLabel;
    Ref<Text> _localAvatarLevelTMP, _remoteAvatarLevelTMP;
    Ref<Object> _trophiesContainer, _winnerLabel, _coinsContainer, _localAvatarLevel;
    Ref<CanvasGroup> _remoteAvatarLevel, _vip;
    Color _alternateColor;
    std::vector<Ref<Image>> _anim;  // where a face goes, where it is seen, and where it comes from
    Ref<BaseItemSet> _items;

    std::vector<Vector3> _animPositions;
    std::string _avatarId;
    std::optional<int> _trophiesCount;
    RoutineHandle _roulette;

    Routine CountTrophies(int count, int change);
    Routine Roll();

    BOOST_DESCRIBE_CLASS(UIGameplayAvatarPanel, (UIPanel), (), (),
                         (_avatarIcon, _trophiesBackground, _avatarBorder, _maskBorder, _flash, _nameLabel,
                          _trophiesLabel, _trophiesRewardLabel, _coinsLabel, _localAvatarLevelTMP,
                          _remoteAvatarLevelTMP, _trophiesContainer, _winnerLabel, _coinsContainer,
                          _localAvatarLevel, _remoteAvatarLevel, _vip, _alternateColor, _anim, _items))
};
