/*
 * Runs the screen after a duel as a small state machine. OnUpdateView resets it to Rewards and
 * starts ShowRewards, which plays trophies, pot and chest one after another and then moves on to
 * Offer. From there the rematch button leads through buying coins, if they are short, and choosing
 * a ball to Waiting, and the duel's own event brings Agreed. GoTo is where _step is written, and
 * it may turn the wish into NoRematch, so callers that go on look at _step again afterwards. A
 * lost opponent or a quit can cut in during the show as well as during the offer.
 */
#include "screens/duel/results/ui_game_results_menu.h"
#include <cmath>
#include "backend/backend_client.h"
#include "backend/untold.h"
#include "base/format.h"
#include "base/register.h"
#include "config/sprites_manager.h"
#include "core/game_state_manager.h"
#include "core/sound/play_sound.h"
#include "engine/draw/particles.h"
#include "engine/scenes/scene.h"
#include "engine/ui/image.h"
#include "engine/ui/text.h"
#include "profile/shop/transaction.h"
#include "profile/tutorial_controller.h"
#include "profile/user_profile.h"
#include "profile/user_profile_inventory.h"
#include "pvp/game_pvp_game_state.h"
#include "pvp/gameplay_controller_pvp.h"
#include "pvp/network_game_controller.h"
#include "pvp/online/online_duel.h"
#include "screens/arena_select/ui_ball_select_panel.h"
#include "screens/common/close_popup.h"
#include "screens/duel/chat/ui_game_chat_request_panel.h"
#include "screens/duel/chat/ui_game_chat_response_panel.h"
#include "screens/duel/players/ui_speech_bubble_panel.h"
#include "screens/duel/results/ui_buy_gold_popup.h"
#include "screens/duel/versus/ui_gameplay_avatar_panel.h"
#include "screens/social_network/facebook_login_popup.h"
#include "ui/framework/floating_text.h"
#include "ui/localization/gui_text.h"
#include "ui/localization/sprite_strings.h"
#include "ui/widgets/currency_animation.h"

namespace {
// Seconds.
constexpr float stepTime = 2;  // for the ribbon, the trophies, the coins' flight, and the chest
// The victory line runs beside ShowRewards, not within it: it comes at 1.5 s, half a second before
// the ribbon's 2 s are over.
constexpr float timeBeforePayOut = 1, timeBeforeVictoryLine = 1.5f;
}  // namespace

void UIGameResultsMenu::OnInit() {
    UIPVPMenu::OnInit();
    _ballSelectPanel->Init(this);
    // Both events are static and know nothing of this menu's life, so OnDeInit must take the
    // handlers off again.
    UIBallSelectPanel::OnBallSelected.Add(this, &UIGameResultsMenu::OnBallSelected);
    GameplayControllerPVP::onRematch.Add(this, &UIGameResultsMenu::OnRematch);
}

void UIGameResultsMenu::OnDeInit() {
    UIBallSelectPanel::OnBallSelected.RemoveAll(this);
    GameplayControllerPVP::onRematch.RemoveAll(this);
}

// ---- The result

void UIGameResultsMenu::OnUpdateView() {
    // A show still running from an earlier update would go on beside the new one and open the
    // offer too early.
    StopRoutines();
    // Rewards needs no opponent, so GoTo takes it as it is and hides all four controls.
    GoTo(Step::Rewards);
    HideCoins();
    _versus->SetActive(false);
    HideChest();
    _rematchPriceTMP->SetText(Format("{0:n0}{1}", Duel().Arena->EntryFee(), TMPSpriteStrings::SoftCurrency));
    ShowPlayers();
    ShowRibbon();
    MatchResult result = Duel().LocalPlayerMatchResult;
    // Written on each update and not only after a victory, so that a defeat clears an earlier win.
    UIFacebookLoginPopupDM::LastMatchWasWon = result == MatchResult::Win;
    if (result == MatchResult::Win) ThrowConfetti();
    // The tutorial has its hints in place of the spoken line, and a draw has no winner to speak
    // it.
    if (GameplayController::Tutorial())
        ShowTutorialHints();
    else if (result != MatchResult::Draw)
        StartRoutine(SayVictoryLine());
    StartRoutine(ShowRewards());
}

