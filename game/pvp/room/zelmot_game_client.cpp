/*
 * Brings a player into a duel's room and back into it after a lost line. After login it joins the
 * cached room if there is one, else it searches for a random room and creates one when none is
 * found. Moves, skills and player properties travel as typed byte strings, and incoming events go
 * to the handlers registered for their code. The reconnect routine repeats connection attempts,
 * while the answers to them decide whether it goes on or stops.
 */
#include "pvp/room/zelmot_game_client.h"
#include <boost/describe/enum_to_string.hpp>
#include "backend/backend_client.h"
#include "base/guid.h"
#include "engine/app/time.h"
#include "pvp/network_game_controller.h"

using CustomTypes::Code, rooms::Operation, rooms::ReturnCode;

namespace {
constexpr int seatTime = 100, emptyRoomTime = 60'000;  // milliseconds
// Real seconds.
constexpr float delayBeforeFirstAttempt = 1;
constexpr float delayBetweenAttempts = 2;  // from start to start
constexpr float longestAttempt = 5;
}  // namespace

ZelmotGameClient::ZelmotGameClient(NetworkGameController* owner, const Arena& arena, const PlayerProps& props,
                                   const std::vector<MatchMakingRule>& matchMakingRules,
                                   int matchMakingSessionLenght)
    : RoomClient(AppId, AppVersion),
      Props(props),
      _networkGameController(owner),
      _tier(arena.Id()),
      _arenaHash(arena.HashCode()),
      _abTestGroup(props.ABTestGroupName),
      _matchMakingQueryController(matchMakingRules, matchMakingSessionLenght) {
    LogInfo("Matchmaking AB test group: ", _abTestGroup);
    // Set before any connection, so that the first request to enter a room already carries the
    // properties.
    SetLocalProperties({{PlayerProps::key, PackedProps()}});
}

void ZelmotGameClient::OnOperationResponse(const rooms::Message& response) {
    const bool isOk = response.returnCode == ReturnCode::Ok;
    switch (*response.op) {
        // After a refusal RoomClient ends the line itself, once this has returned.
        case Operation::Login: return isOk ? OnLoggedIn() : _networkGameController->ForgetToken();
        case Operation::JoinRandom:
            if (isOk) LogInfo("random room joined");
            // Finding no room is the normal way to a new one; other refusals fall through to
            // OnEntryRefused.
            if (response.returnCode == ReturnCode::NoRandomMatchFound) return CreateRoom();
            [[fallthrough]];
        case Operation::Join:
        case Operation::Create: return isOk ? OnEntered(response.name) : OnEntryRefused(response);
        default:
            if (!isOk) LogWarning("The room refused operation ", int(*response.op), ": ", response.problem);
            // Told for a refusal too. RoomClient has by then applied the properties in the answer,
            // so the listeners can read them.
            if (response.op == Operation::SetIfAbsent) onWriteAnswered(response);
    }
}

void ZelmotGameClient::OnLoggedIn() {
    _networkGameController->WaitForGame();
    // A name is cached from the first entry on, so each later login returns to the same room
    // instead of searching for a new opponent.
    if (cachedRoomName.empty()) return JoinRandomRoom();
    LogInfo("room was cached, try to join it :))");
    JoinRoom(cachedRoomName);
}

void ZelmotGameClient::JoinRoom(const std::string& roomName) {
    rooms::Request join{.op = Operation::Join, .name = roomName};
    // On a return the options are left out, so that a room that is gone is reported as unknown and
    // not made anew.
    if (!_hasEntered) join.options = GameRoomOptions(false);  // a challenge: whoever is first makes the room
    Request(std::move(join));
}

void ZelmotGameClient::OnEntered(const std::string& roomName) {
    LogInfo("connected to room ", roomName);
    cachedRoomName = roomName;
    // Has to stop here, as the routine would otherwise disconnect at the end of its attempt.
    _reconnecting.Stop();
    // The first entry only sets the flag; each later one is a reconnect.
    if (std::exchange(_hasEntered, true)) onReconnect();
}

