#pragma once
#include "base/date_time.h"
#include "screens/lives/life_data_models.h"
#include "ui/framework/ui_popup.h"

class Text;
class UITMPTimerPanel;

// The player's lives, and the time until the next one comes. It only counts: its owner books them.
class UILifeBarPanel : public ViewOf<UILifeBarPanelDM, UIPanel> {
public:
    void OnPanelClick();

    void OnEnable() override;

private:
    Ref<UITMPTimerPanel> _timerTextPanel;
    Ref<Text> _timerText, _maxText, _lifeAmount;
    Ref<Object> _plusIcon;
    TimeSpan deltaTimeToLife;

    void OnInit() override;
    void OnPrepare() override;
    void OnUpdateView() override;
    void OnFlushView() override;
    int CountRefilled();

    BOOST_DESCRIBE_CLASS(UILifeBarPanel, (UIPanel), (OnPanelClick), (),
                         (_timerTextPanel, _timerText, _maxText, _lifeAmount, _plusIcon))
};

// One offer of lives. Without any it hides.
class ExtraLifeOptionPanel : public ViewOf<ExtraLifeOptionPanelDM, UIPanel> {
public:
    void OnRefillButtonClick();

private:
    Ref<Text> lifeToGet, priceText;
    Ref<Object> _moreHearts;  // seen when it is more than one

    void OnUpdateView() override;

    BOOST_DESCRIBE_CLASS(ExtraLifeOptionPanel, (UIPanel), (OnRefillButtonClick), (),
                         (lifeToGet, priceText, _moreHearts))
};

class UIBuyLifePopup : public ViewOf<UIBuyLifePopupDM, UIPopup> {
    Ref<Object> _offerTemplate, _lifePanelsParent;
    std::vector<Ref<ExtraLifeOptionPanel>> _extraLivesPanelList;

    void OnPrepare() override;
    void OnUpdateView() override;

    BOOST_DESCRIBE_CLASS(UIBuyLifePopup, (UIPopup), (), (), (_offerTemplate, _lifePanelsParent))
};
