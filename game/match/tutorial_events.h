#pragma once
#include <string>
#include "base/event.h"
#include "engine/app/per_run.h"

class PlayerController;

// What the scripted first duel tells the screen. Its states are no ordinary shooting states, so it has events
// of its own for a turn.
struct TutorialEvents {
    static inline Event<> onScriptStarted, onScriptEnded;  // between them skills come only when asked for
    static inline Event<PlayerController*> onTurnStarted, onShot, onTurnEnded;
    static inline Event<PlayerController*, float, float> onTimer;  // seconds left, of how many
    // The learner shall tap his skill. That tap raises SkillTrigger::onSkillUsed.
    static inline Event<PlayerController*> OnTutorialStateUseSkill;

    // A line for the bubble of the learner's avatar, or of the other one.
    struct Line {
        bool isLocal;
        std::string text;
        float showTime, showDelay = 0;  // seconds
        bool autoHide = true;
    };
    static inline Event<const Line&> onSay;
    static inline Event<> onBubbleHidden;  // of either avatar
    // The key is one of "Tutorial".
    static void Say(bool isLocal, std::string_view key, float showTime, float showDelay = 0);

    static inline PerRun<bool> TutorialPhaseEnded = false;  // the script is over, and the duel goes on freely
};
