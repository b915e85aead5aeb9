/*
 * Holds the records of the player's friends and the rows drawn from them, and carries friendships
 * between backend, chat and screen. Reading runs through one routine: the queries fill
 * _friendInfos and the invitation lists, and UpdateRows then derives the rows. A step that changes
 * a friendship marks the list as stale, directly or through ReloadOtherFriends, so that a reading
 * under way is done over. What the player does goes to the backend as a request, while what others
 * do comes in as a message and is announced in a popup. Rows can lag behind the records until
 * UpdateRows has run.
 */
#include "social/friends_manager.h"
#include <algorithm>
#include <ranges>
#include "backend/offline_manager.h"
#include "backend/requests/friend_requests.h"
#include "backend/requests/unserved_requests.h"
#include "base/date_conversions.h"
#include "base/register.h"
#include "core/extensions/utils.h"
#include "core/game_state_manager.h"
#include "engine/app/prefs.h"
#include "engine/ui/text.h"
#include "platform/facebook_platform.h"
#include "profile/user_profile.h"
#include "profile/user_profile_data.h"
#include "profile/user_profile_settings.h"
#include "profile/user_profile_statistics.h"
#include "protocol/functions/account.h"
#include "protocol/functions/friends.h"
#include "protocol/functions/social.h"
#include "pvp/gameplay_controller_pvp.h"
#include "pvp/network_game_controller.h"
#include "pvp/network_manager.h"
#include "social/challenge_popup.h"
#include "social/friends_client.h"
#include "ui/framework/notice.h"

using namespace Challenges;

namespace {
constexpr float retryTime = 5;        // seconds after a failed query
constexpr float challengePause = 60;  // seconds between two challenges to one friend
constexpr double broadcastPause = 2;  // hours
constexpr float broadcastDelay = 3;   // seconds

// The result replaces a whole record in Merge, which sets NotFacebook afterwards. Without a last
// login the field keeps its default.
FriendInfo InfoOf(const ListedFriend& listed) {
    FriendInfo info{.PlayFabId = listed.PlayFabId,
                    .AvatarId = listed.AvatarId,
                    .TotalWinnings = listed.SoftCurrencyWon,
                    .RankingPoints = listed.RankingPoints};
    if (listed.Last_Login) info.LastLogin = DataConverters::FromUnixTimeMinutes(*listed.Last_Login);
    if (!listed.Person) {
        info.Name = info.FirstName = listed.DisplayName.empty() ? listed.PlayFabId : listed.DisplayName;
        return info;
    }
    // Middle names are dropped: "Anna Maria Smith" becomes "Anna" plus the rest from the last
    // blank, so "Anna Smith". That rest begins with the blank and needs no separator. A single
    // word has no blank, and nothing is added to it.
    const std::string& fullName = listed.Person->Name;
    const size_t lastBlank = fullName.rfind(' ');
    info.FirstName = Utils::GetFirstWord(fullName);
    info.Name = info.FirstName + (lastBlank == std::string::npos ? "" : fullName.substr(lastBlank));
    if (UserProfile::FacebookLinked) info.PersonId = listed.Person->Id;
    return info;
}

std::shared_ptr<UIFriendItem> FindRow(const FriendItems& rows, const std::string& id) {
    auto row = std::ranges::find(rows, id, &UIFriendItem::PlayFabId);
    return row == rows.end() ? nullptr : *row;
}

// Removes all invitations of that player, and answers the name in the first.
std::string TakeOut(std::vector<ShortUserInfo>& invitations, const std::string& id) {
    // The name has to be copied before the erasing, which invalidates the iterator. It is empty
    // when there was no invitation.
    auto first = std::ranges::find(invitations, id, &ShortUserInfo::Id);
    std::string name = first == invitations.end() ? "" : first->DisplayName;
    std::erase_if(invitations, [&](const ShortUserInfo& each) { return each.Id == id; });
    return name;
}

// One invitation for each duel: the preferences keep the last one after which he was invited. So it doesn't
// matter whether his no was heard.
std::string InvitationKey(const std::string& id) { return "InvitedAfterDuel." + id; }

// Searches from the back of the queue, so the last entry with him decides. His start time serves
// as a mark that changes with the next duel.
std::string LastDuelWith(const UserProfileData& data, const std::string& id) {
    for (const GameLog& game : data.GameQueue | std::views::reverse)
        if (game.OpponentInfo.Id == id) return std::to_string(game.StartTimeEpoch);
    return "";
}

// Why two don't become friends.
void TellObstacle(const std::optional<cloud::StatusResponse>& answer, const std::string& name) {
    // No answer at all counts as 0 and ends in the general notice, like a status that isn't one of
    // the two below.
    const int status = answer ? answer->Status : 0;
    if (status == cloud::ownFriendsAreFull) return ShowNotice("FT_FRIENDS_FULL");
    if (status == cloud::othersFriendsAreFull)
        return ShowNotice("FT_FRIENDS_OTHERS_FULL", Text::Escape(name));
    ShowNotice("FT_SOMETHINGWENTWRONG");
}

// The name goes along because the id alone may lead nowhere: the invitation may be taken out
// already, and the new friend not yet read.
template <class Notice>
void Announce(const std::string& id, const std::string& name) {
    auto notice = std::make_shared<Notice>(id);
    notice->OverrideName = name;
    UIArenaChallengePopUp::ShowPopup(notice, true, false);
}

Routine AllowChallengeLater(Ref<UIFriendItem> item) {
    co_await RealSeconds{challengePause};
    // The row may have been dropped by UpdateRows during the wait.
    if (item) item->SetCanChallenge(true);
}
}  // namespace

