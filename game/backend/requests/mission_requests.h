#pragma once
#include "backend/requests/hooked_request.h"
#include "protocol/functions/missions.h"

using PlayFabStartPVEGameRequest = HookedRequest<cloud::StartPVEGame>;
using PlayFabReviveRequest = HookedRequest<cloud::ReviveRequest>;
using PlayFabUpdatePVEProgressRequest = HookedRequest<cloud::UpdatePVEProgress>;
using PlayFabBuyExtraLifeRequest = HookedRequest<cloud::BuyExtraLife>;
using PlayFabClaimPVEChestRequest = HookedRequest<cloud::ClaimPVEChest>;
using PlayFabUsePowerUpRequest = HookedRequest<cloud::UsePowerUp>;
