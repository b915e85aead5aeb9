/*
 * Tests a store that keeps values in preferences, files or a cache, each plain or encrypted,
 * together with an index of its keys, an encryption key held in two files, and a time stamp of
 * last use for files. Setters change memory, Save writes, and Restart drops the state of the run,
 * so what a test reads after Restart came from disk. Several tests alter those files or the clock
 * in between, to imitate damage and age. The last test kills a process while it saves.
 */
#include <gmock/gmock.h>
#include <signal.h>
#include <sys/wait.h>
#include <unistd.h>
#include <fstream>
#include <random>
#include <thread>
#include "base/codec/base64.h"
#include "base/codec/digest.h"
#include "base/date_time.h"
#include "base/file.h"
#include "core/store/player_prefs_manager.h"
#include "core/store/tamso_prefs.h"
#include "engine/app/per_run.h"
#include "spare/core/store/prefs_records.h"
#include "tests/engine/engine_test.h"
#include "tests/engine/no_descriptors.h"

using TamsoPrefs::ContainerType;
using testing::Contains;
using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsSupersetOf;

namespace {
constexpr ContainerType allKinds[] = {ContainerType::Prefs, ContainerType::PrefsEncrypted,
                                      ContainerType::File,  ContainerType::FileEncrypted,
                                      ContainerType::Cache, ContainerType::CacheEncrypted};

class Store : public EngineTest {
protected:
    // In memory where there is such a folder: this saves a lot, and disks are slow to sync.
    TemporaryFolder inMemory{access("/dev/shm", W_OK) == 0 ? "/dev/shm"
                                                           : std::filesystem::temp_directory_path()};

    Store() { folder = inMemory.path; }
    // As after a crash: what was not saved is lost.
    static void Restart() {
        // These functions reset what belongs to a single run; Load then replaces the preferences
        // in memory by the saved ones.
        for (const auto& begin : RunBeginnings()) begin();
        Prefs::Load();
    }
    std::string Data(std::string_view name) { return folder / "data" / name; }
    void WriteStamps(const std::string& stamps) {
        // The store names this file by the hash of its key and keeps raw cipher bytes in it.
        // EncryptStringToString returns them as Base64, hence the decoding.
        WriteFile(Data(ToHex(Md5("fileTimestamps"))), *FromBase64(TamsoPrefs::EncryptStringToString(stamps)));
    }
};
}  // namespace

TEST_F(Store, KeepsSavedValuesOfEveryKind) {
    for (ContainerType kind : allKinds) {
        std::string key = "key" + std::to_string(int(kind));
        TamsoPrefs::SetString(key, "Łódź", kind);
        // Without the second argument HasKey goes by what is saved; with true it also counts
        // values that are still waiting for Save.
        EXPECT_FALSE(TamsoPrefs::HasKey(key));
        EXPECT_TRUE(TamsoPrefs::HasKey(key, true));
    }
    TamsoPrefs::SetInt("number", 0);
    TamsoPrefs::Save();
    // Comes after Save, so Restart must bring back the earlier value.
    TamsoPrefs::SetString("key0", "unsaved");
    Restart();
    for (ContainerType kind : allKinds) {
        std::string key = "key" + std::to_string(int(kind));
        EXPECT_TRUE(TamsoPrefs::HasKey(key));
        EXPECT_EQ(TamsoPrefs::GetString(key), "Łódź") << key;
    }
    // A stored 0 must differ from a missing number, which reads as -1.
    EXPECT_EQ(TamsoPrefs::GetInt("number"), 0);
    EXPECT_EQ(TamsoPrefs::GetInt("never set"), -1);

    // key2 is a plain file under its own name, key0 a plain preference, and key3 an encrypted file
    // named by the hash of its key.
    EXPECT_EQ(ReadFile(Data("key2")), "Łódź");
    EXPECT_EQ(Prefs::GetString("key0"), "Łódź");
    EXPECT_THAT(ReadFile(Data(ToHex(Md5("key3")))), testing::Not(HasSubstr("Łódź")));
    EXPECT_EQ(std::filesystem::status(Data("keys/store.key")).permissions(), std::filesystem::perms(0600));
}

TEST_F(Store, KeepsBytesInFilesOnly) {
    // The length is given because the text would otherwise end at its leading zero byte.
    std::string bytes("\0\xff\n", 3);
    TamsoPrefs::SetBytes("picture", bytes, ContainerType::FileEncrypted);
    TamsoPrefs::SetBytes("refused", bytes, ContainerType::Prefs);
    TamsoPrefs::Save();
    EXPECT_THAT(TakeErrors(), ElementsAre("Unsupported save bytes to prefs"));
    // A refused kind is dropped, unlike a failed write, which stays pending for the next Save.
    TamsoPrefs::Save();
    EXPECT_THAT(TakeErrors(), ElementsAre()) << "it isn't tried again";
    Restart();
    EXPECT_EQ(TamsoPrefs::GetBytes("picture"), bytes);
    EXPECT_EQ(ReadFile(Data(ToHex(Md5("picture")))), bytes) << "never enciphered";
    EXPECT_EQ(TamsoPrefs::GetBytes("refused"), std::nullopt);
    EXPECT_THAT(TakeErrors(), ElementsAre("Unsupported read bytes from prefs", "Unable to read: refused"));
}

