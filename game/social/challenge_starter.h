#pragma once
#include "core/singleton.h"
#include "pvp/network_game_controller.h"

class GameplayController;
class UIFriendItem;

// Takes the player from wherever he is, by way of the main menu, into the room of an accepted challenge.
class ChallengeStarter : public Singleton<ChallengeStarter> {
public:
    static std::string Opponent() { return Instance() ? Instance()->_opponentId : ""; }  // while under way
    static bool IsUnderWay() { return !Opponent().empty(); }  // no prompt may open then

    void Start() override;
    void Begin(const std::string& roomName, UIFriendItem& opponent, const std::string& arenaId);
    void OnRefused(const std::string& playerId);  // he can't play: nobody waits in the room for him

private:
    std::string _opponentId;
    std::optional<StartMatchConfig> _startMatchConfig;  // for the duel that is loading
    Ref<GameplayController> _match;
    Ref<GameplayController> _unbookedDuel;  // it has ended, and the server has not answered yet

    void OnGameControllerCreated(GameplayController* controller);
    Routine Enter(StartMatchConfig config);
    Routine EndWait(std::string playerId);
    Routine LeaveMatch();

    BOOST_DESCRIBE_CLASS(ChallengeStarter, (Singleton<ChallengeStarter>), (), (), ())
};
