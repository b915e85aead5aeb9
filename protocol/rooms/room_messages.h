#pragma once
#include <optional>
#include <vector>
#include "base/describe.h"
#include "protocol/rooms/room_values.h"

// The messages of the room service; server/rooms/README.md tells them.
namespace rooms {

inline constexpr const char* serviceName = "rooms";
inline constexpr int keepAliveTime = 1'000, silenceTime = 10'000;  // milliseconds, at both ends

enum class Operation : uint8_t {
    KeepAlive = 0,
    ListRooms = 217,
    JoinRandom = 225,
    Join = 226,
    Create = 227,
    Login = 230,
    SetIfAbsent = 251,
    SetProperties = 252,
    RaiseEvent = 253,
    Leave = 254,
};

enum class ReturnCode : int32_t {
    Ok = 0,
    InvalidOperation = -2,  // of a wrong form, or out of its place
    LimitReached = 32743,
    NotAdmitted = 32748,  // the room has been full, with other players
    RoomUnknown = 32758,
    NoRandomMatchFound = 32760,
    RoomClosed = 32764,
    RoomFull = 32765,
    InvalidAuthentication = 32767,  // or a new duel with a session that is no longer current
};

// The events that only the server raises.
inline constexpr uint8_t propertiesChanged = 253, playerLeft = 254, playerJoined = 255;

struct RoomOptions {
    int32_t maxPlayers = 2;
    int32_t playerTtl = 0;     // milliseconds for which the seat of a lost line is kept
    int32_t emptyRoomTtl = 0;  // and an empty room
    bool isVisible = true;
    Properties properties;
    std::vector<std::string> lobbyProperties;  // the keys that a search may test
};
BOOST_DESCRIBE_STRUCT(RoomOptions, (),
                      (maxPlayers, playerTtl, emptyRoomTtl, isVisible, properties, lobbyProperties))

// From a client. Each operation reads its own few members.
struct Request {
    Operation op = Operation::KeepAlive;
    std::string username, token, appId, appVersion;  // Login
    std::string filter;                              // JoinRandom
    std::string name;                                // Join, Create
    std::optional<RoomOptions> options;              // Create; with them Join creates a room that is missing
    Properties player;                               // his own: to enter with, or to set
    Properties room;                                 // SetProperties, SetIfAbsent
    bool hide = false, close = false;                // SetProperties
    uint8_t code = 0;                                // RaiseEvent
    Value content;
};
BOOST_DESCRIBE_STRUCT(Request, (),
                      (op, username, token, appId, appVersion, filter, name, options, player, room, hide,
                       close, code, content))

struct Player {
    int32_t actor = 0;
    Properties properties;  // his own word
    std::string username;   // the server's: as whom he has logged in
};
BOOST_DESCRIBE_STRUCT(Player, (), (actor, properties, username))

// From the server: an answer, an event, or with neither `op` nor `event` a keep-alive.
struct Message {
    std::optional<Operation> op;
    ReturnCode returnCode = ReturnCode::Ok;
    std::string problem;
    std::optional<uint8_t> event;
    int32_t actor = 0;  // of an event: whose it is; on entering: the own
    Value content;
    std::string name;  // on entering
    int32_t maxPlayers = 0;
    std::vector<Player> players;
    Properties room, player;         // whole on entering, else what has changed
    std::vector<std::string> names;  // ListRooms
    std::string username;            // of one who has joined
};
BOOST_DESCRIBE_STRUCT(Message, (),
                      (op, returnCode, problem, event, actor, content, name, maxPlayers, players, room,
                       player, names, username))

std::string Write(const Request& request);
std::string Write(const Message& message);
// None when the text is no such thing.
std::optional<Request> ReadRequest(std::string_view text);
std::optional<Message> ReadMessage(std::string_view text);

}  // namespace rooms