TEST_F(Store, TriesAgainWhatCouldNotBeWritten) {
    // A folder of the same name makes the write fail. other must be saved all the same, and
    // blocked stays pending, so the second Save writes it without a new SetString.
    std::filesystem::create_directory(Data("blocked"));
    TamsoPrefs::SetString("blocked", "text", ContainerType::File);
    TamsoPrefs::SetString("other", "fine", ContainerType::File);
    TamsoPrefs::Save();
    EXPECT_THAT(TakeErrors(), ElementsAre(HasSubstr("Can't write"), "Key error: blocked"));
    std::filesystem::remove(Data("blocked"));
    TamsoPrefs::Save();
    Restart();
    EXPECT_EQ(TamsoPrefs::GetString("blocked"), "text");
    EXPECT_EQ(TamsoPrefs::GetString("other"), "fine");
}

TEST_F(Store, ForgetsAnEncryptedValueThatBecameEmpty) {
    TamsoPrefs::SetString("key", "old", ContainerType::FileEncrypted);
    TamsoPrefs::Save();
    // The empty value has to take effect on disk as well, or Restart would bring back the old
    // text.
    TamsoPrefs::SetString("key", "", ContainerType::FileEncrypted);
    TamsoPrefs::Save();
    Restart();
    EXPECT_EQ(TamsoPrefs::GetString("key"), "");
}

TEST_F(Store, RefusesKeysThatWouldBreakItsIndexOrLeaveItsFolder) {
    TamsoPrefs::SetString("good", "1");
    // Comma and colon separate the parts of the index, as in a:0,c:0, so even a key with a hashed
    // file name can't contain them. TamsoPrefs and fileTimestamps are names that the store uses
    // for itself. Both setters refuse each key, hence two errors.
    for (auto [key, kind] : {std::pair{"a,b", ContainerType::Prefs},
                             {"a:b", ContainerType::FileEncrypted},
                             {"../escaped", ContainerType::File},
                             {"TamsoPrefs", ContainerType::Prefs},
                             {"fileTimestamps", ContainerType::FileEncrypted},
                             {"good.new", ContainerType::File},
                             {"..", ContainerType::Cache}}) {
        TamsoPrefs::SetString(key, "2", kind);
        TamsoPrefs::SetBytes(key, "2", kind);
        EXPECT_EQ(TakeErrors().size(), 2u) << key;
        EXPECT_EQ(TamsoPrefs::GetString(key), "");
    }
    // Allowed, because the file is named by the hash of the key, so the path in it has no effect.
    TamsoPrefs::SetString("../hashed", "3", ContainerType::FileEncrypted);
    TamsoPrefs::Save();
    Restart();
    EXPECT_EQ(TamsoPrefs::GetString("good"), "1");
    EXPECT_EQ(TamsoPrefs::GetString("../hashed"), "3");
    EXPECT_FALSE(std::filesystem::exists(folder / "escaped"));
}

TEST_F(Store, ReadsTheIndexUpToItsFirstFault) {
    Prefs::SetString("a", "1");
    Prefs::SetString("c", "3");
    // x is no valid kind, so reading stops at b. a is known by then, while c stays unknown
    // although its value is in the preferences.
    Prefs::SetString("TamsoPrefs", TamsoPrefs::EncryptStringToString("a:0,b:x,c:0"));
    EXPECT_EQ(TamsoPrefs::GetString("a"), "1");
    EXPECT_EQ(TamsoPrefs::GetString("c"), "");
    Prefs::SetString("TamsoPrefs", "damaged");
    Prefs::Save();
    Restart();
    EXPECT_EQ(TamsoPrefs::GetString("a"), "");
}

TEST_F(Store, DeletesFilesAfterSevenUnusedDays) {
    DateTime start(2026, 3, 1, 0, 0, 0, DateKind::Utc);
    DateTime::SetClock(start, {});
    TamsoPrefs::SetString("used", "1", ContainerType::File);
    TamsoPrefs::SetString("unused", "2", ContainerType::CacheEncrypted);
    TamsoPrefs::Save();

    Frames(1, 2);  // longer than the pause between two savings of read times
    DateTime::SetClock(start.AddDays(7), {});
    Restart();
    EXPECT_EQ(TamsoPrefs::GetString("used"), "1") << "the seventh day still counts, and this read too";

    // unused is now one millisecond past its seven days, but used was read one millisecond ago. No
    // Save came before this Restart, so the read itself must have stored the new stamp.
    DateTime::SetClock(start.AddDays(7).AddMilliseconds(1), {});
    Restart();
    EXPECT_EQ(TamsoPrefs::GetString("unused"), "");
    EXPECT_TRUE(std::filesystem::is_empty(folder / "cache"));
    EXPECT_EQ(TamsoPrefs::GetString("used"), "1");
}

