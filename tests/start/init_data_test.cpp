/*
 * Follows the game's configuration from the server into the cache and back over several starts. At
 * a start the game asks for the versions of the sections, compares them with those it has stored,
 * and fetches only what differs. Serve sets what the server will answer, and Start then relaunches
 * the game and returns the sections it asked for, so the order is Serve first, Start second. The
 * cache outlives a relaunch, which is why many tests make one start only to fill it. The others
 * damage the cache, the answers or the connection and check what survives.
 */
#include "config/init_data.h"
#include "base/codec/digest.h"
#include "base/register.h"
#include "config/arena_set.h"
#include "core/store/tamso_prefs.h"
#include "protocol/functions/startup.h"
#include "services/init_data/init_data_manager.h"
#include "tests/start/start_test.h"

namespace fs = std::filesystem;

// A small target for SetFieldValue: the description below is what lets its fields be found by name
// and written as JSON.
struct Settings : Referable {
    std::string name;
    int count = 0;
    bool isOn = false;
    std::vector<int> list;
    BOOST_DESCRIBE_CLASS(Settings, (), (name, count, isOn, list), (), ())
};
REGISTER(Settings);

class FetchedConfiguration : public StartTest {
protected:
    static constexpr const char *check = "CheckForInitDataElementVersions", *fetch = "GetInitData";
    // Counts the keys of a request, not the distinct sections: "MatchMaking" is among them twice.
    static constexpr size_t everything = 17;

    static InitData& Data() { return *GlobalManager::InitDataManager()->InitData(); }

    // The sections that a new start asks for.
    std::vector<std::string> Start() {
        // Without this the wait below would be satisfied at once by a fetch from an earlier start.
        server->received.clear();
        Relaunch();
        WaitUntil([&] { return server->Count(fetch) > 0; });
        // The request has been received, but its answer must still be applied and stored before a
        // test looks at the data or starts again.
        Wait(1);
        cloud::GetInitData arguments;
        // Takes the first fetch of this start, so repeated attempts after a failure don't matter.
        FromJson(std::ranges::find(server->received, fetch, &TestServer::Received::call)->arguments,
                 arguments);
        return arguments.KeysToRequest;
    }
    // Sets the versions for the starts to come. Without sections the fetch keeps the server's own
    // answer. Mend comes first, so that faults from an earlier step don't mix with the new
    // answers.
    void Serve(std::string versions, std::map<std::string, std::string> sections = {}) {
        server->Mend();
        server->Replace(check, ToJson(cloud::CheckForInitDataElementVersions::Response{0, versions, ""}));
        if (!sections.empty()) server->Replace(fetch, ToJson(cloud::GetInitData::Response{0, sections}));
    }
};

TEST_F(FetchedConfiguration, TravelsWholeOnlyTheFirstTime) {
    std::vector<std::string> keys = Start();
    EXPECT_EQ(keys.size(), everything);
    EXPECT_EQ(std::ranges::count(keys, "MatchMaking"), 2);
    EXPECT_THAT(keys, Not(Contains("welcomeMessage")));
    EXPECT_THAT(Start(), ElementsAre("Promotions", "MatchMaking"));
}

TEST_F(FetchedConfiguration, FollowsTheVersionsAndTheGroup) {
    Serve(R"({"ArenaConfig":1,"BallStats":1,"ABTestGroupName":"a"})");
    Start();
    // ArenaConfig went from 1 to 2 and PowerUpStats is new, so both are fetched; BallStats is
    // still 1 and is not. A version that isn't a number costs an error and its section is skipped.
    Serve(R"({"ArenaConfig":2,"BallStats":1,"PowerUpStats":1,"SkillsPVP":"x","ABTestGroupName":"a"})",
          {{"ArenaConfig", R"({"ArenaData":[{"Id":"new","IsEnabled":true},{"Id":"closed"}]})"}});
    EXPECT_THAT(Start(), ElementsAre("ArenaConfig", "PowerUpStats", "Promotions", "MatchMaking"));
    EXPECT_THAT(TakeErrors(), ElementsAre(HasSubstr("Problem with: SkillsPVP")));

    Serve(R"({"BallStats":1,"ABTestGroupName":"a"})");  // a section that is no longer listed stays
    EXPECT_THAT(Start(), ElementsAre("Promotions", "MatchMaking"));
    auto& arenas = GlobalManager::InitDataManager()->ArenaSet()->Items;
    // "closed" was in the fetched section too, but without being enabled it doesn't get into the
    // set.
    ASSERT_EQ(arenas.size(), 1u);
    EXPECT_EQ(arenas[0]->Id(), "new");

    // BallStats has the same version as before; the change of group from "a" to "b" alone makes
    // the whole cache stale.
    Serve(R"({"BallStats":1,"ABTestGroupName":"b"})");
    EXPECT_EQ(Start().size(), everything);
}

