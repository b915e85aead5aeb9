// build/release/trial_two_players KIND [RUNS [FIRST_SEED]]
// Two games, each in its own process and at its own frame rate, play each other over all arenas, avatars and
// balls. No snapshot may have to correct a board, and the server's books must agree with both. The kinds:
//   same    a good line: the results are opposite, or both a draw
//   cuts    either line or both are cut again and again, in every phase, for 1 to 25 s: the same must hold
//   lost    one line is cut for good: the other player wins in time, unless the turn under way ends the match
//   killed  the server dies, and comes back within two minutes: both games end, and both players pay alike
//   asleep  its machine sleeps for up to two minutes, and one of the players' games with it: the same
// In all of them nobody pays for a match whose end he never sees, and nobody loses one that nobody has won.
//
// And these by taps, as two friends live it, judged by what they read (two_players/story.h):
//   fee      a line dies in the versus screen, and its player begins another duel before it is back
//   friends  two friends are challenged, and the second accepts while the first duel runs
//   yes      a yes comes late, when a duel has begun
//   both     both challenge each other and both accept, over slow lines
//   closing  both close their games, one after the other
//   clock    the clock of the server's machine jumps
//   sleep    one player's machine sleeps
//   absent   one gives up on the other, whose line is dead or whose game is closed
//   crash    one game is killed, and the other player closes his and comes back at once
//   rematch  a line dies as the second one says yes to a rematch, or the first one's machine sleeps
//   host     the host changes the arena or closes it, from the search to the rematch
//   moments  all of these in turn
// In every test run: moments 11
#include <cstdio>
#include "base/random.h"
#include "base/text.h"
#include "server/backend/account.h"
#include "testing/test_server.h"
#include "testing/two_bots.h"
#include "trials/two_players/story.h"

namespace {
constexpr int arenas = 5, avatars = 14, levels = 8;
constexpr double frameRates[] = {20, 24, 30, 37, 50, 60, 90, 144};
constexpr const char* phases[] = {"aiming", "volley", "skill", "moving", "sync", "end"};
constexpr double delay = 0.3;           // seconds, of every other run with cuts
constexpr double latestWin = 100;       // seconds after a cut: 10 to notice it, the turn under way, and 40
constexpr double longestAbsence = 120;  // of the server
constexpr double longestRun = 3600;
constexpr int surrenderChance = 2;  // percent of the cuts, in that mode
constexpr double longestRest = 8;   // seconds between a match's results and the wish for another

std::map<std::string, int> totals;

class Run {
public:
    std::vector<std::string> faults;

    Run(int seed, int matches, int surrenderChance)
        : _chance(seed), _games(OptionsOf(seed, matches, surrenderChance)) {}

    void Same() {
        _games.RunToEnd(longestRun);
        ExpectOpposite(0);
        if (!_games.NoteOf(0, "quit 0").empty() || _games.Count("resumes") > 0)
            faults.push_back("it was interrupted");
        if (!_games.NoteOf(0, "result 1").empty()) ExpectOpposite(1);
    }

    void Cuts() {
        if (Happens(50))
            for (int seat : {0, 1}) _games.SetDelay(seat, delay);
        for (int seat : {0, 1}) _games.RunUntilPhase(seat, "handshake");
        if (Happens(50)) CutIn("handshake");
        while (!IsOver()) CutIn(Any(phases));
        if (Happens(70)) CutIn(Happens(50) ? "report" : "results");
        while (!_games.HasEnded(0) && !_games.HasEnded(1)) CutIn(Happens(30) ? "handshake" : Any(phases));
        _games.RunToEnd(longestRun);
        for (int match : {0, 1}) {
            const int results = HasResult(0, match) + HasResult(1, match);
            if (results == 2) ++totals["duels"];
            if (results == 1) ++totals["matches that only one began"];
            if (results < 2 && match == 0 && !WasCallGivenUp()) faults.push_back("a match was lost");
        }
    }

