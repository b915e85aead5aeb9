#pragma once
#include <string>
#include "match/player_type.h"
#include "protocol/config/object_type.h"
#include "pvp/tutorial/tutorial_state.h"

// The states of the script that put things on the board. A cell that is taken gets nothing.

class TutorialStateCreateArenaObjects : public TutorialState {
public:
    struct CreateData {
        ::ObjectType ObjectType = ::ObjectType::Brick;
        PlayerType Owner = PlayerType::Top;
        int X = 0, Y = 0;
        int Life = 1;  // of a brick
        bool Highlight = false;
        std::string Name;  // for a highlight to find it by; may be empty
        BOOST_DESCRIBE_CLASS(CreateData, (), (ObjectType, Owner, X, Y, Life, Highlight, Name), (), ())
    };

    void OnEnter() override;

private:
    std::vector<CreateData> _objectsToCreate;

    BOOST_DESCRIBE_CLASS(TutorialStateCreateArenaObjects, (TutorialState), (), (), (_objectsToCreate))
};

// The opening: two blocks for each side, and a free lane between them.
class TutorialStateSpawnBricks : public TutorialState {
public:
    void OnEnter() override;

    BOOST_DESCRIBE_CLASS(TutorialStateSpawnBricks, (TutorialState), (), (), ())
};

// One to three bricks for the current side.
class TutorialStateSpawnWave : public TutorialState {
public:
    void OnEnter() override;

    BOOST_DESCRIBE_CLASS(TutorialStateSpawnWave, (TutorialState), (), (), ())
};
