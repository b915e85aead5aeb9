#pragma once
#include "ui/framework/ui_menu.h"

class ArenaSet;
class CurrencyAnimation;
class Text;
class UIGameplayAvatarPanel;

// What the search and the results share: two players' cards, and the pot between them.
class UIPVPMenu : public UIMenu {
public:
    void OnEnable() override;
    void OnDisable() override;
    void ShowCoins(int amount);
    void HideCoins() { _coinsContainer->SetActive(false); }
    UIGameplayAvatarPanel* CreateAvatar(Object* container);
    Routine CoinsAnimation(float initialDelay);  // both fees fly into the pot

protected:
    Ref<ArenaSet> _arenaSet;
    Ref<Object> _versus;
    Ref<UIGameplayAvatarPanel> _localAvatarPanel, _remoteAvatarPanel;
    Ref<CurrencyAnimation> _anim1, _anim2;  // the two on this object
    Ref<Text> _coinsLabel;
    bool _secondPlayerQuit = false;

    void OnInit() override;
    virtual void OnSecondPlayerQuit();
    virtual void OnConnectionLost() { OnSecondPlayerQuit(); }  // the own line is down

private:
    Ref<Object> _avatarTemplate, _localAvatarContainer, _remoteAvatarContainer, _coinsContainer;

    BOOST_DESCRIBE_CLASS(UIPVPMenu, (UIMenu), (), (_arenaSet, _versus, _coinsLabel),
                         (_avatarTemplate, _localAvatarContainer, _remoteAvatarContainer, _coinsContainer))
};
