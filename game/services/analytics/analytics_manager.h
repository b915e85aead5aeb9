#pragma once
#include <deque>
#include <functional>
#include "base/event.h"
#include "core/singleton.h"
#include "engine/app/per_run.h"
#include "platform/ad_type.h"
#include "services/analytics/analytics_types.h"

enum class TutorialStep;

// Every record of the analytics passes through here, and waits until the services are ready. It stands on the
// root's own object, so that a reload renews it. Without one, every record is an error in the log.
class AnalyticsManager : public Singleton<AnalyticsManager>, public IInitializable {
public:
    bool logEvents = true;  // records are also written to the log

    // These outlive a reload.
    static inline PerRun<bool> IsTester = false, IsTesterWasSet = false;
    static inline PerRun<std::string> ABTestGroupName{"default"};

    static void LogEvent(std::string eventName, AnalyticsParams eventParams = {}, bool oneTimeEvent = false,
                         bool ignoreInstanceId = true);
    static void LogScreen(std::string screenName);
    static void LogUserProperty(AnalyticsUserProperty name, std::string value);
    static void LogCheckpoint(AnalyticsCheckpointType checkpoint);  // once for each installation
    // Only the first of a run is sent.
    static void LogError(std::string category, std::string_view message, std::string instanceId = "");
    static void OnLowMemory();

    // The key is the name of the cloud function that succeeded. The instance holds until the next update.
    static const AnalyticsEventInstance& RegisterEventInstance(std::string_view key,
                                                               std::string forceTarget = "",
                                                               std::string forceAction = "");
    static void ClearCurrentEventInstance();
    static void LogCurrentEventInstance(AnalyticsParams eventParams = {});  // an event named after its action

    static void CheckIfTester(std::string publicIP);
    bool CheckIfCanUse() const;

    // The vocabulary, in analytics_events.cpp. Logging in:
    static void LogLoginAttempt(AnalyticsLoginType loginType);
    static void LogLoginSuccess(std::string userId);
    static void LogRegister(std::string userId);
    static void LogLoginFailed(std::string_view reason);
    static void LogReturnD7();
    static void LogSocialLoginAttempt(AnalyticsSocialType platformType, AnalyticsSocialLoginPlace place);
    static void LogSocialLoginSuccess(AnalyticsSocialType platformType);
    static void LogSocialLoginFailed(AnalyticsSocialType platformType, std::string_view message);
    static void LogSocialLinked(AnalyticsSocialType platformType);
    static void LogSocialLinkedFailed(AnalyticsSocialType platformType, std::string_view message);

    // Matches.
    static inline Event<const std::string&> onBattleStarted;  // with its id
    static void LogPVPBattleStart(const AnalyticsPVPBattleStart& battle);
    static void LogPVPBattleEnd(const AnalyticsPVPBattleEnd& battle);
    static void LogPVEBattleStart(const AnalyticsPVEBattleStart& battle);
    static void LogPVEBattleEnd(const AnalyticsPVEBattleEnd& battle);
    static void LogArenaUnlock(std::string arenaId);
    static void LogTutorialStep(TutorialStep step, double duration);

    // What the player owns.
    static void LogResourceChange(AnalyticsResourceType resourceType, int amount, int amountChanged,
                                  std::string resourceId = "");
    static void LogBuyItem(std::string itemName, float price, std::string currency, std::string itemClass);
    static void LogAvatarUpgrade(std::string avatarId, int avatarLevel, int cost,
                                 AnalyticsCurrencyType currency);
    static void LogClaimSlotChest(std::string chestId, int slotId, bool isInstantOpen);
    static void LogClaimPVEChest(std::string chestId);
    static void LogClaimReward(std::string type);

    // Adverts.
    static void LogAdRewardedPrompt(AdType type);
    static void LogAdRewardedClick(AdType type);
    static void LogAdRewardedOpen(AdType type);
    static void LogAdRewardedClose(AdType type);
    static void LogAdRewardedEarned(AdType type);
    static void LogAdInterstitialOpen(AdType type);
    static void LogAdInterstitialClose(AdType type);
    static void LogRewardVideo(AnalyticsVideoContextType context, int reward = 0);

    // Friends.
    static void LogInviteFriend(std::string userId);
    static void LogFriendAcceptedInvitation(std::string userId);
    static void LogChallengeFriend(std::string userId);
    static void LogFriendAcceptedChallenge(std::string userId);
    static void LogFbPopup(int count);

    // Menus.
    static void LogSingleplayerClick();
    static void LogMultiplayerClick();
    static void LogShopVisit();
    static void LogRateUsPopUp();  // only registers the instance for its three answers
    static void LogRateUsSubmit();
    static void LogRateUsLater();
    static void LogRateUsCancel();

    // The device.
    static void LogGameInitialization();
    static void LogDisconnect(std::string category, std::string_view reason);
    static void LogNotificationReceived(std::string type);

    bool IsInit() const override { return _isInit; }
    void Init() override { StartRoutine(StartUp()); }
    void DeInit() override {}
    void Start() override { Init(); }
    void Update() override;
    // Spare from here on: no caller in the game yet.
    static const AnalyticsEventInstance* CurrentEventInstance();
    static void BlockAnalyticsForTime(float seconds);
    static void LogBrickChestProgress(int readyToClaim, int battlesCount);
    static void LogSocialShare(AnalyticsSocialType platformType);
    static void LogStartOffer(std::string name);
    static void LogDeviceStats(std::string statsType, float statsValue, std::string context = "");
    static void LogFPS(std::string when, float fps);  // once in a run for each `when`
    static void LogInstallReferrer(std::string medium, std::string source, std::string campaign);
    static void LogIOSNotificationsPrompt();
    static void LogIOSNotificationsPermissionPopup(int accepted);
    static void LogIOSNotificationsRegistered(std::string token);

private:
    bool _isInit = false;
    std::string _sessionId;
    double _blockAnalyticsTill = -1;             // real seconds since the start
    std::deque<std::function<void()>> _waiting;  // each sends one record

    static AnalyticsManager* Existing();  // or none, with an error
    static bool IsFirstOfRun(const std::string& key);
    Routine StartUp();
    Routine AskWhetherTester(std::string publicIP);
    void Queue(std::function<void()> send);
    void SendWaiting();
    void Send(std::string eventName, AnalyticsParams eventParams);
    void OnHandleLog(const LogLine& line);

    BOOST_DESCRIBE_CLASS(AnalyticsManager, (Singleton<AnalyticsManager>), (logEvents), (), ())
};
