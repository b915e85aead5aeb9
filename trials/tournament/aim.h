#pragma once

class PlayerController;

// The tournament's players differ in how they aim.
enum class Aim {
    Careful,   // plays the volley through at every second degree, and misses his choice a little
    Bot,       // the game's own
    Beginner,  // shoots straight at the brick that will be here first
    Dreamer,   // a beginner who lets every third turn pass
    Anywhere
};

bool LetsTurnPass(Aim aim, const PlayerController& player);

float ChooseAngle(Aim aim, PlayerController& player);  // degrees