TEST_F(FetchedConfiguration, AFailedFetchIsMadeUpForAtTheNextStart) {
    Serve(R"({"BallStats":1,"ABTestGroupName":"a"})");
    Start();
    Serve(R"({"BallStats":2,"ABTestGroupName":"a"})");
    // If version 2 were stored although its section never came, the next start would take the old
    // values for current and not ask.
    server->Fail(fetch, Fault::ErrorBefore, 3);
    Start();
    EXPECT_FALSE(GlobalManager::InitDataManager()->IsInit());
    EXPECT_THAT(Start(), ElementsAre("BallStats", "Promotions", "MatchMaking"));
    TakeErrors();
}

TEST_F(FetchedConfiguration, WhatTheDiskRefusesIsFetchedAgain) {
    Serve(R"({"BallStats":1,"ABTestGroupName":"a"})");
    Start();
    Serve(R"({"BallStats":2,"ABTestGroupName":"a"})", {{"BallStats", R"({"BallStats":[]})"}});
    std::string sections = App::DataFolder() + "/" + ToHex(Md5("initData_" + BackendClient::ServerKey()));
    // Also proves that the name was worked out rightly; otherwise the directory would be in
    // nobody's way.
    ASSERT_TRUE(fs::remove(sections));
    // A directory that isn't empty can't be replaced by a file, so the write of the sections
    // fails.
    fs::create_directories(sections + "/in the way");
    Start();
    Reload();  // what waits to be written counts as little
    fs::remove_all(sections);
    EXPECT_THAT(Start(), Contains("BallStats"));
    TakeErrors();
}

TEST_F(FetchedConfiguration, IsReadAgainFromTheCacheAsItIsNow) {
    Start();
    Serve(R"({"BallStats":9,"PVPFormations":9,"ABTestGroupName":"a"})", {{"BallStats", "{}"}});
    Start();
    auto readAgain = [&](std::vector<std::string> listed) {
        GlobalManager::InitDataVersionCheckerManager()->listOfNotUpdatedConfigsKeys = std::move(listed);
        // Seven made-up entries show whether the section is really read again: the cached one is
        // empty, so they must be gone afterwards.
        Data().BallStats.BallStats.resize(7);
        GlobalManager::InitDataManager()->TestInititaion();
        Wait(1);
        EXPECT_THAT(Data().BallStats.BallStats, IsEmpty());
    };
    readAgain({});
    // This one fetch is from the start above; with nothing listed, the cache alone was enough.
    EXPECT_EQ(server->Count(fetch), 1);
    Serve("", {{"PVPFormations", "{}"}});
    readAgain({"PVPFormations"});
    EXPECT_THAT(Data().PVPFormations.PVPFormations, IsEmpty());
}

TEST_F(FetchedConfiguration, ADamagedCacheIsFetchedAnew) {
    Start();
    for (const char* key : {"initData_", "versionStatus_"})
        for (const char* damage : {"", "not packed"}) {
            // Each of the two stored entries is damaged in two ways. The second start in a pass
            // asks for two sections only, which shows that the cache was rebuilt before the next
            // damage is done.
            TamsoPrefs::SetString(key + BackendClient::ServerKey(), damage,
                                  TamsoPrefs::ContainerType::FileEncrypted);
            TamsoPrefs::Save();
            EXPECT_EQ(Start().size(), everything) << key << damage;
            EXPECT_TRUE(GlobalManager::GameInitialized.IsInited());
            TakeErrors();
            EXPECT_EQ(Start().size(), 2u);
            EXPECT_THAT(errors, IsEmpty());
        }
}

