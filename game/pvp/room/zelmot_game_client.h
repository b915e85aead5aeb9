#pragma once
#include "base/event.h"
#include "engine/objects/routine.h"
#include "profile/player_props.h"
#include "pvp/room/matchmaking_query.h"
#include "pvp/room/room_client.h"
#include "pvp/wire/custom_types.h"

class Arena;
class NetworkGameController;

// The game's client of the room service: it finds a room, comes back to it, and carries the duel's events.
class ZelmotGameClient : public RoomClient {
public:
    enum class GameEvent : uint8_t {
        Move = 1,
        Shoot,
        MovePlayer,
        GameState,
        Message,
        MatchFound,
        LetOpponentWin,
        LevelUp,
        AddFriend,
        UseSkill,
        TurnTimerEnd,
    };
    using Handlers = Event<const rooms::Message&>;

    static constexpr const char *AppId = "6f1d3c52-8a47-4be0-9d15-2c7b90e4a3f8", *AppVersion = "1.00";
    static constexpr const char *PropTier = "tier", *PropMode = "mode", *PropABTestGroup = "abTestGroup";
    static constexpr const char* ACTION = "PlayAgain";

    Event<Status> onDisconnect;
    Event<> onReconnect;   // it is back in its room
    Event<> onRoomClosed;  // it can't come back, or the room has gone; RoomProperties are its last ones
    Event<const rooms::Message&> onWriteAnswered;  // to SetIfAbsent
    PlayerProps Props;
    std::string cachedRoomName;  // the room that it was last in, or that of a challenge

    ZelmotGameClient(NetworkGameController* owner, const Arena& arena, const PlayerProps& props,
                     const std::vector<MatchMakingRule>& matchMakingRules, int matchMakingSessionLenght);

    bool GameCanStart() const;
    std::optional<PlayerProps> OpponentProps() const;  // as he has sent them: unchecked
    static std::optional<PlayerProps> FromHashtable(const rooms::Properties& properties);  // of a player

    Handlers& On(uint8_t code) { return _events[code]; }
    Handlers& On(GameEvent code) { return On(uint8_t(code)); }
    void ClearEvents();

    void SendMove(const NetworkMove& move);
    void SendShoot(float angle) { Send(GameEvent::Shoot, angle); }
    void SendPlayerMessage(const std::string& messageId) { Send(GameEvent::Message, messageId); }
    void Surrender(bool opponentShouldStayinRoom) {
        Send(GameEvent::LetOpponentWin, opponentShouldStayinRoom);
    }
    void SendSkill(const NetworkSkill& skill);
    void SendTurnEnd() { Send(GameEvent::TurnTimerEnd, {}); }
    // With the Props as they are now, and whatever else goes along; that wins over both.
    void SetAction(uint8_t action, rooms::Properties pairs = {});

    void TryToReconnect();    // until it is in its room
    void StopReconnecting();  // also an attempt that is under way

    static rooms::Value Pack(CustomTypes::Code type, std::string bytes);
    // Empty for a value of another type, which no reader takes.
    static std::string_view BytesOf(const rooms::Value& value, CustomTypes::Code type);
    void JoinRandomRoom();
    void JoinRoom(const std::string& roomName);
    void CreateRoom();

private:
    Ref<NetworkGameController> _networkGameController;
    std::string _tier, _arenaHash, _abTestGroup;
    MatchMakingQueryController _matchMakingQueryController;
    std::map<uint8_t, Handlers> _events;
    RoutineHandle _reconnecting;
    bool _hasEntered = false;

    void OnOperationResponse(const rooms::Message& response) override;
    void OnEvent(const rooms::Message& event) override;
    void OnConnectionLost(Status status) override;

    void OnLoggedIn();
    void OnEntered(const std::string& roomName);
    void OnEntryRefused(const rooms::Message& response);
    rooms::RoomOptions GameRoomOptions(bool isVisible);
    void Send(GameEvent code, rooms::Value content) { RaiseEvent(uint8_t(code), std::move(content)); }
    rooms::Value PackedProps() const;
    Routine Reconnect();
};
