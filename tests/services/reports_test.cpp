/*
 * Plays duels, missions, purchases and tutorial steps and reads back what the game wrote about
 * them: events, screens and heat map points in the analytics files. Records are compared with
 * fixed values or with ones taken from the game, such as a fee, and the files are searched for the
 * device id, the token and what else could open the account. The last tests check the network
 * figures, the public address and the ping, against a server that is made to fail or to answer
 * late.
 */
#include "match/board/grid_controller.h"
#include "match/objects/brick.h"
#include "platform/analytics_file.h"
#include "profile/items/base_item_set.h"
#include "profile/shop/transaction.h"
#include "profile/tutorial_controller.h"
#include "pvp/duel_books.h"
#include "services/analytics/analytics_manager.h"
#include "services/analytics/network_stats.h"
#include "tests/services/services_test.h"

using testing::IsSupersetOf;

namespace {
class Reports : public ServicesTest {
protected:
    // Compares just the keys that are named; others in the record are free. In Boost.JSON a double
    // does not equal a whole number, so a price is written 30.0 and a count without a point.
    static testing::AssertionResult Holds(const Record& record, const char* json) {
        const boost::json::value wanted = boost::json::parse(json);
        for (const auto& [key, value] : wanted.as_object())
            if (!record.contains(key) || record.at(key) != value)
                return testing::AssertionFailure() << std::string(key) << " differs in " << record;
        return testing::AssertionSuccess();
    }
    // "name wave life lostLife" of every point.
    static std::vector<std::string> Points() {
        std::vector<std::string> points;
        for (Record& point : Lines("heatmap")) {
            // Cutting off the fraction of "at" leaves the wave. A parameter that the point lacks
            // is left out, so a hit reads "ObjectHit 1 2 3" and a destroyed brick "ObjectDestroy
            // 2".
            points.push_back(
                Concat(point["name"].as_string().c_str(), " ", int(point["at"].to_number<double>())));
            for (const char* key : {"life", "lostLife"})
                if (auto* value = point["parameters"].as_object().if_contains(key))
                    points.back() += Concat(" ", value->as_int64());
        }
        return points;
    }
    // Whatever would open the account, as the server has heard it.
    std::vector<std::string> Secrets() {
        std::vector<std::string> secrets{UserProfile::Current()->DeviceId, UserProfile::Current()->Token};
        // The lines are cut first, so that what the game sends when it connects again is among the
        // calls read here.
        server->CutLines();
        Skip(4);
        for (const TestServer::Received& call : server->received)
            if (call.call == "ShowTicket" || call.call == "UpdateNotificationsData")
                secrets.emplace_back(
                    boost::json::parse(call.arguments).as_object().begin()->value().as_string());
        return secrets;
    }
};

TEST_F(Reports, APlayedSessionIsToldWithoutASecret) {
    StartWith([](Account& account) { SetBalance(account, "HC", 100); });
    BeginDuel();
    // Without bricks there would be nothing to hit, and the total in the end event could be 0.
    WaitUntil([] { return Duel()->LocalPlayerController()->TotalBricksCreated > 0; }, "his bricks", 60);
    const Arena& arena = *Duel()->PvpGameInfo()->Arena;
    const int fee = arena.EntryFee(), payback = arena.Recovery();
    Duel()->Grid()->GetObjectsOfType<Brick>(PlayerType::Top).at(0)->TakeDamage(1, nullptr, true);
    Duel()->Surrender();
    SkipTo("Active/Results");
    Tap("QuitResults");
    Tap("Payback/Window/Content/Claim");
    WatchAdvert(5.2);
    Wait(0.5);
    Tap("Bar/Coins");
    Tap("SCPack_2/Card");
    Tap("Goods/Buy");
    WaitFor("It's yours!");
    EXPECT_THAT(Points(), IsEmpty()) << "duels have no heat map";
    WinMission();
    // The second win brings no new star, so it pays 0 and adds no change of coins.
    WinMission();

    EXPECT_THAT(Names("event", "battle"),
                ElementsAre("pvp_battle_start", "pvp_battle_end", "pve_battle_start", "pve_battle_end",
                            "pve_battle_start", "pve_battle_end"));
    EXPECT_THAT(Names("screen"), IsSupersetOf({"Loading", "MainMenu", "PVPArenaSelect", "PVPMatchmaking",
                                               "Gameplay", "GameResults", "Shop"}));
    Record start = Events("pvp_battle_start").at(0), end = Events("pvp_battle_end").at(0);
    EXPECT_TRUE(Holds(start, R"({"arena_id":"arena_1","rematch":0,"ball_id":"Ball_White"})"));
    EXPECT_TRUE(Holds(end, R"({"match_result":"Lose","surrendered":1,"bot":1})"));
    EXPECT_EQ(start["sc_cost"], fee);
    // The prize is the pot of both fees and is told for a lost duel, too.
    EXPECT_EQ(end["prize_sc"], 2 * fee);
    EXPECT_FALSE(end.contains("disconnected"));
    EXPECT_EQ(start["battle_id"], end["battle_id"]);
    // The bricks are JSON inside a string, so they need parsing of their own.
    EXPECT_GT(boost::json::parse(end["bricks"].as_string()).at("Total").as_int64(), 0);
    EXPECT_TRUE(Holds(Events("pve_battle_start").at(0), R"({"level_id":1,"life":4,"boosters":"[]"})"));
    EXPECT_TRUE(
        Holds(Events("pve_battle_end").at(0), R"({"win":1,"stars":1,"prize_sc":40,"total_shots":1})"));
    EXPECT_TRUE(Holds(Events("pve_battle_end").at(1), R"({"win":1,"stars":1,"prize_sc":0})"));
    EXPECT_TRUE(Holds(Events("reward_video").at(0), R"({"context":"Payback"})"));
    EXPECT_TRUE(Holds(Events("buy_item").at(0), R"({"price":30.0,"currency":"HC","item_class":"SCPack"})"));

    std::vector<std::string> coins;
    for (Record& change : Events("resource_change"))
        if (change["resource_type"] == "SoftCurrency")
            coins.push_back(
                Concat(change["action"].as_string().c_str(), " ", change["amount_changed"].as_int64()));
    // In the order of play: the fee goes, the advert gives the payback, the pack 1300, the first
    // mission 40. The defeat leaves no entry of its own.
    EXPECT_THAT(coins, ElementsAre(Concat("start_game -", fee), Concat("watch_ad_recover_coins ", payback),
                                   "buy_item 1300", "update_pve_progress 40"));

    const std::vector<std::string> secrets = Secrets();
    // The device id and the token are two; without at least two more from the calls, the search
    // below would prove little.
    ASSERT_GE(secrets.size(), 4u);
    for (const auto& file : std::filesystem::directory_iterator(App::DataFolder() + "/analytics")) {
        const std::string text = ReadFile(file.path());
        EXPECT_LT(text.size(), AnalyticsFile::sizeLimit / 10) << "a session must fit many times";
        for (const std::string& secret : secrets) EXPECT_EQ(text.find(secret), std::string::npos) << file;
    }
}

TEST_F(Reports, ANewPlayersFirstDuelIsToldStepByStepWithoutASecret) {
    TutorialController::isSkipped = false;
    Launch();
    WaitForStartUp();
    Tap("Buttons/Guest");
    WaitUntil([] { return TutorialController::StepCompleted(TutorialStep::welcome_message); }, "the welcome",
              30);
    Duel()->EndWith(MatchResult::Win);
    WaitUntil([] { return TutorialController::StepCompleted(TutorialStep::win_screen); }, "the results");
    TutorialController::isSkipped = true;

    std::vector<std::string> steps;
    for (Record& step : Events("tutorial_step")) steps.emplace_back(step["step"].as_string());
    EXPECT_THAT(
        steps, IsSupersetOf({"tutorial_start", "match_start", "welcome_message", "match_end", "win_screen"}));
    EXPECT_TRUE(
        Holds(Events("pvp_battle_end").at(0), R"({"arena_id":"arena_tutorial","match_result":"Win"})"));
    // Registration waits for the end of the tutorial, so no push token has been reported yet.
    EXPECT_EQ(server->Count("UpdateNotificationsData"), 0);
    for (const std::string& secret : Secrets())
        EXPECT_EQ(ReadFile(AnalyticsFile::Path()).find(secret), std::string::npos);
}

TEST_F(Reports, AMissionNamesOnlyTheBoostersThatHeTook) {
    StartInMenu();
    Enter(1);
    Tap("Slots/2/Buy");
    WaitFor("Slots/2/Toggle/Checkmark");
    // Buying a booster is no start; the event comes with Play and carries the list as JSON text.
    EXPECT_THAT(Events("pve_battle_start"), IsEmpty()) << "he is still choosing";
    Tap("Boosters/Window/Content/Play");
    ASSERT_EQ(Events("pve_battle_start").size(), 1u);
    EXPECT_EQ(Events("pve_battle_start")[0]["boosters"], R"(["Booster_CreateBombs"])");
}

TEST_F(Reports, HundredsOfMissionsStayWithinTheLimitAndPushNoRecordOut) {
    StartInMenu();
    for (int point = 0; point < 15000; ++point)
        AnalyticsFile::AddHeatmapPoint("ObjectHit", {1, 2, 0}, point, {});
    int files = 0;
    for (const auto& file : std::filesystem::directory_iterator(App::DataFolder() + "/analytics")) {
        EXPECT_LE(file.file_size(), AnalyticsFile::sizeLimit);
        ++files;
    }
    // The folder ends with three files, each within the limit. The newest point is there, and so
    // is the event of registration, which was written before the flood.
    EXPECT_EQ(files, 3);
    EXPECT_EQ(Lines("heatmap").back()["at"].to_number<int>(), 14999);
    EXPECT_EQ(Events("register").size(), 1u);
}

TEST_F(Reports, WhatThePlayerGainsIsTold) {
    StartWith([](Account& account) {
        SetBalance(account, "SC", 5000);
        account.AddItem("wolvane", 50);
    });
    auto* avatar = dynamic_cast<AvatarItem*>(UserProfile::Current()->BaseItemSet->Find("wolvane"));
    const int cost = avatar->UpgradeCost();
    Inventory().UpgradeAvatar(*avatar);
    Wait(0.2);
    EXPECT_TRUE(Holds(Events("upgrade_avatar").at(0),
                      Concat(R"({"avatar_id":"wolvane","avatar_lvl":1,"cost":)", cost, "}").c_str()));
    // The upgrade left the count at 50, so 53 is told as a gain of 3.
    avatar->SetCount(53);
    auto changes = Events("resource_change");
    EXPECT_TRUE(
        Holds(changes.back(), R"({"resource_type":"Avatar","resource_id":"wolvane","amount_changed":3})"));
    UserProfile::Current()->BaseItemSet->Find("SCPack_2")->SetCount(3);
    EXPECT_EQ(Events("resource_change").size(), changes.size());

    // The success is raised by hand, without a purchase on the server; the item's name is put
    // together from the class and the id.
    auto purchase = std::make_shared<LootboxTransaction>();
    purchase->Lootbox = Lootbox{.Id = "Chest_Gold", .Price = 7, .Currency = "HC"};
    Transaction::OnTransactionSuccess(purchase.get());
    EXPECT_TRUE(
        Holds(Events("buy_item").at(0), R"({"item_name":"Lootbox_Chest_Gold","item_class":"Lootbox"})"));

    DuelBooks::onArenaUnlocked("arena_2");
    EXPECT_EQ(Events("arena_unlock").at(0)["arena_id"], "arena_2");
}

TEST_F(Reports, TheFirstStepOfAResumedTutorialLastsNoTime) {
    StartInMenu();
    TutorialController::CompleteTutorialStep(TutorialStep::MainMenuFTUEBottomBar);
    Wait(2);
    TutorialController::CompleteTutorialStep(TutorialStep::MainMenuFTUEEnd);
    auto steps = Events("tutorial_step");
    // There is no earlier step in this session to measure from, so the first lasts 0.0; the second
    // lasts the 2 seconds of the wait.
    EXPECT_TRUE(Holds(steps.at(0), R"({"step":"MainMenuFTUEBottomBar","duration":0.0})"));
    EXPECT_NEAR(steps.at(1)["duration"].as_double(), 2, 0.05);
}

TEST_F(Reports, TheHeatMapHasOnePointForABrickAndWaveOfAMission) {
    StartInMenu();
    BeginMission({{{{ObjectType::Brick, 4, 1, 50}}}}, 3);
    Player()->shootHandler->MakeLocalShoot(0);
    WaitUntil([] { return Player()->Score() > 0; }, "a hit");
    Mission()->QuitToMainMenu();  // its hits count for nobody
    WaitForMap();

    BeginMission({{{{ObjectType::Brick, 4, 1, 5}}}}, 3);
    PlayTurn();
    PlayTurn();
    // Hits on one brick in one wave are added up: a life of 5 loses 3 in the first wave and has 2,
    // loses these in the second and is destroyed.
    EXPECT_THAT(Points(), ElementsAre("ObjectHit 1 2 3", "ObjectHit 2 0 2", "ObjectDestroy 2"));
    auto points = Lines("heatmap");
    EXPECT_NEAR(points[0]["position"].at(1).as_double(), points[1]["position"].at(1).as_double(), 0.1);
    // From 1.05 to 1.95: the whole number is the wave, and the fraction lies within it.
    EXPECT_NEAR(points[0]["at"].as_double(), 1.5, 0.45);
    EXPECT_EQ(points[2]["parameters"].at("battleId"), Events("pve_battle_start").back()["battle_id"]);
    ClaimMission();

    BeginMission({{{{ObjectType::PlusBonus, 4, 5, 1}, {ObjectType::Brick, 0, 1, 1}}}}, 1);
    PlayTurn();
    // The brick has one life and would show a loss of 1, so the point with two zeros is that of
    // the bonus.
    EXPECT_EQ(Points().back(), "ObjectHit 1 0 0");
}

TEST_F(Reports, TheAddressIsAskedUntilItIsKnownAndThenOnlyByForce) {
    server->Replace("GetRemoteConfig", R"({"Values":{"tester_ips":"[\"10.0.0.1\"]"}})");
    // Four failures and then an answer make the five calls counted below.
    server->Fail("GetAddress", Fault::ErrorBefore, 4);
    // The blanks around the address have to go, or it would not match the one in the configured
    // list.
    server->Replace("GetAddress", R"({"Address":" 10.0.0.1\n"})");
    StartInMenu();
    WaitUntil([] { return AnalyticsManager::IsTesterWasSet; });
    Wait(0.2);
    EXPECT_EQ(server->Count("SetTester"), 1);
    EXPECT_EQ(Events("disconnect").size(), 2u);
    EXPECT_GT(Events("disconnect").at(0)["globalPing"].as_int64(), 0);
    EXPECT_THAT(TakeErrors(), testing::Each(HasSubstr("Error at getting IP")));

