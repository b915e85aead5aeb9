/*
 * Keeps the enabled arenas as shared constant objects under their ids, and answers which one is
 * selected or within a player's means. Filling empties both the set and the selection first, so an
 * arena has to be selected again after each fill. Pointers handed out earlier stay valid, because
 * their holders share ownership.
 */
#include "config/arena_set.h"
#include "base/register.h"
#include "config/init_data.h"
#include "engine/scenes/resources.h"

void ArenaSet::OnEnable() {
    if (auto* initData = Resources::FindAsset<InitData>("InitData")) Fill(initData->ArenaConfig);
}

void ArenaSet::Fill(const ArenaConfigs& configs) {
    Clear();
    for (const ArenaData& data : configs.ArenaData)
        if (data.IsEnabled) Add(std::make_shared<const Arena>(data));
}

bool ArenaSet::SelectArena(std::string_view arenaId) {
    auto found = ItemDictionary.find(arenaId);
    if (found == ItemDictionary.end()) {
        LogError("There is no arena \"", arenaId, "\" to select");
        return false;
    }
    _selectedArena = found->second;
    return true;
}

// With arenas that open at 0, 100 and 300 trophies, 250 trophies give the one at 100.
ArenaPointer ArenaSet::GetAffordableArena(int trophiesCount) const {
    ArenaPointer best;  // the first of equal ones
    for (const ArenaPointer& arena : Items)
        if (arena->UnlockAtRating() <= trophiesCount &&
            (!best || arena->UnlockAtRating() > best->UnlockAtRating()))
            best = arena;
    return best;
}

int ArenaSet::GetAffordableArenaTier(int trophiesCount) const {
    ArenaPointer arena = GetAffordableArena(trophiesCount);
    return arena ? arena->Tier() : 1;
}

ArenaPointer ArenaSet::GetAffordableArena(std::string_view arenaId, int softCurrency) const {
    // Sorted as a copy, so that the order of the set itself stays.
    auto arenas = Items;
    std::stable_sort(arenas.begin(), arenas.end(), [](const ArenaPointer& a, const ArenaPointer& b) {
        return a->EntryFee() > b->EntryFee();
    });
    auto at = std::find_if(arenas.begin(), arenas.end(), [&](auto& arena) { return arena->Id() == arenaId; });
    // The search goes on from the named arena, so dearer ones are out of reach: with fees of 500,
    // 200 and 50, starting at 200 with a purse of 100 gives the one for 50. For an unknown id it
    // starts at the end and finds none.
    at = std::find_if(at, arenas.end(), [&](auto& arena) { return arena->EntryFee() <= softCurrency; });
    return at == arenas.end() ? nullptr : *at;
}

void ArenaSet::Clear() {
    RuntimeSetWithDictionary::Clear();
    _selectedArena = nullptr;
}

REGISTER(ArenaSet);
