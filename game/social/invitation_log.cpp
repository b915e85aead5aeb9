/*
 * Keeps timed invitations in the preferences and shows them as marks on the manager's invitable
 * rows. At construction the stored ones are read, the expired dropped and the rest marked. One
 * routine then removes them as they expire; it ends with an empty list, and LogInvitation starts
 * it again. New entries go to the end, so the front one is due first.
 */
#include "social/invitation_log.h"
#include <algorithm>
#include "base/json.h"
#include "engine/app/prefs.h"
#include "social/friends_manager.h"

namespace {
constexpr std::string_view prefsKey = "FB_INVITATIONS";
constexpr std::string_view dateForm = "yyyy-MM-dd HH:mm:ss";
constexpr double invitationTimeout = 120;  // seconds
constexpr float removalDelay = 15;         // seconds after that

// Below 0 once it has expired. So has one with an unreadable date, or with one that lies in the future: that
// comes from a clock that was ahead.
double SecondsLeft(const InvitationLog::Invitation& invitation) {
    std::optional<DateTime> time = invitation.invitationTime();
    const double age = time ? (DateTime::UtcNow() - *time).TotalSeconds() : -1;
    // After 50 seconds 70 are left; at exactly 120 it is 0, which still counts as valid.
    return age < 0 ? -1 : invitationTimeout - age;
}
}  // namespace

std::optional<DateTime> InvitationLog::Invitation::invitationTime() const {
    return DateTime::ParseExact(serializedDate, dateForm);
}
void InvitationLog::Invitation::SetInvitationTime(DateTime time) { serializedDate = time.Format(dateForm); }

InvitationLog::InvitationLog(FriendsManager* manager) : _manager(manager) {
    Load();
    // Expired ones must go before the marking, or their rows would be marked too.
    TryRemoveOld();
    for (const Invitation& invitation : _log.invitations) Mark(invitation, true);
    ScheduleNextRemoval();
}

void InvitationLog::LogInvitation(const FriendItems& uiFriends) {
    for (const auto& row : uiFriends)
        _log.invitations.emplace_back(Invitation{.Names = {row->Name()}})
            .SetInvitationTime(DateTime::UtcNow());
    Save();
    ScheduleNextRemoval();
}

void InvitationLog::Load() { FromJson(Prefs::GetString(prefsKey), _log); }

void InvitationLog::Save() const {
    Prefs::SetString(prefsKey, ToJson(_log));
    Prefs::Save();
}

void InvitationLog::TryRemoveOld() {
    const size_t removed = std::erase_if(_log.invitations, [this](const Invitation& invitation) {
        if (SecondsLeft(invitation) >= 0) return false;
        Mark(invitation, false);
        return true;
    });
    if (removed > 0) Save();
}

void InvitationLog::ScheduleNextRemoval() {
    if (!_removal) _removal = _manager->StartRoutine(RemoveInTime());
}

Routine InvitationLog::RemoveInTime() {
    while (!_log.invitations.empty()) {
        // With 70 seconds left it sleeps 85, so the front entry has surely expired by then, and
        // others that expire within the extra 15 go with it. An expired one gives -1, which still
        // makes a wait of 14.
        co_await RealSeconds{float(SecondsLeft(_log.invitations.front())) + removalDelay};
        TryRemoveOld();
    }
}

// Rows are matched by name, and only the first with that name is marked.
void InvitationLog::Mark(const Invitation& invitation, bool isInvited) const {
    const FriendItems& rows = _manager->InvitableFriendItems;
    for (const std::string& name : invitation.Names) {
        auto row = std::ranges::find(rows, name, &UIFriendItem::Name);
        if (row == rows.end())
            LogInfo("user not found ", name);
        else
            (*row)->SetInvited(isInvited);
    }
}
