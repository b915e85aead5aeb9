/*
 * Gives the names under which values are stored. What counts for stored data is the text, not the
 * constant: TutorialCompleted stands for "TutorialComplete". A changed text finds none of the old
 * values. Two equal texts would share one value.
 */
#pragma once
#include <string_view>

// Under which names the game keeps things, in TamsoPrefs or in the preferences themselves.

namespace PlayerPrefsKeys {
// Keys that go to TamsoPrefs must be free of commas and colons, which separate the entries of its
// index.
constexpr std::string_view INIT_DATA_CACHED = "initData";
constexpr std::string_view SESSIONDATE = "24SessionDate";  // when the matchmaking session began
constexpr std::string_view BATTLERESULTINSESSION = "battleResult";
constexpr std::string_view FIRSTGAMEINSESSIONPLAYED = "IsfirstGameInSessionPlayed";  // 0 or 1
}  // namespace PlayerPrefsKeys

namespace PrefsKeys {
// For an encrypted kind TamsoPrefs names the file by the MD5 of this text.
constexpr std::string_view IPCache = "IPCache";    // FileEncrypted
constexpr std::string_view IsTester = "IsTester";  // 1 when set
constexpr std::string_view AnalyticsOneTimeKeys = "AnalyticsOneTimeKeys";
// SoundManager takes 1 as on, and a missing value too.
constexpr std::string_view Music = "MusicOnOff";
// Read like the music switch, so a new player hears sounds.
constexpr std::string_view Sound = "SoundOnOff";
constexpr std::string_view Notifications = "NotificationsOnOff";
constexpr std::string_view Language = "CurrentLanguage";
constexpr std::string_view CurrentLocalizationService = "LocalizationService.Current";
constexpr std::string_view SelectedBall = "SelectedBall";
constexpr std::string_view LastTip = "LastTip";  // its key, for the list may change
constexpr std::string_view RecoveryAdTime = "RecoveryAdTime";
constexpr std::string_view SteeringSliderVisible = "SteeringSliderVisible";
constexpr std::string_view TutorialCompleted = "TutorialComplete";
constexpr std::string_view RateUsShowTime = "RateUsShowTime";
constexpr std::string_view RateUsClicked = "RateUsClicked";
constexpr std::string_view FBPopupShowTime = "FBPopupShowTime";
constexpr std::string_view FBPopupShowCount = "FBPopupShowCount";
constexpr std::string_view NotificationsCheck = "NotificationsCheck";
constexpr std::string_view NotificationsCheckTime = "NotificationsCheckTime";
constexpr std::string_view LastSeenInitData = "LastSeenInitData";
constexpr std::string_view NotificationsAccepted = "NotificationsAccepted";
}  // namespace PrefsKeys
