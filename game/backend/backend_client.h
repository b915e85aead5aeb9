#pragma once
#include <functional>
#include <memory>
#include <optional>
#include <string>
#include <vector>
#include "base/event.h"
#include "base/json.h"
#include "protocol/wire/messages.h"

class ServerRoute;

using CallResult = wire::Result;

// The game's end of the backend: one connection, the session, and the sends that wait for an answer. Main
// thread only. Every answer comes in a later frame, and none once a reload has begun.
class BackendClient {
public:
    using ErrorHandler = std::function<void(const BackendError&)>;

    // A request has given up: time for the lost-connection popup. With the id of its message, or with none
    // when only a reload can help.
    static inline Event<const std::string&> onConnectionLost;
    // The id; somebody may have given up the message before.
    static inline Event<const std::string&> onAnswer;
    static inline Event<> onWrongServer;     // another one answers at the address; once until the next reload
    static inline Event<> onSessionExpired;  // a request ended with 1074: time for a reload
    static inline Event<const std::string&, const std::string&> onPush;  // its name, and its data as JSON

    // Which server it is (backend/line/server_route.h). Forgets the session and what is pending. Without a
    // route every send fails.
    static void SetRoute(std::shared_ptr<ServerRoute> route);
    static ServerRoute* Route();
    // Letters and digits that stand for the server in the names of files and keys: caches, device id and
    // login switches are kept under it.
    static std::string ServerKey();
    static std::string AccountId();  // of the last login, until ForgetPending; empty before one
    // What the game has read may no longer be true: the server has started anew since the login, or somebody
    // has logged in to the account elsewhere. Until ForgetPending. The chat or a room may hear of it first.
    static bool IsOutdated();
    static void SetOutdated();
    // The player was last on another machine, and this one must not take him from there by itself.
    static bool IsPlayerElsewhere();
    static void SetPlayerElsewhere(bool isElsewhere);
    // Asks the server without a login, which would take him from there. Nothing comes when it doesn't answer.
    static void FindPlayer(std::function<void(bool isHere)> answer);

    // The first thing of every start-up: starts the local server, if that is the one and it doesn't run.
    static void BeginStartUp();
    // When the root goes: drops the session and all handlers. What was already sent still leaves.
    static void ForgetPending();

    // A direct call (protocol/functions): one send, then one of the handlers. Either may be none.
    //     BackendClient::Call(direct::GetTime{}, [](const direct::GetTime::Response& answer) { ... },
    //     onError);
    template <class Arguments>
    static void Call(const Arguments& arguments,
                     std::function<void(const typename Arguments::Response&)> onResult,
                     ErrorHandler onError) {
        auto read = [onResult = std::move(onResult)](const std::string& value) {
            typename Arguments::Response response;
            if (!FromJson(value, response)) return false;
            if (onResult) onResult(response);
            return true;
        };
        CallDirectly(Arguments::name, ToJson(arguments), std::move(read), std::move(onError));
    }

    // One send. The server applies a call once, however often its id comes.
    static void Send(const std::string& id, const std::string& call, const std::string& arguments,
                     std::function<void(const CallResult&)> onResult, ErrorHandler onError);
    static std::string NewId();
    static size_t PendingCount();  // without pings: on a slow line one is always under way

private:
    static void CallDirectly(const std::string& call, const std::string& arguments,
                             std::function<bool(const std::string&)> read, ErrorHandler onError);
};

class PlayFabCalls {
public:
    static void OnPlayFabCallbackError(const BackendError& error);  // only logs it
};
