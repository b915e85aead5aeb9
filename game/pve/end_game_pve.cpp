/*
 * Decides after a turn whether the mission is lost, won or goes on, and carries out its end. A
 * loss opens an offer whose answers come back later through OnContinue and OnLeaveGame; two flags
 * make sure that an answer counts only while a choice is open and no revive is being asked for. A
 * win, a refused offer, a test run and the console command all meet in EndGame, which tells test
 * runs from real games before anything is booked or shown.
 */
#include "pve/end_game_pve.h"
#include <algorithm>
#include "base/parse_number.h"
#include "base/register.h"
#include "config/init_data.h"
#include "core/sound/play_sound.h"
#include "match/aiming/auto_test_data.h"
#include "match/match_mode.h"
#include "profile/screen_requests.h"
#include "profile/user_profile.h"
#include "profile/user_profile_inventory.h"
#include "profile/user_profile_statistics.h"
#include "pve/gameplay_controller_pve.h"
#include "pve/mission_books.h"
#include "pve/mission_popups.h"
#include "pve/pve_data.h"
#include "ui/framework/loading_throbber.h"
#include "ui/framework/ui_popup.h"

namespace {
// It opens no popup, and leaves the account alone.
bool IsTestRun() { return MatchMode::inTestMode || AutoTestData::Active(); }
}  // namespace

GameplayControllerPVE* GameplayStateEndGamePVE::Controller() const {
    return static_cast<GameplayControllerPVE*>(_controller.Get());
}

void GameplayStateEndGamePVE::OnInitialize() {
    // The command holds a bare pointer to this state, so OnDestroy has to take it back before the
    // state is gone.
    DebugConsole::RegisterCommand("win",
                                  [this](const DebugConsole::Arguments& args) { return WinLevel(args); });
}

void GameplayStateEndGamePVE::OnDestroy() { DebugConsole::UnRegisterCommand("win"); }

void GameplayStateEndGamePVE::OnEnter() {
    // The loss is checked first, so it outweighs a cleared board. When neither holds, the mission
    // goes on with the next state.
    if (EnemyBlocksReachedPlayer(PlayerType::Bottom)) return Fail();
    if (!Controller()->IsCleared()) return _controller->NextState();
    LogInfo("Player won the game");
    EndGame(true);
}

void GameplayStateEndGamePVE::Fail() {
    if (IsTestRun()) return EndGame(false);
    const int revives = Controller()->AmountOfExtraContinueUsed;
    LogError("How many player has tried to revivew: ", revives);
    const GameConfig& config = _controller->InitData()->GameConfigs;
    const std::vector<int>& prices = config.ReviveCost;

    auto offer = std::make_shared<UIMissionFailPopupDM>();
    // The price rises with each revive and stays at the last entry: with costs 10, 20, 50 the
    // first revive costs 10, and the third and all later ones 50. The empty list is handled first
    // because size() - 1 would wrap around.
    offer->HCCost = prices.empty() ? 0 : prices[std::min(size_t(revives), prices.size() - 1)];
    offer->HowManyAdditionalShots = config.AdditionalShotsAfterRevive;
    offer->Level = Controller()->Campaign()->SelectedLevel;
    // The price is kept with the callback, so the balance is checked against the same sum that the
    // offer shows.
    offer->OnContinue = [self = Ref(this), price = offer->HCCost] {
        if (self) self->OnContinue(price);
    };
    offer->OnLeave = [self = Ref(this)] {
        if (self) self->OnLeaveGame();
    };
    // Set before the popup opens, since both answers are ignored while it is false.
    _awaitsChoice = true;
    UIPopupGroup::Open(offer);
    PlaySound(SoundId::gameplay_level_failed);
}

void GameplayStateEndGamePVE::OnContinue(int price) {
    if (!_awaitsChoice || !_callbackRecieved) return;
    // With too little money the choice stays open: he can come back and try again, or leave.
    if (UserProfile::Current()->Inventory->HardCurrency() < price)
        return ScreenRequests::onOpenNotEnoughBucks(price);
    _callbackRecieved = false;  // first: without a line the answer comes inside the call
    MissionBooks::Revive(this, [this](bool isRevived) {
        _callbackRecieved = true;
        // The choice is used up only by a successful revive; after a failed one he can still
        // answer the offer. If the state was left in the meantime, OnExit has cleared the flag and
        // a late answer does nothing here.
        if (!isRevived || !std::exchange(_awaitsChoice, false)) return;
        ++Controller()->AmountOfExtraContinueUsed;
        Controller()->UseLifeSaver();
    });
    GlobalLoadingThrobber::Show(this, [this] { return _callbackRecieved; });
}

void GameplayStateEndGamePVE::OnLeaveGame() {
    // Leaving is refused while a revive is under way, so that the mission cannot end under a
    // purchase.
    if (!_awaitsChoice || !_callbackRecieved) return;
    EndGame(false);
    _controller->QuitToMainMenu();
}

void GameplayStateEndGamePVE::EndGame(bool win) {
    // Set before the base game ends, so that whatever runs in there can already read the result.
    Controller()->LocalPlayerWon = win;
    _controller->EndGame();
    if (TryReportAITest(win)) return;
    if (MatchMode::inTestMode) return GameplayControllerPVE::onTestGameEnded(false);
    MissionBooks::OnEnded();
    if (win) ShowWin();
}

bool GameplayStateEndGamePVE::TryReportAITest(bool win) {
    if (!AutoTestData::Active()) return false;
    bool wantsMore = AutoTestData::instance->Add(Controller()->Score(), Controller()->Rank(), win,
                                                 _controller->CurrentTurn());
    GameplayControllerPVE::onTestGameEnded(wantsMore);
    // Only after the event, whose listeners may still read the data of the last game.
    if (!wantsMore) AutoTestData::Dispose();
    return true;
}

void GameplayStateEndGamePVE::ShowWin() {
    PVEData& campaign = *Controller()->Campaign();
    auto result = std::make_shared<UIMissionCompletePopupDM>();
    result->LevelNumber = campaign.SelectedLevel;
    result->LevelId = campaign.GetLevelIdByLevel(result->LevelNumber);
    result->PreviousStars = campaign.StarsEarned(result->LevelNumber);
    result->Stars = Controller()->Rank();
    result->BetterScore = result->PreviousStars < result->Stars;
    result->Reward = campaign.LevelReward(result->LevelNumber, result->Stars, result->PreviousStars);
    // Only the gain is added: going from 1 star to 3 adds 2. The sum is provisional until the
    // server's answer is booked in MissionBooks.
    if (UserProfile* profile = UserProfile::Current(); profile && result->BetterScore)
        profile->Statistics->SetMissionStars(profile->Statistics->MissionStars() + result->Stars -
                                             result->PreviousStars);
    // Kept before the popup opens, because this also gives the result the ReportId under which it
    // is reported later.
    if (result->BetterScore) MissionBooks::KeepWin(*result);
    UIPopupGroup::Open(result);
    PlaySound(SoundId::gameplay_level_finished);
}

bool GameplayStateEndGamePVE::WinLevel(const DebugConsole::Arguments& args) {
    if (args.size() < 2) return false;
    const std::optional<int> stars = ParseNumber<int>(args[1]);
    if (!stars) return false;
    // The rank must be set before EndGame, as ShowWin reads the stars from it. "win 0" counts as 1
    // star, and too high a number as the most there are.
    Controller()->SetScoreAndRank(0, std::clamp(*stars, 1, Campaign::mostStars));
    EndGame(true);
    return true;
}

REGISTER(GameplayStateEndGamePVE);
