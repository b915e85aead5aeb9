/*
 * Registers the scene controllers, which have no code of their own.
 */
#include "screens/common/scene_heads.h"
#include "base/register.h"

REGISTER(UICommonSceneController);
REGISTER(UILoginSceneController);
REGISTER(UITivaneSceneController);
REGISTER(TivaneSceneController);
