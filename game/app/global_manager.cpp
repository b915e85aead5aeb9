/*
 * Starts the managers under the game's root and hands them out to the rest of the program. Start
 * sets up the clock and the tools and asks for the first state, then StartUp takes the other
 * managers in a fixed order, waiting for each step before the next, and ends by firing
 * GameInitialized. The accessors reach either a manager through the root's Get or a tool inside
 * _tools, and give null while there is no root.
 */
#include "core/global_manager.h"
#include "app/pause_manager.h"
#include "backend/backend_client.h"
#include "base/date_conversions.h"
#include "base/register.h"
#include "config/arena_set.h"
#include "config/init_data.h"
#include "config/time_manager.h"
#include "core/game_state_manager.h"
#include "core/sound/audio_manager.h"
#include "core/store/player_prefs_manager.h"
#include "core/tool_managers.h"
#include "engine/scenes/resources.h"
#include "profile/achievement_manager.h"
#include "profile/chests/game_systems_manager.h"
#include "profile/shop/promotions_data.h"
#include "profile/shop/shop_manager.h"
#include "profile/user_profile.h"
#include "profile/user_profile_data.h"
#include "profile/user_profile_manager.h"
#include "profile/user_profile_statistics.h"
#include "protocol/functions/title.h"
#include "pve/pve_data.h"
#include "screens/settings/rate_us_manager.h"
#include "services/ads/ad_manager.h"
#include "services/analytics/analytics_manager.h"
#include "services/init_data/init_data_manager.h"
#include "services/login/login_manager.h"
#include "services/notifications/notification_manager.h"
#include "ui/framework/loading_screen.h"

// Made in Start, so the tool accessors give null until then. The sentinel is the first member and
// is therefore destroyed last.
struct GlobalManager::Tools {
    explicit Tools(Behaviour* root) : sentinel(root) {}

    LoadingSentinel sentinel;
    TamsoTools::AssetManager assets;
    ::PlayerPrefsManager prefs;
    TamsoTools::LocalizationManager localization;
    TamsoTools::CoroutineManager routines;
    TamsoTools::Tools::Audio::AudioManager audio;

    // Takes a pointer to a member, so that one check of the root and of _tools serves every tool
    // accessor.
    template <class T>
    static T* Get(T Tools::*tool) {
        return Instance() && Instance()->_tools ? &(*Instance()->_tools.*tool) : nullptr;
    }
};

namespace {
class BackendClock : public ServerClock {
    // An empty answer means that the call failed. When ForgetPending drops the call first, no
    // answer comes at all.
    void AskTime(std::function<void(std::optional<DateTime>)> answer) override {
        auto onTime = [answer](const direct::GetTime::Response& response) {
            answer(DataConverters::FromUnixTime(response.Time));
        };
        BackendClient::Call(direct::GetTime{}, onTime, [answer](const BackendError&) { answer({}); });
    }
};

template <class T>
T* Manager() {
    return GlobalManager::Instance() ? GlobalManager::Instance()->Get<T>() : nullptr;
}

// Starts these managers of the root in this order, and tells when all of them are ready.
template <class... T>
Until Init() {
    (Manager<T>()->Init(), ...);
    // Init has by now been called on all of T, so managers named together load side by side and
    // the slowest sets the pace. Each check looks the managers up again and stops at the first
    // that isn't ready.
    return {[] { return (Manager<T>()->IsInit() && ...); }};
}

// His books don't tell what he has bought. The first duel's arena is hidden, and counts for nothing.
void ReportAchievements(const UserProfile& profile, const ArenaSet& arenas, const PVEData& campaign) {
    for (const ArenaPointer& arena : arenas.Items) {
        const ArenaProgress* progress = profile.Data->FindArenaProgress(arena->Id());
        // The arena only has to have one win; the number passed on is the player's total over all
        // arenas.
        if (arena->IsVisible() && progress && progress->GamesWon > 0)
            AchievementManager::OnWin(*arena, profile.Statistics->TotalWins());
    }
    // Levels count from 1. With three levels and stars on the first two, OnLevelGain hears 1 and
    // then 2, and hears them again at the next start-up.
    for (int level = 1; level <= campaign.LevelsCount(); ++level)
        if (campaign.StarsEarned(level) > 0) AchievementManager::OnLevelGain(level);
}
}  // namespace

