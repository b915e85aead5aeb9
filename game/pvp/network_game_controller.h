#pragma once
#include <memory>
#include "base/describe.h"
#include "base/event.h"
#include "engine/objects/behaviour.h"
#include "match/match_mode.h"
#include "match/player_type.h"
#include "pvp/pvp_game_info.h"

class ArenaSet;
class BaseItemSet;
class InitData;
class UIFriendItem;
class UserProfile;
class ZelmotGameClient;

// A duel between friends, who meet in a room that both know.
struct StartMatchConfig {
    std::string RoomName, ArenaId;
    PlayerProps RemotePlayer;  // only his id, name and trophies

    StartMatchConfig(std::string roomName, const UIFriendItem& opponent, std::string arenaId);
};

// Finds the opponent of a duel: a person, or the bot when none comes in time. It owns the room's client.
class NetworkGameController : public Behaviour {
public:
    static constexpr const char* BOT_ID = "BOT";
    static constexpr int stepOrder = -1;  // what has arrived is known before anybody judges a wait

    static inline Event<std::shared_ptr<PVPGameInfo>> onSearchForGameStarted;
    static inline Event<std::shared_ptr<PVPGameInfo>> onSearchForGameCompleted;
    static inline Event<> onSecondPlayerQuit;                // the opponent has left the room
    static inline Event<> onConnectionLost;                  // the own line is down
    static inline Event<const std::string&> onFriendMissed;  // the id of one who doesn't come to a challenge

    std::optional<::StartMatchConfig> StartMatchConfig;  // set it in GameplayController::onControllerCreated

    static bool IsChallengeMatch();  // with a friend, who is known before he comes
    static bool IsOnline() { return MatchMode::isOnline; }

    void Update() override;
    void OnDestroy() override;

    const std::shared_ptr<ZelmotGameClient>& Client() const { return _client; }
    PlayerType LocalPlayerType() const { return _localPlayerType; }  // None unless a person was found
    bool IsOpponentMissing() const;  // never the bot; a person also when the own line is down

    void Connect();     // the first call begins the search; a later one goes back to the room
    void Disconnect();  // for good; it also ends a search
    bool StopWaitingFor(const std::string& playfabId);  // false when he isn't the friend who is awaited
    void RefreshProps();                                // the local player, as his profile has him now
    bool ReadOpponent();  // as the room has him now; false, and no change, when he can't be so

    // For the client.
    void WaitForGame();
    void ForgetToken();
    // Spare from here on: no caller in the game yet.
    static bool IsRotated() { return MatchMode::isRotated; }
    PlayerType RemotePlayerType() const { return Opponent(_localPlayerType); }
    void OnCurrentUserInitialized(UserProfile* profile);  // takes the place of the one before

private:
    Ref<UserProfile> _userProfile;
    Ref<ArenaSet> _arenaSet;
    Ref<BaseItemSet> _items;
    Ref<InitData> _initData;
    std::shared_ptr<PVPGameInfo> _pvpGameInfo;
    std::shared_ptr<ZelmotGameClient> _client;
    float _searchedTime = 0;  // seconds
    bool _isSearching = false, _isFetchingToken = false;
    PlayerType _localPlayerType = PlayerType::None;

    UserProfile* LoggedInProfile() const;
    void BeginSearch();
    void InitializeClient();
    void LogIn(int requestsLeft);
    Routine Search();
    void OnPlayerJoinedRoom();
    void OnNobodyFound();
    void TakeBot();

    BOOST_DESCRIBE_CLASS(NetworkGameController, (Behaviour), (), (),
                         (_userProfile, _arenaSet, _items, _initData))
};
