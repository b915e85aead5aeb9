/*
 * Finds an opponent for a duel and keeps the connection to the room. Connect starts the search; it
 * ends with a person in OnPlayerJoinedRoom, with a bot in TakeBot, or, when an awaited friend
 * stays away, in the main menu. Update serves the client, whose events drive the search on, while
 * the Search routine counts the time. The handlers look at _isSearching to tell whether an event
 * still concerns the search. Listeners get the same shared PVPGameInfo at the start and at the
 * end, with the opponent filled in between.
 */
#include "pvp/network_game_controller.h"
#include <algorithm>
#include "backend/backend_client.h"
#include "backend/untold.h"
#include "base/random.h"
#include "base/register.h"
#include "config/init_data.h"
#include "config/resources_manager.h"
#include "core/game_state_manager.h"
#include "core/sound/play_sound.h"
#include "core/sound/sound_manager.h"
#include "engine/app/time.h"
#include "engine/scenes/scene.h"
#include "match/gameplay_controller.h"
#include "profile/items/base_item_set.h"
#include "profile/tutorial_controller.h"
#include "profile/user_profile.h"
#include "protocol/functions/login.h"
#include "pvp/room/zelmot_game_client.h"
#include "social/friend_item.h"

namespace {
constexpr int tokenRequests = 3;
constexpr size_t longestText = 256;  // bytes; the backend refuses a duel against one with longer ones
constexpr int mostTrophies = 1'000'000'000;
constexpr const char* tutorialAvatar = "wolvane";

// Holds what the other player says of himself against the own item set: the skill must belong to
// the avatar, and level, health, balls and trophies must lie within what that avatar allows.
// Health may be below the full value, but not zero.
bool IsPossible(const PlayerProps& props, const BaseItemSet& items) {
    // The cast also gives null when the id belongs to an item that is no avatar.
    auto* avatar = dynamic_cast<AvatarItem*>(items.Find(props.AvatarId));
    if (!avatar || props.SkillId != avatar->SkillId()) return false;
    if (props.AvatarLevel < 0 || props.AvatarLevel > avatar->MaxLevel()) return false;
    int mostBalls = 0;
    // The largest InitialCount among all balls sets the bound, whichever ball the player names. If
    // it is 3 and the avatar adds 2 at this level, 5 balls pass and 6 are refused.
    for (const BallItem* ball : items.Balls) mostBalls = std::max(mostBalls, ball->InitialCount());
    return props.Health > 0 && props.Health <= avatar->HealthAt(props.AvatarLevel) && props.BallCount > 0 &&
           props.BallCount <= mostBalls + avatar->BonusBallsAt(props.AvatarLevel) && props.Trophies >= 0 &&
           props.Trophies <= mostTrophies &&
           std::max({props.Name.size(), props.PlayfabId.size(), props.BallId.size(),
                     props.ABTestGroupName.size()}) <= longestText;
}
}  // namespace

StartMatchConfig::StartMatchConfig(std::string roomName, const UIFriendItem& opponent, std::string arenaId)
    : RoomName(std::move(roomName)), ArenaId(std::move(arenaId)) {
    RemotePlayer.PlayfabId = opponent.PlayFabId;
    RemotePlayer.Name = opponent.FirstName();
    RemotePlayer.Trophies = opponent.RankingPoints();
}

bool NetworkGameController::IsChallengeMatch() {
    auto* current = Scenes::FindFirst<NetworkGameController>();
    return current && current->StartMatchConfig;
}

void NetworkGameController::Update() {
    if (std::shared_ptr client = _client) client->Service();  // a copy: a handler may end it
}

void NetworkGameController::OnDestroy() {
    // Disconnect leaves isRotated as it is, so the flag outlasts the connection and falls only
    // here. Without a person found it was not set by this object, and stays untouched.
    Disconnect();
    if (_localPlayerType != PlayerType::None) MatchMode::isRotated = false;
}

bool NetworkGameController::IsOpponentMissing() const {
    return _localPlayerType != PlayerType::None && !(_client && _client->GameCanStart());
}

UserProfile* NetworkGameController::LoggedInProfile() const {
    return UserProfile::IsLoggedIn ? _userProfile.Get() : nullptr;
}

void NetworkGameController::Connect() {
    // The missing info marks the first call. If the search took the bot at once, there is no
    // client and so no login. While a token is being fetched a second login is held back, or two
    // chains of requests would run side by side.
    if (!_pvpGameInfo) BeginSearch();
    if (_client && !_isFetchingToken) LogIn(tokenRequests);
}

