/*
 * Describes a panel that shows a chest's progress, its wait or its readiness, and lets the player
 * claim it. The mode is derived from the chest system whenever it is needed and not stored, so it
 * can't go stale.
 */
#pragma once
#include "ui/framework/ui_view.h"

class BrickChestSystem;
class Slider;
class Text;
class UITMPTimerPanel;
struct ChestReward;

// Has no fields, because the panel reads its numbers from the chest system.
struct UIBrickChestPanelDM : UIPanelDM {
    BOOST_DESCRIBE_CLASS(UIBrickChestPanelDM, (UIPanelDM), (), (), ())
};

// The brick chest on the main page: it fills, is claimed, and rests. It opens no popup.
class UIBrickChestPanel : public ViewOf<UIBrickChestPanelDM, UIPanel> {
public:
    enum class Mode { Waiting, ToOpen, Collecting };

    void OnClick();

private:
    Ref<BrickChestSystem> _brickChestSystem;
    Ref<UITMPTimerPanel> _timerPanel;
    Ref<Text> _progressTMP;
    Ref<Slider> _slider;
    Ref<Object> _waitingTransform, _toOpenTransform, _collectingTransform;
    Ref<Object> _spinner;
    // True from the tap until the answer.
    bool _openingChest = false;

    void OnInit() override;
    void OnUpdateView() override;
    void OnDeInit() override;

    Mode CurrentMode() const;
    bool IsFull() const;
    void SetOpening(bool isOpening);
    void OnChestClaimed(const ChestReward& reward);
    // A refusal frees the panel for another tap and redraws nothing else.
    void OnClaimFailed() { SetOpening(false); }

    BOOST_DESCRIBE_CLASS(UIBrickChestPanel, (UIPanel), (OnClick), (),
                         (_brickChestSystem, _timerPanel, _progressTMP, _slider, _waitingTransform,
                          _toOpenTransform, _collectingTransform, _spinner))
};
