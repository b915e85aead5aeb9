#pragma once

class PlayerController;

// Players differ in how they aim.
enum class Aim {
    Careful,   // plays the volley through at every second degree, and misses his choice a little
    Ordinary,  // does the same, but sees only the first hits and misses by more
    Bot,       // the game's own
    Beginner,  // shoots straight at the brick that will be here first
    Dreamer,   // a beginner who lets every third turn pass
    Anywhere
};

bool LetsTurnPass(Aim aim, const PlayerController& player);

float ChooseAngle(Aim aim, PlayerController& player);  // degrees
