#pragma once
#include <string_view>
#include "protocol/player/items.h"

// Times are Unix milliseconds.

struct ChestSlotData {
    int Id = 0;           // the slot, from 0
    std::string ChestId;  // empty in an empty slot
    int ChestTier = 0;
    int64_t StartedOpeningAt = 0;  // 0 while it is locked

    BOOST_DESCRIBE_CLASS(ChestSlotData, (), (Id, ChestId, ChestTier, StartedOpeningAt), (), ())
};

// What came out of a chest of any kind.
struct ChestReward {
    int SoftCurrency = 0;
    int HardCurrency = 0;
    std::vector<ItemInstance> Items;

    BOOST_DESCRIBE_CLASS(ChestReward, (), (SoftCurrency, HardCurrency, Items), (), ())
};

struct FreeChestData {
    int ToCollectCount = 0;
    int64_t LastOpenedAt = 0;  // the wait for the next one runs from here

    BOOST_DESCRIBE_CLASS(FreeChestData, (), (ToCollectCount, LastOpenedAt), (), ())
};

struct BrickChestData {
    int Progress = 0;             // bricks
    int64_t NextAvailableAt = 0;  // no brick counts before

    BOOST_DESCRIBE_CLASS(BrickChestData, (), (Progress, NextAvailableAt), (), ())
};

// The bucks that it costs to open a chest at once, by the time it has left.
class UnlockPrices {
public:
    // "10:20,60:50" is minutes:bucks, with rising minutes. None for a text of another form.
    static std::optional<UnlockPrices> Parse(std::string_view breakpoints);

    // Free below the first breakpoint, then on straight lines between them; the last line goes on.
    int SecondsToHardCurrency(int seconds) const;

private:
    struct Breakpoint {
        float seconds = 0;
        float bucks = 0;
    };
    std::vector<Breakpoint> _breakpoints;
};
