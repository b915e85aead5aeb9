#pragma once
#include "match/skill_effect.h"

class GameplayController;
class PlayerController;

// Points out the bricks that will strike a player with their side's next move, most of all one that takes his
// last health, and alerts him as long as there are any. Cannons get a skull when their shots take it. A
// knight leaps so far, and grows so much on his way, that he gets his skull a move earlier.
class ArrivalWarning : public Behaviour {
public:
    void Awake() override;
    void LateUpdate() override;

private:
    struct Threat {
        Brick* brick;
        const char* kind;  // the state of its sign
    };
    struct Mark {
        HeldBrick brick;
        Ref<Object> sign;  // lies over it
    };

    Ref<Object> _signTemplate;
    Ref<GameplayController> _match;
    std::vector<Mark> _marks;
    bool _isStale = false;  // the board or a health has changed since then

    void OnGameStarted(GameplayController* match);
    void RefreshIfStale();
    void Refresh();
    void AddThreats(const PlayerController& player, std::vector<Threat>& threats) const;
    Object* SignOf(Brick* brick);

    BOOST_DESCRIBE_CLASS(ArrivalWarning, (Behaviour), (), (), (_signTemplate))
};
