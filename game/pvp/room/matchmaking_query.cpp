/*
 * Works out which opponent levels a search accepts, and writes that window into the search filter
 * or into the properties of a new room. The window comes from the rule for the player's level and
 * from a string of results in the preferences, where '1' is a win. The controller checks the
 * session before it asks the strategy, since a new session clears those results and so changes the
 * window.
 */
#include "pvp/room/matchmaking_query.h"
#include <algorithm>
#include <limits>
#include "base/date_time.h"
#include "base/log.h"
#include "core/store/prefs_keys.h"
#include "core/store/tamso_prefs.h"
#include "protocol/rooms/room_messages.h"

using namespace PlayerPrefsKeys;

namespace {
// Used both to write and to parse the start of the session: a stored date in another format fails
// to parse and begins a new session.
constexpr const char* dateFormat = "MM/dd/yyyy HH:mm:ss";
constexpr char win = '1';

// The list must not be empty, which GetMinMaxValues checks first. An index past the end takes the
// last entry.
int At(const std::vector<int>& list, int index) {
    return list[size_t(std::clamp(index, 0, int(list.size()) - 1))];
}

void StoreResults(std::string_view results) {
    TamsoPrefs::SetString(BATTLERESULTINSESSION, results);
    TamsoPrefs::Save();
}

void BeginSession(DateTime start) {
    TamsoPrefs::SetString(SESSIONDATE, start.Format(dateFormat));
    // At 0 the next query uses the comeback range instead of the winning streak.
    TamsoPrefs::SetInt(FIRSTGAMEINSESSIONPLAYED, 0);
    StoreResults("");
}
}  // namespace

auto MatchMakingQueryByAvatarLevelStrategy::GetMinMaxValues(int level) const -> Range {
    constexpr Range everyLevel{0, std::numeric_limits<int>::max()};
    if (_rulesSetup.empty()) return everyLevel;
    // The upper bound is exclusive: with a rule for 10 to 20, level 19 matches and level 20 needs
    // another rule.
    auto found = std::ranges::find_if(_rulesSetup, [level](const MatchMakingRule& rule) {
        return rule.IsActive && rule.RangeForParameterMin <= level && level < rule.RangeForParameterMax;
    });
    // A level that no active rule covers gets the first rule, whether that is active or not.
    const MatchMakingRule& rule = found == _rulesSetup.end() ? _rulesSetup.front() : *found;

    int hasPlayed = TamsoPrefs::GetInt(FIRSTGAMEINSESSIONPLAYED);
    LogInfo("MM: Has already played in session ", hasPlayed, " || where 0 or less has no played in session");
    if (hasPlayed <= 0) return {level + rule.OfflineComeBackMin, level + rule.OfflineComeBackMax};
    if (rule.WinStrikeRangeMin.empty() || rule.WinStrikeRangeMax.empty()) return everyLevel;
    int index = GetWinningStreakIndex(rule);
    // For level 12, index 1 and lists that hold -1 and 3 there, the window is 11 to 15.
    return {std::max(0, level + At(rule.WinStrikeRangeMin, index)),
            level + At(rule.WinStrikeRangeMax, index)};
}

int MatchMakingQueryByAvatarLevelStrategy::GetWinningStreakIndex(const MatchMakingRule& rule) {
    const std::string results = TamsoPrefs::GetString(BATTLERESULTINSESSION);
    LogInfo("MM: Winning streak: ", results);
    // Counts the characters behind the last win: "1100" gives 2, and a record without a win gives
    // its whole length.
    const int lastDefeats = int(std::find(results.rbegin(), results.rend(), win) - results.rbegin());
    // A DefeatStrike of 0 or less turns the drop off. Otherwise the index is the number of wins in
    // the session, capped at the last entry of the upper list.
    if (rule.DefeatStrike <= 0 || lastDefeats < rule.DefeatStrike)
        return std::min(int(std::ranges::count(results, win)), int(rule.WinStrikeRangeMax.size()) - 1);

    // The record is cut behind as many wins as still count, if it has that many.
    size_t kept = 0;
    int wins = 0;
    while (wins < rule.DropIndex && kept < results.size()) wins += results[kept++] == win;
    // With DropIndex 2, "110100" is cut to "11". The defeats at the end are gone with it, so the
    // next call counts two wins again instead of dropping once more.
    if (wins >= rule.DropIndex) StoreResults(results.substr(0, kept));
    return rule.DropIndex;
}

void MatchMakingQueryByAvatarLevelStrategy::UpdateQuerrySearch(std::string& filter, int level) const {
    auto [min, max] = GetMinMaxValues(level);
    // The text begins with AND, so the filter must already hold a condition. C3 is the level of
    // the room's maker, C4 and C5 are the bounds of his window.
    filter += Concat(" AND C3 >= ", min, " AND C3 <= ", max, " AND C4 <= ", level, " AND C5 >= ", level);
}

void MatchMakingQueryByAvatarLevelStrategy::UpdateRoomOptions(rooms::RoomOptions& options, int level) const {
    auto [min, max] = GetMinMaxValues(level);
    for (auto [key, value] : {std::pair("C3", level), {"C4", min}, {"C5", max}}) {
        options.lobbyProperties.push_back(key);
        options.properties[key] = value;
    }
}

MatchMakingQueryController::MatchMakingQueryController(const std::vector<MatchMakingRule>& rules,
                                                       int sessionLenght)
    : _matchMakingSessionLenght(sessionLenght) {
    // Rules with other IDs are ignored; without a matching one every level is accepted.
    for (const MatchMakingRule& rule : rules)
        if (rule.ID == "AvatarLevel" || rule.ID == "0") _byAvatarLevel.AddRuleToStrategy(rule);
}

void MatchMakingQueryController::UpdateQuerrySearch(std::string& filter, int avatarLevel) const {
    CheckIsNewSession();
    _byAvatarLevel.UpdateQuerrySearch(filter, avatarLevel);
}

void MatchMakingQueryController::UpdateRoomOptions(rooms::RoomOptions& options, int avatarLevel) const {
    CheckIsNewSession();
    _byAvatarLevel.UpdateRoomOptions(options, avatarLevel);
}

// After a long absence the start moves by one length with each query, not to the present. One in the future
// comes from a clock that was ahead.
void MatchMakingQueryController::CheckIsNewSession() const {
    const std::string stored = TamsoPrefs::GetString(SESSIONDATE);
    std::optional<DateTime> start = DateTime::ParseExact(stored, dateFormat);
    // An empty date is no error: no session has been stored yet.
    if (!start && !stored.empty()) LogError("Cannot parse date of last matchmaking session");
    const DateTime now = DateTime::UtcNow();
    if (!start || *start > now)
        BeginSession(now);
    else if ((now - *start).TotalSeconds() > _matchMakingSessionLenght)
        BeginSession(start->AddSeconds(_matchMakingSessionLenght));
}
