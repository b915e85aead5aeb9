/*
 * Keeps the HUD of the menus in step with the profile and with what is open: the two balances, the
 * avatar's face, the lives bar, and the choice between the settings and the return button. OnInit
 * subscribes to the events of the inventory and of both menu groups. Balances and face are written
 * by those events and again in OnUpdateView, while the buttons follow the menu events. Taps open
 * popups or pages, and FlyReward lets other screens send coins and bucks flying to their signs.
 */
#include "screens/menu/outgame_hud.h"
#include "base/format.h"
#include "base/register.h"
#include "config/init_data.h"
#include "engine/motion/tween.h"
#include "engine/scenes/scene.h"
#include "engine/ui/canvas.h"
#include "engine/ui/rect_transform.h"
#include "engine/ui/text.h"
#include "profile/items/item_kinds.h"
#include "profile/user_profile.h"
#include "profile/user_profile_inventory.h"
#include "screens/arena_select/arena_select_menu.h"
#include "screens/main_page/main_menu.h"
#include "screens/mission_map/mission_select_menu.h"
#include "screens/player_stats/statistics_popup.h"
#include "screens/settings/rate_us_manager.h"
#include "screens/settings/settings_popup.h"
#include "screens/shop/shop_menu.h"
#include "ui/kit/goods.h"
#include "ui/widgets/currency_animation.h"

namespace {
constexpr float flightTime = 0.75f, hopTime = 0.07f;  // seconds
constexpr float hopScale = 1.25f;

void WriteBalance(Text* text, int balance) { text->SetText(Format("{0:n0}", balance)); }

// The pages have a camera of their own, so the way leads over the screen.
void Fly(CurrencyAnimation* flock, const Object* from, Object* sign, int amount) {
    // A reward in one currency passes 0 for the other, whose sign then stays still.
    if (amount <= 0) return;
    Vector2 pixels = from->Rect()->RootCanvas()->WorldToScreen(Vector2(from->Rect()->WorldCenter()));
    flock->Animate(sign->Rect()->RootCanvas()->ScreenToWorld(pixels), sign->Position(), amount, nullptr,
                   nullptr);
    // Another reward may come while the sign still hops. The old tween is cancelled and the scale
    // set back to 1, or the new hop would start from a half-grown sign.
    Tweens::CancelAll(sign);
    sign->SetLocalScale({1, 1, 1});
    ScaleTo(sign, {hopScale, hopScale, 1}, hopTime).After(flightTime).PingPong(3);
}

// Asks the group afresh instead of remembering the last event, so the answer also holds when it is
// the pages that report a change.
bool IsReturnNeeded() {
    return UIMenuGroup::IsOpen(TypeOf<UIArenaSelectMenuDM>()) ||
           UIMenuGroup::IsOpen(TypeOf<UIMissionSelectMenuDM>());
}
}  // namespace

void UIOutgameHUD::OnInit() {
    UserProfileInventory::onSoftCurrencyChanged.Add(
        this, [this](int, int coins) { WriteBalance(_scValueTMP, coins); });
    UserProfileInventory::onHardCurrencyChanged.Add(
        this, [this](int, int bucks) { WriteBalance(_hcValueTMP, bucks); });
    // An answer may come late: to a mission that he has left since.
    UserProfileInventory::onLifeCurrencyChanged.Add(this, [this](int, int) { RebuildLifeBar(); });
    UserProfileInventory::onAvatarSelected.Add(this, [this](const std::string&) { ShowFace(); });
    UIMenuGroup::onMenuChanged.Add(this, &UIOutgameHUD::OnMenuChanged);
    UITivaneMenuGroup::onMenuChanged.Add(this, [this](const Type&) { ShowButtonsOfPages(); });
    // Hidden until the mission menu opens, see OnMenuChanged.
    _liveBarPanel->SetActive(false);
    if (UIPanel* bar = LifeBar()) bar->Init(this);
    // Without an inventory the bar is left alone for now; the next change of lives builds it.
    if (_userProfile->Inventory) RebuildLifeBar();
    ShowSettingsButton();
}

void UIOutgameHUD::OnFlushView() {
    if (UIPanel* bar = LifeBar()) bar->FlushView();
}

