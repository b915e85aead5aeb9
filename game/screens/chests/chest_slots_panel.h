/*
 * Declares the view of a single chest slot and the view of the row that owns such slots. The row
 * hands each slot its data model, and the slot reaches its chest through that alone.
 */
#pragma once
#include "profile/chests/chest_slot_view_model.h"
#include "ui/framework/ui_view.h"

class ClipPlayer;
class Image;
class Text;
class UITMPTimerPanel;

struct UIChestSlotPanelDM : UIPanelDM {
    // May be null, which the panel shows as an empty slot.
    Ref<ChestSlotViewModel> ViewModel;

    BOOST_DESCRIBE_CLASS(UIChestSlotPanelDM, (UIPanelDM), (), (), ())
};

// One slot: empty, or with a chest that is locked, counts down or is ready.
class UIChestSlotPanel : public ViewOf<UIChestSlotPanelDM, UIPanel> {
public:
    void OnClick();

    // Motion is not started while the object is inactive, so it has to be started when the object
    // becomes active.
    void OnEnable() override { StartMoving(); }

private:
    Color _toOpenColor, _waitingColor;
    Ref<Object> _emptyStateTransform, _chestStateTransform;
    Ref<UITMPTimerPanel> _timerPanel;
    Ref<Text> _topTextTMP, _arenaTierTMP, _buttonTextTMP;
    Ref<Object> _buttonObject;
    Ref<Image> _chestIcon, _backgroundImage;
    Ref<ClipPlayer> _chestMotion;  // has a clip for each state
    Ref<RectTransform> _glare;
    // Kept so that a new sweep can stop the one before it.
    RoutineHandle _glareAnimation;

    void OnInit() override;
    void OnPrepare() override;
    void OnUpdateView() override;
    void OnDeInit() override;

    // Null both before a data model is set and when that model has no chest behind it, so callers
    // test it first.
    ChestSlotViewModel* Slot() const { return DataModel() ? DataModel()->ViewModel.Get() : nullptr; }
    void StartMoving();
    Routine SweepGlare();

    BOOST_DESCRIBE_CLASS(UIChestSlotPanel, (UIPanel), (OnClick), (),
                         (_toOpenColor, _waitingColor, _emptyStateTransform, _chestStateTransform,
                          _timerPanel, _topTextTMP, _arenaTierTMP, _buttonTextTMP, _buttonObject, _chestIcon,
                          _backgroundImage, _chestMotion, _glare))
};

struct UIChestSlotsPanelDM : UIPanelDM {
    BOOST_DESCRIBE_CLASS(UIChestSlotsPanelDM, (UIPanelDM), (), (), ())
};

// The row of slots on the main page.
class UIChestSlotsPanel : public ViewOf<UIChestSlotsPanelDM, UIPanel> {
    Ref<Object> _slotTemplate, _slotsRoot;
    Ref<ChestSlotsSystem> _chestSlotsSystem;
    // Filled once by OnInit; the index matches that of the system's view models.
    std::vector<Ref<UIChestSlotPanel>> _slots;

    void OnInit() override;
    void OnPrepare() override;
    void OnUpdateView() override;
    void OnDeInit() override;

    BOOST_DESCRIBE_CLASS(UIChestSlotsPanel, (UIPanel), (), (), (_slotTemplate, _slotsRoot, _chestSlotsSystem))
};
