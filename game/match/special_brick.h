#pragma once
#include "match/brick.h"

// A brick that does something of its own once in every turn of its side.
class SpecialBrick : public Brick {
public:
    Event<SpecialBrick*> onSpecialCompleted;

    // Raises onSpecialCompleted exactly once, at once or later: the turn waits for it.
    virtual void UseSpecial() {}
    static void ResetDelay() { _delay = 0; }  // specials of the next kind begin

protected:
    void SpecialCompleted() { onSpecialCompleted(this); }
    bool BelongsToLocalPlayer() const;  // so it is blue; the other side's is red
    // Toward the enemy's edge, in rows.
    int MoveDirection() const { return Owner() == PlayerType::Bottom ? -1 : 1; }

    static int _delay;  // shooting bricks started since then: they fire one after another

    BOOST_DESCRIBE_CLASS(SpecialBrick, (Brick), (), (), ())
};
