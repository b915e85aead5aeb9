#pragma once
#include "base/event.h"
#include "engine/objects/callbacks.h"
#include "engine/ui/selectable.h"

class Button : public Selectable, public IPointerClickHandler {
public:
    Event<> onClick;

    void Click();  // as the player would: nothing while it is disabled
    void OnPointerClick(PointerEventData* event) override;

private:
    std::vector<Callback> _clicked;  // what scenes let happen

    BOOST_DESCRIBE_CLASS(Button, (Selectable), (Click), (), (_clicked))
};
