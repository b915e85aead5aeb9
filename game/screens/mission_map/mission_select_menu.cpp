/*
 * Runs the map of levels: it keeps a pool of buttons for the rows in view, scrolls them, walks the
 * marker and opens offers. Preparing finds the current level and fills the first rows; the view's
 * update then compares that level with the one cached at the last showing, and starts the walk
 * when it is one further. Scrolling and a change of menu lead to the same refresh, which hands
 * buttons on and shows or hides the marker. Hiding the marker also cancels a walk, so it restores
 * taps and chains.
 */
#include "screens/mission_map/mission_select_menu.h"
#include <algorithm>
#include "base/format.h"
#include "base/register.h"
#include "config/init_data.h"
#include "engine/motion/tween.h"
#include "engine/ui/canvas_group.h"
#include "engine/ui/rect_transform.h"
#include "engine/ui/scroll_rect.h"
#include "engine/ui/text.h"
#include "profile/user_profile.h"
#include "profile/user_profile_inventory.h"
#include "pve/mission_books.h"
#include "pve/pve_data.h"
#include "screens/chests/open_chest_popup.h"
#include "screens/lives/life_views.h"
#include "screens/menu/outgame_hud.h"
#include "screens/mission/mission_views.h"
#include "screens/mission/start_mission_popup.h"
#include "screens/mission_map/avatar_mover.h"
#include "screens/mission_map/level_button.h"
#include "screens/mission_map/map_landscape.h"
#include "screens/mission_map/power_up_shelf.h"
#include "screens/mission_map/star_chest_panel.h"
#include "ui/framework/loading_throbber.h"
#include "ui/framework/notice.h"

namespace {
constexpr float pauseBeforeWalk = 0.6f;  // seconds, in which the loading screen fades
}

void UIMissionSelectMenu::OnInit() {
    const int levels = _pveData->LevelsCount();
    // _rows is a row's number, hence one more in the height below. With 10 levels in fours it is
    // 3: rows 0 to 3, of which the top one lies wholly beyond the last level.
    _rows = levels / _columns + 1;
    _rowHeight = _buttonTemplate->Rect()->Height() + _spacing.y;
    _scrollRect->content->SetHeight(_topMargin + _bottomMargin + _rowHeight * float(_rows + 1));
    _scrollRect->onValueChanged.Add(this, [this](Vector2) { FollowView(); });
    UIMenuGroup::onMenuChanged.Add(this, [this](UIMenuDM*, int) { FollowView(); });  // it may be uncovered
    _pveSkillsPanel->Init(this);
    _pveChestPanel->Init(this);
}

void UIMissionSelectMenu::OnDeInit() {
    if (_scrollRect) _scrollRect->onValueChanged.RemoveAll(this);
    UIMenuGroup::onMenuChanged.RemoveAll(this);
}

void UIMissionSelectMenu::OnPrepare() {
    // Not with the scene: many a visit of the menu never sees it.
    if (_buttons.empty()) _landscape->Build(RowOf(_pveData->LevelsCount()) + 1, _bottomMargin, _rowHeight);
    // Comes before the buttons are hidden and the current level changes, as it looks up the old
    // level's button to put its chains right.
    HideMarker();
    for (UILevelSelectButtonPanel* button : _buttons) button->Hide();
    PreparePVEChestPanel();
    _currentLevel = _pveData->FindLatestMission();
    CreateStartingGrid();
}

void UIMissionSelectMenu::CreateStartingGrid() {
    // A level that opens a new row and wasn't the current one at the last showing starts one row
    // lower, so that the walk can scroll up to it. For level 9 in fours the offset is 0 rows
    // instead of 1, and the walk adds the missing one.
    const bool isAboveTheLast = _currentLevel != levelCached && _currentLevel % _columns == 1;
    const int row = RowOf(LevelToSee()) - (isAboveTheLast ? 1 : 0);
    ScrollTo(_rowHeight * float(row - _minRowsAtBottomToBeVisible));
    ShowVisibleRows();
}

void UIMissionSelectMenu::OnUpdateView() {
    _starCountTMP->SetText(Format("{0} / {1}", _pveData->StarCount(), _pveData->TotalStarsAvailable()));
    _pveSkillsPanel->Refresh();
    _pveChestPanel->UpdateView();

    // The exchange lets an advance start one walk: the next update finds last equal to the current
    // level.
    const int last = std::exchange(levelCached, _currentLevel);
    if (!ButtonOf(_currentLevel)) return;
    const bool hasAdvanced = _currentLevel == last + 1;
    ShowMarkerAt(hasAdvanced ? last : _currentLevel);
    if (hasAdvanced) StartRoutine(WalkOn(last, _currentLevel));
}

void UIMissionSelectMenu::OnDisable() {
    // An offer that still waits for the star chest is given up with the menu.
    UIPopupGroup::onPopupClosed.RemoveAll(this);
    if (IsInit() && _avatarMover) HideMarker();
}

// ---- The rows

