/*
 * Plays through the chest screens as a player would: slots, the info popup, opening a chest card
 * by card, the summary, and the shop, free and brick chests. A test usually writes the wanted
 * chests into the account on the server, reloads so that the game reads them, then taps and
 * compares texts, sounds, balances and the number of calls the server got. The rewards, prices and
 * times it expects are mostly computed from the same configuration that the game uses. Many tests
 * aim at awkward moments: a double tap, a popup on top, a refusal, a lost connection or a reload
 * while an answer is on its way.
 */
#include <gmock/gmock.h>
#include <boost/algorithm/string/case_conv.hpp>
#include <boost/algorithm/string/replace.hpp>
#include "base/random.h"
#include "config/init_data.h"
#include "core/sound/sound_manager.h"
#include "engine/audio/audio_clip.h"
#include "engine/scenes/resources.h"
#include "engine/scenes/scene.h"
#include "engine/ui/event_system.h"
#include "engine/ui/image.h"
#include "engine/ui/slider.h"
#include "profile/chests/chest_slots_system.h"
#include "profile/items/base_item_set.h"
#include "profile/items/item_name.h"
#include "profile/user_profile.h"
#include "profile/user_profile_inventory.h"
#include "protocol/config/limits.h"
#include "protocol/config/look_ups.h"
#include "protocol/player/record_keys.h"
#include "screens/chests/chest_info_popup.h"
#include "screens/chests/chest_slots_panel.h"
#include "screens/chests/chest_summary_panel.h"
#include "screens/chests/open_chest_popup.h"
#include "screens/chests/single_reward_panel.h"
#include "screens/chests/timer_panel.h"
#include "screens/common/start_popups.h"
#include "testing/game_test.h"
#include "testing/host.h"
#include "ui/framework/loading_throbber.h"
#include "ui/localization/localization_service.h"

namespace {
// UnixTime counts milliseconds, while the configuration and TimeSpan::Seconds count seconds.
constexpr UnixTime second = 1000, minute = 60 * second;
constexpr Vector2 anywhere{270, 480};
constexpr const char* slot = "Slot Chest Panel(Clone)";  // the first
constexpr const char* wentWrong = "Something went wrong. Please try again.";

// The helpers fetch the profile, the configuration and the current popup on each call, because a
// reload comes between many of their uses.
class ChestScreens : public GameTest {
protected:
    void StartWith(const std::function<void(Account&)>& change) {
        // The menu has to be reached first, as only then is there a profile whose id names the
        // account. The reload makes the game read the changed records.
        StartInMenu();
        server->WithAccount(UserProfile::Current()->PlayFabId, change);
        Reload();
    }
    static UnixTime OpeningTime(const std::string& kind) {
        return FindById(Config().Lootboxes.Lootboxes, kind)->OpeningTimeInSeconds * second;
    }
    // It is locked unless it has some time left.
    void StartWithChest(std::optional<UnixTime> left = {}, int bucks = 100) {
        StartWith([&](Account& account) {
            // The start is set back so that just "left" remains: with 6 seconds left it lies the
            // opening time less 6 seconds ago. A negative value gives a chest that is already
            // done, and 0 means not started.
            UnixTime startedAt = left ? server->Now() - OpeningTime("Chest_Silver") + *left : 0;
            account.SetRecord(
                PlayerDataType::ChestSlotsData,
                std::vector<ChestSlotData>{
                    {0, "Chest_Silver", 1, startedAt}, {1, "", 0, 0}, {2, "", 0, 0}, {3, "", 0, 0}});
            // AddBalance takes a difference, so this brings the balance to exactly "bucks"
            // whatever it was.
            account.AddBalance("HC", bucks - account.Balance("HC"));
        });
    }

