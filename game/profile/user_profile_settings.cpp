/*
 * Translates the player's settings between typed values and the strings of one key-value store.
 * Getters parse the text and fall back to a default when an entry is missing. Stored changes pass
 * through SetItem, which calls UpdateFieldOnServer, then updates the store and then notifies
 * bindings. The tutorial flags also have a cache above the store, because not every step is
 * written out at once.
 */
#include "profile/user_profile_settings.h"
#include <algorithm>
#include "backend/offline_manager.h"
#include "base/date_conversions.h"
#include "base/parse_number.h"
#include "base/register.h"
#include "base/string_extensions.h"
#include "profile/unsent_settings.h"
#include "protocol/player/currency.h"

namespace {
using Key = PlayerSettingsType;

constexpr const char* firstBall = "Ball_White";
constexpr int64_t lastUnixTime = 253'402'300'799'999;  // milliseconds; the end of the year 9999

std::string OnOrOff(bool on) { return on ? "On" : "Off"; }
Value IsOn(const std::string& text) { return text == "On"; }

auto Find(UserProfileSettings::BallHistory& history, const std::string& ballId) {
    return std::ranges::find(history, ballId, &std::pair<std::string, int>::first);
}
}  // namespace

UserProfileSettings::UserProfileSettings(Store userData) : PlayFabObservableContainer(std::move(userData)) {
    // The converters are static and shared by all instances, so a further construction just sets
    // the same ones again. Bindings to these two keys get a bool instead of the text.
    RegisterConverter(Key::NotifyAboutMyStatus, IsOn);
    RegisterConverter(Key::NotifyAboutFriendStatus, IsOn);
}

void UserProfileSettings::UpdateFieldOnServer(const std::string& key, const std::string& value) {
    // Offline the value is not sent, but SetItem still puts it into the store and notifies
    // bindings.
    if (OfflineManager::OfflineMode) return;
    // SetItem calls this before it changes the store, so what is found here is the old value; a
    // missing one is passed as empty text.
    const auto present = dataStore.find(key);
    UnsentSettings::Send(key, value, present == dataStore.end() ? "" : present->second);
}

std::string UserProfileSettings::SelectedAvatar() const { return Item(Key::SelectedAvatar).value_or(""); }
void UserProfileSettings::SetSelectedAvatar(const std::string& id) { SetItem(Key::SelectedAvatar, id); }
std::string UserProfileSettings::SelectedBall() const { return Item(Key::SelectedBall).value_or(""); }
void UserProfileSettings::SetSelectedBall(const std::string& id) { SetItem(Key::SelectedBall, id); }

// Stored as "Ball_White=3;Ball_Marble=0;".
UserProfileSettings::BallHistory UserProfileSettings::PVPBallHistoryChange() const {
    std::optional<std::string> text = Item(Key::PVPBallHistory);
    if (!text) return {{firstBall, 0}};
    BallHistory history;
    for (const std::string& piece : SplitToList(*text, ';')) {
        // The text ends with a semicolon, and the empty piece after it ends the list.
        if (piece.empty()) break;
        std::vector<std::string> halves = SplitToList(piece, '=');
        // The first entry for a ball wins: "Ball_White=3;Ball_White=5;" keeps 3 and logs the
        // second.
        if (halves.size() == 2 && Find(history, halves[0]) == history.end())
            history.emplace_back(halves[0], DataConverters::ToInt(halves[1]));
        else
            LogWarning("A piece of the ball history is broken: ", piece);
    }
    return history;
}

void UserProfileSettings::SetPVPBallHistoryChange(const BallHistory& history) {
    std::string text;
    // Ids must contain neither "=" nor ";", or the text could not be split again.
    for (const auto& [id, duels] : history) text += Concat(id, "=", duels, ";");
    SetItem(Key::PVPBallHistory, text);
}

