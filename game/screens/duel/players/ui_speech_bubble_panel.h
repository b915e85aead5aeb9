#pragma once
#include <string>
#include <vector>
#include "base/event.h"
#include "ui/framework/ui_view.h"

class CanvasGroup;
class GameplayController;
class PlayerController;
class Text;
class UIPlayerPVPPanel;

// What an avatar says: a greeting, a taunt with its skill, a last word. It is part of its player's panel.
class UISpeechBubblePanel : public ViewOf<UIPanelDM, UIPanel> {
public:
    enum class Situation { MatchStart, MatchWin, MatchLose, SkillUse };

    static inline Event<UISpeechBubblePanel*> OnBubbleShow, OnBubbleHide;
    // From its delay to its fade's end.
    static bool IsAnyBubbleSpeechShown() { return !SpeechBubbles.empty(); }
    // Empty when there is none.
    static std::string DrawLine(const std::string& avatarId, Situation situation);

    // Times are seconds. A bubble that is not on the screen says nothing.
    void Show(const std::string& avatarId, Situation situation, float showTime, float showDelay,
              bool autoHide);
    void Show(const std::string& text, float showTime, float showDelay, bool autoHide);
    void Hide(float hideDelay);
    void HideInstant();  // unless it is still too faint to have been read

    void Update() override;
    void OnDisable() override { TakeDown(); }

private:
    static inline std::vector<UISpeechBubblePanel*> SpeechBubbles;  // those that are up
    Ref<Object> _root;
    Ref<CanvasGroup> _canvasGroup;
    Ref<Text> _speechBubbleTMP;
    bool _isHiding = false;

    void OnInit() override;
    void OnDeInit() override;
    UIPlayerPVPPanel* Panel() const;
    void Say(Situation situation, float delay);
    void OnUIPlayerPvpPanelOpen();
    void OnSkillUsed(PlayerController* player);
    void OnGameEnded(GameplayController* controller);
    Routine Speak(float showTime, float showDelay, bool autoHide);
    Routine FadeOutAfter(float delay);
    Routine Fade(float from, float to);
    void TakeDown();

    BOOST_DESCRIBE_CLASS(UISpeechBubblePanel, (UIPanel), (), (), (_root, _canvasGroup, _speechBubbleTMP))
};
