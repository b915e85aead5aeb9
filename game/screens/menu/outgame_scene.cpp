/*
 * Runs what happens when the player arrives at the menu scene. Start sets off the teller of
 * pending grants and then, unless a duel is under way, puts the menu music back and goes through
 * the prompts that may be due. The menu group's OnInit opens the mission map after a mission and
 * arranges the starter pack offer. What has to wait runs in routines that look again frame by
 * frame, so its conditions are tested late and not on arrival.
 */
#include "screens/menu/outgame_scene.h"
#include <algorithm>
#include "backend/backend_client.h"
#include "backend/untold.h"
#include "base/date_conversions.h"
#include "base/log.h"
#include "base/parse_number.h"
#include "base/register.h"
#include "core/game_state_manager.h"
#include "core/global_manager.h"
#include "core/sound/sound_manager.h"
#include "core/store/prefs_keys.h"
#include "engine/app/prefs.h"
#include "engine/app/time.h"
#include "engine/audio/audio_source.h"
#include "engine/ui/text.h"
#include "profile/shop/promotions_data.h"
#include "profile/tutorial_controller.h"
#include "pvp/game_pvp_game_state.h"
#include "pvp/gameplay_controller_pvp.h"
#include "pvp/pvp_game_info.h"
#include "screens/common/grant_text.h"
#include "screens/mission_map/mission_select_menu.h"
#include "screens/payback/ui_payback_popup.h"
#include "screens/settings/rate_us_manager.h"
#include "screens/shop/special_offer_popup.h"
#include "screens/social_network/facebook_login_popup.h"
#include "services/ads/ad_system.h"
#include "social/engagement.h"
#include "ui/framework/floating_text.h"
#include "ui/framework/ui_popup.h"
#include "ui/framework/ui_tivane_menu.h"
#include "ui/localization/gui_text.h"

namespace {
constexpr int64_t paybackPause = 60 * 60 * 1000;  // milliseconds
constexpr float restTime = 0.5f;                  // seconds

bool ComesFrom(GameStateType type) {
    return GameStateManager::Previous() && GameStateManager::Previous()->Type == type;
}

// A duel the player quit doesn't count, nor one that left no info; a mission counts however it
// ended.
bool HasJustPlayed() {
    const PVPGameInfo* duel = GameplayControllerPVP::LastPVPGameInfo();
    return ComesFrom(GameStateType::GamePVE) ||
           (ComesFrom(GameStateType::GamePVP) && duel && !duel->PlayerQuit);
}

Routine LogWhenShown() {
    co_await EndOfFrame{};
    LogInfo("The main menu is shown");
}

// A popup that has just closed may yet reload the game, and a lesson has its own words to be read.
bool CanRead() {
    return Engagement::IsAtRest() && !UITivaneMenuGroup::IsInTutorial() && !BackendClient::IsOutdated() &&
           !FloatingTextController::IsShown();
}

// One after the other.
Routine TellGrants() {
    while (true) {
        // The quiet has to be unbroken: if CanRead fails after 0.4 seconds, the count starts again
        // at 0. As restTime is above zero, each turn of the outer loop waits at least a frame,
        // also when there is no grant.
        for (float rest = 0; rest < restTime; rest = CanRead() ? rest + Time::UnscaledDelta() : 0)
            co_await NextFrame{};
        const std::optional<Untold> grant = Untold::Oldest();
        if (!grant) continue;
        const std::string reason = GuiText(grant->Reason, Text::Escape(grant->About));
        const std::string brought = GrantText(grant->Brought);
        // The grant is struck out by the callback and not here, so it stays on the list until
        // then; CanRead holds back the next turn while a text is shown.
        FloatingTextController::Show(brought.empty() ? reason : Concat(reason, "<br>", brought), {},
                                     [id = grant->Id] { Untold::StrikeOut(id); });
    }
}

void OfferStarterPack() {
    auto promotion = GlobalManager::SpecialOfferManager()->GetAvailableStarterPackPromotion();
    // Tested when the wait is over, since another popup may have opened meanwhile. In that case
    // the offer is dropped, not put off.
    if (!promotion || UIPopupGroup::IsPopupOpen()) return;
    LogInfo("Open StarterPack Promotion!");
    UISpecialOfferPopup::Offer(promotion);
}
}  // namespace

void UIOutgameSceneController::Start() {
    UISceneController::Start();
    StartRoutine(TellGrants());
    if (Engagement::IsInDuel()) return;  // he only passes through
    StartRoutine(LogWhenShown());
    ResumeMusic();
    // Null unless the previous state was a duel, so the payback is offered only after one.
    auto* duel = dynamic_cast<GamePVPGameState*>(GameStateManager::Previous());
    if (duel && CanWatchAd()) UIPaybackPopup::Offer(*_adSystem, duel->CoinsAvailableForRecovery.value_or(0));
    CheckIfNeedToShowFbPopup();
    if (auto* rateUs = RateUsManager::Instance()) rateUs->UpdateState(RequestType::Auto);
}

void UIOutgameSceneController::CheckIfNeedToShowFbPopup() {
    if (TutorialController::StepCompleted(TutorialStep::MainMenuFTUEEnd)) UIFacebookLoginPopup::OpenIfDue();
}

// Not by PlayLoop, which does nothing while music is off: switching it on would then find no clip.
void UIOutgameSceneController::ResumeMusic() {
    SoundManager* sounds = SoundManager::Instance();
    if (!sounds) return;
    auto music = std::ranges::find(sounds->Sounds(), SoundId::menu_music, &SoundWithId::Id);
    if (music == sounds->Sounds().end() || music->AudioClips.empty()) return;
    AudioSource* loop = sounds->LoopAudioSource();
    // Music that already plays this clip is left alone, so that a return to the menu doesn't
    // disturb it.
    if (loop->clip == music->AudioClips.front() && loop->IsPlaying()) return;
    loop->clip = music->AudioClips.front();
    loop->volume = music->Volume;
    sounds->SetMusic();
}

// A clock that was ahead once leaves a time in the future: that counts as long ago.
bool UIOutgameSceneController::CanWatchAd() {
    // No readable number means no payback yet. Exactly one hour ago is still too soon: with now at
    // 10000000, 6400000 is refused and 6399999 passes.
    auto lastPayback = ParseWrittenNumber<int64_t>(Prefs::GetString(PrefsKeys::RecoveryAdTime));
    const int64_t now = ToTimestamp(DateTime::UtcNow());
    return !lastPayback || *lastPayback > now || *lastPayback < now - paybackPause;
}

void UIOutgameMenuGroup::OnInit() {
    UIMenuGroup::OnInit();
    if (Engagement::IsInDuel()) return;
    // The pages are hidden only if the map did open; hiding them regardless could leave the player
    // with neither.
    if (ComesFrom(GameStateType::GamePVE) && TryOpen(std::make_shared<UIMissionSelectMenuDM>(), false, {}))
        UITivaneMenuGroup::SetVisible(false);
    if (TutorialController::StepCompleted(TutorialStep::MainMenuFTUEEnd) && HasJustPlayed())
        StartRoutine(WaitForPopup(&TypeOf<UISpecialOfferPopupDM>(), OfferStarterPack));
}

// The callback is taken by value, so the routine keeps its own copy while it is suspended; a
// reference could dangle by the time it is called.
Routine UIOutgameMenuGroup::WaitForPopup(const Type* dataModelType, std::function<void()> callback) {
    while (!UIPopupGroup::IsPopupAvailable(*dataModelType)) co_await NextFrame{};
    callback();
}

REGISTER(UIOutgameSceneController);
REGISTER(UIOutgameMenuGroup);
