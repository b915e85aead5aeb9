/*
 * Loads a leaderboard in up to two requests and keeps this season's list apart from last season's.
 * Init asks for the top places; if the player is not among them and no row of his is known yet, a
 * second request fetches the places around him and appends them. The loading flag stays up across
 * both. A shared token limits the answers to the time between Init and Clear, and each change is
 * announced to bindings by property name. The friend and global tabs differ in the calls they send
 * and in how many places they ask for around the player.
 */
#include "screens/leaderboards/leaderboard_tabs.h"
#include <algorithm>
#include "backend/backend_client.h"
#include "base/format.h"
#include "base/log.h"
#include "base/register.h"
#include "config/time_manager.h"
#include "profile/user_profile.h"
#include "ui/localization/localization_service.h"

namespace {
constexpr int friendsAroundPlayer = 1, globalAroundPlayer = 10;  // entries, with his own
}

void UIWindowLeaderboardsTab::Init() {
    if (_loads) return;
    // Must exist before the request, since Ask does nothing without it.
    _loads = std::make_shared<ObservableObject>();
    GetLeaderBoard(currentSeason);
}

void UIWindowLeaderboardsTab::Clear() {
    // Answers hold only a weak pointer to this object, so they expire here. A later Init makes a
    // new one, which does not revive them.
    _loads = nullptr;
    _localPlayer = nullptr;
    _playerList.reset();
    _lastWeekResults.reset();
    // Reset by hand, as a dropped answer no longer lowers the flag.
    Set(_isLoading, false, "IsLoading");
    Set(_hasFailed, false, "HasFailed");
    SetShowLastWeekResults(false);
}

void UIWindowLeaderboardsTab::ShowLastWeekResult() {
    // Going back to this season is possible whenever nothing is loading; going to last season also
    // needs an earlier season to exist.
    if (_isLoading || (!_showLastWeekResults && !ShowLastWeekButton())) return;
    Set(_hasFailed, false, "HasFailed");
    SetShowLastWeekResults(!_showLastWeekResults);
    // Loads only a list that has no value. One that was loaded and came back empty counts as
    // loaded.
    if (!(_showLastWeekResults ? _lastWeekResults : _playerList)) TryAgain();
}

void UIWindowLeaderboardsTab::TryAgain() {
    // With current version 5, last season is requested as version 4.
    if (!_isLoading) GetLeaderBoard(_showLastWeekResults ? _currentVersion - 1 : currentSeason);
}

std::string UIWindowLeaderboardsTab::TimeLeft() const {
    std::string label = LocalizationService::Instance()->Get("Leaderboard.EndsIn", "Ends in:");
    // Without an end date, or once it has passed, dots take the place of a countdown until a newer
    // date arrives.
    if (!_seasonEnd || *_seasonEnd < TimeManager::UtcNow()) return label + " ...";
    int minutes = int((*_seasonEnd - TimeManager::UtcNow()).TotalMinutes());
    // 1565 minutes become 1d 2h 5m: 1565 / 1440 is 1, 26 hours modulo 24 is 2, and 5 minutes
    // remain.
    return Format("{0} <b>{1}d {2}h {3}m</b>", label, minutes / (24 * 60), minutes / 60 % 24, minutes % 60);
}

const UIWindowLeaderboardsTab::Entries& UIWindowLeaderboardsTab::PlayerList() const {
    static const Entries none;
    const auto& list = _showLastWeekResults ? _lastWeekResults : _playerList;
    // The reference points into the tab's own list, so it must not be kept across a reload or
    // Clear.
    return list ? *list : none;
}

template <class Call>
void UIWindowLeaderboardsTab::Ask(Stretch stretch, int count, int version) {
    if (!_loads) return;
    // Only the top request raises the flag, as the one around the player follows while it is still
    // up.
    if (stretch == Stretch::Top) Set(_isLoading, true, "IsLoading");
    Set(_hasFailed, false, "HasFailed");
    // Checks both that the tab still exists and that Clear has not run since the request. The tab
    // is tested first, before any member is touched.
    auto isWanted = [tab = Ref<UIWindowLeaderboardsTab>(this), loads = std::weak_ptr(_loads)] {
        return tab && !loads.expired();
    };
    // A negative version is sent as no version at all, which asks for the running season.
    BackendClient::Call(
        Call{{STATISTIC_NAME, count, version >= 0 ? std::optional(version) : std::nullopt}},
        [=, this](const LeaderboardResult& result) {
            if (isWanted()) OnAnswer(result, stretch, version);
        },
        [=, this](const BackendError& error) {
            if (!isWanted()) return;
            // The list is dropped even if its top part had arrived, so switching back to it or
            // trying again loads it from the start.
            LogError(error.Message);
            (version < 0 ? _playerList : _lastWeekResults).reset();
            Set(_isLoading, false, "IsLoading");
            Set(_hasFailed, true, "HasFailed");
        });
}