void NetworkGameController::Disconnect() {
    // The flag falls before anything else, but its old value is still needed to stop the sound and
    // to close a friend's room.
    const bool wasSearching = std::exchange(_isSearching, false);
    if (wasSearching && SoundManager::Instance()) SoundManager::Instance()->StopLoop();
    StopRoutines();
    if (_localPlayerType != PlayerType::None) MatchMode::isOnline = false;
    // The member is emptied and the handlers are removed before the client hangs up, so that this
    // intended end isn't reported as onConnectionLost.
    if (std::shared_ptr client = std::exchange(_client, nullptr)) {
        client->ClearEvents();
        if (wasSearching && StartMatchConfig) client->CloseRoom();  // a friend who comes later need not wait
        client->Disconnect();
    }
}

void NetworkGameController::BeginSearch() {
    _pvpGameInfo = std::make_shared<PVPGameInfo>();
    // The arena must be set before RefreshProps, which reads its tier.
    _pvpGameInfo->Arena = _arenaSet->SelectedArena();
    RefreshProps();
    if (StartMatchConfig) _pvpGameInfo->RemotePlayer = StartMatchConfig->RemotePlayer;
    // Raised before the bot may be taken, so that listeners hear of the start before the end even
    // when both happen within this call.
    onSearchForGameStarted(_pvpGameInfo);
    if (GameplayController::Tutorial() || !LoggedInProfile()) return TakeBot();
    InitializeClient();
    _isSearching = true;
    PlaySound(SoundId::menu_matchmaking_start);
    StartRoutine(Search());
}

void NetworkGameController::InitializeClient() {
    _client = std::make_shared<ZelmotGameClient>(this, *_pvpGameInfo->Arena, _pvpGameInfo->LocalPlayer,
                                                 _initData->MatchMaking.MatchMakingRules,
                                                 _initData->GameConfigs.MatchMakingSession);
    if (StartMatchConfig) _client->cachedRoomName = StartMatchConfig->RoomName;
    _client->On(rooms::playerJoined).Add(this, [this](const rooms::Message&) { OnPlayerJoinedRoom(); });
    _client->On(rooms::playerLeft).Add(this, [](const rooms::Message&) { onSecondPlayerQuit(); });
    _client->onDisconnect.Add(this, [this](RoomClient::Status) {
        onConnectionLost();
        // Only a challenge reconnects here. A search among strangers runs on until its time is
        // over, and then takes the bot.
        if (_isSearching && StartMatchConfig) _client->TryToReconnect();  // the friend may wait there
    });
    _client->onRoomClosed.Add(this, [this] {
        // Once the opponent is found, a closed room no longer counts as a failed search.
        if (_isSearching) OnNobodyFound();
    });
}

// With a token it connects; without one it asks the backend and calls itself again with one
// request less. Beginning with 3, failures lead to 2, 1 and 0, where it gives up without a word
// and leaves the end to the time limit of the search.
void NetworkGameController::LogIn(int requestsLeft) {
    Ref<UserProfile> profile = LoggedInProfile();
    if (!_client || !profile) return;
    if (!profile->Token.empty()) {
        LogInfo("JoinMasterServer");
        return _client->Connect(profile->PlayFabId, profile->Token);
    }
    if (requestsLeft == 0) return;
    _isFetchingToken = true;
    // The answer may come when this object is gone, so it holds a Ref and tests it. The flag must
    // fall on success and on failure alike, because Connect does not log in while it is set.
    auto goOn = [self = Ref(this), requestsLeft] {
        if (!self) return;
        self->_isFetchingToken = false;
        self->LogIn(requestsLeft - 1);
    };
    BackendClient::Call(
        direct::GetRoomToken{},
        [profile, goOn](const direct::GetRoomToken::Response& answer) {
            if (profile) profile->Token = answer.Token;
            goOn();
        },
        [goOn](const BackendError& error) {
            LogError("The token for rooms was not issued: ", error.Message);
            goOn();
        });
}

// An empty token makes the next LogIn ask the backend for a new one instead of offering the old
// one again.
void NetworkGameController::ForgetToken() {
    if (UserProfile* profile = LoggedInProfile()) profile->Token.clear();
}

// A slow login takes nothing from the time of the search.
void NetworkGameController::WaitForGame() { _searchedTime = 0; }

// Whatever fails on the way to a room, it ends as if nobody had come. But an outdated game begins no duel:
// its player reads all anew in the menu.
Routine NetworkGameController::Search() {
    const GameConfig& config = _initData->GameConfigs;
    // With an MMTime of 10 and an MMExtraTime of 20, a stranger is awaited for 10 seconds and a
    // friend for 30.
    const float limit = config.MMTime + (StartMatchConfig ? config.MMExtraTime : 0);
    // The time is a member and not a local variable, so that WaitForGame can set it back to 0
    // while this loop runs.
    for (_searchedTime = 0; _searchedTime < limit; _searchedTime += Time::UnscaledDelta()) {
        co_await NextFrame{};
        // If the game state is just changing, the way to the menu is put off to a later frame, and
        // the search goes on until then.
        if (!BackendClient::IsOutdated() || GameStateManager::IsChanging()) continue;
        Disconnect();
        Untold::Note({"DUEL_INTERRUPTED"});
        co_return GameStateManager::GoToState(GameStateType::MainMenu);
    }
    OnNobodyFound();
}

