/*
 * Gives five console commands their names at the start and holds their handlers. These act on the
 * language service, a popup, a stored preference or the current profile's tutorial settings.
 * Without a current profile the two tutorial commands change nothing and answer false.
 */
#include "devtools/console_commands.h"
#include "base/parse_number.h"
#include "base/register.h"
#include "core/store/prefs_keys.h"
#include "engine/app/prefs.h"
#include "engine/scenes/scene.h"
#include "profile/tutorial_controller.h"
#include "profile/user_profile.h"
#include "profile/user_profile_settings.h"
#include "screens/payback/ui_payback_popup.h"
#include "ui/localization/localization_service.h"

namespace {
// The number is taken from index 1, so a shorter list gives none.
std::optional<int> FirstNumber(const DebugConsole::Arguments& args) {
    return args.size() > 1 ? ParseWrittenNumber<int>(args[1]) : std::nullopt;
}
}  // namespace

void ConsoleCommands::Start() {
    DebugConsole::RegisterCommand("lng", ChangeLanguage);
    DebugConsole::RegisterCommand("payback", Payback);
    DebugConsole::RegisterCommand("resetad", ResetAd);
    DebugConsole::RegisterCommand("resettutorial", ResetTutorial);
    DebugConsole::RegisterCommand("skiptutorial", SkipTutorial);
}

std::any ConsoleCommands::ChangeLanguage(const Arguments& args) {
    Ref<LocalizationService> texts = LocalizationService::Instance();
    // The cast makes -1 a huge index, so the one comparison below refuses both ends: with 3
    // languages, 0 to 2 pass, while 3 and -1 answer false.
    const size_t index = size_t(FirstNumber(args).value_or(-1));
    if (index >= texts->Languages.size()) return false;
    texts->SetLanguage(texts->Languages[index]);
    return std::string("Language changed");
}

std::any ConsoleCommands::Payback(const Arguments& args) {
    auto offer = std::make_shared<UIPaybackPopupDM>();
    offer->CoinsRecovered = FirstNumber(args).value_or(0);
    // Zero, typed or put in for a missing number, answers false before a popup is opened.
    return offer->CoinsRecovered != 0 && UIPopupGroup::Open(offer);
}

std::any ConsoleCommands::ResetAd(const Arguments&) {
    Prefs::SetString(PrefsKeys::RecoveryAdTime, "0");
    return true;
}

std::any ConsoleCommands::ResetTutorial(const Arguments&) {
    UserProfile* profile = UserProfile::Current();
    if (!profile) return false;
    profile->Settings->SetAllTutorialStepsTo(false);
    // SkipTutorial has no counterpart to this and leaves the PVP value as it was.
    profile->Settings->SetPVPTutorialEnded(0);
    return true;
}

std::any ConsoleCommands::SkipTutorial(const Arguments&) {
    UserProfile* profile = UserProfile::Current();
    if (!profile) return false;
    profile->Settings->SetAllTutorialStepsTo(true);
    if (auto* tutorials = Scenes::FindFirst<TutorialController>()) tutorials->Dismiss();
    return true;
}

REGISTER(DebugConsole);
REGISTER(ConsoleCommands);
