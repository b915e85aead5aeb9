/*
 * Directs two persons and a server through one moment, and then judges it. The constructor makes
 * the two accounts friends, gives them means and remembers where the books stood; a moment then
 * gives orders, breaks lines or stops the server, and lets time pass. Time passes through
 * RunUntil, which has Look check the players twice a second. Judge comes last: it ends the story,
 * lets both games report, and holds the duels that the players have noted against the duels table
 * and the balances. Faults are gathered, so that one doesn't hide the next.
 */
#include "trials/two_players/story.h"
#include <algorithm>
#include "base/json.h"
#include "protocol/functions/account.h"
#include "protocol/player/record_keys.h"
#include "pvp/pvp_game_info.h"
#include "server/backend/transaction.h"
#include "server/economy/arenas.h"
#include "server/storage/database.h"

namespace {
constexpr int coins = 5000, trophies = 50;  // of each, so that there is something to lose

// Seconds.
constexpr double glance = 0.5;
constexpr double timeBeforeFee = 3;    // in the versus screen
constexpr double longestMeeting = 18;  // of two who have said yes, on a line that carries
constexpr double longestAnswer = 5;
constexpr double longestDuel = 240;
constexpr double timeToJudge = 60;  // until it is known who has won a duel that both have left
constexpr double signPause = 10;    // between two signs of life on the chat

// The index is the result plus one: a defeat is -1 and finds words[0], a draw is 0, a victory is
// 1.
constexpr const char* words[] = {"Defeat", "Draw", "Victory"};  // by MatchResult

std::string BookedText(const std::optional<GameLog>& duel) {
    if (!duel) return "not booked";
    return Concat("booked as ", words[int(duel->MatchResult) + 1], " with ", duel->RankChange, " trophies");
}

void GiveMeans(Account& account) {
    account.AddBalance("SC", coins);
    account.SetStatistic(PlayerStatisticName::Trophies, trophies);
    auto arenas = ArenasOf(account);
    // The first arena's points are set to the same number as the trophies of the statistic.
    arenas.at(0).RankingPoints = trophies;
    account.SetRecord(PlayerDataType::ArenasProgress, arenas);
}
}  // namespace

Story::Story(int seed) : _chance(seed), _games([](int seat) { Person(seat).Live(); }, seed) {
    // Both persons stop at this meeting with their devices noted, and the test players made from
    // these act on the same accounts as the games.
    _games.RunTo("accounts");
    TestPlayer players[] = {TestPlayer(_games.Server(), _games.NoteOf(0, "device")),
                            TestPlayer(_games.Server(), _games.NoteOf(1, "device"))};
    for (int seat : {0, 1}) {
        _ids[seat] = players[seat].id;
        players[seat].Call(direct::UpdateDisplayName{seat == 0 ? "Ada" : "Bea"});
        _games.Server().WithAccount(_ids[seat], GiveMeans);
    }
    Befriend(_games.Server(), players[0], players[1]);
    // Only now may the games go on and reload, when names, friendship and means are all in place.
    _games.Tell("both at", "accounts");
    for (int seat : {0, 1}) AwaitScreen(seat, "menu");
    _games.RunFor(1);
    _games.Server().Transact([this](ServerTransaction& transaction) {
        // Duels with a higher rowid belong to this story. On an empty table max gives NULL, hence
        // the 0.
        _lastDuelBefore = transaction.db.Number("SELECT max(rowid) FROM duels").value_or(0);
    });
    for (int seat : {0, 1}) _coinsBefore[seat] = CoinsOf(seat);
}

void Story::Live(Moment moment) {
    // A moment that breaks off becomes a fault, and the story can still be judged.
    Try([&] { (this->*moment)(); });
}

void Story::Try(const std::function<void()>& part) {
    try {
        part();
    } catch (const std::runtime_error& error) {
        const std::string fault = error.what();
        Complain(fault.substr(0, fault.find("\n----")));  // the logs come at the end
    }
}

// ---- The moments

