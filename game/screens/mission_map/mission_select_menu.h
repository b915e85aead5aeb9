#pragma once
#include "engine/app/per_run.h"
#include "ui/framework/ui_menu.h"

class AvatarMover;
class CanvasGroup;
class GlowAvatarSynchronizer;
class InitData;
class MapLandscape;
class PVEData;
class ScrollRect;
class Text;
class UILevelSelectButtonPanel;
class UILifeBarPanel;
class UIPVEChestPanel;
class UIPvESkillsPanel;
class UserProfile;
struct PVEChest;

struct UIMissionSelectMenuDM : UIMenuDM {
    BOOST_DESCRIBE_CLASS(UIMissionSelectMenuDM, (UIMenuDM), (), (), ())
};

// The levels along a road that winds upward, row by row. Only the rows in sight have buttons. After a level's
// first star, the marker walks on to the next one and offers it.
class UIMissionSelectMenu : public ViewOf<UIMissionSelectMenuDM, UIMenu> {
public:
    static inline PerRun<int> levelCached = -1;  // the current level when the map was last shown

    void OnLevelSelected(int level);
    void OnSkillButtonClick();
    void CreateStartingGrid();  // the rows around the level to see
    void OnDisable() override;

private:
    Ref<PVEData> _pveData;
    Ref<InitData> _initData;
    Ref<UserProfile> _userProfile;
    Ref<UIPvESkillsPanel> _pveSkillsPanel;
    Ref<UIPVEChestPanel> _pveChestPanel;
    Ref<UILifeBarPanel> _lifeBarPanel;  // the HUD's
    Ref<Text> _starCountTMP;
    Ref<ScrollRect> _scrollRect;
    Ref<MapLandscape> _landscape;
    Ref<Object> _buttonTemplate;
    Ref<CanvasGroup> _levelItemsContainer;
    Ref<AvatarMover> _avatarMover;
    Ref<GlowAvatarSynchronizer> _glowAvatarSynchronizer;
    Vector2 _spacing;  // canvas units, like the margins
    float _bottomMargin = 0, _topMargin = 0;
    int _columns = 4, _minRowsAtBottomToBeVisible = 1;
    float _timeOfGridSmoothlyScroll = 0.7f;  // seconds

    int _currentLevel = -1;  // the first without a star; -1 when there is none
    int _rows = 0;           // the number of the highest
    float _rowHeight = 0;
    std::vector<Ref<UILevelSelectButtonPanel>> _buttons;  // also the hidden ones
    bool _claimPVEChestCallbackReturn = true;             // no claim is on its way

    void OnInit() override;
    void OnPrepare() override;
    void OnUpdateView() override;
    void OnDeInit() override;

    int LevelToSee() const;  // the current one, or with a star everywhere the one that he played last
    int RowOf(int level) const { return (level - 1) / _columns; }
    Vector2 PlaceOf(int level) const;
    UILevelSelectButtonPanel* ButtonOf(int level) const;  // none while it is out of sight
    float ScrollRange() const;
    float ScrollOffset() const;  // from the bottom
    void ScrollTo(float offset);
    void FollowView();
    void ShowVisibleRows();
    void ShowLevel(int level);

    void ShowMarkerAt(int level);
    void HideMarker();
    Routine WalkOn(int from, int to);
    void TakeTaps(bool takesTaps);

    void OfferLevel(int level);
    void LeadOn();  // to the current level, if he has a life for it
    void PreparePVEChestPanel();
    void ClaimChest(const PVEChest& chest);

    BOOST_DESCRIBE_CLASS(UIMissionSelectMenu, (UIMenu), (OnSkillButtonClick), (),
                         (_pveData, _initData, _userProfile, _pveSkillsPanel, _pveChestPanel, _lifeBarPanel,
                          _starCountTMP, _scrollRect, _landscape, _buttonTemplate, _levelItemsContainer,
                          _avatarMover, _glowAvatarSynchronizer, _spacing, _bottomMargin, _topMargin,
                          _columns, _minRowsAtBottomToBeVisible, _timeOfGridSmoothlyScroll))
};
