#pragma once
#include "screens/inventory/inventory_panel.h"

class BallItem;
class Text;
struct UIBallInfoPopupDM;

struct UIBallPanelDM : UIInventoryTileDM {
    std::shared_ptr<BallItem> Ball;

    explicit UIBallPanelDM(BallItem& ball);

    BOOST_DESCRIBE_CLASS(UIBallPanelDM, (UIInventoryTileDM), (), (), ())
};

struct UIBallsTierDM : UIPanelDM {
    std::string ArenaName;  // a text's key
    int Tier = 0;           // its place among the sections, from 0
    std::vector<std::shared_ptr<UIBallPanelDM>> Balls;

    UIBallsTierDM() = default;
    UIBallsTierDM(std::string arenaName, int tier, const std::vector<BallItem*>& balls);

    BOOST_DESCRIBE_CLASS(UIBallsTierDM, (UIPanelDM), (), (), ())
};

// The inventory's tab of balls: those of events, then those of each arena. It buys them for their popup.
class UIBallsInventoryPanel : public UIInventoryPanel {
public:
    bool IsUnlocked(const BallItem& ball) const;  // he has it, or has had it
    // What stands below one heading.
    template <class TKey, class T>
    struct MyGroup {
        TKey Key;
        std::vector<T> List;
    };
    using BallGroup = MyGroup<std::string, BallItem*>;
    // Of the enabled balls, in the catalogue's order.
    BallGroup CreateGroup(const std::string& key, const std::function<bool(const BallItem&)>& filter) const;
    void OnBallPanelClick(const UIBallPanelDM& dataModel);
    void OnBallsBuyClick(UIBallInfoPopupDM& dataModel, int ballCount);

private:
    void AddSections() override;

    BOOST_DESCRIBE_CLASS(UIBallsInventoryPanel, (UIInventoryPanel), (), (), ())
};

class UIBallsDefaultPanel : public ViewOf<UIBallsTierDM, UIInventorySection> {
    void OnPrepare() override;

    BOOST_DESCRIBE_CLASS(UIBallsDefaultPanel, (UIInventorySection), (), (), ())
};

class UIBallPanel : public ViewOf<UIBallPanelDM, UIInventoryTile> {
public:
    bool DisplayIndicator() const override;
    void OnClick();
    // Spare from here on: no caller in the game yet.
    const std::string& BallId() const;

private:
    Ref<Object> _stock;
    Ref<Text> _ballAmountTMP, _buyLabel;
    Ref<Image> _buyButton;  // only a picture: the whole card takes the tap

    UIBallsInventoryPanel* Tab() const { return dynamic_cast<UIBallsInventoryPanel*>(Parent()); }
    void OnUpdateView() override;

    BOOST_DESCRIBE_CLASS(UIBallPanel, (UIInventoryTile), (OnClick), (),
                         (_stock, _ballAmountTMP, _buyButton, _buyLabel))
};
