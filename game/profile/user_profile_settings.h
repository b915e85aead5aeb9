#pragma once
#include <functional>
#include <map>
#include <optional>
#include "base/date_time.h"
#include "profile/tutorial_steps.h"
#include "protocol/functions/account.h"
#include "ui/binding/observable_object.h"

// Values under the names of an enumeration. Every write goes to the backend and is announced to bindings.
template <class TKey, class TValue>
class PlayFabObservableContainer : public ObservableObject {
public:
    using Store = std::map<std::string, TValue>;
    using Converter = std::function<Value(const TValue&)>;  // into what bindings get

    explicit PlayFabObservableContainer(Store store) : dataStore(std::move(store)) {}

    std::optional<TValue> Item(TKey key) const {
        auto at = dataStore.find(NameOf(key));
        return at == dataStore.end() ? std::nullopt : std::optional(at->second);
    }
    void SetItem(TKey key, const TValue& value) {
        UpdateFieldOnServer(NameOf(key), value);  // first, for it may want to know the present value
        dataStore[NameOf(key)] = value;
        const Converter& convert = MainTypeToCustomTypeConverters[key];
        NotifyProperty(NameOf(key), convert ? convert(value) : Value(value));
    }
    static void RegisterConverter(TKey key, Converter converter) {
        MainTypeToCustomTypeConverters[key] = std::move(converter);
    }

protected:
    Store dataStore;

    virtual void UpdateFieldOnServer(const std::string&, const TValue&) {}

private:
    static inline std::map<TKey, Converter> MainTypeToCustomTypeConverters;

    static std::string NameOf(TKey key) {
        return std::string(static_cast<const EnumerationType&>(TypeOf<TKey>()).values.at(size_t(key)).name);
    }
};

// The part of the profile that the game writes itself.
class UserProfileSettings : public PlayFabObservableContainer<PlayerSettingsType, std::string> {
public:
    using BallHistory = std::vector<std::pair<std::string, int>>;  // duels by ball, in the order first met
    using TutorialFlags = std::array<bool, tutorialStepCount>;

    explicit UserProfileSettings(Store userData = {});

    // Item ids; empty until one is chosen.
    std::string SelectedAvatar() const;
    void SetSelectedAvatar(const std::string& id);
    std::string SelectedBall() const;
    void SetSelectedBall(const std::string& id);

    BallHistory PVPBallHistoryChange() const;
    void SetPVPBallHistoryChange(const BallHistory& history);
    void AddToBallHistory(const std::string& ballId, int duels);  // with 0 the ball only becomes known

    int PVPTutorialEnded() const;  // not 0 once the tutorial duel is played
    void SetPVPTutorialEnded(int ended);
    TutorialFlags FTUETutorialEnded() const;
    void SetFTUETutorialEnded(const TutorialFlags& flags);
    bool IsTutorialStepCompleted(TutorialStep step) const { return FTUETutorialEnded().at(size_t(step)); }
    // Other steps reach the backend with the next key step.
    void CompleteTutorialStep(TutorialStep step) { SetTutorialStep(step, true); }
    void UncompleteTutorialStep(TutorialStep step) { SetTutorialStep(step, false); }
    void SetAllTutorialStepsTo(bool completed);

    bool NotifyAboutMyStatus() const;
    void SetNotifyAboutMyStatus(bool notify);
    bool NotifyAboutFriendStatus() const;
    void SetNotifyAboutFriendStatus(bool notify);
    DateTime LastTimeOnlinePushMessagesSent() const;
    void SetLastTimeOnlinePushMessagesSent(DateTime time);

protected:
    void UpdateFieldOnServer(const std::string& key, const std::string& value) override;

private:
    std::optional<TutorialFlags> _FTUETutorialEndedCached;  // once a flag has changed

    void SetTutorialStep(TutorialStep step, bool completed);

    BOOST_DESCRIBE_CLASS(UserProfileSettings, (ObservableObject),
                         (SelectedAvatar, SelectedBall, NotifyAboutMyStatus, SetNotifyAboutMyStatus,
                          NotifyAboutFriendStatus, SetNotifyAboutFriendStatus),
                         (), ())
};