void UIGameResultsMenu::ShowPlayers() {
    const PlayerProps &player = Duel().LocalPlayer, &opponent = Duel().RemotePlayer;
    MatchResult result = Duel().LocalPlayerMatchResult;
    // The flag is true for the winner's card only; after a draw it is false for both.
    _localAvatarPanel->Initialize(player, result == MatchResult::Win);
    _localAvatarPanel->FlipAvatar();
    // Levels are counted from 0 in the data and shown from 1, so a stored 4 is passed on as 5.
    _localAvatarPanel->ShowAvatarLevel(true, player.AvatarLevel + 1);
    _localAvatarPanel->ActivateVipFrame(player.isVip);
    _remoteAvatarPanel->Initialize(opponent, result == MatchResult::Lose);
    _remoteAvatarPanel->SetAlternateColor();
    _remoteAvatarPanel->ShowAvatarLevel(false, opponent.AvatarLevel + 1);
    _remoteAvatarPanel->ActivateVipFrame(opponent.isVip);
}

void UIGameResultsMenu::ShowRibbon() {
    MatchResult result = Duel().LocalPlayerMatchResult;
    _ribbonWon->SetActive(result == MatchResult::Win);
    _ribbonLost->SetActive(result == MatchResult::Lose);
    _ribbonDraw->SetActive(result == MatchResult::Draw);
    // A draw sounds like a defeat. The sound comes again when the ribbon returns after the coin
    // offer.
    PlaySound(result == MatchResult::Win ? SoundId::gameplay_match_won : SoundId::gameplay_match_lost);
}

void UIGameResultsMenu::HideRibbons() {
    for (Object* ribbon : {_ribbonWon.Get(), _ribbonLost.Get(), _ribbonDraw.Get()}) ribbon->SetActive(false);
}

// It falls to the bottom of the screen, also when the camera stands on its head.
void UIGameResultsMenu::ThrowConfetti() {
    for (ParticleSystem* cannon : {_confettiLeft.Get(), _confettiRight.Get()}) {
        // Only the sign is taken from the up vector: a gravity of 0.5 becomes -0.5 when up.y is
        // -1. A multiplication would turn it back on the second throw, while this gives the same
        // result however often it runs.
        for (ParticleSystem* color : cannon->FindAllInChildren<ParticleSystem>())
            color->gravity = std::copysign(color->gravity, object->Up().y);
        cannon->Play();
    }
}

void UIGameResultsMenu::ShowTutorialHints() {
    _tutorialBubble1->SetActive(true);
    _tutorialBubble2->SetActive(true);
    // The labels are found by their object's name in the whole scene, so renaming them there would
    // leave them standing behind the hints.
    for (Text* text : Scenes::FindAll<Text>())
        if (text->object->name == "NameLabel") text->object->SetActive(false);
    TutorialController::CompleteTutorialStep(TutorialStep::win_screen);
}

Routine UIGameResultsMenu::SayVictoryLine() {
    using enum UISpeechBubblePanel::Situation;
    // Not to be started for a draw: hasWon would be false, and the opponent would speak as if he
    // had won. OnUpdateView sees to that.
    bool hasWon = Duel().LocalPlayerMatchResult == MatchResult::Win;
    std::string line =
        UISpeechBubblePanel::DrawLine((hasWon ? Duel().LocalPlayer : Duel().RemotePlayer).AvatarId, MatchWin);
    // With no line to say, no bubble opens.
    if (line.empty()) co_return;
    co_await Seconds{timeBeforeVictoryLine};
    if (hasWon)
        _localChat->DisplayRawMessage(line);
    else
        _remoteChat->ShowMessageRaw(line);
}

// ---- The rewards