void UserProfileSettings::AddToBallHistory(const std::string& ballId, int duels) {
    // Reads, changes and rewrites the whole list: 2 more duels turn "Ball_White=3;" into
    // "Ball_White=5;".
    BallHistory history = PVPBallHistoryChange();
    if (auto known = Find(history, ballId); known != history.end())
        known->second = AddClamped(known->second, duels);
    else
        history.emplace_back(ballId, duels);
    SetPVPBallHistoryChange(history);
}

int UserProfileSettings::PVPTutorialEnded() const {
    return DataConverters::ToInt(Item(Key::PVPTutorialState).value_or("0"));
}

void UserProfileSettings::SetPVPTutorialEnded(int ended) { SetItem(Key::PVPTutorialState, ToText(ended)); }

UserProfileSettings::TutorialFlags UserProfileSettings::FTUETutorialEnded() const {
    // The cache goes before the store, for it may hold steps that are not stored yet.
    if (_FTUETutorialEndedCached) return *_FTUETutorialEndedCached;
    std::string text = Item(Key::FTUETutorialState).value_or("");
    TutorialFlags flags{};
    // Text and flags may differ in length: "101" sets the first and third flag and leaves the rest
    // false, and surplus characters are ignored.
    for (size_t i = 0; i < std::min(flags.size(), text.size()); ++i) flags[i] = text[i] == '1';
    return flags;
}

void UserProfileSettings::SetFTUETutorialEnded(const TutorialFlags& flags) {
    // Cached before SetItem notifies, so a binding that reads the flags back gets the new ones.
    _FTUETutorialEndedCached = flags;
    std::string text;
    for (bool completed : flags) text += completed ? '1' : '0';
    SetItem(Key::FTUETutorialState, text);
}

void UserProfileSettings::SetTutorialStep(TutorialStep step, bool completed) {
    TutorialFlags flags = FTUETutorialEnded();
    flags.at(size_t(step)) = completed;
    _FTUETutorialEndedCached = flags;
    // Other steps stay in memory alone until a key step writes all flags together; if the game
    // ends before that, they are lost.
    if (std::ranges::count(tutorialKeySteps, step)) SetFTUETutorialEnded(flags);
}

void UserProfileSettings::SetAllTutorialStepsTo(bool completed) {
    TutorialFlags flags;
    flags.fill(completed);
    SetFTUETutorialEnded(flags);
}

// A missing entry is not "Off", so the notification is on by default.
bool UserProfileSettings::NotifyAboutMyStatus() const { return Item(Key::NotifyAboutMyStatus) != "Off"; }

void UserProfileSettings::SetNotifyAboutMyStatus(bool notify) {
    SetItem(Key::NotifyAboutMyStatus, OnOrOff(notify));
}

bool UserProfileSettings::NotifyAboutFriendStatus() const {
    return Item(Key::NotifyAboutFriendStatus) != "Off";
}

void UserProfileSettings::SetNotifyAboutFriendStatus(bool notify) {
    SetItem(Key::NotifyAboutFriendStatus, OnOrOff(notify));
}

DateTime UserProfileSettings::LastTimeOnlinePushMessagesSent() const {
    // Missing or unreadable text gives 0, the start of Unix time. The clamp keeps a stored number
    // outside the range from reaching the conversion.
    int64_t time = ParseNumber<int64_t>(Item(Key::LastTimeOnlinePushMessagesSent).value_or("")).value_or(0);
    return DataConverters::FromUnixTime(std::clamp<int64_t>(time, 0, lastUnixTime));
}

void UserProfileSettings::SetLastTimeOnlinePushMessagesSent(DateTime time) {
    SetItem(Key::LastTimeOnlinePushMessagesSent, ToText(int64_t(DataConverters::ToUnixTime(time))));
    // SetItem has announced the text under the key's own name; this adds the time itself under a
    // second name.
    NotifyProperty("PushMessages", time);
}

REGISTER(UserProfileSettings);
