/*
 * Dresses a button for whatever level the map gives it, and answers taps on it. Since one button
 * serves many levels in turn, initializing sets arrows, containers and stars anew, and hiding
 * marks the button as spare through its row. A tap goes out as an event for an unlocked level and
 * ends in a notice for the others.
 */
#include "screens/mission_map/level_button.h"
#include "base/register.h"
#include "core/time/custom_waits.h"
#include "engine/draw/particles.h"
#include "engine/ui/image.h"
#include "engine/ui/text.h"
#include "ui/elements/interactable_element.h"
#include "ui/framework/notice.h"

namespace {
// Has to equal the menu's number of columns, or the upward arrows would stand at the wrong levels.
constexpr int levelsInRow = 4;
constexpr Color earnedStar{1, 1, 1, 1}, fadedStar{0, 0, 0, 0.5f};
}  // namespace

void UILevelSelectButtonPanel::Awake() {
    _button->pointerClick.Add(this, [this](PointerEventData*, bool) { OnClick(); });
}

void UILevelSelectButtonPanel::Initialize(int row, int index, int maxIndex, bool unlocked, int stars,
                                          bool greyedOut, LevelDifficutly levelDifficulty) {
    Row = row;
    Index = index;
    Unlocked = unlocked && !greyedOut;
    object->name = Concat("Level ", index);
    object->SetActive(true);
    _indexLabel->SetText(ToText(index));
    _difficultyIndicator->SetActive(levelDifficulty == LevelDifficutly::Hard);

    // In rows of four, level 2 points right, 4 up, 6 left and 8 up. The last level points nowhere.
    const bool leadsOn = !greyedOut && index != maxIndex, leadsUp = index % levelsInRow == 0;
    SetArrowActive(Arrow::Up, leadsOn && leadsUp);
    SetArrowActive(Arrow::Left, leadsOn && !leadsUp && row % 2 == 1);
    SetArrowActive(Arrow::Right, leadsOn && !leadsUp && row % 2 == 0);
    // The road bends outward at the row's end, and the arrow lies on it.
    _upArrow->SetLocalScale({row % 2 == 0 ? 1.0f : -1.0f, 1, 1});

    _greyedOutContainer->SetActive(greyedOut);
    _unlockedContainer->SetActive(Unlocked);
    _nextContainer->SetActive(stars == 0);
    ShowLocked(!Unlocked && !greyedOut);
    for (size_t i = 0; i < _stars.size(); ++i) _stars[i]->SetColor(int(i) < stars ? earnedStar : fadedStar);
}

void UILevelSelectButtonPanel::SetArrowActive(Arrow arrow, bool active) {
    (arrow == Arrow::Left ? _leftArrow : arrow == Arrow::Right ? _rightArrow : _upArrow)->SetActive(active);
}

void UILevelSelectButtonPanel::Hide() {
    // Index stays as it was, so a search by number has to ask Visible() too.
    Row = -1;
    object->SetActive(false);
}

void UILevelSelectButtonPanel::OnClick() {
    if (Unlocked) return onLevelSelected(Index);
    const bool isBuilt = !_greyedOutContainer->IsActiveSelf();
    ShowNotice(isBuilt ? "FT_PvE_MISSION_LOCKED" : "FT_PvE_NO_MORE_MISSIONS");
}

void UILevelSelectButtonPanel::ShowLocked(bool isLocked) { _lockedChains->SetActive(isLocked); }

Routine UILevelSelectButtonPanel::PlayUnlockAnimation() {
    // Unlocked isn't touched here. The chains come back just for the animation and go when it has
    // ended.
    ShowLocked(true);
    _padlockAnimator->Play("PVE_unlock");
    co_await CustomWaits::WaitForAnimationToEnd{_padlockAnimator};
    ShowLocked(false);
    _glow->Play();
}

REGISTER(UILevelSelectButtonPanel);
