/*
 * Each setter stores its value and then announces it under a property name, so a listener that
 * reads the getter meanwhile finds the new value. Old and new are not compared: setting the same
 * value announces it again. FillWithData goes through the setters and so announces as well.
 */
#include "match/player_info.h"
#include "base/register.h"
#include "engine/draw/sprite.h"
#include "profile/items/item_kinds.h"
#include "profile/user_profile.h"
#include "profile/user_profile_inventory.h"

void PlayerInfo::SetType(PlayerType type) {
    _type = type;
    NotifyProperty("Type", type);
}

void PlayerInfo::SetName(const std::string& name) {
    _name = name;
    NotifyProperty("Name", name);
}

void PlayerInfo::SetLevel(int level) {
    _level = level;
    NotifyProperty("Level", level);
}

void PlayerInfo::SetScore(int score) {
    _score = score;
    NotifyProperty("Score", score);
}

void PlayerInfo::SetAvatar(const Sprite* avatar) {
    _avatar = avatar;
    NotifyProperty("Avatar", avatar);
}

void PlayerInfo::SetIsWinner(bool winner) {
    _isWinner = winner;
    NotifyProperty("IsWinner", winner);
}

void PlayerInfo::SetHasTurn(bool turn) {
    _hasTurn = turn;
    NotifyProperty("HasTurn", turn);
}

void PlayerInfo::SetEmotikon(const std::string& text) {
    _emotikon = text;
    NotifyProperty("Emotikon", text);
    // One call serves two properties: the bubble has no field of its own and gets the text only
    // here.
    NotifyProperty("SpeechBubbleInGameText", text);
}

void PlayerInfo::SetShowEmoticon(bool show) {
    _showEmoticon = show;
    NotifyProperty("ShowEmotikon", show);  // spelled so in the scenes
}

void PlayerInfo::FillWithData(const UserProfile& user) {
    SetName(user.DisplayName());
    std::shared_ptr<AvatarItem> avatar = user.Inventory->GetCurrentlySelectedAvatar();
    // Without a selected avatar the picture becomes null, so none is left over from an earlier
    // user.
    SetAvatar(avatar ? avatar->Icon() : nullptr);
}

void GameInfo::SetPrize(int prize) {
    _prize = prize;
    NotifyProperty("Prize", prize);
}

void GameInfo::SetTimeForTurn(float seconds) {
    _timeForTurn = seconds;
    NotifyProperty("TimeForTurn", seconds);
}

REGISTER(PlayerInfo);
// Lets the property be found under the spelling that SetShowEmoticon announces.
REGISTER_ALIAS(PlayerInfo, ShowEmotikon, ShowEmoticon);
REGISTER(GameInfo);
