#include <cstdlib>
#include <cstring>
#include "backend/backend_client.h"
#include "base/file.h"
#include "base/json.h"
#include "config/init_data.h"
#include "core/game_state_manager.h"
#include "engine/app/time.h"
#include "engine/scenes/resources.h"
#include "match/match_mode.h"
#include "platform/stand_ins/local_games_service.h"
#include "platform/stand_ins/person_network.h"
#include "profile/user_profile.h"
#include "protocol/functions/duels.h"
#include "protocol/functions/missions.h"
#include "protocol/player/currency.h"
#include "pvp/duel_books.h"
#include "pvp/gameplay_controller_pvp.h"
#include "testing/chatter.h"
#include "testing/two_games.h"
#include "trials/monkey/figures.h"
#include "trials/monkey/ledger.h"
#include "trials/monkey/player.h"
#include "trials/monkey/runs.h"
#include "trials/monkey/short_matches.h"
#include "trials/monkey/statement.h"
#include "trials/monkey/surroundings.h"
#include "trials/monkey/witness.h"

namespace {
constexpr double longestWait = 400;    // seconds, for the other to come out of his match
constexpr double longestAbsence = 45;  // seconds after which nobody is still waiting for his line
constexpr double settlingTime = 60;    // seconds until an absent player's duel is over for the other one
constexpr UnixTime sameMoment = 4000;  // milliseconds between two cuts of which nobody knows the first
constexpr int coinsForFees = 1'000'000;
// Notes of a duel; its room's name follows.
constexpr const char *begun = "begun ", *rules = "rules ", *result = "result ", *excuse = "excuse ",
                     *givenUp = "given up ", *doubt = "doubt ";

// A game that misses some frames finds the trouble, and its errors, in one.
struct WitnessOfTwo : Witness {
    using Witness::Witness;
    bool IsTroubled() const override { return TwoGames::Told("trouble") == "yes" || Witness::IsTroubled(); }
};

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
        NotePresentDuel();
    }
    // The server's process has the books.
    void CompareBooks() override {
        if (_witness.AreBooksAtRest())
            TwoGames::Note("statement", Concat(++_statements, " ", ToJson(Statement::OfGame())));
    }
    void NotePresentDuel() {
        if (const int64_t duel = _witness.PresentDuel(); std::exchange(_noted, duel) != duel)
            TwoGames::Note("plays", ToText(duel));
    }

private:
    int64_t _noted = 0;
    int _statements = 0;
};

bool HasGivenUp(const PVPGameInfo& info) {
    return info.PlayerQuit && info.PlayerQuitReason == PlayerQuitReason::Surrendered;
}

// All by which a duel is played, the same for both.
std::string RulesOf(const PVPGameInfo& duel) {
    const PlayerProps *bottom = &duel.LocalPlayer, *top = &duel.RemotePlayer;
    if (MatchMode::isRotated) std::swap(bottom, top);
    return Concat("health ", bottom->Health, " and ", top->Health, ", figures ",
                  Figures::DigestOf(*Resources::FindAsset<InitData>("InitData")));
}

// For the judge, when a duel begins, when its player gives up on an absent one, and when he is shown its end.
void NoteDuel(const char* what, const Witness& witness, GameplayController* match) {
    const auto* duel = dynamic_cast<GameplayControllerPVP*>(match);
    if (!duel || !duel->Online() || duel->Get<DuelBooks>()->StartTimeEpoch() == 0) return;
    const PVPGameInfo& info = *duel->PvpGameInfo();
    TwoGames::Note(what + duel->GameId(), ToJson(ShownResult{.account = UserProfile::Current()->PlayFabId,
                                                             .duel = duel->Get<DuelBooks>()->StartTimeEpoch(),
                                                             .result = int(info.LocalPlayerMatchResult)}));
    if (what == begun) TwoGames::Note(rules + duel->GameId(), RulesOf(info));
    if (what == result && (HasGivenUp(info) || witness.WasAwayForLong()))
        TwoGames::Note(excuse + duel->GameId(), "yes");
    // His own line may have fallen silent just when the other one left.
    if (what == givenUp && witness.IsTroubled()) TwoGames::Note(doubt + duel->GameId(), "yes");
}

bool IsUndecided(GameplayController* match) {
    auto* duel = dynamic_cast<GameplayControllerPVP*>(match);
    return duel && duel->PvpGameInfo()->IsUndecided;
}