void FriendsManager::Start() {
    _userProfile->onUserInitialized.Add(this, &FriendsManager::OnCurrentUserInitialized);
    if (GameStateManager* states = GameStateManager::Instance())
        states->onStateChanged.Add(this, [this](GameStateType) { ReloadAfterDuelWithFriend(); });
}

// By then he has reported it, too.
void FriendsManager::ReloadAfterDuelWithFriend() {
    // This runs at each change of state, but only leaving a duel against somebody who has a row
    // leads to a new reading.
    const GameState* previous = GameStateManager::Previous();
    const PVPGameInfo* duel = GameplayControllerPVP::LastPVPGameInfo();
    if (previous && previous->Type == GameStateType::GamePVP && duel &&
        GetFriendById(duel->RemotePlayer.PlayfabId))
        ReloadOtherFriends();
}

void FriendsManager::OnCurrentUserInitialized(UserProfile* profile) {
    for (const Challenge& challenge : profile->Data->Challenges)  // the books tell only those of the last day
        UIArenaChallengePopUp::ShowPopup(
            std::make_shared<ChallengeReceivedPopUpData>(challenge.PlayerId, challenge.ArenaId), true, false);
    AskAboutInvitations();
    // A linked account that came in by its device id has no person to wait for.
    FacebookLocalUser& user = *FacebookPlatform::Instance()->fbLocalUser;
    // Init ignores repeated calls, so it does no harm if the event fires again.
    if (UserProfile::FacebookLinked && user.authenticated())
        user.OnUserLoaded.Add(this, &FriendsManager::Init);
    else
        Init();
}

// ---- The list

void FriendsManager::Init() {
    if (!std::exchange(_isActive, true)) ReloadOtherFriends();
}

// At most one reading runs at a time. While one does, the flag alone sends its loop round again,
// so several calls in that time cost one more pass. Before Init only the flag is set.
void FriendsManager::ReloadOtherFriends() {
    _isListStale = true;
    if (_isActive && !_loading) _loading = StartRoutine(LoadFriends());
}

