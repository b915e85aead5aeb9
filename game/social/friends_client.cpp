/*
 * Holds the player's chat line: it logs in, follows which friends are online, and carries messages
 * about friendship and duels both ways. Service drives it by reading what has arrived, starting a
 * reconnect after a loss and sending pending subscriptions. Incoming messages go to
 * FriendsManager, to popups or, for an accept, to ChallengeStarter after a check against the words
 * kept by Engagement. Sending a challenge, a response or an accept gives such a word. _isWelcome
 * is true from the server's welcome until the disconnect, and Send works only then.
 */
#include "social/friends_client.h"
#include <algorithm>
#include "backend/backend_client.h"
#include "backend/line/server_route.h"
#include "base/guid.h"
#include "config/build_info.h"
#include "core/debug_console.h"
#include "core/game_state_manager.h"
#include "engine/app/input.h"
#include "engine/app/time.h"
#include "profile/user_profile.h"
#include "protocol/player/social.h"
#include "pvp/network_manager.h"
#include "social/challenge_popup.h"
#include "social/challenge_starter.h"
#include "social/engagement.h"
#include "social/friends_manager.h"

using namespace Challenges;
using chat::FriendEvent;
using chat::Key;
using chat::Op;

namespace {
// Seconds.
constexpr float heartbeatTime = 15;
constexpr float longestReconnectTime = 30;
constexpr float readyDelay = 2;
constexpr float restTime = 0.3f;         // more than one frame: a dialog is answered in the one after its end
constexpr double pauseAfterAccept = 15;  // a response within it is declined unseen

bool IsGuid(std::string_view text) {
    // The lengths must match too, so a text passes with 36 characters, dashes at the four places
    // of the form and hex digits of either case elsewhere.
    constexpr std::string_view form = "00000000-0000-0000-0000-000000000000";
    return std::ranges::equal(text, form, [](unsigned char letter, char wanted) {
        return wanted == '-' ? letter == '-' : std::isxdigit(letter) != 0;
    });
}
}  // namespace

ZelmotChatFriendsClient::ZelmotChatFriendsClient(NetworkManager* networkManager)
    : _networkManager(networkManager) {
    DebugConsole::RegisterCommand("chatstatus", [this](const auto& args) { return PrintChatStatus(args); });
    Engagement::onLeft.Add(this, &ZelmotChatFriendsClient::CantPlayRightNow);
}

ZelmotChatFriendsClient::~ZelmotChatFriendsClient() {
    DebugConsole::UnRegisterCommand("chatstatus");
    for (const RoutineHandle& routine : {_heartbeat, _reconnecting, _announcing}) routine.Stop();
}

std::string ZelmotChatFriendsClient::PrintChatStatus(const DebugConsole::Arguments&) const {
    LogError("Chat: ", _isWelcome ? "connected" : _line ? "connecting" : "disconnected");
    return "status printed";
}

// ---- The line

void ZelmotChatFriendsClient::Init(UserProfile* current) {
    _localPlayer = current;
    Connect();
}

void ZelmotChatFriendsClient::Connect() {
    if (!BackendClient::IsPlayerElsewhere()) LogIn(Op::Login);
}

void ZelmotChatFriendsClient::LogIn(Op op) {
    // An open line makes this a no-op, so repeated taps or a late reconnect don't open a second
    // one. Say below needs the line just opened, though the welcome is still to come.
    if (!_localPlayer || _line || _isPaused || !BackendClient::Route()) return;
    _line = BackendClient::Route()->Open(chat::serviceName);
    Say({.op = op,
         .id = _localPlayer->PlayFabId,
         .token = _localPlayer->Token,
         .version = BuildInfo::Instance()->ReleaseVersion});
}

// The line closes by itself, for a hidden window has no further frame.
void ZelmotChatFriendsClient::Disconnect() {
    _reconnecting.Stop();
    // Heartbeat sends through _line, so it is stopped before the line goes.
    _heartbeat.Stop();
    _line.reset();
    _isWelcome = false;
    _onlineUsers.clear();
    for (const auto& [id, callback] : _friends) callback(id, FriendStatus::Offline);
}

void ZelmotChatFriendsClient::OnPause(bool isPaused) {
    // LogIn reads the flag, so it must be set before Connect.
    _isPaused = isPaused;
    isPaused ? Disconnect() : Connect();
}

