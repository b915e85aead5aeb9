/*
 * Gives each test a content folder of its own, which it fills with files as text.
 */
#pragma once
#include <fstream>
#include "tests/engine/engine_test.h"

// Tests that bring their own content.
class ContentTest : public EngineTest {
protected:
    void SetUp() override {
        // Written before the engine's own setup, which may then already read the folder.
        Write("art/sprites.json", R"({"sprites": {}})");
        EngineTest::SetUp();
    }
    std::string Content() override { return folder / "content"; }

    void Write(const std::string& path, const std::string& text) {
        std::filesystem::path file = folder / "content" / path;
        std::filesystem::create_directories(file.parent_path());
        // The temporary stream closes with this statement, so the file is complete on return.
        std::ofstream(file) << text;
    }
};
