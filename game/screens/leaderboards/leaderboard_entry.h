/*
 * Wraps one entry of a leaderboard answer for display and for binding by name. The entry is copied
 * in and is not changed afterwards, so a new answer needs new objects.
 */
#pragma once
#include "base/math/vector.h"
#include "protocol/functions/leaderboards.h"
#include "ui/binding/observable_object.h"

struct Sprite;

// One player's place on a board.
class QVLeaderboardEntry : public ObservableObject {
public:
    QVLeaderboardEntry(LeaderboardEntry entry, const std::string& localPlayerId);

    // The stored position starts at zero and the displayed place at one: position 0 is place 1.
    // Code that looks for gaps or repeats in a list compares these places.
    int Position() const { return _entry.Position + 1; }
    int Coins() const { return _entry.StatValue; }
    std::string StatValue() const { return std::to_string(Coins()); }
    std::string PlayFabId() const { return _entry.PlayFabId; }
    std::string DisplayName() const;  // written by another player
    const Sprite* Picture() const;    // none without a person
    const std::string& AvatarId() const { return _entry.AvatarId; }
    bool IsLocalPlayer() const { return _isLocalPlayer; }

    bool ShowDistintion() const;
    Color DistinctionColor() const;
    Color BackgroundColor() const;
    // Spare from here on: no caller in the game yet.
    const std::optional<LinkedPerson>& FacebookAccountModel() const { return _entry.Person; }

private:
    // Must stay declared before _isLocalPlayer: the constructor moves its argument in here and
    // then compares the id from this member.
    LeaderboardEntry _entry;
    bool _isLocalPlayer;

    BOOST_DESCRIBE_CLASS(QVLeaderboardEntry, (ObservableObject),
                         (Position, StatValue, PlayFabId, DisplayName, Picture, ShowDistintion,
                          DistinctionColor, BackgroundColor),
                         (), ())
};
