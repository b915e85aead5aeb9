/*
 * Defines the messages by which the game starts, opens and claims chests. A request names at most
 * a slot, and its nested Response brings back a Status together with the chest's state and, where
 * something was opened, the reward. The state and the reward are optional, so a reader must test
 * for them before use. Both sides read these structs through their descriptions, so a field has to
 * stand in the macro as well as in the struct.
 */
#pragma once
#include "protocol/functions/function.h"
#include "protocol/player/chests.h"

// The chests in the slots, the free chest and the brick chest.
namespace cloud {

// Brings no reward: it only begins the opening, and the contents come from ClaimSlotChest or
// OpenSlotChestWithHC.
struct StartOpeningSlotChest {
    static constexpr const char* name = "StartOpeningSlotChest";
    int SlotId = 0;

    struct Response {
        int Status = 0;  // 1: another chest is opening
        // The leading :: is needed because the member has the name of its own type. Without it the
        // name would mean two things within the struct, which compilers may reject.
        std::optional<::ChestSlotData> ChestSlotData;

        BOOST_DESCRIBE_CLASS(Response, (), (Status, ChestSlotData), (), ())
    };
    BOOST_DESCRIBE_CLASS(StartOpeningSlotChest, (), (SlotId), (), ())
};

struct ClaimSlotChest {
    static constexpr const char* name = "ClaimSlotChest";
    int SlotId = 0;

    struct Response {
        int Status = 0;
        std::optional<::ChestSlotData> ChestSlotData;
        std::optional<ChestReward> Reward;

        BOOST_DESCRIBE_CLASS(Response, (), (Status, ChestSlotData, Reward), (), ())
    };
    BOOST_DESCRIBE_CLASS(ClaimSlotChest, (), (SlotId), (), ())
};

// Takes the same slot number as the other two slot calls, but pays for the opening with hard
// currency.
struct OpenSlotChestWithHC {
    static constexpr const char* name = "OpenSlotChestWithHC";
    int SlotId = 0;

    struct Response {
        int Status = 0;        // 1: too few bucks
        // An amount, not the balance that is left: a game that shows a balance has to subtract it.
        int HardCurrency = 0;  // spent
        std::optional<ChestReward> Reward;
        std::optional<::ChestSlotData> ChestSlotData;

        BOOST_DESCRIBE_CLASS(Response, (), (Status, HardCurrency, Reward, ChestSlotData), (), ())
    };
    BOOST_DESCRIBE_CLASS(OpenSlotChestWithHC, (), (SlotId), (), ())
};

// There is no slot to name, so the request is empty. It is still described, since generic code
// needs the description even of a struct without members.
struct ClaimFreeChest {
    static constexpr const char* name = "ClaimFreeChest";

    struct Response {
        int Status = 0;
        std::optional<::FreeChestData> FreeChestData;  // also in a refusal
        std::optional<ChestReward> Reward;

        BOOST_DESCRIBE_CLASS(Response, (), (Status, FreeChestData, Reward), (), ())
    };
    BOOST_DESCRIBE_CLASS(ClaimFreeChest, (), (), (), ())
};

struct ClaimBrickChest {
    static constexpr const char* name = "ClaimBrickChest";

    struct Response {
        int Status = 0;
        std::optional<::BrickChestData> BrickChestData;
        std::optional<ChestReward> Reward;

        BOOST_DESCRIBE_CLASS(Response, (), (Status, BrickChestData, Reward), (), ())
    };
    BOOST_DESCRIBE_CLASS(ClaimBrickChest, (), (), (), ())
};

}  // namespace cloud
