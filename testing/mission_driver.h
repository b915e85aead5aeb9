#pragma once
#include <memory>
#include <string>

class GameplayControllerPVE;
class PlayerController;
struct LevelData;

// A player in the missions of the whole game, beside GameDriver.
struct MissionDriver {
    static void Offer(int level);  // from the main menu, as the map does
    // Starts it, and waits for its booster popup. With a level of one's own, that is played in its place.
    static void Enter(int level, std::shared_ptr<LevelData> instead = nullptr);

    static void WinEasily(int level);  // with one star, in one shot; he has not claimed it yet

    static GameplayControllerPVE* Mission();  // none outside of one
    static PlayerController* Player();
    static bool CanShoot();
    static std::string BoardFault();  // what is wrong with the board's books; empty when nothing is
};
