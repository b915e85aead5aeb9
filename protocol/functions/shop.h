/*
 * Defines the shapes of the calls by which a player buys, upgrades and claims. Each call is a
 * struct with its name in the backend, its arguments as members and a Response type for the
 * answer. Generic code finds the members through BOOST_DESCRIBE_CLASS, so a new member has to be
 * added to that list as well.
 */
#pragma once
#include "protocol/functions/function.h"
#include "protocol/player/chests.h"
#include "protocol/player/promotion_log.h"

// Buying and upgrading.
namespace cloud {

struct BuyBalls {
    static constexpr const char* name = "BuyBalls";
    std::string BallId;
    int Count = 0;

    struct Response {
        int Status = 0;
        std::vector<ItemInstance> Items;

        BOOST_DESCRIBE_CLASS(Response, (), (Status, Items), (), ())
    };
    BOOST_DESCRIBE_CLASS(BuyBalls, (), (BallId, Count), (), ())
};

// The chest opens at once.
struct BuyChest {
    static constexpr const char* name = "BuyChest";
    std::string LootboxId;
    // Boost.Describe reports the member's own spelling, so a change of case here changes the
    // described name too.
    int tier = 0;

    struct Response {
        int Status = 0;
        // An empty Reward can be told from a chest that gave nothing, which is a ChestReward with
        // zeros and no Items.
        std::optional<ChestReward> Reward;

        BOOST_DESCRIBE_CLASS(Response, (), (Status, Reward), (), ())
    };
    BOOST_DESCRIBE_CLASS(BuyChest, (), (LootboxId, tier), (), ())
};

struct UpgradeAvatar {
    static constexpr const char* name = "UpgradeAvatar";
    std::string ItemId;

    struct Response {
        int Status = 0;
        std::optional<ItemInstance> Item;

        BOOST_DESCRIBE_CLASS(Response, (), (Status, Item), (), ())
    };
    BOOST_DESCRIBE_CLASS(UpgradeAvatar, (), (ItemId), (), ())
};

struct UpdatePromotionLog {
    static constexpr const char* name = "UpdatePromotionLog";
    std::vector<PromotionLog> PromotionLogs;

    using Response = StatusResponse;
    BOOST_DESCRIBE_CLASS(UpdatePromotionLog, (), (PromotionLogs), (), ())
};

struct ClaimOneTimeReward {
    static constexpr const char* name = "ClaimOneTimeReward";
    std::string Id;

    using Response = StatusResponse;
    BOOST_DESCRIBE_CLASS(ClaimOneTimeReward, (), (Id), (), ())
};

}  // namespace cloud