void ZelmotGameClient::OnEntryRefused(const rooms::Message& response) {
    LogInfo("Join or Create failed for: '", cachedRoomName, "' Code: ", int(response.returnCode),
            " Msg: ", response.problem);
    // Sets the state to Disconnected, which lets a running reconnect routine end this attempt
    // early.
    Disconnect();
    if (response.returnCode == ReturnCode::InvalidAuthentication) BackendClient::SetOutdated();
    // An unknown room means the end only for someone who has been in it. On a first entry it is an
    // ordinary failure.
    const bool isGone = _hasEntered && response.returnCode == ReturnCode::RoomUnknown;
    // Other refusals leave the routine running, if it was, so that it tries again.
    if (response.returnCode != ReturnCode::RoomClosed && !isGone) return;
    LogInfo("Room is already closed, abort searching for game");
    _reconnecting.Stop();
    onRoomClosed();
}

void ZelmotGameClient::JoinRandomRoom() {
    // These three must match what GameRoomOptions lists under C0 to C2. They also give the filter
    // the first condition, to which the level range is appended.
    std::string filter =
        Concat("C0 = \"", _abTestGroup, "\" AND C1 = \"", _arenaHash, "\" AND C2 = \"", _tier, "\"");
    _matchMakingQueryController.UpdateQuerrySearch(filter, Props.AvatarLevel);
    LogInfo("MM: Sql querry after update: ", filter);
    Request({.op = Operation::JoinRandom, .filter = filter});
}

void ZelmotGameClient::CreateRoom() {
    LogInfo("no room found: we create one");
    std::string name = ToText(Guid::New());
    rooms::RoomOptions options = GameRoomOptions(true);
    LogInfo("MM: Created Room name: ", name);
    LogInfo("MM: Custom room properties for lobby array");
    for (const std::string& key : options.lobbyProperties) LogInfo("MM: ", key);
    LogInfo("MM: Custom room properties");
    for (const auto& [key, value] : options.properties) {
        const int32_t* number = std::get_if<int32_t>(&value);
        // Expects each value to be an int32_t or a string: std::get throws for another type, so a
        // property of a new type needs a case here.
        LogInfo("MM: Key: ", key, " Value: ", number ? ToText(*number) : std::get<std::string>(value));
    }
    Request({.op = Operation::Create, .name = name, .options = std::move(options)});
}

// A visible room is made for the random search, a hidden one for joining by name.
rooms::RoomOptions ZelmotGameClient::GameRoomOptions(bool isVisible) {
    rooms::RoomOptions options{.playerTtl = seatTime, .emptyRoomTtl = emptyRoomTime, .isVisible = isVisible};
    const std::pair<const char*, std::string> listed[] = {
        {PropTier, _tier},    {PropMode, ""},     {PropABTestGroup, _abTestGroup},
        {"C0", _abTestGroup}, {"C1", _arenaHash}, {"C2", _tier}};
    for (const auto& [key, value] : listed) {
        // Each key goes into both: the properties hold the value, and the list names those meant
        // for the lobby.
        options.lobbyProperties.push_back(key);
        options.properties[key] = value;
    }
    // Adds C3 to C5, the level and its window, against which the filter of another player's search
    // is compared.
    _matchMakingQueryController.UpdateRoomOptions(options, Props.AvatarLevel);
    return options;
}

void ZelmotGameClient::OnEvent(const rooms::Message& event) {
    auto handlers = _events.find(*event.event);
    if (handlers == _events.end()) return LogInfo("Unhandled event: ", int(*event.event));
    handlers->second(event);
}

void ZelmotGameClient::ClearEvents() {
    // Empties the lists but keeps the entries, so the one through which OnEvent is calling still
    // exists if a handler calls this. The listeners of onWriteAnswered stay.
    for (auto& [code, handlers] : _events) handlers.Clear();
}

