/*
 * Declares the panel's state as flags and a filter string, which observers read through getters.
 * Setters and handlers change them by Set, which is given the property's name. Open begins a use
 * of the panel, and DeInitialize ends its routines and subscriptions.
 */
#pragma once
#include "core/debug_console.h"
#include "ui/binding/observable_behaviour.h"

class FriendRecycledList;
class InputField;

// The two lists of friends, their search field, and the ways into the social network.
class FriendsPanel : public ObservableBehaviour {
public:
    void Open();
    void DeInitialize();

    bool FacebookFriendsVisible() const { return _facebookFriendsVisible; }
    bool OtherFriendsVisible() const { return _otherFriendsVisible; }
    void SetFacebookFriendsVisible(bool is) { Set(_facebookFriendsVisible, is, "FacebookFriendsVisible"); }
    void SetOtherFriendsVisible(bool is) { Set(_otherFriendsVisible, is, "OtherFriendsVisible"); }
    bool IsInitialized() const { return _isInitialized; }
    bool IsReloadingOtherFriends() const { return _isReloadingOtherFriends; }
    bool RemoveFriendsOn() const { return _removeFriendsOn; }
    // Has no field behind it: the answer is read from the profile at each call, so a change must
    // be announced with NotifyProperty.
    bool IsConnectedToFb() const;
    const std::string& FilterString() const { return _filterString; }

    void OnSearchEndEdit(const std::string& value);
    void OnConnectToFbClick();
    void OnInviteAllButtonClick();
    // Needs a living FriendsManager, which Open checks for before the call.
    void Initialize();
    static std::string SendInviteToZero(const DebugConsole::Arguments& args);
    // Spare from here on: no caller in the game yet.
    void OnRemoveFriendsSwitchClick() { Set(_removeFriendsOn, !_removeFriendsOn, "RemoveFriendsOn"); }

private:
    Ref<InputField> _searchField;
    Ref<FriendRecycledList> _facebookList, _otherList;
    bool _facebookFriendsVisible = false, _otherFriendsVisible = false;
    // Reloading goes up when a reload starts and comes down once both lists are filled again.
    bool _isInitialized = false, _isReloadingOtherFriends = false, _removeFriendsOn = false;
    std::string _filterString;

    Routine ShowWhenLoaded();
    void OnOnlineCountChange(int count);
    void OnStartReloadingOtherFriends() { Set(_isReloadingOtherFriends, true, "IsReloadingOtherFriends"); }
    void OnReloadOtherFriends();

    // The names in the public group are the same as the strings given to Set and NotifyProperty,
    // so a renamed property must be changed in both places.
    BOOST_DESCRIBE_CLASS(FriendsPanel, (ObservableBehaviour),
                         (FacebookFriendsVisible, OtherFriendsVisible, IsInitialized, IsReloadingOtherFriends,
                          RemoveFriendsOn, IsConnectedToFb, FilterString, OnRemoveFriendsSwitchClick,
                          OnConnectToFbClick, OnInviteAllButtonClick),
                         (), (_searchField, _facebookList, _otherList))
};