void ZelmotChatFriendsClient::Service() {
    if (BackendClient::IsOutdated()) Refresh();
    if (!_line) return;
    const bool isLost = _line->GetState() == Line::State::Closed;  // first: its last words are still read
    // _line is looked at again for each message, since a Refused or Replaced closes it in
    // OnMessage.
    while (std::optional<std::string> text = _line ? _line->Receive() : std::nullopt) {
        if (std::optional<chat::Message> message = chat::Read(*text))
            OnMessage(*message);
        else
            LogWarning("[Chat] A malformed message was ignored");
    }
    // If a message has already closed the line, no reconnect is started here. Otherwise Disconnect
    // comes first, for it also stops _reconnecting.
    if (_line && isLost) {
        LogWarning("[Chat] Disconnected: ", _line->Failure());
        Disconnect();
        _reconnecting = _networkManager->StartRoutine(Reconnect());
    }
    if (_isWelcome && !_unsubscribed.empty()) Subscribe();
}

// His books may have changed, and the figures. All is read anew as soon as that interrupts nothing. But only
// a tap brings him back from another machine, or the two would fight over him.
void ZelmotChatFriendsClient::Refresh() {
    const bool isTapped = Input::IsButtonDown(), isHere = _isWelcome && !BackendClient::IsPlayerElsewhere();
    const bool isAtRest = Engagement::IsAtRest() && BackendClient::PendingCount() == 0;
    // The rest has to last without a break; at 60 frames per second, restTime takes about 18
    // frames. The first frame of a tap doesn't break it, which lets a tap reload the game below.
    _rested = isAtRest ? _rested + Time::UnscaledDelta() : 0;
    if (_rested >= restTime && isTapped) return GameStateManager::ReloadGame();
    if (_rested >= restTime && isHere) return GameStateManager::RefreshGame();
    if (isTapped) LogIn(Op::ComeBack);
}

Routine ZelmotChatFriendsClient::Reconnect() {
    // The wait grows by a second with each attempt after a welcome: 1, 2, 3 and so on up to 30.
    co_await RealSeconds{std::min(_reconnectTime++, longestReconnectTime)};
    Connect();
}

void ZelmotChatFriendsClient::OnMessage(const chat::Message& message) {
    switch (message.op) {
        case Op::Welcome: return OnConnected();
        case Op::Refused: Disconnect(); return onTokenRefused();
        case Op::Replaced:
            // Connect does nothing while the player is elsewhere, so no retry takes his place
            // back. The outdated mark makes Service call Refresh, where a tap can.
            LogInfo("[Chat] The player has connected from elsewhere");
            BackendClient::SetOutdated();
            BackendClient::SetPlayerElsewhere(true);
            return Disconnect();
        case Op::Changed: return OnStatuses(message.statuses);
        case Op::Subscribed:
            OnStatuses(message.statuses);
            // Each Subscribe is matched by one such answer. Its statuses are applied first, so
            // listeners of onPresenceKnown find them in place.
            --_awaitedPresences;
            if (KnowsPresence()) onPresenceKnown();
            return;
        case Op::Delivered: return OnPrivateMessage(message.from, message.body);
        default: return;
    }
}

void ZelmotChatFriendsClient::OnConnected() {
    if (std::exchange(_isWelcome, true)) return;
    BackendClient::SetPlayerElsewhere(false);
    _reconnectTime = 1;
    // Answers owed to an earlier line will not come, so the count starts at zero and all known ids
    // are subscribed afresh. This is sent even for an empty list, so onPresenceKnown can still
    // follow.
    _awaitedPresences = 0;
    _unsubscribed.clear();
    for (const auto& [id, callback] : _friends) _unsubscribed.push_back(id);
    Subscribe();
    for (const chat::Message& message : std::exchange(_unsent, {})) Say(message);
    _heartbeat = _networkManager->StartRoutine(Heartbeat());
    if (!std::exchange(_wasInitCalled, true))
        _announcing = _networkManager->StartRoutine(AnnounceReady());
    else if (FriendsManager* friends = FriendsManager::Instance())
        friends->ReloadOtherFriends();  // nothing was kept for him while he was away
}

Routine ZelmotChatFriendsClient::Heartbeat() {
    // Starts with online and switches every 15 seconds: online at 0, away at 15, online at 30.
    // OnStatuses counts both as online, since only chat::offline means gone.
    for (bool isAway = false;; isAway = !isAway) {
        Say({.op = Op::SetStatus, .status = isAway ? chat::away : chat::online});
        co_await RealSeconds{heartbeatTime};
    }
}

Routine ZelmotChatFriendsClient::AnnounceReady() {
    // Disconnect doesn't stop this routine, so the event still comes if the line is lost within
    // the delay.
    co_await RealSeconds{readyDelay};
    onInitializedAndConnect();
}

void ZelmotChatFriendsClient::Say(const chat::Message& message) { _line->Send(chat::Write(message)); }

// ---- Presence

