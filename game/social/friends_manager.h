#pragma once
#include <deque>
#include <set>
#include "core/events/init_event.h"
#include "core/singleton.h"
#include "social/friend_info.h"
#include "social/friend_item.h"

class InvitationLog;
class PlayFabBroadcastOnlineRequest;
class UserProfileData;
struct ListedFriend;

// Keeps the player's friends, and makes and ends friendships. "Other" friends are those made in the game, and
// not on the social network.
class FriendsManager : public Singleton<FriendsManager> {
public:
    Event<int> onOnlineCountChange;
    Event<> onReloadStartOtherFriends;
    Event<> onReloadEndOtherFriends;  // also when the invitations have changed
    InitEvent<> onFriendsInitialized;

    FriendItems FbFriendItems, OtherFriendItems;
    FriendItems InvitableOtherFriendItems;           // as GetInvitableOtherFriends last built them
    FriendItems InvitableFriendItems;                // persons who don't play: the social network names none
    std::shared_ptr<::InvitationLog> InvitationLog;  // of those; none unless it is given one
    std::deque<std::shared_ptr<PlayFabBroadcastOnlineRequest>> requestsToSend;

    void Start() override;
    void Init();                // only the first call counts
    void ReloadOtherFriends();  // reads all friends and invitations anew
    void OnceReloaded(std::function<void()> then);
    // At once for a friend who has a row. For anybody else the list is read anew first: he may be a new
    // friend.
    void OnceKnown(const std::string& playfabId, std::function<void()> then);
    bool IsActive() const { return _isActive; }
    bool FriendsInitialized() const { return onFriendsInitialized.IsInited(); }
    bool InvitableFriendsInitialized() const { return _invitableFriendsInitialized; }

    std::shared_ptr<UIFriendItem> GetFriendById(const std::string& playfabId) const;
    std::shared_ptr<UIFriendItem> GetFriendByPerson(const std::string& personId) const;
    const FriendItems& GetInvitableOtherFriends();  // new rows: recent opponents, and open invitations
    void RecomputeOnlineFriends();
    void FireChallengeTimeout(UIFriendItem* item);  // he may be challenged again in a minute

    void InviteNonFacebookFriend(const ShortUserInfo& userInfo);
    void AcceptInviteFromNonFacebookFriend(const std::string& id);
    void CancelInviteFromNonFacebookFriend(const std::string& id);

    // What others have done, as the chat tells it.
    void OnReceivedInviteMessage(const ShortUserInfo& info);
    void OnAcceptInviteMessage(const std::string& id);
    void OnCancelInviteMessage(const std::string& id);
    void OnDeletedByFriend(const std::string& id);
    // Spare from here on: no caller in the game yet.
    void DeleteFriend(const std::string& id);

private:
    Ref<UserProfile> _userProfile;
    std::vector<FriendInfo> _friendInfos;
    bool _isActive = false, _invitableFriendsInitialized = false;
    RoutineHandle _loading;
    bool _isListStale = false;     // something has changed since the running query left
    std::set<std::string> _asked;  // whose invitations the player has been asked about, since the start

    void OnCurrentUserInitialized(UserProfile* profile);
    void ReloadAfterDuelWithFriend();
    Routine LoadFriends();
    template <class Call>
    Routine Query(Call call, std::function<void(const typename Call::Response&)> onAnswer);
    void Merge(const std::vector<ListedFriend>& listed, bool notFb);
    void TakeInvitations(const UserProfileData& books);
    void AskAboutInvitations();
    void NoteInvitation(const std::string& id);
    void UpdateRows();
    Routine CallOnceLoaded(std::function<void()> then);
    Routine BroadcastOnline();
    void SendNextBroadcast();
    const FriendInfo* FindInfo(const std::string& id) const;

    BOOST_DESCRIBE_CLASS(FriendsManager, (Singleton<FriendsManager>), (), (), (_userProfile))
};