void NetworkGameController::OnPlayerJoinedRoom() {
    // A join after the search has ended, such as that of an opponent who returns to a running
    // duel, must not begin the duel anew.
    if (!_isSearching || !_client->GameCanStart()) return;
    if (!ReadOpponent()) return OnNobodyFound();
    _isSearching = false;
    // Ends the Search routine. Otherwise its limit would still be reached, and OnNobodyFound would
    // throw away the duel that was found.
    StopRoutines();
    LogInfo("Room jonied ID: ", _client->cachedRoomName);
    // The room's master takes the bottom and the other player the top, so each client works out
    // its own seat without asking. Side and mode are set before onSearchForGameCompleted, whose
    // listeners may read them.
    _localPlayerType = _client->IsMasterClient() ? PlayerType::Bottom : PlayerType::Top;
    MatchMode::isOnline = true;
    MatchMode::isRotated = _localPlayerType == PlayerType::Top;
    _client->HideRoom();
    onSearchForGameCompleted(_pvpGameInfo);
}

// The line is cut first, so that nobody can still join once the bot is taken or the menu is on its
// way.
void NetworkGameController::OnNobodyFound() {
    Disconnect();
    if (StartMatchConfig) {
        LogInfo("Could not connect to challenge match");
        GameStateManager::GoToState(GameStateType::MainMenu);
        return onFriendMissed(StartMatchConfig->RemotePlayer.PlayfabId);
    }
    LogInfo("OnOnlineGameNotFound");
    TakeBot();
}

bool NetworkGameController::StopWaitingFor(const std::string& playfabId) {
    if (!_isSearching || !StartMatchConfig || StartMatchConfig->RemotePlayer.PlayfabId != playfabId)
        return false;
    // Takes the same way out as a search whose time is up, so onFriendMissed is raised here too.
    OnNobodyFound();
    return true;
}

bool NetworkGameController::ReadOpponent() {
    std::optional<PlayerProps> props = _client->OpponentProps();
    if (!props || !IsPossible(*props, *_items)) {
        LogWarning("What the other player says of himself was refused");
        return false;
    }
    props->PlayfabId = _client->OtherPlayer()->username;  // whom the books name may invite the player
    _pvpGameInfo->RemotePlayer = *props;
    return true;
}

void NetworkGameController::RefreshProps() {
    PlayerProps& player = _pvpGameInfo->LocalPlayer;
    if (UserProfile* profile = LoggedInProfile())
        return player.Refresh(*profile, _pvpGameInfo->Arena->Tier());
    // A guest is set up once, and his name marks that as done. Later calls leave his ball and
    // avatar alone.
    if (!player.Name.empty()) return;
    player.Name = "You";  // nobody is logged in
    player.SetBall(*_items->Balls.front());
    player.SetAvatar(*_items->Avatars.front());
}

void NetworkGameController::TakeBot() {
    PlayerProps bot;
    // The bot gets about as many trophies as the player, but never a negative number: with 4
    // trophies and a draw of -7 it has 0.
    bot.Trophies = std::max(0, _pvpGameInfo->LocalPlayer.Trophies + SharedRandom::Range(-10, 10));
    bot.SetBall(*_items->Balls.front());
    bot.PlayfabId = BOT_ID;
    std::vector<AvatarItem*> avatars = _items->Avatars;
    if (GameplayController::Tutorial()) {
        // Just the tutorial's avatar remains in this copy of the list. If the item set lacks it,
        // the call of at below throws.
        std::erase_if(avatars, [](AvatarItem* avatar) { return avatar->AvatarId() != tutorialAvatar; });
        bot.Name = "Tutorial";
        bot.SetAvatar(*avatars.at(0), 0);
        TutorialController::CompleteTutorialStep(TutorialController::NewStep::opponent_select);
    } else {
        // The draw is among avatars that are enabled and droppable; at least one must be left, or
        // at throws.
        std::erase_if(avatars,
                      [](AvatarItem* avatar) { return !avatar->IsEnabled() || !avatar->Droppable(); });
        bot.Name = ResourcesManager::LoadBotName();
        bot.SetAvatar(*avatars.at(size_t(SharedRandom::Range(0, int(avatars.size())))),
                      SharedRandom::Range(0, 5));
    }
    // _localPlayerType stays None on this path, which is why IsOpponentMissing is false for a bot.
    _pvpGameInfo->BotGame = true;
    _pvpGameInfo->RemotePlayer = bot;
    onSearchForGameCompleted(_pvpGameInfo);
}

void NetworkGameController::OnCurrentUserInitialized(UserProfile* profile) { _userProfile = profile; }

REGISTER(NetworkGameController);