TEST_F(Store, KeepsAllFilesThatWereReadInOneSecond) {
    DateTime day(2026, 3, 1, 0, 0, 0, DateKind::Utc);
    DateTime::SetClock(day, {});
    for (const char* key : {"first", "second"}) TamsoPrefs::SetString(key, "1", ContainerType::File);
    TamsoPrefs::Save();
    Frames(1, 2);
    auto save = [] { TamsoPrefs::Save(); };
    // Each round ends the run in one of these ways, and the round after it shows whether both
    // stamps were stored. The second read falls into the pause that follows the first, so its
    // stamp depends on that ending. Had it stayed at day 0, the file would be ten days old in the
    // second round and be deleted.
    for (void (*end)() : std::initializer_list<void (*)()>{save, Prefs::SaveBeforeLeaving, save}) {
        DateTime::SetClock(day = day.AddDays(5), {});
        Restart();
        for (const char* key : {"first", "second"}) EXPECT_EQ(TamsoPrefs::GetString(key), "1") << key;
        end();
    }
}

TEST_F(Store, KeepsItsKeysWhenTheStampsAreSavedFirst) {
    TamsoPrefs::SetString("key", "1");
    TamsoPrefs::Save();
    Restart();
    // This is the first call of the run, with no key read yet; it must not put an empty index in
    // place of the saved one.
    TamsoPrefs::SaveFileTimestamps();
    Restart();
    EXPECT_EQ(TamsoPrefs::GetString("key"), "1");
}

TEST_F(Store, DeletesAFileWithTheOldestStampOfAll) {
    TamsoPrefs::SetString("key", "1", ContainerType::File);
    TamsoPrefs::Save();
    // The present time minus this stamp doesn't fit into 64 bits, and a wrapped, negative age
    // would make the file look new.
    WriteStamps(Concat("{\"", Data("key"), "\":", INT64_MIN, "}"));
    Restart();
    EXPECT_EQ(TamsoPrefs::GetString("key"), "");
}

TEST_F(Store, LosesNothingWhileItsKeyCanNotBeOpened) {
    for (const char* key : {"id", "other", "score"}) TamsoPrefs::SetString(key, "old");
    TamsoPrefs::Save();
    Restart();
    {
        // While this object lives no file can be opened, so the store can't reach its encryption
        // key although it exists.
        NoDescriptors shortage;
        EXPECT_EQ(TamsoPrefs::GetString("id"), "");
        TamsoPrefs::SetString("id", "made because there seemed to be none");
        TamsoPrefs::SetString("score", "new");
        TamsoPrefs::Save();
    }
    EXPECT_THAT(TakeErrors(), Contains(HasSubstr("The store can't be opened")));
    TamsoPrefs::Save();
    Restart();
    // id was read as empty and then set, so its new value rests on a false answer and is dropped.
    // score was set without being read and is kept until the store can be opened again.
    EXPECT_EQ(TamsoPrefs::GetString("id"), "old");
    EXPECT_EQ(TamsoPrefs::GetString("other"), "old");
    EXPECT_EQ(TamsoPrefs::GetString("score"), "new");
}

TEST_F(Store, SurvivesDamageToItsKeyAndToItsCopyInTurn) {
    TamsoPrefs::SetString("key", "1", ContainerType::FileEncrypted);
    TamsoPrefs::Save();
    // Each turn damages one of the two files, and the store must restore it from the other. The
    // third turn passes only if the second one mended the copy.
    for (const char* file : {"keys/store.key", "keys/store.key.copy", "keys/store.key"}) {
        std::string key = ReadFile(Data(file));
        key[5] ^= 1;
        WriteFile(Data(file), key);
        Restart();
        EXPECT_EQ(TamsoPrefs::GetString("key"), "1") << file;
        EXPECT_THAT(TakeErrors(), ElementsAre(HasSubstr("is damaged"))) << file;
    }
}

TEST_F(Store, KeepsRecordsInThePreferences) {
    PrefsRecords::Save("levels", std::vector<int>{3, 1, 2});
    EXPECT_EQ(PrefsRecords::Load<std::vector<int>>("levels"), (std::vector<int>{3, 1, 2}));
    EXPECT_FALSE(PrefsRecords::Load<std::vector<int>>("nothing"));
}

