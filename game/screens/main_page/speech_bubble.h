#pragma once
#include <string>
#include "ui/framework/ui_view.h"

class CanvasGroup;
class Text;

// What an avatar has to say. Its owner drives it: it needs no data model.
class UIAvatarSpeechBubblePanel : public ViewOf<UIPanelDM, UIPanel> {
public:
    // One of his lines of a kind ("GREETING"), for so many seconds between its two fades.
    void Show(const std::string& avatarId, const std::string& suffix, float time);
    Routine SpeechBubbleAnimation(float time);
    Routine FadeAnimation(float startAlpha, float endAlpha, float animationTime);

private:
    Ref<CanvasGroup> _root;
    Ref<Text> _speechBubbleTMP;
    RoutineHandle _showing;

    BOOST_DESCRIBE_CLASS(UIAvatarSpeechBubblePanel, (UIPanel), (), (), (_root, _speechBubbleTMP))
};
