/*
 * Declares two pairs of panels, each with its data model: the shelf with its entries, and the
 * popup with its offers. The outer panel of each pair copies a template for its inner ones and
 * hands them their models. Views keep references to what they draw with, while the models carry
 * plain values. The two halves meet in the static Open and OnRefreshPanel of the popup, so neither
 * holds a reference to the other.
 */
#pragma once
#include "ui/framework/ui_popup.h"

class BaseItemSet;
class GUIVerticalContent;
class Image;
class InitData;
class LocalizedText;
class ShopData;
class Text;
struct Sprite;

// The power-ups below the map, and the popup that explains and sells them.

struct UIPvESkillPanelDM : UIPanelDM {
    const Sprite* Icon = nullptr;
    int Count = 0;

    BOOST_DESCRIBE_CLASS(UIPvESkillPanelDM, (UIPanelDM), (), (), ())
};

class UIPvESkillPanel : public ViewOf<UIPvESkillPanelDM, UIPanel> {
public:
    void OnClick();

private:
    // Switched as a whole by OnUpdateView, which hides it while there is no data model.
    Ref<Object> _availableRoot;
    Ref<Text> _countTMP;
    Ref<Image> _icon;

    void OnUpdateView() override;

    BOOST_DESCRIBE_CLASS(UIPvESkillPanel, (UIPanel), (OnClick), (), (_availableRoot, _countTMP, _icon))
};

// Empty on purpose: the shelf reads its counts from _itemSet, and a new model only serves to
// prepare it again.
struct UIPvESkillsPanelDM : UIPanelDM {
    BOOST_DESCRIBE_CLASS(UIPvESkillsPanelDM, (UIPanelDM), (), (), ())
};

// How many of each the player has.
class UIPvESkillsPanel : public ViewOf<UIPvESkillsPanelDM, UIPanel> {
public:
    void Refresh();

private:
    Ref<BaseItemSet> _itemSet;
    Ref<Object> _panelTemplate;
    // In the order of the item set's PowerUps: the panel at i shows the power-up at i. It only
    // grows.
    std::vector<Ref<UIPvESkillPanel>> _pveSkillPanels;

    void OnInit() override;
    void OnPrepare() override;
    void OnUpdateView() override;
    void OnDeInit() override;

    BOOST_DESCRIBE_CLASS(UIPvESkillsPanel, (UIPanel), (), (), (_itemSet, _panelTemplate))
};

struct UIPVESkillDescriptionPanelDM : UIPanelDM {
    // Price is ready-made text, taken from the item when the popup is initialised.
    std::string SkillId, Price;

    BOOST_DESCRIBE_CLASS(UIPVESkillDescriptionPanelDM, (UIPanelDM), (), (), ())
};

class UIPVESkillDescriptionPanel : public ViewOf<UIPVESkillDescriptionPanelDM, UIPanel> {
public:
    void OnBuyButtonClick();

private:
    Ref<Image> _icon;
    Ref<LocalizedText> _localizationText;
    Ref<Text> priceText;

    void OnPrepare() override;

    BOOST_DESCRIBE_CLASS(UIPVESkillDescriptionPanel, (UIPanel), (OnBuyButtonClick), (),
                         (_icon, _localizationText, priceText))
};

struct UIPVESkillsDescriptionPopupDM : UIPopupDM {
    BOOST_DESCRIBE_CLASS(UIPVESkillsDescriptionPopupDM, (UIPopupDM), (), (), ())
};

class UIPVESkillsDescriptionPopup : public ViewOf<UIPVESkillsDescriptionPopupDM, UIPopup> {
public:
    static inline Event<> OnRefreshPanel;  // one was bought

    static void Open();
    void OnExitButtonClick() { Close(); }
    // Called by a row with its own model; the item is looked up again by SkillId.
    void OnBuyButtonClick(const UIPVESkillDescriptionPanelDM& offer);

private:
    Ref<InitData> _initData;
    Ref<BaseItemSet> _itemSet;
    Ref<ShopData> _shopData;
    Ref<Object> _panelTemplate;
    Ref<GUIVerticalContent> content;

    void OnInit() override;

    BOOST_DESCRIBE_CLASS(UIPVESkillsDescriptionPopup, (UIPopup), (OnExitButtonClick), (),
                         (_initData, _itemSet, _shopData, _panelTemplate, content))
};
