#pragma once
#include "backend/requests/hooked_request.h"
#include "protocol/functions/chests.h"

using PlayFabStartOpeningSlotChestRequest = HookedRequest<cloud::StartOpeningSlotChest>;
using PlayFabClaimSlotChestRequest = HookedRequest<cloud::ClaimSlotChest>;
using PlayFabOpenSlotChestWithHCRequest = HookedRequest<cloud::OpenSlotChestWithHC>;
using PlayFabClaimFreeChestRequest = HookedRequest<cloud::ClaimFreeChest>;
using PlayFabClaimBrickChestRequest = HookedRequest<cloud::ClaimBrickChest>;
