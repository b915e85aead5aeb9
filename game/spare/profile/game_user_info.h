/*
 * Holds copies of a player's short data, so they don't depend on the object they were read from.
 * The constructors that take data all end in the one that copies a ShortUserInfo, so a new field
 * needs filling only there, and listing in the description.
 */
#pragma once
#include "profile/player_props.h"
#include "protocol/player/social.h"

// A player of a duel, in short.
struct GameUserInfo {
    std::string Id, DisplayName, AvatarId;
    int AvatarLevel = 0;
    std::string BallId;
    int Trophies = 0;

    GameUserInfo() = default;
    explicit GameUserInfo(const PlayerProps& props) : GameUserInfo(props.GetShortUserInfo()) {}
    explicit GameUserInfo(const ShortUserInfo& user)
        : Id(user.Id),
          DisplayName(user.DisplayName),
          AvatarId(user.AvatarId),
          AvatarLevel(user.AvatarLevel),
          BallId(user.BallId),
          Trophies(user.Trophies) {}

    BOOST_DESCRIBE_CLASS(GameUserInfo, (), (Id, DisplayName, AvatarId, AvatarLevel, BallId, Trophies), (), ())
};

struct EndGameShortUserInfo : GameUserInfo {
    int TrophiesEarned = 0;

    EndGameShortUserInfo() = default;
    // Trophies stays as the user brought it; the earned ones are kept apart, not added.
    EndGameShortUserInfo(const ShortUserInfo& user, int trophiesEarned)
        : GameUserInfo(user), TrophiesEarned(trophiesEarned) {}

    BOOST_DESCRIBE_CLASS(EndGameShortUserInfo, (GameUserInfo), (TrophiesEarned), (), ())
};
