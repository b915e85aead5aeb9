/*
 * Holds the values that match screens bind to, for one side and for the match as a whole. Values
 * that have a setter are private, because the setter is also what tells the listeners of a change.
 * The lists at the end of each class give the binding its names, which have to agree with those
 * the setters announce.
 */
#pragma once
#include <string>
#include "match/player_type.h"
#include "ui/binding/observable_object.h"

// Declared only: both are used here by pointer or reference.
class UserProfile;
struct Sprite;

// What screens show of one side.
class PlayerInfo : public ObservableObject {
public:
    // These two are plain fields: writing them announces nothing by itself.
    int PlusesCollected = 0;
    int BlocksDestroyed = 0;

    PlayerType Type() const { return _type; }
    void SetType(PlayerType type);
    const std::string& Name() const { return _name; }
    void SetName(const std::string& name);
    int Level() const { return _level; }
    void SetLevel(int level);
    int Score() const { return _score; }
    void SetScore(int score);
    // Not owned: the sprite has to live as long as it is set here. Null means no picture.
    const Sprite* Avatar() const { return _avatar; }
    void SetAvatar(const Sprite* avatar);
    bool IsWinner() const { return _isWinner; }
    void SetIsWinner(bool winner);
    bool HasTurn() const { return _hasTurn; }
    void SetHasTurn(bool turn);
    const std::string& Emotikon() const { return _emotikon; }  // what the player just said
    void SetEmotikon(const std::string& text);
    std::string SpeechBubbleInGameText() const { return ""; }  // bubbles get their text by the announcement
    bool ShowEmoticon() const { return _showEmoticon; }
    void SetShowEmoticon(bool show);
    // Spare from here on: no caller in the game yet.
    void FillWithData(const UserProfile& user);  // his name, and the picture of his avatar

private:
    PlayerType _type = PlayerType::None;
    std::string _name, _emotikon;
    int _level = 0, _score = 0;
    const Sprite* _avatar = nullptr;
    bool _isWinner = false, _hasTurn = false, _showEmoticon = false;

    // A new property needs its getter here, and its setter too if it is to be written by name.
    BOOST_DESCRIBE_CLASS(PlayerInfo, (ObservableObject),
                         (PlusesCollected, BlocksDestroyed, Type, SetType, Name, SetName, Level, SetLevel,
                          Score, SetScore, Avatar, SetAvatar, IsWinner, SetIsWinner, HasTurn, SetHasTurn,
                          Emotikon, SetEmotikon, SpeechBubbleInGameText, ShowEmoticon, SetShowEmoticon),
                         (), ())
};

// What screens show of a whole match.
class GameInfo : public ObservableObject {
public:
    // Shared, so that a controller's Info can be the same object. Both are null until assigned.
    std::shared_ptr<PlayerInfo> LocalPlayer, OpponentPlayer;

    int Prize() const { return _prize; }
    void SetPrize(int prize);
    float TimeForTurn() const { return _timeForTurn; }  // seconds
    void SetTimeForTurn(float seconds);
    const std::string& ArenaId() const { return _arenaId; }

private:
    int _prize = 0;
    float _timeForTurn = 0;
    std::string _arenaId;

    BOOST_DESCRIBE_CLASS(GameInfo, (ObservableObject),
                         (Prize, SetPrize, TimeForTurn, SetTimeForTurn, ArenaId), (), ())
};
