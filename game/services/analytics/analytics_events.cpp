// The vocabulary of the analytics. Reports are built on these names, odd spellings included.
#include <cmath>
#include "base/json.h"
#include "base/string_extensions.h"
#include "config/build_info.h"
#include "platform/device_info.h"
#include "profile/tutorial_controller.h"
#include "protocol/player/match_result.h"
#include "services/analytics/analytics_manager.h"
#include "services/analytics/analytics_names.h"
#include "services/analytics/network_stats.h"

using AnalyticsNames::Of;

namespace {
constexpr int longestDisconnectReason = 80;  // characters

// An absent text becomes a default AnalyticsValue, which LogEvent erases before sending, so the
// parameter is missing from the record. A text that is present but empty still counts as a value
// and stays.
AnalyticsValue OrNone(const std::optional<std::string>& text) {
    return text ? AnalyticsValue(*text) : AnalyticsValue();
}

// An event that carries the current event instance.
void LogWithInstance(std::string eventName, AnalyticsParams params = {}) {
    // The first false lets the event repeat within a run; the second makes LogEvent add the
    // details of the current instance wherever the caller hasn't set them. With no instance
    // registered the event is still sent, but a warning goes to the log.
    AnalyticsManager::LogEvent(std::move(eventName), std::move(params), false, false);
}

// He answers long after the frame in which the popup opened, and with that its instance has gone.
void LogRateUsAnswer(std::string eventName) {
    // Registers the instance anew, replacing whatever is current, and must stay ahead of the
    // logging: the record copies the instance's fields during the call below.
    AnalyticsManager::LogRateUsPopUp();
    LogWithInstance(std::move(eventName));
}
}  // namespace

// Leaves both flags of LogEvent at their defaults, so repeated attempts are each recorded and no
// event instance is attached.
void AnalyticsManager::LogLoginAttempt(AnalyticsLoginType loginType) {
    LogEvent("login_attempt", {{"type", Of(loginType)}});
}
void AnalyticsManager::LogLoginSuccess(std::string userId) {
    LogEvent("login_success", {{"userId", userId}});
}
void AnalyticsManager::LogRegister(std::string userId) {
    // IsTester is read at this moment. CheckIfTester may still be waiting for the remote config,
    // so a false here can mean that the answer isn't known yet.
    LogEvent("register", {{"userId", userId}, {"isTester", IsTester}});
}
// Becomes an error_log record with login_failed as its category, not an event of that name.
// LogError sends one such record a run, so a failure that follows any other error adds nothing to
// the reports.
void AnalyticsManager::LogLoginFailed(std::string_view reason) { LogError("login_failed", reason); }
void AnalyticsManager::LogReturnD7() { LogEvent("return_d7"); }
void AnalyticsManager::LogSocialLoginAttempt(AnalyticsSocialType platformType,
                                             AnalyticsSocialLoginPlace place) {
    LogEvent("social_login_attempt", {{"type", Of(platformType)}, {"place", Of(place)}});
}
void AnalyticsManager::LogSocialLoginSuccess(AnalyticsSocialType platformType) {
    LogEvent("social_login_success", {{"type", Of(platformType)}});
}
// The platform is joined to the category because LogError has no parameter for it.
void AnalyticsManager::LogSocialLoginFailed(AnalyticsSocialType platformType, std::string_view message) {
    LogError("social_login_failed_" + Of(platformType), message);
}
void AnalyticsManager::LogSocialLinked(AnalyticsSocialType platformType) {
    LogEvent("social_linked", {{"type", Of(platformType)}});
}
void AnalyticsManager::LogSocialLinkedFailed(AnalyticsSocialType platformType, std::string_view message) {
    LogError("social_linked_failed_" + Of(platformType), message);
}

void AnalyticsManager::LogPVPBattleStart(const AnalyticsPVPBattleStart& battle) {
    LogEvent("pvp_battle_start", {{"battle_type", Of(battle.battleType)},
                                  {"battle_id", battle.battleId},
                                  {"sc_cost", battle.scCost},
                                  {"hc_cost", battle.hcCost},
                                  {"enemy_trophies", battle.enemyTrophies},
                                  {"user_throphies", battle.userTrophies},
                                  {"rematch", int(battle.rematch)},
                                  {"ball_id", battle.ballId},
                                  {"avatar_id", battle.avatarId},
                                  {"avatar_lvl", battle.avatarLevel},
                                  {"arena_id", battle.arenaId},
                                  {"arena_type", Of(battle.arenaType)}});
    // Listeners hear of the match after its record has been queued, so whatever they log comes
    // behind it. They are called even if LogEvent found no manager and dropped the record.
    onBattleStarted(battle.battleId);
}

