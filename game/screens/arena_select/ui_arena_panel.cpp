/*
 * Fills an arena's card from its data model and answers taps on it. A refresh writes the texts,
 * the trophy bar and the picture, and settles whether the card looks locked. Whether it is locked
 * is worked out from the arena and the progress each time, while Prefs remembers which unlockings
 * have been played. A refresh never starts the unlocking; that takes a call of
 * TryAnimatingUnlocking with true.
 */
#include "screens/arena_select/ui_arena_panel.h"
#include <algorithm>
#include "base/format.h"
#include "base/register.h"
#include "config/sprites_manager.h"
#include "core/sound/play_sound.h"
#include "engine/app/prefs.h"
#include "engine/motion/animator.h"
#include "engine/ui/image.h"
#include "engine/ui/text.h"
#include "screens/arena_select/arena_select_menu.h"
#include "ui/framework/notice.h"
#include "ui/localization/localization_service.h"
#include "ui/localization/sprite_strings.h"

namespace {
constexpr float unlockTime = 1.5f;  // seconds of the clip "Unlock"
constexpr const char *coin = TMPSpriteStrings::SoftCurrency, *trophy = TMPSpriteStrings::Trophy;
}  // namespace

std::string UIArenaPanel::Title() const {
    return LocalizationService::Instance()->GetFromFile("GUI", Arena::GetLocKey(Id()),
                                                        DataModel()->Arena->DisplayName());
}

// The first tier is open even without progress; a higher one without progress counts as locked.
bool UIArenaPanel::IsLocked() const {
    const UIArenaPanelDM& card = *DataModel();
    return card.Arena->Tier() != 1 && !(card.Progress && card.Progress->Unlocked);
}

// False under a parent that is no arena menu, and OnClick then does nothing.
bool UIArenaPanel::IsSelected() const {
    auto* menu = dynamic_cast<UIArenaSelectMenu*>(Parent());
    return menu && menu->SelectedArena() == this;
}

void UIArenaPanel::OnUpdateView() {
    const Arena& arena = *DataModel()->Arena;
    _nameTMP->SetText(Title());
    _prizeTMP->SetText(Format("{0:N0}", arena.Prize()));
    _entryFeeTMP->SetText(Format("{0:n0}{1}", arena.EntryFee(), coin));
    _unlockTrophyAmountTMP->SetText(Format("{0:n0}{1}", arena.UnlockAtRating(), trophy));
    _trophiesWonTMP->SetText(Concat(trophy, "+", arena.TrophiesWon()));
    _trophiesLostTMP->SetText(Concat(trophy, "-", arena.TrophiesLost()));
    TryAnimatingUnlocking(false);
    int points = DataModel()->Progress ? DataModel()->Progress->RankingPoints : 0;
    points = std::min(points, arena.MaxTrophies());  // more can be won here, but the goal is reached
    // 250 points with a goal of 200 were cut to 200 above, so the bar is 200/200 = 1. A goal of 0
    // is divided as 1 and gives an empty bar.
    _trophiesSlider->fillAmount =
        std::clamp(float(points) / float(std::max(1, arena.MaxTrophies())), 0.f, 1.f);
    _totalTrophiesTMP->SetText(Format("{0}{1:n0}/{2:n0}", trophy, points, arena.MaxTrophies()));
    _background->sprite = SpritesManager::GetSprite(SpriteType::ArenaIcon, Id());
}

void UIArenaPanel::ShowLocked(bool isLocked) {
    _lockedContainer->SetActive(isLocked);
    _unlockedContainer->SetActive(!isLocked);
    _background->material = isLocked ? _grayscaleMaterial : nullptr;
}

void UIArenaPanel::TryAnimatingUnlocking(bool isCalledAfterScroll) {
    std::string key = DataModel()->Arena->DisplayName() + "ShouldAnimate";
    bool isNew = Prefs::GetInt(key) != 1 && !IsLocked() && Id() != "arena_1";
    // Before the scroll a new arena is shown plainly open, and its key stays unset for the later
    // call.
    if (isNew && isCalledAfterScroll)
        StartRoutine(Unlock(key));
    else
        SetActiveElements();
}

// Takes the key by value, as the routine outlives the caller's string. The lock is put back first
// so that there is something to burst. The key is written last: a routine cut short before that
// leaves the unlocking to be played again.
Routine UIArenaPanel::Unlock(std::string prefsKey) {
    ShowLocked(true);
    _lockedAnimator->SetTrigger("unlock");
    co_await Seconds{unlockTime};
    ShowLocked(false);
    PlaySound(SoundId::menu_reward_claim);
    Prefs::SetInt(prefsKey, 1);
}

void UIArenaPanel::PlayLockedErrorAnimation() { _lockedAnimator->SetTrigger("error"); }

void UIArenaPanel::OnClick() {
    if (!IsSelected()) return;
    if (!IsLocked()) return DataModel()->OnClick();
    PlayLockedErrorAnimation();
    ShowNotice("FT_ARENA_LOCKED");
}

REGISTER(UIArenaPanelDM);
REGISTER(UIArenaPanel);
