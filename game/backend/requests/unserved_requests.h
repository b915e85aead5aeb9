/*
 * Names requests for the records in unserved.h. Some have no hook, and their answers go straight
 * to the handler.
 */
#pragma once
#include "backend/requests/hooked_request.h"
#include "protocol/functions/unserved.h"

using PlayFabCancelGameRequest = HookedRequest<cloud::CancelGame>;
using PlayFabGenerateRandomSlotChestRequest = HookedRequest<cloud::GenerateRandomSlotChest>;
using PlayFabReedemCouponRequest = HookedRequest<cloud::RedeemCoupon>;
using PlayFabSkipSlotChestTimeForAdRequest = HookedRequest<cloud::SkipSlotChestTimeForAd>;
using PlayFabUpdateBallsProgressRequest = HookedRequest<cloud::UpdateBallsProgress>;
using PlayFabWatchAdRequest = HookedRequest<cloud::WatchAd>;

class PlayFabBroadcastOnlineRequest : public HookedRequest<cloud::BroadcastOnline> {
public:
    /* The friends come second here but last in the record. The constructor puts them in the
       record's order. */
    PlayFabBroadcastOnlineRequest(std::string playerName, std::vector<Player> friends, std::string fbId);
    ~PlayFabBroadcastOnlineRequest() override;
};
