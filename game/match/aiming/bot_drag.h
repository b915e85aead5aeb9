#pragma once
#include "engine/objects/routine.h"

class DragHandler;

// Draws the bot's aim as a finger would, and then shoots. Its routines are the drag handler's, and end with
// its drag.
class BotDrag {
public:
    explicit BotDrag(DragHandler& aim) : _aim(aim) {}

    void Begin(float target);  // degrees
    bool IsRandomDragActive() const { return _currentDragRutine.IsRunning(); }
    void FireNow();
    // Spare from here on: no caller in the game yet.
    void BeginWithoutModel(float target);  // swings about instead of imitating a person

private:
    DragHandler& _aim;
    RoutineHandle _currentDragRutine;
    float _currentAIAngle = 0;
    double _stepEnd = 0;  // seconds since the start

    Until Step();
    RealSeconds Rest(float shortest, float longest);
    Routine BetterRandomDrag(float target);
    Routine RandomDrag(float target);
    Routine Break();
};