int UIMissionSelectMenu::LevelToSee() const {
    if (_currentLevel > 0) return _currentLevel;
    return _pveData->SelectedLevel > 0 ? _pveData->SelectedLevel : _pveData->LevelsCount();
}

// Even rows run from left to right, odd ones back.
Vector2 UIMissionSelectMenu::PlaceOf(int level) const {
    // Level 6 in fours: row 1, step 1, counted back to column 2, thus half a column right of the
    // middle and one and a half rows above the margin.
    const int row = RowOf(level), step = (level - 1) % _columns;
    const int column = row % 2 == 0 ? step : _columns - 1 - step;
    const float columnWidth = _buttonTemplate->Rect()->Width() + _spacing.x;
    return {columnWidth * (float(column) - float(_columns - 1) / 2),
            _bottomMargin + _rowHeight * (float(row) + 0.5f)};
}

UILevelSelectButtonPanel* UIMissionSelectMenu::ButtonOf(int level) const {
    for (UILevelSelectButtonPanel* button : _buttons)
        if (button->Visible() && button->Index == level) return button;
    return nullptr;
}

float UIMissionSelectMenu::ScrollRange() const {
    return std::max(_scrollRect->content->Height() - _scrollRect->Viewport()->Height(), 0.0f);
}

float UIMissionSelectMenu::ScrollOffset() const { return -_scrollRect->content->AnchoredPosition().y; }

void UIMissionSelectMenu::ScrollTo(float offset) {
    _scrollRect->content->SetAnchoredPosition({0, -std::clamp(offset, 0.0f, ScrollRange())});
}

void UIMissionSelectMenu::FollowView() {
    if (!UIMenuGroup::IsOpen(DataModelType())) return;
    ShowVisibleRows();
    // A marker already shown is left alone, so scrolling doesn't disturb the walk while the
    // current level has a button.
    ButtonOf(_currentLevel) ? ShowMarkerAt(_currentLevel) : HideMarker();
}

void UIMissionSelectMenu::ShowVisibleRows() {
    const int first = std::max(int(ScrollOffset() / _rowHeight), 0);
    const int last = std::min(int((_scrollRect->Viewport()->Height() + ScrollOffset()) / _rowHeight), _rows);
    // Rows that have left give up their buttons first, so that the new rows can take them instead
    // of fresh copies.
    for (UILevelSelectButtonPanel* button : _buttons) {
        if (!button->Visible() || (button->Row >= first && button->Row <= last)) continue;
        if (button->Index == _currentLevel) HideMarker();  // before the button serves another level
        button->Hide();
    }
    for (int level = first * _columns + 1; level <= (last + 1) * _columns; ++level)
        if (!ButtonOf(level)) ShowLevel(level);
}

void UIMissionSelectMenu::ShowLevel(int level) {
    auto spare = std::ranges::find_if(_buttons, [](const auto& button) { return !button->Visible(); });
    if (spare == _buttons.end()) {
        Object* made = _buttonTemplate->Copy(_levelItemsContainer->object);
        // Inserting may move the vector's storage, so the iterator is taken from the result. The
        // tap handler is added once, here, since it stays with the button through each reuse.
        spare = _buttons.insert(spare, made->Get<UILevelSelectButtonPanel>());
        (*spare)->onLevelSelected.Add(this, &UIMissionSelectMenu::OnLevelSelected);
    }
    const int levels = _pveData->LevelsCount();
    (*spare)->object->Rect()->SetAnchoredPosition(PlaceOf(level));
    (*spare)->Initialize(RowOf(level), level, levels, _pveData->LevelUnlocked(level),
                         _pveData->StarsEarned(level), level > levels,
                         _pveData->GetDifficultyForLevel(level));
}

// ---- The marker

void UIMissionSelectMenu::ShowMarkerAt(int level) {
    if (_avatarMover->IsShown()) return;
    _avatarMover->ShowAvatarAt(PlaceOf(level));
    _glowAvatarSynchronizer->Synchronize(ButtonOf(_currentLevel));
}

// Its walk ends with it.
void UIMissionSelectMenu::HideMarker() {
    // The walk and its scrolling stop first; then what they may have left half done is put right:
    // taps, chains and glow.
    StopRoutines();
    Tweens::CancelAll(this);
    TakeTaps(true);
    if (UILevelSelectButtonPanel* next = ButtonOf(_currentLevel)) next->OnUpdateView();
    _glowAvatarSynchronizer->StopSynchronizing();
    _avatarMover->HideAvatar();
}

