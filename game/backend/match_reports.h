#pragma once
#include <functional>
#include <set>
#include <string>
#include "backend/kept.h"
#include "backend/requests/hooked_request.h"
#include "backend/untold.h"

// The reports of what the player has finished: matches, and an advert that pays him. Each is kept in the
// preferences, for its server and account, until the server has answered it: neither a dead line nor the
// program's end takes what was won, or saves what was lost. The server answers a repeat as it did the first
// time.
class MatchReports {
public:
    // How the answers to one kind of report are booked. What that has brought him is noted as untold, unless
    // it has no Reason. One that comes right after a login finds no profile yet: what is read then holds the
    // result. A constant of this type registers it.
    template <class Function>
    struct Kind {
        using Answer = typename Function::Response;
        using Book = Untold (*)(const Function&, const Answer&);
        static inline Book book = nullptr;
        explicit Kind(Book how);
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
        Keep({messageId, Function::name, ToJson(report), true});
    }
    // False when its answer has come.
    static bool Forget(const std::string& messageId);
    // A screen has told its outcome already: the answer will bring nothing new.
    static void SetTold(const std::string& messageId);

    // Sends one that is kept, and books its answer if no other one came first. Then it hands it over, or
    // none.
    template <class Function>
    static void Send(const std::string& messageId, const Function& report,
                     std::function<void(const std::optional<typename Function::Response>&)> then);

    // Sends all that is still kept but the drafts, once, and books the answers. `then` comes whatever becomes
    // of them, and at once when there are none. After a silence the server may have booked one or not, and
    // only its answer to a later try can tell.
    static void SendKept(std::function<void(bool isSettled)> then = [](bool) {});

private:
    struct Report {
        std::string MessageId, Call, Arguments;
        bool IsUntold = false;  // nor is one that an older version has kept: it told its outcome by itself
        BOOST_DESCRIBE_CLASS(Report, (), (MessageId, Call, Arguments, IsUntold), (), ())
    };
    static constexpr Kept<std::vector<Report>> list{"MatchReports"};
    using TakeAnswer = std::function<Untold(const std::string& answer)>;
    using ReadArguments = std::function<TakeAnswer(const std::string& arguments)>;  // none for damaged ones

    static std::map<std::string, ReadArguments>& Kinds();  // by the call's name
    static std::set<std::string>& Drafts();                // their ids
    static void Keep(Report report);
    static std::optional<Report> Take(const std::string& messageId);  // out of the list
    static void Settle(const std::string& messageId, const std::function<Untold()>& book);
    static void SendLate(const Report& report, std::function<void(bool isSettled)> done);
};

template <class Function>
MatchReports::Kind<Function>::Kind(Book how) {
    book = how;
    Kinds()[Function::name] = [](const std::string& arguments) -> TakeAnswer {
        Function report;
        if (!FromJson(arguments, report)) return {};
        return [report](const std::string& text) {
            Answer answer;
            if (!FromJson(text, answer)) {
                LogError("A late ", Function::name, " was answered: ", text);
                return Untold();
            }
            if (answer.Status != 0) LogError("A late ", Function::name, " was refused: ", answer.Status);
            return book(report, answer);
        };
    };
}

template <class Function>
void MatchReports::Send(const std::string& messageId, const Function& report,
                        std::function<void(const std::optional<typename Function::Response>&)> then) {
    auto request = std::make_shared<HookedRequest<Function>>(report);
    request->messageId = messageId;
    request->Call([messageId, report, then](const auto& answer) {
        if (answer) Settle(messageId, [&] { return Kind<Function>::book(report, *answer); });
        then(answer);
    });
}
