#include "pvp/game_pvp_game_state.h"
#include "base/register.h"
#include "config/arena_set.h"
#include "engine/scenes/resources.h"

void GamePVPGameState::Enter() {
    GameState::Enter();
    CoinsAvailableForRecovery.reset();

    // Every start fills the arena set anew, which drops its selection.
    auto* arenas = Resources::FindAsset<ArenaSet>("ArenaSet");
    if (arenas->SelectedArena() || arenas->Items.empty()) return;
    if (defaultArena.empty() || !arenas->SelectArena(defaultArena))
        arenas->SelectArena(arenas->Items[0]->Id());
}

REGISTER(GamePVPGameState);
