#pragma once
#include <memory>
#include "engine/behaviour.h"
#include "engine/describe.h"
#include "engine/event.h"
#include "pvp/pvp_game_info.h"

class ArenaSet;
class BaseItemSet;

// Finds the opponent of a duel.
class NetworkGameController : public Behaviour {
public:
    static constexpr const char* BOT_ID = "BOT";

    static Event<std::shared_ptr<PVPGameInfo>> onSearchForGameCompleted;

    static bool IsOnline() { return _isOnline; }    // a person plays on the other side
    static bool IsRotated() { return _isRotated; }  // the player of this device sits at the top

    void Connect();

private:
    static inline bool _isOnline = false, _isRotated = false;
    Ref<ArenaSet> _arenaSet;
    Ref<BaseItemSet> _items;
    std::shared_ptr<PVPGameInfo> _pvpGameInfo;

    void OnSearchingCompleted();

    BOOST_DESCRIBE_CLASS(NetworkGameController, (Behaviour), (), (), (_arenaSet, _items))
};
