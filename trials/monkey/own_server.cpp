/*
 * Makes life hard for a game whose server runs in the same process: line trouble, server stops,
 * messages from neighbours, gifts, and duels played behind its back. Step passes the calls that
 * the server has received to the witness and the ledger, audits the books when a frame brings
 * none, and ends trouble whose time is up. The parts share _troubleEnd: while it holds a time the
 * line counts as bad, and neighbours, gifts and comparisons wait.
 */
#include "trials/monkey/own_server.h"
#include "backend/backend_client.h"
#include "backend/line/server_route.h"
#include "engine/app/time.h"
#include "profile/user_profile.h"
#include "profile/user_profile_statistics.h"
#include "protocol/config/campaign.h"
#include "protocol/functions/chests.h"
#include "protocol/functions/shop.h"
#include "protocol/player/currency.h"
#include "protocol/player/record_keys.h"
#include "server/backend/sessions.h"
#include "server/economy/arenas.h"
#include "server/economy/books.h"
#include "server/economy/economy_config.h"
#include "server/social/friendship.h"
#include "trials/monkey/witness.h"

namespace {
constexpr int neighbours = 4;
constexpr double comparisonPause = 1;  // seconds
constexpr int offerLife = 58;          // seconds, about
constexpr double signPause = 10;       // seconds
constexpr Fault faults[] = {Fault::ErrorBefore, Fault::ErrorAfter,  Fault::LostBefore,
                            Fault::LostAfter,   Fault::ScriptError, Fault::NoSession};
constexpr const char* avatars[] = {"sandrel", "wolvane"};
constexpr const char* balls[] = {"Ball_Marble", "Ball_Acorn"};
constexpr double absences[] = {2, 20, 50};  // seconds

// The sum comes first, since arenas open by the new total. An enabled arena within reach must have
// its entry in the list, as the result of find is used directly.
void AddTrophies(Account& account, int trophies) {
    account.AddStatistic(PlayerStatisticName::Trophies, trophies);
    std::vector<ArenaProgress> arenas = ArenasOf(account);
    for (const ArenaData& arena : account.Config().ArenaConfig.ArenaData)
        if (arena.IsEnabled && arena.UnlockAtRating <= account.Statistic(PlayerStatisticName::Trophies))
            std::ranges::find(arenas, arena.Id, &ArenaProgress::Id)->Unlocked = true;
    account.SetRecord(PlayerDataType::ArenasProgress, arenas);
}

// One for each of the next levels, so that they can still be won better.
void AddStars(Account& account, int levels) {
    auto progress = StoredRecord<Campaign::Progress>(account, PlayerDataType::PVEProgressStatus);
    for (const MissionLevel& level : account.Config().File<std::vector<MissionLevel>>()) {
        if (levels == 0) break;
        int& stars = progress[level.Id].StarAmount;
        // Levels already won don't use up the number. If the levels run out first, the rest
        // lapses.
        if (stars > 0) continue;
        stars = 1;
        account.AddStatistic(PlayerStatisticName::MissionStars, 1);
        --levels;
    }
    account.SetRecord(PlayerDataType::PVEProgressStatus, progress);
}
}  // namespace

// What the game reports at its start is audited, too.
OwnServer::OwnServer(TestServer& server, Figures& figures, Witness& witness, int seed,
                     const std::string& account)
    : Surroundings(witness, seed), _server(server), _figures(figures) {
    // This first audit just sets the base from which the reports at the start are then judged.
    if (!account.empty()) _server.WithAccount(account, [this](Account& books) { _ledger.Audit(books); });
}

// One time in five the server itself stops. Otherwise earlier trouble is mended first, so that two
// kinds don't overlap, and the new one lasts 1 to 4 or 5 to 59 s. Of the four draws in the switch,
// 0 cuts the lines, 1 delays by 0.2 to 4.2 s, and 2 and 3 go on to failing calls, where about one
// call in three gets the fault.
void OwnServer::DisturbLine() {
    if (_chance.Next(5) == 0) return StopServer();
    MendLine();
    _witness.NoteTrouble();
    _troubleEnd = Time::SinceStart() + (_chance.Next(2) ? _chance.Next(1, 5) : _chance.Next(5, 60));
    switch (_chance.Next(4)) {
        case 0: _witness.Tell("cut lines"); return _server.CutLines();
        case 1: _witness.Tell("slow line"); return _server.Delay("", 0.2 + 4 * _chance.NextDouble());
    }
    Fault fault = AnyOf(faults);
    _witness.Tell("fail calls", ToText(int(fault)));
    _server.Delay("", 0.4);
    _server.chooseFault = [this, fault](const std::string&) {
        return _chance.Next(3) == 0 ? std::optional(fault) : std::nullopt;
    };
}

