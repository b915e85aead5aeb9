#pragma once
#include <memory>
#include <string>
#include <vector>
#include "core/events/init_event.h"
#include "engine/app/per_run.h"
#include "engine/scenes/asset.h"

class BaseItemSet;
class UserProfileData;
class UserProfileInventory;
class UserProfileSettings;
class UserProfileStatistics;
struct CombinedInfo;
struct ShortRewardInfo;
struct ShortUserInfo;

// The player who is logged in. The server keeps his books: they are read once in a start-up, and whoever
// makes a call that changes them books the same here when it is answered.
class UserProfile : public Asset {
public:
    static constexpr const char* GUEST_PREFIX = "Guest_";
    static constexpr size_t COUNT_OF_CHARS_OF_ID_IN_NAME = 6;

    static inline PerRun<bool> IsLoggedIn = false;
    static inline PerRun<bool> IsTester = false;  // for the rest of the run
    static inline PerRun<bool> FacebookLinked = false, GameCenterLinked = false, GooglePlayLinked = false;

    std::string PlayFabId;  // of the account
    std::string DeviceId;   // it logs in: never show or log it
    std::string Token;      // for rooms and chat: a secret, and empty until it is fetched
    // None before the first load, and new ones with every load.
    std::shared_ptr<UserProfileInventory> Inventory;
    std::shared_ptr<UserProfileStatistics> Statistics;
    std::shared_ptr<UserProfileSettings> Settings;
    std::shared_ptr<UserProfileData> Data;
    Ref<class BaseItemSet> BaseItemSet;
    InitEvent<UserProfile*> onUserInitialized;  // his items come later, with the catalogue

    static UserProfile* Current();  // none while nobody is logged in

    void Initialize(const CombinedInfo& payload);
    void Clear();

    std::string DisplayName() const;  // the chosen one, else that of the social network, else the default
    void SetDisplayName(const std::string& name);
    std::string DefaultName() const { return GetDefaultName(PlayFabId); }
    static std::string GetDefaultName(std::string_view accountId);
    static std::string GetDeviceId();
    ShortUserInfo ToShortUserInfo() const;

    static void SetTester();
    void CheckOneTimeRewards(const std::vector<ShortRewardInfo>& rewards);
    void TryClaimOneTimeReward(const std::string& id, const std::vector<ShortRewardInfo>& rewards);
    // Spare from here on: no caller in the game yet.
    bool AbleToRestoreCoins() const { return false; }

private:
    std::string _displayName;

    void OnSocialNetworkLinked();

    BOOST_DESCRIBE_CLASS(UserProfile, (Asset), (BaseItemSet, DisplayName), (), ())
};
