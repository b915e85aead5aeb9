#pragma once
#include <functional>
#include <stdexcept>
#include "base/register.h"
#include "protocol/wire/backend_error.h"
#include "server/backend/account.h"

// A cloud function or direct call is a plain function. Its record (protocol/functions) gives its name:
//
//     cloud::BuyBalls::Response BuyBalls(Account& account, const cloud::BuyBalls& call, UnixTime now) {
//         if (!account.Spend(CurrencyCode::Bucks, price)) return {.Status = 2};
//         ...
//     }
//     REGISTER_CALL(BuyBalls);
//
// - The arguments have been read strictly: all are there and of their types.
//   No text is above 4 KB and no list above 256 entries.
//   Their ranges are the function's to check.
// - It runs in a transaction of its own. All that it wrote is undone when it answers a Status other than 0,
//   throws a Refusal (the way of direct calls), or throws anything else (a script error).
// - Its answer is stored, and a repeat of the message gets that.
//   After a script error, or a Refusal with the code ServerFailed, a repeat runs again.
//   REGISTER_CALL(GetStoreItems, Repeat::RunsAgain) is for calls that only read, and for answers that hold
//   a secret.
// - The few that need no session, or the session itself, take (ServerTransaction&, const Call&) instead.
#define REGISTER_CALL(...) \
    [[maybe_unused]] static const bool REGISTER_NAME(call, __COUNTER__) = Calls::Add(__VA_ARGS__)

// void Fill(Account&, UnixTime now): what a new account holds. Part of the login that creates it.
#define REGISTER_NEW_ACCOUNT(Fill) \
    [[maybe_unused]] static const bool REGISTER_NAME(newAccount, __COUNTER__) = Calls::AddNewAccountHook(Fill)

// void Add(Account&, CombinedInfo&, UnixTime now): amends the combined info, which holds what is stored.
#define REGISTER_COMBINED_INFO(Add) \
    [[maybe_unused]] static const bool REGISTER_NAME(combinedInfo, __COUNTER__) = Calls::AddInfoHook(Add)

struct Refusal : std::runtime_error {
    ErrorCode code;
    explicit Refusal(const std::string& message, ErrorCode code = ErrorCode::InvalidArguments)
        : runtime_error(message), code(code) {}
};

enum class Repeat { GetsStoredAnswer, RunsAgain };

namespace Calls {
struct Outcome {
    std::string result;  // JSON
    bool isRefused;
};

struct Entry {
    const char* name;
    Type::Getter arguments;
    Repeat repeat;
    std::function<Outcome(ServerTransaction&, const void* arguments)> run;
};

bool Add(Entry entry);
const std::map<std::string_view, Entry>& All();

using NewAccountHook = void (*)(Account&, UnixTime);
using InfoHook = void (*)(Account&, CombinedInfo&, UnixTime);
bool AddNewAccountHook(NewAccountHook hook);
bool AddInfoHook(InfoHook hook);
const std::vector<NewAccountHook>& NewAccountHooks();
const std::vector<InfoHook>& InfoHooks();

Account Caller(ServerTransaction& transaction);  // throws the Refusal 1074 without a session
UnixTime Now(const ServerTransaction& transaction);

template <class Response>
Outcome OutcomeOf(const Response& response) {
    if constexpr (requires { response.Status != 0; })
        return {ToJson(response), response.Status != 0};
    else
        return {ToJson(response), false};
}

template <class Call>
bool Add(typename Call::Response (*function)(Account&, const Call&, UnixTime),
         Repeat repeat = Repeat::GetsStoredAnswer) {
    return Add(
        {Call::name, &TypeOf<Call>, repeat, [function](ServerTransaction& transaction, const void* call) {
             Account account = Caller(transaction);
             return OutcomeOf(function(account, *static_cast<const Call*>(call), Now(transaction)));
         }});
}

template <class Call>
bool Add(typename Call::Response (*function)(ServerTransaction&, const Call&), Repeat repeat) {
    return Add(
        {Call::name, &TypeOf<Call>, repeat, [function](ServerTransaction& transaction, const void* call) {
             return OutcomeOf(function(transaction, *static_cast<const Call*>(call)));
         }});
}
}  // namespace Calls