void OwnServer::StopServer() {
    MendLine();
    _witness.NoteTrouble();
    const double seconds = _chance.Next(2) ? _chance.Next(1, 60) : _chance.Next(60, 300);
    _troubleEnd = Time::SinceStart() + seconds;
    const bool isKilled = _chance.Next(2);
    _witness.Tell(isKilled ? "kill server" : "stop server", ToText(seconds));
    // This and the audit must come before the server goes down, since AuditBooks does nothing
    // while the route is down.
    HearMessages();
    AuditBooks();  // by the figures by which they were written
    isKilled ? _server.Crash() : _server.Kill();
    if (_chance.Next(2)) _witness.Tell("change figure", _figures.Change(_chance, _server.Now()));
}

void OwnServer::MendLine() {
    // Takes the time out of _troubleEnd, which makes the line good again. Without trouble nothing
    // happens.
    if (!std::exchange(_troubleEnd, {})) return;
    _witness.Tell("mend line");
    _server.Mend();
    _server.Route()->StartServer();
}

// The server has worked off all that was sent once a frame brings nothing new.
void OwnServer::Step() {
    if (!HearMessages()) AuditBooks();
    if (_neighbour && IsLineGood()) HearNeighbour();
    _witness.CheckResults(_server);
    // At most once a second. The answer is ignored here, as the books may not be comparable in the
    // midst of play; at rest, CompareBooks insists on it.
    if (IsLineGood() && Time::SinceStart() >= _nextComparison) {
        _nextComparison = Time::SinceStart() + comparisonPause;
        _witness.CompareBooks(_server);
    }
    if (IsLineGood()) return;
    _witness.NoteTrouble();
    if (Time::SinceStart() > *_troubleEnd) MendLine();
}

bool OwnServer::HearMessages() {
    // Takes the messages away, so that none is noted twice. The audit stays due through quiet
    // frames until AuditBooks has run.
    const auto messages = std::exchange(_server.received, {});
    for (const TestServer::Received& message : messages) {
        _witness.NoteCall(message.call, message.id);
        _ledger.NoteCall(message.call);
    }
    _isAuditDue |= !messages.empty();
    return !messages.empty();
}

void OwnServer::AuditBooks() {
    // If the books can't be audited now, _isAuditDue stays set and a later quiet frame makes up
    // for it.
    if (!_isAuditDue || !UserProfile::Current() || _server.Route()->IsDown()) return;
    _isAuditDue = false;
    _server.WithAccount(UserProfile::Current()->PlayFabId, [&](Account& account) {
        for (const std::string& fault : _ledger.Audit(account)) _witness.Complain(fault);
        if (const int64_t duel = _witness.PresentDuel(); duel != 0 && BookedDuel(account, duel))
            _witness.Complain("A duel is settled that is still played");
    });
}

void OwnServer::Calm() {
    MendLine();
    _neighbour.reset();
    Surroundings::Calm();
}

void OwnServer::CompareBooks() {
    if (!_witness.CompareBooks(_server))
        _witness.Complain("At rest after a tap, the books can't be compared");
}

// The same number gives the same 64 characters, 0 a row of '1' and 3 a row of '4', so a neighbour
// can come again and be a friend already.
TestPlayer OwnServer::Neighbour(int number) {
    return TestPlayer(_server, std::string(64, char('1' + number)));
}

// He challenges, answers and goes offline as he likes, and never comes to the room.
void OwnServer::LetNeighbourSpeak() {
    using enum chat::FriendEvent;
    using enum chat::Key;
    if (!IsLineGood() || !UserProfile::Current()) return;
    TestPlayer other = Neighbour(_chance.Next(neighbours));
    const std::string own = UserProfile::Current()->PlayFabId;
    const chat::Body bodies[] = {{Challenge, {{ArenaId, "arena_1"}}},
                                 {ChallengeResponse, {{ArenaId, "arena_1"}}},
                                 YesOf(other.id, own),
                                 {CantPlayRightNow, {}}};
    const chat::Body body = AnyOf(bodies);
    _witness.Tell("neighbour", ToText(int(body.type)));
    _neighbour.emplace(_server, other).Send(own, body);
}

void OwnServer::BringFriend() {
    if (!IsLineGood() || !UserProfile::Current()) return;
    const std::string own = UserProfile::Current()->PlayFabId;
    TestPlayer other = Neighbour(_chance.Next(neighbours));
    _server.WithAccount(own, [&](Account& account) {  // no login: that would take him away from this game
        if (!AreFriends(account, other.id)) MakeDirectFriends(account, *account.Other(other.id));
    });
    _witness.Tell("friend", other.id);
    _neighbourId = other.id;
    // A yes still planned was meant for a challenge to the friend before.
    _nextYes.reset();
    _neighbour.emplace(_server, other);
    _neighbour->Send(own, {chat::FriendEvent::FriendInviteAccept, {}});
}

