#pragma once
#include <optional>
#include "config/arena_set.h"
#include "protocol/player/duels.h"
#include "ui/framework/ui_view.h"

class Animator;
class Image;
class Material;
class Text;

struct UIArenaPanelDM : UIPanelDM {
    ArenaPointer Arena;
    std::optional<ArenaProgress> Progress;
    std::function<void()> OnClick;  // unless it is locked

    BOOST_DESCRIBE_CLASS(UIArenaPanelDM, (UIPanelDM), (), (), ())
};

// An arena's card: what it costs, what it pays, and how far the player has come there.
class UIArenaPanel : public ViewOf<UIArenaPanelDM, UIPanel> {
public:
    const std::string& Id() const { return DataModel()->Arena->Id(); }
    std::string Title() const;  // in the player's language
    bool IsLocked() const;
    bool IsSelected() const;

    void OnClick();
    void TryAnimatingUnlocking(bool isCalledAfterScroll);  // a new arena bursts its lock once
    void SetActiveElements() { ShowLocked(IsLocked()); }
    void PlayLockedErrorAnimation();

private:
    Ref<Text> _nameTMP, _prizeTMP, _entryFeeTMP, _trophiesWonTMP, _trophiesLostTMP, _totalTrophiesTMP,
        _unlockTrophyAmountTMP;
    Ref<Image> _trophiesSlider, _background;
    Ref<Material> _grayscaleMaterial;
    Ref<Object> _lockedContainer, _unlockedContainer;
    Ref<Animator> _lockedAnimator;

    void OnUpdateView() override;
    void ShowLocked(bool isLocked);
    Routine Unlock(std::string prefsKey);

    BOOST_DESCRIBE_CLASS(UIArenaPanel, (UIPanel), (OnClick), (),
                         (_nameTMP, _prizeTMP, _entryFeeTMP, _trophiesWonTMP, _trophiesLostTMP,
                          _totalTrophiesTMP, _unlockTrophyAmountTMP, _trophiesSlider, _background,
                          _grayscaleMaterial, _lockedContainer, _unlockedContainer, _lockedAnimator))
};
