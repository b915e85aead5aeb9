// What a server makes of its content and its database when it starts.
#include <boost/json/parse.hpp>
#include "base/file.h"
#include "server/storage/schema.h"
#include "testing/temporary_folder.h"
#include "tests/server/server_test.h"

using testing::HasSubstr;

// Two steps for the migration test: at version 1 the table has no stars, at version 2 it has them,
// with 3 in the rows that were there before.
REGISTER_TABLES("test", "CREATE TABLE notes (text TEXT)",
                "ALTER TABLE notes ADD COLUMN stars INTEGER DEFAULT 3");

namespace {
class ServerStart : public testing::Test {
protected:
    TemporaryFolder content;
    std::string data = content.path + "/data/";

    // Each test gets its own copy and may overwrite files in it. Without the recursive option the
    // copy takes no subfolders.
    void SetUp() override { std::filesystem::copy(BesideProgram("content/data"), data); }

    static boost::json::object Versions(TestServer& server) {
        auto answer = TestPlayer(server).Call(cloud::CheckForInitDataElementVersions{});
        return boost::json::parse(answer.JsonResponse).as_object();
    }
};
}  // namespace

TEST_F(ServerStart, OnlyAChangedSectionGetsAHigherVersion) {
    TestServer server({.contentFolder = content.path}), another;
    auto before = Versions(server);
    EXPECT_EQ(before.size(), 18u + 1);
    EXPECT_NE(Versions(another), before);

    // The added newline changes the bytes but not the meaning, so a section counts as changed by
    // its text.
    std::string changed = ReadFile(data + "BallStats.json") + "\n";
    WriteFile(data + "BallStats.json", changed);
    server.Restart();
    auto after = Versions(server);
    EXPECT_GT(after["BallStats"].as_int64(), before["BallStats"].as_int64());
    // With the one raised version put back, equality shows that no other section moved.
    after["BallStats"] = before["BallStats"];
    EXPECT_EQ(after, before);

    // Of the names asked for, one comes back: the repeated one is answered once, News and the path
    // out of the folder not at all.
    auto fetched = TestPlayer(server).Call(cloud::GetInitData{{"BallStats", "News", "../x", "BallStats"}});
    EXPECT_THAT(fetched.Result, testing::ElementsAre(testing::Pair("BallStats", changed)));
}

TEST_F(ServerStart, AWrongFileStopsItWithFileAndPath) {
    std::pair<const char*, const char*> cases[] = {
        {"{", "OneTimeRewards.json: no JSON"},
        {R"({"OneTimeRewards":[{},{"SC":"5"}]})",
         "OneTimeRewards.json: OneTimeRewards[1].SC must be a whole number"},
        {R"({"OneTimeRewards":[{"Sc":5}]})", "OneTimeRewards.json: OneTimeRewards[0].Sc is not known"}};
    for (auto [text, complaint] : cases) {
        WriteFile(data + "OneTimeRewards.json", text);
        EXPECT_THAT([&] { TestServer({.contentFolder = content.path}); },
                    testing::ThrowsMessage<std::runtime_error>(HasSubstr(complaint)));
    }
}

TEST_F(ServerStart, OnlyAGameBelowTheOldestVersionMustUpdate) {
    TestServer server({.oldestVersion = "1.10.0"});
    // Versions compare number by number: 1.9.99 is below 1.10.0 because 9 is less than 10, though
    // as text it would sort above. A version that is empty or not made of numbers is let in.
    std::pair<const char*, int> cases[] = {
        {"1.9.99", -1}, {"1.10.0", 0}, {"2.0.0", 0}, {"", 0}, {"0.x.1", 0}};
    std::string device = TestPlayer(server).deviceId;
    for (auto [version, status] : cases) {
        TestPlayer session(server, device);
        // The version told here is what the next call is judged by, so it has to come first.
        session.Call(cloud::PostLoginUserUpdate{"default", version});
        EXPECT_EQ(session.Call(cloud::CheckForInitDataElementVersions{}).Status, status) << version;
    }
}

TEST_F(ServerStart, TheNewestNewsComeFirst) {
    // The file's order is b, c, a. Sorted by time it is c, b, a, and the limit of 2 leaves out a.
    WriteFile(data + "News.json", R"({"News":[{"Title":"b","Timestamp":"2002-01-01"},
        {"Title":"c","Timestamp":"2003-01-01","Body":{"Version":"1.0.0"}}, {"Title":"a","Timestamp":"2001-01-01"}]})");
    TestServer server({.contentFolder = content.path});
    auto news = TestPlayer(server).Call(direct::GetTitleNews{2}).News;
    ASSERT_EQ(news.size(), 2u);
    EXPECT_EQ(news[0].Title + news[1].Title, "cb");
    EXPECT_EQ(news[0].Body, R"({"Version":"1.0.0"})");
}

TEST(Migrations, TakeOnlyTheMissingStepsAndRefuseANewerDatabase) {
    Database db(":memory:");
    db.RunScript(
        "CREATE TABLE schema_versions (theme TEXT PRIMARY KEY, version INTEGER NOT NULL);"
        "INSERT INTO schema_versions VALUES ('test', 1);"
        "CREATE TABLE notes (text TEXT); INSERT INTO notes VALUES ('kept')");
    // From version 1 just the second step runs; creating notes again would fail, and so would
    // adding stars twice in the second call.
    Schema::Migrate(db);
    Schema::Migrate(db);
    EXPECT_EQ(db.Text("SELECT text || stars FROM notes"), "kept3");

    // Two steps are registered, so version 3 is beyond what this program knows.
    db.Run("UPDATE schema_versions SET version = 3 WHERE theme = 'test'");
    EXPECT_THROW(Schema::Migrate(db), DatabaseError);
}
