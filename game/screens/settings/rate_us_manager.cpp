/*
 * Decides when the rating popup may appear. Wins are counted as they happen and weighed when
 * UpdateState gets Auto, while closing a chest or upgrade popup can lead to the question directly.
 * Both ways end in ShowPopup, which checks the stored pause, an earlier rating and what else is
 * going on. The pause and the rating are kept in Prefs, the win counts only in memory.
 */
#include "screens/settings/rate_us_manager.h"
#include "base/date_conversions.h"
#include "base/parse_number.h"
#include "base/register.h"
#include "config/init_data.h"
#include "config/web_addresses.h"
#include "core/store/prefs_keys.h"
#include "engine/app/prefs.h"
#include "engine/scenes/scene.h"
#include "match/player_controller.h"
#include "match/player_info.h"
#include "profile/items/item_kinds.h"
#include "profile/tutorial_controller.h"
#include "pve/pve_data.h"
#include "pvp/gameplay_controller_pvp.h"
#include "screens/chests/open_chest_popup.h"
#include "screens/inventory/upgrade_avatar_popup.h"
#include "screens/settings/rate_us_popup.h"
#include "social/engagement.h"

namespace {
// Ten minutes, in the hours that PauseFor takes: about 0.167. Dividing by 60 instead of 60.0 would
// give 0.
constexpr double firstPause = 10 / 60.0;  // hours after the very first start

bool HasRated() { return Prefs::GetInt(PrefsKeys::RateUsClicked) == 1; }

std::optional<int64_t> ShowTime() {
    return ParseWrittenNumber<int64_t>(Prefs::GetString(PrefsKeys::RateUsShowTime));
}

// Looks through all scenes for a popup of this type that lies under another, then asks whether one
// is open. Types are compared by address.
bool IsOpenOrCovered(const Type& dataModelType) {
    for (Scene* scene : Scenes::All())
        for (Object* root : scene->Roots())
            for (UIPopup* popup : root->FindAllInChildren<UIPopup>(true))
                if (&popup->DataModelType() == &dataModelType && popup->IsCovered()) return true;
    return UIPopupGroup::IsPopupOpen(dataModelType);
}
}  // namespace

void RateUsManager::Init() {
    LogInfo("[RateUS] Started initialize ... ");
    UIPopupGroup::onPopupClosed.Add(this, &RateUsManager::OnPopupClosed);
    AvatarItem::onAvatarUpgraded.Add(this, [this](AvatarItem*, int) { avatarEvolved = true; });
    PVEData::onMissionSucceeded.Add(this, &RateUsManager::OnPVEWon);
    GameplayControllerPVP::OnEndGameRequestCall.Add(this, [this](GameplayController* duel) {
        if (duel->LocalPlayerController()->Info->IsWinner()) OnPVPWon();
    });
    // Only when no time is stored; otherwise each start would put the question off again.
    if (!ShowTime()) PauseFor(firstPause);
}

void RateUsManager::DeInit() {
    UIPopupGroup::onPopupClosed.RemoveAll(this);
    AvatarItem::onAvatarUpgraded.RemoveAll(this);
    PVEData::onMissionSucceeded.RemoveAll(this);
    GameplayControllerPVP::OnEndGameRequestCall.RemoveAll(this);
}

void RateUsManager::UpdateState(RequestType request) {
    if (HasRated()) return;
    if (request == RequestType::PVP)
        ++cumulativePvpWinCount;
    else if (request == RequestType::PVE)
        ++cumulativeMissionWinCount;
    else
        ShowPopupOnMenu();
}

void RateUsManager::ShowPopupOnMenu() {
    // Either count is enough by itself: with the default limits 3 duels or 5 missions will do, but
    // 2 duels and 4 missions will not.
    if (cumulativePvpWinCount >= PVPWinPointsToTrigger || cumulativeMissionWinCount >= PVEPointsToTrigger)
        ShowPopup();
}

void RateUsManager::OpenStore() {
    const std::string store = InitData::StoreURL();
    WebAddresses::Open(store);
    // Without an address no store was opened, so the player must not count as having rated.
    if (!store.empty()) Prefs::SetInt(PrefsKeys::RateUsClicked, 1);
}

void RateUsManager::PauseFor(double hours) {
    Prefs::SetString(PrefsKeys::RateUsShowTime,
                     std::to_string(ToTimestamp(DateTime::UtcNow().AddHours(hours))));
}

void RateUsManager::OnPopupClosed(const Type& dataModelType) {
    const bool isGoodMoment = &dataModelType == &TypeOf<UIOpenChestPopupDM>() ||
                              (&dataModelType == &TypeOf<UIUpgradeAvatarPopupDM>() && avatarEvolved);
    // Another popup of the same kind may still be open or covered; the question then waits for a
    // later closing.
    if (isGoodMoment && !IsOpenOrCovered(dataModelType)) ShowPopup();
}

bool RateUsManager::CanShowPopup() const {
    // A missing show time means no. It is tested before the comparison, which reads its value.
    return !InitData::StoreURL().empty() && !HasRated() &&
           TutorialController::StepCompleted(TutorialStep::MainMenuFTUEEnd) &&
           !GameplayController::Tutorial() && ShowTime() && *ShowTime() < ToTimestamp(DateTime::UtcNow());
}

void RateUsManager::ShowPopup() {
    const Type& prompt = TypeOf<UIRateUsPopupDM>();
    if (CanShowPopup() && UIPopupGroup::IsPopupAvailable(prompt) && !IsOpenOrCovered(prompt) &&
        !Engagement::IsInDuel())
        UIPopupGroup::Open(std::make_shared<UIRateUsPopupDM>());
}

REGISTER(RateUsManager);
