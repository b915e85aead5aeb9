#pragma once
#include <memory>
#include <optional>
#include <string>
#include "engine/app/time.h"

class Arena;
class UIFriendItem;

// The challenges and notices that wait in the PopUpQueue: each knows its words and what its buttons do.
namespace Challenges {

std::shared_ptr<const Arena> VisibleArena(const std::string& arenaId);  // none when it is unknown or hidden
void TellHeCantPlay(const std::string& playerId);

class PopUpData : public std::enable_shared_from_this<PopUpData> {
public:
    // The lower, the sooner it is shown. Important is no kind, only a place in the queue.
    enum class Type {
        Important = -2,
        CantPlay,
        ChallengeAccepted,
        ChallengeReceived,
        FriendInvite,
        FriendInviteAccept,
        FriendInviteReject,
        PreviouslyChallenged,
        WrongVersion,
        FriendOnline,
        FriendRecentlyOnline
    };
    using Caption = std::optional<std::string>;  // none: it has no such button

    std::string PlayerId, ArenaId;
    std::string OverrideName;
    std::string Version;  // of the other player's game, if it is known

    explicit PopUpData(std::string playerId, std::string arenaId = {})
        : PlayerId(std::move(playerId)), ArenaId(std::move(arenaId)) {}
    virtual ~PopUpData() = default;

    virtual Type PopUpType() const = 0;
    virtual std::string Text() const = 0;  // markup
    virtual Caption OKText() const { return {}; }
    virtual Caption CancelText() const;  // "Close"
    virtual bool CancelOnTimeOut() const { return true; }
    virtual void OnAcceptClick() {}
    virtual void OnCancelClick() {}
    virtual bool Validate() { return true; }  // just before it is shown; it may queue another in its place

    std::string PlayerName() const;
    std::shared_ptr<UIFriendItem> UiFriendItem() const;  // none for one who is no friend
    bool IsAboutFriendship() const;                      // and not about a duel

protected:
    std::string Say(const char* key, const std::string& second = {}) const;  // {0} is his name
    void Decline() const;
    // Tells why the player can't enter the arena, and declines then. While his own line is down, nobody knows
    // whether his friend can play: he is asked again when it is back.
    bool CheckEntry();
};

// One whose button leads to the choice of an arena. It has that button only where there is such a menu.
class OffersChallenge : public PopUpData {
public:
    using PopUpData::PopUpData;
    Caption OKText() const override;
    void OnAcceptClick() override;
};

class CantPlayPopUpData : public PopUpData {
public:
    using PopUpData::PopUpData;
    Type PopUpType() const override { return Type::CantPlay; }
    std::string Text() const override { return Say("CHALLENGE_CANT_PLAY"); }
};

// He has said yes to a challenge that had to wait for him.
class ChallengeAcceptedPopUpData : public PopUpData {
public:
    static inline double LastAcceptedWithSuccess = 0;  // seconds since the start

    using PopUpData::PopUpData;
    Type PopUpType() const override { return Type::ChallengeAccepted; }
    std::string Text() const override { return Say("CHALLENGE_ACCEPTED"); }
    Caption OKText() const override;
    Caption CancelText() const override;
    void OnAcceptClick() override;
    void OnCancelClick() override { Decline(); }
};

class ChallengeReceivedPopUpData : public PopUpData {
public:
    bool IsDirect = false;  // it came over the chat, and not from the backend

    using PopUpData::PopUpData;
    Type PopUpType() const override { return Type::ChallengeReceived; }
    std::string Text() const override;
    Caption OKText() const override;
    Caption CancelText() const override;
    void OnAcceptClick() override;
    void OnCancelClick() override { Decline(); }
    bool Validate() override;

private:
    double _cameAt = Time::SinceStart();
};

class FriendInvitePopUpData : public PopUpData {
public:
    using PopUpData::PopUpData;
    Type PopUpType() const override { return Type::FriendInvite; }
    std::string Text() const override { return Say("FRIENDS_WANTS_TO_ADD"); }
    Caption OKText() const override;
    Caption CancelText() const override;
    bool CancelOnTimeOut() const override { return false; }
    void OnAcceptClick() override;
    void OnCancelClick() override;
    bool Validate() override;
};

class FriendInviteAcceptPopUpData : public PopUpData {
public:
    using PopUpData::PopUpData;
    Type PopUpType() const override { return Type::FriendInviteAccept; }
    std::string Text() const override { return Say("FRIENDS_INVITATION_ACCEPTED"); }
    Caption OKText() const override;
    Caption CancelText() const override { return {}; }
    bool CancelOnTimeOut() const override { return false; }
};

class FriendInviteRejectPopUpData : public PopUpData {
public:
    using PopUpData::PopUpData;
    Type PopUpType() const override { return Type::FriendInviteReject; }
    std::string Text() const override { return Say("FRIENDS_INVITATION_REJECTED"); }
    bool CancelOnTimeOut() const override { return false; }
};

class FriendDeletePopUpData : public FriendInviteRejectPopUpData {
public:
    using FriendInviteRejectPopUpData::FriendInviteRejectPopUpData;
    std::string Text() const override { return Say("FRIENDS_DELETED_MESSAGE"); }
};

class PreviouslyChallengedPopUpData : public OffersChallenge {
public:
    using OffersChallenge::OffersChallenge;
    Type PopUpType() const override { return Type::PreviouslyChallenged; }
    std::string Text() const override { return Say("CHALLENGE_RECEIVED_BUT_OFFLINE"); }
    void OnCancelClick() override { Decline(); }
};

class WrongVersionChallenge : public PopUpData {
public:
    WrongVersionChallenge(std::string playerId, bool isLocalOlder)
        : PopUpData(std::move(playerId)), _isLocalOlder(isLocalOlder) {}
    Type PopUpType() const override { return Type::WrongVersion; }
    std::string Text() const override { return Say("CHALLENGE_WRONG_VERSION"); }
    Caption OKText() const override;
    Caption CancelText() const override { return _isLocalOlder ? Caption{} : PopUpData::CancelText(); }
    void OnAcceptClick() override;

private:
    bool _isLocalOlder;
};

class FiendOnlinePopUpData : public OffersChallenge {
public:
    using OffersChallenge::OffersChallenge;
    Type PopUpType() const override { return Type::FriendOnline; }
    std::string Text() const override { return Say("CHALLENGE_ONLINE"); }
    bool Validate() override;
};

class FiendRecentlyOnlinePopUpData : public OffersChallenge {
public:
    using OffersChallenge::OffersChallenge;
    Type PopUpType() const override { return Type::FriendRecentlyOnline; }
    std::string Text() const override { return Say("CHALLENGE_RECENTLY_ONLINE"); }
    bool Validate() override;
};

std::string ToText(PopUpData::Type type);

}  // namespace Challenges
