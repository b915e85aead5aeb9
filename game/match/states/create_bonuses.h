#pragma once
#include <vector>
#include "config/arena.h"
#include "match/gameplay_state.h"

// Draws a set of objects when the second player has the turn; the first one then gets the same set.
class GameplayStateCreateObjects : public GameplayState {
public:
    void OnEnter() override;
    void OnExit() override {}

    // As snapshots carry them. A list that the arena's table can't give is refused.
    std::vector<int> GetObjectTypes() const;
    bool ArePossible(const std::vector<int>& list) const;
    bool SetObjectTypes(const std::vector<int>& list);

protected:
    std::vector<ObjectType> _objectTypes;
    std::vector<RandomizerWeightExtended> _weights;

    BOOST_DESCRIBE_CLASS(GameplayStateCreateObjects, (GameplayState), (), (), ())
};

// Puts bonuses in free cells of the current side's half.
class GameplayStateCreateBonuses : public GameplayStateCreateObjects {
public:
    void OnInitialize() override;
    void OnEnter() override;

    BOOST_DESCRIBE_CLASS(GameplayStateCreateBonuses, (GameplayStateCreateObjects), (), (), ())
};