Routine UIGameResultsMenu::ShowRewards() {
    // Each part waits only when it has something to show. A victory with trophies, pot and chest
    // takes 2 + 2 + 3 + 2 = 9 seconds up to the offer, a draw without a pot just these 2.
    co_await Seconds{stepTime};
    if (AnimateTrophies()) co_await Seconds{stepTime};
    // What both players get together: 100 and 0 after a victory make a pot of 100, and so do 50
    // and 50 after a draw.
    const int pot = Duel().CoinsBrought + Duel().CoinsForOpponent();
    if (pot > 0) co_await PayOutPot(pot);
    if (Duel().LocalPlayerMatchResult == MatchResult::Win) {
        // Set apart from the chest below, so that the note also appears when there is no chest to
        // show.
        _noRoomForChest->SetActive(Duel().AreChestsFull);
        if (Duel().ChestData) {
            AnimateChest(Duel().ChestData->ChestId);
            co_await Seconds{stepTime};
        }
    }
    // Reached only when the show has run to its end. Who quits before that has the report struck
    // out by OnQuitButtonClick.
    Untold::StrikeOut(Duel().ReportId);
    // A player who quit during the show must stay at Left. If the opponent has gone meanwhile,
    // GoTo makes NoRematch of this.
    if (_step == Step::Rewards) GoTo(Step::Offer);
}

bool UIGameResultsMenu::AnimateTrophies() {
    const MatchResult result = Duel().LocalPlayerMatchResult;
    const int own = Duel().TrophiesChange, opponents = Duel().TrophiesForOpponent();
    // One change is enough: with 0 for the player and -8 for the opponent both cards are animated.
    if (result == MatchResult::Draw || (own == 0 && opponents == 0)) return false;
    _localAvatarPanel->AnimateTrophies(own);
    _remoteAvatarPanel->AnimateTrophies(opponents);
    return true;
}

Routine UIGameResultsMenu::PayOutPot(int coins) {
    MatchResult result = Duel().LocalPlayerMatchResult;
    bool isDraw = result == MatchResult::Draw;
    // After a draw the local card takes the first flight and the remote card the second.
    Ref<UIGameplayAvatarPanel> first = result == MatchResult::Lose ? _remoteAvatarPanel : _localAvatarPanel;
    // A pot of 100 goes whole to the winner, or as 50 to each after a draw. An odd pot is rounded
    // down, 101 to 50.
    const int share = isDraw ? coins / 2 : coins;
    ShowCoins(coins);
    // The cards that receive something start from 0 before the coins set out; a loser's card is
    // left as it is.
    first->ShowCoins(0);
    if (isDraw) _remoteAvatarPanel->ShowCoins(0);
    co_await Seconds{timeBeforePayOut};
    Vector3 pot = _coinsLabel->object->Position();
    // Only this flight is given the pot's label. The second one of a draw gets none, or two
    // flights would work on the same number.
    _anim1->Animate(pot, first->CoinsPosition(), share, _coinsLabel, first->CoinsLabel());
    if (isDraw)
        _anim2->Animate(pot, _remoteAvatarPanel->CoinsPosition(), share, nullptr,
                        _remoteAvatarPanel->CoinsLabel());
    co_await Seconds{stepTime};
    HideCoins();
}

void UIGameResultsMenu::AnimateChest(const std::string& chestId) {
    _chestRewardImage->sprite = SpritesManager::GetSprite(SpriteType::Chest, chestId);
    _chestReward->SetActive(true);
    PlaySound(SoundId::menu_chest_reward);
}

void UIGameResultsMenu::HideChest() {
    _chestReward->SetActive(false);
    _noRoomForChest->SetActive(false);
}

// ---- The rematch

bool UIGameResultsMenu::RematchAvailable() const {
    // Looked up on each call, and allowed to be absent: without it nothing is known against the
    // opponent.
    auto* network = Scenes::FindFirst<NetworkGameController>();
    return !GameplayController::Tutorial() && !BackendClient::IsOutdated() && !_secondPlayerQuit &&
           !Duel().PlayerQuit && !(network && network->IsOpponentMissing());
}

