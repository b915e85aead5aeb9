#pragma once
#include <string>

// The secret with which this data folder logs in. There is one for each server, so that no server learns the
// way into another.
namespace DeviceId {
// It is on the disk, twice, before it is handed out. Empty, with an error, when the disk refuses.
std::string Get();
}  // namespace DeviceId