void Story::DeadLineAtTheFee() {
    Order(0, "search");
    // In the other runs only the first one searches.
    if (Happens(85)) Order(1, "search");
    AwaitScreen(0, "versus");
    _games.SetDelay(0, Between(0.2, 0.5));
    // The cut falls 2.7 to 3.7 s into the versus screen, so on either side of the three seconds.
    RunFor(timeBeforeFee + Between(-0.3, 0.7));
    _games.Cut(0, Between(8, 30), Happens(70) ? TwoGames::Closed : TwoGames::Silent);
    Do(0, "leave");
    // Leaving is also done when the duel has begun meanwhile, so the screen decides what is
    // counted, and whether he searches again.
    counts["versus screens left"] += IsAt(0, "menu");
    RunFor(Between(0, 3));
    if (IsAt(0, "menu")) Do(0, "search");
    FinishDuels();
}

void Story::TwoFriendsChallenged() {
    // The third friend has no game: he is a test player with a chat, and Look sends his signs of
    // life.
    _third.emplace(_games.Server());
    _third->Call(direct::UpdateDisplayName{"Cid"});
    TestPlayer first(_games.Server(), _games.NoteOf(0, "device"));
    Befriend(_games.Server(), first, *_third);
    _thirdsChat.emplace(_games.Server(), *_third);
    // The friendship is made while the game is open; the restart lets it load the new friend.
    Do(0, "close");
    Do(0, "open");
    const bool isThirdFirst = Happens(50);
    Do(0, "challenge " + (isThirdFirst ? _third->id : _ids[1]));
    Do(0, "challenge " + (isThirdFirst ? _ids[1] : _third->id));
    const double challenged = _games.Now();
    AwaitNotice(1, "ChallengeReceived");
    RunFor(Between(0, 5));
    Do(1, "accept");
    // The second yes comes within 50 s of the challenges: when 12 have gone by, up to 38 are left.
    RunFor(Between(0, 50 - (_games.Now() - challenged)));
    auto isTold = [this] {
        return std::ranges::any_of(_thirdsChat->Heard(), [](const chat::Message& message) {
            return message.op == chat::Op::Delivered &&
                   message.body.type == chat::FriendEvent::CantPlayRightNow;
        });
    };
    // Asked before the yes is sent, for one who has already been told needn't be told again.
    const bool knows = isTold();  // his yes may cross it
    _thirdsChat->Send(_ids[0], YesOf(_third->id, _ids[0]));
    counts["second yeses in a duel"] += IsAt(0, "duel");
    RunFor(longestAnswer);
    // Either message will do, the one before his yes or one within five seconds after it.
    if (!knows && !isTold()) Complain("the second friend is told nothing");
    FinishDuels();
}

// The yes is on its way, or the question, when he has long begun something else.
void Story::LateYes() {
    // The seat whose line is cut and whose return the loop below waits for.
    int held = 1;
    if (Happens(60)) {
        Do(0, "challenge " + _ids[1]);
        AwaitNotice(1, "ChallengeReceived");
        // True is seat 1, who says yes; false is seat 0, who has asked. The line dies before the
        // yes is given, so that the yes can't get across at once.
        held = Happens(70);
        _games.Cut(held, Between(12, 30), TwoGames::Silent);
        Do(1, "accept");
    } else {
        // Here the question itself is late: the first one's game is hidden when it comes. The
        // asker's line is then cut, so that he hears of the yes late as well.
        Do(0, "hide");
        RunFor(2);
        Do(1, "challenge " + _ids[0]);
        RunFor(Between(1, 20));
        Do(0, "show");
        AwaitNotice(0, "ChallengeReceived");
        _games.Cut(1, Between(15, 38), TwoGames::Silent);
        Do(0, "accept");
    }
    RunFor(Between(0, 8));
    const int player = _chance.Next(2);
    Order(player, "search");
    if (Happens(20)) Order(1 - player, "search");
    // Goes on until the line is back and the second one has no accepted challenge before him. Each
    // time he sees one he says yes to it, though he may be busy by then.
    while (_games.IsCut(held) || _games.NoteOf(1, "notice") == "ChallengeAccepted") {
        RunFor(Between(0.1, 3));
        if (_games.NoteOf(1, "notice") == "ChallengeAccepted") Order(1, "accept");
    }
    counts["late yeses in a duel"] += IsAt(0, "duel") || IsAt(1, "duel");
    RunFor(3);
    FinishDuels();
}

