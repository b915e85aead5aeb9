#pragma once
#include <optional>
#include <string>
#include "base/date_time.h"
#include "protocol/functions/function.h"

// The ways into an account, and the session that they open.

struct LoginResult {
    std::string PlayFabId;                  // the account: 16 hexadecimal digits
    std::string SessionTicket;              // a secret; the game's client keeps it, and hands on none
    std::optional<DateTime> LastLoginTime;  // of the login before, in UTC; none for a new account
    BOOST_DESCRIBE_CLASS(LoginResult, (), (PlayFabId, SessionTicket, LastLoginTime), (), ())
};

namespace direct {

struct LoginWithDeviceId {
    static constexpr const char* name = "LoginWithDeviceId";
    std::string DeviceId;  // a secret: 64 hexadecimal digits
    bool CreateAccount = false;
    BOOST_DESCRIBE_CLASS(LoginWithDeviceId, (), (DeviceId, CreateAccount), (), ())
    using Response = LoginResult;
};

struct LoginWithSocialToken {
    static constexpr const char* name = "LoginWithSocialToken";
    std::string AccessToken;
    BOOST_DESCRIBE_CLASS(LoginWithSocialToken, (), (AccessToken), (), ())
    using Response = LoginResult;
};

// Goes on with a session on a new connection. The game's client sends it by itself.
struct ShowTicket {
    static constexpr const char* name = "ShowTicket";
    std::string SessionTicket;
    BOOST_DESCRIBE_CLASS(ShowTicket, (), (SessionTicket), (), ())

    struct Response {
        // False once the server has started anew since the login, or somebody else has logged in to the
        // account: what the game has read since may no longer be true.
        bool IsCurrent = true;
        bool HasPlayer = false;  // he has not gone on in another session since
        BOOST_DESCRIBE_CLASS(Response, (), (IsCurrent, HasPlayer), (), ())
    };
};

struct LinkSocialToken {
    static constexpr const char* name = "LinkSocialToken";
    std::string AccessToken;
    BOOST_DESCRIBE_CLASS(LinkSocialToken, (), (AccessToken), (), ())
    using Response = cloud::EmptyResponse;
};

// The id is no secret, so this link logs nobody in.
struct LinkGamesService {
    static constexpr const char* name = "LinkGamesService";
    std::string UserId;
    BOOST_DESCRIBE_CLASS(LinkGamesService, (), (UserId), (), ())
    using Response = cloud::EmptyResponse;
};

// Of the caller's account, which has one device at most. Refused without a social link.
struct UnlinkDevice {
    static constexpr const char* name = "UnlinkDevice";
    BOOST_DESCRIBE_CLASS(UnlinkDevice, (), (), (), ())
    using Response = cloud::EmptyResponse;
};

struct GetRoomToken {
    static constexpr const char* name = "GetRoomToken";
    BOOST_DESCRIBE_CLASS(GetRoomToken, (), (), (), ())

    struct Response {
        std::string Token;  // a secret for rooms and chat, good for as long as the session
        BOOST_DESCRIBE_CLASS(Response, (), (Token), (), ())
    };
};

}  // namespace direct
