#pragma once
#include "protocol/config/campaign.h"
#include "pve/mission_books.h"
#include "ui/framework/ui_popup.h"

class AdSystem;
class BaseItemSet;
class Image;
class InitData;
class PVEData;
class RectTransform;
class Text;
struct LevelData;

// Offers a mission. The opener sets PVEData::SelectedLevel. The lives of the answer are booked before either
// callback runs.
struct UIStartMissionPopupDM : UIPopupDM {
    std::function<void(const MissionBooks::StartAnswer&)> OnSuccessGameEnter, OnFailedGameEnter;
    std::string FilePath;  // the level's id
    int LevelId = 0;       // its number
    LevelDifficutly Difficulty = LevelDifficutly::Easy;
    int bonusBalls = 0;  // earned by an advert, for this opening

    BOOST_DESCRIBE_CLASS(UIStartMissionPopupDM, (UIPopupDM), (), (), ())
};

// Shows what a level is played with, and starts it for a life. One that can't be played closes it again.
class UIStartMissionPopup : public ViewOf<UIStartMissionPopupDM, UIPopup> {
public:
    void OnPlayButtonClicked();
    void OnShowAdClicked();
    void OnCloseButtonClicked() { Close(); }
    bool IsLevelHard() const { return DataModel()->Difficulty == LevelDifficutly::Hard; }

private:
    Ref<Text> _title, _ballsCount, _ballName, _hardLevelText, _goalText, _lifeText, _watchAdButtonLabel;
    Ref<Image> _ballIcon, _header, _exitIcon;
    Ref<Object> _warningIcon, _watchAdButton;
    Ref<RectTransform> _window;
    float _heightWithLines = 0, _heightWithoutLines = 0;  // of the window, canvas units
    Ref<BaseItemSet> _items;
    Ref<InitData> _initData;
    Ref<PVEData> _pveData;
    Ref<AdSystem> _adSystem;
    Color _usualHeaderColor{0.4257f, 0.425f, 0.8593f, 1}, _usualExitButtonColor{0.2148f, 0.2343f, 0.5585f, 1};
    Color _hardLevelHeaderColor{0.8671f, 0.1093f, 0.2304f, 1}, _hardLevelExitButtonColor{1, 1, 1, 1};
    std::shared_ptr<LevelData> _levelData;
    bool _callbackRecieved = true;  // no start is being asked for
    bool _hasStarted = false;

    void OnPrepare() override;
    void OnUpdateView() override;
    void OnAdClosed(bool isRewardEarned);
    void StartMission();

    BOOST_DESCRIBE_CLASS(UIStartMissionPopup, (UIPopup),
                         (OnPlayButtonClicked, OnShowAdClicked, OnCloseButtonClicked), (),
                         (_title, _ballsCount, _ballName, _hardLevelText, _goalText, _lifeText,
                          _watchAdButtonLabel, _ballIcon, _header, _exitIcon, _warningIcon, _watchAdButton,
                          _window, _heightWithLines, _heightWithoutLines, _items, _initData, _pveData,
                          _adSystem, _usualHeaderColor, _usualExitButtonColor, _hardLevelHeaderColor,
                          _hardLevelExitButtonColor))
};
