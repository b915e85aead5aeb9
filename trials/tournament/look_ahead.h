#pragma once
#include <vector>
#include "match/balls/ball_physics.h"

class Brick;
class PlayerController;

// Plays a player's next volley through in the head, as a person who knows the game would, and weighs what it
// does against the bricks that threaten him.
class LookAhead {
public:
    explicit LookAhead(PlayerController& player);

    double Worth(float angle, int sight = 0);  // hits that he foresees; 0: all

    static int RoundsToArrival(const Brick& brick);  // at its enemy's edge, if nothing stops it

private:
    struct Target {
        Brick* brick = nullptr;  // none in a cell that threatens nobody
        int life = 0;
        double perLife = 0;  // worth of each life that it loses
    };

    PlayerController& _player;
    std::vector<Target> _board, _targets;  // a cell each: now, and in the course of the volley
    std::set<const Collider*> _gone;
    double _worth = 0;

    Target& TargetOf(const Brick& brick);
    void Fly(BallPhysics path, int balls, int hitsLeft);
    void GoOn(BallPhysics& path);
    void Collect(IBoardElement* element, int balls);
    void Strike(Target& target, int strikes);
};
