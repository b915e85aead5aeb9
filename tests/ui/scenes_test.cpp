#include "app/arena_set.h"
#include "engine/resources.h"
#include "engine/scene.h"
#include "tests/engine/engine_test.h"

// What is wrong in a file (a name, a reference, a bound member, the key of a text) is logged when it is read,
// and fails the test.
class ScenesAndTemplates : public EngineTest {
protected:
    static std::vector<std::string> Files(const char* folder) {
        std::vector<std::string> names;
        std::filesystem::path root = std::filesystem::path(CONTENT_FOLDER) / folder;
        for (const auto& entry : std::filesystem::recursive_directory_iterator(root))
            if (entry.path().extension() == ".json")
                names.push_back(entry.path().lexically_relative(root).replace_extension().string());
        return names;
    }
};

TEST_F(ScenesAndTemplates, AreReadWithoutErrors) {
    for (const std::string& name : Files("templates")) EXPECT_TRUE(Resources::Template(name)) << name;
    Resources::FindAsset<ArenaSet>("ArenaSet")->SelectArena("arena_1");  // for matches
    for (const std::string& name : Files("scenes")) {
        EXPECT_TRUE(Scenes::Load(name)) << name;
        Scenes::UnloadAll();
    }
}
