/*
 * Decides what the popups about duels and friendships say, which buttons they have and what a
 * click sends. The queue calls Validate first and drops the item if that is false. A yes to a duel
 * offer goes through OnAcceptClick: CheckEntry tests the player, then the kind's own Accept sends
 * the answer. The offer's age and _isPutOff decide whether that still counts as a direct answer or
 * the friend must be asked again. Arenas and friends are looked up anew at each step, since either
 * may change while an item waits.
 */
#include "social/popup_data.h"
#include <algorithm>
#include "backend/requests/friend_requests.h"
#include "base/format.h"
#include "config/arena_set.h"
#include "config/build_info.h"
#include "config/init_data.h"
#include "config/web_addresses.h"
#include "core/extensions/utils.h"
#include "engine/scenes/scene.h"
#include "engine/ui/text.h"
#include "match/gameplay_controller.h"
#include "profile/items/item_kinds.h"
#include "profile/items/item_name.h"
#include "profile/user_profile.h"
#include "profile/user_profile_data.h"
#include "profile/user_profile_inventory.h"
#include "pvp/duel_entry.h"
#include "pvp/network_manager.h"
#include "services/analytics/analytics_manager.h"
#include "social/challenge_popup.h"
#include "social/engagement.h"
#include "social/friends_client.h"
#include "social/friends_manager.h"
#include "ui/localization/gui_text.h"
#include "ui/localization/sprite_strings.h"