void NoteEnd(const Witness& witness, GameplayController* duel) {
    if (!IsUndecided(duel))
        NoteDuel(result, witness, duel);
    else if (HasGivenUp(*static_cast<GameplayControllerPVP*>(duel)->PvpGameInfo()))
        NoteDuel(givenUp, witness, duel);
}

void Launch() {
    SocialNetwork::instance = std::make_shared<PersonNetwork>();
    GamesService::instance = std::make_shared<LocalGamesService>();
    GameDriver::Launch();
}

void QuitAndComeBack(Witness& witness, double seconds) {
    witness.Tell("quit", ToText(seconds));
    witness.NoteNewClock();
    TwoGames::Quit();
    GameDriver::Wait(seconds);
    witness.NoteTrouble();
    Launch();
}

void LeaveForGood(Witness& witness, Random& chance) {
    QuitAndComeBack(witness, chance.Next(2) ? chance.Next(60) : chance.Next(60, 300));
}

// One who wants to win, until he closes the game or the line fails. The other one may wait for him.
void PlayWell(Witness& witness, Monkey& monkey, Surroundings& surroundings, Random& chance) {
    monkey.PlayOn(chance.Next(5, 40));
    if (Sight::Match()) chance.Next(3) ? surroundings.DisturbLine() : LeaveForGood(witness, chance);
    monkey.PlayOn(longestWait);
}

// The other one may accept at once, or when this one has long begun something else. Both may do it at once.
void PlayWithFriend(Monkey& monkey, Random& chance) {
    if (chance.Next(3) > 0) monkey.ChallengeFriend();
    if (chance.Next(2)) monkey.AcceptLate(chance.Next(5, 30));
    if (chance.Next(2)) {
        monkey.Pass(chance.Next(20));
        if (Sight::IsOnMainPage()) monkey.StartADuel();
    }
}

// Both go to the same arena at the same time, or challenge each other, and do as they like from there.
void Play(const Plan& plan, Witness& witness, Monkey& monkey, Surroundings& surroundings, Random& chance) {
    Launch();
    GameDriver::WaitForMenu();
    TwoGames::Note("device", UserProfile::Current()->DeviceId);
    TwoGames::Note("account", UserProfile::Current()->PlayFabId);
    monkey.Pass(1);
    GameStateManager::ReloadGame();
    while (witness.Played() < plan.seconds && TwoGames::Told("over").empty()) {
        monkey.FindMainPage();
        if (chance.Next(4) == 0) {  // the other game may be open since the server had other figures
            QuitAndComeBack(witness, 0);
            monkey.FindMainPage();
        }
        const std::string round = TwoGames::Told("round");
        TwoGames::Note("ready", round);
        for (double end = Time::SinceStart() + longestWait;
             TwoGames::Told("round") == round && Time::SinceStart() < end;)
            monkey.Pass(0.5);
        if (std::atoi(TwoGames::Told("round").c_str()) % 3 == 0) {
            PlayWithFriend(monkey, chance);
        } else {
            monkey.SetOut({"/Content/Duel", "/Arena Panel(Clone) (0)"});
            if (chance.Next(2)) monkey.AbandonADuel();
        }
        monkey.Pass(chance.Next(4));
        if (chance.Next(3) > 0) PlayWell(witness, monkey, surroundings, chance);
        do {
            monkey.PlayWildly(chance.Next(5, 60), false);
            if (Sight::IsAtResults() && chance.Next(4) == 0)
                QuitAndComeBack(witness, 0);
            else if (Sight::Match() && chance.Next(8) == 0)
                LeaveForGood(witness, chance);
        } while (Sight::IsInMatchScene() && chance.Next(15) > 0);
    }
    while (TwoGames::Told("trouble") == "yes") monkey.Pass(1);
    GameStateManager::ReloadGame();
    monkey.FindMainPage();
    monkey.Pass(settlingTime);
    TwoGames::Note("last account", BackendClient::AccountId());  // the other one may have cut the line
}

