#pragma once
#include "backend/requests/hooked_request.h"
#include "protocol/functions/duels.h"

using PlayFabStartGameRequest = HookedRequest<cloud::StartGame>;
using PlayfabWatchAdRecoverCoinsRequest = HookedRequest<cloud::WatchAdRecoverCoins>;

class PlayFabEndGameRequest : public HookedRequest<cloud::EndGame> {
public:
    PlayFabEndGameRequest(::MatchResult result, int64_t startTimeEpoch,
                          std::vector<StatisticsChange> statistics);
    ~PlayFabEndGameRequest() override;
};
