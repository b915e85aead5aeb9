/*
 * Gives the requests of the cloud functions their hooks and compiles the request classes. An
 * answer comes in through OnResponse, which picks the Hook overload for the function's record; the
 * hook checks the answer, logs it and, for many functions, registers the call with the analytics.
 * This happens before the caller's handler, and only for the answer that settles the request: a
 * retried attempt, an error or offline mode doesn't get here. The order matters: first the hooks,
 * then the template's definitions, then the explicit instantiations. The requests with
 * constructors of their own come last.
 */
#include <algorithm>
#include "backend/requests/chest_requests.h"
#include "backend/requests/duel_requests.h"
#include "backend/requests/friend_requests.h"
#include "backend/requests/mission_requests.h"
#include "backend/requests/quest_requests.h"
#include "backend/requests/shop_requests.h"
#include "backend/requests/startup_requests.h"
#include "backend/requests/unserved_requests.h"
#include "base/date_conversions.h"
#include "base/log.h"
#include "config/build_info.h"
#include "profile/user_profile_inventory.h"
#include "services/analytics/analytics_manager.h"

using namespace cloud;

namespace {
// The second parameter of a hook, the same type that OnResponse passes on. A hook with a parameter
// that doesn't fit would still compile, but its calls would go to the empty catch-all and its log
// lines would be gone without a warning.
template <class Function>
using AnswerTo = const std::optional<typename Function::Response>&;

// Both log a missing answer or a refusal as an error. The first tells which it was.
bool Succeeded(const char* tag, const auto& answer) {
    // No answer gives "Response NULL", while a status of 4 gives "Response ERROR: 4".
    if (!answer)
        LogError(tag, " Response NULL");
    else if (answer->Status != 0)
        LogError(tag, " Response ERROR: ", answer->Status);
    // True promises that there is an answer, so the hooks use answer-> after it without a test of
    // their own.
    return answer && answer->Status == 0;
}
bool SucceededBriefly(const char* tag, const auto& answer) {
    if (answer && answer->Status == 0) return true;
    LogError(tag, " Response ERROR");
    return false;
}

// Adds the status to the error text of a refusal: status 3 reads "Response ERROR - STATUS 3". A
// missing answer has no status to show and gets the brief text.
bool DuelSucceeded(const char* tag, const auto& answer) {
    if (!answer || answer->Status == 0) return SucceededBriefly(tag, answer);
    LogError(tag, " Response ERROR - STATUS ", answer->Status);
    return false;
}

// What the player's books gain and lose next is put down to this function.
void Register(const auto& call) { AnalyticsManager::RegisterEventInstance(call.name); }
// The order counts: LogCurrentEventInstance takes no argument and works on the instance that was
// registered just before.
void RegisterAndLog(const auto& call) {
    Register(call);
    AnalyticsManager::LogCurrentEventInstance();
}

// A claim can succeed without a reward record. Then there is nothing to log.
void LogMoney(const std::optional<ChestReward>& reward) {
    if (reward) LogInfo("Soft Currency: ", reward->SoftCurrency, ", Hard Currency: ", reward->HardCurrency);
}

// For the functions that have no hook below.
void Hook(const auto&, const auto&) {}

// Around the login.

void Hook(const PostLoginUserUpdate&, AnswerTo<PostLoginUserUpdate> answer) {
    const char* tag = "[PlayFabPostLoginUserUpdateRequest]";
    if (Succeeded(tag, answer)) LogInfo(tag, " OK");
}

void Hook(const CheckForInitDataElementVersions&, AnswerTo<CheckForInitDataElementVersions> answer) {
    const char* tag = "[PlayFabCheckForInitDataElementVersionsRequest]";
    if (SucceededBriefly(tag, answer)) LogInfo(tag, " Response OK");
}

void Hook(const UpdateNotificationsData&, AnswerTo<UpdateNotificationsData> answer) {
    // The tag is the name of the request in startup_requests.h, which differs here from that of
    // the record.
    const char* tag = "[PlayFabNotificationsDataRequest]";
    if (Succeeded(tag, answer)) LogInfo(tag, " OK");
}

// The shop.

void Hook(const BuyBalls& call, AnswerTo<BuyBalls> answer) {
    const char* tag = "[PlayFabBuyBallsRequest]";
    if (!Succeeded(tag, answer)) return;
    LogInfo(tag, " OK: ", call.BallId, ":", call.Count);
    // The hook runs before the caller's handler, so whatever the handler books is already put down
    // to this purchase. A refused one has returned above and leaves the registered function as it
    // was.
    Register(call);
}

void Hook(const BuyChest& call, AnswerTo<BuyChest> answer) {
    const char* tag = "[PlayFabBuyChestRequest]";
    if (!Succeeded(tag, answer)) return;
    // Each name brings its own leading space: items A and B are logged as "with rewards: A B", and
    // an answer without a reward ends at the colon.
    std::string names;
    if (answer->Reward)
        for (const ItemInstance& item : answer->Reward->Items) names += " " + item.DisplayName;
    LogInfo(tag, " OK: ", call.LootboxId, " with rewards:", names);
}

void Hook(const UpgradeAvatar& call, AnswerTo<UpgradeAvatar> answer) {
    const char* tag = "[PlayFabUpgradeAvatarRequest]";
    if (!Succeeded(tag, answer)) return;
    LogInfo(tag, " OK: ", call.ItemId);
    Register(call);
}

void Hook(const UpdatePromotionLog&, AnswerTo<UpdatePromotionLog> answer) {
    const char* tag = "[PlayFabUpdatePromotionLogRequest]";
    if (SucceededBriefly(tag, answer)) LogInfo(tag, " Response OK");
}

void Hook(const ClaimOneTimeReward& call, AnswerTo<ClaimOneTimeReward> answer) {
    const char* tag = "[PlayFabClaimOneTimeRewardRequest]";
    if (!Succeeded(tag, answer)) return;
    // Must come before the currency is added, which PlayFabClaimOneTimeRewardRequest::OnResponse
    // does as soon as this hook returns.
    Register(call);
    // Of the one-time rewards only this one is also logged as a claim. The others are just
    // registered.
    if (call.Id == OneTimeRewardIds::FbReward) AnalyticsManager::LogClaimReward(call.Id);
    LogInfo(tag, " Claimed reward: ", call.Id);
}

// Chests.

void Hook(const StartOpeningSlotChest&, AnswerTo<StartOpeningSlotChest> answer) {
    // Status 1 is passed over in silence. A missing answer or any other status but 0 is logged as
    // an error, and success leaves no line.
    if (!answer || answer->Status != 1) SucceededBriefly("[PlayFabStartOpeningSlotChestRequest]", answer);
}

void Hook(const ClaimSlotChest& call, AnswerTo<ClaimSlotChest> answer) {
    if (!SucceededBriefly("[PlayFabClaimSlotChestRequest]", answer)) return;
    Register(call);
    LogMoney(answer->Reward);
}

void Hook(const OpenSlotChestWithHC& call, AnswerTo<OpenSlotChestWithHC> answer) {
    const char* tag = "[PlayFabOpenSlotChestWithHCRequest]";
    // Status 1 has a meaning and a text of its own here, so the shared checks aren't used.
    if (!answer)
        LogError(tag, " Response ERROR");
    else if (answer->Status == 1)
        LogError(tag, " Not Enough Hard Currency in inventory!");
    else
        Register(call);
}

void Hook(const ClaimFreeChest& call, AnswerTo<ClaimFreeChest> answer) {
    if (SucceededBriefly("[PlayFabClaimFreeChestRequest]", answer)) RegisterAndLog(call);
}

void Hook(const ClaimBrickChest& call, AnswerTo<ClaimBrickChest> answer) {
    if (!SucceededBriefly("[PlayFabClaimBrickChestRequest]", answer)) return;
    RegisterAndLog(call);
    // The chest's data and the reward are each optional in a successful answer, so either line can
    // be absent from the log.
    if (const auto& chest = answer->BrickChestData)
        LogInfo("Chests progress: ", chest->Progress,
                ", next available at: ", DataConverters::FromUnixTime(chest->NextAvailableAt));
    LogMoney(answer->Reward);
}

// The daily quest.

void Hook(const GetNewDailyQuest&, AnswerTo<GetNewDailyQuest> answer) {
    // A missing answer leaves no line, and a refusal goes to the info log, not to the errors.
    if (answer) LogInfo("[PlayFabGetNewDailyQuestRequest] Status: ", answer->Status == 0 ? "OK" : "ERROR");
}

void Hook(const ClaimDailyQuestReward& call, AnswerTo<ClaimDailyQuestReward> answer) {
    if (!answer) return;
    LogInfo("[ClaimDailyQuestReward] Status: ", answer->Status);
    // The status is logged whatever it is, but only a granted claim changes the registered
    // function.
    if (answer->Status == 0) Register(call);
}

void Hook(const RerollDailySubquest&, AnswerTo<RerollDailySubquest> answer) {
    if (answer) LogInfo("[RerollDailySubquest] Status: ", answer->Status);
}

// Duels.

void Hook(const StartGame& call, AnswerTo<StartGame> answer) {
    if (!DuelSucceeded("[StartGame]", answer)) return;
    // The game log is optional. Without it the start still counts as a success and is registered,
    // only with no line in the log.
    if (answer->GameLog) LogInfo("[StartGame] Response OK: ", ToJson(*answer->GameLog));
    Register(call);
}

void Hook(const EndGame& call, AnswerTo<EndGame> answer) {
    if (!DuelSucceeded("[EndGame]", answer)) return;
    LogInfo("[EndGame] Response OK: ", ToJson(*answer));
    Register(call);
}

void Hook(const WatchAdRecoverCoins& call, AnswerTo<WatchAdRecoverCoins> answer) {
    if (!answer) return;
    SucceededBriefly("[WatchAdRecoverCoins]", answer);
    Register(call);
    AnalyticsManager::LogRewardVideo(AnalyticsVideoContextType::Payback, answer->RecoveredCoins);
}

// Missions.

void Hook(const StartPVEGame&, AnswerTo<StartPVEGame> answer) {
    // Called for its error line alone: the result isn't needed, and a successful start logs
    // nothing.
    SucceededBriefly("[PlayFabStartPVEGameRequest]", answer);
}

void Hook(const ReviveRequest&, AnswerTo<ReviveRequest> answer) {
    Succeeded("[PlayFabReviveRequest]", answer);
}

void Hook(const UpdatePVEProgress& call, AnswerTo<UpdatePVEProgress> answer) {
    const char* tag = "[PlayFabUpdatePVEProgressRequest]";
    if (!Succeeded(tag, answer)) return;
    LogInfo(tag, " OK");
    Register(call);
    // With a watched ad, half of the reward is put down to the video: of a reward of 100, 50 are
    // logged for it.
    if (call.AdWatched)
        AnalyticsManager::LogRewardVideo(AnalyticsVideoContextType::EndGame, answer->Reward / 2);
}

void Hook(const BuyExtraLife& call, AnswerTo<BuyExtraLife> answer) {
    if (!Succeeded("[PlayFabBuyExtraLifeRequest]", answer)) return;
    RegisterAndLog(call);
    LogError("HC after transaction: ", answer->HardCurrencyAfterTransaction,
             " and lives after transaction: ", answer->LivesAfterTransaction);
}

void Hook(const ClaimPVEChest& call, AnswerTo<ClaimPVEChest> answer) {
    if (SucceededBriefly("[PlayFabClaimPVEChestRequest]", answer)) Register(call);
}

void Hook(const UsePowerUp& call, AnswerTo<UsePowerUp> answer) {
    const char* tag = "[PlayFabUsePowerUpRequest]";
    if (!Succeeded(tag, answer)) return;
    LogInfo(tag, " Response OK");
    Register(call);
}

// Friends.

void Hook(const InviteFriend& call, AnswerTo<InviteFriend> answer) {
    const char* tag = "[PlayFabInviteFriendRequest]";
    if (Succeeded(tag, answer)) LogInfo(tag, " OK: ", call.CurrentUserInfo.Id);
}

void Hook(const AcceptFriend& call, AnswerTo<AcceptFriend> answer) {
    const char* tag = "[PlayFabAcceptFriendRequest]";
    if (Succeeded(tag, answer)) LogInfo(tag, " OK: ", call.Id);
}

void Hook(const DeleteFriendInvitation&, AnswerTo<DeleteFriendInvitation> answer) {
    const char* tag = "[PlayFabDeleteFriendInvitationRequest]";
    if (Succeeded(tag, answer)) LogInfo(tag, " OK");
}

void Hook(const DeleteFriend& call, AnswerTo<DeleteFriend> answer) {
    const char* tag = "[PlayFabDeleteFriendRequest]";
    if (Succeeded(tag, answer)) LogInfo(tag, " Friend DELETED: ", call.Id);
}

// Writes the same line whatever has come, a missing answer or a refusal included. The outcome is
// left to the caller's handler.
void Hook(const StartChallenge&, AnswerTo<StartChallenge>) { LogInfo("Response"); }

// What nobody sends.

void Hook(const CancelGame&, AnswerTo<CancelGame> answer) {
    const char* tag = "[PlayFabCancelGameRequest]";
    if (SucceededBriefly(tag, answer)) LogInfo(tag, " Response OK");
}

void Hook(const GenerateRandomSlotChest&, AnswerTo<GenerateRandomSlotChest> answer) {
    SucceededBriefly("[PlayFabGenerateRandomSlotChestRequest]", answer);
}

void Hook(const UpdateBallsProgress& call, AnswerTo<UpdateBallsProgress> answer) {
    const char* tag = "[PlayFabUpdateBallsProgressRequest]";
    if (!Succeeded(tag, answer)) return;
    LogInfo(tag, " OK");
    Register(call);
}
}  // namespace

