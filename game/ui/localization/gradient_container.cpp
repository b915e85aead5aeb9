/*
 * Registers the GradientContainer type and holds no other code.
 */
#include "ui/localization/gradient_container.h"
#include "engine/register.h"

REGISTER(GradientContainer);
