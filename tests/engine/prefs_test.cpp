#include "engine/app/prefs.h"
#include <gmock/gmock.h>
#include <fstream>
#include "base/file.h"
#include "tests/engine/engine_test.h"

using testing::ElementsAre;
using testing::HasSubstr;

namespace {
using Preferences = EngineTest;
}

TEST_F(Preferences, KeepWhatWasSaved) {
    Prefs::SetString("name", "Zo\xc5\xbc \"\n\xff");  // even a broken letter comes back
    Prefs::SetInt("count", -5);
    EXPECT_TRUE(Prefs::Save());
    Prefs::SetInt("count", 6);
    Prefs::Delete("name");
    Prefs::Load();
    EXPECT_EQ(Prefs::GetString("name"), "Zo\xc5\xbc \"\n\xff");
    EXPECT_EQ(Prefs::GetInt("count"), -5);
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

    WriteFile(folder / "data" / "preferences" / "preferences.json", "{\"count\":");
    Prefs::Load();
    EXPECT_FALSE(Prefs::Has("count"));
    EXPECT_THAT(TakeErrors(), ElementsAre(HasSubstr("The preferences start empty")));
}
