/*
 * Fills the row of a friend or another player, and keeps its name, picture and online state ready
 * for the lists. A row made from the FriendInfo of an installed friend also subscribes to the chat
 * channel, whose statuses come in through OnStatusChangeAction; that flips the state, notifies the
 * bound properties, may raise a challenge popup and has FriendsManager recompute who is online.
 * Rows made from an id or a game log get no subscription. Invitation clicks are handed on to
 * FriendsManager, which must exist by then.
 */
#include "base/date_conversions.h"
#include "base/register.h"
#include "config/sprites_manager.h"
#include "config/time_manager.h"
#include "core/extensions/utils.h"
#include "platform/person_picture.h"
#include "profile/items/item_kinds.h"
#include "profile/user_profile.h"
#include "profile/user_profile_inventory.h"
#include "protocol/player/duels.h"
#include "pvp/network_manager.h"
#include "services/analytics/analytics_manager.h"
#include "social/challenge_popup.h"
#include "social/friend_set.h"
#include "social/friends_client.h"
#include "social/friends_manager.h"
#include "social/invitation_log.h"
#include "ui/localization/name_order.h"

namespace {
constexpr double recentHours = 3;     // so long after his login a friend was "recently online"
constexpr double nearbyMinutes = 60;  // so long his dot keeps the middle colour
constexpr double assumedAbsence = 5;  // minutes, for one who was seen online and has gone
}  // namespace

void UIFriendItem::Initialize(const FriendInfo& friendInfo, DateTime lastPlayerLogin) {
    PlayFabId = friendInfo.PlayFabId;
    Set(_installed, friendInfo.Installed, "Installed");
    Set(_notFacebook, friendInfo.NotFacebook, "NotFacebook");
    SetCanChallenge(true);
    Refresh(friendInfo);
    if (!_installed) return;

    if (ZelmotChatFriendsClient* channel = NetworkManager::FriendsClient())
        channel->AddFriend(PlayFabId, [self = Ref(this)](const std::string&, FriendStatus status) {
            if (self) self->OnStatusChangeAction(status);
        });
    // ShowChallengePopUp compares this time, so it must be set first.
    LastOnlineTime = friendInfo.LastLogin;
    ShowChallengePopUp(lastPlayerLogin);
}

void UIFriendItem::Refresh(const FriendInfo& friendInfo) {
    SetName(friendInfo.Name);
    Set(_firstName, friendInfo.FirstName, "FirstName");
    Set(_level, friendInfo.Level, "Level");
    Set(_totalWinnings, friendInfo.TotalWinnings, "TotalWinnings");
    Set(_rankingPoints, friendInfo.RankingPoints, "RankingPoints");
    _avatarId = friendInfo.AvatarId;
    _personId = friendInfo.PersonId;  // its picture is drawn when the list shows him
}

void UIFriendItem::Initialize(const GameLog& gameLog) {
    const ShortUserInfo& opponent = gameLog.OpponentInfo;
    Initialize(opponent.Id, opponent.DisplayName, opponent.AvatarId, 1);
}

void UIFriendItem::Initialize(const std::string& playfabId, const std::string& name,
                              const std::string& avatar, int level) {
    PlayFabId = playfabId;
    // An empty name is replaced by one made from the id. The whole name also serves as the first
    // name, which GetShortUserInfo returns as DisplayName.
    SetName(name.empty() ? UserProfile::GetDefaultName(playfabId) : name);
    Set(_firstName, _name, "FirstName");
    SetAvatar(avatar);
    Set(_level, level, "Level");
    Set(_notFacebook, true, "NotFacebook");
}

void UIFriendItem::FillFromUserInfo(const ShortUserInfo& userInfo) {
    SetName(userInfo.DisplayName);
    SetAvatar(userInfo.AvatarId);
}

ShortUserInfo UIFriendItem::GetShortUserInfo() const {
    return {
        .Id = PlayFabId, .DisplayName = _firstName, .AvatarId = _avatarId.empty() ? "fb_avatar" : _avatarId};
}

void UIFriendItem::SetName(const std::string& name) {
    _sortKey = NameOrderKey(name);
    Set(_name, name, "Name");
}

void UIFriendItem::SetAvatar(const std::string& avatarId) {
    _avatarId = avatarId;
    // A _personId stays in place here and still comes first in Picture.
    NotifyProperty("Picture", Picture());
}

const Sprite* UIFriendItem::Picture() const {
    if (!_personId.empty()) return PersonPicture(_personId);
    // If no sprite is found for the id, the default serves, as it does for an empty id.
    const Sprite* avatar =
        _avatarId.empty() ? nullptr : SpritesManager::GetSprite(SpriteType::Avatar, _avatarId);
    return avatar ? avatar : SpritesManager::GetSprite(SpriteType::Avatar, "Avatar_Default");
}

