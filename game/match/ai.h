#pragma once
#include <set>
#include <vector>
#include "engine/ref.h"

class ArenaObject;
class Collider;
class IBoardElement;
class PlayerController;

// Aims for the computer. It plays a few angles through in its head, takes the one that hits best, and misses
// it by a little.
class AI {
public:
    explicit AI(PlayerController* player);

    float ComputeShootAngle();              // for the next shot, degrees
    int Evaluate(float angle) const;        // what a volley at this angle would bring
    static float NextGaussian();            // of mean 0 and deviation 1
    // A few at random, many in equal steps.
    static std::vector<float> GenerateProbes(float min, float max, int count);

private:
    Ref<PlayerController> _player;
    std::vector<float> _angles;  // the same for the whole match
    bool _firstSimulation = true;

    int ValueOf(IBoardElement* element, int balls, int edgeRow, std::set<const Collider*>& destroyed) const;
    int Destroy(ArenaObject* object, std::set<const Collider*>& destroyed) const;
};
