/*
 * Checks that configuration and pictures agree: the ids of avatars, skills, chests, arenas and
 * balls come from InitData and are looked up through SpritesManager. Further tests load the
 * gameplay scene once per arena, narrow down a random character, sample the brick colours and draw
 * bot names in bulk. The fixture adds nothing to EngineTest, so the tests share no state of their
 * own and fetch their assets through Resources.
 */
#include <gmock/gmock.h>
#include <set>
#include "config/arena_set.h"
#include "config/colors.h"
#include "config/init_data.h"
#include "config/resources_manager.h"
#include "config/sprites_manager.h"
#include "engine/draw/sprite_renderer.h"
#include "engine/scenes/resources.h"
#include "engine/scenes/scene.h"
#include "testing/log_listener.h"
#include "tests/engine/engine_test.h"

using testing::Contains;
using testing::HasSubstr;

class Looks : public EngineTest {};

TEST_F(Looks, EveryItemHasItsPicture) {
    auto* data = Resources::FindAsset<InitData>("InitData");
    ASSERT_TRUE(data);
    auto expect = [](SpriteType type, const std::string& id) {
        EXPECT_TRUE(SpritesManager::GetSprite(type, id)) << id << ", kind " << int(type);
    };
    for (const auto& avatar : data->AvatarStats.AvatarStats) expect(SpriteType::Avatar, avatar.Id);
    for (const auto& skill : data->SkillsPVP.SkillsPVP) expect(SpriteType::SkillIcon, skill.Id);
    for (const auto& skill : data->SkillsPVE.SkillsPVE) expect(SpriteType::PowerUp, skill.Id);
    for (const auto& box : data->Lootboxes.Lootboxes) expect(SpriteType::Chest, box.Id);
    const Object* search = Resources::Template("Duel/SearchMenu");
    for (const auto& arena : data->ArenaConfig.ArenaData) {
        expect(SpriteType::ArenaIcon, arena.Id);
        // The search menu finds an arena's picture by child name, so a new arena needs a child
        // under Stage/Arena named exactly like its Id.
        EXPECT_TRUE(search->FindChild("Stage/Arena/" + arena.Id))
            << arena.Id << " while an opponent is sought";
    }
    // A ball needs two sprites under the same Id, one for each of these types.
    for (const auto& ball : data->BallStats.BallStats) {
        expect(SpriteType::Ball, ball.Id);
        expect(SpriteType::BallNonAtlassed, ball.Id);
    }
}

TEST_F(Looks, EveryArenaHasItsBackgroundAndTheLogTellsOfOneWithout) {
    auto* arenas = Resources::FindAsset<ArenaSet>("ArenaSet");
    // This is a copy, so the made-up arena below stays out of the loaded InitData.
    ArenaConfigs configs = Resources::FindAsset<InitData>("InitData")->ArenaConfig;
    // The extra arena equals the first in all but its Id, so a missing background can only come
    // from the Id.
    configs.ArenaData.push_back(configs.ArenaData.front());
    configs.ArenaData.back().Id = "without";
    for (const ArenaData& arena : configs.ArenaData) {
        SCOPED_TRACE(arena.Id);
        // A new listener for each round keeps the lines of earlier arenas out of the count below.
        LogListener log;
        Scenes::UnloadAll();
        // The set is filled and the arena selected before the scene loads, and a frame runs before
        // the sprite is read.
        arenas->Fill(configs);
        arenas->SelectArena(arena.Id);
        Scenes::Load("GameplayPVP");
        Frames(1);
        const bool hasOne = Scenes::FindObject("Background")->Get<SpriteRenderer>()->sprite;
        EXPECT_EQ(hasOne, arena.Id != "without");
        EXPECT_THAT(log.lines, Contains(HasSubstr("has no background")).Times(hasOne ? 0 : 1));
    }
}

TEST_F(Looks, PicturesAreFoundByNameAloneInAFixedOrder) {
    EXPECT_EQ(SpritesManager::GetSprite("Ball_White"),
              SpritesManager::GetSprite(SpriteType::Ball, "Ball_White"));
    EXPECT_TRUE(SpritesManager::GetSprite("MiniCoins"));
    // The same id is found as a Character in the next test, so the type does narrow the search.
    EXPECT_FALSE(SpritesManager::GetSprite(SpriteType::Other, "wolvane"));
    EXPECT_FALSE(SpritesManager::GetSprite("nobody"));
    EXPECT_EQ(SpriteTypeExtension::ToSpriteType(ItemClass::HCPack), SpriteType::CurrencyPack);
    EXPECT_EQ(SpriteTypeExtension::ToSpriteType(ItemClass::Booster), SpriteType::Other);
}

TEST_F(Looks, ARandomCharacterIsNoneOfTheExcluded) {
    std::vector<std::string> excluded;
    for (const auto& avatar : Resources::FindAsset<InitData>("InitData")->AvatarStats.AvatarStats)
        if (avatar.Id != "wolvane") excluded.push_back(avatar.Id);
    // With all but one avatar excluded the random pick has a single possible result and can be
    // compared exactly.
    const Sprite* left = SpritesManager::GetRandomCharacter(excluded);
    EXPECT_TRUE(left);
    EXPECT_EQ(left, SpritesManager::GetSprite(SpriteType::Character, "wolvane"));
    excluded.push_back("wolvane");
    EXPECT_FALSE(SpritesManager::GetRandomCharacter(excluded));
}

TEST_F(Looks, BricksHaveTheColoursOfTheirSide) {
    Object* colors = Resources::Template("ColorsManager");
    ASSERT_TRUE(colors);
    colors->Copy();
    ASSERT_TRUE(ColorsManager::instance);
    EXPECT_GT(ColorsManager::instance->bottomBrickColor.At(0.5f).b, 0.9f);
    EXPECT_GT(ColorsManager::instance->topBrickColor.At(0.5f).r, 0.9f);
    EXPECT_TRUE(SpritesManager::GetBallMaterial("Ball_White"));
}

TEST_F(Looks, BotsHaveGuestNamesOrFirstNames) {
    int guests = 0;
    constexpr int names = 400;
    for (int i = 0; i < names; ++i) {
        std::string name = ResourcesManager::LoadBotName();
        ASSERT_FALSE(name.empty() || name.find_first_of("\r\n") != std::string::npos);
        if (!name.starts_with("Guest_")) continue;
        ++guests;
        EXPECT_EQ(name.size(), 12u);
        // The search starts at 6 to skip "Guest_". The alphabet has 15 characters and no zero.
        EXPECT_EQ(name.find_first_not_of("ABCDEF123456789", 6), std::string::npos) << name;
    }
    // Three in four names should be guests: 300 of 400, give or take 50. That is more than five
    // standard deviations, so chance hardly ever fails this.
    EXPECT_NEAR(guests, names * 15 / 20, names / 8);
}

TEST(RarityColors, AreWhiteForUnknownRarities) {
    EXPECT_EQ(RarityColors::BallRarityToColor(4), RarityColors::Event);
    EXPECT_EQ(RarityColors::BallRarityToColor(0), Color{});
    EXPECT_EQ(RarityColors::BallRarityToColor(5), Color{});
}
