#pragma once
#include <string>
#include "base/event.h"
#include "core/singleton.h"

class UserProfile;
struct CombinedInfo;

// Loads the profile in the start-up, counts sessions and renames the player.
class UserProfileManager : public Behaviour, public IInitializable {
public:
    static inline Event<> onRenamed;  // the backend has taken the name

    bool IsInit() const override { return _isInit; }
    void Init() override;
    void DeInit() override;
    void OnDestroy() override { DeInit(); }

    class UserProfile* UserProfile() const {
        return _userProfile;
    }

    void SetDisplayName(const std::string& name);  // it changes when the backend has taken it
    // Spare from here on: no caller in the game yet.
    int SessionCount() const { return _sessionCount; }  // loads on this device, this one included
    void OnOfflineLogin();                              // fills the profile from the last load's answer

private:
    Ref<class UserProfile> _userProfile;
    int _sessionCount = 0;
    bool _isInit = false;

    void LoadProfile();
    void OnCombinedInfo(const CombinedInfo& info);
    void FillProfile(const CombinedInfo& info);

    BOOST_DESCRIBE_CLASS(UserProfileManager, (Behaviour), (), (), (_userProfile))
};
