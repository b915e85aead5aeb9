#pragma once
#include <functional>

class GameplayControllerPVP;

// A player in the duels of the whole game, beside GameDriver.
class DuelDriver {
public:
    static GameplayControllerPVP* Duel();  // none outside of one
    static bool CanShoot();
    // Does what the screen asks for: the skill when the hand points at it, else a shot by the slider.
    void PlayUntil(const std::function<bool()>& isSo, double seconds = 300);

private:
    size_t _shots = 0;
};
