#include "backend/backend_client.h"
#include <algorithm>
#include <deque>
#include <list>
#include "backend/line/server_route.h"
#include "core/game_state_manager.h"
#include "engine/app/app.h"
#include "engine/app/time.h"
#include "protocol/functions/login.h"
#include "protocol/functions/title.h"
#include "protocol/wire/secret.h"

namespace {
constexpr double sendTime = 10;         // seconds until a send fails
constexpr double sendTimeWhenDown = 1;  // the same when the server is known to be down

// Seconds between two attempts to connect. They double while a send waits.
constexpr double firstConnectPause = 0.01, longestConnectPause = 0.5;
constexpr double idleConnectPause = 3;  // with nothing to send: pushes need a line too

struct Pending {
    std::string id, call, message;
    double sentAt;
    std::function<void(const CallResult&)> onResult;
    BackendClient::ErrorHandler onError;
    uint64_t number = 0;  // a repeat keeps it
};

std::string lastTicket;  // of the last login to this server, also after a reload

bool IsLogin(const std::string& call) {
    return call == direct::LoginWithDeviceId::name || call == direct::LoginWithSocialToken::name;
}

// All that the client holds for one run of the game, up to a reload. The frames serve it while it lives.
class Conversation : public std::enable_shared_from_this<Conversation> {
public:
    explicit Conversation(std::shared_ptr<ServerRoute> route) : _route(std::move(route)) {
        if (_route) _route->isFailing = false;
    }

    // A repeat comes before what was first sent later: its answer may be a stored one, and would else bring
    // an old state back.
    void Send(Pending send) {
        const bool isRepeat = _overdue && _overdue->id == send.id;
        send.number = isRepeat ? _overdue->number : ++_lastNumber;
        const auto next =
            std::ranges::find_if(_pending, [&](const Pending& other) { return other.number > send.number; });
        const auto place = _pending.insert(next, std::move(send));
        if (_line)
            _line->Send(place->message);
        else
            ConnectIfDue();
        ServeNextFrame();
    }

    // A handler may call this, so it can't simply be the destructor.
    void End() {
        _ticket.clear();
        _line.reset();
        _arrived.clear();
        std::exchange(_pending, {});
    }

    bool isOutdated = false, isPlayerElsewhere = false;

    size_t PendingCount() const {
        return size_t(std::ranges::count_if(
            _pending, [](const Pending& send) { return send.call != direct::GetTime::name; }));
    }
    const std::string& AccountId() const { return _accountId; }

private:
    std::shared_ptr<ServerRoute> _route;
    std::unique_ptr<Line> _line;
    std::list<Pending> _pending;  // by their numbers
    std::deque<std::string> _arrived;
    std::string _accountId;
    std::string _ticket;
    std::string _ticketShownAs;  // the id of that message
    std::string _lastFailure;
    std::optional<Pending> _overdue;  // while its handler runs, which may send it again
    uint64_t _lastNumber = 0;
    double _lastAttempt = -idleConnectPause;
    double _connectPause = firstConnectPause;
    double _lastHeard = 0;
    bool _isScheduled = false;
    bool _hasToldWrongServer = false;
    bool _hasToldFailure = false;

    void ServeNextFrame() {
        if (std::exchange(_isScheduled, true)) return;
        App::Post([weak = weak_from_this()] {
            if (auto self = weak.lock()) self->Serve();
        });
    }

    // Reads before it judges the time: after a pause without frames the answers are long there. During a
    // reload nobody hears of them, for the screens go one after the other, and all is read anew.
    void Serve() {
        _isScheduled = false;
        if (_pending.empty() && _ticket.empty() && !_line) return;
        ServeNextFrame();  // now, for a handler may throw
        if (_line) ReadLine();
        while (!_arrived.empty() && !GameStateManager::IsReloading()) {
            std::string message = std::move(_arrived.front());
            _arrived.pop_front();
            Take(message);
        }
        if (GameStateManager::IsReloading()) return;
        if (!_line) TellFailure();
        FailOverdue();
        if (!_line && (!_pending.empty() || !_ticket.empty())) ConnectIfDue();
    }