void BeSeat(const Plan& plan, int seat) {
    Diary diary;
    Random chance(plan.SeedOf(seat));
    WitnessOfTwo witness(plan, diary, Concat("game ", seat, " "));
    GameplayController::onGameStarted.Add(&witness, [&](GameplayController*) {
        if (MatchMode::isOnline) witness.Tell("meet the other");
    });
    GameplayController::onGameStarted.Add(&witness,
                                          [&](GameplayController* duel) { NoteDuel(begun, witness, duel); });
    GameplayControllerPVP::OnEndGameRequestCall.Add(
        &witness, [&](GameplayController* duel) { NoteEnd(witness, duel); });
    GameplayController::onGameEnded.Add(&witness, [&](GameplayController* duel) {
        if (IsUndecided(duel)) NoteDuel(result, witness, duel);
    });
    SharedServer surroundings(witness, chance.Next());
    GameplayControllerPVP::OnEndGameRequestCall.Add(  // before its report leaves
        &witness, [&](GameplayController*) { surroundings.NotePresentDuel(); });
    Monkey monkey(plan, diary, witness, surroundings, chance.Next());
    ShortMatches shortMatches;
    try {
        Play(plan, witness, monkey, surroundings, chance);
    } catch (const std::exception& fault) {
        witness.NoteStuck(fault.what());
    }
    witness.CloseDiary();
    TwoGames::Note("diary", ToJson(diary));
}

// The two games, their server, and what has befallen them. Times are the server's.
class Match {
public:
    Match(TwoGames& games, Diary& diary, const Plan& plan)
        : _games(games), _diary(diary), _figures(plan.folder + "/content", diary), _chance(plan.SeedOf(2)) {
        _games.Server().options.contentFolder = _figures.ContentFolder();
    }

    void Host();
    void JudgeDuels();

private:
    struct Span {
        UnixTime begin, end;
        bool Meets(const GameLog& duel) const {
            return begin <= duel.EndTimeEpoch && end >= duel.StartTimeEpoch;
        }
    };

    TwoGames& _games;
    Diary& _diary;
    Figures _figures;
    Random _chance;
    Ledger _ledgers[2];
    std::string _statements[2];
    std::vector<Span> _cuts[2], _stops;  // the long ones of a seat's line; all of the server
    UnixTime _lastCuts[2] = {};
    std::vector<UnixTime> _commonCuts;  // when both lines went down at once
    std::vector<UnixTime> _outages;     // those that lasted for too long
    std::optional<double> _serverReturn;

    void PrepareBooks();
    void AnnounceTrouble();
    void Disturb(int seat, Random chance);
    void Cut(int seat, double seconds, TwoGames::Manner manner);
    void StopServer(double seconds);
    void RestartServer();
    void Audit();
    void CompareBooks(int seat);
    std::optional<GameLog> BookedOf(int seat, const std::string& room);
    void Judge(int seat, const std::string& room);
};

void Match::PrepareBooks() {
    TestPlayer players[] = {TestPlayer(_games.Server(), _games.NoteOf(0, "device")),
                            TestPlayer(_games.Server(), _games.NoteOf(1, "device"))};
    Befriend(_games.Server(), players[0], players[1]);
    for (int seat : {0, 1})
        _games.Server().WithAccount(_games.NoteOf(seat, "account"), [](Account& account) {
            account.AddBalance(CurrencyCode::Coins, coinsForFees);
        });
}

void Match::Host() {
    _games.RunUntil(
        [&] { return !_games.NoteOf(0, "account").empty() && !_games.NoteOf(1, "account").empty(); });
    PrepareBooks();
    std::string wishes[2];
    for (int round = 1; !_games.HasEnded(0) || !_games.HasEnded(1); _games.RunFor(0.2)) {
        auto isReady = [&](int seat) {
            return _games.HasEnded(seat) || _games.NoteOf(seat, "ready") == ToText(round);
        };
        bool isTroubled = _games.IsCut(0) || _games.IsCut(1) || _serverReturn;
        if (isReady(0) && isReady(1) && !isTroubled) {
            ++round;
            if (_chance.Next(4) == 0) {  // both rest in the menu
                isTroubled = true;
                AnnounceTrouble();
                StopServer(0);
            }
        }
        _games.Tell("round", ToText(round));
        if (_games.HasEnded(0) || _games.HasEnded(1)) _games.Tell("over", "yes");
        for (int seat : {0, 1}) {
            std::string wish = _games.NoteOf(seat, "trouble");
            if (std::exchange(wishes[seat], wish) == wish) continue;
            isTroubled = true;
            AnnounceTrouble();
            Disturb(seat, Random(std::stoi(wish)));
        }
        _games.Tell("trouble", isTroubled ? "yes" : "no");
        if (_serverReturn && _games.Now() >= *_serverReturn) RestartServer();
        Audit();
    }
    if (_serverReturn) RestartServer();
    if (_diary.counts["books compared"] == 0) _diary.faults.push_back("No books were compared");
}

// Both hear of it before it strikes.
void Match::AnnounceTrouble() {
    _games.Tell("trouble", "yes");
    _games.RunFor(1);
}

