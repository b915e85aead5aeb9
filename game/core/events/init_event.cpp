#include "core/events/init_event.h"

namespace {
// Grows with the first event, which may be a global one.
std::vector<IInitEvent*>& AllEvents() {
    static std::vector<IInitEvent*> events;
    return events;
}
}  // namespace

IInitEvent::IInitEvent() { AllEvents().push_back(this); }
IInitEvent::~IInitEvent() { std::erase(AllEvents(), this); }

void IInitEvent::ResetAll() {
    for (IInitEvent* event : AllEvents()) event->ResetInstance();
}
