/*
 * Checks how an arena is chosen by trophies and by coins, what happens to the selection when a
 * choice fails, and how an arena reads its weights and derives its names. The fixture fills a set
 * of its own with five made-up arenas, while the tests about the game's own arenas look up the
 * shared asset. Errors that a test provokes are counted through TakeErrors.
 */
#include "config/arena_set.h"
#include "config/init_data.h"
#include "engine/scenes/resources.h"
#include "pvp/game_pvp_game_state.h"
#include "tests/engine/engine_test.h"

namespace {
ArenaData MakeArena(std::string id, int tier, int unlockAt, int entryFee) {
    ArenaData data;
    data.Id = std::move(id);
    data.IsEnabled = true;
    data.Tier = tier;
    data.UnlockAtRating = unlockAt;
    data.EntryFee = entryFee;
    data.BricksWeightsData = data.BonusesWeightsData = "1:50";
    return data;
}
}  // namespace

class Arenas : public EngineTest {
protected:
    ArenaSet set;

    void SetUp() override {
        EngineTest::SetUp();
        ArenaConfigs configs;
        // The closed arena is the cheapest and unlocks between two others, so a search that forgot
        // IsEnabled would pick it. The last two unlock at the same rating, which shows that the
        // earlier one wins.
        configs.ArenaData = {MakeArena("small", 1, 0, 50), MakeArena("middle", 2, 100, 200),
                             MakeArena("closed", 3, 150, 10), MakeArena("large", 4, 300, 500),
                             MakeArena("twin", 5, 300, 200)};
        configs.ArenaData[2].IsEnabled = false;
        set.Fill(configs);
    }
};

TEST_F(Arenas, AreFoundByTrophiesAndCoins) {
    // Below every threshold there is no arena, yet the tier is still 1. At 250 the closed arena,
    // open from 150, is passed over for the middle one.
    struct Case {
        int trophies;
        const char* arena;
        int tier;
    } cases[] = {{-5, nullptr, 1}, {0, "small", 1}, {250, "middle", 2}, {300, "large", 4}};
    for (auto [trophies, id, tier] : cases) {
        ArenaPointer arena = set.GetAffordableArena(trophies);
        EXPECT_EQ(arena ? arena->Id().c_str() : "none", std::string(id ? id : "none")) << trophies;
        EXPECT_EQ(set.GetAffordableArenaTier(trophies), tier) << trophies;
    }

    // Here the number is coins, not trophies: the search starts at the named arena and falls back
    // to one whose fee the player can pay.
    EXPECT_EQ(set.GetAffordableArena("large", 1000)->Id(), "large");
    EXPECT_EQ(set.GetAffordableArena("large", 300)->Id(), "middle") << "the first of two with the same fee";
    // With 199 coins the fee of 200 is out of reach, so the arena for 50 is next.
    EXPECT_EQ(set.GetAffordableArena("middle", 199)->Id(), "small");
    EXPECT_EQ(set.GetAffordableArena("small", 1000)->Id(), "small") << "never a dearer one";
    EXPECT_FALSE(set.GetAffordableArena("small", 49));
    // A disabled arena gives nothing, even with coins for all the others.
    EXPECT_FALSE(set.GetAffordableArena("closed", 1000));
}

TEST_F(Arenas, WithoutAnyThereIsNoDefault) {
    // SelectDefaultArena is given no set, so the shared asset has to be emptied, not the
    // fixture's.
    Resources::FindAsset<ArenaSet>("ArenaSet")->Fill({});
    EXPECT_FALSE(GamePVPGameState::SelectDefaultArena());
    EXPECT_EQ(TakeErrors().size(), 1u);
}

TEST_F(Arenas, KeepTheSelectionWhenAnotherPlayerNamesAnUnknownOne) {
    EXPECT_TRUE(set.SelectArena("middle"));
    EXPECT_FALSE(set.SelectArena("closed"));
    EXPECT_EQ(TakeErrors().size(), 1u);
    EXPECT_EQ(set.SelectedArena()->Id(), "middle");

    // Filling the set anew also drops the selection made from the old arenas.
    set.Fill({});
    EXPECT_FALSE(set.SelectedArena());
}

TEST_F(Arenas, ComeWithTheGame) {
    auto* shared = Resources::FindAsset<ArenaSet>("ArenaSet");
    ASSERT_TRUE(shared);
    EXPECT_EQ(shared->Items.size(), Resources::FindAsset<InitData>("InitData")->ArenaConfig.ArenaData.size());
    EXPECT_EQ(shared->GetAffordableArena(0)->Id(), "arena_1") << "not the tutorial, which is as open";
    for (const ArenaPointer& arena : shared->Items) {
        EXPECT_FALSE(arena->BricksWeights().empty() || arena->BonusesWeights().empty()) << arena->Id();
        EXPECT_LE(arena->BricksWeights().size(), 9u) << arena->Id();
    }
}

TEST_F(Arenas, ReadTheirWeights) {
    ArenaData data = MakeArena("arena_1", 1, 0, 0);
    // Commas part the entries, bars the types that share one weight, and the number after the
    // colon is a percentage: 62.5 becomes 0.625.
    data.BricksWeightsData = "1|2|20:62.5,7:100";
    data.BonusesWeightsData = "";
    data.SpecialBrickChance = 25;
    Arena arena(data);
    ASSERT_EQ(arena.BricksWeights().size(), 2u);
    EXPECT_EQ(arena.BricksWeights()[0].BoardElements,
              (std::vector{ObjectType::Brick, ObjectType::HalfBrick, ObjectType::KnightBrick}));
    EXPECT_EQ(arena.BricksWeights()[0].Weight, 62.5 * 0.01);
    EXPECT_EQ(arena.BricksWeights()[1].Weight, 1.0);
    EXPECT_TRUE(arena.BonusesWeights().empty());
    EXPECT_EQ(arena.SpecialBrickChance(), 0.25f);

    // What can't be read is left out and logged; the rest stays.
    data.BricksWeightsData = "1:50,2,3:x,99:10,:5,4:50";
    // Only 1:50 and 4:50 remain. The four errors are for a missing weight, an unreadable one, an
    // unknown type and a missing type.
    EXPECT_EQ(Arena(data).BricksWeights().size(), 2u);
    EXPECT_EQ(TakeErrors().size(), 4u);
}

TEST(ArenaNames, FollowFromTheId) {
    ArenaData data = MakeArena("arena_1", 1, 0, 50);
    Arena arena(data);
    // The key drops the underscore and is in capitals: arena_1 becomes ARENA1.
    EXPECT_EQ(Arena::GetLocKey("arena_1"), "PVP_ARENASELECT_ARENA1_TITLE");
    EXPECT_EQ(arena.DescriptionId(), "arena_1_desc");
    EXPECT_EQ(arena.ToString(), "arena_1 - Entry Fee: 50 SC");
    // From `printf arena_1 | sha256sum`.
    EXPECT_EQ(arena.HashCode(), "09A2AEEE993A109F45432E92A2B455EABC9A43E463D06746EF359280ABE2355F");
}
