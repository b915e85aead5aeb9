#pragma once
#include <vector>
#include "config/arena_set.h"
#include "match/gameplay_state.h"
#include "protocol/config/object_type.h"

// Draws the kinds of the next rows of bricks. Both sides of a duel make the same draws in the same order.
class GameplayStateGenerateObjects : public GameplayState {
public:
    int TurnsWithoutShootingBricks = 0;  // rows; nothing resets them but their kind
    int TurnsWithoutKnightBricks = 0;
    int TurnsWithoutTankBricks = 0;

    void OnInitialize() override;
    void OnEnter() override;
    void OnExit() override {}

    const std::vector<ObjectType>& GetRow(int index) const { return _currentRows[index]; }
    void Regenerate();

    // As snapshots carry them. Lists of a wrong length or with unknown kinds are refused.
    std::vector<std::vector<int>> GetObjectTypes() const;
    std::vector<std::vector<int>> GetObjectTypesCurrent() const;
    bool ArePossible(const std::vector<std::vector<int>>& list) const;
    bool SetObjectTypes(const std::vector<std::vector<int>>& list);
    bool SetObjectTypesCurrent(const std::vector<std::vector<int>>& list);

private:
    int _spawnTurns = 2;  // rows for each player-turn, of which the first is placed
    std::vector<std::vector<ObjectType>> _currentRows, _previousRows;
    std::vector<ObjectType> _specialBricksWeight;
    ArenaPointer _arena;

    void ResetRows(GameplayController* controller);
    void GenerateRow(int index);
    ObjectType ChooseSpecialKind(ObjectType kind, bool special);
    void CountSpecialKind(ObjectType kind);
    bool ReadRows(const std::vector<std::vector<int>>& list,
                  std::vector<std::vector<ObjectType>>& rows) const;

    BOOST_DESCRIBE_CLASS(GameplayStateGenerateObjects, (GameplayState), (), (), (_spawnTurns))
};
