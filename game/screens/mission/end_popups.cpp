/*
 * Drives the popups that end or interrupt a mission: a win, a loss and the question whether to
 * quit. The win popup reports a better score through MissionBooks, waits behind a throbber for the
 * outcome and then goes to the main menu; without a better score it goes there directly. The loss
 * popup fills its texts and hands both taps to callbacks in its data model. The quit popup acts on
 * the running GameplayControllerPVE itself, so the order of its steps matters.
 */
#include "screens/mission/end_popups.h"
#include "backend/untold.h"
#include "base/format.h"
#include "base/register.h"
#include "core/game_state_manager.h"
#include "core/sound/play_sound.h"
#include "core/time/delayed_job.h"
#include "engine/scenes/scene.h"
#include "engine/ui/image.h"
#include "engine/ui/text.h"
#include "profile/items/base_item_set.h"
#include "profile/items/item_name.h"
#include "profile/user_profile.h"
#include "profile/user_profile_inventory.h"
#include "pve/gameplay_controller_pve.h"
#include "pve/mission_books.h"
#include "pve/pve_data.h"
#include "screens/common/grant_text.h"
#include "screens/mission/mission_views.h"
#include "services/ads/ad_system.h"
#include "ui/framework/loading_throbber.h"
#include "ui/framework/notice.h"
#include "ui/localization/sprite_strings.h"
#include "ui/widgets/grayscale_helper.h"

namespace {
constexpr Color earnedStar{1, 1, 1, 1}, missedStar{0, 0, 0, 0.55f};
constexpr Color gold{1, 0.85f, 0.29f, 1};

// Read afresh on each call, so that the balance before a report can be compared with the one after
// it.
int Coins() { return Ref(UserProfile::Current())->Inventory->SoftCurrency(); }

// A notice outlasts the way back to the map.
void ShowEarned(int coins, const std::string& reportId) {
    // The callback holds its own copy of the id, since the popup and its data model may be gone
    // when it runs.
    FloatingTextController::Show(GrantText({{coins, 0, {}}}), gold,
                                 [reportId] { Untold::StrikeOut(reportId); });
    PlaySound(SoundId::menu_reward_claim);
}

// "lasers, bombs and beams"
std::string NamesOf(const std::vector<std::string>& boosters) {
    std::string names;
    for (const std::string& id : boosters) {
        const BaseItem* item = UserProfile::Current()->BaseItemSet->Find(id);
        // An id that the item set does not know is left out of the text.
        if (!item) continue;
        std::string name = ItemName(*item);
        // std::tolower is undefined for a negative value, and a byte of a non-ASCII name can be
        // one where char is signed; hence the cast.
        name[0] = char(std::tolower(static_cast<unsigned char>(name[0])));
        // Three ids give "lasers", then "lasers, bombs", and the last one is joined through the
        // LIST_END text. A single name stands alone.
        names = names.empty()           ? name
                : id == boosters.back() ? GuiText("LIST_END", names, name)
                                        : Concat(names, ", ", name);
    }
    return names;
}
}  // namespace

// ---- Complete

void UIMissionCompletePopup::OnPrepare() {
    _adReward->SetActive(false);
    _adGrayscale->SetGrayscale(true);
    // With 2 stars, indices 0 and 1 get their full colour and index 2 turns into a dark shade.
    for (size_t i = 0; i < _stars.size(); ++i)
        _stars[i]->SetColor(int(i) < DataModel()->Stars ? earnedStar : missedStar);
    _stageLabel->SetText(MissionViews::LevelTitle(DataModel()->LevelNumber));
    _lifeCostText->object->SetActive(!DataModel()->BetterScore);  // a new star gives the life back
    _lifeCostText->SetText(GuiText("POPUP_MISSIONCOMPLETE_NO_NEW_STAR", MissionViews::OneLife()));
    _confettiLeft->SetActive(true);
    _confettiRight->SetActive(true);
}

void UIMissionCompletePopup::OnClaimButtonClicked() {
    // The flag is cleared as it is read, so one request brings one advert, and the next tap goes
    // straight to EndGameRequest.
    if (!std::exchange(DisplayAdUponCompletion, false)) return EndGameRequest(false);
    _adSystem->WatchInterstitialAd(AdType::After5PVEGames, [self = Ref(this)] {
        if (self) self->EndGameRequest(false);
    });
}

