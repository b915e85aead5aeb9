/*
 * Only registers the class; its behaviour comes from Brick.
 */
#include "match/objects/diamond_brick.h"
#include "base/register.h"

REGISTER(DiamondBrick);
