/*
 * Holds what is known of one user's registration and takes in the answers about it. The sends in
 * the header have empty bodies, so Init by itself leaves IsInited false and its callback uncalled;
 * the state changes only when the public response callbacks are called directly.
 */
#include "services/login/vask.h"
#include "base/log.h"
#include "config/web_addresses.h"

void VASK::Init(std::string userId, std::function<void()> callback) {
    LogInfo("[VASK] Init");
    IsInited = false;
    CurrentUserId = std::move(userId);
    SendCheckAccountRequest(CurrentUserId, [this, callback](const auto& response) {
        CheckAccountResponseCallback(response);
        if (callback) callback();
    });
}

// Even an empty response counts as answered, but it leaves the form and registration flags as they
// were.
void VASK::CheckAccountResponseCallback(const std::optional<CheckAccountResponse>& response) {
    IsInited = true;
    if (!response) return;
    ShouldShowForm = !response->doNotShowRegisterForm;
    AccountRegistered = response->exist;
}

void VASK::AddEmailToVask(std::string email, std::string name) {
    // Until a check is answered, whether the user is registered is unknown, so the address is
    // dropped with a log line, not queued.
    if (!IsInited) return LogInfo("AddEmailToVask");
    if (AccountRegistered) return;
    SendAddAccountRequest({std::move(name), std::move(email), CurrentUserId, VASK_GAME_ID},
                          [this](const auto& response) { AddAccountResponseCallback(response); });
}

void VASK::AddAccountResponseCallback(const AddAccountResponse& response) {
    AccountRegistered = response.DataIsValid;
    if (!AccountRegistered) LogInfo(response.Message);
}

std::string VASK::GetURLCheck(const std::string& userId) {
    return Concat(WebAddresses::Get().accountService, "api/Account/Check/", VASK_GAME_ID, "/", userId);
}

std::string VASK::URLAddFBAccount() { return WebAddresses::Get().accountService + "api/Account/Add"; }
