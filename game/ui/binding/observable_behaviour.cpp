/*
 * Drops commands that arrive before Awake; reads are not held back.
 */
#include "ui/binding/observable_behaviour.h"
#include "base/register.h"

void ObservableBehaviour::Command(std::string_view member, const Value& argument) {
    if (_isAwake) ObservableModel::Command(member, argument);
}

REGISTER(ObservableBehaviour);
