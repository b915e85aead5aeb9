#pragma once
#include <functional>
#include <memory>
#include <optional>
#include "backend/match_reports.h"
#include "base/event.h"
#include "engine/objects/behaviour.h"
#include "protocol/player/match_result.h"

namespace cloud {
struct EndGame;
}
struct PVPGameInfo;

// Reports a duel's start and end to the backend, and books its answers in the profile. An answer is booked
// also when the duel's scene has gone; only the callback is dropped then. With nobody logged in it sends
// nothing and calls back at once.
//
// From its fee to its booked end a duel has a report on the disk, which tells what it is worth if the player
// leaves it: first its fee and its ball come back, and once it has begun, he has given it up. It is a draft
// until then.
class DuelBooks : public Behaviour {
public:
    static inline Event<const std::string&> onArenaUnlocked;  // its id

    // Only a duel that the backend has booked, at the stakes that the game has shown. The menu tells why
    // another one doesn't begin, unless no answer came. But the first duel is free, and begins with any.
    void ReportStart(std::shared_ptr<PVPGameInfo> info, std::function<void(bool mayBegin)> done);
    // And again when the duel goes on: it may have begun without one of them, only to be ended.
    void OnBegun(bool areBothThere);
    // Writes the result, the trophies and the chest into the info. What may be a win is reported until it is
    // answered, unless the player has given up: he need not wait here. Any result is kept until then,
    // whatever becomes of the scene and the program.
    void ReportEnd(std::shared_ptr<PVPGameInfo> info, int bricksDestroyed,
                   std::function<void(bool answered)> done);

    // The backend's name for the duel, if it took it.
    int64_t StartTimeEpoch() const { return _startTimeEpoch; }
    bool AreOpen() const { return _end.has_value(); }  // from the fee to the booked end

private:
    int64_t _startTimeEpoch = 0;
    MatchResult _worth = MatchResult::Lose;                     // if nobody knows how it has ended
    std::optional<MatchReports::Draft> _end, _endWithoutStart;  // the second, until the start is answered

    void SendEnd(const std::string& id, const cloud::EndGame& report, std::shared_ptr<PVPGameInfo> info,
                 std::function<void(bool)> done);
    Routine SendEndAgain(std::string id, cloud::EndGame report, std::shared_ptr<PVPGameInfo> info,
                         std::function<void(bool)> done);

    BOOST_DESCRIBE_CLASS(DuelBooks, (Behaviour), (), (), ())
};
