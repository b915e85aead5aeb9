#pragma once
#include <cstdint>
#include <map>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

// The messages of the chat service; server/chat/README.md tells them. Ids are those of accounts.
namespace chat {

inline constexpr const char* serviceName = "chat";
inline constexpr int offline = 0, online = 2, away = 3;  // statuses

enum class FriendEvent : uint8_t {
    Challenge = 1,
    ChallengeResponse,
    ChallengeAccept,
    CantPlayRightNow,
    FriendInvite,
    FriendInviteAccept,
    FriendInviteReject,
    DeleteFriend,
};

enum class Key : uint8_t { MessageType, RoomName, ArenaId, PlayerA, PlayerB, Level, Name, Avatar };

// What one player tells another. One that was read has exactly the keys of its type.
struct Body {
    FriendEvent type = FriendEvent::CantPlayRightNow;
    std::map<Key, std::string> texts;
    bool operator==(const Body&) const = default;
};

enum class Op {
    // From a client.
    Login,      // id, token, version; by itself
    ComeBack,   // the same, at the player's tap: he is here now, wherever he has logged in since
    SetStatus,  // status
    Subscribe,  // ids
    Send,       // to, body
    // From the server.
    Welcome,
    Refused,     // the token is not his; the line closes
    Replaced,    // by a newer connection or login of his; the line closes, and he may only ComeBack
    Subscribed,  // statuses: of all ids of one Subscribe
    Changed,     // statuses
    Delivered,   // from, to, body
};

// Each operation has its own few members.
struct Message {
    Op op = Op::Welcome;
    std::string id, token, version;
    int status = offline;
    std::vector<std::string> ids;
    std::map<std::string, int> statuses;
    std::string from, to;
    Body body;
    bool operator==(const Message&) const = default;
};

std::string Write(const Message& message);
// None for an unknown operation or type, a missing member or key, or a value of another kind.
std::optional<Message> Read(std::string_view text);

}  // namespace chat
