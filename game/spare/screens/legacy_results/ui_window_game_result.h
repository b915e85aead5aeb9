#pragma once
#include <memory>
#include "ui/windows/ui_window.h"

class ArenaSet;
class GameInfo;
class Text;

// The older results, for scenes made of windows. Duels show theirs in screens/duel/results.
class UIWindowGameResult : public UIWindow {
public:
    Event<> onRematchClick, onBackButtonClick;  // closing forgets their handlers

    void Initialize(std::shared_ptr<GameInfo> gameInfo, int experience);
    void Open() override;
    void Close() override;

    void OnRematchButtonClick();
    void OnBackButtonClick();
    void OnShareButtonClick();

    int Experience() const { return _experience; }
    void SetExperience(int experience);
    bool IsShareEnabled() const { return _isShareEnabled; }
    void SetIsShareEnabled(bool isEnabled);
    bool CanAddFriend() const { return _canAddFriend; }
    void SetCanAddFriend(bool canAdd);
    // Bindings get the prize by the announcement.
    int LocalPlayerCoinGrowth() const { return 0; }
    int OpponentPlayerCoinGrowth() const { return 0; }

private:
    Ref<ArenaSet> _arenaSet;
    Ref<Text> _xpText;
    Ref<Object> _xpRect, _xpRectFrom, _xpRectTo, _prizeRect, _rematchRect;
    std::shared_ptr<GameInfo> _gameInfo;
    int _experience = 0;
    bool _isShareEnabled = false, _canAddFriend = false;

    Routine Animate();

    BOOST_DESCRIBE_CLASS(UIWindowGameResult, (UIWindow),
                         (OnRematchButtonClick, OnBackButtonClick, OnShareButtonClick, Experience,
                          IsShareEnabled, CanAddFriend, LocalPlayerCoinGrowth, OpponentPlayerCoinGrowth),
                         (), (_arenaSet, _xpText, _xpRect, _xpRectFrom, _xpRectTo, _prizeRect, _rematchRect))
};

// Says "won" or "lost", and closes itself.
class UIWindowGameResultMessage : public UIWindow {
public:
    void Initialize(bool hasWon);
    bool HasWon() const { return _hasWon; }
    void Open() override;
    void OnCloseButtonClick();  // not in the first moment: that tap was still meant for the game

private:
    bool _hasWon = false, _isShown = false;

    Routine CloseLater();

    BOOST_DESCRIBE_CLASS(UIWindowGameResultMessage, (UIWindow), (HasWon, OnCloseButtonClick), (), ())
};