    void ReadLine() {
        bool isClosed = _line->GetState() == Line::State::Closed;
        while (auto message = _line->Receive()) _arrived.push_back(std::move(*message));
        if (!isClosed) return;
        _lastFailure = _line->Failure();
        bool isWrongServer = _line->IsWrongServer();
        _line.reset();
        if (isWrongServer && !std::exchange(_hasToldWrongServer, true)) BackendClient::onWrongServer();
    }

    // The start would else wait for its watchdog.
    void TellFailure() {
        if (_route && !_hasToldFailure && !_route->FailureLog().empty()) {
            _hasToldFailure = true;
            BackendClient::onConnectionLost("");
        }
    }

    void ConnectIfDue() {
        double now = Time::SinceStart();
        if (!_route || now - _lastAttempt < (_pending.empty() ? idleConnectPause : _connectPause)) return;
        _connectPause = std::min(2 * _connectPause, longestConnectPause);
        _lastAttempt = _lastHeard = now;
        _line = _route->Open(wire::backendService);
        if (!_ticket.empty()) {
            _ticketShownAs = BackendClient::NewId();
            _line->Send(wire::WriteRequest(_ticketShownAs, direct::ShowTicket::name,
                                           ToJson(direct::ShowTicket{_ticket})));
        }
        for (const Pending& send : _pending) _line->Send(send.message);
    }

    void Take(const std::string& text) {
        _lastHeard = Time::SinceStart();
        _lastFailure.clear();
        _connectPause = firstConnectPause;
        auto message = wire::ReadFromServer(text);
        if (!message) return LogWarning("The server sent something that is no message");
        if (!message->push.empty()) return BackendClient::onPush(message->push, message->pushData);
        if (message->id == _ticketShownAs) return TakeAnswerToTicket(*message);

        auto found = std::ranges::find(_pending, message->id, &Pending::id);
        if (found == _pending.end()) return;  // given up meanwhile, or answered twice
        Pending send = std::move(*found);
        _pending.erase(found);
        _route->isFailing = message->result.scriptError.has_value();
        if (IsLogin(send.call)) TellFailure();  // nobody sends that again
        if (!message->result.scriptError) BackendClient::onAnswer(send.id);
        if (message->error) return send.onError(*message->error);
        if (IsLogin(send.call)) KeepTicket(message->result);
        send.onResult(message->result);
    }

    void TakeAnswerToTicket(const wire::FromServer& answer) {
        direct::ShowTicket::Response session;
        if (answer.error && answer.error->Code == ErrorCode::NoSession) {
            _ticket.clear();  // the session is over, as every call will now be told
            isOutdated = isPlayerElsewhere = true;
        } else if (!answer.result.value || !FromJson(*answer.result.value, session)) {
            _line.reset();  // it may well be good: the 1074s that follow on this line would be wrong
        } else {
            isOutdated |= !session.IsCurrent;
            isPlayerElsewhere = !session.IsCurrent && !session.HasPlayer;
        }
    }

    void KeepTicket(CallResult& result) {
        LoginResult login;
        if (!result.value || !FromJson(*result.value, login)) return;
        _accountId = login.PlayFabId;
        _ticket = lastTicket = std::exchange(login.SessionTicket, {});
        result.value = ToJson(login);
    }

    void FailOverdue() {
        double now = Time::SinceStart();
        auto findOverdue = [&] {
            return std::ranges::find_if(_pending, [&](const Pending& send) { return IsOverdue(send, now); });
        };
        for (auto found = findOverdue(); found != _pending.end(); found = findOverdue()) {
            _overdue = std::move(*found);
            _pending.erase(found);
            // A line that has been silent for all that time may be dead without knowing it.
            if (_line && _lastHeard <= _overdue->sentAt) _line.reset();
            std::string why = _lastFailure.empty() ? "" : Concat(" (", _lastFailure, ")");
            _overdue->onError(
                BackendError::Of(_overdue->call, ErrorCode::NoAnswer, "The server did not answer" + why));
        }
        _overdue.reset();
    }

