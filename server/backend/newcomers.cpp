/*
 * Counts what each household makes, separately for each `what`, and throws a Refusal once the
 * day's allowance is spent.
 */
#include "server/backend/newcomers.h"
#include "server/backend/calls.h"
#include "server/guestbook.h"

namespace {
constexpr int64_t day = 24 * 3600 * 1000;  // milliseconds
}

Newcomers::Newcomers(size_t mostInADay) : _allowance(mostInADay, day) {}

void Newcomers::Admit(const char* what, const Origin& origin, int64_t now) {
    _allowance.Tidy(now);
    // An empty household passes uncounted, as the || then skips Take.
    if (origin.household.empty() || _allowance.Take({origin.household, what}, now)) return;
    Guestbook::Note(Concat("No new ", what, " for ", origin.address, ", which has made too many today"));
    throw Refusal(Concat("No new ", what, " is made for this address today"), ErrorCode::AccountNotFound);
}
