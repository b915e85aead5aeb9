/*
 * Checks the configuration files that come with the game, then the reading of such records. The
 * ConfigFiles tests share the loaded InitData asset and compare its sections with each other: ids
 * must lead to existing records, lists must be long enough for the levels that index them, and
 * prices and formations must keep the rules of play. A second fixture spoils copies of the files
 * one at a time to see that the error names the right one, and the last tests parse small texts
 * directly.
 */
#include "config/init_data.h"
#include <gmock/gmock.h>
#include <boost/json.hpp>
#include <fstream>
#include <map>
#include <set>
#include "base/json.h"
#include "base/string_extensions.h"
#include "engine/scenes/resources.h"
#include "protocol/player/chests.h"
#include "tests/engine/content_test.h"

namespace json = boost::json;
using testing::Each;
using testing::Ge;
using testing::Gt;

namespace {
// Looks for members that were read from a file but don't come back, as the records don't know them.
void ExpectKnown(const json::value& read, const json::value& known, const std::string& path) {
    // Only what was read is walked through, so members that a file leaves out and the records fill
    // with defaults are no error. The path grows with each step, as in ArenaConfig/ArenaData/0/Id.
    if (auto* object = read.if_object()) {
        ASSERT_TRUE(known.is_object()) << path;
        for (const auto& [name, value] : *object) {
            const json::value* member = known.as_object().if_contains(name);
            ASSERT_TRUE(member) << path << " has an unknown member " << std::string(name);
            ExpectKnown(value, *member, path + "/" + std::string(name));
        }
    } else if (auto* array = read.if_array()) {
        // The equal length also keeps the index below within the known array.
        ASSERT_TRUE(known.is_array() && known.as_array().size() == array->size()) << path;
        for (size_t i = 0; i < array->size(); ++i)
            ExpectKnown(array->at(i), known.as_array()[i], path + "/" + std::to_string(i));
    } else if (read.is_number()) {
        ASSERT_TRUE(known.is_number()) << path;
        // Compared as floats, since a record may hold a float: 0.1 then comes back as a slightly
        // different double.
        EXPECT_FLOAT_EQ(read.to_number<double>(), known.to_number<double>()) << path;
    } else if (!path.ends_with("/start") && !path.ends_with("/end")) {
        EXPECT_EQ(read, known) << path;  // dates may come back in another form
    }
}

template <class Records>
auto Ids(const Records& records) {
    // The set keeps one of each, and a failed insert reveals the duplicate.
    std::set<std::string> ids;
    for (const auto& record : records)
        EXPECT_TRUE(ids.insert(record.Id).second) << record.Id << " stands there twice";
    return ids;
}
}  // namespace

// The configuration that comes with the game: every id that one section names exists in the other, and all
// that the rules take for granted holds.
class ConfigFiles : public EngineTest {
protected:
    InitData* data = nullptr;

    void SetUp() override {
        EngineTest::SetUp();
        data = Resources::FindAsset<InitData>("InitData");
        ASSERT_TRUE(data);
    }

    const RarityUpgradeCost& Upgrades(int tier) {
        for (const auto& cost : data->RarityUpgradeCosts.RarityUpgradeCosts)
            if (cost.Id == tier) return cost;
        // There is no row to return a reference to, so the exception ends the test, which then
        // fails.
        throw std::out_of_range("no upgrades of tier " + std::to_string(tier));
    }
    // A chest is known by id and tier together; the same id occurs with several tiers.
    bool HasLootbox(const std::string& id, int tier) {
        for (const Lootbox& box : data->Lootboxes.Lootboxes)
            if (box.Id == id && box.Tier == tier) return true;
        return false;
    }
};