void ZelmotGameClient::OnConnectionLost(Status status) {
    if (status == Status::ExceptionOnConnect)
        LogWarning("Exception on connection level. Is the server running? Is its address reachable?");
    else
        LogError("Error on connection level. StatusCode: ", boost::describe::enum_to_string(status, ""));
    // The line is already gone here, so a listener can begin to reconnect.
    onDisconnect(status);
}

bool ZelmotGameClient::GameCanStart() const {
    // A room whose name begins with "Matchmaking" does not start a game, even with two players in
    // it.
    return OtherPlayer() && !cachedRoomName.starts_with("Matchmaking");
}

std::optional<PlayerProps> ZelmotGameClient::OpponentProps() const {
    // Empty both without another player and when he has shown no properties.
    return OtherPlayer() ? FromHashtable(OtherPlayer()->properties) : std::nullopt;
}

std::optional<PlayerProps> ZelmotGameClient::FromHashtable(const rooms::Properties& properties) {
    auto props = properties.find(PlayerProps::key);
    if (props == properties.end()) return {};
    return CustomTypes::PlayerPropsFromByteArray(BytesOf(props->second, Code::PlayerProps));
}

void ZelmotGameClient::SendMove(const NetworkMove& move) {
    Send(GameEvent::Move, Pack(Code::NetworkMove, CustomTypes::ObjectToByteArray(move)));
}

void ZelmotGameClient::SendSkill(const NetworkSkill& skill) {
    Send(GameEvent::UseSkill, Pack(Code::NetworkSkill, CustomTypes::ObjectToByteArray(skill)));
}

void ZelmotGameClient::SetAction(uint8_t action, rooms::Properties pairs) {
    // The properties are packed anew with each action, so changes to Props since the last one
    // reach the other player too.
    pairs.insert({{ACTION, action}, {PlayerProps::key, PackedProps()}});
    SetLocalProperties(pairs);
}

rooms::Value ZelmotGameClient::PackedProps() const {
    return Pack(Code::PlayerProps, CustomTypes::PlayerPropsToByteArray(Props));
}

rooms::Value ZelmotGameClient::Pack(Code type, std::string bytes) {
    return rooms::Custom{uint8_t(type), std::move(bytes)};
}

std::string_view ZelmotGameClient::BytesOf(const rooms::Value& value, Code type) {
    const auto* custom = std::get_if<rooms::Custom>(&value);
    // A value of another kind or type gives an empty view. Otherwise the view points into the
    // value, which must outlive it.
    return custom && custom->type == uint8_t(type) ? std::string_view(custom->bytes) : "";
}

void ZelmotGameClient::TryToReconnect() {
    // A second call while the routine runs changes nothing, so attempts do not overlap.
    if (!_reconnecting) _reconnecting = _networkGameController->StartRoutine(Reconnect());
}

void ZelmotGameClient::StopReconnecting() {
    // Without a running routine the line is left alone: after a successful return this must not
    // throw the player out of the room.
    if (!_reconnecting) return;
    LogInfo("Stop reconnecting");
    _reconnecting.Stop();
    Disconnect();
}

// Entering the room stops it.
Routine ZelmotGameClient::Reconnect() {
    co_await RealSeconds{delayBeforeFirstAttempt};
    while (true) {
        LogInfo("Trying to reconnect...");
        const double began = Time::SinceStart();
        _networkGameController->Connect();
        co_await RealSeconds{delayBetweenAttempts};
        // An attempt refused after half a second is followed by the next at 2 seconds. One still
        // under way then gets until 5 seconds after its start.
        while (GetState() != State::Disconnected && Time::SinceStart() - began < longestAttempt)
            co_await NextFrame{};
        // Needed before the next attempt, since RoomClient::Connect does nothing while a line is
        // open.
        Disconnect();
    }
}
