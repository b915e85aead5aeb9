/*
 * Starts, plays and inspects campaign missions inside the running game. The mission's popup is
 * opened straight from the campaign's data, and taps lead on from there. Mission looks up the
 * controller of the loaded match scene, and the other questions about the player and the board
 * build on it.
 */
#include "testing/mission_driver.h"
#include <set>
#include "core/game_state_manager.h"
#include "engine/scenes/resources.h"
#include "engine/scenes/scene.h"
#include "match/aiming/shoot_handler.h"
#include "match/board/grid_controller.h"
#include "match/level_data.h"
#include "match/objects/brick.h"
#include "match/player_controller.h"
#include "pve/gameplay_controller_pve.h"
#include "pve/pve_data.h"
#include "screens/mission/start_mission_popup.h"
#include "testing/game_driver.h"

void MissionDriver::Offer(int level) {
    auto* campaign = Resources::FindAsset<PVEData>("PVEData");
    campaign->SelectedLevel = level;
    auto offer = std::make_shared<UIStartMissionPopupDM>();
    offer->FilePath = campaign->GetLevelIdByLevel(level);
    offer->LevelId = level;
    offer->Difficulty = campaign->GetDifficultyForLevel(level);
    UIPopupGroup::Open(offer);
}

// The level is put in its place at every change of state until the booster popup can be tapped.
// The handler refers to this call's own argument, so it hangs on a listener that ends with the
// call.
void MissionDriver::Enter(int level, std::shared_ptr<LevelData> instead) {
    Referable listener;
    GameStateManager::Instance()->onStateChange.Add(&listener, [&](GameStateType, GameStateType) {
        if (instead) LevelData::current = instead;
    });
    Offer(level);
    GameDriver::Tap("StartMission/Window/Content/Buttons/Play");
    GameDriver::WaitUntil([] { return GameDriver::CanTap("Boosters/Window/Content/Play"); },
                          "the booster popup");
}

void MissionDriver::WinEasily(int level) {
    const LevelWaveData wave{{{ObjectType::Brick, 4, 1, 1}}};  // above the launcher
    Enter(level, std::make_shared<LevelData>(LevelData{{wave}, 5, {0, 5000, 9000}}));
    GameDriver::Tap("Boosters/Window/Content/Play");
    GameDriver::WaitUntil(CanShoot, "the shot");
    // An angle of 0 goes straight up from the launcher into the brick's column.
    Player()->shootHandler->MakeLocalShoot(0);
    GameDriver::WaitFor("Mission complete!");
}

// Looks at the scene's root objects alone, not at their children.
GameplayControllerPVE* MissionDriver::Mission() {
    Scene* scene = Scenes::Find("GameplayPVE");
    if (scene)
        for (Object* root : scene->Roots())
            if (auto* mission = root->Get<GameplayControllerPVE>()) return mission;
    return nullptr;
}

PlayerController* MissionDriver::Player() { return Mission() ? Mission()->CurrentPlayer() : nullptr; }

// May be polled while a mission loads or ends: without a mission or a player it is false.
bool MissionDriver::CanShoot() {
    PlayerController* player = Player();
    return player && player->HasTurn() && player->shootHandler->IsEnabled() &&
           player->shootHandler->Status() == ShootState::CanShoot;
}

// Needs a running mission. Checks first that each cell's object belongs there, then that each
// object shown has a cell, and tells the first fault it meets.
std::string MissionDriver::BoardFault() {
    GridController* grid = Mission()->Grid();
    std::set<ArenaObject*> placed;
    for (const auto& cell : grid->Cells()) {
        ArenaObject* standing = cell->ArenaObject();
        if (!standing) continue;
        const std::string where = Concat(" in ", cell->X(), ", ", cell->Y());
        // A failed insert means that an earlier cell holds the same object.
        if (!placed.insert(standing).second || standing->Cell() != cell.get())
            return "an object of another cell" + where;
        if (standing->IsDestroyed() || !standing->object->IsActive()) return "a destroyed object" + where;
        // Counts between shots alone, since a brick may stand at zero for a while as a shot runs
        // its course.
        if (auto* brick = dynamic_cast<Brick*>(standing); brick && brick->Life() <= 0 && CanShoot())
            return "a brick without life" + where;
    }
    for (ArenaObject* shown : grid->FindAllInChildren<ArenaObject>())
        if (!placed.contains(shown)) return "an object without a cell: " + shown->object->name;
    return "";
}
