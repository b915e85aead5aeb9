#pragma once
#include <string>

// What the machine says of itself.
namespace DeviceInfo {
std::string OperatingSystem();  // "Linux 6.1.0"
std::string Model();            // the kind of processor: "x86_64"
std::string GraphicsDevice();   // "None" without a window
int Megabytes();                // of memory
int Processors();
std::string Language();      // "pl"; "Unknown" when none is set
std::string Reachability();  // "ReachableViaLocalAreaNetwork" while a network is up, else "NotReachable"
inline constexpr const char* installMode = "DeveloperBuild";  // built where it runs, not from a shop
}  // namespace DeviceInfo
