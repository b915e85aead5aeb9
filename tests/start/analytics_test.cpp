/*
 * Plays starts of the game against a test server and reads back the records that analytics wrote,
 * through Last for the newest event and Count for how often one occurred. Events logged before the
 * services are up wait until they are, so a test that reads at once has to be in the menu first.
 * Some tests steer the outcome from outside: remote values come from answers replaced on the
 * server, and the service itself is swapped before the start. The last two use a file and a sink
 * directly, without starting the game.
 */
#include <cmath>
#include <set>
#include "core/remote_config.h"
#include "core/store/md5_encoder.h"
#include "core/store/tamso_prefs.h"
#include "engine/app/prefs.h"
#include "engine/app/window.h"
#include "profile/user_profile_data.h"
#include "protocol/player/match_result.h"
#include "services/analytics/analytics_manager.h"
#include "services/login/device_id.h"
#include "spare/services/analytics/engine_analytics.h"
#include "tests/start/start_test.h"

using testing::EndsWith;
using testing::IsSupersetOf;

class Analytics : public StartTest {
protected:
    // The last event's parameters, without the session's id.
    static std::string Last() {
        boost::json::object parameters = Records("event").back().at("parameters").as_object();
        // The erase is a check as well: it returns 1 only if the event carried a session id.
        EXPECT_EQ(parameters.erase("custom_session_id"), 1u);
        return boost::json::serialize(parameters);
    }
    static long Count(const char* event) { return std::ranges::count(Names(), event); }
};

TEST_F(Analytics, TellOfEveryStartAndOfTheFirstOnce) {
    // A list that can't be parsed must neither stop the start nor keep the first session from
    // being counted.
    Prefs::SetString("AnalyticsOneTimeKeys", "[unreadable");
    Launch();
    AnalyticsManager::LogShopVisit();  // waits for the services
    EXPECT_THAT(Names(), IsEmpty());
    WaitForMenu();
    EXPECT_THAT(Names(), IsSupersetOf({"shop_visit", "game_initialization", "checkpoint_FirstSession",
                                       "login_attempt", "register", "login"}));
    EXPECT_EQ(Records("user").at(0).at("id").as_string(), PlayerId());
    EXPECT_THAT(Names("property"), IsSupersetOf({"playfab_id", "user_name", "is_tester", "ab_test_group",
                                                 "soft_currency", "hard_currency", "life_currency",
                                                 "total_games", "wins", "losses", "trophies"}));

    // This makes three starts in all. The first registers the player, so only two report
    // login_success, yet each has a session id of its own.
    Reload();
    Relaunch();
    WaitForMenu();
    EXPECT_EQ(Count("checkpoint_FirstSession"), 1);
    EXPECT_EQ(Count("register"), 1);
    EXPECT_EQ(Count("login_success"), 2);
    std::set<std::string> sessions;
    for (const auto& event : Records("event"))
        if (auto* id = event.at("parameters").as_object().if_contains("custom_session_id"))
            sessions.emplace(id->as_string());
    EXPECT_EQ(sessions.size(), 3u);
    EXPECT_EQ(server->Count("GetRemoteConfig"), 2) << "a reload keeps the values";
}

TEST_F(Analytics, KeepTheOrderOfParametersAndLeaveOutWhatIsNotThere) {
    StartInMenu();
    AnalyticsPVPBattleEnd end;
    // The fields left unset show the two kinds of default: the numbers are still written as 0,
    // while "disconnected" is missing altogether. A flag that is set is written as 1.
    end.matchResult = MatchResult::Lose;
    end.surrendered = end.isBot = true;
    AnalyticsManager::LogPVPBattleEnd(end);
    EXPECT_THAT(
        Last(),
        StartsWith(
            R"({"battle_type":"PVP","battle_id":"","trophies":0,"prize_sc":0,"prize_hc":0,"match_result":"Lose","power_up_used_count":0,)"));
    EXPECT_THAT(Last(), HasSubstr(R"("bot":1,)"));
    EXPECT_THAT(Last(), EndsWith(R"(0,"surrendered":1})"));
    EXPECT_THAT(Last(), Not(HasSubstr("disconnected")));

    AnalyticsManager::LogRewardVideo(AnalyticsVideoContextType::SpeedUp, 0);
    EXPECT_EQ(Last(), R"({"context":"SpeedUp"})");

    // The letter takes two bytes in UTF-8, so the hundred that remain are 200 bytes: the text is
    // cut by characters, not bytes, and never in the middle of a letter.
    std::string hundred;
    for (int i = 0; i < 100; ++i) hundred += "ż";
    AnalyticsManager::LogStartOffer(hundred + "ż");
    EXPECT_EQ(Last(), R"({"name":")" + hundred + R"("})");

    // Three calls leave one event: NAN is dropped, and 30 adds nothing after 60. Boost.JSON writes
    // the double 60 as 6E1.
    for (float fps : {NAN, 60.f, 30.f}) AnalyticsManager::LogFPS("menu", fps);
    EXPECT_EQ(Count("device_stats"), 1);
    EXPECT_THAT(Last(), HasSubstr("6E1"));
}