    void Lost() {
        const int gone = _chance.Next(2), stays = 1 - gone;
        _games.RunUntilPhase(gone, "aiming");
        _games.RunFor(_chance.NextDouble() * 150);
        WaitFor(gone, Any(phases));
        if (IsOver()) return Same();
        _games.Cut(gone, TwoGames::forGood, AnyManner());
        ++totals["cuts for good"];
        _games.RunUntil([&] { return HasResult(stays, 0); }, latestWin);
        const bool wasPlayedOut = _games.NoteOf(stays, "result 0") != "Win";
        totals["ended by the turn under way"] += wasPlayedOut;
        if (wasPlayedOut && _games.NoteOf(stays, "last phase 0") != "end")
            faults.push_back("he stayed, and has not won");
        _games.RunFor(_chance.NextDouble() * latestWin);
        _games.Cut(gone, 0, TwoGames::Closed);  // only now he learns the result
        _games.RunToEnd();
    }

    void Killed() {
        WaitForTheMishap();
        _games.Server().Kill();
        _games.RunFor(Absence());
        _games.Server().Restart();
        ExpectFairEnds();
    }

    void Asleep() {
        WaitForTheMishap();
        _games.Sleep(Absence());
        ExpectFairEnds();
    }

    void WaitForTheMishap() {
        for (int seat : {0, 1}) _games.RunUntilPhase(seat, "handshake");
        _games.RunFor(_chance.NextDouble() * (Happens(20) ? 4 : 150));
    }

    double Absence() { return 0.5 + _chance.NextDouble() * (Happens(50) ? 24 : longestAbsence); }

    void ExpectFairEnds() {
        _games.RunToEnd(longestRun);
        for (int seat : {0, 1})
            for (int match : {0, 1})
                if (HasResult(seat, match) && _games.NoteOf(seat, Concat("booked ", match)).empty())
                    faults.push_back("a player was told no end");
        for (int match : {0, 1})
            totals["draws without a room"] += !(_games.NoteOf(0, Concat("room lost ", match)) +
                                                _games.NoteOf(1, Concat("room lost ", match)))
                                                   .empty();
    }

    void Judge() {
        for (std::string& fault : _games.Faults()) faults.push_back(std::move(fault));
        for (const char* what : {"turns", "skills", "resumes", "corrections", "guards"})
            totals[what] += _games.Count(what);
        if (!faults.empty()) faults.push_back(_games.LastLogs());
    }

private:
    Random _chance;
    TwoBots _games;

    bool Happens(int percent) { return _chance.Next(100) < percent; }
    template <class T, size_t size>
    T Any(const T (&list)[size]) {
        return list[_chance.Next(int(size))];
    }
    TwoGames::Manner AnyManner() { return Happens(50) ? TwoGames::Closed : TwoGames::Silent; }
    bool HasResult(int seat, int match) const {
        return !_games.NoteOf(seat, Concat("result ", match)).empty();
    }
    bool WasCallGivenUp() const {
        return !(_games.NoteOf(0, "call given up") + _games.NoteOf(1, "call given up")).empty();
    }
    bool IsOver() const {
        return HasResult(0, 0) || HasResult(1, 0) || _games.HasEnded(0) || _games.HasEnded(1);
    }

    TwoBots::Options OptionsOf(int seed, int matches, int surrenderChance) {
        TwoBots::Options options{.seed = seed,
                                 .arena = Concat("arena_", 1 + seed % arenas),
                                 .matches = matches,
                                 .idleChance = 3,
                                 .surrenderChance = surrenderChance};
        const int level = _chance.Next(levels);
        for (TwoBots::Player& player : options.players)
            player = {_chance.Next(avatars), level, _chance.Next(100), 1 / Any(frameRates),
                      1 + _chance.NextDouble() * longestRest};
        options.players[0].avatar = seed % avatars;
        return options;
    }

    // False when it hasn't come in a few turns.
    bool WaitFor(int seat, const std::string& phase) {
        const double limit = _games.Now() + 30;
        auto isThere = [&] { return _games.NoteOf(seat, "phase") == phase; };
        auto hasJustEnded = [&, wasOver = IsOver()] { return !wasOver && IsOver(); };
        _games.RunUntil(
            [&] { return isThere() || hasJustEnded() || _games.Now() > limit || _games.HasEnded(seat); });
        return isThere() && !_games.HasEnded(seat);
    }

