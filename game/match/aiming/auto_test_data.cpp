/*
 * Keeps the tally of an automatic run of games and turns it into a text report. Init replaces the
 * current instance and speeds time up, Add files a finished game under all games and under won or
 * lost, and Dispose gives time its former scale back.
 */
#include "match/aiming/auto_test_data.h"
#include <algorithm>
#include <numeric>
#include "base/format.h"
#include "base/log.h"
#include "engine/app/time.h"
#include "match/aiming/ai.h"

namespace {
constexpr float testTimeScale = 20;

std::string Spread(std::string_view name, const std::vector<int>& values, std::string_view end = "") {
    // No values give no line; the minimum and the mean below need at least one.
    if (values.empty()) return "";
    auto [least, most] = std::ranges::minmax(values);
    double mean = std::accumulate(values.begin(), values.end(), 0.0) / double(values.size());
    return Format("{0}(min,max,avg): {1} {2} {3:0.##}{4}\n", name, least, most, mean, end);
}
}  // namespace

void AutoTestData::Init() {
    // Ends a run that is still going before the scale is read; otherwise 20 would be kept as the
    // scale to return to.
    Dispose();
    instance = std::make_unique<AutoTestData>();
    instance->MaxGames = AutoTestDataConfig::GetMaxGames();
    instance->_timeScaleBefore = Time::Scale();
    Time::SetScale(testTimeScale);
    FirstSimulation = true;
}

void AutoTestData::Dispose() {
    if (instance) Time::SetScale(instance->_timeScaleBefore);
    instance.reset();
}

bool AutoTestData::Add(int localPlayerScore, int rank, bool isWon, int shoots) {
    FirstSimulation = false;
    ++Games;
    Scores.push_back(localPlayerScore);
    Ranks.push_back(rank);
    ++(isWon ? Winnings : Lost);
    (isWon ? ScoresWins : ScoresLost).push_back(localPlayerScore);
    (isWon ? RanksWins : RanksLost).push_back(rank);
    if (isWon) {
        ShootsToWin.push_back(shoots);
        std::string moves;
        for (float angle : AI::winingsMoves) moves += Concat(moves.empty() ? "" : "; ", angle);
        LogInfo("Wining moves: ", moves);
    }
    // The game just added counts already: with a limit of 3, the third call returns false.
    return Games < MaxGames;
}

std::string AutoTestData::ToString() const {
    return Format(
               "TEST RESULT\nPlayed games: {0} \nGames Won: {1} \nGames Lost: {2} \n% of winnings : {3} \n",
               Games, Winnings, Lost, float(Winnings) * 100 / float(Games)) +
           Spread("ScoreWins", ScoresWins, ")") + Spread("ScoreLost", ScoresLost) +
           Spread("ScoreAll", Scores) + Spread("RankWins", RanksWins) + Spread("RankLost", RanksLost) +
           Spread("RankAll", Ranks);
}