TEST_F(ConfigFiles, HasNoMemberThatTheGameDoesNotKnow) {
    // The loaded records are written back to JSON. A member that reading dropped is missing here,
    // and that is how it is found.
    json::value known = json::parse(ToJson<Sections>(*data));
    int sections = 0;
    for (const auto& file : std::filesystem::directory_iterator(App::ContentFolder() + "/data")) {
        if (file.path().extension() != ".json") continue;
        std::ifstream stream(file.path());
        json::value read = json::parse(std::string(std::istreambuf_iterator<char>(stream), {}));
        // The file's name without its ending is the name of the section.
        std::string name = file.path().stem();
        if (!known.as_object().contains(name)) continue;  // the server checks its own files when it starts
        ExpectKnown(read, known.as_object()[name], name);
        ++sections;
    }
    // Without this count the test would pass with an empty folder or with files whose names match
    // no section. It has to change when a section's file is added or removed.
    EXPECT_EQ(sections, 18);
}

TEST_F(ConfigFiles, GivesEveryAvatarASkillAndValuesForAllItsLevels) {
    std::map<std::string, SkillDataPVP> skills;
    // A repeated id overwrites the earlier skill, which leaves the map smaller than the list.
    for (const auto& skill : data->SkillsPVP.SkillsPVP) skills[skill.Id] = skill;
    EXPECT_EQ(skills.size(), data->SkillsPVP.SkillsPVP.size()) << "an id stands there twice";
    std::set<std::string> used;

    const auto& avatars = data->AvatarStats.AvatarStats;
    auto ids = Ids(avatars);
    EXPECT_TRUE(ids.contains(data->GameConfigs.DefaultAvatarId));
    for (const AvatarStat& avatar : avatars) {
        SCOPED_TRACE(avatar.Id);
        EXPECT_TRUE(avatar.Tier >= 1 && avatar.Tier <= 5 && avatar.Rarity == avatar.Tier);
        EXPECT_TRUE(avatar.Id != "wolvane" || avatar.Droppable);
        // No id may be part of another: wolf beside werewolf would fail.
        for (const std::string& other : ids)
            EXPECT_TRUE(other == avatar.Id || other.find(avatar.Id) == std::string::npos) << other;

        // This must stop the test, as the lookup below would otherwise add an empty skill under
        // the unknown id.
        ASSERT_TRUE(skills.contains(avatar.SkillId));
        const SkillDataPVP& skill = skills[avatar.SkillId];
        used.insert(skill.Id);
        // Each upgrade leads to one more level: 4 amounts make 5 levels.
        size_t levels = Upgrades(avatar.Tier).AmountToUpgrade.size() + 1;
        // Longer lists are allowed, shorter ones are not, because the loop below reads every list
        // up to the last level.
        for (size_t entries :
             {avatar.BonusBallsPerLevel.size(), avatar.LuckPerLevel.size(), avatar.HPPerLevel.size(),
              skill.Value1.size(), skill.Value2.size(), skill.Value3.size()})
            ASSERT_GE(entries, levels);
        EXPECT_THAT(avatar.HPPerLevel, Each(Gt(0)));
        for (size_t level = 1; level < levels; ++level) {
            SCOPED_TRACE(level + 1);  // as the screens count
            // The difference to the level before, which is why the loop starts at 1.
            auto gain = [&](const auto& values) { return values[level] - values[level - 1]; };
            const std::vector<int> others = {gain(avatar.BonusBallsPerLevel), gain(skill.Value1),
                                             gain(skill.Value2), gain(skill.Value3)};
            // When balls or a skill value rise, one more point of health is enough; otherwise it
            // takes two. From 100 to 101 health passes with an extra ball but fails without one.
            // Luck does not count as a gain here.
            const bool bringsMore = std::ranges::max(others) > 0;
            EXPECT_GE(gain(avatar.HPPerLevel), bringsMore ? 1 : 2) << "an upgrade that nobody would notice";
            EXPECT_THAT(others, Each(Ge(0)));
            EXPECT_GE(gain(avatar.LuckPerLevel), 0);
        }
    }
    EXPECT_TRUE(ids.contains("wolvane"));
    // Each used id was found among the skills, so equal sizes mean that none is left over.
    EXPECT_EQ(used.size(), skills.size()) << "a skill without an avatar";

    // On an empty board all of its shots hit the enemy.
    const SkillDataPVP& lastWord = skills["HastaLaVista"];
    // The two values multiplied must stay below the health of every avatar at its first level: 8
    // times 10 would need more than 80 health, or one skill could end a duel from full health.
    for (size_t level = 0; level < lastWord.Value1.size(); ++level)
        for (const AvatarStat& avatar : avatars)
            EXPECT_LT(lastWord.Value1[level] * lastWord.Value2[level], avatar.HPPerLevel[0]) << avatar.Id;
}