// Who is in the first answer only is a friend on the social network. The first time, the invitations have
// just come with the profile.
Routine FriendsManager::LoadFriends() {
    // The flag is cleared before the queries leave. A change that comes while they are out sets it
    // again, and the loop repeats.
    while (std::exchange(_isListStale, false)) {
        // The order matters. The first answer drops friends who aren't in it and marks the rest as
        // social friends; the second then marks those made in the game. The other way round, the
        // first answer's marks would be overwritten.
        for (bool withSocialFriends : {true, false})
            co_await Query(direct::GetFriendsList{withSocialFriends},
                           [this, withSocialFriends](const direct::GetFriendsList::Response& answer) {
                               Merge(answer.Friends, !withSocialFriends);
                           });
        if (FriendsInitialized())
            co_await Query(direct::GetCombinedInfo{}, [this](const CombinedInfo& answer) {
                TakeInvitations(UserProfileData(answer.ReadOnlyData));
            });
        // A reload that has been overtaken is not shown. The very first list is shown even so,
        // since callers wait for FriendsInitialized, and the loop then reads once more.
        if (_isListStale && FriendsInitialized()) continue;  // this list doesn't know of it yet
        UpdateRows();
        if (FriendsInitialized()) {
            onReloadEndOtherFriends();
            continue;
        }
        // This part is reached only in the first pass, so the broadcast is started once.
        onFriendsInitialized.FireEvents();
        _invitableFriendsInitialized = true;
        StartRoutine(BroadcastOnline());
    }
}

// Asks until it is answered.
template <class Call>
Routine FriendsManager::Query(Call call, std::function<void(const typename Call::Response&)> onAnswer) {
    enum class Outcome { Pending, Answered, Failed };
    // Offline the callback isn't called, and LoadFriends goes on with the records it has.
    if (OfflineManager::OfflineMode) co_return;
    for (;;) {
        // Shared with both callbacks, because an answer can arrive when this routine is gone. Each
        // attempt gets its own.
        auto outcome = std::make_shared<Outcome>(Outcome::Pending);
        BackendClient::Call(
            call,
            [self = Ref(this), outcome, onAnswer](const typename Call::Response& answer) {
                *outcome = Outcome::Answered;
                // The callbacks from LoadFriends hold a bare pointer to the manager, so they must
                // not run once it is gone. The routine looks at the outcome only in a later step,
                // when the answer has been taken in.
                if (self) onAnswer(answer);
            },
            [outcome](const BackendError& error) {
                *outcome = Outcome::Failed;
                LogWarning("The friends did not come: ", error.Message);
            });
        while (*outcome == Outcome::Pending) co_await NextFrame{};
        if (*outcome == Outcome::Answered) co_return;
        co_await RealSeconds{retryTime};
    }
}

// Updates known records in place and appends new ones. The views in ids point into the answer,
// which outlives them.
void FriendsManager::Merge(const std::vector<ListedFriend>& listed, bool notFb) {
    std::set<std::string_view> ids;
    for (const ListedFriend& entry : listed) {
        ids.insert(entry.PlayFabId);
        auto known = std::ranges::find(_friendInfos, entry.PlayFabId, &FriendInfo::PlayFabId);
        FriendInfo& info = known != _friendInfos.end() ? *known : _friendInfos.emplace_back();
        info = InfoOf(entry);
        info.NotFacebook = notFb;
    }
    // The second answer holds only part of the friends, so being absent from it says nothing.
    if (notFb) return;
    std::erase_if(_friendInfos, [&](const FriendInfo& info) { return !ids.contains(info.PlayFabId); });
}

// What was invited, answered or taken back while nobody listened.
void FriendsManager::TakeInvitations(const UserProfileData& books) {
    if (_isListStale) return;  // he has changed something since, and they are read once more
    UserProfileData& data = *_userProfile->Data;
    data.FriendInvitesSent = books.FriendInvitesSent;
    data.FriendInvitesReceived = books.FriendInvitesReceived;
    AskAboutInvitations();
}

