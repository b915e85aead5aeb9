/*
 * Checks the comparison of version numbers, the texts that describe a build, and the correction of
 * the device's clock by a server. For the last, a fake server clock is handed to TimeManager
 * before the manager is made; its answers are posted to the app, so they arrive only when a test
 * lets frames pass.
 */
#include "config/build_info.h"
#include "config/time_manager.h"
#include "tests/engine/engine_test.h"

TEST(Versions, CompareAsNumbers) {
    // As text, 1.10.0 would come before 1.9.3. A version without three parts counts as equal to
    // anything here, whereas three parts with one that is no number give no result.
    struct Case {
        const char *one, *other;
        std::optional<int> result;
    } cases[] = {{"1.10.0", "1.9.3", 1}, {"1.4.0", "1.4.0", 0}, {"1.4.0", "2.0.0", -1},
                 {"1.2", "1.3.0", 0},    {"", "1.0.0", 0},      {"1.x.0", "1.0.0", {}}};
    for (auto [one, other, result] : cases)
        EXPECT_EQ(VersionManager::CompareVersion(one, other), result) << one << " and " << other;
}

class AppInfo : public EngineTest {};

TEST_F(AppInfo, ComesFromTheTemplate) {
    auto* versions = Object::Create("VersionManager")->Add<VersionManager>();
    BuildInfo* info = BuildInfo::Instance();
    ASSERT_TRUE(info);
    EXPECT_FALSE(info->version.empty());
    EXPECT_EQ(versions->WorkingVersion(), info->version);
    // A release version without three parts would compare as 0, so the 1 also proves its form.
    EXPECT_EQ(VersionManager::CompareVersion(info->ReleaseVersion, "0.0.0"), 1) << "three numbers";
}

TEST_F(AppInfo, DescribesTheBuild) {
    auto* info = Object::Create("BuildInfo")->Add<BuildInfo>();
    info->SetPlatformData("1.4.0", "main", ReleasePlatform::Unknown, true, "7");
    info->version = "1204";
    info->stage = Stage::STABLE;
    EXPECT_EQ(info->ReleasePlatform(), ReleasePlatform::Android);
    EXPECT_EQ(info->FullVersion(), "1204@main STABLE");
    // The text is put together on the first call and kept, so version and stage must be set before
    // it.
    info->stage = Stage::DEV;
    EXPECT_EQ(info->FullVersion(), "1204@main STABLE") << "as it was at first";
    EXPECT_EQ(info->FullAnalyticsVersion(), "1.4.0|main|1204");
    EXPECT_NE(info->GetReleaseInfoString().find("\nRelease Type: Production\nRev: 1204@main"),
              std::string::npos);
    EXPECT_EQ(BuildInfo::StageFromShortString("Prod"), Stage::PRODUCTION);
    EXPECT_EQ(BuildInfo::PlatformFromShortString("ANDROID"), ReleasePlatform::Android);
}

class ServerTime : public EngineTest {
protected:
    // Fails some times, then says that the device is 90 seconds ahead.
    struct Clock : ServerClock {
        // The first requests, as many as failures says, are answered without a time. With 2, the
        // third one succeeds.
        int failures = 0, asked = 0;
        void AskTime(std::function<void(std::optional<DateTime>)> answer) override {
            std::optional<DateTime> time;
            if (++asked > failures) time = DateTime::UtcNow() - TimeSpan::Seconds(90);
            // Answering later, not from within AskTime, lets a test look at the manager or destroy
            // it while the request is under way.
            App::Post([answer, time] { answer(time); });
        }
    };
    std::shared_ptr<Clock> clock = std::make_shared<Clock>();
    TimeManager* manager = nullptr;

    void SetUp() override {
        EngineTest::SetUp();
        DateTime::SetClock({2026, 5, 1, 12, 0, 0, DateKind::Utc}, {});
        TimeManager::SetServerClock(clock);
        manager = Object::Create("TimeManager")->Add<TimeManager>();
    }
};

TEST_F(ServerTime, CorrectsTheClockOfTheDevice) {
    clock->failures = 2;
    manager->Init();
    EXPECT_FALSE(manager->IsInit());
    // Enough frames for two failed answers, each followed by a new request, and the good one.
    Frames(5);
    EXPECT_TRUE(manager->IsInit());
    EXPECT_EQ(clock->asked, 3);
    EXPECT_EQ(TakeErrors().size(), 2u);
    EXPECT_NEAR((DateTime::UtcNow() - TimeManager::UtcNow()).TotalSeconds(), 90, 0.1);

    manager->Init();
    EXPECT_EQ(clock->asked, 3) << "it knows the time already";
}

TEST_F(ServerTime, ForgetsAnAnswerThatComesTooLate) {
    manager->Init();
    // The answer is already posted but not yet delivered, so the frames below run it after the
    // manager is gone.
    manager->object->DestroyNow();
    Frames(2);  // must not touch the destroyed manager
}