TEST_F(ConfigFiles, PricesEveryUpgrade) {
    const auto& costs = data->RarityUpgradeCosts.RarityUpgradeCosts;
    ASSERT_EQ(costs.size(), 6u);
    for (int i = 0; i < 6; ++i) {
        // Rows stand in the order of their ids, so the position in the list equals the tier.
        EXPECT_EQ(costs[size_t(i)].Id, i);
        EXPECT_GE(costs[size_t(i)].AmountToUpgrade.size(), 4u);
        // Each upgrade needs both an amount and a price, so the two lists run in step.
        EXPECT_EQ(costs[size_t(i)].SCUpgradeCostPerLevel.size(), costs[size_t(i)].AmountToUpgrade.size());
    }
}

TEST_F(ConfigFiles, HasOneDefaultBall) {
    std::vector<std::string> defaults;
    for (const BallStat& ball : data->BallStats.BallStats) {
        if (ball.Rarity == 1 && ball.Tier == 0) defaults.push_back(ball.Id);
        EXPECT_TRUE(ball.Id.starts_with("Ball")) << ball.Id;  // its name is looked up by that
        EXPECT_TRUE(ball.Size > 0 && ball.BounceCount > 0 && ball.InitialCount > 0) << ball.Id;
    }
    // Comparing whole lists demands exactly one such ball, and that it is the one the game
    // settings name.
    EXPECT_EQ(defaults, std::vector{data->GameConfigs.DefaultBallId});
}

TEST_F(ConfigFiles, OrdersTheArenas) {
    const auto& arenas = data->ArenaConfig.ArenaData;
    // The last arena is the tutorial and is checked apart, so at least one more must stand before
    // it.
    ASSERT_GT(arenas.size(), 1u);
    for (int i = 0; i + 1 < int(arenas.size()); ++i) {
        const ArenaData& arena = arenas[size_t(i)];
        EXPECT_EQ(arena.Id, "arena_" + std::to_string(i + 1));
        EXPECT_EQ(arena.Tier, i + 1);
        EXPECT_TRUE(arena.IsEnabled && arena.IsVisible);
        // The first arena is open to a newcomer, and each later one needs more trophies than the
        // one before.
        if (i == 0)
            EXPECT_EQ(arena.UnlockAtRating, 0);
        else
            EXPECT_GT(arena.UnlockAtRating, arenas[size_t(i - 1)].UnlockAtRating);
        EXPECT_EQ(arena.Prize, 2 * arena.EntryFee) << "the screens show both fees going to the winner";
    }
    const ArenaData& tutorial = arenas.back();
    EXPECT_EQ(tutorial.Id, "arena_tutorial");
    EXPECT_TRUE(tutorial.IsEnabled && !tutorial.IsVisible && tutorial.EntryFee == 0);

    for (const ArenaData& arena : arenas) {
        SCOPED_TRACE(arena.Id);
        EXPECT_THAT((std::vector{arena.InitialBrickHealth, arena.BaseGameplayMaxTurns,
                                 arena.SuddenDeathMaxTurns, arena.ShootTime, arena.SuddenDeathShootTime}),
                    Each(Gt(0)));
        // These may be zero, unlike the health, turns and times above.
        EXPECT_THAT((std::vector{arena.BrickHealthIncrement, arena.MinimumRoundsCooldown, arena.MustToHappen,
                                 arena.KnightMinimumRoundsCooldown, arena.KnightMustToHappen,
                                 arena.TankMinimumRoundsCooldown, arena.TankMustToHappen}),
                    Each(Ge(0)));
        EXPECT_FALSE(arena.SuddenDeathHealthDrop.empty());
        EXPECT_THAT(arena.SuddenDeathHealthDrop, Each(Gt(0)));
        // A chance of special bricks needs at least one kind with a weight to choose from. Weights
        // that are all zero are fine only when the chance is zero.
        EXPECT_TRUE(arena.SpecialBrickChance == 0 || arena.ShieldedBrickWeight + arena.ShootingBrickWeight +
                                                             arena.KnightBrickWeight + arena.TankBrickWeight >
                                                         0);
    }
}

