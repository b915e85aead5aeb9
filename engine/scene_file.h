#pragma once
#include <string_view>

class Scene;

// Builds the objects of content/scenes/<name>.json in the scene, still asleep. False, with the error logged,
// when the file can't be used at all; a wrong member or asset in it is logged, with file and path, and left
// out.
bool ReadSceneFile(std::string_view name, Scene& scene);
