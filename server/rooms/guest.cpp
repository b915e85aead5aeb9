/*
 * Serves one connection to the rooms, from its login to its end. OnMessage parses each text and
 * passes it on by state: a login goes through a database transaction and returns in
 * OnLoginChecked, later requests go to Serve outside a room and to ServeInRoom inside one. Pace
 * stops the reading while a login is checked or a queue is too full, and OnSent and Tick call it
 * again when that may have changed. After Drop the state stays Dropped, and OnMessage, Pace and
 * Tick do nothing more.
 */
#include "server/rooms/guest.h"
#include "server/backend/backend.h"
#include "server/backend/sessions.h"
#include "server/rooms/room_service.h"

namespace rooms {
namespace {
constexpr size_t fullQueue = 128 << 10;  // bytes
// Only the answers to his own requests can fill it so far, so the other's flood never holds him back.
constexpr size_t overfullQueue = 256 << 10;
// Milliseconds. Each guest keeps his own moment in the second: thousands of keep-alives in one tick would
// hold up the events behind them.
constexpr size_t keepAliveSpacing = 53;
constexpr size_t longestName = 128;  // of a room, an application and its version

const char* ProblemOf(ReturnCode code) {
    switch (code) {
        case ReturnCode::Ok: return "";
        case ReturnCode::InvalidOperation: return "This request has a wrong form, or is out of its place";
        case ReturnCode::LimitReached: return "That is beyond a limit";
        case ReturnCode::NotAdmitted: return "The room belongs to other players";
        case ReturnCode::RoomUnknown: return "There is no such room";
        case ReturnCode::NoRandomMatchFound: return "No room waits for such a player";
        case ReturnCode::RoomClosed: return "The room is closed";
        case ReturnCode::RoomFull: return "The room is full";
        case ReturnCode::InvalidAuthentication: return "The token is not this player's, or no longer current";
    }
    return "";
}

Message AnswerOf(Operation op, ReturnCode code) {
    return {.op = op, .returnCode = code, .problem = ProblemOf(code)};
}
}  // namespace

Guest::Guest(RoomService& service, Connection& connection)
    : _service(service),
      _lobby(service.lobby),
      _connection(connection),
      _self(std::make_shared<Guest*>(this)) {
    // Both clocks start now, so a guest who never says anything is dropped after silenceTime like
    // any other silent one.
    _lastHeard = _lastTaken = _lobby.Now();
    // With 10 guests in the list the shift is 10 × 53 = 530 ms, taken modulo keepAliveTime so that
    // it stays within one period. The 1 puts the moment after the present.
    _nextKeepAlive = _lobby.Now() + 1 + int64_t(service._guests.size() * keepAliveSpacing % keepAliveTime);
}

Guest::~Guest() {
    // Leave, Drop and Replace clear _room, so the lobby hears of a lost line here only if none of
    // them came first.
    if (_room) _lobby.LoseLine(*_room, _account, _lastHeard);
    _service.Forget(*this);
}

void Guest::OnMessage(std::string text) {
    if (_state == State::Dropped) return;
    _lastHeard = _lobby.Now();
    std::optional<Request> request = ReadRequest(text);
    if (!request) return Drop();
    if (request->op == Operation::KeepAlive) {
        // Their duel may have begun since the other one went.
        if (_room && _room->HasBeenFull() && !Other()) _lobby.TellPresence(*_room);
        return;
    }
    // A second login, or any request before the first has been answered, ends the connection. Pace
    // stops the reading meanwhile, so an orderly game doesn't get there.
    if (_state == State::New && request->op == Operation::Login)
        LogIn(*request);
    else if (_state != State::LoggedIn)
        Drop();
    else if (ReturnCode code = _room ? ServeInRoom(*request) : Serve(*request); code != ReturnCode::Ok) {
        // ServeInRoom may have moved the content out of the request, so only its other fields are
        // used from here on.
        Message refusal = AnswerOf(request->op, code);
        // One who comes back too late learns from them how his duel has ended.
        if (Room* room = code == ReturnCode::RoomClosed ? _lobby.Find(_application, request->name) : nullptr;
            room && room->HasMember(_account)) {
            refusal.room = room->GetProperties();
            _lobby.NoteReturn(*room, _account);
        }
        Send(refusal);
    }
    // The request may have filled a queue or changed who the other player is. After a Drop this
    // returns at once.
    Pace();
}

void Guest::LogIn(const Request& request) {
    // Ends as a failed login does: with a refusal, and then the end of the connection.
    if (request.appId.size() > longestName || request.appVersion.size() > longestName)
        return OnLoginChecked({}, false);
    _state = State::LoggingIn;
    _username = request.username;
    // The length keeps different pairs apart: "ab" with version "c" gives "2:abc", while "a" with
    // "bc" gives "1:abc".
    _application = std::to_string(request.appId.size()) + ':' + request.appId + request.appVersion;
    struct Known {
        std::optional<int64_t> account;
        bool isCurrent = false;
    };
    // Written by the transaction and read by the function that follows it. If nothing is found the
    // account stays empty, and the login is refused.
    auto known = std::make_shared<Known>();
    _service._backend.Transact(
        [known, token = request.token, username = request.username](ServerTransaction& transaction) {
            auto session = Sessions::FindByRoomToken(transaction.db, token, transaction.now);
            // A valid token isn't enough: the user name must be the id of the account that the
            // token belongs to.
            if (session && ::Account(transaction, session->account).Id() == username)
                *known = {session->account, Sessions::IsCurrent(transaction.db, *session)};
        },
        [known, self = std::weak_ptr(_self)](bool) {
            // The guest may have been destroyed while the database was busy. Then the weak pointer
            // gives nothing, and the answer is discarded.
            if (auto guest = self.lock()) (*guest)->OnLoginChecked(known->account, known->isCurrent);
        });
}

void Guest::OnLoginChecked(std::optional<int64_t> account, bool isCurrent) {
    // He may have been dropped during the check without being destroyed yet.
    if (_state == State::Dropped) return;
    Send(AnswerOf(Operation::Login, account ? ReturnCode::Ok : ReturnCode::InvalidAuthentication));
    if (!account) return Drop();
    // Must be set before Pace, which takes LoggingIn as a reason not to read. An outdated session
    // also gets this far, so that its player can return to a running duel; Serve bars it from new
    // ones.
    _state = State::LoggedIn;
    _account = *account;
    _isCurrent = isCurrent;
    _connection.Admit();
    _service.Admit(*this);
    Pace();
}

// What has succeeded answers by itself, if it has an answer.
ReturnCode Guest::Serve(Request& request) {
    // A new duel would be played by figures, and for coins, that may have changed since his game read them.
    if (!_isCurrent && (request.op == Operation::JoinRandom || request.options))
        return ReturnCode::InvalidAuthentication;
    // A request without options is measured as if it had an empty table.
    if (!Room::Fit(request.options ? request.options->properties : Properties(), request.player))
        return ReturnCode::LimitReached;
    switch (request.op) {
        case Operation::JoinRandom: return JoinRandom(request);
        case Operation::Join:
        case Operation::Create: return JoinOrCreate(request);
        case Operation::ListRooms:
            Send({.op = request.op, .names = _lobby.VisibleNames(_application)});
            return ReturnCode::Ok;
        default: return ReturnCode::InvalidOperation;
    }
}

ReturnCode Guest::ServeInRoom(Request& request) {
    switch (request.op) {
        case Operation::RaiseEvent:
            // Codes from propertiesChanged on are refused, so no player can pass off an event of
            // his own as that one.
            if (request.code >= propertiesChanged) return ReturnCode::InvalidOperation;
            // Without another player the event is lost, and the sender still gets no error.
            if (Guest* other = Other())
                other->Send({.event = request.code,
                             .actor = _room->SeatOf(_account)->actor,
                             .content = std::move(request.content)});
            return ReturnCode::Ok;
        case Operation::SetProperties: {
            ReturnCode code = _room->SetProperties(_account, request.room, request.player);
            // Hiding and closing follow only when the properties were accepted, so a refused
            // request does neither.
            if (code == ReturnCode::Ok && (request.hide || request.close))
                _lobby.Restrict(*_room, request.hide, request.close);
            return code;
        }
        case Operation::SetIfAbsent: return SetIfAbsent(request);
        // _room is already null when the lobby acts, so nothing it calls takes this guest for one
        // still in the room.
        case Operation::Leave: _lobby.Leave(*std::exchange(_room, nullptr), _account); return ReturnCode::Ok;
        default: return ReturnCode::InvalidOperation;
    }
}

ReturnCode Guest::JoinRandom(const Request& request) {
    // Kept after the search, because a Create that follows uses it to search once more. A filter
    // that can't be parsed also clears the earlier one.
    _failedSearch = Filter::Parse(request.filter);
    if (!_failedSearch) return ReturnCode::InvalidOperation;
    Room* found = _lobby.Search(_application, *_failedSearch, _account);
    return found ? Enter(*found, request) : ReturnCode::NoRandomMatchFound;
}

ReturnCode Guest::JoinOrCreate(const Request& request) {
    if (request.name.empty() || request.name.size() > longestName) return ReturnCode::InvalidOperation;
    if (request.op == Operation::Create && !request.options) return ReturnCode::InvalidOperation;
    // Two who searched at the same moment would else wait in two rooms.
    Room* room = request.op == Operation::Create && _failedSearch
                     ? _lobby.Search(_application, *_failedSearch, _account)
                     : nullptr;
    // A Create whose name is already taken enters that room as a Join would, and a Join that
    // brings options creates the room if it is missing.
    if (!room) room = _lobby.Find(_application, request.name);
    if (room) return Enter(*room, request);
    if (!request.options) return ReturnCode::RoomUnknown;
    room = _lobby.Create(_application, request.name, _account, *request.options);
    return room ? Enter(*room, request) : ReturnCode::LimitReached;
}

ReturnCode Guest::Enter(Room& room, const Request& request) {
    // Asked before anything changes, so after a refusal the guest is still outside and keeps his
    // failed search for the next Create.
    if (ReturnCode code = room.Admits(_account, _lobby.Now()); code != ReturnCode::Ok) return code;
    _failedSearch.reset();
    _room = &room;
    _lobby.Enter(room, *this, request.op, request.player);
    return ReturnCode::Ok;
}

// The first to set a property wins, and both players learn the same value: if one has set it to 5
// and the other then asks for 7, the other gets 5 back and nothing changes.
ReturnCode Guest::SetIfAbsent(const Request& request) {
    if (request.room.size() != 1) return ReturnCode::InvalidOperation;
    const Properties& table = _room->GetProperties();
    auto standing = table.find(request.room.begin()->first);
    if (standing != table.end()) {
        Send({.op = request.op, .room = {*standing}});
        return ReturnCode::Ok;
    }
    ReturnCode code = _room->SetProperties(_account, request.room, {});
    if (code == ReturnCode::Ok) Send({.op = request.op, .room = request.room});
    return code;
}

Guest* Guest::Other() const { return _room ? _room->OtherThan(_account) : nullptr; }

bool Guest::IsFull() const { return _connection.Unsent() > fullQueue; }

void Guest::Send(const Message& message) {
    // With an empty queue the last taking may be long ago. Without a new start here, Tick could
    // drop him for the first message after a quiet time.
    if (_connection.Unsent() == 0) _lastTaken = _lobby.Now();
    _connection.Send(Write(message));
}

void Guest::OnSent() {
    _lastTaken = _lobby.Now();
    if (_isHeld) Pace();
    // The other one may be held because this guest's queue was full, and it has just become
    // shorter.
    if (Guest* other = Other(); other && other->_isHeld) other->Pace();
}

// He is read only as fast as what he sends is taken.
void Guest::Pace() {
    if (_state == State::Dropped) return;
    Guest* other = Other();
    // He is held for his own queue only above 256 KB, but for the other's already above 128 KB,
    // since his events are what fills that one.
    bool isHeld =
        _state == State::LoggingIn || _connection.Unsent() > overfullQueue || (other && other->IsFull());
    // While held he can't be heard, so that time must not count as silence. This tests the old
    // value, so the moment of his release is covered too.
    if (_isHeld) _lastHeard = _lobby.Now();
    if (isHeld != std::exchange(_isHeld, isHeld)) _connection.SetReading(!isHeld);
}

void Guest::Tick() {
    if (_state == State::Dropped) return;
    if (_isHeld) Pace();  // the other may have gone
    const int64_t now = _lobby.Now();
    const bool hasUnsent = _connection.Unsent() > 0;
    // Two ways to be lost: nothing has come from him for silenceTime, or something waits for him
    // and he has taken none of it for as long.
    if (now - _lastHeard >= silenceTime || (hasUnsent && now - _lastTaken >= silenceTime)) return Drop();
    if (now < _nextKeepAlive) return;
    // Moves on by a whole period from the planned moment and not from now, which keeps his own
    // place among the guests.
    _nextKeepAlive += keepAliveTime;
    // Whatever is still waiting to be sent serves as a sign of life by itself.
    if (!hasUnsent) Send({});
}

void Guest::Drop() {
    // Set first, so that whatever the calls below set off finds him dropped already.
    _state = State::Dropped;
    _connection.Close();
    _service.LogOut(*this);
    // The exchange keeps the destructor from reporting the same loss again.
    if (Room* room = std::exchange(_room, nullptr)) _lobby.LoseLine(*room, _account, _lastHeard);
}

// Ends this connection without reporting a lost line: with _room cleared first, Drop has nothing
// to tell the lobby.
void Guest::Replace() {
    _room = nullptr;
    Drop();
}

}  // namespace rooms
