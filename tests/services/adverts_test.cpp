/*
 * Watches adverts in the running game and checks what they leave behind: coins, events, calls to
 * the server and the callback's answer. A rewarded advert pays when it is closed after its
 * countdown of five seconds; closing it sooner pays nothing. An interstitial one stands between a
 * mission's claim and the sending of its result. One test puts in its own provider before the game
 * starts and raises the advert's events by hand, to set their order itself.
 */
#include "base/date_conversions.h"
#include "config/init_data.h"
#include "core/store/prefs_keys.h"
#include "engine/scenes/resources.h"
#include "pve/pve_data.h"
#include "screens/menu/outgame_scene.h"
#include "screens/mission/end_popups.h"
#include "services/ads/ad_system.h"
#include "tests/services/services_test.h"

namespace {
constexpr const char* noAdvert = "The video was not played to its end.";
constexpr const char* claimPayback = "Payback/Window/Content/Claim";

class Adverts : public ServicesTest {
protected:
    static AdSystem& System() { return *Resources::FindAsset<AdSystem>("AdSystem"); }
};

TEST_F(Adverts, ThePaybackIsPaidForOneWatchedToItsEndAndOnceAnHour) {
    StartInMenu();
    PlayDuel(MatchResult::Lose);
    const int coins = Inventory().SoftCurrency(), recovery = FirstArena().Recovery();
    Tap(claimPayback);
    WatchAdvert(4);
    EXPECT_EQ(server->Count("WatchAdRecoverCoins"), 0);

    Tap(claimPayback);
    WaitFor("Your reward in 5…");
    WatchAdvert(5.2);
    EXPECT_EQ(Inventory().SoftCurrency(), coins + recovery);
    // The first four events are of the advert that was broken off, so no earned follows them. The
    // prompt comes once because the window stayed open, and earned comes after close.
    EXPECT_THAT(
        Names("event", "_ad_"),
        ElementsAre("rewarded_ad_prompt", "rewarded_ad_click", "rewarded_ad_open", "rewarded_ad_close",
                    "rewarded_ad_click", "rewarded_ad_open", "rewarded_ad_close", "rewarded_ad_earned"));
    EXPECT_EQ(Events("rewarded_ad_earned").at(0)["type"], "Recovery");

    Tap("SpecialOffer/Window/Close");
    PlayDuel(MatchResult::Lose);
    Wait(0.5);
    EXPECT_FALSE(Sees(claimPayback));

    // The hour is measured from the stored time. The last case puts it 30 days into the future, as
    // when the clock has been set back, and that must not lock the offer.
    for (auto [minutesAgo, isOffered] : {std::pair{59, false}, {61, true}, {-30 * 24 * 60, true}}) {
        Prefs::SetString(PrefsKeys::RecoveryAdTime,
                         std::to_string(ToTimestamp(DateTime::UtcNow().AddMinutes(-minutesAgo))));
        EXPECT_EQ(UIOutgameSceneController::CanWatchAd(), isOffered) << minutesAgo;
    }
}

TEST_F(Adverts, TheCardTakesTapsAndTheBackKeyAndAnEarnedOneStartsTheMissionWithMoreBalls) {
    StartInMenu();
    Offer(1);
    Tap("Buttons/WatchAd");
    Wait(0.3);
    EXPECT_FALSE(CanTap("Buttons/Play"));
    PressKey("Escape");
    // The second press must end at the card as well and not go on to quit the game.
    PressKey("Escape");
    Wait(0.5);
    EXPECT_FALSE(AdvertCard::IsShown());
    EXPECT_FALSE(App::IsQuitting());

    Tap("Buttons/WatchAd");
    WatchAdvert(5.2);
    WaitFor("Boosters/Window/Content/Play");
    EXPECT_EQ(LevelData::current->BonusBalls,
              Resources::FindAsset<InitData>("InitData")->GameConfigs.BallsToGetForAd);
}

TEST_F(Adverts, AMissionsResultIsSentAfterItsAdvertAlsoWhenAChangeOfStateClosesThat) {
    StartInMenu();
    int changes = 0;
    GameStateManager::Instance()->onStateChanged.Add(&listener, [&](GameStateType) { ++changes; });
    for (int round = 0; round < 3; ++round) {  // in the last there is no new star, and nothing to send
        BeginMission();
        // The first round earns one star and the second two; the third brings no more, so
        // StarsEarned goes 1, 2, 2.
        if (round == 1) Mission()->SetScoreAndRank(5000, 2);
        PlayTurn();
        UIMissionCompletePopup::DisplayAdUponCompletion = true;
        Tap("Claim");
        Wait(1);
        // Counted while the advert is still up: this round's result has not gone out, so the count
        // is that of the rounds before, 0, 1 and 2.
        EXPECT_EQ(server->Count("UpdatePVEProgress"), round);
        changes = 0;
        round == 0 ? Tap("Advert/Close") : Mission()->QuitToMainMenu();
        WaitForMap();
        EXPECT_FALSE(AdvertCard::IsShown());
        EXPECT_EQ(Resources::FindAsset<PVEData>("PVEData")->StarsEarned(1), std::min(round + 1, 2));
        // Counting starts again just before the way out, so the one change is the return to the
        // map, whether a tap or the mission's end closed the advert.
        EXPECT_EQ(changes, 1);
    }
    EXPECT_EQ(Events("interstitial_ad_close").size(), 3u);
}

TEST_F(Adverts, AReloadEndsOneAndTheNextIsReady) {
    StartInMenu();
    std::vector<bool> rewards;
    auto watch = [&] {
        System().WatchRewardedVideoAd(AdType::Recovery, [&](bool is) { rewards.push_back(is); });
    };
    watch();
    Skip(5.5);
    Reload();
    EXPECT_FALSE(AdvertCard::IsShown());
    watch();
    WatchAdvert(1);
    // The first advert had run past its five seconds, yet the reload dropped it without an answer;
    // the single false is the second one's, closed after one second.
    EXPECT_THAT(rewards, ElementsAre(false));
}

TEST_F(Adverts, TheTipsComeInTheirOrderAlsoAfterAReload) {
    StartInMenu();
    auto expectTip = [](const char* title) {
        System().WatchRewardedVideoAd(AdType::Recovery, {});
        WaitFor("Advert/Close");
        EXPECT_TRUE(Sees(title)) << title;
        Tap("Advert/Close");
        WaitUntil([] { return !AdvertCard::IsShown(); }, "the advert's end");
        Wait(0.3);
    };
    expectTip("Find the gap");
    expectTip("Balls wear out");
    Reload();
    expectTip("Stop the knights");
    // After the last tip the row starts over, and so it does when the stored key is one that the
    // game doesn't know.
    for (const char* last : {"AD_TIP_STARS", "AD_TIP_OF_AN_OLDER_GAME"}) {
        Prefs::SetString(PrefsKeys::LastTip, last);
        expectTip("Find the gap");
    }
}

// It does nothing by itself: the test raises its adverts' events.
struct HandProvider : AdProvider {
    struct HandAdvert : Advert {
        bool isLoaded = false;
        void Load() override {}
        bool IsLoaded() const override { return isLoaded; }
        void Show() override {}
    };
    std::vector<std::shared_ptr<HandAdvert>> recoveries;

