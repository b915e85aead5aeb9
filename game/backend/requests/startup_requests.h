/*
 * Names the requests around the login and declares the one with its own constructor.
 */
#pragma once
#include "backend/requests/hooked_request.h"
#include "protocol/functions/startup.h"

using PlayFabCheckForInitDataElementVersionsRequest = HookedRequest<cloud::CheckForInitDataElementVersions>;
using PlayFabGetInitDataRequest = HookedRequest<cloud::GetInitData>;
using PlayFabSetTesterRequest = HookedRequest<cloud::SetTester>;
using PlayFabNotificationsDataRequest = HookedRequest<cloud::UpdateNotificationsData>;

class PlayFabPostLoginUserUpdateRequest : public HookedRequest<cloud::PostLoginUserUpdate> {
public:
    /* Both are strings in the record's order, group first, so swapped arguments would compile
       unnoticed. */
    PlayFabPostLoginUserUpdateRequest(std::string groupName, std::string appVersion);
    ~PlayFabPostLoginUserUpdateRequest() override;
};
