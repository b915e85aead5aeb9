/*
 * Holds the state of one leaderboard tab: two lists, the season's number and end, and the flags a
 * view needs to draw them. Subclasses choose the requests, while the base class handles answers,
 * switching between seasons and retries. Callers start with Init, read the getters after binding
 * updates, and call Clear to drop the lists. PlayerList follows the season on show, whereas
 * LocalPlayer does not depend on it.
 */
#pragma once
#include <memory>
#include "protocol/config/reward_records.h"
#include "screens/leaderboards/leaderboard_entry.h"
#include "ui/binding/observable_behaviour.h"

class UserProfile;

// One board, of this season and the one before: its first fifty, and the places around the player.
class UIWindowLeaderboardsTab : public ObservableBehaviour {
public:
    using Entries = std::vector<std::shared_ptr<QVLeaderboardEntry>>;
    static constexpr const char* STATISTIC_NAME = LeaderboardQuery::coinsWon;
    static constexpr int MAX_ENTRIES_COUNT = LeaderboardQuery::mostEntries;
    // Any negative version is treated as the running season, and real season numbers start at
    // zero.
    static constexpr int currentSeason = -1;  // as a version

    virtual LeaderboardReward::LType LType() const = 0;
    // Implementations pass this on to Ask as the top stretch, and its answer decides whether
    // GetLeaderboardAroundPlayer follows.
    virtual void GetLeaderBoard(int version) = 0;
    virtual void GetLeaderboardAroundPlayer(int version) = 0;

    void Init();                // loads, unless it has since the last Clear
    void Clear();               // also forgets the answers that are on their way
    void ShowLastWeekResult();  // or this week's again
    void TryAgain();

    std::string TimeLeft() const;
    const Entries& PlayerList() const;
    const std::shared_ptr<QVLeaderboardEntry>& LocalPlayer() const { return _localPlayer; }
    int CurrentVersion() const { return _currentVersion; }
    bool HasSeasonEnd() const { return _seasonEnd.has_value(); }
    bool ShowLastWeekResults() const { return _showLastWeekResults; }
    // Season 0 has no season before it, so the button needs a version of at least 1. It is also
    // off while last season is already on show.
    bool ShowLastWeekButton() const { return !_showLastWeekResults && _currentVersion > 0; }
    const std::vector<RewardCategories>& Rewards() const { return _rewards; }  // seasons pay nothing
    bool IsLoading() const { return _isLoading; }
    bool HasFailed() const { return _hasFailed; }
    bool IsVisible() const { return _isVisible; }
    void SetIsVisible(bool isVisible) { Set(_isVisible, isVisible, "IsVisible"); }
    // Spare from here on: no caller in the game yet.
    void GetRewardForSeason(int season);
    std::string Tittle() const;
    bool ShowRewardsPanel() const { return !_rewards.empty(); }

protected:
    enum class Stretch { Top, AroundPlayer };
    // Defined in the .cpp file, so new subclasses that call it with their own request types have
    // to be implemented there, too.
    template <class Call>
    void Ask(Stretch stretch, int count, int version);

private:
    Ref<UserProfile> _userProfile;
    // The first own row found since the last Clear. While it is set, a top answer without the
    // player triggers no second request.
    std::shared_ptr<QVLeaderboardEntry> _localPlayer;
    // An empty list means the board answered with nobody on it, which is different from no list:
    // only the latter is loaded when switching seasons.
    std::optional<Entries> _playerList, _lastWeekResults;  // none until loaded
    std::vector<RewardCategories> _rewards;
    // Survives Clear, as does _currentVersion, so the countdown and the week button have values
    // before the next answer.
    std::optional<DateTime> _seasonEnd;
    int _currentVersion = 0;
    // Only its lifetime matters: requests watch it through weak pointers, so it must not be shared
    // with anything that outlives Clear.
    std::shared_ptr<Referable> _loads;  // owns the calls from Init to Clear
    bool _showLastWeekResults = false, _isLoading = false, _hasFailed = false, _isVisible = false;

    void OnAnswer(const LeaderboardResult& result, Stretch stretch, int version);
    void Append(Entries& list, const std::vector<LeaderboardEntry>& entries);
    void SetShowLastWeekResults(bool isShown);

    BOOST_DESCRIBE_CLASS(UIWindowLeaderboardsTab, (ObservableBehaviour),
                         (Tittle, TimeLeft, CurrentVersion, ShowLastWeekResults, ShowLastWeekButton,
                          ShowRewardsPanel, IsLoading, HasFailed, IsVisible, ShowLastWeekResult, TryAgain),
                         (), (_userProfile))
};

// Ranks the player among friends. If he is missing from the top list, only his own entry is added.
class UIWindowLeaderboardsFriendTab : public UIWindowLeaderboardsTab {
public:
    LeaderboardReward::LType LType() const override { return LeaderboardReward::LType::Friends; }
    void GetLeaderBoard(int version) override;
    void GetLeaderboardAroundPlayer(int version) override;

    BOOST_DESCRIBE_CLASS(UIWindowLeaderboardsFriendTab, (UIWindowLeaderboardsTab), (), (), ())
};

// Ranks the player among everyone. If he is missing from the top list, a stretch of ten entries
// around him is added.
class UIWindowLeaderboardsGlobalTab : public UIWindowLeaderboardsTab {
public:
    LeaderboardReward::LType LType() const override { return LeaderboardReward::LType::Global; }
    void GetLeaderBoard(int version) override;
    void GetLeaderboardAroundPlayer(int version) override;

    BOOST_DESCRIBE_CLASS(UIWindowLeaderboardsGlobalTab, (UIWindowLeaderboardsTab), (), (), ())
};