TEST_F(ConfigFiles, NamesOnlyChestsThatExist) {
    const LootboxConfig& config = data->LootboxConfigs;
    // The tutorial arena is in this list too, so its tier needs all these chests as well.
    for (const ArenaData& arena : data->ArenaConfig.ArenaData) {
        for (const char* id :
             {"Chest_Bronze", "Chest_Silver", "Chest_Gold", "Chest_Platinum", "Chest_Diamond"})
            EXPECT_TRUE(HasLootbox(id, arena.Tier)) << id << " for " << arena.Id;
        for (const std::string& id : config.LootboxesInShop)  // which has only those of its player's arena
            EXPECT_TRUE(HasLootbox(id, arena.Tier)) << id << " for " << arena.Id;
    }
    EXPECT_TRUE(HasLootbox("Chest_Tutorial", 1));
    EXPECT_TRUE(HasLootbox(config.FreeChestId, 1) && HasLootbox(config.BrickChestId, 1));

    int stars = 0;
    for (const PVEChest& chest : data->PvEChestRewards.PvEChestRewards) {
        EXPECT_TRUE(HasLootbox(chest.LootBoxID, chest.LootBoxTier)) << chest.ChestId;
        // The exchange stores this amount and returns the previous one, so amounts must rise
        // strictly from above 0: 5 and 10 pass, 10 and 10 do not.
        EXPECT_GT(chest.StarAmount, std::exchange(stars, chest.StarAmount));
    }
}

TEST_F(ConfigFiles, FillsChestsWithItemsThatExist) {
    auto balls = Ids(data->BallStats.BallStats), avatars = Ids(data->AvatarStats.AvatarStats);
    // A list such as Ball1;3/Ball2;1 is split at the slashes, and the part before the semicolon
    // must be a known id. Entries without a semicolon are passed over.
    for (const Lootbox& box : data->Lootboxes.Lootboxes)
        for (auto [content, items] : {std::pair{&box.Balls, &balls}, {&box.Avatars, &avatars}})
            for (const std::string& entry : SplitToList(*content, '/'))
                if (size_t end = entry.find(';'); end != std::string::npos) {
                    EXPECT_TRUE(items->contains(entry.substr(0, end))) << box.Id << ": " << *content;
                }
}

TEST_F(ConfigFiles, LetsWaitingForAChestPay) {
    const auto prices = UnlockPrices::Parse(data->LootboxConfigs.HCUnlockPerMinutePrice);
    ASSERT_TRUE(prices);
    for (const Lootbox& box : data->Lootboxes.Lootboxes) {
        if (box.HardCurrency.empty()) continue;
        // The last number of the text is the most that the chest can hold, whether it gives a
        // range or a single amount.
        const int most = std::stoi(SplitToList(box.HardCurrency, ':').back());
        // Skipping the whole wait must cost more than the chest can return in the same currency,
        // or opening it at once would earn a profit.
        EXPECT_GT(prices->SecondsToHardCurrency(box.OpeningTimeInSeconds), most) << box.Id << box.Tier;
    }
}

