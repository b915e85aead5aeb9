/*
 * Copies from a profile what a match needs to know of a player. Refresh resets BallCount, then
 * SetBall and SetAvatar each add their share to it, and the plain profile fields follow.
 */
#include "profile/player_props.h"
#include "profile/items/item_kinds.h"
#include "profile/user_profile.h"
#include "profile/user_profile_data.h"
#include "profile/user_profile_inventory.h"
#include "profile/user_profile_statistics.h"

void PlayerProps::Refresh(const UserProfile& profile, std::optional<int> arenaTier) {
    UserProfileInventory& inventory = *profile.Inventory;
    BallCount = 0;
    // Without a ball, BallId keeps its earlier value; the same holds for the avatar's fields
    // below.
    if (auto ball = arenaTier ? inventory.GetBallFor(*arenaTier) : inventory.GetCurrentlySelectedBall())
        SetBall(*ball);
    if (auto avatar = inventory.GetCurrentlySelectedAvatar()) SetAvatar(*avatar);
    Name = profile.DisplayName();
    PlayfabId = profile.PlayFabId;
    Trophies = profile.Statistics->Trophies();
    ABTestGroupName = profile.Data->ABTestGroupName;
    isVip = profile.Data->IsVip;
}

ShortUserInfo PlayerProps::GetShortUserInfo() const {
    return {PlayfabId, Name, AvatarId, AvatarLevel, BallId, Trophies, ABTestGroupName};
}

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
    // A ball with 3 first balls and an avatar with 2 bonus balls make 5. Calling this twice
    // without a reset counts the bonus twice.
    BallCount += avatar.BonusBallsAt(AvatarLevel);
}
