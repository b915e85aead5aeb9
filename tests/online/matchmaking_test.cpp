/*
 * Checks which opponents a search accepts, given the avatar level and the results stored in
 * TamsoPrefs. A Strategy turns the stored string of wins and defeats into a range of levels and
 * shortens that string after a streak of defeats. MatchMakingQueryController writes a range into
 * the filter of a search and into the properties of a room, and empties the results when a session
 * begins.
 */
#include <limits>
#include "base/date_time.h"
#include "core/store/prefs_keys.h"
#include "core/store/tamso_prefs.h"
#include "protocol/rooms/room_messages.h"
#include "pvp/room/matchmaking_query.h"
#include "tests/engine/engine_test.h"

namespace {
using namespace PlayerPrefsKeys;
using Strategy = MatchMakingQueryByAvatarLevelStrategy;

class Matchmaking : public EngineTest {
protected:
    // The upper end of a range tells the win index.
    MatchMakingRule rule{"AvatarLevel", true, 0, 10, -3, 1, {-4, -1, -1, 0, 0}, {0, 1, 2, 3, 4}, 2, 1};
};

TEST_F(Matchmaking, WinsWidenTheRangeAndAStreakOfDefeatsCutsThemBack) {
    // A 1 is a win, and the index counts wins up to the last entry, 4. In "11100" the two defeats
    // at the end reach DefeatStrike, so the index falls to DropIndex 1 and the string is cut after
    // its first win. A DefeatStrike of 0 switches the cut off, as in "1100", and a DropIndex of 9
    // is held to 4.
    struct Case {
        std::string results;
        int defeatStrike, dropIndex, index;
        std::string kept;
    } cases[] = {{"1101", 2, 1, 3, "1101"}, {"11100", 2, 1, 1, "1"}, {"0111000", 3, 2, 2, "011"},
                 {"00", 2, 1, 1, "00"},     {"110", 1, 0, 0, ""},    {"1111111", 2, 1, 4, "1111111"},
                 {"1100", 0, 0, 2, "1100"}, {"100", 2, 9, 4, "100"}};
    TamsoPrefs::SetInt(FIRSTGAMEINSESSIONPLAYED, 1);
    for (const Case& c : cases) {
        rule.DefeatStrike = c.defeatStrike;
        rule.DropIndex = c.dropIndex;
        Strategy strategy;
        strategy.AddRuleToStrategy(rule);
        TamsoPrefs::SetString(BATTLERESULTINSESSION, c.results);
        Strategy::Range range = strategy.GetMinMaxValues(2);
        EXPECT_EQ(range.max, 2 + c.index) << c.results;
        EXPECT_EQ(range.min, std::max(0, 2 + rule.WinStrikeRangeMin[size_t(c.index)])) << c.results;
        EXPECT_EQ(TamsoPrefs::GetString(BATTLERESULTINSESSION), c.kept);
    }
}

TEST_F(Matchmaking, TheFirstActiveRuleOfALevelHoldsForSearchAndRoom) {
    MatchMakingRule inactive = rule, foreign = rule, high = rule;
    inactive.IsActive = false;
    inactive.OfflineComeBackMax = 5;
    foreign.ID = "Trophies";
    foreign.OfflineComeBackMax = 6;
    high.RangeForParameterMax = 20;
    high.OfflineComeBackMax = 7;
    MatchMakingQueryController query({foreign, inactive, rule, high}, 100);

    std::string filter;
    query.UpdateQuerrySearch(filter, 2);
    // Level 2 gives 2 - 3 to 2 + 1, and the lower end is not clamped to 0 here. C3 is the level of
    // the room's owner, C4 and C5 the range he accepts, so each side must suit the other.
    EXPECT_EQ(filter, " AND C3 >= -1 AND C3 <= 3 AND C4 <= 2 AND C5 >= 2");
    // Level 10 gets 10 + 7 from high, so the upper bound of 10 in rule is exclusive.
    for (auto [level, highest] : {std::pair(10, 17), {20, 25}}) {
        rooms::RoomOptions options;
        query.UpdateRoomOptions(options, level);
        EXPECT_EQ(options.properties, (rooms::Properties{{"C3", level}, {"C4", level - 3}, {"C5", highest}}));
    }
    EXPECT_EQ(Strategy().GetMinMaxValues(3), (Strategy::Range{0, std::numeric_limits<int>::max()}));
}

TEST_F(Matchmaking, AfterALongAbsenceEachQueryBeginsASessionUntilItHasCaughtUp) {
    DateTime::SetClock(DateTime::UtcNow(), {});
    MatchMakingQueryController query({rule}, 100);
    auto beginsSession = [&] {
        TamsoPrefs::SetString(BATTLERESULTINSESSION, "1");
        query.CheckIsNewSession();
        return TamsoPrefs::GetString(BATTLERESULTINSESSION).empty();
    };
    EXPECT_TRUE(beginsSession());
    Frames(1, 90);
    EXPECT_FALSE(beginsSession());
    Frames(1, 160);
    // The check at 90 left the session's start alone, so 90 + 160 = 250 have passed. Each new
    // session moves the start on by 100, which leaves 150, then 50, too little for a third.
    for (bool begins : {true, true, false}) EXPECT_EQ(beginsSession(), begins);

    DateTime::SetClock(DateTime::UtcNow(), TimeSpan::Hours(1));
    EXPECT_FALSE(beginsSession()) << "summer time has begun";
    // A start that lies in the future is set to the present, so one query is enough to catch up.
    DateTime::SetClock(DateTime::UtcNow().AddDays(-30), {});
    for (bool begins : {true, false}) EXPECT_EQ(beginsSession(), begins) << "the clock was ahead";

    TamsoPrefs::SetString(SESSIONDATE, "yesterday");
    EXPECT_TRUE(beginsSession());
    EXPECT_EQ(TakeErrors().size(), 1u);
}
}  // namespace
