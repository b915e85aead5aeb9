/*
 * Changes preferences, saves them to a real file below the test's folder, and then damages, blocks
 * or replaces that file to see what a load gives. Load stands in for a restart: it drops the
 * values in memory that did not reach the disk. TakeErrors hands over the errors logged so far and
 * empties the list, so a test can count the messages of a single step.
 */
#include "engine/app/prefs.h"
#include <gmock/gmock.h>
#include <fstream>
#include "base/file.h"
#include "base/folder_lock.h"
#include "tests/engine/engine_test.h"
#include "tests/engine/no_descriptors.h"

using testing::ElementsAre;
using testing::HasSubstr;

namespace {
class Preferences : public EngineTest {
protected:
    std::string File() const { return folder / "data" / "preferences" / "preferences.json"; }
    void SaveId() {
        Prefs::SetString("id", "c0ffee");
        ASSERT_TRUE(Prefs::Save());
    }
};
}  // namespace

TEST_F(Preferences, AKillCostsNoChangeOfAnEarlierFrame) {
    Prefs::SetInt("sound", 0);
    Frames(1);
    // No Save was called, so the 0 read below can only come from the frame, which wrote the change
    // by itself.
    Prefs::Load();
    EXPECT_EQ(Prefs::GetInt("sound", 1), 0);

    std::filesystem::remove(File());
    // A folder in the file's place makes saving fail. Ten frames pass, yet the error is told once.
    std::filesystem::create_directory(File());
    Prefs::SetInt("sound", 1);
    Frames(10);
    EXPECT_THAT(TakeErrors(), ElementsAre(HasSubstr("not saved")));
    std::filesystem::remove(File());
}

TEST_F(Preferences, KeepWhatWasSaved) {
    // The text has a two-byte UTF-8 letter, a quote and a line break that JSON must escape, and
    // \xff, which UTF-8 does not use at all.
    Prefs::SetString("name", "Zo\xc5\xbc \"\n\xff");  // even a broken letter comes back
    Prefs::SetInt("count", -5);
    EXPECT_TRUE(Prefs::Save());
    Prefs::SetInt("count", 6);
    Prefs::Delete("name");
    Prefs::Load();
    EXPECT_EQ(Prefs::GetString("name"), "Zo\xc5\xbc \"\n\xff");
    EXPECT_EQ(Prefs::GetInt("count"), -5);
    // The entry name holds text, so asking for an integer gives the default.
    EXPECT_EQ(Prefs::GetInt("name", 7), 7);
    EXPECT_FALSE(Prefs::Has("other"));

    Prefs::DeleteAll();
    Prefs::Save();
    Prefs::Load();
    EXPECT_FALSE(Prefs::Has("count"));
}

TEST_F(Preferences, SayWhenTheDiskRefuses) {
    std::ofstream(folder / "data" / "preferences") << "a file in the way";
    Prefs::SetInt("count", 1);
    EXPECT_FALSE(Prefs::Save());
    EXPECT_THAT(TakeErrors(), ElementsAre(HasSubstr("The preferences are not saved")));
    std::filesystem::remove(folder / "data" / "preferences");
    EXPECT_TRUE(Prefs::Save());
}

TEST_F(Preferences, SurviveDamageToAnyByte) {
    SaveId();
    const std::string whole = ReadFile(File());
    for (size_t i = 0; i < whole.size(); ++i) {
        std::string damaged = whole;
        // Flipping the lowest bit often leaves valid JSON, as when c0ffee turns into b0ffee, so
        // parsing alone can't notice the damage.
        damaged[i] ^= 1;
        std::ofstream(File()) << damaged;
        EXPECT_TRUE(Prefs::Load());
        EXPECT_EQ(Prefs::GetString("id"), "c0ffee") << "byte " << i;
        EXPECT_THAT(TakeErrors(), ElementsAre(HasSubstr("is damaged")));
        // Load keeps the damaged bytes aside and puts the good content back at once, without a
        // Save.
        EXPECT_EQ(ReadFile(File() + ".damaged"), damaged);
        EXPECT_EQ(ReadFile(File()), whole);
    }
}

TEST_F(Preferences, StartEmptyWhenTheCopyIsDamagedToo) {
    SaveId();
    for (const char* ending : {"", ".copy"}) WriteFile(File() + ending, "{\"id\":");
    // With the file and its copy both cut off there is nothing to restore. Load still succeeds,
    // but with no values.
    EXPECT_TRUE(Prefs::Load());
    EXPECT_FALSE(Prefs::Has("id"));
    EXPECT_EQ(TakeErrors().size(), 2u);
    SaveId();
}

TEST_F(Preferences, ThatCouldNotBeOpenedAreNotReplaced) {
    SaveId();
    {
        // The file is intact but can't be opened while shortage lives. A Save after such a failed
        // Load is refused, since it would overwrite values that were not read.
        NoDescriptors shortage;
        EXPECT_FALSE(Prefs::Load());
    }
    Prefs::SetString("id", "another");
    EXPECT_FALSE(Prefs::Save());
    EXPECT_THAT(TakeErrors(), ElementsAre(HasSubstr("can't be read"), HasSubstr("are not saved")));
    EXPECT_TRUE(Prefs::Load());
    EXPECT_EQ(Prefs::GetString("id"), "c0ffee");
}

TEST_F(Preferences, DropWhatIsNeitherTextNorInteger) {
    SaveId();
    // A file written by hand is accepted. 1e999 is too large for a double, so huge is dropped
    // while id stays, and the Save and second Load show that the rest can still be written and
    // read.
    WriteFile(File(), R"({"id": "by hand", "huge": 1e999, "list": [1e999]})");
    Prefs::Load();
    Prefs::SetInt("count", 1);
    Prefs::Save();
    Prefs::Load();
    EXPECT_EQ(Prefs::GetString("id"), "by hand");
    EXPECT_FALSE(Prefs::Has("huge"));
}

TEST_F(Preferences, AreSavedWhenTheWindowHides) {
    Prefs::SetInt("sound", 0);
    // Neither a frame nor a Save comes before the Load, so pausing itself has to write the change.
    App::SetPaused(true);
    Prefs::Load();
    EXPECT_EQ(Prefs::GetInt("sound", 1), 0);
    App::SetPaused(false);
}

TEST_F(Preferences, BelongToOneGameAtATime) {
    App::Options options{
        .headless = true, .contentFolder = {}, .dataFolder = folder / "data", .cacheFolder = {}};
    // The running App holds the lock of its data folder, so a second lock fails until App::Stop.
    EXPECT_FALSE(FolderLock(options.dataFolder).IsHeld());
    App::Stop();
    {
        // The lock ends with this block, which lets the App start again below.
        FolderLock otherGame(options.dataFolder);
        EXPECT_THAT([&] { App::Start(options); },
                    testing::ThrowsMessage<std::runtime_error>(HasSubstr("--data")));
    }
    App::Start(options);
}
