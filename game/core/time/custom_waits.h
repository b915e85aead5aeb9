#pragma once
#include "engine/motion/animator.h"

namespace CustomWaits {
// `co_await CustomWaits::WaitForAnimationToEnd{animator}` goes on when its state has nearly played to the
// end.
struct WaitForAnimationToEnd {
    Ref<Animator> animator;

    bool IsDone() const {
        constexpr float end = 0.95f;  // of the state's time
        return !animator || (!animator->IsInTransitionFromAny() && animator->NormalizedTime() >= end);
    }
};
}  // namespace CustomWaits
