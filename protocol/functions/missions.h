/*
 * Defines the messages for playing missions: starting one, going on after a loss, reporting the
 * result, buying lives, claiming chests and using power-ups. Success is a Status of 0 throughout,
 * but refusals differ: some calls answer 1 and others -1. A caller should therefore compare with
 * 0, since a test for a positive Status would take a refused revival or chest claim for a success.
 */
#pragma once
#include "protocol/functions/function.h"
#include "protocol/player/chests.h"
#include "protocol/player/missions.h"

// Missions and lives. Balances and the clock of the lives are true in refusals too.
namespace cloud {

// Names no level: the level first appears in UpdatePVEProgress, when the result is reported.
struct StartPVEGame {
    static constexpr const char* name = "StartPVEGame";

    struct Response {
        int Status = 0;  // 1: no life
        int CurrentLives = 0;
        // The :: picks the type outside the struct, as the member takes the same name. It is
        // optional, so the life count beside it can arrive without a clock.
        std::optional<::LifeCurrencyData> LifeCurrencyData;

        BOOST_DESCRIBE_CLASS(Response, (), (Status, CurrentLives, LifeCurrencyData), (), ())
    };
    BOOST_DESCRIBE_CLASS(StartPVEGame, (), (), (), ())
};

struct ReviveRequest {
    static constexpr const char* name = "ReviveRequest";

    struct Response {
        int Status = 0;  // -1: refused
        // The balance after the call, not the price, unlike HardCurrency in OpenSlotChestWithHC.
        int HardCurrencyAfterBought = 0;

        BOOST_DESCRIBE_CLASS(Response, (), (Status, HardCurrencyAfterBought), (), ())
    };
    BOOST_DESCRIBE_CLASS(ReviveRequest, (), (), (), ())
};

// Reports a mission's result. The coins come back in Reward, so the game need not work them out
// from the stars.
struct UpdatePVEProgress {
    static constexpr const char* name = "UpdatePVEProgress";
    std::string LevelId;
    int Stars = 0;
    // Left at false unless the game sets it, so a report that says nothing about an ad counts as
    // one without.
    bool AdWatched = false;

    struct Response {
        int Status = 0;  // 1: refused
        int Reward = 0;  // coins
        int LivesAmount = 0;
        std::optional<::LifeCurrencyData> LifeCurrencyData;

        BOOST_DESCRIBE_CLASS(Response, (), (Status, Reward, LivesAmount, LifeCurrencyData), (), ())
    };
    BOOST_DESCRIBE_CLASS(UpdatePVEProgress, (), (LevelId, Stars, AdWatched), (), ())
};

struct BuyExtraLife {
    static constexpr const char* name = "BuyExtraLife";
    // The default of 0 asks for no lives, so the caller has to set an amount.
    int LifeAmountToBuy = 0;

    struct Response {
        int Status = 0;  // 1: refused
        // This and LivesAfterTransaction are totals, so the game can put them in place of its own
        // numbers; adding them would count the old balance twice.
        int HardCurrencyAfterTransaction = 0;
        std::optional<::LifeCurrencyData> LifeCurrencyData;
        int LivesAfterTransaction = 0;

        BOOST_DESCRIBE_CLASS(Response, (),
                             (Status, HardCurrencyAfterTransaction, LifeCurrencyData, LivesAfterTransaction),
                             (), ())
    };
    BOOST_DESCRIBE_CLASS(BuyExtraLife, (), (LifeAmountToBuy), (), ())
};

// The three arguments have the names and types of the fields in the configuration's PVEChest, so a
// request can be filled straight from such a record. Its StarAmount is not sent.
struct ClaimPVEChest {
    static constexpr const char* name = "ClaimPVEChest";
    std::string ChestId;
    std::string LootBoxID;
    int LootBoxTier = 0;

    struct Response {
        int Status = 0;  // -1: refused
        std::string ChestId;
        std::string LootBoxID;
        // A list, where the slot chests answer with the state of a single chest. It is not
        // optional, so an absent status shows as an empty list.
        std::vector<PVEChestClaimStatusData> ClaimStatus;
        std::optional<ChestReward> Reward;

        BOOST_DESCRIBE_CLASS(Response, (), (Status, ChestId, LootBoxID, ClaimStatus, Reward), (), ())
    };
    BOOST_DESCRIBE_CLASS(ClaimPVEChest, (), (ChestId, LootBoxID, LootBoxTier), (), ())
};

struct UsePowerUp {
    static constexpr const char* name = "UsePowerUp";
    std::string Id;

    struct Response {
        int Status = 0;  // 1: refused
        // A different field from the Id that was sent, so the two should not be taken for the same
        // key.
        std::string SkillId;

        BOOST_DESCRIBE_CLASS(Response, (), (Status, SkillId), (), ())
    };
    BOOST_DESCRIBE_CLASS(UsePowerUp, (), (Id), (), ())
};

}  // namespace cloud
