#pragma once
#include <functional>
#include <string>
#include <vector>
#include "base/describe.h"
#include "engine/objects/routine.h"

// One state of the aim, as the other player sees it.
struct NetworkMove {
    float angle = 0;
    float distance = 0;  // of the drag, pixels
    bool inZone = false;
    bool isdraging = false;
    BOOST_DESCRIBE_CLASS(NetworkMove, (), (angle, distance, inZone, isdraging), (), ())
};

// Keeps how the player of this device aims in this turn.
class AimRecorder {
public:
    // Posts a text to a path below the recorder's address. Without it nothing is sent.
    static inline std::function<Routine(std::string path, std::string text)> post;

    void StartRecording() { _moves.clear(); }
    void Add(const NetworkMove& move) { _moves.push_back(move); }
    // Spare from here on: no caller in the game yet.
    const std::vector<NetworkMove>& Recording() const { return _moves; }
    void SendToServer() {}  // nobody collects recordings
    static Routine SendWWW(std::string text) {
        if (post) co_await post("recorder.php", std::move(text));
    }

private:
    std::vector<NetworkMove> _moves;
};
