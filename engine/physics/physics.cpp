#include "engine/physics/physics.h"

void Physics::TellTriggers() {}