void ZelmotChatFriendsClient::AddFriend(const std::string& playFabId, StatusCallback callback) {
    // Works without a line as well, for OnConnected subscribes to the ids in _friends. A second
    // call for an id replaces its callback.
    _friends[playFabId] = std::move(callback);
    _unsubscribed.push_back(playFabId);
}

void ZelmotChatFriendsClient::Subscribe() {
    Say({.op = Op::Subscribe, .ids = std::exchange(_unsubscribed, {})});
    ++_awaitedPresences;
}

bool ZelmotChatFriendsClient::KnowsPresence() const {
    // The statuses are complete when no answer is awaited and no added friend is still
    // unsubscribed.
    return _isWelcome && _awaitedPresences <= 0 && _unsubscribed.empty();
}

void ZelmotChatFriendsClient::OnStatuses(const std::map<std::string, int>& statuses) {
    for (const auto& [id, status] : statuses) {
        const bool isOnline = status != chat::offline;
        if (isOnline)
            _onlineUsers.insert(id);
        else
            _onlineUsers.erase(id);
        if (auto known = _friends.find(id); known != _friends.end())
            known->second(id, isOnline ? FriendStatus::Online : FriendStatus::Offline);
    }
}

// ---- Sending

bool ZelmotChatFriendsClient::Send(const std::string& to, chat::Body body) {
    if (_isWelcome) Say({.op = Op::Send, .to = to, .body = std::move(body)});
    // True means handed to the line, not that the friend has received it.
    return _isWelcome;
}

// The books have it already, and he reads them anew only after a loss of his own line.
bool ZelmotChatFriendsClient::SendAboutFriendship(const std::string& to, chat::Body body) {
    // Copied, because the body is moved into Send next. The result is then false although the
    // message is kept for the next welcome.
    if (!_isWelcome) _unsent.push_back({.op = Op::Send, .to = to, .body = body});
    return Send(to, std::move(body));
}

bool ZelmotChatFriendsClient::SendWord(const std::string& to, chat::Body body) {
    // Taken before the body is moved. The word is given only after a send, but before the copy of
    // an own accept can be read, which OnAccept holds against it.
    const std::string arenaId = body.texts.at(Key::ArenaId);
    if (!_onlineUsers.contains(to) || !Send(to, std::move(body))) return false;
    Engagement::Instance()->GiveWord(to, arenaId);
    return true;
}

bool ZelmotChatFriendsClient::ChallangeFriend(const std::string& playerId, const std::string& arenaId) {
    return SendWord(playerId, {FriendEvent::Challenge, {{Key::ArenaId, arenaId}}});
}

bool ZelmotChatFriendsClient::ResponseToChalange(const std::string& playerId, const std::string& arenaId,
                                                 bool isDirect) {
    // A direct answer names the room at once; the other kind gives a word and leaves the accept to
    // the friend.
    return isDirect ? AcceptChalange(playerId, arenaId)
                    : SendWord(playerId, {FriendEvent::ChallengeResponse, {{Key::ArenaId, arenaId}}});
}

bool ZelmotChatFriendsClient::AcceptChalange(const std::string& playerId, const std::string& arenaId) {
    // PlayerA is the friend who is answered and PlayerB the one who accepts, and OnAccept checks
    // both. The room is new for each accept.
    return SendWord(playerId, {FriendEvent::ChallengeAccept,
                               {{Key::RoomName, ToText(Guid::New())},
                                {Key::ArenaId, arenaId},
                                {Key::PlayerA, playerId},
                                {Key::PlayerB, _localPlayer->PlayFabId}}});
}

void ZelmotChatFriendsClient::CantPlayRightNow(const std::string& playerId) {
    Engagement::Instance()->TakeWordBack(playerId);  // a yes of his no longer counts
    Send(playerId, {FriendEvent::CantPlayRightNow});
}

bool ZelmotChatFriendsClient::SendFriendInvite(const ShortUserInfo& info) {
    if (!_localPlayer) return false;
    const ShortUserInfo own = _localPlayer->ToShortUserInfo();
    return SendAboutFriendship(
        info.Id, {FriendEvent::FriendInvite, {{Key::Name, own.DisplayName}, {Key::Avatar, own.AvatarId}}});
}

bool ZelmotChatFriendsClient::SendFriendInviteResponse(const std::string& friendId, bool accept) {
    return SendAboutFriendship(friendId,
                               {accept ? FriendEvent::FriendInviteAccept : FriendEvent::FriendInviteReject});
}

bool ZelmotChatFriendsClient::SendDeleteFriend(const std::string& id) {
    return SendAboutFriendship(id, {FriendEvent::DeleteFriend});
}

// ---- Receiving. A body that was read has all keys of its type.

