#pragma once
#include <functional>
#include <map>
#include <set>
#include "server/rooms/room.h"

namespace rooms {

// All rooms, in memory only: it makes them, finds them, and ends them and their kept seats in time. Only
// rooms of one application meet.
class Lobby {
public:
    // One of the two members has gone, or is back; again with each keep-alive of one who is alone. Nothing
    // more is told of a room once they have met anew.
    std::function<void(const Room&)> onPresenceChanged;

    int64_t Now() const { return _now; }  // milliseconds
    void Advance(int64_t milliseconds);

    Room* Find(const std::string& application, const std::string& name);
    Room* Search(const std::string& application, const Filter& filter, int64_t searcher) const;  // the oldest
    std::vector<std::string> VisibleNames(const std::string& application) const;
    size_t RoomCount() const { return _rooms.size(); }

    // None when he has too many already. The name must be free.
    Room* Create(const std::string& application, const std::string& name, int64_t creator,
                 const RoomOptions& options);
    // In place of his old self.
    void Enter(Room& room, Guest& guest, Operation answer, const Properties& player);
    void Leave(Room& room, int64_t account);
    void LoseLine(Room& room, int64_t account, int64_t lastHeard);
    void NoteReturn(Room& room, int64_t account);  // to a closed one, which doesn't admit him
    void TellPresence(const Room& room) const;
    void Restrict(Room& room, bool hide, bool close);
    // The server has slept for long. Whoever was awake has given up the one who was not: his line turns out
    // dead, and their room is closed. Two who have slept as well go on.
    void WakeUp();

private:
    using Key = std::pair<std::string, std::string>;  // application and name

    int64_t _now = 0, _wakesUntil = 0;
    uint64_t _lastNumber = 0;
    std::map<Key, Room> _rooms;
    std::map<std::string, std::map<uint64_t, Room*>> _waiting;  // by application, then by age
    std::multimap<int64_t, Room*> _byCreator;
    std::set<std::pair<int64_t, Room*>> _deadlines;  // of kept seats and empty rooms

    void Meet(Room& room);  // its deadline
    void EndMeeting(Room& room);
    bool MakeWayFor(int64_t creator);
    void Follow(Room& room);
    void NoteMember(Room& room, const Member& member);
    void LeavePastBehind(const Room& room);
    void Remove(Room& room);
};

}  // namespace rooms
