#pragma once
#include "base/ref.h"

class GameplayController;

// Makes most matches short ones, for much goes wrong at their ends. Both games of an online duel agree.
class ShortMatches : public Referable {
public:
    ShortMatches();

private:
    int _missions = 0, _duels = 0;

    void ShortenMission(GameplayController* match);
    void ShortenDuel(GameplayController* match);
};
