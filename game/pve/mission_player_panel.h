#pragma once
#include "base/event.h"
#include "base/math/vector.h"
#include "ui/framework/ui_view.h"

// What a mission knows of its player's panel, which stands in the interface's scene.
class MissionPlayerPanel : public UIPanel {
public:
    static inline Event<MissionPlayerPanel*> onPanelInitialized;
    static inline Event<const std::string&> onSkillUsed;  // a power-up's id; the books have it already

    virtual Vector3 CenterPosition() const = 0;
};
