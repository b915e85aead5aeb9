/*
 * Gathers the calls and hooks that the REGISTER macros add during static initialisation, and hands
 * them out by reference. Caller makes an Account from the transaction's session, or refuses
 * without one.
 */
#include "server/backend/calls.h"
#include "server/backend/transaction.h"

namespace {
struct Registered {
    // The keys are views of Entry::name, so a name must last as long as the registry.
    std::map<std::string_view, Calls::Entry> calls;
    std::vector<Calls::NewAccountHook> newAccountHooks;
    std::vector<Calls::InfoHook> infoHooks;
};

// Built on first use, because static initialisers of different sources run in no fixed order.
Registered& Registry() {
    static Registered registered;
    return registered;
}
}  // namespace

bool Calls::Add(Entry entry) {
    // emplace keeps the first entry, and a throw during static initialisation ends the program.
    if (!Registry().calls.emplace(entry.name, entry).second)
        throw std::logic_error(Concat("Two calls are named ", entry.name));
    return true;
}

bool Calls::AddNewAccountHook(NewAccountHook hook) {
    Registry().newAccountHooks.push_back(hook);
    return true;
}

bool Calls::AddInfoHook(InfoHook hook) {
    Registry().infoHooks.push_back(hook);
    return true;
}

const std::map<std::string_view, Calls::Entry>& Calls::All() { return Registry().calls; }
const std::vector<Calls::NewAccountHook>& Calls::NewAccountHooks() { return Registry().newAccountHooks; }
const std::vector<Calls::InfoHook>& Calls::InfoHooks() { return Registry().infoHooks; }

Account Calls::Caller(ServerTransaction& transaction) {
    if (!transaction.session) throw Refusal("This call needs a valid session", ErrorCode::NoSession);
    return {transaction, transaction.session->account};
}

UnixTime Calls::Now(const ServerTransaction& transaction) { return transaction.now; }