void Story::BothSayYes() {
    for (int seat : {0, 1}) _games.SetDelay(seat, Between(0.1, 1));
    for (int seat : {0, 1}) Order(seat, "challenge " + _ids[1 - seat]);
    auto isAsked = [&](int seat) { return _games.NoteOf(seat, "notice") == "ChallengeReceived"; };
    AwaitNotice(0, "ChallengeReceived");
    RunFor(2);
    // The questions may cross so that only one shows. Then there is nothing to test, and the run
    // isn't counted as a challenge of both.
    if (!isAsked(0) || !isAsked(1)) return;
    const int first = _chance.Next(2);
    Order(first, "accept");
    RunFor(Between(0, 1.5));
    Order(1 - first, "accept");
    ++counts["challenges of both"];
    // Both have said yes, so after this time each must be in a duel; waiting in the room or being
    // back in the menu is a fault.
    RunFor(longestMeeting);
    if (!IsAt(0, "duel") || !IsAt(1, "duel"))
        Complain(Concat("both have said yes, and are at: ", _games.NoteOf(0, "screen"), ", ",
                        _games.NoteOf(1, "screen")));
    FinishDuels();
}

void Story::MeetInADuel() {
    for (int seat : {0, 1}) Order(seat, "search");
    for (int seat : {0, 1}) AwaitScreen(seat, "duel");
    RunFor(Between(0, 15));
}

void Story::BothClose() {
    MeetInADuel();
    // Setting _leaver makes JudgePair insist that this player has lost, so it is set only where it
    // is certain who was gone first.
    _leaver = _chance.Next(2);
    Do(*_leaver, "close");
    // Half of the time the second one follows at once, and otherwise after as much as 38 s.
    RunFor(Happens(50) ? Between(0.2, 5) : Between(5, 38));
    Do(1 - *_leaver, "close");
    RunFor(Happens(50) ? Between(0, 5) : Between(5, 120));
    const int returns = _chance.Next(2);
    Do(returns, "open");
    RunFor(Between(0, 30));
    Do(1 - returns, "open");
}

