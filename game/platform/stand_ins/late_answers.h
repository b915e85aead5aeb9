#pragma once
#include <functional>
#include "engine/app/app.h"

// How a stand-in answers: never at once, and for a test later still, or with a failure.
struct LateAnswers {
    int extraFrames = 0;
    bool fail = false;

    void Post(std::function<void()> answer) const {
        if (extraFrames <= 0) return App::Post(std::move(answer));
        App::Post([sooner = LateAnswers{extraFrames - 1}, answer] { sooner.Post(answer); });
    }
};
