#pragma once
#include "backend/requests/hooked_request.h"
#include "protocol/functions/shop.h"

using PlayFabBuyBallsRequest = HookedRequest<cloud::BuyBalls>;
using PlayFabBuyChestRequest = HookedRequest<cloud::BuyChest>;
using PlayFabUpgradeAvatarRequest = HookedRequest<cloud::UpgradeAvatar>;
using PlayFabUpdatePromotionLogRequest = HookedRequest<cloud::UpdatePromotionLog>;
using PlayFabClaimOneTimeRewardRequest = HookedRequest<cloud::ClaimOneTimeReward>;
