/*
 * Plays duels through the screen, as a player would. PlayUntil checks its condition about every
 * 0.1 seconds, and between checks taps the skill when asked to and drags the slider's knob when
 * the local player may shoot.
 */
#include "testing/duel_driver.h"
#include "engine/app/time.h"
#include "engine/scenes/scene.h"
#include "match/aiming/shoot_handler.h"
#include "match/player_controller.h"
#include "pvp/gameplay_controller_pvp.h"
#include "testing/game_driver.h"

namespace {
constexpr float pulls[] = {45, -60, 80, -30, 110, -95};  // pixels
constexpr const char* knob = "Slider/Area/Knob";
}  // namespace

GameplayControllerPVP* DuelDriver::Duel() { return Scenes::FindFirst<GameplayControllerPVP>(); }

bool DuelDriver::CanShoot() {
    PlayerController* player = Duel() ? Duel()->LocalPlayerController() : nullptr;
    return player && player->HasTurn() && player->shootHandler->Status() == ShootState::CanShoot;
}

void DuelDriver::PlayUntil(const std::function<bool()>& isSo, double seconds) {
    for (double end = Time::SinceStart() + seconds; !isSo(); GameDriver::Wait(0.1)) {
        // With 0 seconds WaitUntil grants one more frame, then throws with the texts on screen.
        if (Time::SinceStart() > end) GameDriver::WaitUntil(isSo, "the duel to get on", 0);
        if (GameDriver::Sees("Skill/Hand")) GameDriver::Tap("Player/Skill");
        if (!CanShoot() || !GameDriver::CanTap(knob)) continue;
        GameDriver::Wait(0.5);
        if (!GameDriver::CanTap(knob)) continue;  // the duel has ended meanwhile
        Vector2 place = GameDriver::PlaceOf(GameDriver::Find(knob));
        // The pulls take turns, so the seventh shot is again 45 pixels to the right.
        GameDriver::Drag(place, place + Vector2{pulls[_shots++ % std::size(pulls)], 0});
    }
}