// The opponent may go at any time, so every step on the way to a rematch asks anew.
void UIGameResultsMenu::GoTo(Step step) {
    // Rests on the order in the enum: Offer, BuyingCoins, ChoosingBall and Waiting lie together.
    // Agreed is outside, so a rematch already settled is not called off here.
    bool needsOpponent = step >= Step::Offer && step <= Step::Waiting;
    // Asking for ChoosingBall after the opponent has quit ends in NoRematch, with the continue
    // button on.
    _step = needsOpponent && !RematchAvailable() ? Step::NoRematch : step;
    // Each of the four controls belongs to one step. Rewards, BuyingCoins, Agreed and Left show
    // none of them.
    _rematchButton->SetActive(_step == Step::Offer);
    _ballSelectContainer->SetActive(_step == Step::ChoosingBall);
    _waitingSign->SetActive(_step == Step::Waiting);
    _continueButton->SetActive(_step == Step::NoRematch);
}

void UIGameResultsMenu::OnRematchButtonClick() {
    // The first click leaves Offer, so a second one finds another step and does nothing.
    if (_step == Step::Offer) CanPayFee() ? ChooseBall() : OfferCoins();
}

bool UIGameResultsMenu::CanPayFee() const {
    const UserProfileInventory* inventory = _userProfile->Inventory.get();
    // Without an inventory the fee counts as payable, so the coin offer comes only when a balance
    // is known to be too low.
    return !inventory || inventory->HasEnoughCurrency(CurrencyCode::Coins, Duel().Arena->EntryFee());
}

// Buying them may fail.
Routine UIGameResultsMenu::AwaitCoins() {
    while (Transaction::IsInProgress()) co_await NextFrame{};
    // The opponent may have gone during the wait, hence the look at the step. The balance decides,
    // not the outcome of the purchase: if it is still too low, the offer simply opens again.
    if (_step == Step::BuyingCoins) CanPayFee() ? ChooseBall() : OfferCoins();
}

void UIGameResultsMenu::OfferCoins() {
    GoTo(Step::BuyingCoins);
    // GoTo may have found the opponent gone, and then there is no use in selling coins for a
    // rematch.
    if (_step != Step::BuyingCoins) return;
    HideRibbons();
    // Makes the popup's three answers. An answer counts only while the menu lives and still stands
    // at BuyingCoins; one that comes later must not pull it back from NoRematch or Left.
    auto leadsTo = [self = Ref(this)](Step step) {
        return [self, step] {
            if (!self || self->_step != Step::BuyingCoins) return;
            // Accepting only means that the purchase has begun, so the step stays at BuyingCoins
            // until AwaitCoins has seen it end.
            if (step == Step::ChoosingBall) return void(self->StartRoutine(self->AwaitCoins()));
            self->ShowRibbon();
            self->GoTo(step);
        };
    };
    _coinOffer = std::make_shared<UIBuyGoldPopupDM>(Duel().Arena->EntryFee());
    _coinOffer->onAccept = leadsTo(Step::ChoosingBall);
    _coinOffer->onNotEnoughtHC = leadsTo(Step::NoRematch);
    _coinOffer->onClose = leadsTo(Step::Offer);
    UIPopupGroup::Open(_coinOffer);
}

void UIGameResultsMenu::ChooseBall() {
    GoTo(Step::ChoosingBall);
    if (_step != Step::ChoosingBall) return;
    _ballSelectPanel->Initialize(Duel().Arena->Tier());
    // With nothing to choose from, no event would come from the panel, so the way goes on as if a
    // ball had been picked.
    if (!_ballSelectPanel->HasBalls()) OnBallSelected();
}

void UIGameResultsMenu::OnBallSelected() {
    // The event belongs to the panel's class and not to one panel, so it is heeded only while this
    // menu asks for a ball.
    if (_step != Step::ChoosingBall) return;
    if (!CanPayFee()) return OfferCoins();  // he has bought balls with it
    GoTo(Step::Waiting);
    // If the opponent has gone in the meantime, neither the chat nor the duel may hear of a wish
    // for a rematch.
    if (_step != Step::Waiting) return;
    _localChat->SendChatMessage("CHAT_REMATCH");
    if (auto* duel = Scenes::FindFirst<GameplayControllerPVP>()) duel->OnBallSelected();
}

