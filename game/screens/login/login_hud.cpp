#include "screens/login/login_hud.h"
#include "base/register.h"
#include "config/build_info.h"
#include "config/web_addresses.h"
#include "core/game_state_manager.h"
#include "core/global_manager.h"
#include "engine/app/input.h"
#include "engine/draw/sprite.h"
#include "engine/ui/image.h"
#include "engine/ui/text.h"
#include "platform/social_network.h"
#include "profile/tutorial_controller.h"
#include "profile/user_profile.h"
#include "profile/user_profile_data.h"
#include "profile/user_profile_settings.h"
#include "screens/menu/outgame_scene.h"
#include "services/login/login_calls.h"
#include "services/login/login_manager.h"
#include "ui/localization/gui_text.h"

void UILoginHUD::OnInit() {
    UIOutgameSceneController::ResumeMusic();  // a reload may have cut off a duel, a search or a chest
    PlayFabLoginCalls::OnMayLeaveLoginScreen.Add(this, [] { LoadMainMenuOrStartTutorial(); });
    PlayFabLoginCalls::OnFBLinkFail.Add(this, [this] { SetIsLoading(false); });
}

void UILoginHUD::OnPrepare() {
    SetIsLoading(true);
    ShowVersionInfo();
    _fbLoginButton->SetActive(SocialNetwork::instance && !PlayFabLoginCalls::fbLoginCancelled);
    const WebAddresses& pages = WebAddresses::Get();
    _termsDescription->object->SetActive(!pages.terms.empty() && !pages.privacy.empty());
    GlobalManager::GameInitialized.Add(this, &UILoginHUD::OnGameInitialized);  // last: it may run at once
}

void UILoginHUD::SetIsLoading(bool isLoading) {
    _loadingThrobber->SetActive(isLoading);
    _loginPanel->SetActive(!isLoading);
    if (!isLoading) NameKnownPlayer();
}

// Whoever has logged out sees a new player start at nothing. This is his way back, and so the golden button.
// The other one says what it does: who sat in the first lesson after it thought his account gone. A guest who
// has played here comes back by it with all that he has.
void UILoginHUD::NameKnownPlayer() {
    const std::string name = _fbLoginButton->IsActiveSelf() ? SocialNetwork::instance->KnownName() : "";
    const bool hasPlayed = Ref(UserProfile::Current())->Settings->PVPTutorialEnded();
    _guestLabel->SetText(GuiText(name.empty() || hasPlayed ? "LOGIN_GUEST" : "LOGIN_ANEW"));
    _fbLoginLabel->SetText(name.empty() ? GuiText("LOGIN_SOCIAL")
                                        : GuiText("PERSON_CONTINUE", Text::Escape(name)));
    Object *first = _guestButton, *second = _fbLoginButton;
    if (!name.empty()) std::swap(first, second);
    first->SetSiblingIndex(0);
    first->Get<Image>()->sprite = Sprite::Find("kit/button_gold");
    second->Get<Image>()->sprite = Sprite::Find("kit/button_blue");
}

void UILoginHUD::ShowVersionInfo() {
    VersionManager::LoadBuildInfo();
    const BuildInfo& build = *Ref(BuildInfo::Instance());
    _version->SetText(build.ReleaseProduction ? Concat(build.ReleaseVersion, " (", build.version, ")")
                                              : Concat(build.version, " (", build.branch, ")"));
}

void UILoginHUD::OnGameInitialized() {
    LogInfo("Facebook login: ", LoginManager::UseFacebookToLogin());
    LogInfo("Guest login: ", LoginManager::UseGuestToLogin());
    LogInfo("Is logged in: ", UserProfile::IsLoggedIn);
    if (LoginManager::CanAutoGoToMainMenu())
        LoadMainMenuOrStartTutorial();
    else
        SetIsLoading(false);
}

// The program may have ended between the server's booking of the first duel and the note that it is over. The
// server would refuse a second one. A note that says "not over" is a developer's, who wants it again.
static void CatchUpWithFirstDuel(UserProfile& profile) {
    const ArenaProgress* arena = profile.Data->FindArenaProgress("arena_tutorial");
    if (!arena || arena->GamesWon == 0 || profile.Settings->Item(PlayerSettingsType::PVPTutorialState))
        return;
    TutorialController::CompleteTutorialStep(TutorialStep::match_end);
    profile.Settings->SetPVPTutorialEnded(1);
}

static void EndTutorial(UserProfileSettings& settings) {
    if (settings.PVPTutorialEnded() && settings.IsTutorialStepCompleted(TutorialStep::MainMenuFTUEEnd))
        return;
    settings.SetAllTutorialStepsTo(true);
    settings.SetPVPTutorialEnded(1);
}

void UILoginHUD::LoadMainMenuOrStartTutorial() {
    CatchUpWithFirstDuel(*Ref(UserProfile::Current()));
    if (TutorialController::endsAtLogin) EndTutorial(*Ref(UserProfile::Current())->Settings);
    if (TutorialController::isSkipped || Ref(UserProfile::Current())->Settings->PVPTutorialEnded())
        return GameStateManager::GoToState(GameStateType::MainMenu, true);
    LogInfo("TUTORIAL PVP started");
    TutorialController::CompleteTutorialStep(TutorialController::NewStep::tutorial_start);
    GameStateManager::GoToState(GameStateType::GamePVP);
}

void UILoginHUD::OnFacebookLoginClick() {
    LogInfo("Choose UseFacebookToLogin");
    SetIsLoading(true);
    LoginManager::LinkAccountWithFacebook(AnalyticsSocialLoginPlace::LoginHUD);
}

void UILoginHUD::OnPlayAsGuestClick() {
    LogInfo("Choose USeGuestToLogin");
    SetIsLoading(true);
    if (!UserProfile::IsLoggedIn) return LoginManager::StartLogInProcedure();
    LoginManager::SetUseGuestToLogin(true);
    LoadMainMenuOrStartTutorial();
}

void UILoginHUD::OnTermsDescriptionClick() {
    std::string link = _termsDescription->LinkAt(Input::PointerPosition());
    if (link == "tos") WebAddresses::Open(WebAddresses::Get().terms);
    if (link == "pp") WebAddresses::Open(WebAddresses::Get().privacy);
}

REGISTER(UILoginHUDDM);
REGISTER(UILoginHUD);
