#pragma once
#include "backend/requests/hooked_request.h"
#include "protocol/functions/quests.h"

using PlayFabGetNewDailyQuestRequest = HookedRequest<cloud::GetNewDailyQuest>;
using PlayFabClaimDailyQuestRewardRequest = HookedRequest<cloud::ClaimDailyQuestReward>;
using PlayFabRerollDailySubquestRequest = HookedRequest<cloud::RerollDailySubquest>;
