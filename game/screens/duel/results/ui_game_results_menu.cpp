#include "screens/duel/results/ui_game_results_menu.h"
#include "base/register.h"
#include "config/sprites_manager.h"
#include "core/sound_manager.h"
#include "engine/scenes/scene.h"
#include "engine/ui/image.h"
#include "engine/ui/text.h"
#include "pvp/gameplay_controller_pvp.h"
#include "ui/elements/interactable_element.h"
#include "ui/localization/localization_service.h"

void UIGameResultsMenu::OnUpdateView() {
    struct Look {
        const char *text, *emblem;
    };
    constexpr Look lost{"LOSE", "kit/defeat"}, drawn{"DRAW", "kit/draw"}, won{"WIN", "kit/victory"};
    const PVPGameInfo& duel = *DataModel()->GameInfo;
    MatchResult result = duel.LocalPlayerMatchResult;
    const Look& look = result == MatchResult::Win ? won : result == MatchResult::Draw ? drawn : lost;
    _title->SetText(LocalizationService::Instance()->GetFromFile("GUI", look.text));
    _emblem->sprite = Sprite::Find(look.emblem);
    _localAvatar->sprite = SpritesManager::GetSprite(SpriteType::Avatar, duel.LocalPlayer.AvatarId);
    _remoteAvatar->sprite = SpritesManager::GetSprite(SpriteType::Avatar, duel.RemotePlayer.AvatarId);
    _againButton->SetInteractable(true);
    SoundManager::Instance()->PlaySound(result == MatchResult::Win ? SoundId::gameplay_match_won
                                                                   : SoundId::gameplay_match_lost);
}

void UIGameResultsMenu::PlayAgain() {
    _againButton->SetInteractable(false);
    if (auto* duel = Scenes::FindFirst<GameplayControllerPVP>()) duel->OnBallSelected();
}

REGISTER(UIGameResultsMenuDM);
REGISTER(UIGameResultsMenu);