void OwnServer::HearNeighbour() {
    const double now = Time::SinceStart();
    // He listens every 10 s, so a challenge may be 10 s old when he hears it. His answer follows 0
    // to 47 s later, as Next(58 - 10) stays below 48: after about 57 s at the latest, just within
    // the life of the offer.
    if (now >= _nextSign) {
        _nextSign = now + signPause;
        _neighbour->Say({.op = chat::Op::SetStatus, .status = chat::online});
        for (const chat::Message& message : _neighbour->Heard())
            if (message.op == chat::Op::Delivered && message.body.type == chat::FriendEvent::Challenge)
                _nextYes = now + _chance.Next(offerLife - int(signPause));
    }
    if (_nextYes && now >= *_nextYes) SayYes();
}

void OwnServer::SayYes() {
    _nextYes.reset();
    const std::string own = UserProfile::Current() ? UserProfile::Current()->PlayFabId : "";
    _witness.Tell("friend says yes");
    _neighbour->Send(own, YesOf(_neighbourId, own));
}

void OwnServer::PassANight() {
    UserProfile* player = UserProfile::Current();
    // What he has just bought would come between the gift and the audit.
    if (!IsLineGood() || !player || BackendClient::PendingCount() > 0) return;
    _witness.NoteGift();
    _server.WithAccount(player->PlayFabId, [&](Account& account) {
        account.AddBalance(CurrencyCode::Coins, _chance.Next(20'000));
        account.AddBalance(CurrencyCode::Bucks, _chance.Next(200));
        AddTrophies(account, _chance.Next(200));
        AddStars(account, _chance.Next(12));
        account.AddItem(AnyOf(avatars), _chance.Next(1, 20));
        // The gifts didn't come from duels and would be reported as faults. Forgetting the last
        // page and auditing at once, in the same visit to the books, makes the state after the
        // gifts the new base.
        _ledger.Forget();
        _ledger.Audit(account);
    });
    // These duels come after the new base, so the next audit has to account for what they bring
    // him.
    TestPlayer own = LogInElsewhere(), other = Neighbour(_chance.Next(neighbours));
    for (auto [one, two] : {std::pair(&own, &other), std::pair(&other, &own)}) PlayDuel(*one, two->id);
    other.Try(cloud::InviteFriend{{}, {.Id = own.id}});
    if (_chance.Next(2) == 0) own.Try(cloud::AcceptFriend{other.id});
    Hide(3600 * _chance.Next(1, 40));
}

// Whatever kind of login he has.
TestPlayer OwnServer::LogInElsewhere() {
    // The session is opened straight in the books, for the row of his account. Account 0 serves
    // merely to reach him by his id.
    TestPlayer there(_server, TestPlayer::WithoutLogin{});
    there.id = UserProfile::Current()->PlayFabId;
    _server.Transact([&](ServerTransaction& books) {
        there.ticket = Sessions::Open(books, Account(books, 0).Other(there.id)->Row());
    });
    return there;
}

// If the start brings no log, there is nothing to end. The result is -1, 0 or 1, and the start
// time from the log tells the server which duel is meant.
void OwnServer::PlayDuel(TestPlayer& player, const std::string& opponentId) {
    if (auto duel = player.Call(cloud::StartGame{"arena_1", {}, {.Id = opponentId}}).GameLog)
        player.Call(cloud::EndGame{duel->StartTimeEpoch, _chance.Next(-1, 2), {}});
}

// Meanwhile this game has no line, is hidden or sleeps. He may leave the other one open.
void OwnServer::PlayElsewhere() {
    if (!IsLineGood() || !UserProfile::Current()) return;
    _witness.Tell("play elsewhere");
    _witness.NoteTrouble();
    const int absence = _chance.Next(3);
    // Cut before he plays there, whereas hiding and sleeping come after it.
    if (absence == 0) _server.CutLines();
    TestPlayer there = LogInElsewhere();
    _elsewhere.emplace(_server, there);
    PlayDuel(there, "BOT");
    there.Try(cloud::BuyBalls{AnyOf(balls), 1});
    there.Try(cloud::ClaimFreeChest{});
    if (absence == 1) Hide(AnyOf(absences));
    if (absence == 2) Sleep(AnyOf(absences));
    // If the other line is still open, it stays so half the time. HasTakenPlayerBack then turns
    // true once that line is closed.
    if (_elsewhere->IsClosed() || _chance.Next(2)) _elsewhere.reset();
}
