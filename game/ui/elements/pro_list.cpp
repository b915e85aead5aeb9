/*
 * Switches a row off before its own OnRecycle runs.
 */
#include "ui/elements/pro_list.h"
#include "base/register.h"

void ProListElement::Recycle() {
    object->SetActive(false);
    OnRecycle();
}

REGISTER(ProListElementDM);
REGISTER(ProListElement);
REGISTER(ProListHelper);
