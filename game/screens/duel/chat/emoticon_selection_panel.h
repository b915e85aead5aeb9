#pragma once
#include "engine/objects/behaviour.h"

class CanvasGroup;

// A sheet that slides in over its parent's lower edge. It is seen only between Show and Hide, so it doesn't
// come back with its screen.
class EmoticonSelectionPanel : public Behaviour {
public:
    void Show();
    void Hide();  // it takes no more taps from now on

    void OnDisable() override;

private:
    Ref<CanvasGroup> _sheet;

    BOOST_DESCRIBE_CLASS(EmoticonSelectionPanel, (Behaviour), (Show, Hide), (), (_sheet))
};
