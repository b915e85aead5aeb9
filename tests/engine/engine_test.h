#pragma once
#include <gtest/gtest.h>
#include <filesystem>
#include <string>
#include <vector>
#include "base/file.h"
#include "base/log_event.h"
#include "engine/app/app.h"
#include "engine/app/time.h"
#include "engine/objects/object.h"
#include "testing/temporary_folder.h"

// The program without a window, a frame at a time. Errors that a test doesn't expect fail it.
class EngineTest : public testing::Test {
protected:
    TemporaryFolder temporary;
    std::filesystem::path folder = temporary.path;
    std::vector<std::string> errors;  // logged since the start, or since the last TakeErrors

    void SetUp() override {
        onLogLine.Add(&_listener, [this](const LogLine& line) {
            if (line.level == LogLevel::Error) errors.push_back(line.text);
        });
        App::Options options{.headless = true,
                             .contentFolder = Content(),
                             .dataFolder = folder / "data",
                             .cacheFolder = folder / "cache"};
        App::Start(options);
    }
    void TearDown() override {
        App::Stop();
        onLogLine.RemoveAll(&_listener);
        EXPECT_EQ(errors, std::vector<std::string>{});
    }

    virtual std::string Content() { return BesideProgram("content"); }

    void Frames(int count, double seconds = 1.0 / 60) {
        while (count-- > 0) App::Frame(seconds);
    }
    std::vector<std::string> TakeErrors() { return std::exchange(errors, {}); }

private:
    Referable _listener;
};
