#pragma once
#include <memory>
#include <set>
#include <string>
#include "engine/objects/behaviour.h"

class InteractableElement;
class Text;

// Shows a developer the rooms in which players wait. Put the template "Dev/MatchmakingDebugger" on a canvas.
class MatchmakingDebugger : public Behaviour {
public:
    std::string version = "1.0.1";  // whose games it sees; empty: its own build's
    bool UseProduction = false;

    MatchmakingDebugger();
    ~MatchmakingDebugger() override;
    void Start() override;
    void Update() override;

    std::string AppId() const;
    void ConnectToRooms(const std::string& userToken, const std::string& playerId);

private:
    class Watcher;

    Ref<Text> _label;
    Ref<InteractableElement> _connectButton;
    std::unique_ptr<Watcher> _client;
    std::set<std::string> _rooms;  // those that it has reported

    Routine AskForRooms();

    BOOST_DESCRIBE_CLASS(MatchmakingDebugger, (Behaviour), (version, UseProduction), (),
                         (_label, _connectButton))
};
