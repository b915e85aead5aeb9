/*
 * Makes calls to the backend the way a client does, but returns only with the answer or when there
 * is no more hope of one. Send opens a line when it has none or the last one closed, sends the
 * call and reads until a message with its id turns up, keeping the pushes it meets. A player made
 * with a TestServer steps that server himself; with a bare route he polls instead. ResultOf turns
 * an answer into its result or an exception.
 */
#include <thread>
#include "backend/line/server_route.h"
#include "protocol/functions/login.h"
#include "protocol/wire/messages.h"
#include "protocol/wire/secret.h"
#include "testing/test_server.h"

using namespace std::chrono_literals;

namespace {
constexpr auto patience = 60s;  // with a real server, on a machine that may be busy
}

TestPlayer::TestPlayer(std::shared_ptr<ServerRoute> route, WithoutLogin) : _route(std::move(route)) {}
TestPlayer::TestPlayer(TestServer& server, WithoutLogin) : _server(&server), _route(server.Route()) {}

TestPlayer::TestPlayer(std::shared_ptr<ServerRoute> route, std::string device)
    : TestPlayer(std::move(route), WithoutLogin{}) {
    LogIn(std::move(device));
}

TestPlayer::TestPlayer(TestServer& server, std::string device) : TestPlayer(server, WithoutLogin{}) {
    LogIn(std::move(device));
}

TestPlayer::TestPlayer(TestPlayer&&) noexcept = default;
TestPlayer::~TestPlayer() = default;

void TestPlayer::LogIn(std::string device) {
    deviceId = device.empty() ? NewSecret() : std::move(device);
    LoginResult login = Call(direct::LoginWithDeviceId{deviceId, true});
    id = login.PlayFabId;
    ticket = login.SessionTicket;
}

TestPlayer::Answer TestPlayer::Send(const std::string& call, const std::string& arguments,
                                    std::string messageId) {
    if (!_line || _line->GetState() == Line::State::Closed) {
        _line = _route->Open(wire::backendService);
        // A new line knows nothing of the login, so the ticket goes ahead of the call. Its own
        // answer has another id and is passed over below.
        if (!ticket.empty())
            _line->Send(
                wire::WriteRequest("ticket", direct::ShowTicket::name, ToJson(direct::ShowTicket{ticket})));
    }
    if (messageId.empty()) messageId = RandomHex(16);
    _line->Send(wire::WriteRequest(messageId, call, arguments));
    if (_server) _server->Step();

    for (auto end = std::chrono::steady_clock::now() + patience;; std::this_thread::sleep_for(100us)) {
        // Decided before reading, so what came in just before the line closed or time ran out is
        // still read. With a TestServer the step is already done, and one round is enough.
        bool isOver =
            _server || _line->GetState() == Line::State::Closed || std::chrono::steady_clock::now() > end;
        std::optional<Answer> answer;
        // Reads on after the answer is found, to collect the pushes behind it too.
        while (auto text = _line->Receive()) {
            wire::FromServer message = wire::ReadFromServer(*text).value();
            if (!message.push.empty()) pushes.emplace_back(message.push, message.pushData);
            if (message.id == messageId)
                answer = {message.result.value, message.error, message.result.scriptError};
        }
        if (answer || isOver) return answer.value_or(Answer{});
    }
}

std::string TestPlayer::ResultOf(const Answer& answer) {
    if (answer.result) return *answer.result;
    throw std::runtime_error(answer.error         ? ToJson(*answer.error)
                             : answer.scriptError ? ToJson(*answer.scriptError)
                                                  : "No answer");
}
