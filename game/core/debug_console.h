#pragma once
#include <any>
#include <functional>
#include <string>
#include <vector>

// Where developers' text commands are announced. Nothing runs them, on purpose: "win" would report real
// results.
struct DebugConsole {
    using Arguments = std::vector<std::string>;  // the command's own word comes first
    using DebugCommand = std::function<std::any(const Arguments&)>;

    static void RegisterCommand(const std::string& /*name*/, DebugCommand) {}
    static void UnRegisterCommand(const std::string& /*name*/) {}
};