    bool IsOverdue(const Pending& send, double now) const {
        double age = now - send.sentAt;
        if (age < sendTimeWhenDown) return false;
        if (age >= sendTime || !_route) return true;
        return !(_line && _line->GetState() == Line::State::Open) && _route->IsDown();
    }
};

std::shared_ptr<ServerRoute> route;
std::shared_ptr<Conversation> conversation;
}  // namespace

void BackendClient::SetRoute(std::shared_ptr<ServerRoute> newRoute) {
    ForgetPending();
    lastTicket.clear();
    route = std::move(newRoute);
}

ServerRoute* BackendClient::Route() { return route.get(); }

std::string BackendClient::ServerKey() { return route ? route->Key() : "none"; }

std::string BackendClient::AccountId() { return conversation ? conversation->AccountId() : ""; }

bool BackendClient::IsOutdated() { return conversation && conversation->isOutdated; }

void BackendClient::SetOutdated() {
    if (conversation) conversation->isOutdated = true;
}

bool BackendClient::IsPlayerElsewhere() { return conversation && conversation->isPlayerElsewhere; }

void BackendClient::SetPlayerElsewhere(bool isElsewhere) {
    if (conversation) conversation->isPlayerElsewhere = isElsewhere;
}

// A session that is over can't tell, and he may be anywhere.
void BackendClient::FindPlayer(std::function<void(bool)> answer) {
    Call(
        direct::ShowTicket{lastTicket},
        [answer](const direct::ShowTicket::Response& session) {
            answer(session.IsCurrent || session.HasPlayer);
        },
        [answer](const BackendError& error) {
            if (error.Code == ErrorCode::NoSession) answer(false);
        });
}

void BackendClient::BeginStartUp() {
    if (route) route->StartServer();
}

void BackendClient::ForgetPending() {
    if (auto ended = std::exchange(conversation, nullptr)) ended->End();
}

void BackendClient::Send(const std::string& id, const std::string& call, const std::string& arguments,
                         std::function<void(const CallResult&)> onResult, ErrorHandler onError) {
    std::string message = wire::WriteRequest(id, call, arguments);
    if (!conversation) conversation = std::make_shared<Conversation>(route);
    if (message.size() > wire::longestRequest) {  // it would cost the line, and all other sends with it
        return App::Post([weak = std::weak_ptr(conversation), call, onError = std::move(onError)] {
            if (!weak.expired())
                onError(BackendError::Of(call, ErrorCode::InvalidArguments, "Too long to send"));
        });
    }
    conversation->Send(
        {id, call, std::move(message), Time::SinceStart(), std::move(onResult), std::move(onError)});
}

std::string BackendClient::NewId() { return RandomHex(16); }

size_t BackendClient::PendingCount() { return conversation ? conversation->PendingCount() : 0; }

void BackendClient::CallDirectly(const std::string& call, const std::string& arguments,
                                 std::function<bool(const std::string&)> read, ErrorHandler onError) {
    if (!onError) onError = [](const BackendError&) {};
    auto onResult = [call, read = std::move(read), onError](const CallResult& result) {
        if (result.scriptError)
            onError(BackendError::Of(call, ErrorCode::ServerFailed, result.scriptError->Message));
        else if (!result.value || !read(*result.value))
            onError(BackendError::Of(call, ErrorCode::ServerFailed, "The answer can't be read"));
    };
    Send(NewId(), call, arguments, std::move(onResult), onError);
}

void PlayFabCalls::OnPlayFabCallbackError(const BackendError& error) {
    LogError("PlayFab error in ", error.Call, ": ", error.CodeName, " ", error.Message, " ",
             error.Details.empty() ? "" : ToJson(error.Details));
}
