#pragma once
#include <memory>
#include "config/arena.h"
#include "core/collections/runtime_set.h"

using ArenaPointer = std::shared_ptr<const Arena>;  // a duel keeps its arena when the set is filled anew

// The arenas that are open, and the one chosen for the next duel.
class ArenaSet : public RuntimeSetWithDictionary<std::string, ArenaPointer> {
public:
    void OnEnable() override;  // begins with the arenas that came with the game
    void Fill(const ArenaConfigs& configs);

    ArenaPointer SelectedArena() const { return _selectedArena; }  // none after the set was filled
    // False for an unknown arena, as another player may name one: the selection then stays as it is.
    bool SelectArena(std::string_view arenaId);

    // The highest one that so many trophies open, or none.
    ArenaPointer GetAffordableArena(int trophiesCount) const;
    int GetAffordableArenaTier(int trophiesCount) const;  // 1 without one
    // From this arena down to the cheaper ones, the first whose fee can be paid.
    ArenaPointer GetAffordableArena(std::string_view arenaId, int softCurrency) const;

    void Clear() override;
    std::string GetKey(const ArenaPointer& arena) const override { return arena->Id(); }

private:
    ArenaPointer _selectedArena;

    BOOST_DESCRIBE_CLASS(ArenaSet, (Asset), (), (), ())
};