TEST_F(FetchedConfiguration, ABrokenSectionKeepsItsValuesAndTheOthersAreReplacedWhole) {
    // One section can't be parsed and keeps the values it had. The other is valid but empty, and
    // its list becomes empty too: a section is not merged with its old values.
    Serve("{}", {{"BallStats", "{broken"}, {"PvEChestRewards", "{}"}});
    Start();
    EXPECT_THAT(TakeErrors(), ElementsAre(HasSubstr("ERROR when deserializing BallStats")));
    EXPECT_THAT(Data().BallStats.BallStats, Not(IsEmpty()));
    EXPECT_THAT(Data().PvEChestRewards.PvEChestRewards, IsEmpty());
    EXPECT_TRUE(Data().GetLootbox("Chest_Bronze", 1));
    EXPECT_FALSE(Data().GetLootbox("Chest_Bronze", 99));
}

TEST_F(FetchedConfiguration, ABrokenPromotionKeepsThoseBeforeIt) {
    // The third entry has text where a number belongs, and reading ends there: the first two stay,
    // and the valid fourth is lost.
    Serve("{}", {{"Promotions", R"([{"Id":"first"},{"Id":"second"},{"Discount":"much"},{"Id":"fourth"}])"}});
    Start();
    EXPECT_THAT(TakeErrors(), ElementsAre(HasSubstr("ERROR when deserializing Promotions")));
    ASSERT_EQ(Data().Promotions.size(), 2u);
    EXPECT_EQ(Data().Promotions[1].Id, "second");
}

TEST_F(FetchedConfiguration, FieldsAreSetByNameFromTexts) {
    Settings settings;
    for (auto [field, text] :
         {std::pair("name", "plain"), {"count", "7"}, {"isOn", "true"}, {"list", "[1,2]"}})
        InitDataManager::SetFieldValue(settings, field, text);
    EXPECT_EQ(ToJson(settings), R"({"name":"plain","count":7,"isOn":true,"list":[1,2]})");
    // A text that can't be read doesn't keep the old value: 7 becomes 0 and true becomes false.
    for (const char* field : {"count", "isOn"}) InitDataManager::SetFieldValue(settings, field, "perhaps");
    EXPECT_EQ(ToJson(settings), R"({"name":"plain","count":0,"isOn":false,"list":[1,2]})");
}

TEST_F(FetchedConfiguration, OnlyTheServersWordAsksForAnUpdate) {
    const char* update = "Time to update";
    Start();
    server->Fail(check, Fault::ErrorBefore, 3);
    Relaunch();
    WaitFor(lostConnection);
    EXPECT_FALSE(Sees(update));

    // A list where an object belongs is no answer about versions: the game neither asks for an
    // update nor counts its check as done.
    Serve("[]");
    Relaunch();
    Wait(1);
    EXPECT_FALSE(Sees(update) || GlobalManager::InitDataVersionCheckerManager()->IsInit());
    server->Mend();
    EXPECT_EQ(Start().size(), 2u) << "the cache was left alone";
    TakeErrors();

    // Now the server itself calls the game too old, which is the one case that brings up the
    // request.
    server->options.oldestVersion = "9.0.0";
    server->Restart();
    Relaunch();
    Tap("Update");
    WaitFor("This page isn't online yet.");
    Wait(16);  // the start's watchdog has fired
    EXPECT_TRUE(Sees(update));
    EXPECT_FALSE(Sees(lostConnection));
    EXPECT_FALSE(GlobalManager::GameInitialized.IsInited());

    server->options.oldestVersion = "0.0.0";
    server->Restart();
    EXPECT_EQ(Start().size(), everything);
    TakeErrors();
}
