#include <cstring>
#include "base/file.h"
#include "base/json.h"
#include "core/game_state_manager.h"
#include "engine/app/time.h"
#include "match/match_mode.h"
#include "platform/stand_ins/local_games_service.h"
#include "platform/stand_ins/person_network.h"
#include "profile/user_profile.h"
#include "protocol/player/currency.h"
#include "pvp/duel_books.h"
#include "pvp/gameplay_controller_pvp.h"
#include "testing/test_server.h"
#include "testing/two_games.h"
#include "trials/monkey/player.h"
#include "trials/monkey/runs.h"
#include "trials/monkey/short_matches.h"
#include "trials/monkey/surroundings.h"
#include "trials/monkey/witness.h"

namespace {
constexpr double longestWait = 400;  // seconds, for the other to come out of his match
constexpr int coinsForFees = 1'000'000;
constexpr const char *result = "result ", *excuse = "excuse ";  // notes of a duel; its room's name follows

// The line is in the hands of the server's process. A game asks it for trouble, and is told of it.
class SharedServer : public Surroundings {
public:
    using Surroundings::Surroundings;

    void DisturbLine() override {
        _witness.Tell("cut lines");
        TwoGames::Note("trouble", ToText(_chance.Next()));
    }
    void Step() override {
        if (TwoGames::Told("trouble") == "yes") _witness.NoteTrouble();
    }
};

// Every end of a duel, for the judge.
void NoteEnd(const Witness& witness, GameplayController* match) {
    const auto& duel = static_cast<GameplayControllerPVP&>(*match);
    if (!duel.Online()) return;
    const PVPGameInfo& info = *duel.PvpGameInfo();
    TwoGames::Note(result + duel.GameId(), ToJson(ShownResult{.account = UserProfile::Current()->PlayFabId,
                                                              .duel = duel.Get<DuelBooks>()->StartTimeEpoch(),
                                                              .result = int(info.LocalPlayerMatchResult)}));
    const bool gaveUp = info.PlayerQuit && info.PlayerQuitReason == PlayerQuitReason::Surrendered;
    if (gaveUp || witness.WasAwayForLong()) TwoGames::Note(excuse + duel.GameId(), "yes");
}

void Launch() {
    SocialNetwork::instance = std::make_shared<PersonNetwork>();
    GamesService::instance = std::make_shared<LocalGamesService>();
    GameDriver::Launch();
}

void QuitAndComeBack(Witness& witness) {
    witness.Tell("quit");
    witness.NoteNewClock();
    TwoGames::Quit();
    Launch();
}

// Both go to the same arena at the same time, and do as they like from there.
void Play(const Plan& plan, Witness& witness, Monkey& monkey, Random& chance) {
    Launch();
    GameDriver::WaitForMenu();
    TwoGames::Note("account", UserProfile::Current()->PlayFabId);
    monkey.Pass(1);
    GameStateManager::ReloadGame();
    while (witness.Played() < plan.seconds && TwoGames::Told("over").empty()) {
        monkey.FindMainPage();
        const std::string round = TwoGames::Told("round");
        TwoGames::Note("ready", round);
        for (double end = Time::SinceStart() + longestWait;
             TwoGames::Told("round") == round && Time::SinceStart() < end;)
            monkey.Pass(0.5);
        monkey.SetOut({"/Content/Duel", "/Arena Panel(Clone) (0)"});
        monkey.Pass(chance.Next(4));
        do {
            monkey.PlayWildly(chance.Next(5, 60), false);
            if (Sight::IsAtResults() && chance.Next(4) == 0) QuitAndComeBack(witness);
        } while (Sight::IsInMatchScene() && chance.Next(15) > 0);
    }
    while (TwoGames::Told("trouble") == "yes") monkey.Pass(1);
    GameStateManager::ReloadGame();
    monkey.FindMainPage();
}

void BeSeat(const Plan& plan, int seat) {
    Diary diary;
    Random chance(plan.SeedOf(seat));
    Witness witness(plan, diary, Concat("game ", seat, " "));
    GameplayController::onGameStarted.Add(&witness, [&](GameplayController*) {
        if (MatchMode::isOnline) witness.Tell("meet the other");
    });
    GameplayControllerPVP::OnEndGameRequestCall.Add(
        &witness, [&](GameplayController* duel) { NoteEnd(witness, duel); });
    SharedServer surroundings(witness, chance.Next());
    Monkey monkey(diary, witness, surroundings, chance.Next());
    ShortMatches shortMatches;
    try {
        Play(plan, witness, monkey, chance);
    } catch (const std::exception& fault) {
        witness.NoteStuck(fault.what());
    }
    witness.CloseDiary();
    TwoGames::Note("diary", ToJson(diary));
}

// Whose line was cut for long may lose by that.
class Excuses {
public:
    void NoteCut(const TwoGames& games, int seat, double seconds) {
        if (seconds >= Witness::longAbsence) _end[seat] = games.Now() + seconds + Witness::longAbsence;
    }
    void NoteEnds(const TwoGames& games) {
        for (int seat : {0, 1})
            for (const auto& [key, _] : games.NotesOf(seat))
                if (key.starts_with(result)) _ends.try_emplace(Concat(seat, key), games.Now() < _end[seat]);
    }
    bool Has(int seat, const std::string& key) const { return _ends.at(Concat(seat, key)); }

private:
    double _end[2] = {};
    std::map<std::string, bool> _ends;
};

void Disturb(TwoGames& games, int seat, Random chance, Excuses& excuses) {
    const double seconds = chance.Next(2) ? chance.Next(1, 5) : chance.Next(5, 60);
    if (chance.Next(8) == 0) {
        games.Server().Restart();
    } else {
        games.Cut(seat, seconds, chance.Next(2) ? TwoGames::Closed : TwoGames::Silent);
        excuses.NoteCut(games, seat, seconds);
    }
    games.SetDelay(seat, chance.Next(3) * 0.1);
}

// Every end is booked as it was shown, and nobody loses a duel that nobody has won, unless he gave it up or
// was away.
void JudgeEnds(TwoGames& games, const Excuses& excuses, Diary& diary) {
    for (int seat : {0, 1}) {
        for (const auto& [key, value] : games.NotesOf(seat)) {
            ShownResult shown;
            if (!key.starts_with(result) || !FromJson(value, shown) || shown.duel == 0) continue;
            ++diary.counts["ends judged"];
            games.Server().WithAccount(shown.account, [&](Account& account) {
                if (BookedResult(account, shown) != shown.result)
                    diary.faults.push_back(
                        Concat("game ", seat, " was shown an end that is not booked: ", value));
            });
            ShownResult other;
            FromJson(games.NoteOf(1 - seat, key), other);
            const std::string ownExcuse = games.NoteOf(seat, excuse + key.substr(std::strlen(result)));
            if (shown.result == int(MatchResult::Lose) && other.result != int(MatchResult::Win) &&
                ownExcuse.empty() && !excuses.Has(seat, key))
                diary.faults.push_back(Concat("game ", seat, " has lost a duel that nobody won: ", key));
        }
    }
}

void Host(TwoGames& games, Excuses& excuses) {
    games.RunUntil(
        [&] { return !games.NoteOf(0, "account").empty() && !games.NoteOf(1, "account").empty(); });
    for (int seat : {0, 1})
        games.Server().WithAccount(games.NoteOf(seat, "account"), [](Account& account) {
            account.AddBalance(CurrencyCode::Coins, coinsForFees);
        });
    std::string wishes[2];
    for (int round = 1; !games.HasEnded(0) || !games.HasEnded(1); games.RunFor(0.2)) {
        auto isReady = [&](int seat) {
            return games.HasEnded(seat) || games.NoteOf(seat, "ready") == ToText(round);
        };
        if (isReady(0) && isReady(1)) ++round;
        games.Tell("round", ToText(round));
        if (games.HasEnded(0) || games.HasEnded(1)) games.Tell("over", "yes");
        bool isTroubled = games.IsCut(0) || games.IsCut(1);
        for (int seat : {0, 1}) {
            std::string wish = games.NoteOf(seat, "trouble");
            if (std::exchange(wishes[seat], wish) == wish) continue;
            isTroubled = true;
            games.Tell("trouble", "yes");
            games.RunFor(1);  // both hear of it before it strikes
            Disturb(games, seat, Random(std::stoi(wish)), excuses);
        }
        games.Tell("trouble", isTroubled ? "yes" : "no");
        games.Server().received.clear();
        excuses.NoteEnds(games);
    }
}

void Merge(const Diary& seat, Diary& diary) {
    for (auto counts : {&Diary::counts, &Diary::views})
        for (const auto& [what, count] : seat.*counts) (diary.*counts)[what] += count;
    diary.faults.insert(diary.faults.end(), seat.faults.begin(), seat.faults.end());
    diary.played = std::max(diary.played, seat.played);
    diary.trace ^= seat.trace;
    diary.isStuck |= seat.isStuck;
    ++diary.runs;
}
}  // namespace

void RunAPair(const Plan& plan, Diary diary) {
    DateTime::SetClock(DateTime::FromTicks(diary.clock, DateKind::Utc), {});
    try {
        TwoGames games([&](int seat) { BeSeat(plan, seat); }, plan.seed);
        Excuses excuses;
        Host(games, excuses);
        JudgeEnds(games, excuses, diary);
        for (int number : {0, 1}) {
            Diary seat;
            FromJson(games.NoteOf(number, "diary"), seat);
            Merge(seat, diary);
        }
    } catch (const std::runtime_error& fault) {
        diary.faults.push_back(fault.what());
        diary.isStuck = true;
    }
    WriteFile(plan.DiaryFile(), ToJson(diary));
}