// Each wants an answer. One that stays open is asked about again at the next start.
void FriendsManager::AskAboutInvitations() {
    const std::vector<ShortUserInfo>& open = _userProfile->Data->FriendInvitesReceived;
    // Forgets those whose invitation is no longer open, so that a later one from the same player
    // is asked about again.
    std::erase_if(_asked,
                  [&](const std::string& id) { return !std::ranges::count(open, id, &ShortUserInfo::Id); });
    for (const ShortUserInfo& invitation : open)
        if (_asked.insert(invitation.Id).second)
            Announce<FriendInvitePopUpData>(invitation.Id, invitation.DisplayName);
}

// Rows that stand keep their state, such as who is online.
void FriendsManager::UpdateRows() {
    // A friend whose kind has changed loses his row here and gets a new one in the other list
    // below. For example, NotFacebook is false but the row stands among the others: false differs
    // from true, and it goes.
    for (FriendItems* rows : {&FbFriendItems, &OtherFriendItems})
        std::erase_if(*rows, [&](const auto& row) {
            const FriendInfo* info = FindInfo(row->PlayFabId);
            return !info || info->NotFacebook != (rows == &OtherFriendItems);
        });
    for (const FriendInfo& info : _friendInfos) {
        FriendItems& rows = info.NotFacebook ? OtherFriendItems : FbFriendItems;
        if (auto row = FindRow(rows, info.PlayFabId)) {
            row->Refresh(info);
            continue;
        }
        rows.push_back(std::make_shared<UIFriendItem>());
        rows.back()->Initialize(info, _userProfile->Statistics->LastLogin());
        // The friendship has come about, so the note of the invitation is void. Should it end one
        // day, the old note won't count as a refusal.
        Prefs::Delete(InvitationKey(info.PlayFabId));
    }
}

// After a reload he may still have no row, so the callback has to look him up itself.
void FriendsManager::OnceKnown(const std::string& playfabId, std::function<void()> then) {
    GetFriendById(playfabId) ? then() : OnceReloaded(std::move(then));
}

void FriendsManager::OnceReloaded(std::function<void()> then) {
    // The reload must come first: it sets _loading, without which the routine below could call
    // back at once with the old list.
    ReloadOtherFriends();
    StartRoutine(CallOnceLoaded(std::move(then)));
}

Routine FriendsManager::CallOnceLoaded(std::function<void()> then) {
    while (!FriendsInitialized() || _loading) co_await NextFrame{};
    then();
}

// The pointer leads into the vector and is good only until the next Merge, which may move or erase
// records.
const FriendInfo* FriendsManager::FindInfo(const std::string& id) const {
    auto info = std::ranges::find(_friendInfos, id, &FriendInfo::PlayFabId);
    return info == _friendInfos.end() ? nullptr : &*info;
}

std::shared_ptr<UIFriendItem> FriendsManager::GetFriendById(const std::string& playfabId) const {
    std::shared_ptr<UIFriendItem> row = FindRow(FbFriendItems, playfabId);
    return row ? row : FindRow(OtherFriendItems, playfabId);
}

std::shared_ptr<UIFriendItem> FriendsManager::GetFriendByPerson(const std::string& personId) const {
    auto info = std::ranges::find(_friendInfos, personId, &FriendInfo::PersonId);
    return info == _friendInfos.end() ? nullptr : GetFriendById(info->PlayFabId);
}

