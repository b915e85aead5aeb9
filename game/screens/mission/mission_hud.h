#pragma once
#include "engine/motion/tween.h"
#include "ui/framework/ui_view.h"

class PVEData;
class Text;
class UserProfile;

// The level and the player's bucks. It slides in only above the two popups that sell something.
class UIPVEHUD : public ViewOf<UIHUDDM, UIHUD> {
public:
    // No button calls these: the shop's page is not loaded during a mission.
    void OnSCClick();
    void OnHCClick();
    void ScrollHUD(bool down);

private:
    Ref<RectTransform> _topPanel;
    Ref<Text> _hcValueTMP, _levelNumberValue;
    Ref<UserProfile> _userProfile;
    Ref<PVEData> _pveData;
    float _hudAppearTimeSec = 0.8f;
    float _deltaY = 290;  // canvas units above its place
    Tween _scroll;

    void OnInit() override;
    void OnDeInit() override;
    void OnUpdateView() override;
    void OnPopupOpened(const Type& popup);
    void OnPopupClosed(const Type& popup);

    BOOST_DESCRIBE_CLASS(UIPVEHUD, (UIHUD), (OnSCClick, OnHCClick), (),
                         (_topPanel, _hcValueTMP, _levelNumberValue, _userProfile, _pveData,
                          _hudAppearTimeSec, _deltaY))
};