TEST_F(Analytics, TieEventsToTheCallBeforeThemForOneFrame) {
    // Before the login there is no player id to end with, so the device id takes its place, but
    // only as a digest, since the id itself opens the account.
    EXPECT_THAT(AnalyticsEventInstance("BuyItem").InstanceId,
                EndsWith("_" + MD5Encoder::Md5Sum(DeviceId::Get())));
    // Ids are cut at 64 characters. This name has 21, and with two underscores, 13 digits and a
    // digest of 32 it would come to 68; "BuyItem" comes to 54 and stays whole.
    EXPECT_EQ(AnalyticsEventInstance("ClaimDailyQuestReward").InstanceId.size(), 64u);
    StartInMenu();
    std::string id = AnalyticsManager::RegisterEventInstance("BuyItem").InstanceId;
    EXPECT_THAT(id, testing::MatchesRegex("BuyItem_[0-9]{13}_" + PlayerId()));
    AnalyticsManager::LogResourceChange(AnalyticsResourceType::SoftCurrency, 90, -10);
    EXPECT_EQ(Last(), R"({"resource_type":"SoftCurrency","amount":90,"amount_changed":-10,"instance_id":")" +
                          id + R"(","action":"buy_item"})");
    // The registered instance is forgotten with the frame, so the same kind of change now goes out
    // without an id or an action.
    Frames(1);
    AnalyticsManager::LogResourceChange(AnalyticsResourceType::SoftCurrency, 80, -10);
    EXPECT_EQ(Last(), R"({"resource_type":"SoftCurrency","amount":80,"amount_changed":-10})");

    // A name without a known action is still registered, but it costs one logged error.
    EXPECT_EQ(AnalyticsManager::RegisterEventInstance("UpdateBallsProgress").Action, "unknown");
    EXPECT_EQ(TakeErrors().size(), 1u);
}

