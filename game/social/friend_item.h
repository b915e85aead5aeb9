#pragma once
#include <memory>
#include <string>
#include <vector>
#include "base/date_time.h"
#include "platform/social_network.h"
#include "ui/binding/element_colored_by_index.h"

class UserProfile;
struct FriendInfo;
struct GameLog;
struct ShortUserInfo;
struct Sprite;

enum class FriendStatus { Offline, Online };

// A friend, or a player who could become one, as lists and popups show him. Always make it shared.
class UIFriendItem : public ElementColoredByIndex, public std::enable_shared_from_this<UIFriendItem> {
public:
    // Asks for the choice of an arena in which to challenge him. Only the main menu listens.
    static inline Event<std::shared_ptr<UIFriendItem>> onChallengeClick;

    static constexpr Color OnlineStatusColor{38 / 255.f, 198 / 255.f, 0, 1},
        MiddleStatusColor{0, 108 / 255.f, 212 / 255.f, 1},
        OfflineStatusColor{70 / 255.f, 70 / 255.f, 70 / 255.f, 1};

    std::string PlayFabId;
    DateTime LastOnlineTime;  // UTC

    void Initialize(const FriendInfo& friendInfo, DateTime lastPlayerLogin);
    void Refresh(const FriendInfo& friendInfo);  // with his new name and figures
    void Initialize(const GameLog& gameLog);
    void Initialize(const std::string& playfabId, const std::string& name, const std::string& avatar,
                    int level);
    void FillFromUserInfo(const ShortUserInfo& userInfo);
    ShortUserInfo GetShortUserInfo() const;

    const std::string& Name() const { return _name; }  // both are written by another player
    const std::string& FirstName() const { return _firstName; }
    const Sprite* Picture() const;  // the default avatar when he has none
    bool IsPictureReady() const;    // else Picture has to draw it
    bool HasPicture() const { return !_personId.empty() || !_avatarId.empty(); }
    bool IsOnline() const { return _isOnline; }
    std::string TimeSinceLastOnlineTime() const;
    Color StatusColor() const;
    bool Installed() const { return _installed; }
    bool NotFacebook() const { return _notFacebook; }
    int Level() const { return _level == 0 ? 1 : _level; }
    int SoftCurrency() const { return _softCurrency; }  // -1 while it is unknown
    int TotalWinnings() const { return _totalWinnings; }
    bool TotalWinningsInitialized() const { return _totalWinningsInitialized; }
    int RankingPoints() const { return _rankingPoints; }
    bool Invited() const { return _invited; }
    void SetInvited(bool invited) { Set(_invited, invited, "Invited"); }
    bool ReceivedInvite() const { return _receivedInvite; }
    void SetReceivedInvite(bool received) { Set(_receivedInvite, received, "ReceivedInvite"); }
    bool HasDeclined() const { return _hasDeclined; }  // only a new duel allows another invitation
    void SetHasDeclined(bool declined) { Set(_hasDeclined, declined, "HasDeclined"); }
    bool CanChallenge() const { return _canChallenge; }
    void SetCanChallenge(bool can) { Set(_canChallenge, can, "CanChallenge"); }
    bool ChallengeButtonEnabled() const { return _challengeButtonEnabled; }  // whether he has one at all

    int CompareTo(const UIFriendItem& other) const;  // those online first, then by name whatever its case
    std::string ToString() const { return _isOnline ? _name + " ONLINE" : _name; }

    void OnChallengeClick() { onChallengeClick(shared_from_this()); }
    void OnInviteClick();
    void OnNonFBInviteClick();
    void OnNonFBAcceptClick();
    void OnNonFBCancelClick();
    // Spare from here on: no caller in the game yet.
    static std::shared_ptr<UIFriendItem> FromUserProfile(const UserProfile& profile);
    void SetSoftCurrency(int coins) { Set(_softCurrency, coins, "SC"); }
    void SetTotalWinningsInitialized(bool is) {
        Set(_totalWinningsInitialized, is, "TotalWinningsInitialized");
    }
    void SetChallengeButtonEnabled(bool is) { Set(_challengeButtonEnabled, is, "ChallengeButtonEnabled"); }
    void FBInviteCallback(const SocialNetwork::RequestResult& result);  // how an app request for him ended

private:
    std::string _name, _firstName;
    std::u32string _sortKey;
    std::string _avatarId, _personId;  // his picture is one of these
    int _level = 0, _softCurrency = -1, _totalWinnings = 0, _rankingPoints = 0;
    bool _isOnline = false, _installed = false, _notFacebook = false;
    bool _invited = false, _receivedInvite = false, _hasDeclined = false, _canChallenge = false;
    bool _challengeButtonEnabled = true, _totalWinningsInitialized = false, _wasOnlineAnnounced = false;

    void SetName(const std::string& name);
    void SetAvatar(const std::string& avatarId);
    void ShowChallengePopUp(DateTime lastPlayerLogin);
    void OnStatusChangeAction(FriendStatus status);

    BOOST_DESCRIBE_CLASS(UIFriendItem, (ElementColoredByIndex),
                         (PlayFabId, Name, FirstName, Picture, IsOnline, TimeSinceLastOnlineTime, StatusColor,
                          Installed, NotFacebook, Level, SoftCurrency, TotalWinnings,
                          TotalWinningsInitialized, RankingPoints, Invited, ReceivedInvite, HasDeclined,
                          CanChallenge, ChallengeButtonEnabled, OnChallengeClick, OnInviteClick,
                          OnNonFBInviteClick, OnNonFBAcceptClick, OnNonFBCancelClick),
                         (), ())
};

using FriendItems = std::vector<std::shared_ptr<UIFriendItem>>;