void Story::ClockJumps() {
    // Ten minutes to ten hours.
    const double jump = Between(600, 36'000);
    if (Happens(50)) {  // the server starts with a wrong clock, which is set right then
        _games.Server().Kill();
        _games.Server().SetClock(jump);
        _games.Server().Restart();
        RunFor(Between(5, 20));
        _games.Server().SetClock(0);
        MeetInADuel();
    } else {
        MeetInADuel();
        // In a running duel the clock may also go back.
        _games.Server().SetClock(Happens(50) ? jump : -jump);
        RunFor(Between(0, 5));
    }
    _leaver = _chance.Next(2);
    Do(*_leaver, "close");
    RunFor(Between(0, 20));
    Do(*_leaver, "open");
    FinishDuels();
}

void Story::OneSleeps() {
    MeetInADuel();
    const int sleeper = _chance.Next(2), other = 1 - sleeper;
    const double sleep = Happens(30) ? Between(5, 45) : Between(50, 180), end = _games.Now() + sleep;
    _games.SleepAlone(sleeper, sleep);
    // Only a long sleep must cost him the duel. After one of 20 s he may still win, so _leaver
    // stays empty; after one of 120 s it is he.
    if (sleep >= 50) _leaver = sleeper;
    if (Happens(60)) {
        RunFor(Between(5, 39));
        Do(other, "close");
        RunFor(Between(0, 90));
        Do(other, "open");
    }
    // The rest of the sleep, or nothing if it is over, and then the time to judge.
    RunFor(std::max(0., end - _games.Now()) + timeToJudge);
    FinishDuels();
}

void Story::OneGivesUp() {
    MeetInADuel();
    const int absent = _chance.Next(2), other = 1 - absent;
    if (Happens(30)) {
        _leaver = absent;
        Do(absent, "close");
    } else {
        const double cut = Between(3, 90);
        // As with sleep, a cut of 50 s or more counts as leaving, and a shorter one leaves the
        // result open.
        if (cut >= 50) _leaver = absent;
        _games.Cut(absent, cut, Happens(50) ? TwoGames::Closed : TwoGames::Silent);
    }
    RunFor(Between(3, 38));
    Do(other, "surrender");
    // The order is also done when there was no button to tap, so the end that he has noted
    // decides.
    counts["absent players given up"] += DuelsOf(other).back().end == "given up";
    // Longer than the longest cut, with the time to judge on top.
    RunFor(90 + timeToJudge);
    // Does nothing if only his line was dead, since his game is then still open.
    Do(absent, "open");
    FinishDuels();
}

void Story::OneIsKilled() {
    MeetInADuel();
    _leaver = _chance.Next(2);
    const int other = 1 - *_leaver;
    // The line goes first, so that the closing game can't say goodbye to the server.
    _games.Cut(*_leaver, 3, TwoGames::Closed);
    Do(*_leaver, "close");
    RunFor(Between(5, 25));
    Do(other, "close");
    RunFor(Between(0, 10));
    if (Happens(30)) _games.Server().Restart();
    Do(other, "open");
    RunFor(timeToJudge);
    const std::vector<SeenDuel> duels = DuelsOf(other);
    // Looked at before the killed game is opened again, so that the booking can't be owed to that
    // player's return.
    if (duels.empty() || !Booked(other, duels.back().start)) Complain("a duel stays unbooked in the menu");
    Do(*_leaver, "open");
}

void Story::DeadLineAtTheRematch() {
    MeetInADuel();
    std::optional<int> sleeper;
    for (const std::string wish : {"fell", "rematch"}) {
        for (int seat : {0, 1}) _games.SetDelay(seat, Between(0.1, 0.6));
        for (int seat : {0, 1}) Order(seat, wish);
        RunUntil([&] { return IsDone(0) || IsDone(1); }, longestDuel);
        // The one who is done first has asked first, and he falls asleep: IsDone(1) is 1 if that
        // is the second player, else 0.
        if (wish == "rematch" && Happens(40)) sleeper = IsDone(1);
        if (sleeper) {
            RunFor(0.7);  // his question is on its way
            _games.SleepAlone(*sleeper, Between(8, 30));
        }
        // The other one may now say yes to somebody who sleeps.
        RunUntil([&] { return IsDone(0) && IsDone(1); }, longestDuel);
    }
    // Each has yet to hear that it is agreed, and that the other one knows.
    RunFor(Between(0, 1.2));
    const int cut = _chance.Next(2);
    // With a sleeper the cut has no length, for his sleep is the trouble to be tested.
    const double seconds = sleeper ? 0 : Happens(70) ? Between(1, 28) : Between(28, 70);
    const auto manner = TwoGames::Manner(_chance.Next(4));
    _games.Cut(cut, seconds, manner);
    if (!sleeper && Happens(30)) _games.Cut(1 - cut, Between(1, 28), manner);
    const bool goesHome = Happens(sleeper ? 70 : 20);
    if (goesHome) {
        RunFor(Between(0, 20));
        Order(sleeper ? 1 - *sleeper : _chance.Next(2), "leave");
    }
    RunUntil([this] { return !_games.IsCut(0) && !_games.IsCut(1); }, 100);
    FinishDuels();
    const size_t duels[] = {DuelsOf(0).size(), DuelsOf(1).size()};
    // One duel each, two in all, means that no rematch began for either.
    ++counts[duels[0] + duels[1] == 2 ? "rematches refused" : "rematches on a bad line"];
    // A rematch for one alone is excused when the cut was long, 28 s or more, or when somebody
    // went home while nobody slept. After a sleep it never is, even if the other one left.
    if ((sleeper || (seconds < 28 && !goesHome)) && duels[0] != duels[1])
        Complain("a rematch has begun for one of them alone");
}

void Story::HostChangesArena() {
    auto change = [this] {
        using enum Fault;
        if (Happens(40))
            _games.Server().Fail("StartGame", Happens(50) ? LostBefore : LostAfter, 1 + _chance.Next(2));
        if (Happens(40))
            _games.Server().Fail("EndGame", Happens(50) ? LostBefore : LostAfter, 1 + _chance.Next(2));
        RunFor(Happens(50) ? Between(0, 5) : Between(0, 30));
        _host.ChangeArena(_games.Server(), [this](ArenaData& arena) {
            // Twice the coins that each was given, 10000, is a fee that neither can pay.
            if (Happens(60)) arena.EntryFee = Happens(20) ? 2 * coins : _chance.Next(40);
            if (Happens(60)) arena.Prize = _chance.Next(80);
            arena.IsEnabled = Happens(70);
            // Stays true when the arena opens again, since an earlier duel may have met it closed.
            // JudgeDuel and JudgePair are then more lenient.
            _wasArenaClosed |= !arena.IsEnabled;
        });
        // More than a number for the report: JudgePair takes the mere presence of this key as a
        // sign that calls to the server may have failed.
        ++counts["changes of the arena"];
    };
    if (Happens(30)) {
        Do(0, "challenge " + _ids[1]);
        AwaitNotice(1, "ChallengeReceived");
        Order(1, "accept");
    } else {
        for (int seat : {0, 1}) Order(seat, "search");
    }
    if (Happens(60)) change();
    // The menu will do too, because a changed arena may turn them away. The wishes below are then
    // done at once, as neither is in a duel.
    auto isSettled = [this](int seat) { return IsAt(seat, "duel") || IsAt(seat, "menu"); };
    RunUntil([&] { return isSettled(0) && isSettled(1); }, 120);
    RunFor(Between(0, 15));
    for (const std::string wish : {"fell", "rematch"}) {
        for (int seat : {0, 1}) Order(seat, wish);
        if (Happens(40)) change();
        RunUntil([&] { return IsDone(0) && IsDone(1); }, longestDuel);
    }
    if (Happens(40)) change();
    FinishDuels();
    RunFor(timeToJudge);
    for (int seat : {0, 1})
        if (const int shown = std::stoi(_games.NoteOf(seat, "coins")); shown != CoinsOf(seat))
            Complain(Concat("player ", seat, " reads ", shown, " coins, and has ", CoinsOf(seat)));
}

// All that are on the way are played to their end.
void Story::FinishDuels() {
    auto isResting = [this](int seat) { return IsAt(seat, "menu") || IsAt(seat, "closed"); };
    // The last order must be done as well, or the "fell" below would replace it before it was
    // carried out.
    auto isReady = [&](int seat) { return IsDone(seat) && (IsAt(seat, "duel") || isResting(seat)); };
    RunUntil([&] { return isReady(0) && isReady(1); }, 120);
    RunFor(Between(3, 20));
    // For one who isn't in a duel this is done at once; in a duel it is repeated until the duel is
    // over.
    for (int seat : {0, 1}) Order(seat, "fell");
    RunUntil([&] { return isResting(0) && isResting(1); }, longestDuel);
}

// ---- The director's means

void Story::Order(int seat, const std::string& wish) {
    // The running number tells two equal wishes apart, so that the note of an old order can't pass
    // for the new one.
    _games.Tell(Concat("order ", seat), _lastOrder[seat] = Concat(++_orders, " ", wish));
}

void Story::Do(int seat, const std::string& wish, double seconds) {
    Order(seat, wish);
    RunUntil([&] { return IsDone(seat); }, seconds);
}

void Story::RunUntil(const std::function<bool()>& isSo, double seconds) {
    _games.RunUntil(
        [&] {
            // Looks are made inside the condition, so they go on during every wait that comes
            // through here.
            if (_games.Now() >= _nextLook) Look();
            return isSo();
        },
        seconds);
}

void Story::RunFor(double seconds) {
    // The limit lies a second behind the end, so that it is the condition that ends the wait.
    RunUntil([this, end = _games.Now() + seconds] { return _games.Now() >= end; }, seconds + 1);
}

void Story::AwaitScreen(int seat, const std::string& screen, double seconds) {
    RunUntil([&] { return IsAt(seat, screen); }, seconds);
}

void Story::AwaitNotice(int seat, const std::string& notice) {
    RunUntil([&] { return _games.NoteOf(seat, "notice") == notice; }, 30);
}

// ---- The judge

void Story::Complain(std::string fault) {
    // Look finds the same fault twice a second, and it is reported once. The logs are taken at the
    // first one, while they still show what led to it.
    if (std::ranges::count(_faults, fault)) return;
    if (_faults.empty()) _logs = _games.LastLogs();
    _faults.push_back(std::move(fault));
}

std::vector<SeenDuel> Story::DuelsOf(int seat) const {
    std::vector<SeenDuel> duels;
    // Reads "duel 1", "duel 2" and so on up to the first that isn't there. The duel is emptied
    // before each reading, so that no field of the one before stays in it.
    for (SeenDuel duel; FromJson(_games.NoteOf(seat, Concat("duel ", duels.size() + 1)), duel = {});)
        duels.push_back(duel);
    return duels;
}

std::optional<GameLog> Story::Booked(int seat, int64_t start) {
    std::optional<GameLog> booked;
    _games.Server().WithAccount(_ids[seat], [&](Account& account) {
        Rows duel = account.Db().Query("SELECT log FROM duels WHERE account = ? AND started_at = ?",
                                       account.Row(), start);
        GameLog log;
        // An end of 0 is a duel still open; it counts as not booked, just like a missing row or an
        // unreadable log.
        if (duel.Next() && FromJson(duel.Text(0), log) && log.EndTimeEpoch != 0) booked = log;
    });
    return booked;
}

bool Story::HasChest(int seat, int64_t start) {
    bool has = false;
    _games.Server().WithAccount(_ids[seat], [&](Account& account) {
        has = account.Db()
                  .Text("SELECT chest FROM duels WHERE account = ? AND started_at = ?", account.Row(), start)
                  .has_value();
    });
    return has;
}

// While they play.
void Story::Look() {
    _nextLook = _games.Now() + glance;
    const bool isCut = _games.IsCut(0) || _games.IsCut(1);
    for (int seat : {0, 1}) {
        // The wait starts anew while any line is cut, so only an unbroken 18 s on good lines is in
        // vain.
        if (isCut || !IsAt(seat, "friend's room")) _waitsSince[seat] = _games.Now();
        if (_games.Now() - _waitsSince[seat] > longestMeeting)
            Complain(Concat("player ", seat, " waits in vain in a friend's room"));
        const std::vector<SeenDuel> duels = DuelsOf(seat);
        // He has noted no end, so he still plays, while the books have closed the duel.
        if (!duels.empty() && duels.back().end.empty() && Booked(seat, duels.back().start))
            Complain(Concat("player ", seat, " plays a duel that is already settled: ",
                            BookedText(Booked(seat, duels.back().start))));
    }
    if (!_thirdsChat || _games.Now() < _nextSign) return;
    _nextSign = _games.Now() + signPause;
    _thirdsChat->Say({.op = chat::Op::SetStatus, .status = chat::online});
}

void Story::JudgeDuel(int seat, const SeenDuel& duel) {
    const std::optional<GameLog> booked = Booked(seat, duel.start);
    auto complain = [&](const char* fault) {
        Complain(Concat("player ", seat, fault, ToJson(duel), ", ", BookedText(booked)));
    };
    ++counts["duels"];
    // The tests below need the booked result, so this one returns.
    if (!booked) return complain(" has a duel that never ended: ");
    if (duel.end.empty() || duel.end == "taken away") complain(" was taken out of a duel: ");
    // He may have closed his game before he read a word, and then there is nothing to compare.
    if (!duel.read.empty() && duel.read != words[int(booked->MatchResult) + 1])
        complain(" has read another end than the booked one: ");
    // Paid means all three: a booked win, trophies gained and a chest.
    if (duel.end == "won" && !_wasArenaClosed &&
        !(booked->MatchResult == MatchResult::Win && booked->RankChange > 0 && HasChest(seat, duel.start)))
        complain(" has won, and was not paid: ");
}

// Nobody pays for a duel that he has not seen begin.
void Story::JudgeUnseen(int seat) {
    _games.Server().WithAccount(_ids[seat], [&](Account& account) {
        Rows all = account.Db().Query("SELECT log FROM duels WHERE account = ? AND rowid > ?", account.Row(),
                                      _lastDuelBefore);
        const std::vector<SeenDuel> seen = DuelsOf(seat);
        for (GameLog duel; all.Next();) {
            FromJson(all.Text(0), duel = {});
            // The start time is the name that both sides know a duel by.
            if (std::ranges::count(seen, duel.StartTimeEpoch, &SeenDuel::start)) continue;
            ++counts["duels that never began"];
            // A duel that he never saw must be closed, and as a draw; one left open counts as a
            // fault too.
            if (duel.EndTimeEpoch == 0 || duel.MatchResult != MatchResult::Draw)
                Complain(
                    Concat("player ", seat, " has paid for a duel that never began: ", BookedText(duel)));
        }
    });
}

int Story::CoinsOf(int seat) {
    int coins = 0;
    _games.Server().WithAccount(_ids[seat], [&](Account& account) { coins = account.Balance("SC"); });
    return coins;
}

// Each duel has cost and brought what its log says, and nothing else has moved them.
void Story::JudgeCoins(int seat) {
    int expected = _coinsBefore[seat];
    _games.Server().WithAccount(_ids[seat], [&](Account& account) {
        Rows all = account.Db().Query("SELECT log FROM duels WHERE account = ? AND rowid > ?", account.Row(),
                                      _lastDuelBefore);
        for (GameLog duel; all.Next();) {
            FromJson(all.Text(0), duel = {});
            // Reckoned with the stakes in the log, as the arena may have changed since. With a fee
            // of 30 and a win that brings 50, 5000 coins become 5020.
            expected += CoinsFor(duel.MatchResult, Arena(ArenaData{*duel.Stakes})) - duel.Stakes->EntryFee;
        }
    });
    const int booked = CoinsOf(seat), shown = std::stoi(_games.NoteOf(seat, "coins"));
    if (booked != expected || shown != expected)
        Complain(Concat("player ", seat, " has ", booked, " coins, reads ", shown, ", and should have ",
                        expected));
}

// One wins and the other loses, or nobody does. Whoever has left first has lost.
void Story::JudgePair(const SeenDuel& first, const SeenDuel& second) {
    const auto one = Booked(0, first.start), two = Booked(1, second.start);
    if (!one || !two) return;
    // With the server away in the last volley, a win that was seen stands beside a draw.
    const int sum = int(one->MatchResult) + int(two->MatchResult);
    const bool wasServerAway = counts.contains("changes of the arena");
    if (sum != 0 && !(sum == 1 && wasServerAway) && !_wasArenaClosed)
        Complain(Concat("their results don't fit: ", BookedText(one), ", and ", BookedText(two)));
    if (_leaver && (*_leaver == 0 ? one : two)->MatchResult != MatchResult::Lose)
        Complain(Concat("player ", *_leaver, " has left first, and has not lost"));
}

std::vector<std::string> Story::Judge() {
    for (int seat : {0, 1}) _games.SetDelay(seat, 0);
    // Ends the loop in Person::Live. Each person then starts his game once more, which reports
    // what it has kept, and notes his coins, so the books are read only after that.
    _games.Tell("over", "yes");
    Try([this] { _games.RunToEnd(200); });
    for (int seat : {0, 1}) {
        for (const SeenDuel& duel : DuelsOf(seat)) JudgeDuel(seat, duel);
        JudgeUnseen(seat);
        JudgeCoins(seat);
    }
    for (const SeenDuel& first : DuelsOf(0))
        for (const SeenDuel& second : DuelsOf(1))
            if (!first.room.empty() && first.room == second.room) JudgePair(first, second);
    if (!_faults.empty()) _faults.push_back(_logs);
    return _faults;
}
