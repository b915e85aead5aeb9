#pragma once
#include "pve/mission_player_panel.h"

class BaseItemSet;
class GameplayController;
class GameplayControllerPVE;
class GrayscaleHelper;
class Image;
class InitData;
class PowerUpItem;
class ShopData;
class Text;
struct PointerEventData;
struct SkillDataPVE;

struct UIPVESkillButtonDM : UIPanelDM {
    std::shared_ptr<PowerUpItem> Item;
    bool Used = false;  // in this turn

    bool IsSpent() const;  // until the next turn

    BOOST_DESCRIBE_CLASS(UIPVESkillButtonDM, (UIPanelDM), (), (), ())
};

// A power-up, with how many the player has, or with its price.
class UIPVESkillButtonPanel : public ViewOf<UIPVESkillButtonDM, UIPanel> {
public:
    std::string SkillId() const;
    const SkillDataPVE& SkillData() const;
    void Enable() { Show(true); }
    void SetAsUsed(bool used) { DataModel()->Used = used; }
    void Disable(bool afterShot);  // before the shot, one that he lacks can still be bought

    void OnButtonClicked(PointerEventData* click);
    void OnButtonStartHold(PointerEventData* press);
    void OnButtonStopHold();

private:
    Ref<Image> _icon;
    Ref<Text> _amountLabel, _priceText;
    Ref<Object> _priceLabel;
    Ref<GrayscaleHelper> _disabledLook;
    bool _interactable = false;

    void OnPrepare() override;
    void OnUpdateView() override;
    void Show(bool interactable);

    BOOST_DESCRIBE_CLASS(UIPVESkillButtonPanel, (UIPanel),
                         (OnButtonClicked, OnButtonStartHold, OnButtonStopHold), (),
                         (_icon, _amountLabel, _priceText, _priceLabel, _disabledLook))
};

struct UIPVEPlayerPanelDM : UIPanelDM {
    BOOST_DESCRIBE_CLASS(UIPVEPlayerPanelDM, (UIPanelDM), (), (), ())
};

// The power-ups below a mission's board. A tap uses one, or buys one; a hold tells what it does.
class UIPlayerPVEPanel : public ViewOf<UIPVEPlayerPanelDM, MissionPlayerPanel> {
public:
    void Awake() override;
    Vector3 CenterPosition() const override { return _centerPoint->Position(); }
    bool IsAfterShot() const { return _isAfterShot; }

    bool OnSkillButtonClicked(UIPVESkillButtonDM& button);  // whether it was used or bought
    void OnSkillHoldStart(UIPVESkillButtonDM& button, PointerEventData* press = nullptr);
    void OnSkillHoldStop(UIPVESkillButtonDM& button);

private:
    Ref<Object> _skillsContainer, _centerPoint, _buttonTemplate;
    Ref<InitData> _initData;
    Ref<BaseItemSet> _inventory;
    Ref<ShopData> _shopData;
    Ref<GameplayControllerPVE> _gameplayController;
    std::vector<Ref<UIPVESkillButtonPanel>> _skillButtons;
    bool _isAfterShot = false;  // until the turn ends or is taken back

    void OnGameStarted(GameplayController* controller);
    void OnPrepare() override;
    void OnUpdateView() override;
    void SetAfterShot(bool isAfterShot);
    void OnSkillUse(UIPVESkillButtonDM& button);

    BOOST_DESCRIBE_CLASS(UIPlayerPVEPanel, (UIPanel), (), (),
                         (_skillsContainer, _centerPoint, _buttonTemplate, _initData, _inventory, _shopData))
};
