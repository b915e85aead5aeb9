/*
 * Gathers the texts that name a player's stored records and his statistics, so that code refers to
 * a constant and not to a literal. The texts are the keys themselves: changing one makes the code
 * look under another key, while renaming a constant changes nothing that is stored.
 */
#pragma once

// The keys of the records that only the server writes.
namespace PlayerDataType {
// The key is shorter than the constant's name; the text is what counts.
inline constexpr const char* CountryCode = "Country";
inline constexpr const char* LastRecoverAtLost = "LastRecoverAtLost";
// Some constants share their name with a type, as here with the struct DailyQuest. A using
// directive for this namespace would make the plain name ambiguous, so keep the prefix.
inline constexpr const char* DailyQuest = "DailyQuest";
inline constexpr const char* Challenges = "Challenges";
inline constexpr const char* ChallengesSent = "ChallengesSent";
inline constexpr const char* FriendInvitesSent = "FriendInvitesSent";
inline constexpr const char* FriendInvitesReceived = "FriendInvitesReceived";
inline constexpr const char* OneTimeRewardsClaimed = "OneTimeRewardsClaimed";
inline constexpr const char* GameQueue = "GameQueue";
inline constexpr const char* ArenasProgress = "ArenasProgress";
inline constexpr const char* PromotionLogs = "PromotionLogs";
inline constexpr const char* FreeChestData = "FreeChestData";
inline constexpr const char* BrickChestData = "BrickChestData";
inline constexpr const char* ChestSlotsData = "ChestSlotsData";
inline constexpr const char* IsTester = "IsTester";
inline constexpr const char* NotificationsData = "NotificationsData";
inline constexpr const char* ABTestGroupName = "ABTestGroupName";
inline constexpr const char* LifeCurrencyData = "LifeCurrencyData";
inline constexpr const char* PVEChestClaimStatus = "PVEChestClaimStatus";
inline constexpr const char* PVEProgressStatus = "PVEProgressStatus";
}  // namespace PlayerDataType

namespace PlayerStatisticName {
// TotalGames and GamesPlayed are one statistic under two names. Adding to both for the same duel
// would count it twice.
inline constexpr const char* TotalGames = "GamesPlayed";
inline constexpr const char* GamesPlayed = "GamesPlayed";
inline constexpr const char* TotalWins = "GamesWon";
inline constexpr const char* TotalCoinsWon = "SoftCurrencyWon";
// Minutes keep the time within the 32 bits of a statistic, which Unix milliseconds would exceed.
inline constexpr const char* LastLogin = "Last_Login";  // Unix minutes
// Trophies and Ranking also share one key, so a change through either shows in the other.
// ArenaProgress has a RankingPoints too, but for a single arena.
inline constexpr const char* Trophies = "RankingPoints";
inline constexpr const char* Ranking = "RankingPoints";
inline constexpr const char* MissionStars = "MissionStars";
inline constexpr const char* WinPercentage = "Win_Percentage";  // only the game computes it
inline constexpr const char* WinStreak = "WinStreak";
inline constexpr const char* MaxRank = "MaxRank";  // all trophies ever won
inline constexpr const char* BricksDestroyed = "BricksDestroyed";
}  // namespace PlayerStatisticName
