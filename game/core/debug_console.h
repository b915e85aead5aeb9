#pragma once
#include <any>
#include <functional>
#include <string>
#include <vector>
#include "engine/objects/behaviour.h"

class WatchVarBase;

// Where developers' text commands are announced. Nothing runs them, on purpose: "win" would report real
// results.
class DebugConsole : public Behaviour {
public:
    using Arguments = std::vector<std::string>;  // the command's own word comes first
    using DebugCommand = std::function<std::any(const Arguments&)>;

    bool IsOpen = false;
    std::string toggleKey = "`";

    static void RegisterCommand(const std::string& /*name*/, DebugCommand) {}
    static void UnRegisterCommand(const std::string& /*name*/) {}
    static void Log(const std::string& /*message*/) {}
    static void Clear() {}
    // Spare from here on: no caller in the game yet.
    static void RegisterWatchVar(const WatchVarBase&) {}

    BOOST_DESCRIBE_CLASS(DebugConsole, (Behaviour), (IsOpen, toggleKey), (), ())
};