const FriendItems& FriendsManager::GetInvitableOtherFriends() {
    FriendItems rows;
    const UserProfileData& data = *_userProfile->Data;
    for (const GameLog& game : data.GameQueue) {
        const std::string& id = game.OpponentInfo.Id;
        // Leaves out bots, friends, and opponents who already have a row from an earlier entry in
        // the queue.
        if (id == NetworkGameController::BOT_ID || FindInfo(id) || FindRow(rows, id)) continue;
        rows.emplace_back(std::make_shared<UIFriendItem>())->Initialize(game);
    }
    // Finds the opponent's row or adds one, so a player with both a duel and an invitation, or
    // with invitations both ways, has a single row.
    auto rowFor = [&](const ShortUserInfo& invitation) {
        std::shared_ptr<UIFriendItem> row = FindRow(rows, invitation.Id);
        if (row) {
            row->FillFromUserInfo(invitation);
            return row;
        }
        row = rows.emplace_back(std::make_shared<UIFriendItem>());
        row->Initialize(invitation.Id, invitation.DisplayName, invitation.AvatarId, 1);
        return row;
    };
    for (const ShortUserInfo& invitation : data.FriendInvitesReceived)
        rowFor(invitation)->SetReceivedInvite(true);
    for (const ShortUserInfo& invitation : data.FriendInvitesSent) rowFor(invitation)->SetInvited(true);
    // An invitation can still be listed when its friendship already stands.
    std::erase_if(rows,
                  [this](const auto& row) { return FindRow(OtherFriendItems, row->PlayFabId) != nullptr; });
    // Say he was invited after the duel that began at 1700. As long as that is the last duel, both
    // sides read "1700", and without an open invitation he counts as having declined. After a duel
    // at 1800 they differ, and he can be invited again. Without a note, "never" equals no start
    // time, nor the blank of a player without duels.
    for (const auto& row : rows)
        row->SetHasDeclined(!row->Invited() && Prefs::GetString(InvitationKey(row->PlayFabId), "never") ==
                                                   LastDuelWith(data, row->PlayFabId));
    // The reference is to the member, whose rows the next call replaces.
    return InvitableOtherFriendItems = std::move(rows);
}

void FriendsManager::RecomputeOnlineFriends() {
    onOnlineCountChange(int(std::ranges::count_if(FbFriendItems, &UIFriendItem::IsOnline) +
                            std::ranges::count_if(OtherFriendItems, &UIFriendItem::IsOnline)));
}

void FriendsManager::FireChallengeTimeout(UIFriendItem* item) { StartRoutine(AllowChallengeLater(item)); }

Routine FriendsManager::BroadcastOnline() {
    UserProfileSettings& settings = *_userProfile->Settings;
    const DateTime now = DateTime::UtcNow();
    // With the last broadcast at 10:00, nothing is sent at 11:30, since 10:00 is later than 9:30.
    // At 12:01 the limit is 10:01, and it goes out.
    if (requestsToSend.empty() || !settings.NotifyAboutMyStatus() ||
        settings.LastTimeOnlinePushMessagesSent() >= now.AddHours(-broadcastPause))
        co_return;
    // Noted before the delay, so the pause counts from the attempt, whatever becomes of the
    // requests.
    settings.SetLastTimeOnlinePushMessagesSent(now);
    co_await Seconds{broadcastDelay};
    SendNextBroadcast();
}

void FriendsManager::SendNextBroadcast() {
    if (requestsToSend.empty()) return;
    // Taken off the queue before the call, so that the callback finds the next one in front. The
    // requests thus leave one after another.
    std::shared_ptr request = std::move(requestsToSend.front());
    requestsToSend.pop_front();
    request->Call(this, [this](const auto&) { SendNextBroadcast(); });
}

// ---- What the player does. The chat passes a notice only once the books allow it, so that follows the
// answer. A list that is under way doesn't know of it yet.

void FriendsManager::InviteNonFacebookFriend(const ShortUserInfo& userInfo) {
    // The entry below is made before the backend knows of it. Without the flag, a reading under
    // way would replace the list with one that lacks it.
    _isListStale = true;
    _userProfile->Data->FriendInvitesSent.push_back(userInfo);
    auto request = std::make_shared<PlayFabInviteFriendRequest>(_userProfile->ToShortUserInfo(), userInfo);
    request->Call(this, [this, userInfo](const auto& response) {
        if (response && response->Status < cloud::ownFriendsAreFull)
            NoteInvitation(userInfo.Id);  // refused, too: he has declined one that is no longer known here
        else
            TellObstacle(response, userInfo.DisplayName);
        // Reading anew also takes back the entry made above if the backend didn't accept it.
        if (!response || response->Status != 0) return ReloadOtherFriends();
        if (auto* channel = NetworkManager::FriendsClient()) channel->SendFriendInvite(userInfo);
    });
}

