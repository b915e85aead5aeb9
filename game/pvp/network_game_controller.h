#pragma once
#include <memory>
#include "engine/objects/behaviour.h"
#include "base/describe.h"
#include "base/event.h"
#include "match/match_mode.h"
#include "pvp/pvp_game_info.h"

class ArenaSet;
class BaseItemSet;

// A duel between friends, who meet in a room that both know.
struct StartMatchConfig {
    std::string RoomName, ArenaId;
    PlayerProps RemotePlayer;  // only his name and trophies
};

// Finds the opponent of a duel.
class NetworkGameController : public Behaviour {
public:
    static constexpr const char* BOT_ID = "BOT";

    static inline Event<std::shared_ptr<PVPGameInfo>> onSearchForGameStarted;
    static Event<std::shared_ptr<PVPGameInfo>> onSearchForGameCompleted;  // a person's name is escaped
    static inline Event<> onSecondPlayerQuit;  // the opponent has left the room
    static inline Event<> onConnectionLost;    // the own line is down

    static inline bool IsChallengeMatch = false;
    std::optional<::StartMatchConfig> StartMatchConfig;  // set it in GameplayController::onControllerCreated

    static bool IsOnline() { return MatchMode::isOnline; }
    static bool IsRotated() { return MatchMode::isRotated; }

    bool IsOpponentMissing() const;  // never the bot; a person also when the own line is down

    void Connect();
    void RefreshProps();  // the local player, as his profile has him now

private:
    Ref<ArenaSet> _arenaSet;
    Ref<BaseItemSet> _items;
    std::shared_ptr<PVPGameInfo> _pvpGameInfo;

    void OnSearchingCompleted();

    BOOST_DESCRIBE_CLASS(NetworkGameController, (Behaviour), (), (), (_arenaSet, _items))
};
