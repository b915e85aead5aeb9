#pragma once
#include <utility>
#include "engine/motion/tween.h"
#include "match/objects/brick.h"

// What a knight or tank and a brick in its way have left of their lives: it takes that of its own side's, and
// enemies lose each other's. At 0 or below they are dead.
constexpr std::pair<int, int> LivesAfterMeeting(int life, int met, bool areAllies) {
    return areAllies ? std::pair(life + met, 0) : std::pair(life - met, met - life);
}

// A brick that does something of its own once in every turn of its side.
class SpecialBrick : public Brick {
public:
    Event<SpecialBrick*> onSpecialCompleted;

    // Raises onSpecialCompleted exactly once, at once or later: the turn waits for it.
    virtual void UseSpecial() {}
    // Instead of the completion. It shows at once what it has done to the board, and does nothing more.
    void BreakOffSpecial();
    static void ResetDelay() { _delay = 0; }  // specials of the next kind begin

protected:
    Tween Act(Tween tween);  // makes it part of the special, so that it can be broken off
    virtual void OnSpecialBrokenOff() {}
    void SpecialCompleted();
    bool BelongsToLocalPlayer() const;  // so it is blue; the other side's is red

    // What knights and tanks have in common.
    int MoveDirection() const { return Owner() == PlayerType::Bottom ? -1 : 1; }  // in rows
    GridCell* CellAhead(int rows) const;  // or as far as the board goes
    // Fights or absorbs the brick that stands there, and runs over anything else. It has the cell if it lives
    // on, and none otherwise. Nothing of it is shown yet. Answers the brick that it met.
    Brick* Advance(GridCell* target);
    bool IsOnEnemyEdge() const;
    void StartAction();  // it is drawn over all others until it completes
    void EndAction();
    void ShowOutcome(Brick* met);  // its own place and life, and the life of the brick that it met

    static int _delay;  // shooting bricks started since then: they fire one after another

private:
    std::vector<Tween> _acts;

    BOOST_DESCRIBE_CLASS(SpecialBrick, (Brick), (), (), ())
};