namespace Challenges {
namespace {
constexpr double refusalLife = 60;  // seconds, in which it is news that a friend can't play "right now"

std::string Stressed(std::string_view text) {
    return Concat("<color=#ffd84a>", Utils::Bold(text), "</color>");
}
// One that is over costs nothing more.
bool IsInMission() {
    auto* match = Scenes::FindFirst<GameplayController>();
    return match && match->IsMission() && !match->HasEnded();
}
ZelmotChatFriendsClient& Channel() { return *Ref(NetworkManager::FriendsClient()); }
}  // namespace

ArenaPointer VisibleArena(const std::string& arenaId) {
    for (const ArenaPointer& arena : NetworkManager::Instance()->ArenaSet()->Items)
        if (arena->Id() == arenaId && arena->IsVisible()) return arena;
    return nullptr;
}

std::string ToText(PopUpData::Type type) {
    constexpr const char* names[] = {
        "Important",    "CantPlay",           "ChallengeAccepted",    "ChallengeReceived",
        "FriendInvite", "FriendInviteAccept", "FriendInviteReject",   "PreviouslyChallenged",
        "WrongVersion", "FriendOnline",       "FriendRecentlyOnline", "AwaitedAnswer"};
    // The names must keep the order of the enum, because the index is the distance from Important:
    // CantPlay is -1, and -1 - (-2) picks entry 1; AwaitedAnswer is 9 and picks entry 11, the
    // last.
    return names[int(type) - int(PopUpData::Type::Important)];
}

// ---- What all share

std::shared_ptr<UIFriendItem> PopUpData::UiFriendItem() const {
    return FriendsManager::Instance() ? FriendsManager::Instance()->GetFriendById(PlayerId) : nullptr;
}

std::string PopUpData::PlayerName() const {
    if (!OverrideName.empty()) return OverrideName;
    std::shared_ptr<UIFriendItem> row = UiFriendItem();
    return row ? row->FirstName() : PlayerId;
}

bool PopUpData::IsAboutFriendship() const {
    // Compares by order, so the friendship kinds must stay side by side in the enum. GiveWayToDuel
    // relies on this to leave them queued when it clears out an opponent's challenges.
    return PopUpType() >= Type::FriendInvite && PopUpType() <= Type::FriendInviteReject;
}

PopUpData::Caption PopUpData::CancelText() const { return GuiText("CLOSE"); }

std::string PopUpData::Say(const char* key, const std::string& second) const {
    return Format(GuiText(key), Stressed(::Text::Escape(PlayerName())), Stressed(second));
}

void PopUpData::Decline() const {
    // Both steps are needed: the request in the backend is deleted, and the friend is told. PutOff
    // does only the second, so the stored request outlives it.
    std::make_shared<PlayFabDeleteChallengeRequest>(PlayerId)->Call();
    Channel().CantPlayRightNow(PlayerId);
}

void TellHeCantPlay(const std::string& playerId) {
    UIArenaChallengePopUp::ShowPopup(std::make_shared<CantPlayPopUpData>(playerId), true, false);
}

PopUpData::Caption OffersChallenge::OKText() const {
    if (!UiFriendItem() || !UIFriendItem::onChallengeClick.HasHandlers()) return {};
    return GuiText("CHALLENGE");
}

void OffersChallenge::OnAcceptClick() {
    if (std::shared_ptr<UIFriendItem> row = UiFriendItem()) row->OnChallengeClick();
}

// ---- Challenges

// One that has waited out a duel says nothing about now.
bool CantPlayPopUpData::Validate() { return Age() <= refusalLife; }

std::string DuelOffer::Terms() const {
    ArenaPointer arena = VisibleArena(ArenaId);
    if (!arena) return {};
    const UserProfile& player = *Ref(UserProfile::Current());
    const std::string lack = WhatDuelLacks(player, *arena);
    // What the player lacks comes before the mission warning, which only matters to one who can
    // accept.
    const std::string warning = lack.empty() && IsInMission() ? GuiText("CHALLENGE_ENDS_MISSION") : lack;
    const std::shared_ptr<BallItem> ball = player.Inventory->GetBallFor(arena->Tier());
    return Concat("<br>", GuiText("CHALLENGE_FEE", arena->EntryFee(), TMPSpriteStrings::SoftCurrency), "<br>",
                  ball->IsDefault() ? GuiText("CHALLENGE_DEFAULT_BALL", ItemName(*ball))
                                    : GuiText("CHALLENGE_BALL", ItemName(*ball), ball->Count()),
                  warning.empty() ? "" : Concat("<br><color=#ff9a8c>", warning, "</color>"));
}

PopUpData::Caption DuelOffer::OKText() const {
    ArenaPointer arena = VisibleArena(ArenaId);
    // Makes the same test as Terms, so a player without this button can read there what he lacks.
    return arena && WhatDuelLacks(*Ref(UserProfile::Current()), *arena).empty() ? Yes() : Caption{};
}

bool DuelOffer::CheckEntry() {
    if (!Channel().KnowsPresence()) {
        // Hands over this very object, not a copy, so its age and _isPutOff are kept.
        // shared_from_this needs a shared_ptr that already owns it.
        UIArenaChallengePopUp::ShowPopup(shared_from_this(), true, false);
        return false;
    }
    ArenaPointer arena = VisibleArena(ArenaId);
    if (arena && CheckDuelEntry(*Ref(UserProfile::Current()), *arena)) return true;
    Decline();
    return false;
}

void DuelOffer::OnAcceptClick() {
    if (!CheckEntry()) return;
    // Read once, before sending, so that Accept and the notice below agree even if the 45 seconds
    // run out in between. A direct offer 40 seconds old is simply answered; at 50 seconds the
    // friend is asked in turn and the player gets the notice of waiting.
    const bool isAwaited = IsAwaited();
    if (!Accept(Channel(), isAwaited)) return TellHeCantPlay(PlayerId);
    if (!isAwaited)
        UIArenaChallengePopUp::ShowPopup(std::make_shared<AwaitedAnswerPopUpData>(PlayerId), true, true);
}

void DuelOffer::OnCancelClick() {
    if (_isPutOff)
        std::make_shared<PlayFabDeleteChallengeRequest>(PlayerId)->Call();  // he has had his no
    else
        Decline();
}

void DuelOffer::PutOff() {
    // Tells the friend at most once: the flag makes IsAwaited false, so a second call ends here
    // and a later yes goes out as a question. A late offer needs no word.
    if (!IsAwaited()) return;
    _isPutOff = true;
    Channel().CantPlayRightNow(PlayerId);
}

PopUpData::Caption ChallengeAcceptedPopUpData::Yes() const { return GuiText("YES"); }
PopUpData::Caption ChallengeAcceptedPopUpData::CancelText() const { return GuiText("NO"); }

bool ChallengeAcceptedPopUpData::Accept(ZelmotChatFriendsClient& channel, bool isAwaited) {
    // A late yes becomes a new challenge to the friend. A timely one is sent first, and only when
    // that worked are the popups of this kind removed and the time noted.
    if (!isAwaited) return channel.ChallangeFriend(PlayerId, ArenaId);
    if (!channel.AcceptChalange(PlayerId, ArenaId)) return false;
    UIArenaChallengePopUp::RemovePopups(Type::ChallengeAccepted);
    LastAcceptedWithSuccess = Time::SinceStart();
    return true;
}

std::string ChallengeReceivedPopUpData::Text() const {
    return Say("CHALLENGE_RECEIVED", GuiText(Arena::GetLocKey(ArenaId))) + Terms();
}
PopUpData::Caption ChallengeReceivedPopUpData::Yes() const { return GuiText("ACCEPT"); }
PopUpData::Caption ChallengeReceivedPopUpData::CancelText() const { return GuiText("REJECT"); }

bool ChallengeReceivedPopUpData::Accept(ZelmotChatFriendsClient& channel, bool isAwaited) {
    // Logged before sending, so it also counts a yes that then fails to go out, but none that
    // CheckEntry has stopped.
    AnalyticsManager::LogFriendAcceptedChallenge(PlayerId);
    return channel.ResponseToChalange(PlayerId, ArenaId, isAwaited);
}

PopUpData::Caption AwaitedAnswerPopUpData::CancelText() const { return GuiText("CANCEL"); }
std::optional<float> AwaitedAnswerPopUpData::TimeLeft() const {
    // With no value, or no time left, Validate drops the notice: an empty optional compares as
    // less than 0.
    return Engagement::Instance()->TimeLeft(PlayerId);
}
void AwaitedAnswerPopUpData::OnCancelClick() { Channel().CantPlayRightNow(PlayerId); }

// The queue asks only while it knows who is online.
bool ChallengeReceivedPopUpData::Validate() {
    if (!VisibleArena(ArenaId)) return false;
    if (std::shared_ptr<UIFriendItem> row = UiFriendItem(); row && row->IsOnline()) return true;

    const std::string& ownVersion = BuildInfo::Instance()->ReleaseVersion;
    std::shared_ptr<PopUpData> notice;
    // An unknown version counts as the same. If the two can't be compared, value_or(0) gives 0 <
    // 0, which is false, so the player isn't offered an update.
    if (Version.empty() || Version == ownVersion)
        notice = std::make_shared<PreviouslyChallengedPopUpData>(PlayerId);
    else
        notice = std::make_shared<WrongVersionChallenge>(
            PlayerId, VersionManager::CompareVersion(ownVersion, Version).value_or(0) < 0);
    UIArenaChallengePopUp::ShowPopup(notice, false, false);
    return false;
}

PopUpData::Caption WrongVersionChallenge::OKText() const {
    // Update here and Close in CancelText exclude each other, so the popup has exactly one button
    // either way.
    return _isLocalOlder ? GuiText("UPDATE") : Caption{};
}
void WrongVersionChallenge::OnAcceptClick() { WebAddresses::Open(InitData::StoreURL()); }

bool FiendOnlinePopUpData::Validate() {
    std::shared_ptr<UIFriendItem> row = UiFriendItem();
    return !row || (row->IsOnline() && row->CanChallenge());
}

bool FiendRecentlyOnlinePopUpData::Validate() {
    std::shared_ptr<UIFriendItem> row = UiFriendItem();
    // Doesn't ask whether he is still online, only whether he is a friend who can be challenged.
    return row && row->CanChallenge();
}

// ---- Friendships

PopUpData::Caption FriendInvitePopUpData::OKText() const { return GuiText("YES"); }
PopUpData::Caption FriendInvitePopUpData::CancelText() const { return GuiText("NO"); }

void FriendInvitePopUpData::OnAcceptClick() {
    FriendsManager::Instance()->AcceptInviteFromNonFacebookFriend(PlayerId);
}
void FriendInvitePopUpData::OnCancelClick() {
    FriendsManager::Instance()->CancelInviteFromNonFacebookFriend(PlayerId);
}

// He may have answered it on the page of friends.
bool FriendInvitePopUpData::Validate() {
    const auto& open = Ref(UserProfile::Current())->Data->FriendInvitesReceived;
    return std::ranges::count(open, PlayerId, &ShortUserInfo::Id) > 0;
}

// The button only acknowledges the news: the inherited OnAcceptClick does nothing, and there is no
// cancel button.
PopUpData::Caption FriendInviteAcceptPopUpData::OKText() const { return GuiText("YES"); }
}  // namespace Challenges
