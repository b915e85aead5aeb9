#pragma once
#include <functional>
#include <optional>
#include <string>
#include "core/singleton.h"

// The client of a web service that keeps a register of accounts and their e-mail addresses. Its two sends
// carry nothing anywhere, so no check is ever answered and no address is ever registered.
class VASK : public SimpleSingleton<VASK> {
public:
    static constexpr int VASK_GAME_ID = 3;

    struct AccountFormModel {
        std::string Name, Email, UserId;
        int GameId = 0;
    };
    struct CheckAccountResponse {
        std::string userId;
        bool exist = false, doNotShowRegisterForm = false;
        std::string message;
    };
    struct AddAccountResponse {
        std::string Field, Message;
        bool DataIsValid = false;
    };

    bool ShouldShowForm = false;
    bool IsInited = false;  // the check has been answered
    bool AccountRegistered = false;
    std::string CurrentUserId;

    void Init(std::string userId, std::function<void()> callback = {});
    void AddEmailToVask(std::string email, std::string name);

    void CheckAccountResponseCallback(const std::optional<CheckAccountResponse>& response);
    void AddAccountResponseCallback(const AddAccountResponse& response);
    // Spare from here on: no caller in the game yet.
    static std::string GetURLCheck(const std::string& userId);
    static std::string URLAddFBAccount();

private:
    void SendCheckAccountRequest(const std::string&,
                                 std::function<void(const std::optional<CheckAccountResponse>&)>) {}
    void SendAddAccountRequest(const AccountFormModel&, std::function<void(const AddAccountResponse&)>) {}
};