TEST_F(ConfigFiles, HasFormationsThatFitTheBoard) {
    constexpr size_t width = 9, height = 11;
    int tutorial = 0, others = 0;
    for (const PVPFormation& formation : data->PVPFormations.PVPFormations) {
        SCOPED_TRACE(formation.Key);
        (formation.Key.find("Tutorial") == std::string::npos ? others : tutorial)++;
        // Zero marks an empty cell, so the bricks are the entries that are left.
        auto bricks = [](const std::vector<int>& f) {
            return f.size() - size_t(std::count(f.begin(), f.end(), 0));
        };
        // Lists hold whole rows. An empty enemy list passes as well and means that the upper side
        // uses the same formation.
        ASSERT_EQ(formation.Formation.size() % width, 0u);
        ASSERT_EQ(formation.EnemyFormation.size() % width, 0u);
        EXPECT_GT(bricks(formation.Formation), 0u);
        EXPECT_THAT(formation.Formation, Each(Ge(0)));
        EXPECT_THAT(formation.EnemyFormation, Each(Ge(0)));
        // A list ends next to its owner's edge row. The upper side sees the board turned around.
        const auto& enemy = formation.EnemyFormation.empty() ? formation.Formation : formation.EnemyFormation;
        std::set<size_t> cells;
        // Counting from the end puts the last entry in cell 89, the right end of row 9, and the
        // ninth from the end in cell 81.
        for (size_t i = 1; i <= formation.Formation.size(); ++i)
            if (formation.Formation[formation.Formation.size() - i]) cells.insert((height - 1) * width - i);
        for (size_t i = 1; i <= enemy.size(); ++i) {
            // The same count from the other side: the last entry lands in cell 9, the left end of
            // row 1, which is cell 89 turned around (98 - 89).
            const size_t cell = width - 1 + i;
            // Empty entries are not inserted. For a brick, a failed insert means that the lower
            // side already has one in that cell.
            EXPECT_TRUE(!enemy[enemy.size() - i] || cells.insert(cell).second)
                << "both stand in cell " << cell;
            // The list must not reach the lower side's edge row, which starts at cell 90.
            EXPECT_LT(cell, (height - 1) * width);
        }
        // The duel goes on when the upper side stands, so it must not be the first.
        if (!formation.EnemyFormation.empty()) {
            EXPECT_GE(bricks(formation.EnemyFormation), bricks(formation.Formation));
        }
    }
    EXPECT_TRUE(tutorial > 0 && others > 0);
}

TEST_F(ConfigFiles, KeepsTheAimLineAndThePopupsUsable) {
    EXPECT_GT(data->GameConfigs.MaxBreakCount, 0);
    EXPECT_GE(data->GameConfigs.PopupTime, 10);
}

TEST_F(ConfigFiles, HasTheSmallSections) {
    EXPECT_TRUE(Ids(data->OneTimeRewards.OneTimeRewards).contains(OneTimeRewardIds::FbReward));
    auto skills = Ids(data->SkillsPVE.SkillsPVE);
    EXPECT_TRUE(skills.contains("Booster_CreateLasers"));
    // A power-up has its skill under the same id, here among those of SkillsPVE.
    for (const PowerUpStat& stat : data->PowerUpStats) EXPECT_TRUE(skills.contains(stat.Id)) << stat.Id;
    for (const auto& reward : data->LeaderboardRewards.LeaderboardRewards)
        EXPECT_FALSE(reward.ParseCategories().empty());
    ASSERT_FALSE(data->Promotions.empty());
    for (const auto& promotion : data->Promotions) EXPECT_EQ(promotion.Type, "StarterPack");
    EXPECT_GT(data->welcomeMessage.end, data->welcomeMessage.start);

    ASSERT_FALSE(data->MatchMaking.MatchMakingRules.empty());
    for (const MatchMakingRule& rule : data->MatchMaking.MatchMakingRules) {
        EXPECT_EQ(rule.ID, "AvatarLevel");
        EXPECT_EQ(rule.WinStrikeRangeMin.size(), rule.WinStrikeRangeMax.size());
        // The index must fit the lists of ranges. The cast turns a negative one into a huge
        // number, so one comparison covers both ends.
        EXPECT_LT(size_t(rule.DropIndex), rule.WinStrikeRangeMax.size());
    }
}