void UIOutgameHUD::OnDeInit() {
    // Each subscription made in OnInit needs its counterpart here: the events are static and can
    // outlive the HUD, and the handlers hold a bare pointer to it.
    UserProfileInventory::onSoftCurrencyChanged.RemoveAll(this);
    UserProfileInventory::onHardCurrencyChanged.RemoveAll(this);
    UserProfileInventory::onLifeCurrencyChanged.RemoveAll(this);
    UserProfileInventory::onAvatarSelected.RemoveAll(this);
    UIMenuGroup::onMenuChanged.RemoveAll(this);
    UITivaneMenuGroup::onMenuChanged.RemoveAll(this);
}

void UIOutgameHUD::OnUpdateView() {
    if (!_userProfile->Inventory) return;
    WriteBalance(_scValueTMP, _userProfile->Inventory->SoftCurrency());
    WriteBalance(_hcValueTMP, _userProfile->Inventory->HardCurrency());
    ShowFace();
}

void UIOutgameHUD::ShowFace() { _face->Show(_userProfile->Inventory->GetCurrentlySelectedAvatar()->Icon()); }

void UIOutgameHUD::FlyReward(const Object* from, int coins, int bucks) {
    auto* hud = Scenes::FindFirst<UIOutgameHUD>();
    // Without a HUD in the scene, or a canvas to start from, only the flight is lost: the balances
    // are written elsewhere.
    if (!hud || !from->Rect()->RootCanvas()) return;
    Fly(hud->_flyingCoins, from, hud->_coinSign, coins);
    Fly(hud->_flyingBucks, from, hud->_buckSign, bucks);
}

// ---- Which buttons are there

void UIOutgameHUD::OnMenuChanged(UIMenuDM* top, int) {
    // No top menu means that the group is empty and the pages are in sight again. A menu other
    // than the two that need a way back falls through both branches and leaves the buttons as they
    // are.
    if (!top) {
        ShowSettingsButton();
        _profileButton->SetActive(true);
        _liveBarPanel->SetActive(false);
    } else if (IsReturnNeeded()) {
        ShowReturnButton();
        _profileButton->SetActive(false);
        // Arenas don't bring the lives up. Once shown, the bar stays until no menu is left.
        if (TypeOfObject(*top) == &TypeOf<UIMissionSelectMenuDM>()) _liveBarPanel->SetActive(true);
    }
}

// The pages may come to rest, or refuse to move, below a menu that still needs its way back.
void UIOutgameHUD::ShowButtonsOfPages() {
    if (!IsReturnNeeded()) ShowSettingsButton();
}

void UIOutgameHUD::ShowSettingsButton() {
    // Each of the two Show methods first hides the other's button, so a caller switches with one
    // call.
    HideReturnButton();
    _settingsButton->SetActive(true);
}

void UIOutgameHUD::ShowReturnButton() {
    HideSettingsButton();
    _returnButton->SetActive(true);
}

// ---- Taps

void UIOutgameHUD::OnSettingsClick() { UIPopupGroup::Open(std::make_shared<UISettingsPopupDM>()); }

void UIOutgameHUD::OnProfileClick() { UIPopupGroup::Open(std::make_shared<UICharacterStatsPopupDM>()); }

void UIOutgameHUD::OnReturnClick() {
    // An open challenge has the first say: if LeaveChallenge returns true, the tap is used up and
    // no page is opened.
    if (auto* arenas = Scenes::FindFirst<UIArenaSelectMenu>(); arenas && arenas->LeaveChallenge()) return;
    UITivaneMenuGroup::Open(std::make_shared<UIMainMenuDM>());
    if (auto* rateUs = RateUsManager::Instance()) rateUs->UpdateState(RequestType::Auto);
    ShowButtonsOfPages();
}

void UIOutgameHUD::OnSCClick() {
    // The template argument chooses the category in which the shop starts: soft currency here,
    // hard currency in OnHCClick.
    UITivaneMenuGroup::Open(std::make_shared<UIShopMenuStartingCategoryDMOf<UIShopSoftCategoryDM>>());
}

void UIOutgameHUD::OnHCClick() {
    UITivaneMenuGroup::Open(std::make_shared<UIShopMenuStartingCategoryDMOf<UIShopHardCategoryDM>>());
}

REGISTER(UIOutgameHUDDM);
REGISTER(UIOutgameHUD);