// The method hides the class of the same name in here, hence the leading colons in the template
// argument.
InitDataManager* GlobalManager::InitDataManager() { return Manager<::InitDataManager>(); }
InitDataVersionCheckerManager* GlobalManager::InitDataVersionCheckerManager() {
    return Manager<::InitDataVersionCheckerManager>();
}
UserProfileManager* GlobalManager::UserProfileManager() { return Manager<::UserProfileManager>(); }
ShopManager* GlobalManager::ShopManager() { return Manager<::ShopManager>(); }
SpecialOfferManager* GlobalManager::SpecialOfferManager() { return Manager<::SpecialOfferManager>(); }

TamsoTools::AssetManager* GlobalManager::AssetManager() { return Tools::Get(&Tools::assets); }
PlayerPrefsManager* GlobalManager::PlayerPrefsManager() { return Tools::Get(&Tools::prefs); }
TamsoTools::CoroutineManager* GlobalManager::CoroutineManager() { return Tools::Get(&Tools::routines); }
TamsoTools::LocalizationManager* GlobalManager::LocalizationManager() {
    return Tools::Get(&Tools::localization);
}
TamsoTools::Tools::Audio::AudioManager* GlobalManager::AudioManager() { return Tools::Get(&Tools::audio); }

void GlobalManager::Start() {
    BackendClient::BeginStartUp();
    // Set before StartUp gets to TimeManager's Init.
    TimeManager::SetServerClock(std::make_shared<BackendClock>());
    // Has to exist before the Init calls below and before StartUp, which takes its sentinel from
    // here.
    _tools = std::make_shared<Tools>(this);
    Get<PauseManager>()->Init();
    GameStateManager::GoToState(GameStateType::Initializing);
    _tools->assets.Init();
    _tools->prefs.Init();
    _tools->localization.Init();
    _tools->routines.Init();
    _tools->audio.Init();
    StartRoutine(StartUp());
}

// A step that never ends is waited for without end. The watchdog tells the player, who may reload.
Routine GlobalManager::StartUp() {
    LoadingSentinel& sentinel = _tools->sentinel;
    sentinel.WaitFor("AnalyticsManager");
    // Only waits, and doesn't call Init as the steps below do.
    co_await Until{[] { return Manager<AnalyticsManager>()->IsInit(); }};

    // This name stays with the sentinel for all four steps up to the shop.
    sentinel.WaitFor("LoginManager");
    co_await Init<LoginManager>();
    co_await Init<::InitDataVersionCheckerManager>();
    co_await Init<::InitDataManager>();
    co_await Init<PVEDataManager, ::UserProfileManager, TimeManager>();

    sentinel.WaitFor("ShopManager");
    co_await Init<::ShopManager>();
    sentinel.WaitFor("SpecialOfferManager");
    co_await Init<::SpecialOfferManager>();
    sentinel.WaitFor("GameSystemsManager");
    co_await Init<GameSystemsManager>();

    // Nothing below is waited for, so the watchdog has no more to watch. The three managers that
    // follow may still be getting ready when GameInitialized fires.
    StopSentinel();
    Get<AdManager>()->Init();
    Get<NotificationManager>()->Init();
    Get<RateUsManager>()->Init();
    // The profile and the arena set are used without a null check, so this has to stay behind the
    // waits for UserProfileManager and InitDataManager.
    UserProfile& profile = *UserProfileManager()->UserProfile();
    profile.Data->InitializeDefault(*InitDataManager()->ArenaSet());
    profile.CheckOneTimeRewards(InitDataManager()->InitData()->OneTimeRewards.OneTimeRewards);
    ReportAchievements(profile, *InitDataManager()->ArenaSet(), *Resources::FindAsset<PVEData>("PVEData"));
    LogInfo("GlobalManager loading finished!");
    // Comes last, so that listeners find the profile with its defaults and one-time rewards
    // already handled.
    GameInitialized.FireEvents();
}

void GlobalManager::StopSentinel() {
    if (_tools) _tools->sentinel.Stop();
}

void GlobalManager::OnDestroy() {
    // A root that never got to Start has no calls of its own. Going on would end the conversation,
    // which is shared, under a root that is running.
    if (!_tools) return;
    BackendClient::ForgetPending();  // their answers are for this root's managers
    IInitEvent::ResetAll();          // the next root tells them anew
}

REGISTER(GlobalManager);