    void CutIn(const std::string& phase) {
        const int seat = _chance.Next(2);
        if (!WaitFor(seat, phase)) return;
        const double until = _games.Now() + _chance.NextDouble() * (phase == "handshake" ? 3.5
                                                                    : Happens(50)        ? 0.2
                                                                                         : 2);
        _games.RunUntil([&] { return _games.Now() >= until || _games.NoteOf(seat, "phase") != phase; });
        const bool both = Happens(30);
        for (int cut : {seat, 1 - seat})
            if (cut == seat || both) _games.Cut(cut, 1 + _chance.NextDouble() * 24, AnyManner());
        ++totals["cuts"];
        ++totals["cuts in " + phase];
        totals["cuts of both"] += both;
        // Two cuts in a row would be a longer one.
        _games.RunUntil([&] { return !_games.IsCut(0) && !_games.IsCut(1); });
        _games.RunFor(7.5);
        if (!Happens(25)) return;
        // And once more, just when he is back.
        const int again = _chance.Next(2);
        _games.Cut(again, 1 + _chance.NextDouble() * 3, TwoGames::Closed);
        _games.RunFor(_chance.NextDouble() * 6);
        _games.Cut(_chance.Next(2), 1 + _chance.NextDouble() * 3, TwoGames::Closed);
        totals["cuts"] += 2;
        totals["cuts in close pairs"] += 2;
        _games.RunFor(11);
    }

    void ExpectOpposite(int match) {
        const std::string key = Concat("result ", match),
                          both = _games.NoteOf(0, key) + _games.NoteOf(1, key);
        if (both != "WinLose" && both != "LoseWin" && both != "DrawDraw")
            faults.push_back(Concat(key, ": ", both));
        ++totals["duels"];
        totals["draws"] += both == "DrawDraw";
    }
};

const std::map<std::string, void (Run::*)()> runs{{"same", &Run::Same},
                                                  {"cuts", &Run::Cuts},
                                                  {"lost", &Run::Lost},
                                                  {"killed", &Run::Killed},
                                                  {"asleep", &Run::Asleep}};
const std::vector<std::pair<std::string, Story::Moment>> moments{
    {"fee", &Story::DeadLineAtTheFee}, {"friends", &Story::TwoFriendsChallenged},
    {"yes", &Story::LateYes},          {"both", &Story::BothSayYes},
    {"closing", &Story::BothClose},    {"clock", &Story::ClockJumps},
    {"sleep", &Story::OneSleeps},      {"absent", &Story::OneGivesUp},
    {"crash", &Story::OneIsKilled},    {"rematch", &Story::DeadLineAtTheRematch},
    {"host", &Story::HostChangesArena}};

std::vector<std::string> Play(const std::string& kind, int seed) {
    if (auto found = runs.find(kind); found != runs.end()) {
        Run run(seed, kind != "lost" && seed % 4 == 0 ? 2 : 1, kind == "cuts" ? surrenderChance : 0);
        (run.*found->second)();
        run.Judge();
        return run.faults;
    }
    auto moment = kind == "moments" ? moments.begin() + seed % int(moments.size())
                                    : std::ranges::find(moments, kind, &decltype(moments)::value_type::first);
    if (moment == moments.end()) throw std::runtime_error("There is no trial of that name: " + kind);
    Story story(seed);
    story.Live(moment->second);
    std::vector<std::string> faults = story.Judge();
    for (const auto& [what, number] : story.counts) totals[what] += number;
    if (!faults.empty()) faults.insert(faults.begin(), Concat("in \"", moment->first, "\""));
    return faults;
}
}  // namespace

int main(int count, char** arguments) {
    const std::string kind = count > 1 ? arguments[1] : "same";
    const int number = count > 2 ? std::atoi(arguments[2]) : 200,
              first = count > 3 ? std::atoi(arguments[3]) : 1;
    int failed = 0;
    for (int seed = first; seed < first + number; ++seed) {
        std::vector<std::string> faults;
        try {
            faults = Play(kind, seed);
        } catch (const std::exception& error) {
            faults = {error.what()};
        }
        failed += !faults.empty();
        for (const std::string& fault : faults) std::printf("Seed %d: %s\n", seed, fault.c_str());
        std::fflush(stdout);
    }
    for (const auto& [what, total] : totals) std::printf("%6d %s\n", total, what.c_str());
    std::printf("%d of %d runs failed.\n", failed, number);
    return failed > 0;
}
