#pragma once
#include "base/event.h"
#include "match/states/move_objects.h"

// The step of a mission's turn in which its bricks advance. They never attack.
class GameplayStateMoveObjectsPVE : public GameplayStateMoveObjects {
public:
    static inline Event<> OnBlocksStartMoving, OnBlocksStartMovingBackward;

    void OnEnter() override;
    void MoveBlocks(PlayerType objectsOwner, bool forward) override;
    float SkillStepBack();  // seconds until the last object has set out

    BOOST_DESCRIBE_CLASS(GameplayStateMoveObjectsPVE, (GameplayStateMoveObjects), (), (), ())
};