void FriendsManager::NoteInvitation(const std::string& id) {
    Prefs::SetString(InvitationKey(id), LastDuelWith(*_userProfile->Data, id));
}

void FriendsManager::AcceptInviteFromNonFacebookFriend(const std::string& id) {
    // Keeps a reading under way from putting back the invitation that is taken out below.
    _isListStale = true;
    onReloadStartOtherFriends();
    const std::string name = TakeOut(_userProfile->Data->FriendInvitesReceived, id);
    std::make_shared<PlayFabAcceptFriendRequest>(id)->Call(this, [this, id, name](const auto& response) {
        auto* channel = NetworkManager::FriendsClient();
        if (!response || response->Status != 0)
            TellObstacle(response, name);  // the invitation stands, and comes back with the list
        else if (channel)
            channel->SendFriendInviteResponse(id, true);
        // Needed in both cases: it brings the new friend or the invitation that still stands, and
        // its end event answers the start event above.
        ReloadOtherFriends();
    });
}

void FriendsManager::CancelInviteFromNonFacebookFriend(const std::string& id) {
    onReloadStartOtherFriends();
    TakeOut(_userProfile->Data->FriendInvitesReceived, id);
    std::make_shared<PlayFabDeleteFriendInvitationRequest>(id)->Call();
    if (auto* channel = NetworkManager::FriendsClient()) channel->SendFriendInviteResponse(id, false);
    ReloadOtherFriends();
}

// ---- What others do

void FriendsManager::OnReceivedInviteMessage(const ShortUserInfo& info) {
    // Set even if the invitation is known already. No reading is started, as the message holds all
    // that the entry needs.
    _isListStale = true;
    std::vector<ShortUserInfo>& open = _userProfile->Data->FriendInvitesReceived;
    if (std::ranges::count(open, info.Id, &ShortUserInfo::Id)) return;  // the list was faster
    open.push_back(info);
    onReloadEndOtherFriends();
    AskAboutInvitations();
}

void FriendsManager::OnAcceptInviteMessage(const std::string& id) {
    // The name is saved here because he has no friend record until the reload is through.
    const std::string name = TakeOut(_userProfile->Data->FriendInvitesSent, id);
    TakeOut(_userProfile->Data->FriendInvitesReceived, id);  // one that crossed it
    ReloadOtherFriends();
    Announce<FriendInviteAcceptPopUpData>(id, name);
}

void FriendsManager::OnCancelInviteMessage(const std::string& id) {
    const std::string name = TakeOut(_userProfile->Data->FriendInvitesSent, id);
    // Moves the note up to the latest duel. If he was invited after 1700 and refuses after a duel
    // at 1800, it takes yet another duel before he can be invited again.
    NoteInvitation(id);
    ReloadOtherFriends();
    Announce<FriendInviteRejectPopUpData>(id, name);
}

void FriendsManager::OnDeletedByFriend(const std::string& id) {
    const FriendInfo* info = FindInfo(id);
    onReloadStartOtherFriends();
    // The name is read before the reload, which drops his record.
    Announce<FriendDeletePopUpData>(id, info ? info->Name : "");
    ReloadOtherFriends();
}

void FriendsManager::DeleteFriend(const std::string& id) {
    onReloadStartOtherFriends();
    std::make_shared<PlayFabDeleteFriendRequest>(id)->Call(this, [this, id](const auto& response) {
        // Nothing has changed, so the end event only closes what the start event opened.
        if (!response || response->Status != 0) return onReloadEndOtherFriends();
        if (auto* channel = NetworkManager::FriendsClient()) channel->SendDeleteFriend(id);
        ReloadOtherFriends();
    });
}

REGISTER(FriendsManager);
