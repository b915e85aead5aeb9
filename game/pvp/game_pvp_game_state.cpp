#include "pvp/game_pvp_game_state.h"
#include "base/register.h"
#include "config/arena_set.h"
#include "engine/scenes/resources.h"

namespace {
ArenaSet& Arenas() { return *Ref(Resources::FindAsset<ArenaSet>("ArenaSet")); }
}  // namespace

bool GamePVPGameState::SelectDefaultArena() {
    return Arenas().SelectArena(defaultArena.empty() ? Arenas().Items.at(0)->Id() : defaultArena);
}

void GamePVPGameState::Enter() {
    GameState::Enter();
    CoinsAvailableForRecovery.reset();
    if (!Arenas().SelectedArena()) SelectDefaultArena();  // every start drops the selection
}

REGISTER(GamePVPGameState);