void AnalyticsManager::LogPVPBattleEnd(const AnalyticsPVPBattleEnd& battle) {
    // Kept in a variable rather than passed at once, as the two ending flags are added only in
    // some cases. A match without a power-up loses power_up_used_id through OrNone but keeps
    // power_up_used_count.
    AnalyticsParams params{{"battle_type", Of(battle.battleType)},
                           {"battle_id", battle.battleId},
                           {"trophies", battle.trophies},
                           {"prize_sc", battle.prizeSC},
                           {"prize_hc", battle.prizeHC},
                           {"match_result", Of(battle.matchResult)},
                           {"power_up_used_id", OrNone(battle.powerUpUsedId)},
                           {"power_up_used_count", battle.powerUpUsedCount},
                           {"avatar_id", battle.avatarId},
                           {"avatar_lvl", battle.avatarLevel},
                           {"arena_id", battle.arenaId},
                           {"arena_type", Of(battle.arenaType)},
                           {"ball_id", battle.ballId},
                           {"ball_count", battle.ballCount},
                           {"waves_count", battle.wavesCount},
                           {"dmg_blocks", battle.dmgBlocks},
                           {"dmg_shooting", battle.dmgShooting},
                           {"dmg_skill", battle.dmgSkill},
                           {"bot", battle.isBot},
                           {"health_left", battle.healthLeft},
                           {"bricks", battle.bricks},
                           {"battle_time", battle.battleTime}};
    // Each flag is present with 1 or missing altogether, never 0. A match that was surrendered
    // while connected has surrendered=1 and no disconnected key, so reports must read a missing
    // key as no.
    if (battle.disconnected) params.Set("disconnected", 1);
    if (battle.surrendered) params.Set("surrendered", 1);
    LogEvent("pvp_battle_end", std::move(params));
}

void AnalyticsManager::LogPVEBattleStart(const AnalyticsPVEBattleStart& battle) {
    // Boosters are written as one JSON text, since a parameter holds a single value.
    LogEvent("pve_battle_start", {{"battle_id", battle.battleId},
                                  {"level_id", battle.levelId},
                                  {"ball_id", battle.ballId},
                                  {"avatar_id", battle.avatarId},
                                  {"avatar_lvl", battle.avatarLevel},
                                  {"boosters", ToJson(battle.boosters)},
                                  {"life", battle.life}});
    // The same event serves both kinds of match and hands on the id alone, so a listener can't
    // tell from it which kind has begun.
    onBattleStarted(battle.battleId);
}

void AnalyticsManager::LogPVEBattleEnd(const AnalyticsPVEBattleEnd& battle) {
    // A loss is sent as an explicit win=0, unlike the optional flags of LogPVPBattleEnd.
    LogEvent("pve_battle_end", {{"battle_id", battle.battleId},
                                {"prize_sc", battle.prizeSC},
                                {"prize_hc", battle.prizeHC},
                                {"stars", battle.stars},
                                {"score", battle.score},
                                {"win", int(battle.win)},
                                {"power_up_used_id", OrNone(battle.powerUpUsedId)},
                                {"power_up_used_count", battle.powerUpUsedCount},
                                {"total_shots", battle.totalShots},
                                {"shots_to_max", battle.shotsToMax},
                                {"battle_time", battle.battleTime}});
}

void AnalyticsManager::LogArenaUnlock(std::string arenaId) {
    LogEvent("arena_unlock", {{"arena_id", arenaId}});
}
void AnalyticsManager::LogTutorialStep(TutorialStep step, double duration) {
    // The name is copied into a std::string because the parameters may wait in the manager's queue
    // long after this call has returned.
    LogEvent("tutorial_step",
             {{"step", std::string(TutorialController::NameOf(step))}, {"duration", duration}});
}

