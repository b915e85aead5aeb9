#pragma once
#include <functional>
#include <set>
#include <string>
#include "backend/backend_client.h"
#include "base/json.h"
#include "base/log.h"

// The reports of finished matches. Each is kept in the preferences, for its server and account, until the
// server has answered it: neither a dead line nor the program's end takes what was won, or saves what was
// lost. The server answers a repeat as it did the first time.
class MatchReports {
public:
    // How the answers to one kind of report are booked. One that comes right after a login finds no profile
    // yet: what is read then holds the result. A constant of this type registers it.
    template <class Function>
    struct Kind {
        using Answer = typename Function::Response;
        explicit Kind(void (*book)(const Function&, const Answer&));
    };

    // The report of a match that is still played. It is kept like the others, for the program may end at any
    // moment, but only its match may send it while this lives.
    struct Draft {
        const std::string id = BackendClient::NewId();
        Draft() { Drafts().insert(id); }
        Draft(const Draft&) = delete;
        ~Draft() { Drafts().erase(id); }
    };

    // Before the request of this message id is sent, which may be much later. A later one of the id replaces
    // it.
    template <class Function>
    static void Keep(const std::string& messageId, const Function& report) {
        Keep({messageId, Function::name, ToJson(report)});
    }
    // When the answer has come. False when another one came first, and is booked.
    static bool Forget(const std::string& messageId);

    // Sends all that is still kept but the drafts, once, and books the answers. It tells the player nothing.
    // `then` comes whatever becomes of them, and at once when there are none. After a silence the server may
    // have booked one or not, and only its answer to a later try can tell.
    static void SendKept(std::function<void(bool isSettled)> then = [](bool) {});

private:
    struct Report {
        std::string MessageId, Call, Arguments;
        BOOST_DESCRIBE_CLASS(Report, (), (MessageId, Call, Arguments), (), ())
    };
    using TakeAnswer = std::function<void(const std::string& answer)>;
    using ReadArguments = std::function<TakeAnswer(const std::string& arguments)>;  // none for damaged ones

    static std::map<std::string, ReadArguments>& Kinds();  // by the call's name
    static std::set<std::string>& Drafts();                // their ids
    static std::string Key();
    static std::vector<Report> Read();
    static void Write(const std::vector<Report>& reports);
    static void Keep(Report report);
    static void Send(const Report& report, std::function<void(bool isSettled)> done);
};

template <class Function>
MatchReports::Kind<Function>::Kind(void (*book)(const Function&, const Answer&)) {
    Kinds()[Function::name] = [book](const std::string& arguments) -> TakeAnswer {
        Function report;
        if (!FromJson(arguments, report)) return {};
        return [book, report](const std::string& text) {
            Answer answer;
            if (!FromJson(text, answer)) return LogError("A late ", Function::name, " was answered: ", text);
            if (answer.Status != 0) LogError("A late ", Function::name, " was refused: ", answer.Status);
            book(report, answer);
        };
    };
}
