#pragma once
#include "core/singleton.h"
#include "pvp/network_game_controller.h"

class UIFriendItem;

// Takes the player from wherever he is, by way of the main menu, into the room of an accepted challenge.
class ChallengeStarter : public Singleton<ChallengeStarter> {
public:
    void Start() override;
    void Begin(const std::string& roomName, UIFriendItem& opponent, const std::string& arenaId);
    void OnRefused(const std::string& playerId);  // he can't play: nobody waits in the room for him

private:
    std::optional<StartMatchConfig> _startMatchConfig;  // for the duel that is loading

    Routine Enter(StartMatchConfig config);
    Routine EndWait(std::string playerId);
    Routine LeaveMatch();

    BOOST_DESCRIBE_CLASS(ChallengeStarter, (Singleton<ChallengeStarter>), (), (), ())
};