// Does nothing once the popup is leaving or while a report is out, so a repeated tap or the end of
// an advert cannot send a second report beside the first.
void UIMissionCompletePopup::EndGameRequest(bool adWatched) {
    if (_isLeaving || !_responseRecieved) return;
    if (!DataModel()->BetterScore) return Leave();
    // Must come before ReportWin: if the answer arrived within that call, clearing the flag
    // afterwards would leave the throbber waiting for good.
    _responseRecieved = false;
    // The balance is taken before the report goes out: 500 coins before and 620 after show 120 as
    // earned. A refusal still leaves the mission, while NoAnswer keeps the popup open with its
    // flag set for another try.
    auto onAnswer = [this, coinsBefore = Coins()](MissionBooks::Outcome outcome) {
        _responseRecieved = true;
        if (outcome == MissionBooks::Outcome::NoAnswer) return;  // he may claim again
        if (outcome == MissionBooks::Outcome::Refused) ShowNotice("FT_SOMETHINGWENTWRONG");
        if (Coins() > coinsBefore) ShowEarned(Coins() - coinsBefore, DataModel()->ReportId);
        Leave();
    };
    MissionBooks::ReportWin(*DataModel(), adWatched, this, onAnswer);
    GlobalLoadingThrobber::Show(this, [this] { return _responseRecieved; });
}

void UIMissionCompletePopup::Leave() {
    _isLeaving = true;
    // The mission may be left already: that is what closes an advert.
    if (GameStateManager::Current() && !GameStateManager::Current()->IsActive()) return;
    GameStateManager::GoToState(GameStateType::MainMenu);
}

// ---- Failed

void UIMissionFailPopup::OnPrepare() {
    _titleText->SetText(MissionViews::LevelTitle(DataModel()->Level));
    _descriptionText->SetText(GuiText("POPUP_MISSIONFAILED_SHOTS_INFO", DataModel()->HowManyAdditionalShots));
    _continueCostText->SetText(Concat(TMPSpriteStrings::HardCurrency, DataModel()->HCCost));
    _leaveCostText->SetText(MissionViews::OneLife());
    _speechBubbleAvatar->sprite = MissionViews::FaceOf(*_userProfile);
}

void UIMissionFailPopup::OnContinueButtonClicked() {
    // The callback is copied out first, so it outlives the data model if the call closes this
    // popup. An unset one makes the tap do nothing.
    if (auto call = DataModel()->OnContinue) call();
}

void UIMissionFailPopup::OnLeaveButtonClick() {
    if (auto call = DataModel()->OnLeave) call();
}

// ---- Quit

void UIPVEQuitConfirmationPopup::OnUpdateView() {
    _titleTMP->SetText(MissionViews::LevelTitle(_pveData->SelectedLevel));
    const auto* mission = Scenes::FindFirst<GameplayControllerPVE>();
    // Without a running mission, or with no boosters spent, the string is empty and the plain
    // question is shown.
    const std::string boosters = mission ? NamesOf(mission->spentBoosters) : "";
    _textTMP->SetText(boosters.empty() ? GuiText("MISSION_QUIT_TEXT")
                                       : GuiText("MISSION_QUIT_BOOSTERS", boosters));
    _leaveCostTMP->SetText(MissionViews::OneLife());
    _restartCostTMP->SetText(MissionViews::OneLife());
    // A restart costs a life, so with 0 left it is not offered.
    _restartButton->SetActive(_userProfile->Inventory->LifeCurrency() > 0);
}

void UIPVEQuitConfirmationPopup::OnLeaveButtonClick() {
    if (!TakesTaps()) return;
    // From here on TakesTaps refuses, so a second tap cannot end the mission twice.
    _isLeaving = true;
    MissionBooks::OnEnded();
    DelayedJob::AbortAll();
    Scenes::FindFirst<GameplayControllerPVE>()->QuitToMainMenu();
}

void UIPVEQuitConfirmationPopup::OnRestartButtonClick() {
    if (!TakesTaps()) return;
    UIPopupGroup::CloseAll();
    // Jobs still waiting belong to the old run; they have to go before Restart, or they would fire
    // into the new one.
    DelayedJob::AbortAll();
    Scenes::FindFirst<GameplayControllerPVE>()->Restart();
    // Last: without a line its popup opens at once, and must not be closed with the others.
    MissionBooks::Start();
}

void UIPVEQuitConfirmationPopup::OnKeepPlayingButtonClick() {
    if (TakesTaps()) UIPopupGroup::CloseAll();
}

REGISTER(UIMissionCompletePopup);
REGISTER(UIMissionFailPopup);
REGISTER(UIPVEQuitConfirmationPopupDM);
REGISTER(UIPVEQuitConfirmationPopup);
