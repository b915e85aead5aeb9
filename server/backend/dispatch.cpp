/*
 * Takes one message from its JSON text to the answer that goes back. Dispatch reads the envelope,
 * Answer finds the call, looks for a stored answer and reads the arguments, and Run executes the
 * call inside a savepoint. The transaction carries the session and the tidings along, and Run puts
 * them back together with the database when a call fails. Wrong arguments are answered but not
 * stored, so a corrected message may use the same id.
 */
#include "server/backend/dispatch.h"
#include <boost/json/parse.hpp>
#include "base/log.h"
#include "protocol/wire/messages.h"
#include "server/backend/calls.h"
#include "server/backend/transaction.h"
#include "server/storage/schema.h"
#include "server/strict_json.h"

namespace json = boost::json;

REGISTER_TABLES("answers", R"(
    CREATE TABLE answers (
        account INTEGER NOT NULL REFERENCES accounts,
        number INTEGER NOT NULL, -- counts the account's answers
        id TEXT NOT NULL,
        call TEXT NOT NULL,
        answer TEXT NOT NULL,
        UNIQUE (account, number),
        UNIQUE (account, id)
    ) STRICT;
)");

namespace {
constexpr size_t longestCall = 64;  // bytes of an id, or of a call's name
constexpr int answersPerAccount = 200;

struct Request {
    std::string_view id, call;
    const json::value* arguments;

    std::string Error(ErrorCode code, std::string message,
                      std::map<std::string, std::string> details = {}) const {
        BackendError error = BackendError::Of(std::string(call), code, std::move(message));
        error.Details = std::move(details);
        return wire::WriteAnswer(id, error);
    }
};

// The view points into the parsed JSON and lasts only as long as that. An absent, non-text or
// overlong member comes back empty, which for the id makes Dispatch drop the message without an
// answer.
std::string_view NameIn(const json::object& envelope, std::string_view member) {
    const json::value* value = envelope.if_contains(member);
    if (!value || !value->is_string() || value->get_string().size() > longestCall) return {};
    return value->get_string();
}

// The id alone doesn't earn the stored answer: the call must match as well, or a reused id would
// get the answer to something else.
std::optional<std::string> StoredAnswer(Database& db, int64_t account, const Request& request) {
    Rows rows =
        db.Query("SELECT call, answer FROM answers WHERE account = ? AND id = ?", account, request.id);
    if (!rows.Next()) return {};
    if (rows.Text(0) == request.call) return rows.Text(1);
    return request.Error(ErrorCode::InvalidArguments, "This id belongs to another call");
}

// What a call does stands only if it succeeds: in the database, to the connection's session, and to others.
std::string Run(ServerTransaction& transaction, const Calls::Entry& call, const Request& request,
                const void* arguments) {
    Database& db = transaction.db;
    // The copy from before the call. A login replaces transaction.session, while undo and store
    // both need the old one: without a session at the start nothing is stored.
    const std::optional<Session> session = transaction.session;
    auto undo = [&] {
        // ROLLBACK TO leaves the savepoint open, so an answer stored after undo is kept by the
        // RELEASE below. The logs aren't reset, and go out with a refused outcome.
        db.Run("ROLLBACK TO call");
        transaction.session = session;
        transaction.tidings = {};
    };

    std::string answer;
    auto store = [&] {
        if (session && call.repeat == Repeat::GetsStoredAnswer)
            StoreAnswer(db, session->account, request.id, request.call, answer);
    };
    db.Run("SAVEPOINT call");
    // The outer try also catches what store throws from the Refusal handler, such as an id already
    // taken.
    try {
        try {
            Calls::Outcome outcome = call.run(transaction, arguments);
            if (outcome.isRefused) undo();
            answer = wire::WriteAnswer(request.id, {std::move(outcome.result), {}, transaction.logs});
            store();
        } catch (const Refusal& refusal) {
            undo();
            answer = request.Error(refusal.code, *refusal.what() ? refusal.what() : "Refused");
            if (refusal.code != ErrorCode::ServerFailed) store();
        }
    } catch (const std::exception& error) {
        LogError(call.name, " failed: ", error.what());
        undo();
        answer = ScriptErrorAnswer(request.id, error.what());
    }
    db.Run("RELEASE call");
    return answer;
}

std::string Answer(ServerTransaction& transaction, const Request& request) {
    auto found = Calls::All().find(request.call);
    if (found == Calls::All().end())
        return request.Error(ErrorCode::InvalidArguments, "There is no such call");
    const Calls::Entry& call = found->second;

    // Comes before the arguments are read, so a repeat is answered without checking or running
    // anything.
    if (transaction.session)
        if (auto stored = StoredAnswer(transaction.db, transaction.session->account, request)) return *stored;

    const Type& type = call.arguments();
    // The argument type is known only at run time, so its own destroy frees the object, on the
    // early returns too.
    std::unique_ptr<void, void (*)(void*)> arguments(type.create(), type.destroy);
    if (!request.arguments) return request.Error(ErrorCode::InvalidArguments, "The arguments are missing");
    if (auto misfit = ReadStrictly(*request.arguments, type, arguments.get(), Strictness::Arguments))
        return request.Error(ErrorCode::InvalidArguments, "Wrong arguments", {{misfit->place, misfit->what}});
    return Run(transaction, call, request, arguments.get());
}
}  // namespace

std::optional<Dispatched> Dispatch(ServerTransaction& transaction, std::string_view message) {
    boost::system::error_code problem;
    json::value parsed = json::parse(message, problem);
    if (problem || !parsed.is_object()) return {};
    const json::object& envelope = parsed.get_object();
    Request request{NameIn(envelope, "id"), NameIn(envelope, "call"), envelope.if_contains("args")};
    if (request.id.empty()) return {};
    return Dispatched{std::string(request.id), Answer(transaction, request)};
}

void StoreAnswer(Database& db, int64_t account, std::string_view id, std::string_view call,
                 std::string_view answer) {
    if (id.empty() || id.size() > longestCall) throw Refusal("No message has such an id");
    if (db.Number("SELECT 1 FROM answers WHERE account = ? AND id = ?", account, id))
        throw Refusal("This id belongs to another call");
    // With 200 answers kept, number 201 deletes number 1 and leaves 2 to 201. An account's first
    // answer gets 1, as there is no maximum yet.
    int64_t number = db.Number("SELECT max(number) FROM answers WHERE account = ?", account).value_or(0) + 1;
    db.Run("INSERT INTO answers VALUES (?, ?, ?, ?, ?)", account, number, id, call, answer);
    db.Run("DELETE FROM answers WHERE account = ? AND number <= ?", account, number - answersPerAccount);
}

std::string ScriptErrorAnswer(std::string_view id, std::string what) {
    return wire::WriteAnswer(id, wire::Result{{}, ScriptError{"ServerFailed", std::move(what), ""}, {}});
}
