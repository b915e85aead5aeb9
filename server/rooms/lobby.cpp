/*
 * Holds all rooms in one map and keeps three indexes in step with it: waiting rooms by application
 * and number, rooms by creator, and deadlines by time. A change of seats or flags goes to the room
 * first, then through Follow, which files it anew; NoteMember records members who come back or go.
 * Time moves only in Advance, which gives up kept seats and removes empty rooms when due. The
 * indexes hold plain pointers, so a room must be out of them before it is erased.
 */
#include "server/rooms/lobby.h"
#include <algorithm>
#include <functional>
#include <utility>
#include "server/rooms/guest.h"

namespace rooms {
namespace {
constexpr size_t mostRoomsOfAPlayer = 8;
constexpr size_t mostNamesListed = 100;
constexpr int64_t timeToWakeUp = 2 * silenceTime;      // a dead line is found by then
constexpr int64_t longestPause = keepAliveTime + 500;  // of a good line: a frame or a packet may be slow
}  // namespace

// Meet changes the set, so each turn takes the first entry anew. A room emptied here with an
// emptyRoomTtl of 0 is due at once and goes within the same loop.
void Lobby::Advance(int64_t milliseconds) {
    _now += milliseconds;
    while (!_deadlines.empty() && _deadlines.begin()->first <= _now) Meet(*_deadlines.begin()->second);
}

Room* Lobby::Find(const std::string& application, const std::string& name) {
    auto found = _rooms.find({application, name});
    return found == _rooms.end() ? nullptr : &found->second;
}

Room* Lobby::Search(const std::string& application, const Filter& filter, int64_t searcher) const {
    auto waiting = _waiting.find(application);
    if (waiting == _waiting.end()) return nullptr;
    // Numbers rise with each room made, so the first match is the oldest. SeatOf is asked too,
    // because Admits lets a player back into a room he sits in.
    for (auto [number, room] : waiting->second)
        if (filter.Accepts(room->GetColumns()) && !room->SeatOf(searcher) &&
            room->Admits(searcher, _now) == ReturnCode::Ok)
            return room;
    return nullptr;
}

std::vector<std::string> Lobby::VisibleNames(const std::string& application) const {
    std::vector<std::string> names;
    for (auto at = _rooms.lower_bound({application, ""});
         at != _rooms.end() && at->first.first == application && names.size() < mostNamesListed; ++at)
        if (at->second.isVisible) names.push_back(at->second.name);
    return names;
}

Room* Lobby::Create(const std::string& application, const std::string& name, int64_t creator,
                    const RoomOptions& options) {
    if (!MakeWayFor(creator)) return nullptr;
    auto made = _rooms.try_emplace({application, name}, application, name, ++_lastNumber, creator, options);
    return _byCreator.emplace(creator, &made.first->second)->second;
}

// An honest player leaves an empty room behind with every search. One that no duel was played in goes first.
// A room in which only others sit is no longer his.
bool Lobby::MakeWayFor(int64_t creator) {
    size_t own = 0;
    std::vector<Room*> spare;
    for (auto [at, end] = _byCreator.equal_range(creator); at != end; ++at) {
        own += at->second->IsEmpty() || at->second->SeatOf(creator);
        if (at->second->IsEmpty()) spare.push_back(at->second);
    }
    std::ranges::stable_partition(spare, std::not_fn(&Room::HasBeenFull));
    // With 8 rooms of his own, 3 of them empty, one is removed and 7 remain, so he may make
    // another. If he sits in all 8, nothing is spare and he is refused.
    for (auto next = spare.begin(); own >= mostRoomsOfAPlayer && next != spare.end(); ++next, --own)
        Remove(**next);
    return own < mostRoomsOfAPlayer;
}

void Lobby::Enter(Room& room, Guest& guest, Operation answer, const Properties& player) {
    if (const Room::Seat* old = room.SeatOf(guest.Account())) {
        if (old->guest) old->guest->Replace();
        room.Leave(guest.Account());
    }
    // Asked before he enters, since his entry may itself fill the room. A first filling leaves the
    // past behind; a later entry marks him as present again.
    const bool isReturn = room.HasBeenFull();
    room.Enter(guest, answer, player);
    Follow(room);
    if (isReturn)
        NoteMember(room, {guest.Account()});
    else if (room.HasBeenFull())
        LeavePastBehind(room);
}

void Lobby::Leave(Room& room, int64_t account) {
    room.Leave(account);
    Follow(room);
    NoteMember(room, {account, _now, false});
}

void Lobby::LoseLine(Room& room, int64_t account, int64_t lastHeard) {
    room.KeepSeat(account, _now);
    Follow(room);
    // One that was good until now has been closed, and that tells the moment.
    const bool wasSilent = _now - lastHeard > longestPause;
    // After a long silence he counts as away since he was last heard, with a doubt of longestPause
    // because he may have lived on unheard. Otherwise he is away from now, without doubt. Either
    // way mayReturn stays true.
    NoteMember(room, wasSilent ? Member{account, lastHeard, true, longestPause} : Member{account, _now});
    if (_now < _wakesUntil && room.HasBeenFull() && room.isOpen) EndMeeting(room);
}

void Lobby::NoteReturn(Room& room, int64_t account) {
    auto hasLeft = [&](const Member& each) {
        return each.account != account && each.awaySince && !each.mayReturn;
    };
    if (std::ranges::none_of(room.Members(), hasLeft)) return;
    // The account must belong to a member: the pointer is not tested for null.
    room.MemberOf(account)->wasBack = true;
    TellPresence(room);
}

void Lobby::Restrict(Room& room, bool hide, bool close) {
    room.isVisible &= !hide;
    room.isOpen &= !close;
    Follow(room);
}

void Lobby::WakeUp() {
    _wakesUntil = _now + timeToWakeUp;
    // Rooms with both lines still up are left alone. If one proves dead before _wakesUntil,
    // LoseLine ends that meeting.
    for (auto& [key, room] : _rooms)
        if (room.HasBeenFull() && !room.HasBothPlayers()) EndMeeting(room);
}

// Each player learns it when he comes back.
void Lobby::EndMeeting(Room& room) {
    Restrict(room, false, true);
    room.DropGuests();
}

// Brings the list of waiting rooms and the deadlines in line with a room that has changed.
void Lobby::Follow(Room& room) {
    auto& waiting = _waiting[room.application];
    if (room.IsWaiting())
        waiting[room.number] = &room;
    else
        waiting.erase(room.number);
    if (waiting.empty()) _waiting.erase(room.application);

    // The old deadline is part of the entry's key, so the entry has to go before the value
    // changes, or it could no longer be found.
    if (room.deadline) _deadlines.erase({*room.deadline, &room});
    // A seat lost at 5,000 with a playerTtl of 100 is due at 5,100. If Advance gets there at 5,200
    // and the room is then empty, an emptyRoomTtl of 60,000 sets 65,200. Each further call on an
    // empty room starts that wait again.
    if (room.IsEmpty())
        room.deadline = _now + room.emptyRoomTtl;
    else if (const Room::Seat* kept = room.KeptSeat())
        room.deadline = kept->keptUntil;
    else
        room.deadline.reset();
    if (room.deadline) _deadlines.emplace(*room.deadline, &room);
}

void Lobby::NoteMember(Room& room, const Member& member) {
    Member* noted = room.MemberOf(member.account);
    if (!noted) return;
    *noted = member;
    TellPresence(room);
}

void Lobby::TellPresence(const Room& room) const {
    if (onPresenceChanged && !room.isPast) onPresenceChanged(room);
}

// A line that died unnoticed in the duel before must not count as a leave in this one.
void Lobby::LeavePastBehind(const Room& room) {
    for (const Member& member : room.Members())
        for (auto [at, end] = _byCreator.equal_range(member.account); at != end; ++at) {
            // The order of members doesn't matter: accounts 7 and 9 match 9 and 7, but not 7 and
            // 8.
            Room& other = *at->second;
            other.isPast |=
                &other != &room && std::ranges::is_permutation(room.Members(), other.Members(), {},
                                                               &Member::account, &Member::account);
        }
}

void Lobby::Meet(Room& room) {
    if (room.IsEmpty()) return Remove(room);
    // A room that isn't empty has a deadline only through a kept seat, so there is one. The
    // member's note stays as LoseLine wrote it: he may still return.
    room.Leave(room.KeptSeat()->account);
    Follow(room);
}

// Only an empty one.
void Lobby::Remove(Room& room) {
    // The room must have been through Follow while empty, which set the deadline and took it off
    // the waiting list.
    _deadlines.erase({room.deadline.value(), &room});
    auto [first, end] = _byCreator.equal_range(room.creator);
    _byCreator.erase(std::find_if(first, end, [&](const auto& each) { return each.second == &room; }));
    _rooms.erase(Key{room.application, room.name});
}

}  // namespace rooms
