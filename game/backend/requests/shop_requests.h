/*
 * Names the shop's requests and declares the one that carries a reward to book after a successful
 * answer.
 */
#pragma once
#include "backend/requests/hooked_request.h"
#include "protocol/config/reward_records.h"
#include "protocol/functions/shop.h"

class UserProfileInventory;

using PlayFabBuyBallsRequest = HookedRequest<cloud::BuyBalls>;
using PlayFabBuyChestRequest = HookedRequest<cloud::BuyChest>;
using PlayFabUpgradeAvatarRequest = HookedRequest<cloud::UpgradeAvatar>;
using PlayFabUpdatePromotionLogRequest = HookedRequest<cloud::UpdatePromotionLog>;

// Books the reward itself, once the server has granted it.
class PlayFabClaimOneTimeRewardRequest : public HookedRequest<cloud::ClaimOneTimeReward> {
public:
    PlayFabClaimOneTimeRewardRequest(std::string id, UserProfileInventory* inventory, ShortRewardInfo reward);
    ~PlayFabClaimOneTimeRewardRequest() override;

private:
    // May be null or become null while the request is under way. OnResponse tests it before it
    // books.
    Ref<UserProfileInventory> inventory;
    ShortRewardInfo reward;

    // Runs the shared hook first, then adds the reward's currency.
    void OnResponse(const std::optional<cloud::StatusResponse>& response) override;
};
