/*
 * Checks how an asset list finds assets by name and how it treats null, repeated and late entries.
 */
#include "spare/core/asset_list.h"
#include <gmock/gmock.h>
#include "tests/engine/engine_test.h"

class AssetLists : public EngineTest {};

TEST_F(AssetLists, GiveTheFirstOfANameAndComplainOnce) {
    auto* list = Object::Create("List")->Add<AssetList>();
    Object *first = Object::Create("Ball"), *second = Object::Create("Ball");
    list->templates = {first, nullptr, second, first};
    EXPECT_EQ(list->GetTemplate("Ball"), first);
    EXPECT_EQ(TakeErrors().size(), 3u);

    // The names were gathered at the first lookup, so an entry added to the vector later isn't
    // found.
    list->templates.push_back(Object::Create("Late"));
    EXPECT_FALSE(list->GetTemplate("Late", false));
    EXPECT_FALSE(list->GetSprite("Late"));
    EXPECT_THAT(TakeErrors(), testing::ElementsAre("No sprite found with name: Late"));

    // Five entries become three: the null and the repeated pointer go, while second stays although
    // it shares its name with first.
    list->CleanList();
    EXPECT_EQ(list->templates.size(), 3u);
    EXPECT_EQ(list->templates[1], second);
}
