#pragma once
#include <string_view>
#include <vector>
#include "match/skill_effect.h"

class GameplayController;
class PlayerController;

// Foretells what the next move of each side will cost its enemy. The bricks that will strike him get a frame,
// and one that can end the duel alone a skull: a knight a move earlier, for he leaps so far, and grows so
// much on his way. Where the cannons' shots are enough for that, only they get a frame. The player is alerted
// to a heavy loss, and to his end in particular.
class ArrivalWarning : public Behaviour {
public:
    // Whether that move will take all that a player has left, or has done so. Told after every look at the
    // board.
    static inline Event<PlayerController*, bool> onEndForetold;

    void Awake() override;
    void LateUpdate() override;

private:
    struct Mark {
        HeldBrick brick;
        Ref<Object> sign;        // lies over it
        std::string_view state;  // of the sign
    };

    Ref<Object> _signTemplate;
    Ref<GameplayController> _match;
    std::vector<Mark> _marks;
    bool _isStale = false;  // the board or a health has changed since then
    bool _isOver = false;   // the last blow has been seen, or the duel has ended

    void OnGameStarted(GameplayController* match);
    void RefreshIfStale();
    void Refresh();
    void Show(Brick* brick, std::string_view state);

    BOOST_DESCRIBE_CLASS(ArrivalWarning, (Behaviour), (), (), (_signTemplate))
};