Routine UIMissionSelectMenu::WalkOn(int from, int to) {
    TakeTaps(false);
    // The button is there throughout: the walk starts when the level has one, and is stopped
    // before that button is given up.
    ButtonOf(to)->ShowLocked(true);
    co_await Seconds{pauseBeforeWalk};
    co_await ButtonOf(to)->PlayUnlockAnimation();

    // Level 9 in fours scrolls up one row, as the row changes and 9 is above 8. Level 5 doesn't,
    // since the view already starts at the bottom. The scroll isn't awaited, so it runs along with
    // the marker.
    if (RowOf(to) != RowOf(from) && to > _columns * (_minRowsAtBottomToBeVisible + 1))
        ValueTo(this, ScrollOffset(), ScrollOffset() + _rowHeight, _timeOfGridSmoothlyScroll,
                [this](float offset) { ScrollTo(offset); });
    co_await _avatarMover->MoveAvatar(PlaceOf(from), PlaceOf(to));

    TakeTaps(true);
    if (!_pveChestPanel->IsFilledBy(_pveData->StarsEarned(from))) co_return LeadOn();
    // The offer would cover the star chest that this win has filled. It comes when that is emptied and gone.
    UIPopupGroup::onPopupClosed.Add(this, [this](const Type&) {
        if (_pveChestPanel->IsFull() || UIPopupGroup::IsPopupOpen()) return;
        // Removed before the offer opens, or the closing of that very offer could bring it up
        // again.
        UIPopupGroup::onPopupClosed.RemoveAll(this);
        LeadOn();
    });
}

void UIMissionSelectMenu::TakeTaps(bool takesTaps) {
    _levelItemsContainer->blocksPointers = takesTaps;
    _pveChestPanel->ToggleChestClaimBlock(!takesTaps);
}

// ---- Taps

void UIMissionSelectMenu::OnLevelSelected(int level) {
    _userProfile->Inventory->LifeCurrency() > 0 ? OfferLevel(level) : _lifeBarPanel->OnPanelClick();
}

// Never over another popup, which may be the offer of another level.
void UIMissionSelectMenu::OfferLevel(int level) {
    if (UIPopupGroup::IsPopupOpen()) return;
    _pveData->SelectedLevel = level;
    auto offer = std::make_shared<UIStartMissionPopupDM>();
    offer->FilePath = _pveData->GetLevelIdByLevel(level);
    offer->LevelId = level;
    offer->Difficulty = _pveData->GetDifficultyForLevel(level);
    offer->isAwaited = true;  // by a tap on the level, or by the marker's walk there
    // Either answer has booked the server's count of lives.
    offer->OnSuccessGameEnter =
        offer->OnFailedGameEnter = [bar = _lifeBarPanel](const MissionBooks::StartAnswer&) {
            // The bar is captured rather than the menu, and checked, as the answer may come when
            // it is gone.
            if (!bar) return;
            bar->FindInParents<UIOutgameHUD>()->PrepareLifeBarPanel();
            bar->UpdateView();
        };
    UIPopupGroup::Open(offer);
}

void UIMissionSelectMenu::LeadOn() {
    if (_userProfile->Inventory->LifeCurrency() > 0) OfferLevel(_currentLevel);
}

void UIMissionSelectMenu::OnSkillButtonClick() { UIPVESkillsDescriptionPopup::Open(); }

void UIMissionSelectMenu::PreparePVEChestPanel() {
    const std::vector<PVEChest>& chests = _initData->PvEChestRewards.PvEChestRewards;
    const int index = _pveData->GetEarliestUnclaimedPVEChestIndex();
    auto next = std::make_shared<UIPVEChestPanelDM>();
    next->TotalStarsAmount = _pveData->StarCount();
    if (index >= 0 && index < std::ssize(chests)) {
        const PVEChest& chest = chests[size_t(index)];
        next->lootBoxId = chest.LootBoxID;
        next->MinimumStarsAmountCurrentChest = chest.StarAmount;
        // For chests at 10 and 25 stars, the first runs from 0 to 10 and the second from 10 to 25.
        next->MinimumStarsAmountPreviousChest = index > 0 ? chests[size_t(index - 1)].StarAmount : 0;
        next->OnPanelClick = [this, chest] { ClaimChest(chest); };
    }
    _pveChestPanel->Prepare(next);
}

void UIMissionSelectMenu::ClaimChest(const PVEChest& chest) {
    if (_pveData->StarCount() < chest.StarAmount) return ShowNotice("FT_CANT_CLAIM_PVE_CHEST");
    // Lowers the flag and tells whether it was up, so a second tap during a claim asks for
    // nothing.
    if (!std::exchange(_claimPVEChestCallbackReturn, false)) return;
    MissionBooks::ClaimChest(chest, _pveData, this, [this](const MissionBooks::ChestAnswer& claimed) {
        // Raised on failure too, or the throbber would stay and no further claim could be made.
        _claimPVEChestCallbackReturn = true;
        if (!claimed) return;
        if (claimed->Reward) UIOpenChestPopup::CustomOpen(claimed->LootBoxID, *claimed->Reward);
        PreparePVEChestPanel();
        _pveChestPanel->UpdateView();
        _pveSkillsPanel->Refresh();
    });
    GlobalLoadingThrobber::Show(this, [this] { return _claimPVEChestCallbackReturn; });
}

REGISTER(UIMissionSelectMenuDM);
REGISTER(UIMissionSelectMenu);