bool UIFriendItem::IsPictureReady() const { return _personId.empty() || IsPersonPictureDrawn(_personId); }

std::string UIFriendItem::TimeSinceLastOnlineTime() const {
    return _isOnline ? "Online" : ToTimeString(TimeManager::UtcNow() - LastOnlineTime, 1) + " ago";
}

Color UIFriendItem::StatusColor() const {
    if (_isOnline) return OnlineStatusColor;
    // For a friend who has just left, LastOnlineTime is set 5 minutes back, so he keeps the middle
    // colour for 55 minutes more; at exactly 60 the offline colour begins.
    return (TimeManager::UtcNow() - LastOnlineTime).TotalMinutes() < nearbyMinutes ? MiddleStatusColor
                                                                                   : OfflineStatusColor;
}

// A negative result puts this row first. The key was made in SetName, so sorting doesn't build it
// anew.
int UIFriendItem::CompareTo(const UIFriendItem& other) const {
    if (_isOnline != other._isOnline) return _isOnline ? -1 : 1;
    return _sortKey.compare(other._sortKey);
}

void UIFriendItem::ShowChallengePopUp(DateTime lastPlayerLogin) {
    // He must have logged in within 3 hours and after the player's own last login, so a visit from
    // before that login isn't announced again. With his login at 10:00 and the player's at 9:00,
    // the popup shows at 12:59 but not at 13:00.
    if (LastOnlineTime > TimeManager::UtcNow().AddHours(-recentHours) && lastPlayerLogin < LastOnlineTime)
        UIArenaChallengePopUp::ShowPopup(
            std::make_shared<Challenges::FiendRecentlyOnlinePopUpData>(PlayFabId), true, false);
}

void UIFriendItem::OnStatusChangeAction(FriendStatus status) {
    // The channel may repeat a status, for instance Offline for its friends at a disconnect. Such
    // repeats end here, so the flip below is right, and popups and notifications follow real
    // changes.
    if ((status == FriendStatus::Online) == _isOnline) return;
    _isOnline = !_isOnline;
    LastOnlineTime = TimeManager::UtcNow().AddMinutes(-assumedAbsence);
    // State and time are both set before the notifications, whose values are computed from them.
    NotifyProperty("TimeSinceLastOnlineTime", TimeSinceLastOnlineTime());
    NotifyProperty("IsOnline", _isOnline);
    NotifyProperty("StatusColor", StatusColor());
    // The flag is raised the first time he comes online, so his later returns raise no popup from
    // this row.
    if (_isOnline && !std::exchange(_wasOnlineAnnounced, true))
        UIArenaChallengePopUp::ShowPopup(std::make_shared<Challenges::FiendOnlinePopUpData>(PlayFabId), true,
                                         false);
    if (FriendsManager* friends = FriendsManager::Instance()) friends->RecomputeOnlineFriends();
}

void UIFriendItem::OnInviteClick() {
    AnalyticsManager::LogInviteFriend(PlayFabId);
    FriendsManager::Instance()->InviteNonFacebookFriend(GetShortUserInfo());
}

void UIFriendItem::OnNonFBInviteClick() {
    if (Set(_invited, true, "Invited")) OnInviteClick();
}

void UIFriendItem::OnNonFBAcceptClick() {
    AnalyticsManager::LogFriendAcceptedInvitation(PlayFabId);
    FriendsManager::Instance()->AcceptInviteFromNonFacebookFriend(PlayFabId);
}

void UIFriendItem::OnNonFBCancelClick() {
    FriendsManager::Instance()->CancelInviteFromNonFacebookFriend(PlayFabId);
}

std::shared_ptr<UIFriendItem> UIFriendItem::FromUserProfile(const UserProfile& profile) {
    auto row = std::make_shared<UIFriendItem>();
    row->SetName(profile.DisplayName());
    // Cut from _name, so SetName has to run before.
    row->_firstName = Utils::GetFirstWord(row->_name);
    row->SetAvatar(profile.Inventory->GetCurrentlySelectedAvatar()->ItemId());
    return row;
}

void UIFriendItem::FBInviteCallback(const SocialNetwork::RequestResult& result) {
    // An error or a cancelled request leaves Invited as it was and logs no invitation.
    if (!result.error.empty()) return LogError(result.error);
    if (result.cancelled) return;
    SetInvited(true);
    FriendsManager* friends = FriendsManager::Instance();
    if (friends && friends->InvitationLog) friends->InvitationLog->LogInvitation(shared_from_this());
}

REGISTER(UIFriendItem);
REGISTER(FriendSet);
