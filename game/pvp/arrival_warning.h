#pragma once
#include "match/skill_effect.h"

class GameplayController;
class PlayerController;

// Points out the bricks that will strike a player with their side's next move, most of all one that takes his
// last health, and alerts him as long as there are any.
class ArrivalWarning : public Behaviour {
public:
    void Awake() override;
    void LateUpdate() override;

private:
    struct Mark {
        HeldBrick brick;
        Ref<Object> sign;  // lies over it
    };

    Ref<Object> _signTemplate;
    Ref<GameplayController> _match;
    std::vector<Mark> _marks;
    bool _isStale = false;  // the board or a health has changed since then

    void OnGameStarted(GameplayController* match);
    void Refresh();
    void MarkThoseBefore(const PlayerController& player);
    bool IsOver(const Mark& mark) const;
    Object* SignOf(Brick* brick);

    BOOST_DESCRIBE_CLASS(ArrivalWarning, (Behaviour), (), (), (_signTemplate))
};