    Relaunch();
    WaitForMenu();
    NetworkStats& network = *NetworkStats::Instance();
    EXPECT_EQ(network.PublicIP, "10.0.0.1");
    // Still five after a new launch: the known address was kept, and it takes force to ask a sixth
    // time.
    EXPECT_EQ(server->Count("GetAddress"), 5);
    network.StartRoutine(network.RefreshPublicIP(true));
    WaitUntil([&] { return server->Count("GetAddress") == 6 && !network.PublicIP.empty(); }, "the address");
}

TEST_F(Reports, ThePingFollowsTheServer) {
    StartInMenu();
    const int& ping = NetworkStats::Instance()->GlobalPing;
    server->Delay("GetTime", 0.3);
    Wait(6);
    // A delay of 0.3 seconds is 300 in milliseconds; the window from 290 to 370 leaves room for
    // the rest of the way.
    EXPECT_NEAR(ping, 330, 40);
    int asked = server->Count("GetTime");
    Wait(5);
    EXPECT_LE(server->Count("GetTime") - asked, 2);

    server->Mend();
    server->Delay("GetTime", 2);
    Wait(7);
    // Two seconds are too long to count as an answer, so the ping is 0, and the game asks more
    // often: 3 to 5 times in 6.2 seconds against at most 2 in 5.
    EXPECT_EQ(ping, 0);
    asked = server->Count("GetTime");
    Wait(6.2);
    EXPECT_NEAR(server->Count("GetTime") - asked, 4, 1);
}
}  // namespace
