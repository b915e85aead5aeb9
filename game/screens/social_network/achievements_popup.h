#pragma once
#include "platform/stand_ins/stand_in_dialogs.h"
#include "ui/framework/ui_popup.h"

class Image;
class Text;

// The games service's view: all achievements, and which of them were reached on this device.
class UIAchievementsPopup : public ViewOf<UIAchievementsPopupDM, UIPopup> {
    Ref<Object> _tiles;
    Ref<Text> _count;
    Ref<Image> _progress;

    void OnUpdateView() override;

    BOOST_DESCRIBE_CLASS(UIAchievementsPopup, (UIPopup), (), (), (_tiles, _count, _progress))
};