ShortUserInfo ZelmotChatFriendsClient::GetShortUserInfo(const std::string& id,
                                                        const std::map<chat::Key, std::string>& table) {
    return {.Id = id, .DisplayName = table.at(Key::Name), .AvatarId = table.at(Key::Avatar)};
}

void ZelmotChatFriendsClient::OnPrivateMessage(const std::string& sender, const chat::Body& body) {
    LogInfo("[Chat] Message ", int(body.type), " from ", sender);
    FriendsManager* friends = FriendsManager::Instance();
    if (!friends) return;
    if (sender == _localPlayer->PlayFabId) {  // the copy of what he has sent
        if (body.type == FriendEvent::ChallengeAccept) OnWordAboutDuel(sender, body);
        return;
    }
    switch (body.type) {
        case FriendEvent::FriendInvite:
            return friends->OnReceivedInviteMessage(GetShortUserInfo(sender, body.texts));
        case FriendEvent::FriendInviteAccept: return friends->OnAcceptInviteMessage(sender);
        case FriendEvent::FriendInviteReject: return friends->OnCancelInviteMessage(sender);
        case FriendEvent::DeleteFriend: return friends->OnDeletedByFriend(sender);
        default:
            // Words about duels count from friends alone, so they wait until the sender can be
            // looked up. The callback may run later, hence the copies and the check of self.
            friends->OnceKnown(sender, [self = Ref(this), sender, body] {
                if (self && FriendsManager::Instance()->GetFriendById(sender))
                    self->OnWordAboutDuel(sender, body);
            });
    }
}

void ZelmotChatFriendsClient::OnWordAboutDuel(const std::string& sender, const chat::Body& body) {
    const std::string arenaId = body.texts.contains(Key::ArenaId) ? body.texts.at(Key::ArenaId) : "";
    if (body.texts.contains(Key::ArenaId) && !VisibleArena(arenaId)) return;
    switch (body.type) {
        case FriendEvent::Challenge: {
            onChallengeReceived(sender, arenaId);
            auto challenge = std::make_shared<ChallengeReceivedPopUpData>(sender, arenaId);
            challenge->IsDirect = true;
            return UIArenaChallengePopUp::ShowPopup(challenge, true, false);
        }
        case FriendEvent::ChallengeResponse: {
            // With an answer at 50 seconds, a word given at 0 lasts until 110 instead of 60.
            Engagement::Instance()->RenewWord(sender);
            onChallengeResponseReceived(sender, arenaId);
            auto response = std::make_shared<ChallengeAcceptedPopUpData>(sender, arenaId);
            // With the last success at 100 seconds, a response up to and including 115 is declined
            // through OnCancelClick.
            if (Time::SinceStart() - ChallengeAcceptedPopUpData::LastAcceptedWithSuccess <= pauseAfterAccept)
                return response->OnCancelClick();
            return UIArenaChallengePopUp::ShowPopup(response, true, false);
        }
        case FriendEvent::ChallengeAccept: return OnAccept(sender, body);
        case FriendEvent::CantPlayRightNow:
            Engagement::Instance()->TakeWordBack(sender);
            return ChallengeStarter::Instance()->OnRefused(sender);
        default: return;
    }
}

// The copy of an own accept is held against the player's word like that of a friend. The chat passes one
// message at a time, to both. So when both have accepted, both follow the first, and are together by the
// second.
void ZelmotChatFriendsClient::OnAccept(const std::string& sender, const chat::Body& body) {
    const std::string &ownId = _localPlayer->PlayFabId, &room = body.texts.at(Key::RoomName),
                      &arenaId = body.texts.at(Key::ArenaId);
    const bool isOwn = sender == ownId;
    const std::string& opponentId = isOwn ? body.texts.at(Key::PlayerA) : sender;
    // If player 7 accepts player 3, PlayerA is 3 and PlayerB is 7. Player 7 reads his own copy,
    // with 3 as the opponent; player 3 reads it with 7 as the sender and finds himself as PlayerA.
    const bool isWellFormed = body.texts.at(Key::PlayerB) == sender && IsGuid(room) &&
                              (isOwn || body.texts.at(Key::PlayerA) == ownId);
    std::shared_ptr<UIFriendItem> opponent = FriendsManager::Instance()->GetFriendById(opponentId);
    // The word must be for the same friend and arena and not yet expired. A friend's accept that
    // fails here is answered with CantPlayRightNow, unless the duel is already with him; an own
    // one ends quietly.
    if (isWellFormed && opponent && Engagement::Instance()->HasWord(opponentId, arenaId))
        return ChallengeStarter::Instance()->Begin(room, *opponent, arenaId);
    // He has been told when the player took his own yes back.
    if (!isOwn && !Engagement::IsWith(opponentId)) CantPlayRightNow(opponentId);
}
