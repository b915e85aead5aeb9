/*
 * Declares the views for a won mission, a lost one and one that the player may quit, each tied by
 * ViewOf to the data model it shows. The win and quit views keep flags against leaving twice,
 * while the loss view leaves the outcome to its model's callbacks.
 */
#pragma once
#include "engine/app/per_run.h"
#include "pve/mission_popups.h"
#include "ui/framework/ui_popup.h"

class AdSystem;
class GrayscaleHelper;
class Image;
class PVEData;
class Text;
class UserProfile;

// The three ways out of a mission.

// Shows the stars, and reports them when they are more than before.
class UIMissionCompletePopup : public ViewOf<UIMissionCompletePopupDM, UIPopup> {
public:
    // Static, so an advert can be asked for before the popup exists. The first claim sets it back
    // to false.
    static inline PerRun<bool> DisplayAdUponCompletion = false;

    void OnClaimButtonClicked();
    void OnAdButtonClicked() {}
    // Called by a claim at once, or after the advert if one is due; adWatched is passed on with
    // the report.
    void EndGameRequest(bool adWatched);

private:
    Ref<Text> _stageLabel, _lifeCostText;
    std::vector<Ref<Image>> _stars;
    Ref<Object> _adReward, _confettiLeft, _confettiRight;
    Ref<GrayscaleHelper> _adGrayscale;
    Ref<AdSystem> _adSystem;
    // Starts true to let the first claim through. The throbber polls it too.
    bool _responseRecieved = true;  // no report is on its way
    // Never reset: after Leave, each further EndGameRequest returns at once.
    bool _isLeaving = false;

    void OnPrepare() override;
    void Leave();

    BOOST_DESCRIBE_CLASS(UIMissionCompletePopup, (UIPopup), (OnClaimButtonClicked, OnAdButtonClicked), (),
                         (_stageLabel, _lifeCostText, _stars, _adReward, _confettiLeft, _confettiRight,
                          _adGrayscale, _adSystem))
};

// A brick has reached the player: a revive, or back to the map?
class UIMissionFailPopup : public ViewOf<UIMissionFailPopupDM, UIPopup> {
public:
    void OnContinueButtonClicked();
    void OnLeaveButtonClick();

private:
    Ref<Text> _titleText, _descriptionText, _continueCostText, _leaveCostText;
    Ref<Image> _speechBubbleAvatar;
    Ref<UserProfile> _userProfile;

    void OnPrepare() override;

    BOOST_DESCRIBE_CLASS(UIMissionFailPopup, (UIPopup), (OnContinueButtonClicked, OnLeaveButtonClick), (),
                         (_titleText, _descriptionText, _continueCostText, _leaveCostText,
                          _speechBubbleAvatar, _userProfile))
};

// Carries no data: its type alone picks the popup to open and lets TakesTaps ask whether that one
// is open.
struct UIPVEQuitConfirmationPopupDM : UIPopupDM {
    BOOST_DESCRIBE_CLASS(UIPVEQuitConfirmationPopupDM, (UIPopupDM), (), (), ())
};

// Leave, restart or play on? The mission goes on beneath it.
class UIPVEQuitConfirmationPopup : public ViewOf<UIPVEQuitConfirmationPopupDM, UIPopup> {
public:
    void OnLeaveButtonClick();
    void OnRestartButtonClick();
    void OnKeepPlayingButtonClick();

private:
    Ref<Text> _titleTMP, _textTMP, _leaveCostTMP, _restartCostTMP;
    Ref<Object> _restartButton;
    Ref<PVEData> _pveData;
    Ref<UserProfile> _userProfile;
    bool _isLeaving = false;

    void OnUpdateView() override;
    // False once leaving has begun or when UIPopupGroup no longer counts this popup as open. The
    // three button handlers ask it first, before they touch the mission.
    bool TakesTaps() const { return !_isLeaving && UIPopupGroup::IsPopupOpen(DataModelType()); }

    BOOST_DESCRIBE_CLASS(UIPVEQuitConfirmationPopup, (UIPopup),
                         (OnLeaveButtonClick, OnRestartButtonClick, OnKeepPlayingButtonClick), (),
                         (_titleTMP, _textTMP, _leaveCostTMP, _restartCostTMP, _restartButton, _pveData,
                          _userProfile))
};