void Match::Disturb(int seat, Random chance) {
    if (chance.Next(3) == 0) {
        const int seconds[] = {0, chance.Next(60), chance.Next(60, 300)};
        return StopServer(seconds[chance.Next(3)]);
    }
    const auto manner = chance.Next(2) ? TwoGames::Closed : TwoGames::Silent;
    if (chance.Next(4) == 0) {  // they share a router
        const double seconds = chance.Next(5, 90);
        for (int each : {0, 1}) Cut(each, seconds, manner);
        if (seconds >= longestAbsence) _outages.push_back(_games.Server().Now());
    } else {
        Cut(seat, chance.Next(2) ? chance.Next(1, 5) : chance.Next(5, 60), manner);
        _games.SetDelay(seat, chance.Next(3) * 0.1);
    }
}

void Match::Cut(int seat, double seconds, TwoGames::Manner manner) {
    const UnixTime now = _games.Server().Now();
    _lastCuts[seat] = now;
    if (_games.IsCut(1 - seat) && now - _lastCuts[1 - seat] <= sameMoment) _commonCuts.push_back(now);
    _games.Cut(seat, seconds, manner);
    if (seconds >= Witness::longAbsence)
        _cuts[seat].push_back({now, now + UnixTime(1000 * (seconds + Witness::longAbsence))});
}

// Its host may change a figure meanwhile.
void Match::StopServer(double seconds) {
    if (_serverReturn) return;
    Audit();  // by the figures by which the books were written
    _serverReturn = _games.Now() + seconds;
    _stops.push_back({_games.Server().Now(), 0});
    if (_chance.Next(2)) ++_diary.counts["change " + _figures.Change(_chance, _stops.back().begin)];
    const bool isKilled = _chance.Next(2);
    ++_diary.counts[isKilled ? "kill server" : "stop server"];
    isKilled ? _games.Server().Crash() : _games.Server().Kill();
}

void Match::RestartServer() {
    _games.Server().Restart();
    _stops.back().end = _games.Server().Now();
    _serverReturn.reset();
}

void Match::Audit() {
    for (int seat : {0, 1}) CompareBooks(seat);
    const auto messages = std::exchange(_games.Server().received, {});
    for (int seat : {0, 1}) {
        for (const TestServer::Received& message : messages) _ledgers[seat].NoteCall(message.call);
        if (messages.empty() || _serverReturn) continue;
        _games.Server().WithAccount(_games.NoteOf(seat, "account"), [&](Account& account) {
            std::vector<std::string> faults = _ledgers[seat].Audit(account);
            const int64_t duel = std::atoll(_games.NoteOf(seat, "plays").c_str());
            if (duel != 0 && BookedDuel(account, duel))
                faults.push_back(Concat("A duel is settled that is still played: ", duel));
            for (const std::string& fault : faults)
                _diary.faults.push_back(Concat("game ", seat, " at ", int(_games.Now()), " s: ", fault));
        });
    }
}

// A game at rest tells what it shows.
void Match::CompareBooks(int seat) {
    const std::string statement = _games.NoteOf(seat, "statement");
    if (std::exchange(_statements[seat], statement) == statement || _serverReturn) return;
    auto isReport = [](const TestServer::Received& message) {
        return message.call == cloud::EndGame::name || message.call == cloud::UpdatePVEProgress::name;
    };
    if (std::ranges::any_of(_games.Server().received, isReport)) return;  // a kept one, sent since he told it
    Diary::Notes shown;
    FromJson(statement.substr(statement.find(' ')), shown);
    ++_diary.counts["books compared"];
    _games.Server().WithAccount(shown["account"], [&](const Account& account) {
        for (const std::string& fault : Statement::Compare(shown, Statement::OfServer(account)))
            _diary.faults.push_back(Concat("game ", seat, " at ", int(_games.Now()), " s: ", fault));
    });
}

void Match::JudgeDuels() {
    for (int seat : {0, 1})
        for (const auto& [note, _] : _games.NotesOf(seat))
            if (note.starts_with(begun)) Judge(seat, note.substr(std::strlen(begun)));
}

std::optional<GameLog> Match::BookedOf(int seat, const std::string& room) {
    ShownResult duel;
    std::optional<GameLog> booked;
    if (FromJson(_games.NoteOf(seat, begun + room), duel))
        _games.Server().WithAccount(duel.account,
                                    [&](Account& account) { booked = BookedDuel(account, duel.duel); });
    return booked;
}

