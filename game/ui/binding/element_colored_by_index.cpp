/*
 * Registers the row model, whose code is all in its header.
 */
#include "ui/binding/element_colored_by_index.h"
#include "base/register.h"

REGISTER(ElementColoredByIndex);