void UIWindowLeaderboardsTab::OnAnswer(const LeaderboardResult& result, Stretch stretch, int version) {
    // Only answers for the running season may set the version and the end date; those for last
    // season would overwrite them with old values.
    if (version < 0) {
        if (result.NextReset) _seasonEnd = result.NextReset;
        Set(_currentVersion, result.Version, "CurrentVersion");
        NotifyProperty("TimeLeft", TimeLeft());
        NotifyProperty("ShowLastWeekButton", ShowLastWeekButton());
    }
    std::optional<Entries>& list = version < 0 ? _playerList : _lastWeekResults;
    // A top answer starts the list afresh, while one around the player adds to what is there.
    if (stretch == Stretch::Top) list.emplace();
    constexpr auto isOwn = &QVLeaderboardEntry::IsLocalPlayer;
    // The places around the player only continue a top list, and one that lacks him.
    if (!list || std::ranges::any_of(*list, isOwn)) return;
    Append(*list, result.Leaderboard);
    RaiseBindingUpdate("PlayerList", {});

    auto own = std::ranges::find_if(*list, isOwn);
    if (own != list->end() && !_localPlayer) _localPlayer = *own;
    // Returns with the loading flag still up; the second answer lowers it.
    if (!_localPlayer && stretch == Stretch::Top) return GetLeaderboardAroundPlayer(version);
    Set(_isLoading, false, "IsLoading");
}

// The places around the player may begin with some that the top list has already.
void UIWindowLeaderboardsTab::Append(Entries& list, const std::vector<LeaderboardEntry>& entries) {
    // If the top list ends at place 50 and the second answer holds 48 to 57, then 48 to 50 are
    // skipped and 51 onwards are added. An empty list takes every place above zero.
    int lastPlace = list.empty() ? 0 : list.back()->Position();
    for (const LeaderboardEntry& entry : entries) {
        auto row = std::make_shared<QVLeaderboardEntry>(entry, _userProfile->PlayFabId);
        // The player's own row gets in even if the board moved between the two answers and his
        // place is no longer beyond the last one. Entries after him then pass as well.
        if (row->IsLocalPlayer()) lastPlace = 0;
        if (row->Position() > lastPlace) list.push_back(row);
    }
}

void UIWindowLeaderboardsTab::SetShowLastWeekResults(bool isShown) {
    // The flag changes first, because the button and the list announced below are both derived
    // from it.
    Set(_showLastWeekResults, isShown, "ShowLastWeekResults");
    NotifyProperty("ShowLastWeekButton", ShowLastWeekButton());
    RaiseBindingUpdate("PlayerList", {});
}

void UIWindowLeaderboardsTab::GetRewardForSeason(int season) {
    LogError(season);
    GetLeaderboardAroundPlayer(season);
}

std::string UIWindowLeaderboardsTab::Tittle() const {
    const char* kind = LType() == LeaderboardReward::LType::Friends ? "Friends" : "Global";
    return LocalizationService::Instance()->Get(Concat("Leaderboard.", kind), kind);
}

void UIWindowLeaderboardsFriendTab::GetLeaderBoard(int version) {
    Ask<direct::GetFriendLeaderboard>(Stretch::Top, MAX_ENTRIES_COUNT, version);
}

void UIWindowLeaderboardsFriendTab::GetLeaderboardAroundPlayer(int version) {
    Ask<direct::GetFriendLeaderboardAroundPlayer>(Stretch::AroundPlayer, friendsAroundPlayer, version);
}

void UIWindowLeaderboardsGlobalTab::GetLeaderBoard(int version) {
    Ask<direct::GetLeaderboard>(Stretch::Top, MAX_ENTRIES_COUNT, version);
}

void UIWindowLeaderboardsGlobalTab::GetLeaderboardAroundPlayer(int version) {
    Ask<direct::GetLeaderboardAroundPlayer>(Stretch::AroundPlayer, globalAroundPlayer, version);
}

REGISTER(UIWindowLeaderboardsTab);
REGISTER(UIWindowLeaderboardsFriendTab);
REGISTER(UIWindowLeaderboardsGlobalTab);
