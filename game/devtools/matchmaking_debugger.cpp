/*
 * Polls a room server for its list of rooms and shows it beside the state of the connection. Start
 * creates the client and a routine that asks for the list again and again; Update services the
 * client, and the names it then holds become the label's text.
 */
#include "devtools/matchmaking_debugger.h"
#include <boost/describe/enum_to_string.hpp>
#include "base/date_time.h"
#include "base/register.h"
#include "engine/objects/object.h"
#include "engine/ui/text.h"
#include "profile/user_profile.h"
#include "pvp/room/zelmot_game_client.h"
#include "ui/elements/interactable_element.h"

namespace {
constexpr const char* developmentAppId = "b0a94e17-35c8-4d62-8f0e-71d4c6a2953b";
constexpr float timeBetweenLists = 1;  // seconds
}  // namespace

// Keeps the names from the latest response for Update to read. They are dropped when the
// connection is lost, so the label doesn't go on showing old rooms.
class MatchmakingDebugger::Watcher : public RoomClient {
public:
    using RoomClient::RoomClient;
    std::vector<std::string> roomNames;

private:
    void OnOperationResponse(const rooms::Message& response) override { roomNames = response.names; }
    void OnConnectionLost(Status) override { roomNames.clear(); }
};

// Both are defined here, where Watcher is complete, because the unique_ptr in the header can't
// destroy a type that is merely declared.
MatchmakingDebugger::MatchmakingDebugger() = default;
MatchmakingDebugger::~MatchmakingDebugger() = default;

void MatchmakingDebugger::Start() {
    // The app id and version are read just once, here, so they must be set before Start. The
    // client must exist before the routine and Update use it.
    _client = std::make_unique<Watcher>(AppId(), version.empty() ? ZelmotGameClient::AppVersion : version);
    _connectButton->pointerClick.Add(this, [this](PointerEventData*, bool) {
        if (UserProfile* profile = UserProfile::Current()) ConnectToRooms(profile->Token, profile->PlayFabId);
    });
    StartRoutine(AskForRooms());
}

std::string MatchmakingDebugger::AppId() const {
    return UseProduction ? ZelmotGameClient::AppId : developmentAppId;
}

void MatchmakingDebugger::ConnectToRooms(const std::string& userToken, const std::string& playerId) {
    _client->Connect(playerId, userToken);
}

Routine MatchmakingDebugger::AskForRooms() {
    while (true) {
        _client->Request({.op = rooms::Operation::ListRooms});
        co_await RealSeconds{timeBetweenLists};
    }
}

void MatchmakingDebugger::Update() {
    _client->Service();
    std::string text = Concat("State: ", boost::describe::enum_to_string(_client->GetState(), ""));
    for (const std::string& room : _client->roomNames) {
        text += "\n" + Text::Escape(room);
        // insert tells whether the name is new, so a room is logged the first time it is seen and
        // not again on each update. The set is not emptied, so this holds after a reconnection
        // too.
        if (_rooms.insert(room).second) LogError(room, "  ", ToText(DateTime::UtcNow()));
    }
    _label->SetText(text);
    // The button shows only while disconnected, which keeps a second connection from being started
    // over a running one.
    _connectButton->object->SetActive(_client->GetState() == RoomClient::State::Disconnected);
}

REGISTER(MatchmakingDebugger);