class SlipsInTheConfiguration : public ContentTest {};

TEST_F(SlipsInTheConfiguration, AreToldWithTheirFile) {
    const auto files = folder / "content/data";
    // The slips are made in a copy, so the files beside the program stay as they are for the other
    // tests.
    std::filesystem::copy(BesideProgram("content/data"), files);
    struct Case {
        // One text in each file is replaced where it first occurs: this gives broken syntax, a
        // value of the wrong type, one out of range, and members under a wrong name.
        const char *file, *right, *wrong;
    } cases[] = {{"ArenaConfig", ",", ""},
                 {"BallStats", "\"InitialCount\": 5", "\"InitialCount\": \"nine\""},
                 {"BallStats", "\"InitialCount\": 5", "\"InitialCount\": -5"},
                 {"SkillsPVP", "\"DamageRequired\"", "\"Damage\""},
                 {"Promotions", "]", ""},
                 {"AvatarStats", "\"AvatarStats\"", "\"Avatars\""}};
    for (auto [name, right, wrong] : cases) {
        const std::string path = files / (std::string(name) + ".json"), text = ReadFile(path);
        // The replacement works on a copy, as the original text is needed to restore the file. If
        // the text to replace is no longer in the file, replace throws, so an outdated case can't
        // pass unnoticed.
        WriteFile(path, std::string(text).replace(text.find(right), std::strlen(right), wrong));
        InitData data;
        data.OnEnable();
        EXPECT_THAT(TakeErrors(), testing::Contains(testing::HasSubstr(name)));
        // Put back so that the next round has a single slip again.
        WriteFile(path, text);
    }
}

TEST(Records, KeepTheirDefaultsForMissingMembersAndReplaceLists) {
    GameConfig config;
    // The misspelt member is ignored without failing the read, and the list given here takes the
    // place of the default one instead of being added to it.
    ASSERT_TRUE(FromJson(R"({"AppVersion": "2", "mmtime": 3, "PVERewards": [1]})", config));
    EXPECT_EQ(config.AppVersion, "2");
    EXPECT_EQ(config.MMTime, 10) << "names count letter by letter";
    EXPECT_EQ(config.MatchMakingSession, 86400);
    EXPECT_EQ(config.PVERewards, std::vector{1});
}

TEST(LeaderboardRewards, ReadsBandsOrNothing) {
    LeaderboardReward reward;
    // A band is a position or a range, a currency and an amount. A single position becomes a range
    // of one, from 4 to 4.
    reward.Rewards = "1-3:SC:500,4:HC:5";
    auto bands = reward.ParseCategories();
    ASSERT_EQ(bands.size(), 2u);
    EXPECT_TRUE(bands[0].MinPosition == 1 && bands[0].MaxPosition == 3);
    EXPECT_EQ(bands[0].DisplayString(), "1-3. 500");
    EXPECT_TRUE(bands[1].MinPosition == 4 && bands[1].MaxPosition == 4);
    EXPECT_EQ(bands[1].DisplayCurrency(), "<sprite=1>");

    // One bad band voids the whole text: the second case begins with a good band and still gives
    // nothing.
    for (const char* malformed : {"1-3:SC", "1:SC:500,x:HC:5", "1:HC:many"}) {
        reward.Rewards = malformed;
        EXPECT_TRUE(reward.ParseCategories().empty()) << malformed;
    }
}
