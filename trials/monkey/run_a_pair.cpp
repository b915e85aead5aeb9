#include "base/file.h"
#include "base/json.h"
#include "core/game_state_manager.h"
#include "engine/app/time.h"
#include "match/match_mode.h"
#include "platform/stand_ins/local_games_service.h"
#include "platform/stand_ins/person_network.h"
#include "profile/user_profile.h"
#include "protocol/player/currency.h"
#include "pvp/gameplay_controller_pvp.h"
#include "testing/test_server.h"
#include "testing/two_games.h"
#include "trials/monkey/player.h"
#include "trials/monkey/runs.h"
#include "trials/monkey/surroundings.h"
#include "trials/monkey/witness.h"

namespace {
constexpr double longestWait = 400;  // seconds, for the other to come out of his match
constexpr int coinsForFees = 1'000'000;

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

// Both go to the same arena at the same time, and do as they like from there.
void Play(const Plan& plan, Witness& witness, Monkey& monkey, Random& chance) {
    GameDriver::Launch();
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
        do monkey.PlayWildly(chance.Next(5, 60), false);
        while (Sight::IsInMatchScene() && chance.Next(15) > 0);
    }
    monkey.FindMainPage();
}

void BeSeat(const Plan& plan, int seat) {
    SocialNetwork::instance = std::make_shared<PersonNetwork>();
    GamesService::instance = std::make_shared<LocalGamesService>();
    Diary diary;
    Random chance(plan.seed * 1000 + seat);
    Witness witness(plan, diary, Concat("game ", seat, " "));
    GameplayController::onGameStarted.Add(&witness, [&](GameplayController*) {
        if (MatchMode::isOnline) witness.Tell("meet the other");
    });
    SharedServer surroundings(witness, chance.Next());
    Monkey monkey(diary, witness, surroundings, chance.Next());
    try {
        Play(plan, witness, monkey, chance);
    } catch (const std::exception& fault) {
        witness.NoteStuck(fault.what());
    }
    witness.CloseDiary();
    TwoGames::Note("diary", ToJson(diary));
}

void Disturb(TwoGames& games, int seat, Random chance) {
    const double seconds = chance.Next(2) ? chance.Next(1, 5) : chance.Next(5, 60);
    if (chance.Next(8) == 0)
        games.Server().Restart();
    else
        games.Cut(seat, seconds, chance.Next(2) ? TwoGames::Closed : TwoGames::Silent);
    games.SetDelay(seat, chance.Next(3) * 0.1);
}

void Host(TwoGames& games) {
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
            Disturb(games, seat, Random(std::stoi(wish)));
        }
        games.Tell("trouble", isTroubled ? "yes" : "no");
        games.Server().received.clear();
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
        Host(games);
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
