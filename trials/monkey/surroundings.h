#pragma once
#include <deque>
#include "base/random.h"
#include "testing/chatter.h"

class Witness;

// All that befalls the game from outside: its window, its line, and other players.
class Surroundings {
public:
    Surroundings(TestServer& server, Witness& witness, int seed);

    void DisturbWindow();
    void DisturbLine();
    void LetNeighbourSpeak();
    void PassANight();  // the window is hidden, and the player comes back richer and with more friends
    void Calm();        // a good line, and a window of the usual shape
    void Step();        // ends the trouble whose time is over

private:
    TestServer& _server;
    Witness& _witness;
    Random _chance;
    std::optional<double> _troubleEnd;
    std::optional<Chatter> _neighbour;

    void Hide(double seconds);
    void MendLine();
    bool IsLineGood() const { return !_troubleEnd; }
    TestPlayer Neighbour(int number);
};
