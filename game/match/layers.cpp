#include "engine/objects/layers.h"

namespace {
// What balls and fingers tell apart, and what a lesson lifts before its camera.
const NewLayers layers({"Ball", "GameOverBound", "PlayArea", "Bonus", "Common", "Tutorial"});
}  // namespace
