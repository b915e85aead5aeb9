#pragma once
#include <array>
#include <optional>
#include <string>
#include <string_view>

using AppVersion = std::array<int, 3>;
std::optional<AppVersion> ParseAppVersion(std::string_view text);  // "1.2.3"

// What a server is told when it starts.
struct ServerSettings {
    std::string dataFolder;
    std::string contentFolder;
    AppVersion oldestVersion{};     // older games are asked to update
    size_t playersPerAddress = 24;  // who may come from one address of the network

    // For tests.
    std::optional<int> seed = {};  // of the functions' chance
    bool waitsForDisk = true;
};
