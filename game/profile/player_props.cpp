#include "profile/player_props.h"
#include "profile/base_item.h"

void PlayerProps::SetBall(const BallItem& ball) {
    BallId = ball.ItemId();
    BallCount += ball.InitialCount();
}

void PlayerProps::SetAvatar(const AvatarItem& avatar, int level) {
    AvatarId = avatar.ItemId();
    AvatarLevel = level >= 0 ? level : avatar.Level;
    Health = avatar.HealthAt(AvatarLevel);
    Luck = avatar.LuckAt(AvatarLevel);
    SkillId = avatar.SkillId();
    BallCount += avatar.BonusBallsAt(AvatarLevel);
}
