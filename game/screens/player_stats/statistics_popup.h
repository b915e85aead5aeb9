#pragma once
#include "ui/framework/ui_popup.h"

class CanvasGroup;
class Image;
class ProButtonGroup;
class ScrollRect;
class Text;
class UserProfile;

struct UICharacterStatsPopupDM : UIPopupDM {
    BOOST_DESCRIBE_CLASS(UICharacterStatsPopupDM, (UIPopupDM), (), (), ())
};

struct UICharacterStatisticPanelDM : UIPanelDM {
    BOOST_DESCRIBE_CLASS(UICharacterStatisticPanelDM, (UIPanelDM), (), (), ())
};

// What one of the popup's tabs shows. All take turns in the same scrolling list.
class UICharacterStatisticsPanel : public ViewOf<UICharacterStatisticPanelDM, UIPanel> {
public:
    int panelIndex = 0;  // of its tab

    virtual void Select();
    virtual void Deselect();

private:
    Ref<CanvasGroup> canvasGroup;
    Ref<ScrollRect> scroll;
    Ref<RectTransform> scrollContent;

    BOOST_DESCRIBE_CLASS(UICharacterStatisticsPanel, (UIPanel), (panelIndex), (),
                         (canvasGroup, scroll, scrollContent))
};

// Who the player is: face, name, trophies and all coins that he has won.
class UIStatisticsCharacterHeader : public Behaviour {
public:
    void UpdatePanel();
    void UpdateView() { UpdatePanel(); }

private:
    Ref<UserProfile> _userProfile;
    Ref<Image> _avatarImage;
    Ref<Text> _nameTMP, _trophiesTMP, _goldTotalTMP;

    BOOST_DESCRIBE_CLASS(UIStatisticsCharacterHeader, (Behaviour), (), (),
                         (_userProfile, _avatarImage, _nameTMP, _trophiesTMP, _goldTotalTMP))
};

// The player's profile: his figures and his last duels. It opens on the tab that was chosen last.
class UICharacterStatisticsPopup : public ViewOf<UICharacterStatsPopupDM, UIPopup> {
public:
    void OnCategoryButtonClick(int categoryIndex);
    void OnChangeNameClick();
    void SelectPanel(UICharacterStatisticsPanel* panel);
    UICharacterStatisticsPanel* GetPanelWithIndex(int index) const;  // or none

private:
    Ref<ProButtonGroup> buttonsGroup;
    int defaultPanel = 0;
    Ref<UIStatisticsCharacterHeader> header;
    std::vector<Ref<UICharacterStatisticsPanel>> panelsIn;
    Ref<UICharacterStatisticsPanel> _currentSelected;

    void OnInit() override;
    void OnPrepare() override;
    void OnUpdateView() override;

    BOOST_DESCRIBE_CLASS(UICharacterStatisticsPopup, (UIPopup), (OnCategoryButtonClick, OnChangeNameClick),
                         (), (buttonsGroup, defaultPanel, header, panelsIn))
};
