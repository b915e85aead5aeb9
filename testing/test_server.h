#pragma once
#include <functional>
#include <memory>
#include <optional>
#include <string>
#include <vector>
#include "base/json.h"
#include "protocol/wire/backend_error.h"
#include "server/backend/account.h"

class Line;
class Server;
class ServerRoute;

// What can befall a message on its way.
enum class Fault {
    ErrorBefore,  // error 1123 at once; the server never saw it
    ErrorAfter,   // error 1123 at once; the server has applied it
    LostBefore,   // silence; the server never saw it
    LostAfter,    // silence; the server has applied it
    ScriptError,  // the server fails, and applies nothing
    NoSession,    // error 1074
};

// The real server in the test's process: no threads, no sockets, the clock of DateTime::UtcNow.
class TestServer {
public:
    struct Options {
        std::string dataFolder = {};     // a temporary one when empty
        std::string contentFolder = {};  // beside the program when empty
        int seed = 1;
        std::string oldestVersion = "0.0.0";
    };
    struct Received {
        std::string call, id, arguments;
    };
    static constexpr int always = -1;

    TestServer() : TestServer(Options{}) {}
    explicit TestServer(Options options);
    ~TestServer();

    // Becomes the server of BackendClient, and steps with the frames. After App::Start.
    void ServeGame();
    void Step();  // takes in what was sent, and answers it

    // The next messages of that call, or of any for "".
    void Fail(const std::string& call, Fault fault, int times = 1);
    void Delay(const std::string& call, double seconds, int times = always);                   // its answers
    void Replace(const std::string& call, const std::string& resultJson, int times = always);  // never runs
    void Refuse(const std::string& call, ErrorCode code, int times = always);                  // never runs
    void Mend();                                                               // forgets all of these
    std::function<std::optional<Fault>(const std::string& call)> chooseFault;  // asked for every message

    void Kill();     // closes all lines and takes no new ones, until Restart or the game's next start-up
    void Crash();    // the same, but it has no time to write anything
    void Restart();  // with `options` as they are now
    void CutLines();
    void CutLinesUnnoticed();       // the game's ends stay open, and swallow what it sends
    void Skip(double seconds);      // moves the server's clock ahead of the game's
    void SetClock(double seconds);  // to so much more than it should show: no time passes by it
    Options options;

    std::vector<Received> received;  // every message that was sent, also the failed ones
    int Count(const std::string& call) const;

    // Looks into the books, or changes them.
    void WithAccount(const std::string& id, const std::function<void(Account&)>& work);
    void Transact(const std::function<void(ServerTransaction&)>& work);
    std::string NewSocialToken(const std::string& name = "Ada Lovelace");  // of a new person
    UnixTime Now() const;
    std::shared_ptr<ServerRoute> Route();
    Server& Inner();

private:
    struct State;
    std::shared_ptr<State> _state;

    std::string DataFolder() const;
};

// A client without the game: each call steps the test server, or waits for a real one.
class TestPlayer {
public:
    struct Answer {
        std::optional<std::string> result;
        std::optional<BackendError> error;
        std::optional<ScriptError> scriptError;
    };
    struct WithoutLogin {};

    explicit TestPlayer(TestServer& server, std::string deviceId = {});  // a new account without a device id
    TestPlayer(TestServer& server, WithoutLogin);
    explicit TestPlayer(std::shared_ptr<ServerRoute> route, std::string deviceId = {});
    TestPlayer(std::shared_ptr<ServerRoute> route, WithoutLogin);
    TestPlayer(TestPlayer&&) noexcept;
    ~TestPlayer();

    std::string id, deviceId, ticket;
    std::vector<std::pair<std::string, std::string>> pushes;  // name and data, as of the last call

    // Throws when there is no result.
    template <class Arguments>
    typename Arguments::Response Call(const Arguments& arguments) {
        typename Arguments::Response response;
        FromJson(ResultOf(Try(arguments)), response);
        return response;
    }
    template <class Arguments>
    Answer Try(const Arguments& arguments, std::string messageId = {}) {
        return Send(Arguments::name, ToJson(arguments), std::move(messageId));
    }
    template <class Arguments>
    std::optional<ErrorCode> ErrorOf(const Arguments& arguments) {
        auto error = Try(arguments).error;
        return error ? std::optional(error->Code) : std::nullopt;
    }
    // Connects anew, and shows the ticket, when it must. The answer is empty when none came.
    Answer Send(const std::string& call, const std::string& arguments, std::string messageId = {});

private:
    TestServer* _server = nullptr;
    std::shared_ptr<ServerRoute> _route;
    std::unique_ptr<Line> _line;

    void LogIn(std::string device);
    static std::string ResultOf(const Answer& answer);
};
