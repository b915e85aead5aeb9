#pragma once
#include <cstdint>
#include <optional>

namespace rooms {

// Milliseconds. A game tries for 40 s to come back, and a line may be slow.
inline constexpr int64_t timeToReturn = 45'000;

// One of the two for whom a room is kept, from the moment in which both were there.
struct Member {
    int64_t account;
    std::optional<int64_t> awaySince = {};  // the lobby's time at which he left, or was last heard
    bool mayReturn = true;                  // his line was lost; he has not left
    int64_t doubt = 0;                      // he may have been there for so much longer
    bool wasBack = false;                   // in time, but the other one had closed the room and left
};

}  // namespace rooms
