/*
 * Drives the chest slots, the free chests and the brick chest against the test server and checks
 * what the player is told, what he is paid and what state remains. Given and GivenTwoLockedChests
 * put records into the server's account, the chest objects send the calls, and Settle lets the
 * answers come in before the results are read. The fixture's listeners write the events for the
 * screens into one list, so the tests can compare their order as well as their number.
 */
#include "profile/chests/brick_chest_system.h"
#include "profile/chests/chest_slots_system.h"
#include "profile/chests/free_chest_system.h"
#include "profile/screen_requests.h"
#include "protocol/config/limits.h"
#include "tests/profile/profile_test.h"

namespace {
using State = ChestSlotViewModel::SlotState;

class ChestsInTheGame : public ProfileTest {
protected:
    std::vector<std::string> told;  // to the screens
    ChestReward reward;

    void SetUp() override {
        ProfileTest::SetUp();
        ScreenRequests::onOpenChestInfo.Add(&listener,
                                            [this](ChestSlotViewModel*) { told.push_back("info"); });
        ScreenRequests::onOpenChest.Add(&listener, [this](const std::string& id) { told.push_back(id); });
        ScreenRequests::onChestFailed.Add(&listener, [this] { told.push_back("failed"); });
        ScreenRequests::onChestReward.Add(&listener, [this](const ChestReward& given) {
            told.push_back("reward");
            // The content isn't known beforehand, so balances are compared with what this says.
            reward = given;
        });
    }
    void GivenTwoLockedChests() {
        // Starts from the slots the profile has, so that the others stay as they are.
        std::vector<ChestSlotData> slots = profile->Data->ChestSlotsData;
        slots[0] = {0, "Chest_Silver", 1};
        slots[1] = {1, "Chest_Bronze", 1};
        Given([&](Account& account) { account.SetRecord(PlayerDataType::ChestSlotsData, slots); });
    }
    static ChestSlotViewModel& Slot(size_t id) {
        return *Resources::FindAsset<ChestSlotsSystem>("ChestSlotsSystem")->ChestSlotViewModel().at(id);
    }
};

TEST_F(ChestsInTheGame, AChestWaitsItsTimeAndIsClaimedOnce) {
    GivenTwoLockedChests();
    std::vector<bool> started;
    ChestSlotsSystem::onChestOpeningStartedResponse.Add(&listener, [&](bool yes) { started.push_back(yes); });
    Slot(0).DefaultClick();
    // Three calls get two answers: slot 0 starts, its repeat is dropped while the first call is
    // pending, and slot 1 is refused because one chest is already opening.
    for (size_t id : {0, 0, 1}) Slot(id).StartOpening();
    Settle();
    EXPECT_THAT(started, ElementsAre(true, false));
    EXPECT_EQ(Slot(0).State(), State::Waiting);

    int changes = 0, coins = Coins();
    Slot(0).onChanged.Add(&listener, [&] { ++changes; });
    // One second before the end nothing may change; the two seconds after it cross the end and
    // bring a single change.
    Pass(Slot(0).TimeLeft() - TimeSpan::Seconds(1));
    EXPECT_EQ(changes, 0);
    Wait(2);
    EXPECT_EQ(changes, 1);

    std::string claimed;
    ChestSlotsSystem::onSlotChestClaimed.Add(
        &listener, [&](const ChestSlotData& slot, bool) { claimed = slot.ChestId; });
    // The second click falls into the pending claim, so one chest and one reward are told.
    Slot(0).DefaultClick();
    Slot(0).DefaultClick();
    Settle();
    EXPECT_THAT(told, ElementsAre("info", "Chest_Silver", "reward"));
    EXPECT_EQ(claimed, "Chest_Silver");
    EXPECT_EQ(Coins(), coins + reward.SoftCurrency);
    EXPECT_EQ(Slot(0).State(), State::Empty);
}

// The server sets them right before the game reads them.
TEST_F(ChestsInTheGame, AStartInTheFutureCountsAsNow) {
    // Thirty days in milliseconds. Unless the game cut such a start down to the present, the waits
    // below would be longer than their full length.
    const int64_t ahead = server->Now() + 30 * 24 * 3'600'000ll;
    Given([&](Account& account) {
        account.SetRecord(PlayerDataType::ChestSlotsData,
                          std::vector<ChestSlotData>{{0, "Chest_Silver", 1, ahead}});
        account.SetRecord(PlayerDataType::FreeChestData, FreeChestData{0, ahead});
        account.SetRecord(PlayerDataType::BrickChestData, BrickChestData{0, ahead});
        account.SetRecord(PlayerDataType::LifeCurrencyData, LifeCurrencyData{ahead});
    });
    auto& pile = *Resources::FindAsset<FreeChestSystem>("FreeChestSystem");
    auto& brickChest = *Resources::FindAsset<BrickChestSystem>("BrickChestSystem");
    EXPECT_LE(Slot(0).TimeLeft(), Slot(0).OpeningTime());
    EXPECT_LE(pile.TimeToNextChest(), pile.WaitingTime());
    EXPECT_LE(brickChest.TimeToNextChest(), brickChest.WaitingTime());
    EXPECT_LE(profile->Data->lifeCurrencyData->LastUsedLife, server->Now());
}

TEST_F(ChestsInTheGame, ACountOfSlotsWithoutEndIsCut) {
    auto& slots = *Resources::FindAsset<ChestSlotsSystem>("ChestSlotsSystem");
    Config().LootboxConfigs.ChestSlotCount = std::numeric_limits<int>::max();
    // Fresh data, so the slots are built from nothing but the configured count, which would
    // otherwise ask for over two billion of them.
    auto data = std::make_shared<UserProfileData>();
    slots.Initialize(GlobalManager::Instance(), Config(), profile->Inventory, data);
    EXPECT_EQ(slots.SlotCount(), mostChestSlots);
    EXPECT_EQ(slots.ChestSlotViewModel().size(), size_t(mostChestSlots));
}

TEST_F(ChestsInTheGame, OpeningAtOnceCostsWhatWasShown) {
    GivenTwoLockedChests();
    int bucks = Bucks(),
        price = ChestSlotsSystem::SecondsToHardCurrency(int(Slot(0).OpeningTime().TotalSeconds()));
    Slot(0).InstantOpenWithHC();
    Slot(0).InstantOpenWithHC();
    Settle();
    EXPECT_THAT(told, ElementsAre("Chest_Silver", "reward"));
    // With a price of zero the next check would hold even if nothing were charged.
    EXPECT_GT(price, 0);
    // The chest itself may hold bucks, so they are added.
    EXPECT_EQ(Bucks(), bucks - price + reward.HardCurrency);
}

TEST_F(ChestsInTheGame, ARefusedOrUnansweredChestTellsItsPopupAndStays) {
    GivenTwoLockedChests();
    Slot(0).Claim();  // not due
    Settle();
    // Three faults, so that the repeats of the call fail as well.
    server->Fail("OpenSlotChestWithHC", Fault::ErrorBefore, 3);
    Slot(1).InstantOpenWithHC();
    Settle();
    EXPECT_THAT(told, ElementsAre("Chest_Silver", "failed", "Chest_Bronze", "failed"));
    EXPECT_EQ(Slot(0).State(), State::Locked);
    EXPECT_EQ(Slot(1).State(), State::Locked);
    EXPECT_FALSE(TakeErrors().empty());

    server->Fail("StartOpeningSlotChest", Fault::LostBefore);
    Slot(0).StartOpening();
    LoadAgain();
    Slot(0).StartOpening();
    Settle();
    EXPECT_EQ(Slot(0).State(), State::Waiting) << "a reload forgets the pending call";
}

TEST_F(ChestsInTheGame, FreeChestsPileUpOneForEachRefresh) {
    auto& chest = *Resources::FindAsset<FreeChestSystem>("FreeChestSystem");
    ASSERT_EQ(chest.ToCollectCount(), 2);
    for (int claims = 0; claims < 3; ++claims) {
        chest.ClaimChest([&](const auto& answer) { told.push_back(answer ? "answer" : "none"); });
        Settle();
    }
    // The third claim finds no chest, so it gets no answer and brings no reward.
    EXPECT_THAT(told, ElementsAre("answer", "reward", "answer", "reward", "none"));

    Pass(TimeSpan::Days(3));
    // Three days have passed, yet a refresh adds one chest, up to two.
    for (int expected : {1, 2, 2}) {
        chest.Refresh();
        EXPECT_EQ(chest.ToCollectCount(), expected);
    }
    // The refreshes raise only the count that is shown; the record keeps the server's number.
    EXPECT_EQ(profile->Data->FreeChestData->ToCollectCount, 0);
}

TEST_F(ChestsInTheGame, TheBrickChestIsClaimedWhenFullAndThenRests) {
    auto& chest = *Resources::FindAsset<BrickChestSystem>("BrickChestSystem");
    chest.onClaimFailed.Add(&listener, [&] { told.push_back("failed"); });
    chest.onChestClaimed.Add(&listener, [&](const ChestReward& given) { reward = given; });
    chest.UpdateProgress(1'000'000);
    EXPECT_EQ(chest.Progress(), chest.Target());
    // The progress is full here but not in the server's record, which decides, so the claim is
    // refused.
    chest.ClaimChest();  // the server knows better
    Settle();
    EXPECT_EQ(TakeErrors().size(), 1u);

    Given([&](Account& account) {
        account.SetRecord(PlayerDataType::BrickChestData, BrickChestData{chest.Target()});
    });
    int coins = Coins();
    chest.ClaimChest();
    Settle();
    // This is the failure of the first claim; the second adds none.
    EXPECT_THAT(told, ElementsAre("failed"));
    EXPECT_GT(reward.SoftCurrency, 0);
    EXPECT_EQ(Coins(), coins + reward.SoftCurrency);
    EXPECT_EQ(chest.Progress(), 0);
    EXPECT_NEAR(chest.TimeToNextChest().TotalDays(), 1, 0.001);

    WaitForMenu();  // no screen has shown anything of it
    EXPECT_THAT(TextOf("FloatingText/Plate/Text"),
                testing::StartsWith(Concat("Brick chest<br>+", reward.SoftCurrency, "\u00a0<sprite=0>, ")));
}
}  // namespace
