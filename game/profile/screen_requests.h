#pragma once
#include <string>
#include "base/event.h"

class ChestSlotViewModel;
struct ChestReward;

// What the profile asks of the screens, which it doesn't know.
struct ScreenRequests {
    static inline Event<> onRefreshOwnedItems;  // the page bar and both tabs of the inventory
    static inline Event<> onRefreshPageBar;
    static inline Event<int> onOpenNotEnoughBucks;  // the price
    static inline Event<ChestSlotViewModel*> onOpenChestInfo;

    // A slot's chest of this kind is to be shown opening. Its reward follows, or its failure.
    static inline Event<const std::string&> onOpenChest;
    // For the chest that has waited longest: one of a slot, or the free chest. It is booked already.
    static inline Event<const ChestReward&> onChestReward;
    static inline Event<> onChestFailed;  // a slot's chest was refused, or got no answer
};
