/*
 * Checks the form of generated ids, that they differ, and that the id of an installation is kept
 * in the preferences.
 */
#include "spare/core/store/id_generator.h"
#include <gmock/gmock.h>
#include <set>
#include "engine/app/prefs.h"
#include "tests/engine/engine_test.h"

using testing::MatchesRegex;

namespace {
using Ids = EngineTest;
}

TEST_F(Ids, StayWithTheInstallation) {
    std::string id = IdGenerator::GenerateUniqueId();
    EXPECT_THAT(id, MatchesRegex("standalone_[A-Z0-9]{4}-[A-Z0-9]{6}-[A-Z0-9]{9}-[A-Z]{21}"));
    // Loading again shows that the id comes from the saved preferences and not just from memory.
    Prefs::Save();
    Prefs::Load();
    EXPECT_EQ(IdGenerator::GenerateUniqueId(), id);
    // An empty entry counts as none, so a new id is made.
    Prefs::SetString("device-id", "");
    EXPECT_NE(IdGenerator::GenerateUniqueId(), id);
}

TEST_F(Ids, AreUniqueAndCarryTheirControlCharacter) {
    std::set<std::string> ids;
    for (int i = 0; i < 100; ++i) {
        std::string id = IdGenerator::GenerateId(IdGenerator::Platform::Android, "data");
        std::string group = id.substr(std::string("android_").size(), 4);
        // The second character of the group is computed from the other three, so a mistyped id can
        // be noticed.
        EXPECT_EQ(group[1], IdGenerator::ControlCharacter(std::string{group[0], group[2], group[3]}));
        ids.insert(id);
    }
    EXPECT_EQ(ids.size(), 100u);
    EXPECT_THROW(IdGenerator::GenerateId(IdGenerator::Platform::Other, ""), std::out_of_range);
}
