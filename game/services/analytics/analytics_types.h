#pragma once
#include <boost/describe/enum.hpp>
#include <cstdint>
#include <optional>
#include <string>
#include <string_view>
#include <utility>
#include <variant>
#include <vector>

// What the analytics' records are made of. Enumerations are sent by name.

enum class AnalyticsResourceType { SoftCurrency, HardCurrency, Avatar, Ball, PowerUp, LifeCurrency };
BOOST_DESCRIBE_ENUM(AnalyticsResourceType, SoftCurrency, HardCurrency, Avatar, Ball, PowerUp, LifeCurrency)

enum class AnalyticsCurrencyType { SoftCurrency, HardCurrency };
BOOST_DESCRIBE_ENUM(AnalyticsCurrencyType, SoftCurrency, HardCurrency)

enum class AnalyticsArenaType { Normal, Premium };
BOOST_DESCRIBE_ENUM(AnalyticsArenaType, Normal, Premium)

enum class AnalyticsPVPBattleType { PVP, Challenge };
BOOST_DESCRIBE_ENUM(AnalyticsPVPBattleType, PVP, Challenge)

enum class AnalyticsVideoContextType { SpeedUp, EndGame, Payback };
BOOST_DESCRIBE_ENUM(AnalyticsVideoContextType, SpeedUp, EndGame, Payback)

enum class AnalyticsCheckpointType { FirstSession };
BOOST_DESCRIBE_ENUM(AnalyticsCheckpointType, FirstSession)

enum class AnalyticsLoginType { Device, Password, GooglePlay, GameCenter, Facebook, Steam };
BOOST_DESCRIBE_ENUM(AnalyticsLoginType, Device, Password, GooglePlay, GameCenter, Facebook, Steam)

enum class AnalyticsSocialType { None, GameCenter, GooglePlayGameServices, Facebook, Steam, Huawei };
BOOST_DESCRIBE_ENUM(AnalyticsSocialType, None, GameCenter, GooglePlayGameServices, Facebook, Steam, Huawei)

enum class AnalyticsSocialLoginPlace { Auto, LoginHUD, Settings, FriendList, Popup, CommandLine };
BOOST_DESCRIBE_ENUM(AnalyticsSocialLoginPlace, Auto, LoginHUD, Settings, FriendList, Popup, CommandLine)

enum class AnalyticsUserProperty {
    PlayfabId,
    UserName,
    IsTester,
    ABTestGroupName,
    AvatarId,
    AvatarLevel,
    SoftCurrency,
    HardCurrency,
    LifeCurrency,
    TotalGames,
    Wins,
    Losses,
    Trophies
};
BOOST_DESCRIBE_ENUM(AnalyticsUserProperty, PlayfabId, UserName, IsTester, ABTestGroupName, AvatarId,
                    AvatarLevel, SoftCurrency, HardCurrency, LifeCurrency, TotalGames, Wins, Losses, Trophies)

using AnalyticsValue = std::variant<std::monostate, std::string, int32_t, int64_t, float, double, bool>;

// The parameters of an event, in the order in which they were added.
class AnalyticsParams {
public:
    using Entry = std::pair<std::string, AnalyticsValue>;
    std::vector<Entry> entries;

    AnalyticsParams() = default;
    AnalyticsParams(std::initializer_list<Entry> list) : entries(list) {}

    const AnalyticsValue* Find(std::string_view key) const;
    void Set(std::string_view key, AnalyticsValue value);  // a known key keeps its place
    void Remove(std::string_view key);
    std::string ToJson() const;
};

// One occurrence of a call to the backend. The events that it causes carry its id, and can so be joined.
struct AnalyticsEventInstance {
    explicit AnalyticsEventInstance(std::string_view key, std::string forceTarget = "",
                                    std::string forceAction = "", std::string forceInstanceId = "");

    std::string InstanceId, Target, Action;
};

enum class MatchResult;

// The values of the events that have many.

struct AnalyticsPVPBattleStart {
    AnalyticsPVPBattleType battleType = AnalyticsPVPBattleType::PVP;
    std::string battleId;
    int scCost = 0, hcCost = 0, enemyTrophies = 0, userTrophies = 0;
    bool rematch = false;
    std::string ballId, avatarId;
    int avatarLevel = 0;
    std::string arenaId;
    AnalyticsArenaType arenaType = AnalyticsArenaType::Normal;
};

struct AnalyticsPVPBattleEnd {
    AnalyticsPVPBattleType battleType = AnalyticsPVPBattleType::PVP;
    std::string battleId;
    int trophies = 0, prizeSC = 0, prizeHC = 0;
    MatchResult matchResult{};
    bool disconnected = false, surrendered = false;
    double battleTime = 0;  // seconds
    std::optional<std::string> powerUpUsedId;
    int powerUpUsedCount = 0;
    std::string avatarId;
    int avatarLevel = 0;
    std::string arenaId;
    AnalyticsArenaType arenaType = AnalyticsArenaType::Normal;
    std::string ballId;
    int ballCount = 0, wavesCount = 0, dmgBlocks = 0, dmgShooting = 0, dmgSkill = 0;
    bool isBot = false;
    int healthLeft = 0;
    std::string bricks;  // JSON
};

struct AnalyticsPVEBattleStart {
    std::string battleId;
    int levelId = 0;
    std::string ballId, avatarId;
    int avatarLevel = 0;
    std::vector<std::string> boosters;
    int life = 0;
};

struct AnalyticsPVEBattleEnd {
    std::string battleId;
    int prizeSC = 0, prizeHC = 0, stars = 0, score = 0;
    bool win = false;
    std::optional<std::string> powerUpUsedId;
    int powerUpUsedCount = 0;
    double battleTime = 0;  // seconds
    int totalShots = 0, shotsToMax = 0;
};
