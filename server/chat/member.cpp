/*
 * Carries one connection from login to its end. OnMessage lets a login through once, LogIn asks
 * the books whose token it is, and Enter lists him in the service's table; from then on he can set
 * a status, subscribe to ids and pass messages. Friends learn of changes through ShowToFriends,
 * which has each of them work out anew what he may see. The books answer later, so an answer that
 * touches the member first checks that it still exists.
 */
#include "server/chat/member.h"
#include "server/backend/backend.h"
#include "server/backend/sessions.h"
#include "server/social/friendship.h"
#include "server/social/notices.h"

namespace chat {
namespace {
constexpr int64_t silenceTime = 40'000;  // milliseconds
constexpr size_t longestMessage = 1024;  // bytes
constexpr size_t longestId = 64;         // bytes of an id or a version
constexpr size_t mostWatched = 2'000;    // beyond them only friends are taken
constexpr size_t fullQueue = 64 << 10;   // bytes that wait for him; he isn't read meanwhile

std::set<std::string> FriendIdsOf(const Account& account) {
    std::set<std::string> ids;
    for (const Account& other : FriendsOf(account)) ids.insert(other.Id());
    return ids;
}

// Asks the books on their thread, and hands their answer over on this one. None when they have failed.
template <class Answer>
void Ask(Backend& backend, std::function<std::optional<Answer>(ServerTransaction&)> question,
         std::function<void(std::optional<Answer>)> then) {
    auto answer = std::make_shared<std::optional<Answer>>();
    backend.Transact([answer, question = std::move(question)](
                         ServerTransaction& transaction) { *answer = question(transaction); },
                     [answer, then = std::move(then)](bool isOnDisk) {
                         then(isOnDisk ? std::move(*answer) : std::nullopt);
                     });
}
}  // namespace

Member::Member(ChatService& service, Connection& connection)
    : _service(service),
      _connection(connection),
      _self(std::make_shared<Member*>(this)),
      _lastHeard(service._now) {
    _service._connected.insert(this);
}

// Leave comes first, while his fields can still tell friends that he is gone. After Close it finds
// him no longer listed and shows nothing a second time.
Member::~Member() {
    Leave();
    _service._connected.erase(this);
}

void Member::OnMessage(std::string text) {
    std::optional<Message> message = Read(text);
    if (!message) return;
    _lastHeard = _service._now;
    if (_state == State::New && (message->op == Op::Login || message->op == Op::ComeBack))
        return LogIn(*message);
    if (_state != State::LoggedIn) return;
    if (message->op == Op::SetStatus) SetStatus(message->status);
    if (message->op == Op::Subscribe) Subscribe(message->ids);
    if (message->op == Op::Send && text.size() <= longestMessage) Pass(std::move(*message));
}

void Member::Tick() {
    // Last heard at 60,000, he is closed at the first tick from 100,000 on.
    if (_state != State::Closed && _service._now - _lastHeard >= silenceTime) Close();
}

// What he sends meanwhile stays unread.
void Member::LogIn(const Message& login) {
    struct Known {
        std::optional<int64_t> account;  // none: the token is not his
        Ids friends;
        bool isElsewhere;
    };
    // Pace looks at the state, so this has to come before it to stop the reading.
    _state = State::LoggingIn;
    _id = login.id;
    _version = login.version;
    Pace();
    Ask<Known>(
        _service._backend,
        [login](ServerTransaction& transaction) -> Known {
            auto session = Sessions::FindByRoomToken(transaction.db, login.token, transaction.now);
            // An empty Known has no account, which becomes Refused below. The id needs no length
            // test, as it must equal the account's own.
            if (!session || login.version.size() > longestId) return {};
            const Account account(transaction, session->account);
            if (account.Id() != login.id) return {};
            // What he does there changes the books that a newer session has read.
            if (login.op == Op::ComeBack) Sessions::TakePlayer(transaction.db, *session);
            return {account.Row(), FriendIdsOf(account), !Sessions::HasPlayer(transaction.db, *session)};
        },
        [this, self = std::weak_ptr(_self)](std::optional<Known> known) {
            // The order matters: once he is gone, even _state can't be read. He may also have been
            // closed for his silence while the books worked.
            if (self.expired() || _state != State::LoggingIn) return;
            if (known && known->account && !known->isElsewhere)
                return Enter(*known->account, std::move(known->friends));
            if (known) Send({.op = known->account ? Op::Replaced : Op::Refused});
            Close();
        });
}

// He takes over from his older connection, so that his friends don't see him go and come.
void Member::Enter(int64_t account, Ids friends) {
    _state = State::LoggedIn;
    _account = account;
    _friends = std::move(friends);
    // The table points to this member before the older one closes. Leave then finds the older no
    // longer listed, and neither erases the entry nor shows him offline.
    if (Member* older = std::exchange(_service._loggedIn[_id], this)) {
        _status = older->_status;
        older->Send({.op = Op::Replaced});
        older->Close();
    }
    Send({.op = Op::Welcome});
    ShowToFriends();
    _connection.Admit();
}

void Member::ReadFriends() {
    Ask<Ids>(
        _service._backend,
        [account = _account](ServerTransaction& transaction) {
            return FriendIdsOf({transaction, account});
        },
        [this, self = std::weak_ptr(_self)](std::optional<Ids> friends) {
            if (self.expired() || _state != State::LoggedIn) return;
            if (!friends) return Close();  // he would go on seeing one who has left him
            // The new list must be in place first, since StatusOf consults it. Whoever was struck
            // from it isn't reached by ShowToFriends, and learns of it when his own list is read
            // anew.
            _friends = std::move(*friends);
            for (const auto& [id, status] : _watched) TellIfChanged(id);
            ShowToFriends();
        });
}

void Member::SetStatus(int status) {
    // The allowance is asked last, so that a wrong or unchanged status uses none of it.
    if ((status != online && status != away) || status == _status ||
        !_service._statusChanges.Take(_account, _service._now))
        return;
    _status = status;
    ShowToFriends();
}

void Member::Subscribe(const std::vector<std::string>& ids) {
    Message answer{.op = Op::Subscribed};
    for (const std::string& id : ids) {
        if (id.size() > longestId) continue;
        int status = answer.statuses[id] = StatusOf(id);
        // Strangers are watched too, as offline, so that ReadFriends can tell him once one becomes
        // a friend. The answer covers an id even when there is no room left to watch it.
        if (_watched.size() < mostWatched || _friends.contains(id)) _watched[id] = status;
    }
    Send(answer);
}

// Every message goes by way of the books, which keeps their order. It arrives even if he has left by then.
void Member::Pass(Message message) {
    if (!_service._messages.Take(_account, _service._now)) return;
    Ask<Body>(
        _service._backend,
        [account = _account, to = message.to,
         body = std::move(message.body)](ServerTransaction& transaction) {
            return Notices::Pass({transaction, account}, to, body);
        },
        [&service = _service, self = std::weak_ptr(_self), from = _id, to = message.to,
         version = _version](std::optional<Body> body) {
            // Without a body, or with no recipient found, neither side hears anything. Otherwise
            // the sender gets the same message after the recipient, if he is still there.
            Member* recipient = body ? service.Find(to, version) : nullptr;
            if (!recipient) return;
            Message delivered{.op = Op::Delivered, .from = from, .to = to, .body = std::move(*body)};
            recipient->Send(delivered);
            if (auto sender = self.lock()) (*sender)->Send(delivered);
        });
}

void Member::Close() {
    Leave();
    _connection.Close();
}

void Member::Leave() {
    _state = State::Closed;
    // He is listed only from Enter until a newer connection takes his place, so a failed login
    // can't remove somebody else's entry. Erasing precedes the showing, because friends look him
    // up to learn that he is offline.
    if (_service.Find(_id) != this) return;
    _service._loggedIn.erase(_id);
    ShowToFriends();
}

void Member::Send(const Message& message) {
    _connection.Send(Write(message));
    Pace();
}

void Member::Pace() {
    // Send and OnSent both lead here, so reading stops at 65,536 unsent bytes and goes on once
    // fewer wait.
    _connection.SetReading(_state != State::LoggingIn && _connection.Unsent() < fullQueue);
}

int Member::StatusOf(const std::string& id) const {
    const Member* other = _friends.contains(id) ? _service.Find(id, _version) : nullptr;
    // Both lists must name the other. If one has been read anew and the other not yet, the two see
    // each other offline.
    return other && other->_friends.contains(_id) ? other->_status : offline;
}

void Member::TellIfChanged(const std::string& id) {
    auto watched = _watched.find(id);
    if (watched == _watched.end()) return;
    int status = StatusOf(id);
    if (std::exchange(watched->second, status) != status)
        Send({.op = Op::Changed, .statuses = {{id, status}}});
}

void Member::ShowToFriends() const {
    for (const std::string& id : _friends)
        if (Member* other = _service.Find(id)) other->TellIfChanged(_id);
}

}  // namespace chat