// Moves the filled record down into the Function base of FunctionRequest. Those members are what
// Arguments turns into JSON and what the hook later reads, so a change to them before Call changes
// both.
template <class Function>
HookedRequest<Function>::HookedRequest(Function arguments)
    : FunctionRequest<Function>(std::move(arguments)) {}

template <class Function>
HookedRequest<Function>::~HookedRequest() = default;

// Chooses the hook at compile time by the type of the record. The cast is needed: with the request
// itself as the argument, the catch-all would be the closer match and win for every function. The
// hooks must also stand above this template, since a later one in the unnamed namespace wouldn't
// be found.
template <class Function>
void HookedRequest<Function>::OnResponse(const std::optional<typename Function::Response>& response) {
    Hook(static_cast<const Function&>(*this), response);
}

// The constructor, the destructor and OnResponse are defined in this file alone, so a request
// without its line here compiles elsewhere but doesn't link. The lines must follow the definitions
// above, because an explicit instantiation covers only the members defined by then.
template class HookedRequest<AcceptFriend>;
template class HookedRequest<BroadcastOnline>;
template class HookedRequest<BuyBalls>;
template class HookedRequest<BuyChest>;
template class HookedRequest<BuyExtraLife>;
template class HookedRequest<CancelGame>;
template class HookedRequest<CheckForInitDataElementVersions>;
template class HookedRequest<ClaimBrickChest>;
template class HookedRequest<ClaimDailyQuestReward>;
template class HookedRequest<ClaimFreeChest>;
template class HookedRequest<ClaimOneTimeReward>;
template class HookedRequest<ClaimPVEChest>;
template class HookedRequest<ClaimSlotChest>;
template class HookedRequest<DeleteChallenge>;
template class HookedRequest<DeleteFriend>;
template class HookedRequest<DeleteFriendInvitation>;
template class HookedRequest<EndGame>;
template class HookedRequest<GenerateRandomSlotChest>;
template class HookedRequest<GetInitData>;
template class HookedRequest<GetNewDailyQuest>;
template class HookedRequest<InviteFriend>;
template class HookedRequest<OpenSlotChestWithHC>;
template class HookedRequest<PostLoginUserUpdate>;
template class HookedRequest<RedeemCoupon>;
template class HookedRequest<RerollDailySubquest>;
template class HookedRequest<ReviveRequest>;
template class HookedRequest<SetTester>;
template class HookedRequest<SkipSlotChestTimeForAd>;
template class HookedRequest<StartChallenge>;
template class HookedRequest<StartGame>;
template class HookedRequest<StartOpeningSlotChest>;
template class HookedRequest<StartPVEGame>;
template class HookedRequest<UpdateBallsProgress>;
template class HookedRequest<UpdateNotificationsData>;
template class HookedRequest<UpdatePVEProgress>;
template class HookedRequest<UpdatePromotionLog>;
template class HookedRequest<UpgradeAvatar>;
template class HookedRequest<UsePowerUp>;
template class HookedRequest<WatchAd>;
template class HookedRequest<WatchAdRecoverCoins>;

