/*
 * Prepares the offer of a mission, shows it and asks for its start. Opening loads the level; the
 * play button and an earned advert both end in the one method that sends the request. Two flags
 * guard that method: one is down while an answer is awaited, the other stays up once a start has
 * succeeded. Balls won by an advert go into the offer as well as into the loaded level, so that
 * both hold the same number.
 */
#include "screens/mission/start_mission_popup.h"
#include "base/register.h"
#include "config/init_data.h"
#include "core/game_state_manager.h"
#include "engine/ui/image.h"
#include "engine/ui/rect_transform.h"
#include "engine/ui/text.h"
#include "match/level_data.h"
#include "profile/items/base_item_set.h"
#include "profile/items/item_name.h"
#include "pve/pve_data.h"
#include "screens/mission/mission_views.h"
#include "services/ads/ad_system.h"
#include "services/analytics/analytics_manager.h"
#include "social/engagement.h"
#include "ui/framework/loading_throbber.h"
#include "ui/framework/notice.h"

namespace {
constexpr int lastToExplain = 5;  // whoever has come further knows how to shoot
}

void UIStartMissionPopup::OnPrepare() {
    _levelData = LevelData::Load(DataModel()->FilePath);
    // A level that fails to load leaves _levelData null, which the later methods check before they
    // use it.
    if (!_levelData) {
        ShowNotice("FT_PvE_LEVEL_BROKEN");
        return Close();
    }
    _levelData->BonusBalls = DataModel()->bonusBalls;
    if (_adSystem->IsAdReady(AdType::AdditionalBalls))
        AnalyticsManager::LogAdRewardedPrompt(AdType::AdditionalBalls);
    _warningIcon->SetActive(IsLevelHard());
    _hardLevelText->object->SetActive(IsLevelHard());
    const int stars = _pveData->StarsEarned(DataModel()->LevelId);
    // Level 5 without a star is still explained, level 6 is not, and a single star ends it for any
    // level.
    const bool explains = stars == 0 && DataModel()->LevelId <= lastToExplain;
    _goalText->object->SetActive(explains);
    _lifeText->object->SetActive(stars > 0);  // only a new star gives the life back
    _lifeText->SetText(GuiText(stars < Campaign::mostStars ? "MISSION_COSTS_LIFE" : "MISSION_ALL_STARS"));
    _window->SetHeight(IsLevelHard() || explains || stars > 0 ? _heightWithLines : _heightWithoutLines);
    _header->SetColor(IsLevelHard() ? _hardLevelHeaderColor : _usualHeaderColor);
    _exitIcon->SetColor(IsLevelHard() ? _hardLevelExitButtonColor : _usualExitButtonColor);
}

void UIStartMissionPopup::OnUpdateView() {
    const GameConfig& config = _initData->GameConfigs;
    _title->SetText(MissionViews::LevelTitle(DataModel()->LevelId));
    _ballsCount->SetText(_levelData ? Concat("x", _levelData->BallsWithBonus()) : "");
    if (BallItem* ball = _items->GetBallItem(config.DefaultBallId)) {
        _ballName->SetText(ItemName(*ball));
        _ballIcon->sprite = ball->Icon();
    }
    _watchAdButton->SetActive(_adSystem->IsAdReady(AdType::AdditionalBalls));
    _watchAdButtonLabel->SetText(GuiText("MISSION_AD_BALLS", config.BallsToGetForAd));
}

void UIStartMissionPopup::OnPlayButtonClicked() {
    if (UIPopupGroup::IsPopupOpen(DataModelType())) StartMission();
}

// The life is taken, so the mission begins whatever has become of the popup meanwhile.
void UIStartMissionPopup::StartMission() {
    // A second tap is dropped while an answer is on its way, and after a success. A failed start
    // leaves the way open for another try.
    if (!_levelData || !_callbackRecieved || _hasStarted) return;
    // Lowered before the request, so that an answer given within the call isn't overwritten and
    // the throbber below finds it.
    _callbackRecieved = false;
    // The callback gets its own hold on offer and level, since the popup's may be others by the
    // time the answer comes.
    auto offer = std::static_pointer_cast<UIStartMissionPopupDM>(UIView::DataModel());
    MissionBooks::Start(this, [this, offer, level = _levelData](const MissionBooks::StartAnswer& answer) {
        _callbackRecieved = true;
        if (!answer || answer->Status != 0) {
            if (offer->OnFailedGameEnter) offer->OnFailedGameEnter(answer);
            return;
        }
        _hasStarted = true;
        if (Engagement::IsInDuel()) return;  // a friend's yes has come first
        if (offer->OnSuccessGameEnter) offer->OnSuccessGameEnter(answer);
        LevelData::current = level;
        GameStateManager::GoToState(GameStateType::GamePVE);
    });
    GlobalLoadingThrobber::Show(this, [this] { return _callbackRecieved; });
}

void UIStartMissionPopup::OnShowAdClicked() {
    // The advert may outlast the offer. Its reward counts while the popup still has the data model
    // with which the advert began, so that no other opening gets it.
    _adSystem->WatchRewardedVideoAd(AdType::AdditionalBalls,
                                    [self = Ref(this), offer = Ref(DataModel())](bool isEarned) {
                                        if (self && offer && self->DataModel() == offer.Get())
                                            self->OnAdClosed(isEarned);
                                    });
}

void UIStartMissionPopup::OnAdClosed(bool isRewardEarned) {
    if (GameStateManager::IsChanging()) return;  // that has closed it, and no mission can begin now
    // The bonus is set, not added: with 3 balls for an advert, a second one still leaves 3.
    if (isRewardEarned && _levelData)
        _levelData->BonusBalls = DataModel()->bonusBalls = _initData->GameConfigs.BallsToGetForAd;
    UpdateView();
    isRewardEarned ? StartMission() : ShowNotice("FT_FAILED_TO_WATCH_AD");
}

REGISTER(UIStartMissionPopupDM);
REGISTER(UIStartMissionPopup);