    std::shared_ptr<Advert> Create(AdUnitType, const std::string& unitId) override {
        auto advert = std::make_shared<HandAdvert>();
        if (unitId == "recovery") recoveries.push_back(advert);
        return advert;
    }
    // The flag is set before the event, so a listener that asks IsLoaded hears true. The reference
    // outlives later requests, because the list holds pointers and not the adverts themselves.
    HandAdvert& Loaded() {
        recoveries.back()->isLoaded = true;
        recoveries.back()->onLoaded();
        return *recoveries.back();
    }
};

TEST_F(Adverts, AProviderMayBeLateOrFail) {
    auto provider = std::make_shared<HandProvider>();
    AdProvider::SetInstance(provider);
    StartInMenu();
    std::vector<bool> rewards;
    auto watch = [&](AdType type = AdType::Recovery) {
        System().WatchRewardedVideoAd(type, [&](bool isEarned) { rewards.push_back(isEarned); });
    };
    // Nothing has loaded yet, so the game waits a while, gives up with the message and answers
    // false.
    watch();
    WaitFor(noAdvert);
    EXPECT_THAT(std::exchange(rewards, {}), ElementsAre(false));
    EXPECT_EQ(provider->recoveries.size(), 1u) << "the first request is still open";

    provider->recoveries.back()->onFailedToLoad();
    EXPECT_FALSE(System().IsAdReady(AdType::Recovery));
    EXPECT_EQ(provider->recoveries.size(), 2u);
    int readyCount = 0;
    System().onAdReady.Add(&listener, [&] { ++readyCount; });
    Advert& first = provider->Loaded();
    Wait(4);
    EXPECT_EQ(readyCount, 1);

    // The old message must be gone by now, or the next WaitFor would find that one.
    ASSERT_FALSE(Sees(noAdvert));
    watch();
    first.onFailedToShow();
    WaitFor(noAdvert);
    watch(AdType::AfterSecondLotterySpin);
    EXPECT_THAT(TakeErrors(),
                ElementsAre("[AdSystem] Can't find ad instance for type: AfterSecondLotterySpin"));
    // Neither the failure to show nor the type without an advert has called back.
    EXPECT_THAT(rewards, IsEmpty());

    watch();
    first.onClosed();
    Frames(1);
    first.onEarnedReward();  // too late for this one, and not for the next
    Advert& second = provider->Loaded();
    watch();
    second.onClosed();
    Frames(1);
    EXPECT_THAT(rewards, ElementsAre(false, false));
}
}  // namespace
