/*
 * Keeps grants in memory, in order of arrival, until the account they belong to takes them.
 */
#include "profile/untold.h"
#include <algorithm>
#include <vector>
#include "backend/backend_client.h"

namespace {
std::vector<std::pair<std::string, Untold>> all;  // by the account's id
}

void Untold::Add(Untold grant) { all.emplace_back(BackendClient::AccountId(), std::move(grant)); }

std::optional<Untold> Untold::Take() {
    // Entries go to the back, so the first match is this account's oldest.
    auto own = std::ranges::find(all, BackendClient::AccountId(), &std::pair<std::string, Untold>::first);
    if (own == all.end()) return {};
    Untold grant = std::move(own->second);
    all.erase(own);
    return grant;
}
