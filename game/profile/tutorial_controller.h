#pragma once
#include "base/describe.h"
#include "base/log.h"

// What a new player has learned so far.
class TutorialController {
public:
    // The steps that a match asks for. Their numbers are stored with the player.
    enum class NewStep {
        player_turn_5 = 31,
        player_turn_6,
        player_turn_7,
        match_summary_ingame,
        speech_suddendeath,
        player_turn_8,
        player_turn_9,
        player_turn_10,
        player_turn_11,
        tutorial_end = 58
    };

    static bool StepCompleted(NewStep) { return true; }
    static void CompleteTutorialStep(NewStep step) { LogInfo("TUTORIAL STEP COMPLETED: ", int(step)); }
};