// Whoever closes his game in a duel, or has no line for long, loses it to the other. But nobody loses by the
// server's absence, or when neither had a line. If one of them comes back, he may win against a draw.
void Match::Judge(int seat, const std::string& room) {
    const std::string shown = _games.NoteOf(seat, result + room);
    const std::optional<GameLog> own = BookedOf(seat, room), other = BookedOf(1 - seat, room);
    auto complain = [&](const std::string& fault) {
        _diary.faults.push_back(Concat("game ", seat, fault, own ? ToJson(*own) : room, ", the other ",
                                       other ? ToJson(*other) : "none", ", shown ", shown));
    };
    ++_diary.counts["duels judged"];
    auto hasNote = [&](int of, const char* what) { return !_games.NoteOf(of, what + room).empty(); };
    if (seat == 0 && hasNote(1, rules)) {
        ++_diary.counts["rules compared"];
        const std::string one = _games.NoteOf(0, rules + room), two = _games.NoteOf(1, rules + room);
        if (one != two) complain(Concat(" plays by ", one, " and the other by ", two, ": "));
    }
    // The report of one who has given up, and logged out since, waits for his return.
    ShownResult end;
    auto hasLoggedOut = [&](int of) {
        return FromJson(_games.NoteOf(of, givenUp + room), end) &&
               end.account != _games.NoteOf(of, "last account");
    };
    if (!own) return hasLoggedOut(seat) ? void() : complain(" has a duel that never ended: ");
    auto isInDuel = [&](UnixTime time) { return own->StartTimeEpoch <= time && time <= own->EndTimeEpoch; };
    // A defeat turns out to be none where the other player hasn't won, and nobody wins in a closed arena.
    const bool mayDiffer = other && other->MatchResult != MatchResult::Win;
    if (FromJson(shown, end) && end.result != int(own->MatchResult) && !_diary.HasClosedArenaDuring(*own) &&
        !(mayDiffer && end.result == int(MatchResult::Lose)))
        complain(" was shown an end that is not booked: ");

    auto isIn = [](const std::optional<GameLog>& duel, const std::vector<Span>& spans) {
        return duel && std::ranges::any_of(spans, [&](const Span& span) { return span.Meets(*duel); });
    };
    // Their fees were under way to a server that had lost their room.
    auto hasJustEnded = [&](const Span& stop) {
        return stop.end <= own->StartTimeEpoch && own->StartTimeEpoch <= stop.end + sameMoment;
    };
    const bool wasClosed = shown.empty(), wasCut = isIn(own, _cuts[seat]), isExcused = hasNote(seat, excuse),
               hasLeft = wasClosed || wasCut || isExcused,
               hasOtherLeft =
                   !hasNote(1 - seat, result) || isIn(other, _cuts[1 - seat]) || hasNote(1 - seat, excuse),
               wasServerAway = isIn(own, _stops),
               wasItForEither =
                   wasServerAway || isIn(other, _stops) || std::ranges::any_of(_stops, hasJustEnded),
               wasOutage = !wasClosed && std::ranges::any_of(_outages, isInDuel),
               hasNeitherReturned = (hasNote(1 - seat, givenUp) || !hasNote(1 - seat, result)) &&
                                    std::ranges::any_of(_commonCuts, isInDuel);
    _diary.counts["duels with the server away"] += wasServerAway;
    _diary.counts["duels with both lines down"] += wasOutage;
    const int won = int(own->MatchResult), otherWon = other ? int(other->MatchResult) : 0;
    if (won == -1 && otherWon == -1 && seat == 0) complain(" has lost a duel that the other has lost, too: ");
    const bool wasItBeforeAnEnd = wasServerAway && (!other || isIn(other, _stops));
    if (won == -1 && otherWon != 1 && !hasLoggedOut(1 - seat) && !isExcused &&
        (wasItBeforeAnEnd || wasOutage || !hasLeft))
        complain(" has lost a duel that nobody won: ");
    const bool hasOtherGivenUp = !other || otherWon == -1;  // or never begun: it can't be lost to him
    if (won == 0 && wasClosed && !wasItForEither && !hasOtherGivenUp && !hasNeitherReturned &&
        !hasNote(1 - seat, doubt) && !(wasCut && hasOtherLeft))
        complain(" was closed in a duel, and has not lost it: ");
    if (!other) return;
    if (won + otherWon == 2 ||
        (std::abs(won + otherWon) == 1 && !wasItForEither && !(hasLeft && hasOtherLeft)))
        complain(" and the other have results that don't fit: ");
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
        Match match(games, diary, plan);
        match.Host();
        match.JudgeDuels();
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
