#pragma once
#include <map>
#include <set>
#include "core/debug_console.h"
#include "engine/objects/routine.h"
#include "protocol/chat/chat_messages.h"
#include "social/friend_item.h"

class Line;
class NetworkManager;

// The game's end of the chat (server/chat/README.md): who is online, and what friends tell each other. It
// connects again by itself, or once a player who has gone to another machine taps here again. The
// NetworkManager owns it, and gives it frames and pauses.
class ZelmotChatFriendsClient : public Referable {
public:
    using StatusCallback = std::function<void(const std::string& id, FriendStatus)>;

    // Who, and in which arena.
    Event<const std::string&, const std::string&> onChallengeReceived, onChallengeResponseReceived;
    Event<> onInitializedAndConnect;  // once, a moment after the first connection
    Event<> onPresenceKnown;          // KnowsPresence has come true
    Event<> onTokenRefused;

    explicit ZelmotChatFriendsClient(NetworkManager* networkManager);
    ~ZelmotChatFriendsClient() override;

    void Init(UserProfile* current);  // he must have his token
    void Connect();                   // unless he has gone elsewhere
    void Disconnect();                // and stays away; all friends read as offline
    void Service();
    void OnPause(bool isPaused);
    bool KnowsPresence() const;  // of all friends, on this connection

    void AddFriend(const std::string& playFabId, StatusCallback callback);  // in place of his former one

    // False when nothing was sent. The first three are only sent to a friend who is online.
    bool ChallangeFriend(const std::string& playerId, const std::string& arenaId);
    bool ResponseToChalange(const std::string& playerId, const std::string& arenaId, bool isDirect);
    bool AcceptChalange(const std::string& playerId, const std::string& arenaId);
    void CantPlayRightNow(const std::string& playerId);
    // False when it has to wait until the line is back.
    bool SendFriendInvite(const ShortUserInfo& info);
    bool SendFriendInviteResponse(const std::string& friendId, bool accept);
    bool SendDeleteFriend(const std::string& id);

    std::string PrintChatStatus(const DebugConsole::Arguments& args) const;
    static ShortUserInfo GetShortUserInfo(const std::string& id,
                                          const std::map<chat::Key, std::string>& table);  // of an invitation
    // Spare from here on: no caller in the game yet.
    bool IsConnectedToLobby() const { return _isWelcome; }
    bool CantConnect() const { return _line && !_isWelcome; }  // it is trying

private:
    Ref<NetworkManager> _networkManager;
    Ref<UserProfile> _localPlayer;
    std::unique_ptr<Line> _line;
    std::map<std::string, StatusCallback> _friends;
    std::set<std::string> _onlineUsers;
    std::vector<std::string> _unsubscribed;  // asked for together, in the next frame
    std::vector<chat::Message> _unsent;      // about friendships
    int _awaitedPresences = 0;
    bool _isWelcome = false, _isPaused = false, _wasInitCalled = false;
    float _reconnectTime = 1, _rested = 0;  // seconds
    RoutineHandle _heartbeat, _reconnecting, _announcing;

    void LogIn(chat::Op op);
    void Say(const chat::Message& message);
    bool Send(const std::string& to, chat::Body body);
    bool SendAboutFriendship(const std::string& to, chat::Body body);
    bool SendWord(const std::string& to, chat::Body body);  // that he will play
    void Subscribe();
    void OnMessage(const chat::Message& message);
    void OnConnected();
    void OnStatuses(const std::map<std::string, int>& statuses);
    void OnPrivateMessage(const std::string& sender, const chat::Body& body);
    void OnWordAboutDuel(const std::string& sender, const chat::Body& body);
    void OnAccept(const std::string& sender, const chat::Body& body);
    void Refresh();
    Routine Heartbeat();
    Routine Reconnect();
    Routine AnnounceReady();
};
