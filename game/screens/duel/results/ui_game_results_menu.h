/*
 * Shows how a duel ended and leads on to a rematch or out of it. The data model brings the duel's
 * record, which Duel() hands to all parts of the show, and _step holds how far the player has
 * come. Buttons, duel events and the routines all move that one step through GoTo, which also
 * decides what is visible.
 */
#pragma once
#include "screens/duel/versus/ui_pvp_menu.h"

class Image;
class ParticleSystem;
class UIBallSelectPanel;
class UIGameChatRequestPanel;
class UIGameChatResponsePanel;
class UserProfile;
struct PVPGameInfo;
struct UIBuyGoldPopupDM;

struct UIGameResultsMenuDM : UIMenuDM {
    // To be filled in before the menu is opened: Duel() reads through it without a check.
    std::shared_ptr<PVPGameInfo> GameInfo;

    BOOST_DESCRIBE_CLASS(UIGameResultsMenuDM, (UIMenuDM), (), (), ())
};

// Tells who has won, hands out trophies, pot and chest, and offers a rematch.
class UIGameResultsMenu : public ViewOf<UIGameResultsMenuDM, UIPVPMenu> {
public:
    // Static, so that a listener needs no menu at hand. Raised once the step is Left, and before
    // the duel is told to go to the main menu.
    static inline Event<> onQuitButtonClicked;

    void OnRematchButtonClick();
    void OnQuitButtonClick();
    bool RematchAvailable() const;
    void ShowRibbon();
    void AnimateChest(const std::string& chestId);

private:
    Ref<Object> _rematchButton, _continueButton, _ballSelectContainer, _waitingSign;
    Ref<Object> _ribbonWon, _ribbonLost, _ribbonDraw;
    Ref<Object> _tutorialBubble1, _tutorialBubble2;
    Ref<Object> _chestReward, _noRoomForChest;  // what a victory brought, or why nothing
    Ref<Text> _rematchPriceTMP;
    Ref<Image> _chestRewardImage;
    Ref<ParticleSystem> _confettiLeft, _confettiRight;
    Ref<UIBallSelectPanel> _ballSelectPanel;
    Ref<UIGameChatRequestPanel> _localChat;
    Ref<UIGameChatResponsePanel> _remoteChat;
    Ref<UserProfile> _userProfile;

    // The order counts: GoTo takes everything from Offer to Waiting as needing an opponent, so a
    // new step of that kind belongs between these two.
    enum class Step { Rewards, Offer, BuyingCoins, ChoosingBall, Waiting, Agreed, NoRematch, Left };
    Step _step = Step::Rewards;
    // Kept after opening, so that LoseOpponent can close this very popup when the opponent goes
    // while it is up.
    std::shared_ptr<UIBuyGoldPopupDM> _coinOffer;

    // Valid only while the menu has its data model.
    const PVPGameInfo& Duel() const { return *DataModel()->GameInfo; }

    void OnInit() override;
    void OnUpdateView() override;
    void OnDeInit() override;
    void OnSecondPlayerQuit() override;
    void OnConnectionLost() override;
    bool LoseOpponent();  // false when he was gone already, or no longer matters

    void ShowPlayers();
    void HideRibbons();
    void ThrowConfetti();
    void ShowTutorialHints();
    Routine SayVictoryLine();
    Routine ShowRewards();
    bool AnimateTrophies();  // false when there is nothing to show
    Routine PayOutPot(int coins);
    void HideChest();

    void GoTo(Step step);  // shows what belongs to it, and nothing else
    bool CanPayFee() const;
    void OfferCoins();
    Routine AwaitCoins();
    void ChooseBall();
    void OnBallSelected();
    void OnRematch();
    void TakeStakesBack();

    BOOST_DESCRIBE_CLASS(UIGameResultsMenu, (UIPVPMenu), (OnRematchButtonClick, OnQuitButtonClick), (),
                         (_rematchButton, _continueButton, _ballSelectContainer, _waitingSign, _ribbonWon,
                          _ribbonLost, _ribbonDraw, _tutorialBubble1, _tutorialBubble2, _chestReward,
                          _noRoomForChest, _rematchPriceTMP, _chestRewardImage, _confettiLeft, _confettiRight,
                          _ballSelectPanel, _localChat, _remoteChat, _userProfile))
};