void UIGameResultsMenu::OnRematch() {
    // The event also reaches a menu that isn't shown, and one whose player has already chosen to
    // leave.
    if (!object->IsActive() || _step == Step::Left) return;
    GoTo(Step::Agreed);
    // Cuts off a show of rewards that still runs. It has to come before the start below, or it
    // would stop the stakes' animation as well.
    StopRoutines();
    StartRoutine(CoinsAnimation(0));
    _localChat->HideChatPanel();
    HideChest();
}

void UIGameResultsMenu::OnSecondPlayerQuit() {
    // Both ways of losing him go through LoseOpponent, which is true for the first alone, so he is
    // not reported gone twice.
    if (LoseOpponent()) _remoteChat->ShowMessage("CHAT_QUIT");
}

void UIGameResultsMenu::OnConnectionLost() {
    if (LoseOpponent()) FloatingTextController::Show(GuiText("RESULTS_LINE_DOWN"));
}

bool UIGameResultsMenu::LoseOpponent() {
    // Before the menu is opened there is no data model, and Duel() below would read through null.
    if (!DataModel() || _secondPlayerQuit || _step == Step::Left) return false;
    // Once both have agreed, also without hearing of it, it is the next duel that waits for him. The duel
    // tells when no rematch can come any more.
    auto* duel = Scenes::FindFirst<GameplayControllerPVP>();
    if (duel && duel->Online() && duel->Online()->MayGoOn()) return false;
    // Called by its class's name, since a plain call would go to the override and from there back
    // into this method.
    UIPVPMenu::OnSecondPlayerQuit();
    // The show may run on to its end; its last GoTo then finds that no rematch is to be had.
    if (_step == Step::Rewards) return true;
    // Remembered here, because GoTo overwrites the step.
    const bool isBuyingCoins = _step == Step::BuyingCoins;
    if (_step == Step::Agreed) TakeStakesBack();
    GoTo(Step::NoRematch);
    HideCoins();
    if (!isBuyingCoins) return true;
    // The popup's answers are ignored from now on, as the step is no longer BuyingCoins, so the
    // ribbon has to be brought back here.
    ShowRibbon();
    StartRoutine(CloseWhenCurrent(_coinOffer));
    return true;
}

// They fly into the pot before anybody pays.
void UIGameResultsMenu::TakeStakesBack() {
    StopRoutines();
    _versus->SetActive(false);
    // The flights run routines of their own, which stopping those of the menu doesn't reach.
    for (CurrencyAnimation* flight : {_anim1.Get(), _anim2.Get()}) flight->StopRoutines();
    // With a fee of 100 both cards read 100 again. A free arena had no stakes, and its cards are
    // left alone.
    if (const int fee = Duel().Arena->EntryFee(); fee > 0)
        for (UIGameplayAvatarPanel* card : {_localAvatarPanel.Get(), _remoteAvatarPanel.Get()})
            card->ShowCoins(fee);
}

void UIGameResultsMenu::OnQuitButtonClick() {
    if (_step == Step::Left) return;
    // First of all, so that whatever the calls below set off already finds the menu left and a
    // late rematch is ignored.
    GoTo(Step::Left);
    Untold::StrikeOut(Duel().ReportId);  // the ribbon has told him, and he wants no more of it
    if (GameplayController::Tutorial()) TutorialController::CompleteTutorialStep(TutorialStep::tutorial_end);
    auto* state = GameStateManager::GetState<GamePVPGameState>();
    // Written after a defeat only; after another result the state keeps the value it had.
    if (state && Duel().LocalPlayerMatchResult == MatchResult::Lose)
        state->CoinsAvailableForRecovery = Duel().Arena->Recovery();
    onQuitButtonClicked();
    if (auto* duel = Scenes::FindFirst<GameplayControllerPVP>()) duel->QuitToMainMenu();
}

REGISTER(UIGameResultsMenuDM);
REGISTER(UIGameResultsMenu);