// Ties the change to the action behind it through the current instance, so it has to be called
// before the next Update clears that. With an instance whose action is open_chest and which has no
// target, a change logged as amount 150 and amount_changed 50 also gains instance_id and
// action=open_chest, but no target key.
void AnalyticsManager::LogResourceChange(AnalyticsResourceType resourceType, int amount, int amountChanged,
                                         std::string resourceId) {
    AnalyticsParams params{
        {"resource_type", Of(resourceType)}, {"amount", amount}, {"amount_changed", amountChanged}};
    if (!resourceId.empty()) params.Set("resource_id", resourceId);
    LogWithInstance("resource_change", std::move(params));
}
// Currency and class are free text and go out as given, so callers must keep their spelling the
// same from call to call. LogAvatarUpgrade takes an enumeration instead.
void AnalyticsManager::LogBuyItem(std::string itemName, float price, std::string currency,
                                  std::string itemClass) {
    LogEvent("buy_item",
             {{"item_name", itemName}, {"price", price}, {"currency", currency}, {"item_class", itemClass}});
}
void AnalyticsManager::LogAvatarUpgrade(std::string avatarId, int avatarLevel, int cost,
                                        AnalyticsCurrencyType currency) {
    LogEvent(
        "upgrade_avatar",
        {{"avatar_id", avatarId}, {"avatar_lvl", avatarLevel}, {"cost", cost}, {"currency", Of(currency)}});
}
void AnalyticsManager::LogClaimSlotChest(std::string chestId, int slotId, bool isInstantOpen) {
    LogEvent("claim_slot_chest",
             {{"chest_id", chestId}, {"slot_id", slotId}, {"instant_open", int(isInstantOpen)}});
}
void AnalyticsManager::LogClaimPVEChest(std::string chestId) {
    LogEvent("claim_pve_chest", {{"chest_id", chestId}});
}
void AnalyticsManager::LogClaimReward(std::string type) { LogEvent("claim_reward", {{"type", type}}); }

// The placement is the only detail set in the events from here to LogAdInterstitialClose. Send
// adds the session id later, but nothing gives the records of one viewing an id of their own.
void AnalyticsManager::LogAdRewardedPrompt(AdType type) {
    LogEvent("rewarded_ad_prompt", {{"type", Of(type)}});
}
void AnalyticsManager::LogAdRewardedClick(AdType type) {
    LogEvent("rewarded_ad_click", {{"type", Of(type)}});
}
void AnalyticsManager::LogAdRewardedOpen(AdType type) { LogEvent("rewarded_ad_open", {{"type", Of(type)}}); }
void AnalyticsManager::LogAdRewardedClose(AdType type) {
    LogEvent("rewarded_ad_close", {{"type", Of(type)}});
}
void AnalyticsManager::LogAdRewardedEarned(AdType type) {
    LogEvent("rewarded_ad_earned", {{"type", Of(type)}});
}
void AnalyticsManager::LogAdInterstitialOpen(AdType type) {
    LogEvent("interstitial_ad_open", {{"type", Of(type)}});
}
void AnalyticsManager::LogAdInterstitialClose(AdType type) {
    LogEvent("interstitial_ad_close", {{"type", Of(type)}});
}
void AnalyticsManager::LogRewardVideo(AnalyticsVideoContextType context, int reward) {
    AnalyticsParams params{{"context", Of(context)}};
    // A reward of 0, the default, or less is left out: 50 gives context and reward=50, while 0
    // gives context alone.
    if (reward > 0) params.Set("reward", reward);
    LogEvent("reward_video", std::move(params));
}

// The id goes under userId here and in LogFriendAcceptedInvitation, but under friend_id in the two
// challenge events, so a report across all four must read both keys.
void AnalyticsManager::LogInviteFriend(std::string userId) {
    LogEvent("invite_friend", {{"userId", userId}});
}
void AnalyticsManager::LogFriendAcceptedInvitation(std::string userId) {
    LogEvent("friend_accepted", {{"userId", userId}});
}
void AnalyticsManager::LogChallengeFriend(std::string userId) {
    LogEvent("challenge_friend", {{"friend_id", userId}});
}
void AnalyticsManager::LogFriendAcceptedChallenge(std::string userId) {
    LogEvent("chalenge_accepted", {{"friend_id", userId}});
}
void AnalyticsManager::LogFbPopup(int count) { LogEvent("fb_pop_up", {{"count", count}}); }

