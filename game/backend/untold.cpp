/*
 * Keeps the notes as one stored list. Each change reads it whole and writes it back, and new notes
 * go to the end, so the front is the oldest.
 */
#include "backend/untold.h"
#include <algorithm>
#include "backend/kept.h"
#include "backend/match_reports.h"

namespace {
constexpr Kept<std::vector<Untold>> notes("Untold");

std::string IdOf(const Grant& brought) { return ToJson(brought); }
}  // namespace

void Untold::Note(Untold grant) {
    if (grant.Id.empty()) grant.Id = IdOf(grant.Brought);
    std::vector<Untold> all = notes.Read();
    all.push_back(std::move(grant));
    notes.Write(all);
}

void Untold::StrikeOut(const std::string& id) {
    std::vector<Untold> all = notes.Read();
    auto told = std::ranges::find(all, id, &Untold::Id);
    if (told == all.end()) return MatchReports::SetTold(id);  // its answer is still to come
    all.erase(told);
    notes.Write(all);
}

// Builds the id with no trophies and no chest, so it finds only notes that brought neither.
void Untold::StrikeOut(const ChestReward& shown) { StrikeOut(IdOf({shown})); }

std::optional<Untold> Untold::Oldest() {
    const std::vector<Untold> all = notes.Read();
    return all.empty() ? std::nullopt : std::optional(all.front());
}
