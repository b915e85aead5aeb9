/*
 * Prepares the duel's state on entry: coins offered for recovery after an earlier duel are
 * dropped, an arena is selected if none is, and a leftover tutorial is closed.
 */
#include "pvp/game_pvp_game_state.h"
#include "base/register.h"
#include "config/arena_set.h"
#include "engine/scenes/resources.h"
#include "match/gameplay_controller.h"
#include "profile/tutorial_controller.h"
#include "profile/user_profile.h"
#include "profile/user_profile_settings.h"

namespace {
ArenaSet& Arenas() { return *Ref(Resources::FindAsset<ArenaSet>("ArenaSet")); }
}  // namespace

bool GamePVPGameState::SelectDefaultArena() {
    const auto& arenas = Arenas().Items;
    // The check for an empty set keeps arenas[0] from being read when there is none; SelectArena
    // then gets the empty id.
    return Arenas().SelectArena(defaultArena.empty() && !arenas.empty() ? arenas[0]->Id() : defaultArena);
}

void GamePVPGameState::Enter() {
    GameState::Enter();
    CoinsAvailableForRecovery.reset();
    if (!Arenas().SelectedArena()) SelectDefaultArena();  // every start drops the selection

    // Nobody plays the first duel twice, whatever he has left undone since.
    UserProfile* profile = UserProfile::Current();
    if (profile && profile->Settings->PVPTutorialEnded() && GameplayController::Tutorial())
        TutorialController::CompleteTutorialStep(TutorialStep::tutorial_end);
}

REGISTER(GamePVPGameState);
