#pragma once
#include <iterator>
#include "base/random.h"

class Witness;

// All that befalls the game from outside: its window, its line, and other players.
class Surroundings {
public:
    Surroundings(Witness& witness, int seed) : _witness(witness), _chance(seed) {}
    virtual ~Surroundings() = default;

    void DisturbWindow();
    virtual void DisturbLine() = 0;
    virtual void Step() = 0;          // between frames
    virtual void Calm();              // a good line, and a window of the usual shape
    virtual void CompareBooks() = 0;  // with what the player sees on the main page, after a tap there

    // These need a hand in the server's books.
    virtual void LetNeighbourSpeak() {}
    virtual void PassANight() {}     // the player comes back richer, and with more friends
    virtual void PlayElsewhere() {}  // he comes back from another machine

protected:
    Witness& _witness;
    Random _chance;

    void Hide(double seconds);
    void Sleep(double seconds);  // of the machine: its window knows nothing of it
    void MissFrames(double seconds);
    auto AnyOf(const auto& choices) { return choices[_chance.Next(int(std::size(choices)))]; }
};
