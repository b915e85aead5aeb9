#pragma once
#include <optional>
#include <string>
#include "base/describe.h"

class AvatarItem;
class BallItem;
class UserProfile;
struct ShortUserInfo;
struct Sprite;

// A player as a match sees him: what his opponent and the rules need to know.
struct PlayerProps {
    static constexpr const char* key = "props";  // the player property that carries it in a room

    std::string Name;
    int AvatarLevel = 0;
    std::string AvatarId;
    std::string BallId;
    int BallCount = 0;      // balls of the first volley
    std::string PlayfabId;  // "BOT" for a bot
    std::string SkillId;
    int Health = 0;
    float Luck = 0;
    int Trophies = 0;
    std::string ABTestGroupName;
    bool isVip = false;
    const Sprite* Texture = nullptr;  // travels apart

    PlayerProps() = default;
    explicit PlayerProps(const UserProfile& profile) { Refresh(profile); }

    // With the avatar that he has selected, and the ball: in arenas of a tier, the one that he plays there.
    void Refresh(const UserProfile& profile, std::optional<int> arenaTier = {});
    ShortUserInfo GetShortUserInfo() const;  // never as a VIP

    // Both add to BallCount.
    void SetBall(const BallItem& ball);
    void SetAvatar(const AvatarItem& avatar, int level = -1);  // its own level unless given

    BOOST_DESCRIBE_CLASS(PlayerProps, (),
                         (Name, AvatarLevel, AvatarId, BallId, BallCount, PlayfabId, SkillId, Health, Luck,
                          Trophies, ABTestGroupName, isVip),
                         (), ())
};

// A player on the wire, with his picture.
struct PlayerPropsContainer {
    std::string texture;  // JPEG; empty when he has none
    PlayerProps props;
};