void AnalyticsManager::LogSingleplayerClick() { LogEvent("singleplayer_click"); }
void AnalyticsManager::LogMultiplayerClick() { LogEvent("multiplayer_click"); }
void AnalyticsManager::LogShopVisit() { LogEvent("shop_visit"); }
void AnalyticsManager::LogRateUsPopUp() { RegisterEventInstance("RateUsPopUp"); }
void AnalyticsManager::LogRateUsSubmit() { LogRateUsAnswer("rate_us_submit"); }
void AnalyticsManager::LogRateUsLater() { LogRateUsAnswer("rate_us_later"); }
void AnalyticsManager::LogRateUsCancel() { LogRateUsAnswer("rate_us_cancel"); }

// StartUp calls this right after it marks the manager as ready, so records logged during the wait
// are sent ahead of this one.
void AnalyticsManager::LogGameInitialization() {
    // The next line dereferences Instance() directly, so the build info has to be loaded by then.
    VersionManager::LoadBuildInfo();
    const BuildInfo& build = *BuildInfo::Instance();
    LogEvent("game_initialization", {{"gameVersion", build.FullAnalyticsVersion()},
                                     {"gamePlatform", Of(build.ReleasePlatform())},
                                     {"operating_system", DeviceInfo::OperatingSystem()},
                                     {"device_model", DeviceInfo::Model()},
                                     {"graphics_device_name", DeviceInfo::GraphicsDevice()},
                                     {"system_memory_size", DeviceInfo::Megabytes()},
                                     {"processor_count", DeviceInfo::Processors()},
                                     {"device_language", DeviceInfo::Language()},
                                     {"connection_type", DeviceInfo::Reachability()},
                                     {"install_mode", DeviceInfo::installMode}});
}

void AnalyticsManager::LogDisconnect(std::string category, std::string_view reason) {
    // A globalPing of -1 means that there is no NetworkStats to ask, so averages must leave it
    // out.
    LogEvent("disconnect",
             {{"category", category},
              {"reason", Truncate(reason, longestDisconnectReason)},
              {"globalPing", NetworkStats::Instance() ? NetworkStats::Instance()->GlobalPing : -1},
              {"internetReachability", DeviceInfo::Reachability()}});
}
void AnalyticsManager::LogNotificationReceived(std::string type) {
    LogEvent("notification_received", {{"type", type}});
}

void AnalyticsManager::LogBrickChestProgress(int readyToClaim, int battlesCount) {
    LogEvent("brick_chest_progress", {{"ready_to_claim", readyToClaim}, {"battles_count", battlesCount}});
}
void AnalyticsManager::LogSocialShare(AnalyticsSocialType platformType) {
    LogEvent("social_share", {{"type", Of(platformType)}});
}
void AnalyticsManager::LogStartOffer(std::string name) { LogEvent("start_offer", {{"name", name}}); }
void AnalyticsManager::LogDeviceStats(std::string statsType, float statsValue, std::string context) {
    AnalyticsParams params{{"device_stats_type", statsType}, {"device_stats_value", statsValue}};
    if (!context.empty()) params.Set("device_stats_context", context);
    LogEvent("device_stats", std::move(params));
}
void AnalyticsManager::LogFPS(std::string when, float fps) {
    // The order of the two tests matters: IsFirstOfRun uses the key up, so a reading that is not a
    // number must be turned away before it. If "menu" first comes with NaN and then with 58, the
    // 58 is sent, and a third reading for "menu" is not. The keys share one set with the names of
    // one-time events, so `when` must not be error_log.
    if (!std::isnan(fps) && IsFirstOfRun(when)) LogDeviceStats("FPS", fps, when);
}
void AnalyticsManager::LogInstallReferrer(std::string medium, std::string source, std::string campaign) {
    LogEvent("install_referrer", {{"medium", medium}, {"source", source}, {"campaign", campaign}});
}
void AnalyticsManager::LogIOSNotificationsPrompt() { LogEvent("ios_notification_prompt"); }
void AnalyticsManager::LogIOSNotificationsPermissionPopup(int accepted) {
    LogEvent("ios_notification_permission_popup", {{"accepted", accepted}});
}
void AnalyticsManager::LogIOSNotificationsRegistered(std::string token) {
    LogEvent("ios_notification_registered", {{"token", token}});
}
