/*
 * Fills a choice screen with the player's face, trophies and stars, and sends each button on its
 * way: two open further menus, while the tutorial's changes the game state directly.
 */
#include "screens/mission/battle_select_menu.h"
#include "base/format.h"
#include "base/register.h"
#include "core/game_state_manager.h"
#include "engine/ui/image.h"
#include "engine/ui/text.h"
#include "profile/user_profile.h"
#include "profile/user_profile_statistics.h"
#include "pve/pve_data.h"
#include "screens/arena_select/arena_select_menu.h"
#include "screens/mission/mission_views.h"
#include "screens/mission_map/mission_select_menu.h"
#include "ui/localization/sprite_strings.h"

void UIBattleSelectMenu::OnUpdateView() {
    _playerAvatarImage->sprite = MissionViews::FaceOf(*_userProfile);
    _trophiesTMP->SetText(
        Format("{0}{1:n0}", TMPSpriteStrings::Trophy, _userProfile->Statistics->Trophies()));
    // Reads 12/90 when the counts are 12 and 90.
    _totalStarsTMP->SetText(Concat(_pveData->StarCount(), "/", _pveData->TotalStarsAvailable()));
}

void UIBattleSelectMenu::OnPvPButtonClick() { UIMenuGroup::Open(std::make_shared<UIArenaSelectMenuDM>()); }
void UIBattleSelectMenu::OnMissionButtonClick() {
    UIMenuGroup::Open(std::make_shared<UIMissionSelectMenuDM>());
}
// Goes to the same state as a duel, without a menu in between.
void UIBattleSelectMenu::OnTutorialButtonClick() { GameStateManager::GoToState(GameStateType::GamePVP); }

REGISTER(UIBattleSelectMenuDM);
REGISTER(UIBattleSelectMenu);
