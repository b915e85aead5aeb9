#include "screens/menu/outgame_scene.h"
#include <algorithm>
#include "base/date_conversions.h"
#include "base/parse_number.h"
#include "base/register.h"
#include "core/game_state_manager.h"
#include "core/prefs_keys.h"
#include "core/sound_manager.h"
#include "engine/app/prefs.h"
#include "engine/audio/audio_source.h"
#include "screens/mission_map/mission_select_menu.h"
#include "ui/framework/ui_popup.h"
#include "ui/framework/ui_tivane_menu.h"

namespace {
constexpr int64_t paybackPause = 60 * 60 * 1000;  // milliseconds

bool ComesFrom(GameStateType type) {
    return GameStateManager::Previous() && GameStateManager::Previous()->Type == type;
}
}  // namespace

void UIOutgameSceneController::Start() {
    UISceneController::Start();
    ResumeMusic();
}

// Not by PlayLoop, which does nothing while music is off: switching it on would then find no clip.
void UIOutgameSceneController::ResumeMusic() {
    SoundManager* sounds = SoundManager::Instance();
    if (!sounds) return;
    auto music = std::ranges::find(sounds->Sounds(), SoundId::menu_music, &SoundWithId::Id);
    if (music == sounds->Sounds().end() || music->AudioClips.empty()) return;
    AudioSource* loop = sounds->LoopAudioSource();
    if (loop->clip == music->AudioClips.front() && loop->IsPlaying()) return;
    loop->clip = music->AudioClips.front();
    loop->volume = music->Volume;
    sounds->SetMusic();
}

bool UIOutgameSceneController::CanWatchAd() {
    auto lastPayback = ParseWrittenNumber<int64_t>(Prefs::GetString(PrefsKeys::RecoveryAdTime));
    return !lastPayback || *lastPayback < ToTimestamp(DateTime::UtcNow()) - paybackPause;
}

void UIOutgameMenuGroup::OnInit() {
    UIMenuGroup::OnInit();
    if (ComesFrom(GameStateType::GamePVE) && TryOpen(std::make_shared<UIMissionSelectMenuDM>(), false, {}))
        UITivaneMenuGroup::SetVisible(false);
}

Routine UIOutgameMenuGroup::WaitForPopup(const Type* dataModelType, std::function<void()> callback) {
    while (!UIPopupGroup::IsPopupAvailable(*dataModelType)) co_await NextFrame{};
    callback();
}

REGISTER(UIOutgameSceneController);
REGISTER(UIOutgameMenuGroup);
REGISTER(UITivaneSceneController);
REGISTER(TivaneSceneController);
