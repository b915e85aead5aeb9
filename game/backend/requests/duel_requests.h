#pragma once
#include "backend/requests/hooked_request.h"
#include "protocol/functions/duels.h"

using PlayFabStartGameRequest = HookedRequest<cloud::StartGame>;
using PlayFabEndGameRequest = HookedRequest<cloud::EndGame>;
using PlayfabWatchAdRecoverCoinsRequest = HookedRequest<cloud::WatchAdRecoverCoins>;
