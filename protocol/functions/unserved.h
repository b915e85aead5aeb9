/*
 * Defines the shapes of calls that are declared but not in use. They follow the pattern of the
 * other calls: a name, described arguments, and a Response that is a struct of its own or an
 * alias. Several answers wrap a player type in an optional, so that an answer can come without
 * one.
 */
#pragma once
#include "protocol/functions/function.h"
#include "protocol/player/chests.h"
#include "protocol/player/duels.h"

// The game has requests for these and sends none; the server has no function for them.
namespace cloud {

struct BroadcastOnline {
    static constexpr const char* name = "BroadcastOnline";
    struct Player {
        std::string PlayfabId;

        BOOST_DESCRIBE_CLASS(Player, (), (PlayfabId), (), ())
    };
    std::string PlayerName;
    std::string FbId;
    std::vector<Player> Friends;

    struct Response {
        // std::vector<bool> packs its elements into bits and hands out proxies, so code that binds
        // a bool& to an element doesn't compile for it.
        std::vector<bool> status;

        BOOST_DESCRIBE_CLASS(Response, (), (status), (), ())
    };
    BOOST_DESCRIBE_CLASS(BroadcastOnline, (), (PlayerName, FbId, Friends), (), ())
};

struct CancelGame {
    static constexpr const char* name = "CancelGame";
    // 64 bits wide like the member of the same name in GameLog, because Unix milliseconds don't
    // fit into an int.
    int64_t StartTimeEpoch = 0;

    struct Response {
        int Status = 0;
        // The member has the name of its type. The leading :: names the type at global scope, so
        // that it isn't taken for the member.
        std::optional<::GameLog> GameLog;

        BOOST_DESCRIBE_CLASS(Response, (), (Status, GameLog), (), ())
    };
    BOOST_DESCRIBE_CLASS(CancelGame, (), (StartTimeEpoch), (), ())
};

struct GenerateRandomSlotChest {
    static constexpr const char* name = "GenerateRandomSlotChest";
    int Tier = 0;

    struct Response {
        int Status = 0;
        // Qualified with :: because the member hides the type of the same name inside this struct.
        std::optional<::ChestSlotData> ChestSlotData;

        BOOST_DESCRIBE_CLASS(Response, (), (Status, ChestSlotData), (), ())
    };
    BOOST_DESCRIBE_CLASS(GenerateRandomSlotChest, (), (Tier), (), ())
};

struct RedeemCoupon {
    static constexpr const char* name = "RedeemCoupon";
    // The enumerators count from 0, so None is 0 and Success is 4. Here 0 means no result, and a
    // new enumerator before the end would shift the numbers after it.
    enum class CouponResponseStatus { None, Used, CouponCodeNotFound, ItemAlreadyInInventory, Success };
    // The list repeats the enumerators by hand. One that is missing here still compiles, but
    // Boost.Describe doesn't report it.
    BOOST_DESCRIBE_NESTED_ENUM(CouponResponseStatus, None, Used, CouponCodeNotFound, ItemAlreadyInInventory,
                               Success)
    std::string Coupon;

    struct CouponResponse {
        // The braces set it to zero, which is None, so an answer that was never filled in doesn't
        // pass for a Success.
        CouponResponseStatus status{};
        std::vector<ItemInstance> items;

        BOOST_DESCRIBE_CLASS(CouponResponse, (), (status, items), (), ())
    };
    using Response = CouponResponse;
    BOOST_DESCRIBE_CLASS(RedeemCoupon, (), (Coupon), (), ())
};

struct SkipSlotChestTimeForAd {
    static constexpr const char* name = "SkipSlotChestTimeForAd";
    int SlotId = 0;

    struct Response {
        int Status = 0;
        std::optional<::ChestSlotData> ChestSlotData;

        BOOST_DESCRIBE_CLASS(Response, (), (Status, ChestSlotData), (), ())
    };
    BOOST_DESCRIBE_CLASS(SkipSlotChestTimeForAd, (), (SlotId), (), ())
};

struct UpdateBallsProgress {
    static constexpr const char* name = "UpdateBallsProgress";
    // Nested, because it serves only this call; it has to stand before the vector that uses it.
    struct BallProgress {
        std::string BallId;
        bool IsUnlocked = false;
        int AmountOfUses = 0;

        BOOST_DESCRIBE_CLASS(BallProgress, (), (BallId, IsUnlocked, AmountOfUses), (), ())
    };
    std::vector<BallProgress> BallsProgress;

    using Response = StatusResponse;
    BOOST_DESCRIBE_CLASS(UpdateBallsProgress, (), (BallsProgress), (), ())
};

struct WatchAd {
    static constexpr const char* name = "WatchAd";

    struct Response {
        int Status = 0;
        int SCReward = 0;

        BOOST_DESCRIBE_CLASS(Response, (), (Status, SCReward), (), ())
    };
    BOOST_DESCRIBE_CLASS(WatchAd, (), (), (), ())
};

}  // namespace cloud
