#include "profile/tutorial_controller.h"

// Tests, trials and benchmarks play as someone who has finished the tutorial. Those of the tutorial take that
// back.
namespace {
[[maybe_unused]] const bool isSkipped = TutorialController::isSkipped = true;
}
