#pragma once
#include <numeric>
#include <set>
#include <string>
#include <vector>
#include "base/math/vector.h"
#include "base/ref.h"
#include "engine/app/per_run.h"

class Brick;
class Collider;
class IBoardElement;
class PlayerController;

// Aims for the computer. It plays a few angles through in its head, takes the one that hits best, and misses
// it by a little.
class AI {
public:
    // The worth of a shot, by what it comes from.
    class Evaluation {
    public:
        enum EType { PlusBonus, GameOver, HitOpponentSide, AvoidRandoms, OpponentBricks, MyBricks };
        static constexpr int Count = 6;
        static constexpr const char* Names[Count] = {"PlusBonus",    "GameOver",       "HitOpponentSide",
                                                     "AvoidRandoms", "OpponentBricks", "MyBricks"};

        void Add(EType type, int value) { _evaluations[type] += value; }
        int Value() const { return std::accumulate(_evaluations, _evaluations + Count, 0); }
        // Spare from here on: no caller in the game yet.
        std::string ToText() const;  // a line for each

    private:
        int _evaluations[Count] = {};
    };

    static inline PerRun<int> dificullty = 3;  // angles it tries; without an arena as many as last time
    static std::vector<float> winingsMoves;    // all answers since the last bot was made

    explicit AI(PlayerController* player);

    float ComputeShootAngle();               // for the next shot, degrees
    Evaluation Evaluate(float angle) const;  // what a volley at this angle would bring

    // A few at random, many in equal steps.
    static std::vector<float> GeneareteProbes(float min, float max, int count);

    static float NextGaussian();  // of mean 0 and deviation 1
    static float NextGaussian(float mean, float deviation) { return mean + deviation * NextGaussian(); }
    static float NextGaussian(float mean, float deviation, float min, float max);  // only from this range
    // Spare from here on: no caller in the game yet.
    static float FromStartEndToAngle(Vector2 start, Vector2 end);  // degrees from straight down
    static void GausTest();  // logs many of them in order, to look at their spread

private:
    Ref<PlayerController> _player;
    std::vector<float> _angles;  // the same for the whole match
    bool _firstSimulation = true;

    void Rate(IBoardElement* element, int balls, int edgeRow, std::set<const Collider*>& destroyed,
              Evaluation& value) const;
    void Destroy(Brick* brick, std::set<const Collider*>& destroyed, Evaluation& value) const;
};
