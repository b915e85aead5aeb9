#pragma once
#include <memory>
#include <optional>
#include <string>
#include "engine/app/per_run.h"
#include "engine/app/time.h"

class Arena;
class UIFriendItem;
class ZelmotChatFriendsClient;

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
        FriendRecentlyOnline,
        AwaitedAnswer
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
    virtual std::optional<float> TimeLeft() const { return {}; }  // seconds; none: as long as others
    virtual void OnAcceptClick() {}
    virtual void OnCancelClick() {}
    virtual bool Validate() { return true; }  // just before it is shown; it may queue another in its place
    virtual void PutOff() {}                  // a duel comes first: whoever waits for an answer is told

    std::string PlayerName() const;
    std::shared_ptr<UIFriendItem> UiFriendItem() const;  // none for one who is no friend
    bool IsAboutFriendship() const;                      // and not about a duel

protected:
    std::string Say(const char* key, const std::string& second = {}) const;  // {0} is his name
    void Decline() const;
    double Age() const { return Time::SinceStart() - _cameAt; }  // seconds

private:
    double _cameAt = Time::SinceStart();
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
    bool Validate() override;
};

// A friend would play, in that arena, and would go there at once. If he has waited too long, he is asked in
// turn.
class DuelOffer : public PopUpData {
public:
    using PopUpData::PopUpData;
    Caption OKText() const override;  // none for a player who can't play there
    void OnAcceptClick() override;
    void OnCancelClick() override;
    void PutOff() override;

protected:
    std::string Terms() const;  // the fee, the ball, and what the player lacks, or leaves for it
    virtual Caption Yes() const = 0;
    virtual bool Accept(ZelmotChatFriendsClient& channel, bool isAwaited) = 0;  // false when nothing was sent
    virtual bool IsAwaited() const { return !_isPutOff && Age() <= directAnswerTime; }

private:
    // The challenger holds to his word for a minute.
    static constexpr double directAnswerTime = 45;  // seconds
    bool _isPutOff = false;

    // Tells why the player can't enter the arena, and declines then. While his own line is down, nobody knows
    // whether his friend can play: he is asked again when it is back.
    bool CheckEntry();
};

// He has said yes to a challenge that had to wait for him.
class ChallengeAcceptedPopUpData : public DuelOffer {
public:
    static inline PerRun<double> LastAcceptedWithSuccess = 0;  // seconds since the start

    using DuelOffer::DuelOffer;
    Type PopUpType() const override { return Type::ChallengeAccepted; }
    std::string Text() const override { return Say("CHALLENGE_ACCEPTED") + Terms(); }
    Caption CancelText() const override;

protected:
    Caption Yes() const override;
    bool Accept(ZelmotChatFriendsClient& channel, bool isAwaited) override;
};

class ChallengeReceivedPopUpData : public DuelOffer {
public:
    bool IsDirect = false;  // it came over the chat, and not from the backend

    using DuelOffer::DuelOffer;
    Type PopUpType() const override { return Type::ChallengeReceived; }
    std::string Text() const override;
    Caption CancelText() const override;
    bool Validate() override;

protected:
    Caption Yes() const override;
    bool Accept(ZelmotChatFriendsClient& channel, bool isAwaited) override;
    bool IsAwaited() const override { return IsDirect && DuelOffer::IsAwaited(); }
};

// The player's yes came late, so the friend is asked whether he can still play. The notice stands as long as
// the player's word to him.
class AwaitedAnswerPopUpData : public PopUpData {
public:
    using PopUpData::PopUpData;
    Type PopUpType() const override { return Type::AwaitedAnswer; }
    std::string Text() const override { return Say("CHALLENGE_AWAITED"); }
    Caption CancelText() const override;
    bool CancelOnTimeOut() const override { return false; }
    std::optional<float> TimeLeft() const override;
    void OnCancelClick() override;
    bool Validate() override { return TimeLeft() > 0; }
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
