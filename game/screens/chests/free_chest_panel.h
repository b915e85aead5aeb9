#pragma once
#include "profile/chests/free_chest_system.h"
#include "ui/framework/ui_view.h"

class Image;
class UITMPTimerPanel;
struct Sprite;

struct UIFreeChestPanelDM : UIPanelDM {
    BOOST_DESCRIBE_CLASS(UIFreeChestPanelDM, (UIPanelDM), (), (), ())
};

// The free chests on the main page: how many are ready, and when the next one comes.
class UIFreeChestPanel : public ViewOf<UIFreeChestPanelDM, UIPanel> {
public:
    void OnClick();
    // Spare from here on: no caller in the game yet.
    void PlayRotateAnimation(Object* target, float speed);  // degrees a second

private:
    Ref<FreeChestSystem> _freeChestSystem;
    Ref<UITMPTimerPanel> _timerPanel;
    Ref<Object> _noChest, _oneChest, _twoChests;
    Ref<Image> _progressBar, _shineImage;
    Color _greenProgressBar, _purpleProgressBar, _yellowProgressBar;
    const Sprite *_shineMaskOneChest = nullptr, *_shineMaskTwoChests = nullptr;
    bool _openingChest = false;
    RoutineHandle _rotateAnimation;

    void OnInit() override;
    void OnUpdateView() override;
    void OnDeInit() override;

    void OnTimerFinished();
    void OnAnswer(const FreeChestSystem::Answer& answer);
    void OnChestClaimed(const ChestReward&) { UpdateView(); }
    Routine Rotate(Ref<Object> target, float speed);

    BOOST_DESCRIBE_CLASS(UIFreeChestPanel, (UIPanel), (OnClick), (),
                         (_freeChestSystem, _timerPanel, _noChest, _oneChest, _twoChests, _progressBar,
                          _shineImage, _greenProgressBar, _purpleProgressBar, _yellowProgressBar,
                          _shineMaskOneChest, _shineMaskTwoChests))
};