TEST_F(Store, DeletesNothingOutsideItsFolders) {
    std::string mine = folder / "mine", hidden = folder / "data" / ".." / "mine",
                inner = Data("keys/store.key");
    WriteFile(mine, "precious");
    TamsoPrefs::SetString("key", "1", ContainerType::File);
    TamsoPrefs::Save();
    // A stamp of 1 is far older than seven days, so only its place can save a file: mine lies
    // outside, hidden gets there through the data folder, and inner lies in a subfolder. key has
    // no stamp in this list and must stay too.
    std::string stamps = "{\"" + mine + "\":1,\"" + hidden + "\":1,\"" + inner + "\":1}";
    WriteStamps(stamps);
    Restart();
    EXPECT_EQ(TamsoPrefs::GetString("key"), "1");
    EXPECT_TRUE(std::filesystem::exists(mine));
    EXPECT_TRUE(std::filesystem::exists(inner));
}

TEST_F(Store, DeletesEverythingButSubfolders) {
    TamsoPrefs::SetString("key", "1", ContainerType::FileEncrypted);
    TamsoPrefs::Save();
    PlayerPrefsManager().SetString("other", "2");
    WriteFile(Data("alien"), "3");
    // Removes the alien file too, though the store didn't write it, as well as preferences set by
    // others. The store must remain usable afterwards without a restart.
    TamsoPrefs::DeleteAll();
    EXPECT_EQ(TamsoPrefs::GetString("key"), "");
    EXPECT_FALSE(PlayerPrefsManager().HasKey("other"));
    for (const auto& entry : std::filesystem::directory_iterator(folder / "data"))
        EXPECT_TRUE(entry.is_directory());
    TamsoPrefs::SetString("key", "4", ContainerType::FileEncrypted);
    TamsoPrefs::Save();
    Restart();
    EXPECT_EQ(TamsoPrefs::GetString("key"), "4");
}

namespace {
// A value that shows when it isn't whole.
std::string ValueOf(int round) { return std::string(20'000, char('a' + round % 26)) + std::to_string(round); }

// A single Save covers all six kinds, so a kill can fall between two of them.
void SaveRound(int round) {
    for (ContainerType kind : allKinds)
        TamsoPrefs::SetString("key" + std::to_string(int(kind)), ValueOf(round), kind);
    TamsoPrefs::Save();
}

// Saves one round after the other, and tells when each is safe.
[[noreturn]] void SaveForever(int round, int tell) {
    while (true) {
        SaveRound(round);
        // Sent once Save has returned, so a number in the pipe stands for a round that is complete
        // on disk. _exit skips the exit handlers that the child inherited from the test process.
        if (write(tell, &round, sizeof round) != sizeof round) _exit(1);
        ++round;
    }
}
}  // namespace

TEST_F(Store, SurvivesAKillAtAnyMoment) {
    // The fixed seed gives the same series of random numbers in each run, though the delays also
    // depend on the measured time.
    std::mt19937 random(7);
    int saved = 0;
    for (int i = 0; i < 40; ++i) {
        auto start = std::chrono::steady_clock::now();
        SaveRound(saved);
        auto oneRound = std::chrono::steady_clock::now() - start;

        int pipes[2];
        ASSERT_EQ(pipe(pipes), 0);
        pid_t writer = fork();
        if (writer == 0) SaveForever(saved + 1, pipes[1]);
        // The writer must be the last to hold this end, or the reads after its death would block
        // instead of reporting the end of the pipe.
        close(pipes[1]);
        // Blocks until the writer has saved its first round, so the delay starts while it is busy
        // with later ones.
        ASSERT_EQ(read(pipes[0], &saved, sizeof saved), sizeof saved);
        // Waits between 0 and 1.99 times the length of a round; a remainder of 150 gives one and a
        // half.
        std::this_thread::sleep_for(oneRound * (random() % 200) / 100);
        kill(writer, SIGKILL);
        // Once the writer is gone nothing more is added, and emptying the pipe leaves the last
        // round it told in saved.
        waitpid(writer, nullptr, 0);
        while (read(pipes[0], &saved, sizeof saved) == sizeof saved) continue;
        close(pipes[0]);

        Restart();
        for (ContainerType kind : allKinds) {
            std::string value = TamsoPrefs::GetString("key" + std::to_string(int(kind)));
            // The writer may have died in the middle of the next round, or after saving and before
            // telling it. Each kind may therefore hold either round, but it must be a whole value.
            EXPECT_TRUE(value == ValueOf(saved) || value == ValueOf(saved + 1))
                << "kind " << int(kind) << " after round " << saved;
        }
        // Skips both rounds that may be on disk, so the next pass begins with a value that no kind
        // holds yet.
        saved += 2;
    }
}
