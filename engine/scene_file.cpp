#include "engine/scene_file.h"

bool ReadSceneFile(std::string_view, Scene&) { return false; }
