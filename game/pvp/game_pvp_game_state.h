#pragma once
#include <optional>
#include "core/game_state.h"

// The app's state during a duel, its search and its rematches.
class GamePVPGameState : public AsyncGameState {
public:
    // What an advert may win back after a lost duel. The main menu reads it from the previous state.
    std::optional<int> CoinsAvailableForRecovery;

    static inline std::string defaultArena;  // for a duel for which nobody chose one; the first when empty
    static bool SelectDefaultArena();        // false, with an error, when there is no such arena

    void Enter() override;

protected:
    std::vector<std::string> SceneNames() const override { return {"UIGameplayPVP", "GameplayPVP"}; }

    BOOST_DESCRIBE_CLASS(GamePVPGameState, (AsyncGameState), (), (), ())
};
