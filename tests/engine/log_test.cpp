/*
 * Checks where log lines go: to the terminal, to a file in the data folder, and to the listeners
 * of onLogLine. The fixture starts the engine with a temporary data folder, so each test has its
 * own files.
 */
#include <gmock/gmock.h>
#include <algorithm>
#include <thread>
#include "base/log_output.h"
#include "tests/engine/engine_test.h"

using testing::EndsWith;
using testing::HasSubstr;

namespace {
class Log : public EngineTest {
protected:
    std::string File() const { return folder / "data" / "logs" / "game.log"; }
};
}  // namespace

TEST_F(Log, ShowsOnlyErrorsOnTheTerminalUnlessVerbose) {
    testing::internal::CaptureStderr();
    LogInfo("one");
    LogWarning("two");
    LogError("three");
    // The switch is global, so it is turned off again for later tests.
    LogOutput::SetVerbose(true);
    LogInfo("four");
    LogOutput::SetVerbose(false);
    EXPECT_EQ(testing::internal::GetCapturedStderr(), "error: three\nfour\n");
    for (const char* line : {" one\n", " warning: two\n", " error: three\n", " four\n"})
        EXPECT_THAT(ReadFile(File()), HasSubstr(line));
    TakeErrors();
}

TEST_F(Log, KeepsTheLatestLinesInTwoFilesOfBoundedSize) {
    // About 7 MB in all. One line of 3'000'000 characters comes late, to show that a single huge
    // line keeps to the limit too.
    for (int i = 0; i < 4000; ++i) LogInfo(std::string(i == 3000 ? 3'000'000 : 1000, 'x'), i);
    EXPECT_THAT(ReadFile(File()), EndsWith("x3999\n"));
    EXPECT_GT(std::filesystem::file_size(File() + ".old"), LogOutput::largestFile * 9 / 10);
    int files = 0;
    for (const auto& entry : std::filesystem::directory_iterator(folder / "data" / "logs")) {
        EXPECT_LE(entry.file_size(), LogOutput::largestFile);
        ++files;
    }
    EXPECT_EQ(files, 2);
}

TEST_F(Log, TakesLinesOfAllThreadsButTellsOnlyOfTheMainOnes) {
    Referable ear;
    int told = 0;
    onLogLine.Add(&ear, [&](const LogLine&) { ++told; });
    {
        // The threads are joined at the end of this block, so all their lines are written before
        // they are counted.
        std::vector<std::jthread> workers;
        for (int i = 0; i < 4; ++i)
            workers.emplace_back([] {
                for (int line = 0; line < 500; ++line) LogInfo("work #");
            });
        LogInfo("main #");
    }
    EXPECT_EQ(told, 1);
    // Four threads with 500 lines each and the one of the main thread.
    EXPECT_EQ(std::ranges::count(ReadFile(File()), '#'), 2001);
}
