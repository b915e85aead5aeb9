/*
 * Turns an arena's weight texts into lists once, at construction, and works out its sudden-death
 * drops and text key.
 */
#include "config/arena.h"
#include <algorithm>
#include <boost/algorithm/string.hpp>
#include "base/log.h"
#include "base/parse_number.h"
#include "base/string_extensions.h"
#include "core/extensions/utils.h"

namespace {
// A choice that can't be read is left out: the arena stays playable with the others.
std::vector<RandomizerWeightExtended> ParseWeights(const std::string& arenaId, const std::string& text) {
    std::vector<RandomizerWeightExtended> weights;
    if (text.empty()) return weights;
    // For example, "1|2:35" gives the kinds 1 and 2 together a weight of 0.35, if both are object
    // types.
    for (const std::string& choice : SplitToList(text, ',')) {
        auto pieces = SplitToList(choice, ':');
        auto percent = ParseNumber<double>(pieces.back());
        RandomizerWeightExtended weight;
        for (const std::string& element : SplitToList(pieces.front(), '|'))
            if (auto kind = ParseNumber<int>(element); kind && IsObjectType(*kind))
                weight.BoardElements.push_back(ObjectType(*kind));
            else
                percent.reset();
        // A choice without a colon has one piece, which is front and back at once, so the count
        // must be tested too.
        if (pieces.size() != 2 || !percent) {
            LogError("Arena ", arenaId, " has a weight that can't be read: \"", choice, "\"");
            continue;
        }
        weight.Weight = *percent * 0.01;
        weights.push_back(std::move(weight));
    }
    return weights;
}
}  // namespace

// The weights are parsed from _arenaData, so the class must declare that member before them.
Arena::Arena(ArenaData data)
    : _arenaData(std::move(data)),
      _bricksWeights(ParseWeights(Id(), _arenaData.BricksWeightsData)),
      _bonusesWeights(ParseWeights(Id(), _arenaData.BonusesWeightsData)),
      _hashCode(Utils::GetHashString(Utils::ComputeHash(Id()))) {}

// Two player-turns share an entry.
int Arena::SuddenDeathHealthDrop(int turn) const {
    const std::vector<int>& drops = SuddenDeathHealthDrop();
    // With 10 base turns, turns 11 and 12 give 0 and 1 and so entry 0, turns 13 and 14 entry 1.
    // Past the end the last entry stays.
    const int turnsBefore = turn - BaseGameplayMaxTurns() - 1;  // of sudden death
    if (drops.empty() || turnsBefore < 0) return 0;
    return drops[std::min(size_t(turnsBefore) / 2, drops.size() - 1)];
}

// For example, "arena_1" becomes "PVP_ARENASELECT_ARENA1_TITLE".
std::string Arena::GetLocKey(std::string_view arenaId) {
    std::string id(arenaId);
    boost::erase_all(id, "_");
    return "PVP_ARENASELECT_" + boost::to_upper_copy(id) + "_TITLE";
}

std::string Arena::ToString() const { return Concat(Id(), " - Entry Fee: ", EntryFee(), " SC"); }
