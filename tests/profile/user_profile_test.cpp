/*
 * Checks what a player's profile holds: name, records, statistics, settings and belongings.
 * Changes are made either through the profile, as the game would, or on the account at the server
 * with Given or WithAccount. A reload then shows whether both sides agree, and the server's
 * request counts show whether something was sent, and how often. Achievements and the offline mode
 * live in static state shared by the tests, so whoever changes them puts them back before the end.
 */
#include <limits>
#include "backend/offline_manager.h"
#include "backend/requests/shop_requests.h"
#include "config/arena_set.h"
#include "core/store/tamso_prefs.h"
#include "engine/app/prefs.h"
#include "profile/achievement_manager.h"
#include "profile/player_props.h"
#include "profile/user_profile_manager.h"
#include "protocol/config/campaign.h"
#include "protocol/functions/login.h"
#include "protocol/player/record_keys.h"
#include "services/login/login_calls.h"
#include "tests/profile/profile_test.h"

namespace {
using Player = ProfileTest;
using Belongings = ProfileTest;
using Settings = ProfileTest;
using History = UserProfileSettings::BallHistory;

TEST_F(Player, BeginsAsAGuestWithTheDefaultBallAndAvatar) {
    PlayerProps props(*profile);
    props.Refresh(*profile);
    // A PlayFabId of "ABCDEF0123" would give "Guest_ABCDEF".
    EXPECT_EQ(props.Name, "Guest_" + profile->PlayFabId.substr(0, 6));
    EXPECT_EQ(props.AvatarId, Config().GameConfigs.DefaultAvatarId);
    EXPECT_EQ(props.BallId, Config().GameConfigs.DefaultBallId);
    // The balls for a match are the ball's own count plus the bonus of the avatar at level 0.
    EXPECT_EQ(props.BallCount,
              Item<BallItem>(props.BallId).InitialCount() + Item<AvatarItem>(props.AvatarId).BonusBallsAt(0));
    EXPECT_EQ(profile->Settings->SelectedAvatar(), props.AvatarId);
    // The setting stays empty until the player chooses, although the props already name the
    // default ball.
    EXPECT_EQ(profile->Settings->SelectedBall(), "");
    EXPECT_GT(Coins(), 0);
    EXPECT_THAT(Prefs::GetString("UserCombinedInfo"),
                testing::AllOf(HasSubstr(profile->PlayFabId), testing::Not(HasSubstr(profile->DeviceId))));
}

TEST_F(Player, KeepsTheNameThatTheServerTook) {
    // The blanks around the name are cut off. The second name is turned down, which costs one
    // error and leaves the first in place.
    GlobalManager::UserProfileManager()->SetDisplayName("  Ada  ");
    GlobalManager::UserProfileManager()->SetDisplayName("x");
    Settle();
    EXPECT_THAT(TakeErrors(), ElementsAre(HasSubstr("PlayFab error in")));
    WaitFor("Your name could not be changed. Please try again.");
    EXPECT_EQ(profile->DisplayName(), "Ada");
    LoadAgain();
    EXPECT_EQ(profile->DisplayName(), "Ada");
    EXPECT_EQ(GlobalManager::UserProfileManager()->SessionCount(), 2);
}

TEST_F(Player, IsReportedAsATesterOnce) {
    TamsoPrefs::SetInt("IsTester", 1);  // the device was recognised in an earlier run
    LoadAgain();
    LoadAgain();
    EXPECT_TRUE(profile->Data->IsTester);
    // Two reloads and a single report: the second start must know that the server has been told.
    EXPECT_EQ(server->Count("SetTester"), 1);
}

TEST_F(Player, GetsTheRewardForALinkOnceHoweverOftenHeHasReloaded) {
    // A reload comes first because a handler added again on each load would show up below as a
    // second claim.
    LoadAgain();
    int bucks = Bucks();
    server->Replace("ClaimOneTimeReward", R"({"Status": 0})");
    UserProfile::FacebookLinked = true;
    PlayFabLoginCalls::OnFBLinkSuccess();
    PlayFabLoginCalls::OnFBLinkSuccess();
    Settle();
    EXPECT_EQ(server->Count("ClaimOneTimeReward"), 1);
    EXPECT_EQ(Bucks(), bucks + Config().OneTimeRewards.OneTimeRewards.at(0).HC);
}

TEST_F(Player, GetsAOneTimeRewardFromItsRequestOnceTheServerHasGrantedIt) {
    // Status 0 means granted and gains the 5 HC of the reward; status 1 gains nothing and logs the
    // one error expected at the end.
    for (auto [status, gain] : {std::pair(0, 5), {1, 0}}) {
        const int bucks = Bucks(), coins = Coins();
        server->Mend();
        server->Replace("ClaimOneTimeReward", ToJson(cloud::StatusResponse{status}));
        ShortRewardInfo reward{.Id = "AnyReward", .HC = 5};
        // The pointer is a temporary, so the request itself has to stay alive until its answer has
        // come.
        std::make_shared<PlayFabClaimOneTimeRewardRequest>("AnyReward", &Inventory(), reward)->Call();
        Settle();
        EXPECT_EQ(Bucks(), bucks + gain);
        EXPECT_EQ(Coins(), coins);
    }
    EXPECT_EQ(TakeErrors().size(), 1u);
}

TEST_F(Player, WhoseAccountIsLinkedGetsItsRewardAndKeepsTheDeviceWithoutHisKey) {
    int bucks = Bucks();
    // The link is made straight at the server, so the game learns of it only by the reload.
    BackendClient::Call(direct::LinkSocialToken{server->NewSocialToken()}, {}, {});
    LoadAgain();
    EXPECT_TRUE(UserProfile::FacebookLinked);
    EXPECT_EQ(profile->DisplayName(), "") << "until the network has told his name";
    EXPECT_EQ(Bucks(), bucks + Config().OneTimeRewards.OneTimeRewards.at(0).HC);
    server->WithAccount(profile->PlayFabId, [](Account& account) { EXPECT_TRUE(account.Linked().Device); });
}

TEST_F(Player, RecordsThatAreMissingOrBrokenTakeTheirDefaults) {
    // DailyQuest is missing altogether, "{" cannot be parsed, "7" is no list, and a null inside a
    // list is dropped. "TRUE" still counts as true in spite of its capitals.
    UserProfileData data({{"FreeChestData", "{"},
                          {"GameQueue", "7"},
                          {"IsTester", "TRUE"},
                          {"PromotionLogs", "[null]"},
                          {"ArenasProgress", R"([{"Id": "arena_1", "Unlocked": false}])"}});
    EXPECT_FALSE(data.FreeChestData || data.DailyQuest || data.GameQueue.size() || data.PromotionLogs.size());
    EXPECT_TRUE(data.IsTester);
    EXPECT_EQ(data.ABTestGroupName, "default");

    // Fills in the arenas that have no record: the tutorial comes unlocked and arena_2 locked. The
    // stored entry of arena_1 is kept as it is.
    data.InitializeDefault(*Resources::FindAsset<ArenaSet>("ArenaSet"));
    EXPECT_FALSE(data.FindArenaProgress("arena_1")->Unlocked);
    EXPECT_FALSE(data.FindArenaProgress("arena_2")->Unlocked);
    EXPECT_TRUE(data.FindArenaProgress("arena_tutorial")->Unlocked);
}

TEST_F(Player, StatisticsStayExactAndTellOnlyOfChanges) {
    struct Case {
        int won, played;
        const char* shown;
        float read;
    } cases[] = {{3, 4, "75%", 75}, {2, 3, "67%", 66}, {0, 0, "-", 0}};
    // The text is rounded while the number is cut off: 2 of 3 is 66.67, shown as "67%" but read as
    // 66. Without games there is nothing to divide by, so the text is "-" and the number 0.
    for (auto [won, played, shown, read] : cases) {
        UserProfileStatistics statistics({{"GamesWon", won}, {"GamesPlayed", played}});
        EXPECT_EQ(statistics.GetStatistic("Win_Percentage")->String(), shown);
        EXPECT_EQ(statistics.WinPercentage(), read);
    }

    // Near two billion a float can hold only multiples of 128, so a value that passed through one
    // would lose its last digits.
    UserProfileStatistics statistics({{"SoftCurrencyWon", 2'000'000'001}, {"Last_Login", 60}});
    EXPECT_EQ(statistics.WinPercentage(), 0);
    EXPECT_FALSE(statistics.TryGetStatistic("Last_Login"));
    // The record counts minutes since 1970, so 60 is one o'clock in the morning.
    EXPECT_EQ(statistics.LastLogin(), DateTime(1970, 1, 1, 1));
    const DateTime now = DateTime::UtcNow();
    // Without a record the last login is a calendar year ago. 2024 had 366 days, so going back 365
    // would land on 2 January.
    DateTime::SetClock({2025, 1, 1, 5, 0, 0, DateKind::Utc}, {});
    EXPECT_EQ(UserProfileStatistics().LastLogin(), DateTime(2024, 1, 1, 5)) << "a leap year ago";
    DateTime::SetClock(now, {});
    std::vector<std::string> changes;
    UserProfileStatistics::OnStatisticChanged.Add(
        &listener, [&](Statistic* changed) { changes.push_back(changed->String()); });
    statistics.SetTotalCoinsWon(statistics.TotalCoinsWon() + 1);
    // Trophies are 0 already, so this must not be announced.
    statistics.SetTrophies(0);
    EXPECT_THAT(changes, ElementsAre("2,000,000,002"));
}

TEST_F(Player, AchievementsAreReportedUntilTheServiceTakesThem) {
    auto service = std::make_shared<RecordingGamesService>();
    GamesService::instance = service;
    // What the service does not take stays unreported: level 10 brings Level05 and Level10 here,
    // and Level05 comes once more below. Level10 does not, since the later level is only 9.
    service->takes = false;
    AchievementManager::OnLevelGain(10);
    service->takes = true;
    // The second round must add nothing, as by then the service has taken each of these reports.
    for (int times = 0; times < 2; ++times) {
        AchievementManager::OnLevelGain(9);
        AchievementManager::OnWin("arena_2", 5);
        AchievementManager::OnPurchase(ItemClass::PowerUp);
    }
    EXPECT_THAT(service->reports,
                ElementsAre("BrickvolleyLevel05", "BrickvolleyLevel10", "BrickvolleyLevel05",
                            "BrickvolleyWins001", "BrickvolleyWins005", "BrickvolleyArena03"));
    // The flags outlive the test, and a set one would silence the same achievement in a later
    // test.
    for (const auto& achievement : AchievementManager::Achievements()) achievement->reported = false;
}

// Only what he has bought is not in his books.
TEST_F(Player, WhatWasAchievedElsewhereIsReportedAtTheStart) {
    auto service = std::make_shared<RecordingGamesService>();
    GamesService::instance = service;
    const ArenaProgress tutorial{"arena_tutorial", true, 0, 1, 1}, entered{"arena_2", true, 0, 3, 0};
    // Changes the account, lets the game start with it, and hands over the reports. The exchange
    // empties the list, so the next call sees only its own.
    auto begin = [&](int wins, const std::vector<ArenaProgress>& arenas, const Campaign::Progress& missions) {
        Given([&](Account& account) {
            account.SetStatistic(PlayerStatisticName::TotalWins, wins);
            account.SetRecord(PlayerDataType::ArenasProgress, arenas);
            account.SetRecord(PlayerDataType::PVEProgressStatus, missions);
        });
        return std::exchange(service->reports, {});
    };
    // The single win is the one in the tutorial and earns nothing. Arena_2 is unlocked but has 0
    // as its last number, which is not enough for the arena's report either.
    EXPECT_THAT(begin(1, {tutorial, entered}, {{"Level4", {3}}}), testing::IsEmpty());
    // Six wins less the one in the tutorial make 5, enough for both win reports. Level10 with a 1
    // brings the reports for levels 5 and 10.
    EXPECT_THAT(
        begin(6, {tutorial, entered, {"arena_3", true, 40, 9, 5}}, {{"Level10", {1}}, {"Level11", {0}}}),
        ElementsAre("BrickvolleyWins001", "BrickvolleyWins005", "BrickvolleyArena03", "BrickvolleyLevel05",
                    "BrickvolleyLevel10"));
    for (const auto& achievement : AchievementManager::Achievements()) achievement->reported = false;
}

TEST_F(Settings, TutorialStepsReachTheServerWithTheNextKeyStep) {
    profile->Settings->SetAllTutorialStepsTo(false);
    // Lets the write caused by the reset go out first, or it would be counted as one of
    // slider_tap.
    Settle();
    int writes = server->Count("UpdateUserData");
    profile->Settings->CompleteTutorialStep(TutorialStep::slider_tap);
    Settle();
    EXPECT_EQ(server->Count("UpdateUserData"), writes);
    profile->Settings->CompleteTutorialStep(TutorialStep::match_end);
    profile->Settings->CompleteTutorialStep(TutorialStep::win_screen);
    LoadAgain();
    // Three steps were completed but two marks are stored: match_end took slider_tap along to the
    // server, while win_screen came after it and was lost with the reload.
    std::string stored(66, '0');
    stored[8] = stored[40] = '1';
    EXPECT_EQ(profile->Settings->Item(PlayerSettingsType::FTUETutorialState), stored);
    EXPECT_TRUE(profile->Settings->IsTutorialStepCompleted(TutorialStep::slider_tap));
}

TEST_F(Settings, TheBallHistoryKeepsItsOrderAndSkipsWhatIsBroken) {
    auto read = [](const char* text) {
        return UserProfileSettings(UserProfileSettings::Store{{"PVPBallHistory", text}})
            .PVPBallHistoryChange();
    };
    EXPECT_EQ(read(""), History());
    // "broken" has no value and is skipped, "x" is read as 0, and the second z does not replace
    // the first. The empty entry ends the reading, so "late" is not reached.
    EXPECT_EQ(read("z=2;broken;a=x;z=5;;late=1;"), (History{{"z", 2}, {"a", 0}}));
    profile->Settings->AddToBallHistory("Ball_Acorn", 0);
    profile->Settings->AddToBallHistory("Ball_White", 1);
    // The ball added last stands first.
    EXPECT_EQ(profile->Settings->Item(PlayerSettingsType::PVPBallHistory), "Ball_White=1;Ball_Acorn=0;");
}

TEST_F(Settings, AChoiceThatTheServerMissedIsMadeUpForUnlessThereIsANewerOne) {
    struct Case {
        const char* moment;
        bool restarts;
        const char *elsewhere, *expected;
        bool isFirstTaken = false;
    } cases[] = {{"the server is back before the game ends", false, "", "Ball_Marble"},
                 {"the game ends before that", true, "", "Ball_Marble"},
                 {"only the answer to the one before was lost", true, "", "Ball_Marble", true},
                 {"he has chosen another one on another machine", true, "Ball_White", "Ball_White"},
                 {"the same, and this game runs on", false, "Ball_White", "Ball_White"}};
    for (const auto& [moment, restarts, elsewhere, expected, isFirstTaken] : cases) {
        SCOPED_TRACE(moment);
        Given([](Account& account) {
            for (const char* ball : {"Ball_Marble", "Ball_Acorn", "Ball_Yarn"}) account.AddItem(ball, 1);
        });
        // Settled before the faults begin, so the server surely holds Ball_Yarn and the game knows
        // it.
        profile->Settings->SetSelectedBall("Ball_Yarn");
        Settle();
        // The server takes Ball_Acorn but its answer is lost. It then holds a value that the game
        // never saw confirmed, which must not pass for a newer choice made elsewhere.
        if (isFirstTaken) server->Fail("UpdateUserData", Fault::LostAfter);
        server->Fail("", Fault::LostBefore, TestServer::always);
        profile->Settings->SetSelectedBall("Ball_Acorn");
        // Two choices are left unsent or unanswered, and the last of them is the one to be made up
        // for.
        profile->Settings->SetSelectedBall("Ball_Marble");
        Wait(restarts ? 1 : 12);
        server->Mend();
        if (*elsewhere) {
            // Another client of the same player writes its choice while this game still has its
            // own to send.
            TestPlayer(*server, profile->DeviceId).Call(direct::UpdateUserData{"SelectedBall", elsewhere});
            server->CutLines();
        }
        if (!restarts) Wait(12);
        if (restarts || *elsewhere) {
            Relaunch();
            WaitForStartUp();
            // The relaunch makes a new profile, so the old pointer must not be used any further.
            profile = UserProfile::Current();
        }
        Settle();
        TakeErrors();
        EXPECT_EQ(profile->Settings->SelectedBall(), expected);
        // Game and server have to agree; a right value on one side alone would not last.
        server->WithAccount(profile->PlayFabId, [&](Account& account) {
            EXPECT_EQ(account.UserData().at("SelectedBall"), expected);
        });
    }
}

TEST_F(Settings, OfflineAChangeIsAnnouncedAndNotSent) {
    size_t messages = server->received.size();
    std::vector<std::string> announced;
    profile->Settings->onBindingUpdate.Add(&listener, [&](const ObservableMessage& message) {
        announced.push_back(message.name + " " + message.value.ToText());
    });
    OfflineManager::OfflineMode = true;
    profile->Settings->SetNotifyAboutMyStatus(false);
    // Switched back before settling, so that a change merely held back would now go out and be
    // counted.
    OfflineManager::OfflineMode = false;
    Settle();
    EXPECT_THAT(announced, ElementsAre("NotifyAboutMyStatus False"));
    EXPECT_FALSE(profile->Settings->NotifyAboutMyStatus());
    EXPECT_EQ(server->received.size(), messages);
}

TEST_F(Belongings, BalancesTellOfChangesAndStopAtTheLargestNumber) {
    constexpr int most = std::numeric_limits<int>::max();
    int coins = Coins();
    std::vector<std::pair<int, int>> changes;
    UserProfileInventory::onSoftCurrencyChanged.Add(
        &listener, [&](int old, int now) { changes.emplace_back(old, now); });
    // Setting the same amount is silent, so the list below holds one change.
    Inventory().SetSoftCurrency(coins);
    Inventory().AddCurrency("SC", most);
    EXPECT_THAT(changes, ElementsAre(std::pair(coins, most)));

    std::optional<bool> bought;
    // At a price of 4, for example, 2^30 balls would cost 2^32, which is 0 in 32 bits and would
    // make them free. The refusal comes at once, without a Settle.
    Inventory().BuyBalls(Item<BallItem>("Ball_Comet"), 1 << 30, [&](bool booked) { bought = booked; });
    EXPECT_EQ(bought, false) << "count times price must not wrap around";
}

TEST_F(Belongings, ABallThatRanOutAndIsBoughtAgainIsUsedUpAgain) {
    BallItem& ball = Item<BallItem>("Ball_Marble");
    // The second round shows that a ball whose entry was removed can be owned and used up afresh.
    for (int round = 0; round < 2; ++round) {
        int bucks = Bucks();
        Inventory().BuyBalls(ball, 1);
        Settle();
        EXPECT_EQ(Bucks(), bucks - ball.Price());
        EXPECT_TRUE(ball.Owned() && ball.Unlocked());
        // Asking for more than there is takes nothing, as the single ball can still be used on the
        // next line.
        EXPECT_FALSE(Inventory().TryUseItemFromInventory("Ball_Marble", 2));
        EXPECT_TRUE(Inventory().TryUseItemFromInventory("Ball_Marble", 1));
        EXPECT_FALSE(Inventory().GetOwnedItemByItemId("Ball_Marble"));
    }
    // The default ball is not counted down, so there is nothing to take from it.
    EXPECT_FALSE(Inventory().TryUseItemFromInventory("Ball_White", 1));
}

TEST_F(Belongings, OneBallIsSelectedAndTheChoiceLastsWhileItIsOwned) {
    Given([](Account& account) { account.AddItem("Ball_Marble", 1); });
    Item<BallItem>("Ball_White").Select();  // which was the selection without being marked
    EXPECT_TRUE(Item<BallItem>("Ball_White").Selected());
    Item<BallItem>("Ball_Marble").Select();
    EXPECT_FALSE(Item<BallItem>("Ball_White").Selected());
    LoadAgain();
    EXPECT_EQ(Inventory().GetCurrentlySelectedBall().get(), &Item("Ball_Marble"));

    // An avatar that does not exist; after the reload the default one stands in, as Ball_White
    // does for the ball taken away.
    profile->Settings->SetSelectedAvatar("nobody");
    Settle();
    Given([](Account& account) { account.AddItem("Ball_Marble", -1); });
    EXPECT_EQ(Inventory().GetCurrentlySelectedBall()->ItemId(), "Ball_White");
    EXPECT_EQ(profile->Settings->SelectedAvatar(), "felisko");
}

TEST_F(Belongings, AnUpgradeIsBookedOnlyWhenTheServerHasMadeIt) {
    std::vector<bool> answers;
    // Looks the avatar up on each call, because the reloads in between may have replaced the
    // items.
    auto upgrade = [&] {
        Inventory().UpgradeAvatar(Item<AvatarItem>("felisko"),
                                  [&](bool booked) { answers.push_back(booked); });
        Settle();
    };
    int coins = Coins(), cost = Item<AvatarItem>("felisko").UpgradeCost();
    // The request is sent and the server refuses it, so no coins go and the level stays.
    upgrade();  // without the cards
    EXPECT_EQ(TakeErrors().size(), 1u);
    Given(
        [&](Account& account) { account.AddItem("felisko", Item<AvatarItem>("felisko").AmountToUpgrade()); });
    EXPECT_TRUE(Inventory().IsAnyAvatarUpgradeable());
    upgrade();
    EXPECT_EQ(Item<AvatarItem>("felisko").Level, 1);
    EXPECT_EQ(Coins(), coins - cost);

    Given([](Account& account) { account.SetItemData("felisko", "Level", "99"); });
    upgrade();
    EXPECT_THAT(answers, ElementsAre(false, true, false));
    // The refused and the granted upgrade were sent. Level 99 is beyond the last one, so the third
    // is turned down in the game itself.
    EXPECT_EQ(server->Count("UpgradeAvatar"), 2) << "nothing is sent for a maxed avatar";
}
}  // namespace