PlayFabPostLoginUserUpdateRequest::PlayFabPostLoginUserUpdateRequest(std::string groupName,
                                                                     std::string appVersion)
    : HookedRequest(std::move(groupName), std::move(appVersion)) {
    // Logs the record's members, not the parameters, which have been moved from by now.
    LogInfo("[PlayFabPostLoginUserUpdateRequest] InitData: ", AppVersionNew, ", GroupName: ", GroupName);
}
PlayFabPostLoginUserUpdateRequest::~PlayFabPostLoginUserUpdateRequest() = default;

// Only the id goes into the record and to the server. The inventory and the reward stay on this
// side until the answer comes.
PlayFabClaimOneTimeRewardRequest::PlayFabClaimOneTimeRewardRequest(std::string id,
                                                                   UserProfileInventory* inventory,
                                                                   ShortRewardInfo reward)
    : HookedRequest(std::move(id)), inventory(inventory), reward(std::move(reward)) {}
PlayFabClaimOneTimeRewardRequest::~PlayFabClaimOneTimeRewardRequest() = default;

// The base's hook goes first, so the claim is registered before the inventory changes. The
// caller's handler runs after both and finds the currency already booked.
void PlayFabClaimOneTimeRewardRequest::OnResponse(const std::optional<StatusResponse>& response) {
    HookedRequest::OnResponse(response);
    // Nothing is booked without a granted claim, or when the inventory is no longer there as the
    // answer arrives.
    if (!response || response->Status != 0 || !inventory) return;
    // A negative amount counts as 0, so a reward can't take currency away: HC 10 and SC -3 add 10
    // Bucks and 0 Coins.
    inventory->AddCurrency(CurrencyCode::Bucks, std::max(0, reward.HC));
    inventory->AddCurrency(CurrencyCode::Coins, std::max(0, reward.SC));
}

// The record wants the arena before the player's name, unlike the parameters here. All of them are
// strings, so a wrong order would compile and send the values under the wrong names. The region is
// read now: a later change of currentRegion doesn't reach this request.
PlayFabChallengeRequest::PlayFabChallengeRequest(std::string playerId, std::string playerName,
                                                 std::string arenaId)
    : HookedRequest(std::move(playerId), std::move(arenaId), std::move(playerName), currentRegion,
                    BuildInfo::Instance()->ReleaseVersion) {
    // Set as soon as a request is built, whatever becomes of its sending or its answer.
    WasAtLeastOneSent = true;
}
PlayFabChallengeRequest::~PlayFabChallengeRequest() = default;

// The record takes fbId before the friends, so the last two parameters change places.
PlayFabBroadcastOnlineRequest::PlayFabBroadcastOnlineRequest(std::string playerName,
                                                             std::vector<Player> friends, std::string fbId)
    : HookedRequest(std::move(playerName), std::move(fbId), std::move(friends)) {}
PlayFabBroadcastOnlineRequest::~PlayFabBroadcastOnlineRequest() = default;
