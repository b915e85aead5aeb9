#pragma once
#include "base/event.h"
#include "screens/inventory/inventory_panel.h"

class AvatarItem;
class CardProgressBar;
struct RarityUpgradeCost;
struct SkillDataPVP;
struct UIAvatarInfoPopupDM;

struct UIAvatarPanelDM : UIInventoryTileDM {
    std::shared_ptr<AvatarItem> Avatar;

    explicit UIAvatarPanelDM(AvatarItem& avatar);
    bool IsUnlocked() const;
    const ::RarityUpgradeCost& RarityUpgradeCost() const;  // what his levels cost

    BOOST_DESCRIBE_CLASS(UIAvatarPanelDM, (UIInventoryTileDM), (), (), ())
};

struct UIAvatarsTierDM : UIPanelDM {
    int Tier = 0;
    std::string LocalizationKey;
    std::vector<std::shared_ptr<UIAvatarPanelDM>> Avatars;

    UIAvatarsTierDM() = default;
    UIAvatarsTierDM(int tier, std::string localizationKey,
                    std::vector<std::shared_ptr<UIAvatarPanelDM>> avatars)
        : Tier(tier), LocalizationKey(std::move(localizationKey)), Avatars(std::move(avatars)) {}

    BOOST_DESCRIBE_CLASS(UIAvatarsTierDM, (UIPanelDM), (), (), ())
};

// The inventory's tab of avatars. It upgrades and selects them for their popup.
class UIAvatarsInventoryPanel : public UIInventoryPanel {
public:
    // For the tutorial, and raised only while that runs.
    static inline Event<> onTutorialAvatarClicked, onTutorialAvatarUpgraded;

    void OnAvatarPanelClick(const UIAvatarPanelDM& dataModel);
    void OnUpgradeAvatarClick(const UIAvatarInfoPopupDM& dataModel);
    void OnSelectAvatarClick(const UIAvatarInfoPopupDM& dataModel);
    // Spare from here on: no caller in the game yet.
    static RarityUpgradeCost FindRarityUpgradeCost(int tier);  // or that of the next tier below

private:
    void AddSections() override;
    void OpenInfo(AvatarItem& avatar);
    bool IsArenaUnlocked(int tier) const;

    BOOST_DESCRIBE_CLASS(UIAvatarsInventoryPanel, (UIInventoryPanel), (), (), ())
};

// The avatars of one tier. Each tile's object has its avatar's id in its name: "Avatar Panel(Clone)
// (wolvane)".
class UIAvatarsDefaultPanel : public ViewOf<UIAvatarsTierDM, UIInventorySection> {
    void OnPrepare() override;

    BOOST_DESCRIBE_CLASS(UIAvatarsDefaultPanel, (UIInventorySection), (), (), ())
};

class UIAvatarPanel : public ViewOf<UIAvatarPanelDM, UIInventoryTile> {
public:
    AvatarItem& Avatar() const { return *DataModel()->Avatar; }
    const std::string& AvatarId() const;
    bool IsUnlocked() const { return DataModel()->IsUnlocked(); }
    bool DisplayIndicator() const override;
    void OnClick();

private:
    Ref<CardProgressBar> _progressBar;

    void OnUpdateView() override;

    BOOST_DESCRIBE_CLASS(UIAvatarPanel, (UIInventoryTile), (OnClick), (), (_progressBar))
};
