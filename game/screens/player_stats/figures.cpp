/*
 * Builds the profile's tab of figures, with one row per configured id. OnInit makes the rows from
 * two lists, first statistics and then other facts about the player. A row model carries only an
 * id; when a row draws, it asks the tab for the name, value and icon that belong to it. Statistic
 * models also listen for changes and mark themselves dirty, so that a later update has a reason to
 * draw them again.
 */
#include "screens/player_stats/figures.h"
#include <algorithm>
#include <boost/algorithm/string/case_conv.hpp>
#include <stdexcept>
#include "base/log.h"
#include "base/register.h"
#include "engine/draw/sprite.h"
#include "engine/ui/image.h"
#include "engine/ui/text.h"
#include "profile/user_profile.h"
#include "profile/user_profile_settings.h"
#include "profile/user_profile_statistics.h"
#include "ui/localization/localization_service.h"
#include "ui/widgets/stacked_content.h"

namespace {
std::string Localized(std::string_view key) { return LocalizationService::Instance()->Get(key); }
}  // namespace

UICharacterInfoPanelDM::UICharacterInfoPanelDM(std::string statisticName, int index)
    : UIStatsRowDM(index), StatisticName(std::move(statisticName)) {
    // Tests the member, since the parameter has been moved from by now.
    if (StatisticName.empty()) throw std::invalid_argument("statisticName");
}

UIStatisticPanelDM::UIStatisticPanelDM(std::string statisticName, int index)
    : UICharacterInfoPanelDM(std::move(statisticName), index) {
    // The flag is only ever raised here: a change of another statistic leaves a dirty row dirty.
    UserProfileStatistics::OnStatisticChanged.Add(
        this, [this](Statistic* changed) { IsDirty |= changed->StatisticUid() == StatisticName; });
}

// ---- Rows

void UIFigureRow::OnInit() {
    // The tab must sit on the parent. Show and the Draw methods read through _controller without a
    // check.
    _controller = Parent()->Get<UIStatisticsCharacterStatsPanel>();
    if (!_controller) return LogError("Cannot find a UIStatisticsCharacterStatsPanel into parent.");
    _controller->AddPanel(this);
}

void UIFigureRow::OnDeInit() {
    if (_controller) _controller->RemovePanel(this);
}

void UIFigureRow::Show(const std::string& id, const std::string& name, const std::string& value) {
    _icon->sprite = _controller->IconOf(id);
    // An id without an icon gives null, which hides the picture in the next line and doesn't leave
    // an empty frame.
    _icon->object->SetActive(_icon->sprite);
    nameTMP->SetText(name);
    statisticTMP->SetText(value);
    // Stands in for the value when there is no text to show.
    _noValue->SetActive(value.empty());
}

void UIStatisticPanel::Draw() {
    const std::string& id = DataModel()->StatisticName;
    Show(id, _controller->GetStatisticName(id), _controller->GetStatisticValue(id));
}

void UICharacterInfoPanel::Draw() {
    const std::string& id = DataModel()->StatisticName;
    // The ball's id in capitals is itself the key of its name. An id that is neither of the two
    // gets a row without name or value.
    if (id == "FavoriteBall")
        Show(id, Localized("POPUP_PLAYERINFO_FAVORITE_BALL"), Localized(_controller->GetMostUsedBall()));
    else if (id == "PlayerID")
        Show(id, Localized("POPUP_PLAYERINFO_PLAYERID"), _controller->PlayerId());
    else
        Show(id, "", "");
}

// ---- The tab

void UIStatisticsCharacterStatsPanel::OnInit() {
    // Runs on through both lists. If 4 of 5 statistics exist, they get 0 to 3 and the first fact
    // gets 4. A statistic missing from the profile is skipped and uses up no index.
    int index = 0;
    for (const std::string& id : statisticsToView)
        if (_userProfile->Statistics->TryGetStatistic(id))
            _statisticTemplate->AddCopy(this, content, std::make_shared<UIStatisticPanelDM>(id, index++));
    for (const std::string& id : infoToView)
        _infoTemplate->AddCopy(this, content, std::make_shared<UICharacterInfoPanelDM>(id, index++));
}

void UIStatisticsCharacterStatsPanel::OnUpdateView() {
    for (UIFigureRow* row : _rows) row->UpdateView();
}

std::string UIStatisticsCharacterStatsPanel::GetStatisticName(const std::string& statisticUid) const {
    auto statistic = _userProfile->Statistics->TryGetStatistic(statisticUid);
    return statistic ? Localized(statistic->LocalizationKey()) : "";
}

std::string UIStatisticsCharacterStatsPanel::GetStatisticValue(const std::string& statisticUid) const {
    auto statistic = _userProfile->Statistics->TryGetStatistic(statisticUid);
    return statistic ? statistic->String() : "";
}

std::string UIStatisticsCharacterStatsPanel::GetMostUsedBall() const {
    UserProfileSettings::BallHistory history = _userProfile->Settings->PVPBallHistoryChange();
    // Compares by the number beside each ball; on a tie the first one wins. {a: 3, b: 5} gives
    // "B". The end is returned for an empty history, so it is tested before the number is read,
    // and a highest number of 0 counts as no favourite.
    auto most = std::ranges::max_element(history, {}, [](const auto& ball) { return ball.second; });
    return most != history.end() && most->second > 0 ? boost::to_upper_copy(most->first) : "";
}

const std::string& UIStatisticsCharacterStatsPanel::PlayerId() const { return _userProfile->PlayFabId; }

const Sprite* UIStatisticsCharacterStatsPanel::IconOf(const std::string& id) const {
    // find doesn't insert, so asking for an unknown id leaves the map as it was.
    auto icon = _icons.find(id);
    return icon == _icons.end() ? nullptr : icon->second;
}

REGISTER(UICharacterInfoPanelDM);
REGISTER(UIStatisticPanelDM);
REGISTER(UIFigureRow);
REGISTER(UIStatisticPanel);
REGISTER(UICharacterInfoPanel);
REGISTER(UIStatisticsCharacterStatsPanel);
