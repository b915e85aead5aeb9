/*
 * Measures each stay in the background and reloads the game for a logged-in player after more than
 * longestPause.
 */
#include "app/pause_manager.h"
#include <cmath>
#include "base/register.h"
#include "core/game_state_manager.h"
#include "profile/user_profile.h"

namespace {
constexpr double longestPause = 60;  // seconds
}

double PauseManager::LastPauseTime() const { return std::abs((_pauseEnd - _pauseStart).TotalSeconds()); }

void PauseManager::OnPause(bool isPaused) {
    if (isPaused) {
        _pauseStart = DateTime::UtcNow();
        return;
    }
    _pauseEnd = DateTime::UtcNow();
    LogInfo("Pause time: ", LastPauseTime());
    // Exactly 60 seconds still passes, 61 reloads.
    if (!UserProfile::IsLoggedIn || LastPauseTime() <= longestPause) return;
    LogWarning("Pause time: ", LastPauseTime(), " exceeded max pause time!");
    GameStateManager::ReloadGame();
    // Brings LastPauseTime back to about zero, so the same pause isn't counted twice.
    ResetPauseTime();
}

REGISTER(PauseManager);
