#include "ui/binding/element_colored_by_index.h"
#include "engine/register.h"

REGISTER(ElementColoredByIndex);
