/*
 * Declares small windows that share one pattern: Initialize stores the values, const getters offer
 * them under the names described to the binding, and click handlers act and mostly close. They
 * differ in when they report back: one calls its callback at the click, another after closing, and
 * a third fires an event.
 */
#pragma once
#include <functional>
#include "ui/windows/ui_window.h"

class UserProfile;

// Windows of the older kind, which the game no longer opens: ./run --scene OldWindows

class UIWindowUserProfile : public UIWindow {
public:
    // Within this class the name UserProfile means this method, so the type has to be written with
    // its leading colons.
    Ref<::UserProfile> UserProfile() const { return _userProfile; }
    std::string GameVersion() const;
    bool IsSignedToGooglePlay() const { return _isSignedIn; }

    void Initialize(::UserProfile* profile);
    void OnGooglePlaySignOutClick();
    void OnPlayServicesClick();
    void OnAvatarClick() {}

private:
    Ref<::UserProfile> _userProfile;
    // A copy taken in Initialize, not a live view of the login setting.
    bool _isSignedIn = false;

    BOOST_DESCRIBE_CLASS(UIWindowUserProfile, (UIWindow),
                         (UserProfile, GameVersion, IsSignedToGooglePlay, OnGooglePlaySignOutClick,
                          OnPlayServicesClick, OnAvatarClick),
                         (), ())
};

class UIWindowNotEnoughFunds : public UIWindow {
public:
    bool IsHC() const { return _isHC; }

    void Initialize(bool isHC, std::function<void()> callback);  // called when it was left for the shop
    void OnGoToShopClick();
    void CloseInstantly() override;

private:
    std::function<void()> _callback;
    // _clicked tells CloseInstantly whether the window was left through the shop button or in some
    // other way.
    bool _isHC = false, _clicked = false;

    BOOST_DESCRIBE_CLASS(UIWindowNotEnoughFunds, (UIWindow), (IsHC, OnGoToShopClick), (), ())
};

// Unlike the window above, this one calls its callback at the click, before it closes. The exit
// button closes without calling it.
class UIWindowFacebookLogin : public UIWindow {
public:
    bool IsWinningStreak() const { return _isWinningStreak; }
    int Reward() const { return _reward; }

    void Initialize(bool isWinningStreak, int reward, std::function<void()> callback);
    void OnButtonClick();
    void OnExitButtonClick() { Close(); }

private:
    // May be empty: the click then just closes the window.
    std::function<void()> _callback;
    bool _isWinningStreak = false;
    int _reward = 0;

    BOOST_DESCRIBE_CLASS(UIWindowFacebookLogin, (UIWindow),
                         (IsWinningStreak, Reward, OnButtonClick, OnExitButtonClick), (), ())
};

class UIWindowDailyGift : public UIWindow {
public:
    Event<> onClaimClick;  // its listeners are dropped when it closes

    int SoftCurrency() const { return _softCurrency; }
    // The amount followed directly by the currency's sprite string.
    std::string SoftCurrencyString() const;

    void Initialize(int softCurrency);
    void OnClaimClick();
    void CloseInstantly() override;

private:
    int _softCurrency = 0;

    BOOST_DESCRIBE_CLASS(UIWindowDailyGift, (UIWindow), (SoftCurrency, SoftCurrencyString, OnClaimClick), (),
                         ())
};

class UIWindowRateUs : public UIWindow {
public:
    void OnYesButtonClick();
    void OnNoButtonClick() { Close(); }

    BOOST_DESCRIBE_CLASS(UIWindowRateUs, (UIWindow), (OnYesButtonClick, OnNoButtonClick), (), ())
};

// Like the two classes after it, this adds no members to UIWindow; it gives the window a type of
// its own that can be described and registered.
class UIWindowBallInformation : public UIWindow {
    BOOST_DESCRIBE_CLASS(UIWindowBallInformation, (UIWindow), (), (), ())
};

class UIWindowBundleItem : public UIWindow {
    BOOST_DESCRIBE_CLASS(UIWindowBundleItem, (UIWindow), (), (), ())
};

class UIWindowDailyQuest : public UIWindow {
    BOOST_DESCRIBE_CLASS(UIWindowDailyQuest, (UIWindow), (), (), ())
};
