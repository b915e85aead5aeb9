#include "screens/menu/outgame_scene.h"
#include "base/date_conversions.h"
#include "base/parse_number.h"
#include "base/register.h"
#include "core/game_state_manager.h"
#include "core/prefs_keys.h"
#include "engine/app/prefs.h"
#include "screens/mission_map/mission_select_menu.h"
#include "ui/framework/ui_popup.h"
#include "ui/framework/ui_tivane_menu.h"

namespace {
constexpr int64_t paybackPause = 60 * 60 * 1000;  // milliseconds

bool ComesFrom(GameStateType type) {
    return GameStateManager::Previous() && GameStateManager::Previous()->Type == type;
}
}  // namespace

void UIOutgameSceneController::Start() { UISceneController::Start(); }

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
