#pragma once
#include <list>
#include "protocol/rooms/room_messages.h"
#include "server/rooms/member.h"
#include "server/rooms/room_filter.h"

namespace rooms {

class Guest;

// Two seats, and the properties that their players share. It knows nothing of the game.
class Room {
public:
    struct Seat {
        int32_t actor;
        int64_t account;
        std::string username;
        Guest* guest;  // none while the seat of a lost line is kept
        Properties properties;
        int64_t keptUntil = 0;
    };

    const std::string application, name;
    const uint64_t number;  // older rooms have lower ones
    const int64_t creator;
    const int32_t maxPlayers, playerTtl, emptyRoomTtl;
    bool isVisible, isOpen = true;
    std::optional<int64_t> deadline;  // the lobby's
    bool isPast = false;              // likewise: its two players have met anew in a later one

    // Options beyond the service's own limits are cut down to them.
    Room(std::string application, std::string name, uint64_t number, int64_t creator,
         const RoomOptions& options);

    static bool Fit(const Properties& room, const Properties& player);  // into empty tables

    const Properties& GetProperties() const { return _properties; }
    const Columns& GetColumns() const { return _columns; }
    bool IsEmpty() const { return _seats.empty(); }
    bool HasBeenFull() const { return !_members.empty(); }
    const std::vector<Member>& Members() const { return _members; }  // none before it became full
    Member* MemberOf(int64_t account);
    bool HasMember(int64_t account) const;
    bool HasBothPlayers() const;
    bool IsWaiting() const;  // a search may find it
    const Seat* SeatOf(int64_t account) const;
    const Seat* KeptSeat() const;             // the one that is given up first
    Guest* OtherThan(int64_t account) const;  // none when he is away

    ReturnCode Admits(int64_t account, int64_t now) const;
    // Tells him the room, and everyone of him. He must not have a seat.
    void Enter(Guest& guest, Operation answer, const Properties& player);
    void KeepSeat(int64_t account, int64_t now);  // his line is lost
    void DropGuests();                            // as if all lines were lost
    void Leave(int64_t account);

    // Whole or not at all; the other player is told.
    ReturnCode SetProperties(int64_t account, const Properties& room, const Properties& player);

private:
    std::list<Seat> _seats;  // by actor number
    std::vector<Member> _members;
    int32_t _lastActor = 0;
    Properties _properties;
    std::array<bool, std::tuple_size_v<Columns>> _isListed{};
    Columns _columns;

    void Change(const Properties& changes);
};

}  // namespace rooms
