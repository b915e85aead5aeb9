#pragma once
#include <optional>
#include "engine/objects/routine.h"
#include "social/friend_item.h"

class FriendsManager;

// Remembers for two minutes, also across starts, who was invited through the social network.
class InvitationLog {
public:
    struct Invitation {
        std::string serializedDate;  // UTC
        std::vector<std::string> Names;

        std::optional<DateTime> invitationTime() const;  // none when it can't be read
        void SetInvitationTime(DateTime time);
        BOOST_DESCRIBE_CLASS(Invitation, (), (serializedDate, Names), (), ())
    };
    struct InvitationContainer {
        std::vector<Invitation> invitations;  // the oldest first
        BOOST_DESCRIBE_CLASS(InvitationContainer, (), (invitations), (), ())
    };

    explicit InvitationLog(FriendsManager* manager);
    InvitationLog(const InvitationLog&) = delete;
    ~InvitationLog() { _removal.Stop(); }

    void LogInvitation(const std::shared_ptr<UIFriendItem>& uiFriend) {
        LogInvitation(FriendItems{uiFriend});
    }
    void LogInvitation(const FriendItems& uiFriends);

    void Load();  // what can't be read leaves the log as it is
    void Save() const;
    void TryRemoveOld();
    void ScheduleNextRemoval();

private:
    Ref<FriendsManager> _manager;
    InvitationContainer _log;
    RoutineHandle _removal;

    void Mark(const Invitation& invitation, bool isInvited) const;
    Routine RemoveInTime();
};
