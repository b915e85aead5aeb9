/*
 * Reads the waves of the current level and creates their objects for the top side. In play the
 * wave with the controller's number goes onto the grid; for a picture, later waves are created as
 * objects under the grid's node, at places computed from their distance to the current wave.
 */
#include "match/states/create_wave.h"
#include "base/register.h"
#include "engine/scenes/scene.h"
#include "engine/ui/canvas.h"
#include "match/board/grid_controller.h"
#include "match/gameplay_controller.h"
#include "match/level_data.h"

namespace {
ArenaObjectModelPtr ModelOf(const LevelObjectData& data) {
    auto model = std::make_shared<ArenaObjectModel>(data.type);
    model->Value = model->MaxValue = data.health;
    // Quarter turns, shifted by a half turn: -90 gives 1, 0 gives 2 and 90 gives 3.
    model->Rotation = uint8_t((data.rotation + 180) / 90);
    return model;
}
}  // namespace

void GameplayStateCreateWave::OnEnter() {
    if (!LevelData::current) return LogError("Level data is not set");
    const std::vector<LevelWaveData>& waves = LevelData::current->Waves;
    // Waves count from 1, the list from 0. Number 0 would wrap to a huge index, which the size
    // check turns away.
    size_t wave = size_t(_controller->CurrentWave()) - 1;
    // The exchange has to stay last: it clears the flag, and must be reached only for a wave that
    // has objects.
    if (wave < waves.size() && !waves[wave].objects.empty() && !std::exchange(skipsNextWave, false))
        for (const LevelObjectData& data : waves[wave].objects)
            if (ArenaObject* created =
                    Grid()->CreateArenaObject(ModelOf(data), data.x, data.y + 1, PlayerType::Top, false))
                created->SpawnAnimation();
    NextStateAfter(0.1f);
}

// The waves to come stand above the board, all but the last, and nothing of the interface covers them.
void GameplayStateCreateWave::PrepareForHeatmap() {
    auto* controller = Scenes::FindFirst<GameplayController>();
    if (!controller || !LevelData::current) return LogError("Level data is not set");
    for (Canvas* canvas : Scenes::FindAll<Canvas>()) canvas->object->SetActive(false);
    const std::vector<LevelWaveData>& waves = LevelData::current->Waves;
    GridController* grid = controller->Grid();
    const int current = controller->CurrentWave();
    // As numbers start at 1, index current is already the wave after the present one.
    for (int wave = current; wave < int(waves.size()) - 1; ++wave)
        for (const LevelObjectData& data : waves[size_t(wave)].objects) {
            ArenaObject* created = ArenaObject::CreateArenaObject(ModelOf(data));
            if (!created) continue;
            created->SetOwner(PlayerType::Top);
            created->SetController(controller);
            created->object->SetParent(grid->object);
            // Each later wave moves up one more row: with current 2, index 2 stands at y - 1 and
            // index 3 at y - 2.
            created->object->SetLocalPosition(grid->GetWorldPosition(data.x, data.y + current - wave - 1));
            // Called last, when owner, controller, parent and place are set.
            created->OnCreated();
        }
}

REGISTER(GameplayStateCreateWave);
