#pragma once
#include <vector>
#include "base/math/vector.h"
#include "base/ref.h"
#include "match/objects/arena_object_model.h"
#include "match/player_type.h"

class GameplayControllerPVE;

// A mission as it stood before a shot, so that the shot can be taken back.
class LevelSnapshot {
public:
    explicit LevelSnapshot(GameplayControllerPVE* mission);

    void Save();
    void Load();  // and the shot begins again

private:
    struct SnapshotObjectData {
        ArenaObjectModel model;  // with its place
        PlayerType Owner;
    };
    Ref<GameplayControllerPVE> _gameplayController;
    int _balls = 0, _extraBalls = 0, _score = 0, _rank = 0;
    Vector3 _shootPosition;
    std::vector<SnapshotObjectData> _objects;
};
