/*
 * Keeps the seats, shared properties and members of one room, and sends its guests what changes.
 * Admits only judges; Enter, KeepSeat and Leave act without asking it, so the caller has to keep
 * the order. The member list is filled once, when the last seat is first taken, and from then on
 * only those accounts are admitted. Deadlines and the list of waiting rooms are left to the lobby,
 * which must be brought up to date after each change of seats.
 */
#include "server/rooms/room.h"
#include <algorithm>
#include "server/rooms/guest.h"

namespace rooms {
namespace {
constexpr int32_t mostPlayers = 2;
constexpr int32_t longestPlayerTtl = 100, longestEmptyRoomTtl = 60'000;  // milliseconds
constexpr size_t mostRoomBytes = 64 << 10, mostPlayerBytes = 64 << 10;
constexpr size_t bytesOfAnEntry = 128;  // what a property costs beside its key and its value

std::string ColumnKey(size_t column) { return {'C', char('0' + column)}; }

// In JSON, which writes a control character in six bytes.
size_t SizeOf(const std::string& text) {
    // A letter and a line feed make 2 + 5 = 7 bytes. The unsigned type keeps bytes from 128 up
    // from counting as negative, and so as control characters.
    return text.size() + 5 * size_t(std::ranges::count_if(text, [](unsigned char c) { return c < ' '; }));
}

size_t SizeOf(const Properties::value_type& entry) {
    const auto& [key, value] = entry;
    // A change to None therefore adds nothing, while SizeAfter also leaves out the entry it
    // replaces.
    if (std::holds_alternative<None>(value)) return 0;
    size_t size = bytesOfAnEntry + SizeOf(key);
    if (auto* words = std::get_if<std::string>(&value)) size += SizeOf(*words);
    if (auto* custom = std::get_if<Custom>(&value)) size += custom->bytes.size();
    return size;
}

// A changed key counts once, with its new value: if C0 goes from "abc" to "abcdef", the size goes
// from 133 to 136.
size_t SizeAfter(const Properties& table, const Properties& changes) {
    size_t size = 0;
    for (const auto& entry : changes) size += SizeOf(entry);
    for (const auto& entry : table)
        if (!changes.contains(entry.first)) size += SizeOf(entry);
    return size;
}
}  // namespace

// The constructor and Enter store properties without measuring them, so this has to be asked
// before either.
bool Room::Fit(const Properties& room, const Properties& player) {
    return SizeAfter({}, room) <= mostRoomBytes && SizeAfter({}, player) <= mostPlayerBytes;
}

Room::Room(std::string application, std::string name, uint64_t number, int64_t creator,
           const RoomOptions& options)
    : application(std::move(application)),
      name(std::move(name)),
      number(number),
      creator(creator),
      maxPlayers(options.maxPlayers == 1 ? 1 : mostPlayers),
      playerTtl(std::clamp(options.playerTtl, 0, longestPlayerTtl)),
      emptyRoomTtl(std::clamp(options.emptyRoomTtl, 0, longestEmptyRoomTtl)),
      isVisible(options.isVisible) {
    // Must be settled before the call of Change below, which copies only listed columns.
    for (size_t i = 0; i < _columns.size(); ++i)
        _isListed[i] = std::ranges::count(options.lobbyProperties, ColumnKey(i)) > 0;
    Change(options.properties);
}

Member* Room::MemberOf(int64_t account) {
    auto member = std::ranges::find(_members, account, &Member::account);
    return member == _members.end() ? nullptr : &*member;
}

bool Room::HasMember(int64_t account) const {
    return std::ranges::count(_members, account, &Member::account) > 0;
}

bool Room::HasBothPlayers() const { return std::ranges::count_if(_seats, &Seat::guest) == mostPlayers; }

// A kept seat doesn't count as waiting, and a room for one never waits, because its first player
// fills it.
bool Room::IsWaiting() const {
    return isVisible && isOpen && !HasBeenFull() && _seats.size() == 1 && _seats.front().guest;
}

const Room::Seat* Room::SeatOf(int64_t account) const {
    auto seat = std::ranges::find(_seats, account, &Seat::account);
    return seat == _seats.end() ? nullptr : &*seat;
}

const Room::Seat* Room::KeptSeat() const {
    const Seat* first = nullptr;
    for (const Seat& seat : _seats)
        if (!seat.guest && (!first || seat.keptUntil < first->keptUntil)) first = &seat;
    return first;
}

Guest* Room::OtherThan(int64_t account) const {
    for (const Seat& seat : _seats)
        if (seat.account != account) return seat.guest;
    return nullptr;
}

ReturnCode Room::Admits(int64_t account, int64_t now) const {
    // He comes too late, and nobody has waited for him.
    auto member = std::ranges::find(_members, account, &Member::account);
    // Away since 10,000, he is too late from 55,000 on, even if the empty room still exists. This
    // comes first, so he hears that the room is unknown and not that it is closed.
    if (IsEmpty() && member != _members.end() && member->awaySince &&
        now - *member->awaySince >= timeToReturn)
        return ReturnCode::RoomUnknown;
    if (!isOpen) return ReturnCode::RoomClosed;
    // One who still has a seat passes even when all are taken, since the lobby frees his old seat
    // before he enters.
    if (!SeatOf(account) && int32_t(_seats.size()) == maxPlayers) return ReturnCode::RoomFull;
    if (HasBeenFull() && !HasMember(account)) return ReturnCode::NotAdmitted;
    // Or one who comes and goes could fill the other's queue without end.
    Guest* other = OtherThan(account);
    return other && other->IsFull() ? ReturnCode::LimitReached : ReturnCode::Ok;
}

void Room::Enter(Guest& guest, Operation answer, const Properties& player) {
    Seat& own = _seats.emplace_back(Seat{++_lastActor, guest.Account(), guest.Username(), &guest});
    Apply(own.properties, player);
    // Kept seats count towards a full room. The second condition keeps the members from being
    // listed again when one of them returns.
    if (int32_t(_seats.size()) == maxPlayers && !HasBeenFull())
        for (const Seat& seat : _seats) _members.push_back({seat.account});

    Message entered{
        .op = answer, .actor = own.actor, .name = name, .maxPlayers = maxPlayers, .room = _properties};
    for (const Seat& seat : _seats) entered.players.push_back({seat.actor, seat.properties, seat.username});
    // The newcomer gets the whole room first, himself included, and only then the event of his
    // joining, which goes to him as well.
    guest.Send(entered);
    for (const Seat& seat : _seats)
        if (seat.guest)
            seat.guest->Send({.event = playerJoined,
                              .actor = own.actor,
                              .player = own.properties,
                              .username = own.username});
}

void Room::KeepSeat(int64_t account, int64_t now) {
    Seat& seat = *std::ranges::find(_seats, account, &Seat::account);
    seat.guest = nullptr;
    // With a playerTtl of 0 the seat is already due at the lobby's next Advance.
    seat.keptUntil = now + playerTtl;
}

void Room::DropGuests() {
    for (const Seat& seat : _seats)
        if (seat.guest) seat.guest->Drop();
}

void Room::Leave(int64_t account) {
    auto seat = std::ranges::find(_seats, account, &Seat::account);
    // Sent before the seat is erased, because the message needs its actor number.
    if (Guest* other = OtherThan(account)) other->Send({.event = playerLeft, .actor = seat->actor});
    _seats.erase(seat);
}

ReturnCode Room::SetProperties(int64_t account, const Properties& room, const Properties& player) {
    Seat& seat = *std::ranges::find(_seats, account, &Seat::account);
    // Both tables are measured before either is touched, so a refusal leaves no half of the change
    // behind.
    if (SizeAfter(_properties, room) > mostRoomBytes || SizeAfter(seat.properties, player) > mostPlayerBytes)
        return ReturnCode::LimitReached;
    Change(room);
    Apply(seat.properties, player);
    // A player who is away misses this message, but Enter sends him the full state when he comes
    // back.
    if (Guest* other = OtherThan(account); other && (!room.empty() || !player.empty()))
        other->Send({.event = propertiesChanged, .actor = seat.actor, .room = room, .player = player});
    return ReturnCode::Ok;
}

void Room::Change(const Properties& changes) {
    Apply(_properties, changes);
    // A listed column set to None is copied too, so searches stop matching the old value.
    // Properties that aren't listed are stored but stay out of the columns.
    for (size_t i = 0; i < _columns.size(); ++i)
        if (auto changed = changes.find(ColumnKey(i)); _isListed[i] && changed != changes.end())
            _columns[i] = changed->second;
}

}  // namespace rooms
