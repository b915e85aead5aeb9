/*
 * Keeps the player's account in step with the server over a mission: its start, power-ups,
 * revives, wins and chests. Answers are booked in the profile first, even if the asking owner has
 * gone; only the owner's callback depends on his still being there. A win is kept under an id by
 * KeepWin and sent with that id by ReportWin, while Start has kept wins sent before it asks for a
 * new mission. BookWin turns the answer to a win into changes of the profile and a note for the
 * player.
 */
#include "pve/mission_books.h"
#include "backend/match_reports.h"
#include "backend/requests/mission_requests.h"
#include "backend/untold.h"
#include "engine/scenes/resources.h"
#include "profile/achievement_manager.h"
#include "profile/user_profile.h"
#include "profile/user_profile_data.h"
#include "profile/user_profile_inventory.h"
#include "profile/user_profile_statistics.h"
#include "protocol/config/reward_records.h"
#include "pve/mission_popups.h"
#include "pve/pve_data.h"
#include "services/analytics/analytics_manager.h"

namespace {
// Needs a current profile. BookWin can run without one and so tests for it first.
UserProfile& Profile() { return *Ref(UserProfile::Current()); }

// The clock first: whoever hears of the lives reads it.
void BookLives(int lives, const std::optional<LifeCurrencyData>& clock) {
    Profile().Data->lifeCurrencyData = clock;
    Profile().Inventory->SetLifeCurrency(lives);
}

void BookInProfile(const cloud::UpdatePVEProgress& win, const cloud::UpdatePVEProgress::Response& answer) {
    BookLives(answer.LivesAmount, answer.LifeCurrencyData);
    PVEData& campaign = *Resources::FindAsset<PVEData>("PVEData");
    // The lives above are taken from a refusal as well; reward, level stars and achievement need
    // status 0.
    if (answer.Status == 0) {
        LogInfo("PVE reward: ", answer.Reward);
        Profile().Inventory->AddCurrency(CurrencyCode::Coins, answer.Reward);
        campaign.UpdateLevel(win.LevelId, win.Stars);
        AchievementManager::OnLevelGain(campaign.GetLevelNumberByLevelID(win.LevelId));
    }
    // Set from the campaign, not added. If a win raised 40 stars to 42 and the server refuses it,
    // the campaign still counts 40 and the total goes back.
    Profile().Statistics->SetMissionStars(campaign.StarCount());  // the win itself has raised them already
}

Untold BookWin(const cloud::UpdatePVEProgress& win, const cloud::UpdatePVEProgress::Response& answer) {
    if (UserProfile::Current()) BookInProfile(win, answer);
    // An empty note for a refused win or one without a reward. The note does not need a profile.
    if (answer.Status != 0 || answer.Reward <= 0) return {};
    const int level = Resources::FindAsset<PVEData>("PVEData")->GetLevelNumberByLevelID(win.LevelId);
    return {"MISSION_WON", std::to_string(level), {{answer.Reward, 0, {}}}};
}

// Nothing here uses the name again, but this object is what ties BookWin to reports of this type.
const MatchReports::Kind<cloud::UpdatePVEProgress> wins(BookWin);

// Start writes the note under this key and OnEnded strikes it out, so both must use the same one.
constexpr const char* lifeOfMission = "MissionLife";
}  // namespace

// An old win comes first: the server takes it only until the next start.
void MissionBooks::Start(Referable* owner, std::function<void(const StartAnswer&)> then) {
    MatchReports::SendKept([owner = Ref(owner), then](bool isSettled) {
        auto onAnswer = [owner, then](const StartAnswer& answer) {
            // Lives are booked from any answer, also one that refuses the start.
            if (answer) BookLives(answer->CurrentLives, answer->LifeCurrencyData);
            // A restart goes on under the note of the first start: he may leave before it is answered.
            if (then && answer && answer->Status == 0)
                Untold::Note({"MISSION_CUT_SHORT", "", {}, lifeOfMission});
            if (owner) then(answer);
        };
        // The start is requested only once the old wins are settled. Otherwise the lost connection
        // is announced and the owner gets an empty answer.
        if (isSettled) return std::make_shared<PlayFabStartPVEGameRequest>()->Call(onAnswer);
        BackendClient::onConnectionLost("");
        onAnswer({});
    });
}

// Called for a lost mission as well as a won one, but not for a test run.
void MissionBooks::OnEnded() { Untold::StrikeOut(lifeOfMission); }

void MissionBooks::UsePowerUp(const std::string& id) {
    // The item leaves the inventory at once, without waiting for the server; nothing here handles
    // the answer.
    Profile().Inventory->TryUseItemFromInventory(id, 1);
    std::make_shared<PlayFabUsePowerUpRequest>(id)->Call();
}

void MissionBooks::Revive(Referable* owner, std::function<void(bool)> then) {
    std::make_shared<PlayFabReviveRequest>()->Call([owner = Ref(owner), then](const auto& answer) {
        // No answer counts as no revive. The balance is then taken from the server and not
        // reckoned from the price.
        bool isRevived = answer && answer->Status != -1;
        if (isRevived) Profile().Inventory->SetHardCurrency(answer->HardCurrencyAfterBought);
        // Because of this test the caller's callback may hold a bare pointer to the owner.
        if (owner) then(isRevived);
    });
}

void MissionBooks::KeepWin(UIMissionCompletePopupDM& win) {
    // The id is written into the popup's data, so that ReportWin can send the same win again with
    // adWatched filled in.
    win.ReportId = BackendClient::NewId();
    MatchReports::Keep(win.ReportId, cloud::UpdatePVEProgress{win.LevelId, win.Stars});
}

void MissionBooks::ReportWin(const UIMissionCompletePopupDM& win, bool adWatched, Referable* owner,
                             std::function<void(Outcome)> then) {
    const cloud::UpdatePVEProgress report{win.LevelId, win.Stars, adWatched};
    MatchReports::Send(win.ReportId, report, [owner = Ref(owner), then](const auto& answer) {
        if (owner)
            then(!answer ? Outcome::NoAnswer : answer->Status == 0 ? Outcome::Booked : Outcome::Refused);
    });
}

void MissionBooks::ClaimChest(const PVEChest& chest, PVEData* campaign, Referable* owner,
                              std::function<void(const ChestAnswer&)> then) {
    std::make_shared<PlayFabClaimPVEChestRequest>(chest.ChestId, chest.LootBoxID, chest.LootBoxTier)
        ->Call([campaign = Ref(campaign), owner = Ref(owner), then](const ChestAnswer& answer) {
            // Any status from 0 up is a claim here, whereas a win is booked on 0 alone.
            const bool isClaimed = answer && answer->Status >= 0;
            if (isClaimed) {
                AnalyticsManager::LogClaimPVEChest(answer->ChestId);
                if (answer->Reward) Profile().Inventory->AddChestReward(*answer->Reward);
                campaign->UpdateClaimList(answer->ClaimStatus);
            } else {
                LogError("Something went wrong");
            }
            // A refusal reaches the owner as an empty answer, so he need not look at the status.
            if (owner) then(isClaimed ? answer : std::nullopt);
        });
}