TEST_F(Analytics, SendOnlyTheFirstErrorOfARunButKeepAllInTheCrashLog) {
    StartInMenu();
    for (const char* error : {"first", "second", "first"}) LogError(error);
    EXPECT_THAT(Last(), StartsWith(R"({"category":"Error","message":"first [Stack]:)"));
    // The reload does not begin a new run of errors: the failed login after it adds no second
    // error_log.
    Reload();
    AnalyticsManager::LogLoginFailed("third");
    EXPECT_EQ(Count("error_log"), 1);
    EXPECT_EQ(Records("crash_log").size(), 2u);
    TakeErrors();
}

TEST_F(Analytics, NameThePlatformAndWhereMemoryRanLow) {
    StartInMenu();
    EXPECT_EQ(Records("event").front().at("parameters").at("gamePlatform"), "Linux");
    AnalyticsManager::LogScreen("Shop");
    Window::onLowMemory();
    EXPECT_THAT(Last(), StartsWith(R"({"category":"LowMemoryError","message":"LowMemory at )"));
    EXPECT_THAT(Last(), EndsWith(R"(:Shop"})"));
}

TEST_F(Analytics, HoldRecordsBackWhileBlocked) {
    StartInMenu();
    // Records are held, not dropped: nothing has come after 0.9 seconds, and the event is there
    // after 1.1.
    AnalyticsManager::BlockAnalyticsForTime(1);
    AnalyticsManager::LogMultiplayerClick();
    Wait(0.9);
    EXPECT_EQ(Count("multiplayer_click"), 0);
    Wait(0.2);
    EXPECT_EQ(Count("multiplayer_click"), 1);
}

TEST_F(Analytics, TakeTheGroupAndTheTestersFromTheRemoteValues) {
    struct Case {
        const char* addresses;
        // The addresses are a JSON list kept as text within a JSON string, hence the escaped
        // quotes. The order of the cases matters, because each starts from what the one before has
        // saved.
        bool isTester;
    } cases[] = {
        {R"([\"10.0.0.12\"])", false}, {"{broken", false}, {R"([\"10.0.0.1\"])", true}, {"[]", true}};
    for (auto [addresses, isTester] : cases) {
        server->Replace("GetRemoteConfig",
                        Concat(R"({"Values":{"group_name":"b","n":"7","tester_ips":")", addresses, "\"}}"),
                        1);
        Relaunch();
        WaitForMenu();
        AnalyticsManager::CheckIfTester("10.0.0.1");
        EXPECT_TRUE(AnalyticsManager::IsTesterWasSet);
        EXPECT_EQ(AnalyticsManager::IsTester, isTester) << addresses;
        Wait(0.2);
        // The server counts over all the passes, so the 1 expected in the last one is still the
        // call of the third: a tester is not reported twice.
        EXPECT_EQ(server->Count("SetTester"), isTester) << addresses;
        TamsoPrefs::Save();
    }
    Reload();
    EXPECT_EQ(UserProfile::Current()->Data->ABTestGroupName, "b");
    int number = 0;
    // The value arrives as text and is read as a number. A missing key doesn't leave the variable
    // alone: its 7 is overwritten with -1.
    EXPECT_TRUE(RemoteConfig::instance->TryToGetInt("n", number) && number == 7);
    EXPECT_TRUE(!RemoteConfig::instance->TryToGetInt("absent", number) && number == -1);
}

TEST_F(Analytics, WithoutTheirServiceTheGameStartsAllTheSame) {
    // Reports its dependencies as missing, and does so through App::Post, so that the answer comes
    // after the call has returned.
    struct Missing : AnalyticsFile {
        void CheckDependencies(std::function<void(std::string)> answer) override {
            App::Post([answer] { answer("Missing"); });
        }
    };
    // Must come before the start, which asks the service for its dependencies.
    AnalyticsService::SetInstance(std::make_shared<Missing>());
    StartInMenu();
    EXPECT_EQ(TakeErrors().size(), 5u);
    EXPECT_THAT(Names(), IsEmpty());
    EXPECT_EQ(server->Count("GetRemoteConfig"), 0);
}

TEST_F(Analytics, TheirFileStaysSmall) {
    AnalyticsFile file;
    file.EnableCollection();
    // Writes about 2,000,000 bytes of text. What is kept may not exceed twice the limit, and the
    // newest event must be among it.
    for (int i = 0; i < 40; ++i) file.LogEvent(ToText(i), {{"text", std::string(50'000, 'x')}});
    uintmax_t bytes = 0;
    for (const auto& entry : std::filesystem::directory_iterator(folder / "data/analytics"))
        bytes += entry.file_size();
    EXPECT_LE(bytes, 2 * AnalyticsFile::sizeLimit);
    EXPECT_EQ(Names().back(), "39");
}

TEST_F(Analytics, TheSecondSinkSplitsLargeEvents) {
    std::vector<std::string> sent;
    auto* sink = Object::Create("Sink")->Add<EngineAnalyticsWrapper>();
    // Notes each event's name and then its keys in the order they arrive, which makes the
    // splitting visible as plain text.
    sink->service = [&](const std::string& name, const AnalyticsParams& params) {
        sent.push_back(name);
        for (const auto& entry : params.entries) sent.back() += " " + entry.first;
        return std::nullopt;
    };
    AnalyticsParams params;
    // The sink adds db_user_id, so these nine make ten, which still fit in one event. With "i"
    // there are eleven: each part then repeats the two ids and has room for eight others, "a" to
    // "h" in the first and "i" in the second.
    for (const char* key : {"a", "b", "instance_id", "c", "d", "e", "f", "g", "h"}) params.Set(key, 1);
    sink->SendEvent("small", params);
    params.Set("i", 1);
    sink->SendEvent("large", params);
    EXPECT_THAT(sent, ElementsAre("small a b instance_id c d e f g h db_user_id",
                                  "large_1 instance_id db_user_id a b c d e f g h",
                                  "large_2 instance_id db_user_id i"));
}