    static UserProfileInventory& Inventory() { return *UserProfile::Current()->Inventory; }
    static InitData& Config() { return *Resources::FindAsset<InitData>("InitData"); }
    static BaseItemSet& Catalogue() { return *Resources::FindAsset<BaseItemSet>("BaseItemSet"); }
    static std::shared_ptr<UIOpenChestPopupDM> Chest() {
        // Is null while some other popup is the current one.
        return std::dynamic_pointer_cast<UIOpenChestPopupDM>(UIPopupGroup::CurrentPopupDM());
    }
    static std::string Loop() {
        const AudioClip* clip = SoundManager::Instance()->LoopAudioSource()->clip;
        return clip ? clip->name : "";
    }
    static size_t CardsInSummary() {
        return Find("Summary/Cards")->FindAllInChildren<UIChestRewardInfoPanel>().size();
    }
    static ChestReward RichReward() {
        // Coins, bucks and two items make four cards.
        ChestReward reward{120, 3, {}};
        for (const char* id : {"Ball_Marble", "wolvane"}) reward.Items.push_back({id, id, 5, 5, {}});
        return reward;
    }

    void TapThroughAndClaim() {
        WaitFor("Tap to open!");
        EXPECT_FALSE(Sees("Tap to continue") || Sees("Flight"));  // of an earlier chest
        // The number is read before the taps, while the popup and its data model are surely there.
        size_t cards = Chest()->Cards->size();
        // One tap need not finish one card, so it goes on until the summary shows. The limit of 60
        // keeps a stuck popup from hanging the test.
        for (int taps = 0; taps < 60 && !Sees("Summary"); ++taps) TapAt(anywhere);
        ASSERT_TRUE(Sees("Summary"));
        EXPECT_EQ(CardsInSummary(), cards);
        Tap("Claim/Button");
        Wait(0.4);
        EXPECT_FALSE(Sees("Open Chest Popup"));
        // The chest's own loop has to give way to the menu music when the popup closes.
        EXPECT_EQ(Loop(), "menu_music");
    }
};

TEST_F(ChestScreens, AChestIsStartedAndThenOpenedForBucks) {
    StartWithChest();
    EXPECT_EQ(TextOf("Filled/State"), "Locked");
    Tap(slot);
    EXPECT_EQ(TextOf("Chest Info Popup/Root/Title"), "Silver chest");
    EXPECT_EQ(TextOf("Chest Panel/Arena"), "Backyard");
    const int seconds = OpeningTime("Chest_Silver") / second;
    EXPECT_THAT(TextOf("Chest Panel/Timer Panel"), testing::StartsWith(Concat(seconds / 60, "m")));
    EXPECT_EQ(Find("Chest Info Popup/Root/Contents Panel")->FindAllInChildren<UISingleRewardPanel>().size(),
              5u);
    Tap("Start Opening Button");
    WaitFor("Filled/Timer");
    EXPECT_FALSE(UIPopupGroup::IsPopupOpen());

    Wait(2);
    Tap(slot);
    // The game prices the time that is left, so the three seconds spent since the start are taken
    // off.
    const int price = ChestSlotsSystem::SecondsToHardCurrency(seconds - 3);
    EXPECT_EQ(TextOf("Open Now Button/Lines/Price"), Concat(price, "<sprite=1>"));
    int coins = Inventory().SoftCurrency();
    Tap("Open Now Button");
    WaitFor("Tap to open!");
    EXPECT_EQ(Loop(), "menu_chest_hop");
    // The reward is in the inventory before the chest is opened: 100 less the price, plus the
    // bucks inside.
    EXPECT_EQ(Inventory().HardCurrency(), 100 - price + Chest()->Reward->HardCurrency);
    // The card nevertheless counts from the coins owned before, so that it can show the gain.
    EXPECT_EQ(Chest()->Cards->front()->PreviousCount, coins);
    Tap("Open Chest Popup/Backdrop");
    Wait(2);
    EXPECT_EQ(TextOf("Bars/Owned"), Concat(" ", Inventory().SoftCurrency(), "<sprite=0>"));
    EXPECT_FALSE(Sees("Filled"));
}

TEST_F(ChestScreens, AChestCanBeStartedOnceNoOtherOneIsOpening) {
    StartWith([&](Account& account) {
        // The second chest is opening and has 6 seconds left, which blocks the first for that
        // long.
        const UnixTime startedAt = server->Now() - OpeningTime("Chest_Silver") + 6 * second;
        account.SetRecord(
            PlayerDataType::ChestSlotsData,
            std::vector<ChestSlotData>{{0, "Chest_Silver", 1, 0}, {1, "Chest_Silver", 1, startedAt}});
    });
    // The picture of the button tells whether a start is possible: navy while another chest is
    // opening, gold after that.
    auto button = [] { return Find("Start Opening Button")->Get<Image>()->sprite->name; };
    Tap(slot);
    EXPECT_EQ(button(), "button_navy");
    Tap("Start Opening Button");
    WaitFor("Another chest is already being opened.");
    Wait(0.4);
    Tap(slot);
    // The popup stays open here, so the button has to change by itself when the other chest is
    // done.
    WaitUntil([&] { return button() == "button_gold"; }, "the other chest's end");
    Tap("Start Opening Button");
    WaitFor("Filled/Timer");
}

TEST_F(ChestScreens, AsManySlotsAsAHostMayWantAreInReach) {
    Host host;
    // The host's configuration is changed before the game starts, so that the panel is built with
    // the highest number of slots.
    host.Change<LootboxConfig>(*server, "LootboxConfigs.json",
                               [](LootboxConfig& chests) { chests.ChestSlotCount = mostChestSlots; });
    StartInMenu();
    Wait(1);
    auto slots = Scenes::FindFirst<UIChestSlotsPanel>()->FindAllInChildren<UIChestSlotPanel>();
    EXPECT_EQ(slots.size(), size_t(mostChestSlots));
    for (const UIChestSlotPanel* each : slots) {
        // The topmost element at the slot's place must lead to the slot's own button. A slot that
        // is covered or pushed off the screen fails here.
        auto under = EventSystem::ElementsUnder(PlaceOf(each->object));
        EXPECT_TRUE(!under.empty() && EventSystem::FindButton(under[0]) == each->object);
    }
}

TEST_F(ChestScreens, TooFewBucksSendNothing) {
    // Almost the whole opening time is left and the balance is 0, so the price can't be paid.
    StartWithChest(OpeningTime("Chest_Silver") - second, 0);
    Tap(slot);
    Tap("Open Now Button");
    Wait(0.4);
    EXPECT_FALSE(Sees("Chest Info Popup"));
    EXPECT_EQ(server->Count("OpenSlotChestWithHC"), 0);
}

TEST_F(ChestScreens, TheEndOfTheWaitClosesTheInfoAndATapClaims) {
    StartWithChest(6 * second);
    Tap(slot);
    // So short a rest costs nothing.
    EXPECT_EQ(TextOf("Open Now Button/Lines/Price"), "Free");
    // Nothing is tapped: the popup has to close by itself when the 6 seconds are over.
    WaitUntil([] { return !UIPopupGroup::IsPopupOpen(); }, "the popup's end");
    EXPECT_EQ(TextOf("Filled/State"), "Ready");
    Tap(slot);
    TapThroughAndClaim();
}

TEST_F(ChestScreens, TheTimerFillsItsBarAndFinishesOnce) {
    StartWithChest(10 * minute);
    auto* timer = Find("Filled/Timer")->Get<UITMPTimerPanel>();
    timer->CountDown(TimeSpan::Seconds(90.4), TimeSpan::Seconds(600));
    Frames(1);
    EXPECT_EQ(TextOf("Filled/Timer"), "1m 30s");
    // The bar shows the time gone by in whole seconds: 600 less 90 makes 510.
    EXPECT_EQ(timer->Get<Slider>()->Value(), 510);

    std::string told;
    // The callback starts a new countdown on the same panel, which replaces the data model that
    // holds the callback. The captured word has 40 characters so that it lies on the heap: if the
    // callback were destroyed while it runs, reading word[0] would touch freed memory.
    timer->CountDown(TimeSpan::Seconds(1), {}, [&, word = std::string(40, 'a')] {
        timer->CountDown(TimeSpan::Seconds(0.1), {}, [&] { told += "b"; });
        told += word[0];  // its own data model is gone by now
    });
    Wait(1.4);
    // A countdown of one second has not reported its end after 1.4 seconds; both ends are in by
    // 2.9.
    EXPECT_EQ(told, "");
    Wait(1.5);
    // Each end is told once, and the inner one after the outer one although it was started first.
    EXPECT_EQ(told, "ab");
}

TEST_F(ChestScreens, AChestOfTheShopIsBoughtOnceAndOpened) {
    StartWithChest({}, 500);
    auto offer = std::make_shared<UIChestShopInfoPopupDM>();
    offer->Lootbox = *std::ranges::find(Config().Lootboxes.Lootboxes, "Chest_Gold", &Lootbox::Id);
    UIPopupGroup::Open(offer);
    EXPECT_EQ(TextOf("Buy Button/Lines/Price"), "<sprite=1>80");
    // A chest in the shop has no waiting time, so the parts for starting and timing must stay
    // hidden.
    EXPECT_FALSE(Sees("Chest Panel/Timer Panel") || Sees("Start Opening Button") || Sees("Open Now Button"));
    Tap("Buy Button");
    // The second tap goes to the button's place on the screen, as a quick double tap would. The
    // count at the end shows that it bought nothing more.
    TapAt(PlaceOf(Find("Buy Button")));
    TapThroughAndClaim();
    EXPECT_EQ(server->Count("BuyChest"), 1);
}

TEST_F(ChestScreens, RandomTapsShowEveryCardAndThenTheSummary) {
    StartInMenu();
    for (int seed = 0; seed < 40; ++seed) {
        // The seed fixes the pauses, so a failing run can be repeated from the number in its
        // message.
        Random random(seed);
        // The 40 seeds pair each of the five frame rates with each of the four pauses twice. Seed
        // 13, for one, runs at 60 frames a second with pauses from the entry 15.
        double frame = 1.0 / std::array{3, 12, 30, 60, 120}[size_t(seed % 5)];
        int longestPause = std::array{1, 4, 15, 40}[size_t(seed / 5 % 4)];  // frames
        // Every seventh seed gives coins alone, as many as the seed, so seed 0 brings the empty
        // reward.
        ChestReward reward = seed % 7 == 0 ? ChestReward{seed, 0, {}} : RichReward();
        UIOpenChestPopup::OpenWithReward("Chest_Gold", reward);
        Frames(3, 0.3);
        auto* popup = Scenes::FindFirst<UIOpenChestPopup>();
        // The summary is still inactive here, so the search has to include inactive objects.
        Object* summary = popup->FindInChildren<UIOpenChestSummaryPanel>(true)->object;
        auto* card = popup->FindInChildren<UIChestRewardInfoPanel>();

        RewardCards seen;
        auto watch = [&](int frames) {
            while (frames-- > 0 && !summary->IsActive()) {
                Frames(1, frame);
                bool isOut = card->object->FindChild("Flight")->IsActive() && card->DataModel();
                // A card stays out for many frames, so it is noted only when it differs from the
                // one noted last.
                if (isOut && (seen.empty() || seen.back().get() != card->DataModel()))
                    seen.push_back(
                        std::static_pointer_cast<UIChestRewardInfoPanelDM>(card->UIView::DataModel()));
            }
        };
        for (int taps = 0; taps < 20 && !summary->IsActive(); ++taps) {
            popup->OnClick();
            // At least one frame runs after each tap, so no two taps fall into the same frame.
            watch(1 + random.Next(longestPause));
        }
        ASSERT_TRUE(summary->IsActive()) << "seed " << seed;
        // Each card must have been visible in some frame, in its order and without coming back,
        // however fast the taps were.
        EXPECT_EQ(seen, *Chest()->Cards) << "seed " << seed;
        EXPECT_EQ(CardsInSummary(), Chest()->Cards->size()) << "seed " << seed;
        popup->Close();
        Frames(3, 0.3);
    }
}

TEST_F(ChestScreens, ACoveredChestKeepsItsRewardAndBeginsAgain) {
    StartWithChest(-second);
    // Puts the connection popup over the chest for a while. The menu music must not return
    // meanwhile, and once uncovered the chest waits for its first tap again.
    auto coverFor = [](double seconds) {
        UIPopupGroup::Open(std::make_shared<UILostConnectionPopupDM>());
        Wait(seconds);
        EXPECT_NE(Loop(), "menu_music");
        UIPopupGroup::Close(TypeOf<UILostConnectionPopupDM>());
        WaitFor("Tap to open!");
    };
    // The answer takes one second and the cover lasts 1.5, so the reward arrives while the chest
    // is hidden.
    server->Delay("ClaimSlotChest", 1);
    Tap(slot);
    coverFor(1.5);
    // A copy, to be compared with the popup's cards after the second cover.
    RewardCards cards = *Chest()->Cards;
    Tap("Open Chest Popup/Backdrop");
    Wait(1.4);
    // The first card is out at this point, so the second cover interrupts an opening that is under
    // way.
    ASSERT_TRUE(Sees("Flight") && Sees("Bars/Owned"));
    coverFor(0.5);
    EXPECT_EQ(*Chest()->Cards, cards);
    EXPECT_TRUE(Sees("Body/Closed"));
    EXPECT_FALSE(Sees("Flight") || Sees("Bars/Owned"));
    // All cards are back in the chest, the one already shown included.
    EXPECT_EQ(TextOf("Stand/Left"), Concat("x", cards.size()));
    TapThroughAndClaim();
}

TEST_F(ChestScreens, AFailedClaimClosesItsChestAndLeavesTheNextOneItsReward) {
    StartWithChest(-second);
    // A refusal is an answer: the popup closes with a message, and the chest stays in its slot.
    server->Replace("ClaimSlotChest", R"({"Status": 1})", 1);
    Tap(slot);
    WaitFor(wentWrong);
    Wait(0.4);
    EXPECT_FALSE(UIPopupGroup::IsPopupOpen());
    EXPECT_EQ(Loop(), "menu_music");

    // Now no send gets through. The client first uses up its repeats, hence the long wait of up to
    // 60 seconds below.
    server->Fail("ClaimSlotChest", Fault::ErrorBefore, TestServer::always);
    Tap(slot);
    WaitUntil([] { return UIPopupGroup::IsPopupOpen(TypeOf<UILostConnectionPopupDM>()); },
              "the lost connection", 60);
    Wait(0.5);
    UIPopupGroup::Close(TypeOf<UILostConnectionPopupDM>());
    Wait(1);
    EXPECT_FALSE(UIPopupGroup::IsPopupOpen());
    EXPECT_EQ(Loop(), "menu_music");
    TakeErrors();

    // The third claim succeeds and shows its own reward, so neither failure may leave a waiting
    // popup or an old result behind.
    server->Mend();
    Tap(slot);
    TapThroughAndClaim();
}

TEST_F(ChestScreens, NoChestWaitsBeyondTheMenu) {
    StartInMenu();
    // The popup is opened without a reward and would wait for one; the reload has to drop its data
    // model.
    UIOpenChestPopup::CustomOpen("Chest_Gold");
    Reload();
    EXPECT_FALSE(UIOpenChestPopup::GetLastDataModel());
}

TEST_F(ChestScreens, AFreeChestThatIsAnsweredAmidAReloadIsInTheBooksAfterIt) {
    constexpr int longestReload = 16;  // frames
    StartInMenu();
    for (int frames = 0; frames < longestReload; ++frames) {
        SCOPED_TRACE(frames);
        // The answer is moved by one frame per round, from half a frame to 15.5 frames after the
        // claim, so that it meets each stage of a reload. The half keeps it clear of the frame
        // borders.
        server->Delay("ClaimFreeChest", (frames + 0.5) * frameTime, 1);
        Tap("Free Chest");
        Frames(1);
        EXPECT_EQ(server->Count("ClaimFreeChest"), frames + 1);
        // The claim has reached the server by now, so this sets up the free chest for the next
        // round, which the reload then reads.
        auto giveNext = [&](Account& account) {
            account.SetRecord(PlayerDataType::FreeChestData, FreeChestData{1, server->Now()});
        };
        server->WithAccount(UserProfile::Current()->PlayFabId, giveNext);
        Reload();
        EXPECT_FALSE(UIPopupGroup::IsPopupOpen());
        server->WithAccount(UserProfile::Current()->PlayFabId, [](Account& account) {
            // The client must agree with the server's books: a reward that was lost or added twice
            // would show as a difference.
            EXPECT_EQ(Inventory().SoftCurrency(), account.Balance("SC"));
        });
    }
}

TEST_F(ChestScreens, CardsTellWhatWasOwnedAndWhatIsNeeded) {
    StartInMenu();
    auto* avatar = dynamic_cast<AvatarItem*>(Catalogue().Find("wolvane"));
    ChestReward reward = RichReward();
    reward.Items.push_back({"Unheard_Of", "?", 1, 1, {}});
    RewardCards cards = MakeRewardCards(reward, Inventory(), Catalogue(), Config());
    // Coins, bucks, the ball and the avatar make four; the item that the catalogue doesn't know
    // gets no card.
    ASSERT_EQ(cards.size(), 4u);
    EXPECT_EQ(cards[1]->DisplayName, "Bucks");
    // The inventory is taken to hold the reward already, so the 3 bucks are subtracted again.
    EXPECT_EQ(cards[1]->PreviousCount, Inventory().HardCurrency() - 3);
    EXPECT_EQ(cards[2]->MaxCount, Config().GameConfigs.BallPackSize);
    EXPECT_EQ(cards[3]->MaxCount, avatar->AmountToUpgrade());
    for (const auto& card : cards) EXPECT_TRUE(card->Icon) << card->DisplayName;

    avatar->Level = avatar->MaxLevel();
    // -1 means that there is nothing to reach: first because the avatar is at its highest level,
    // then because no upgrade costs are configured.
    EXPECT_EQ(MakeRewardCards(reward, Inventory(), Catalogue(), Config())[3]->MaxCount, -1);
    avatar->Level = 0;
    Config().RarityUpgradeCosts.RarityUpgradeCosts.clear();
    EXPECT_EQ(MakeRewardCards(reward, Inventory(), Catalogue(), Config())[3]->MaxCount, -1);
}

TEST_F(ChestScreens, FreeChestsSurviveARefusalRunOutAndComeAgain) {
    StartWith([&](Account& account) {
        account.SetRecord(
            PlayerDataType::FreeChestData,
            FreeChestData{1, server->Now() - OpeningTime(Config().LootboxConfigs.FreeChestId) + 12 * second});
    });
    server->Replace("ClaimFreeChest", R"({"Status": 1})", 1);
    Tap("Free Chest");
    WaitUntil([] { return !GlobalLoadingThrobber::IsShown(); }, "the refusal");
    // The refused claim must not use up the chest.
    EXPECT_TRUE(Sees("Picture/One") && !UIPopupGroup::IsPopupOpen());
    WaitFor("Picture/Two", 15);
    // Two is the most that is stored, so no further chest is being timed.
    EXPECT_FALSE(Sees("Free Chest/Timer Panel"));

    // Each claim takes one chest, from two to one to none, and starts the timer again.
    for (const char* left : {"Picture/One", "Free Chest/None"}) {
        Tap("Free Chest");
        TapThroughAndClaim();
        EXPECT_TRUE(Sees(left) && Sees("Free Chest/Timer Panel"));
    }
    Tap("Free Chest");
    WaitFor("Your free chest isn't ready yet.");
    // The refused claim and the two good ones; the tap without a chest sent nothing.
    EXPECT_EQ(server->Count("ClaimFreeChest"), 3);
    EXPECT_EQ(TakeErrors().size(), 1u);  // the refusal
}

TEST_F(ChestScreens, TheBrickChestIsClaimedOnlyWhenFullAndOnlyOnce) {
    auto fillTo = [](int bricks) {
        return [bricks](Account& account) {
            account.SetRecord(PlayerDataType::BrickChestData, BrickChestData{bricks, 0});
        };
    };
    StartWith(fillTo(40));
    EXPECT_EQ(TextOf("Collecting/Bar"), "40/500");
    Tap("Brick Chest");
    server->WithAccount(UserProfile::Current()->PlayFabId, fillTo(500));
    Reload();
    // The tap at 40 of 500 bricks must not have reached the server.
    EXPECT_EQ(server->Count("ClaimBrickChest"), 0);

    server->Replace("ClaimBrickChest", R"({"Status": 1})", 1);
    // The delay holds for all claims and keeps the first one under way while the second tap lands.
    server->Delay("ClaimBrickChest", 0.5);
    int coins = Inventory().SoftCurrency();
    std::vector<std::string> gains;
    Referable listener;
    // The listener is declared after the list it fills, so it goes first at the end of the test.
    UserProfileInventory::onItemAdded.Add(&listener,
                                          [&](BaseItem* item) { gains.push_back(ItemName(*item)); });
    // The first round is refused and leaves the chest ready; the second succeeds and starts the
    // wait.
    for (const char* outcome : {"Brick Chest/Ready", "Brick Chest/Waiting"}) {
        DoubleTap("Brick Chest");
        WaitUntil([] { return !Sees("Claiming"); }, "the answer");
        EXPECT_TRUE(Sees(outcome));
    }
    // Four taps, two claims: the second tap of each pair is ignored.
    EXPECT_EQ(server->Count("ClaimBrickChest"), 2);
    EXPECT_EQ(TakeErrors().size(), 1u);  // the refusal
    EXPECT_GT(Inventory().SoftCurrency(), coins);
    EXPECT_EQ(Find("Waiting/Timer Panel")->Get<Slider>()->MaxValue(), 24 * 3600);
    EXPECT_FALSE(UIPopupGroup::IsPopupOpen());

    EXPECT_GE(gains.size(), 3u);  // a ball, a power-up and cards
    std::string told = TextOf("FloatingText/Plate/Text");
    // Each gain has one plus sign, and coins and bucks add two: three items make five.
    EXPECT_EQ(size_t(std::ranges::count(told, '+')), gains.size() + 2) << "and coins and bucks";
    // The shown text joins words with no-break spaces, while ItemName uses plain ones.
    boost::replace_all(told, "\u00a0", " ");
    for (const std::string& gain : gains) EXPECT_THAT(told, testing::HasSubstr(gain + " +"));

    SCOPED_TRACE("once the popup above it has gone");
    // The old text has to be gone, or the wait at the end would find it instead of the new one.
    WaitUntil([] { return !Sees("FloatingText/Plate/Text"); });
    server->WithAccount(UserProfile::Current()->PlayFabId, fillTo(500));
    Reload();
    coins = Inventory().SoftCurrency();
    Tap("Brick Chest");
    // The answer comes while this popup is on top. The coins are booked at once, but the text must
    // still be there to see after the popups have closed.
    UIPopupGroup::Open(std::make_shared<UILostConnectionPopupDM>());
    WaitUntil([&] { return Inventory().SoftCurrency() > coins; }, "the answer");
    UIPopupGroup::CloseAll();
    WaitFor("FloatingText/Plate/Text");
    EXPECT_THAT(TextOf("FloatingText/Plate/Text"),
                testing::HasSubstr(Concat("<br>+", Inventory().SoftCurrency() - coins, "\u00a0<sprite=0>")));
}

TEST_F(ChestScreens, EveryChestHasItsWordsInBothLanguages) {
    StartInMenu();
    auto texts = LocalizationService::Instance();
    // The loop runs over a copy, so changing the language can't disturb it.
    for (const LanguageInfo& language : std::vector(texts->Languages)) {
        texts->SetLanguage(language);
        for (const Lootbox& lootbox : Config().Lootboxes.Lootboxes) {
            // The keys are derived from the configuration: Chest_Gold is looked up as CHEST_GOLD,
            // and the tier picks the arena title. A new chest or tier therefore needs texts under
            // these keys.
            texts->CheckText("Items", boost::to_upper_copy(lootbox.Id));
            texts->CheckText("GUI", Concat("PVP_ARENASELECT_ARENA", lootbox.Tier, "_TITLE"));
            for (const SingleRewardDescription& reward : LootboxExtension::GetSingleRewards(lootbox))
                texts->CheckText("GUI", UISingleRewardPanel::KeyOf(reward));
        }
    }
}
}  // namespace
