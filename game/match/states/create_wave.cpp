#include "match/states/create_wave.h"
#include "engine/register.h"
#include "match/gameplay_controller.h"
#include "match/grid_controller.h"
#include "pve/level_data.h"

void GameplayStateCreateWave::OnEnter() {
    if (!LevelData::current) return LogError("Level data is not set");
    const std::vector<LevelWaveData>& waves = LevelData::current->Waves;
    size_t wave = size_t(_controller->CurrentWave()) - 1;
    if (wave < waves.size())
        for (const LevelObjectData& data : waves[wave].objects) {
            auto model = std::make_shared<ArenaObjectModel>(data.type);
            model->Value = model->MaxValue = data.health;
            model->Rotation = uint8_t((data.rotation + 180) / 90);
            if (ArenaObject* created =
                    Grid()->CreateArenaObject(model, data.x, data.y + 1, PlayerType::Top, false))
                created->SpawnAnimation();
        }
    NextStateAfter(0.1f);
}

REGISTER(GameplayStateCreateWave);
