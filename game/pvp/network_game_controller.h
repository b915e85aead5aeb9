#pragma once
#include <memory>
#include "engine/objects/behaviour.h"
#include "base/describe.h"
#include "base/event.h"
#include "match/match_mode.h"
#include "pvp/pvp_game_info.h"

class ArenaSet;
class BaseItemSet;

// Finds the opponent of a duel.
class NetworkGameController : public Behaviour {
public:
    static constexpr const char* BOT_ID = "BOT";

    static Event<std::shared_ptr<PVPGameInfo>> onSearchForGameCompleted;

    static bool IsOnline() { return MatchMode::isOnline; }
    static bool IsRotated() { return MatchMode::isRotated; }

    void Connect();
    void RefreshProps();  // the local player, as his profile has him now

private:
    Ref<ArenaSet> _arenaSet;
    Ref<BaseItemSet> _items;
    std::shared_ptr<PVPGameInfo> _pvpGameInfo;

    void OnSearchingCompleted();

    BOOST_DESCRIBE_CLASS(NetworkGameController, (Behaviour), (), (), (_arenaSet, _items))
};
