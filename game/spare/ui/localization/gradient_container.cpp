/*
 * Registers the gradient holder, whose content stands wholly in its header.
 */
#include "spare/ui/localization/gradient_container.h"
#include "base/register.h"

REGISTER(GradientContainer);
