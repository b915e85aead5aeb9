/*
 * Turns the texts of a Lootbox into a reward and books it. OpenChest draws the money, then goes
 * through the item fields: an entry with an id gives that item, while a bare range is split among
 * items that the configuration lets drop. Pieces that nobody needs become coins. The drawing
 * doesn't test what it reads, so a chest has to have passed FaultOfContents.
 */
#include "server/economy/chest_draw.h"
#include <limits>
#include <numeric>
#include "base/random.h"
#include "server/economy/books.h"
#include "server/economy/economy_config.h"

namespace {
constexpr int mostKinds = 3;        // different items that share one range
constexpr int piecesPerKind = 4;    // a smaller range is split among fewer
constexpr int mostPieces = 10'000;  // of one entry

struct ItemField {
    const char* name;
    std::string Lootbox::*text;
    ItemClass kind;
};
constexpr ItemField itemFields[] = {{"Balls", &Lootbox::Balls, ItemClass::Ball},
                                    {"Avatars", &Lootbox::Avatars, ItemClass::Avatar},
                                    {"PowerUps", &Lootbox::PowerUps, ItemClass::PowerUp}};

struct Drop {
    std::string id;
    int weight = 0;
    int64_t needed = std::numeric_limits<int64_t>::max();  // pieces
};
using Drops = std::vector<Drop>;

// Goes by the configuration alone, so that FaultOfContents can ask it without an account. Tier and
// rarity don't matter for power-ups: each enabled one weighs as rarity 1.
Drops DropsOf(const Configuration& config, ItemClass kind, int tier) {
    Drops drops;
    auto add = [&](const std::string& id, int rarity) {
        const CatalogItem* item = FindItem(config, id);
        if (ClassOf(item) != kind || !IsEnabled(*item)) return;
        drops.push_back({id, EntryFor(config.File<EconomyConfig>().DropWeightByRarity, rarity)});
    };
    auto addDroppable = [&](const auto& stats) {
        for (const auto& stat : stats)
            if (stat.Droppable && stat.Tier <= tier) add(stat.Id, stat.Rarity);
    };
    if (kind == ItemClass::Ball) addDroppable(config.BallStats.BallStats);
    if (kind == ItemClass::Avatar) addDroppable(config.AvatarStats.AvatarStats);
    if (kind == ItemClass::PowerUp)
        for (const SkillDataPVE& skill : config.SkillsPVE.SkillsPVE) add(skill.Id, 1);
    return drops;
}

// An avatar needs cards until his last upgrade.
Drops DropsFor(const Account& account, ItemClass kind, int tier) {
    const Configuration& config = account.Config();
    Drops drops = DropsOf(config, kind, tier);
    if (kind != ItemClass::Avatar) return drops;
    for (Drop& drop : drops) {
        const int avatarTier = FindById(config.AvatarStats.AvatarStats, drop.id)->Tier;
        const auto& cards = UpgradeTable(config.RarityUpgradeCosts, avatarTier)->AmountToUpgrade;
        // The cards of all upgrades count, whatever his level. If they take 10, 20 and 50 and he
        // has 75 pieces, he needs 5 more; with 80 he is left out.
        drop.needed = std::reduce(cards.begin(), cards.end(), int64_t(0)) - account.ItemCount(drop.id);
    }
    std::erase_if(drops, [](const Drop& drop) { return drop.needed <= 0; });
    return drops;
}

int Draw(const Lootbox::Entry& entry, Random& chance) {
    // Both ends can come up. From 2 to 4 the factor is 3, so a chance of 0.0 gives 2, and 0.99
    // gives 2 + int(2.97), which is 4.
    return entry.Least + int(chance.NextDouble() * (entry.Most - entry.Least + 1.0));
}

Drops::iterator Draw(Drops& drops, Random& chance) {
    std::vector<int> weights;
    for (const Drop& drop : drops) weights.push_back(drop.weight);
    return drops.begin() + DrawWeighted(chance, weights);
}

// Chooses the items, gives each one piece, and deals the others among them. Both go by weight. Whoever has
// all that he needs makes way for another. Answers how many pieces nobody needs.
int Split(int pieces, Drops drops, Random& chance, ItemCounts& counts) {
    auto give = [&](Drop& drop) {
        counts.emplace_back(drop.id, 1);
        --drop.needed;
        --pieces;
    };
    while (pieces > 0 && !drops.empty()) {
        // Rounded up: 4 pieces go to one kind, 5 to two, 9 or more to three, if there are as many
        // drops. There are thus no more kinds than pieces, and the first round has one for each.
        int kinds = std::min({(pieces + piecesPerKind - 1) / piecesPerKind, mostKinds, int(drops.size())});
        Drops chosen;
        for (int i = 0; i < kinds; ++i) {
            auto drawn = Draw(drops, chance);
            chosen.push_back(*drawn);
            drops.erase(drawn);
        }
        for (Drop& drop : chosen) give(drop);
        while (pieces > 0 && !chosen.empty()) {
            auto drawn = Draw(chosen, chance);
            // Drawing one who has enough costs no piece; he just leaves. With 6 pieces for two
            // avatars that need 1 and 2, both get one, the second gets another, and 3 pieces come
            // back as spare.
            if (drawn->needed > 0)
                give(*drawn);
            else
                chosen.erase(drawn);
        }
    }
    return pieces;
}

int DrawMoney(Account& account, const char* currency, const std::string& range) {
    const auto entries = Lootbox::ParseEntries(range);
    const int amount = entries.empty() ? 0 : Draw(*entries.front(), account.Chance());
    account.AddBalance(currency, amount);
    return amount;
}
}  // namespace

size_t DrawWeighted(Random& chance, const std::vector<int>& weights) {
    // With weights 5, 3 and 2, the lots 5 to 7 lead to index 1: a lot of 6 loses 5, and the 1 left
    // is below 3. A weight of 0 is passed over. The sum must be above 0.
    int lot = chance.Next(std::accumulate(weights.begin(), weights.end(), 0));
    size_t index = 0;
    while (lot >= weights[index]) lot -= weights[index++];
    return index;
}

ChestReward OpenChest(Account& account, const Lootbox& chest) {
    ChestReward reward;
    reward.SoftCurrency = DrawMoney(account, CurrencyCode::Coins, chest.SoftCurrency);
    reward.HardCurrency = DrawMoney(account, CurrencyCode::Bucks, chest.HardCurrency);
    ItemCounts counts;
    int spare = 0;  // cards
    for (const ItemField& field : itemFields) {
        for (const auto& entry : Lootbox::ParseEntries(chest.*field.text)) {
            const int pieces = Draw(*entry, account.Chance());
            if (entry->ItemId.empty())
                spare += Split(pieces, DropsFor(account, field.kind, chest.Tier), account.Chance(), counts);
            else
                counts.emplace_back(entry->ItemId, pieces);
        }
    }
    // Spare pieces come from avatars, since the other kinds have no limit. 3 of them at 20 coins
    // make 60, which the reward shows together with the coins drawn.
    const int coins = spare * EntryFor(account.Config().File<EconomyConfig>().CoinsForSpareCard, chest.Tier);
    account.AddBalance(CurrencyCode::Coins, coins);
    reward.SoftCurrency += coins;
    reward.Items = Grant(account, counts);
    return reward;
}

std::string FaultOfContents(const Configuration& config, const Lootbox& chest) {
    for (const std::string* range : {&chest.SoftCurrency, &chest.HardCurrency}) {
        const auto entries = Lootbox::ParseEntries(*range);
        // One bare range at the most, as DrawMoney takes the first entry and ignores its id.
        // Having no entry is no fault and gives 0.
        if (entries.size() > 1 || (!entries.empty() && !(entries[0] && entries[0]->ItemId.empty())))
            return Concat(range == &chest.SoftCurrency ? "SoftCurrency" : "HardCurrency", " is no range");
    }
    for (const ItemField& field : itemFields) {
        for (const auto& entry : Lootbox::ParseEntries(chest.*field.text)) {
            if (!entry) return Concat(field.name, " is no list of ranges and items");
            // Split deals piece by piece, so this also bounds its work.
            if (entry->Most > mostPieces) return Concat(field.name, " holds more than ", mostPieces);
            if (entry->ItemId.empty() ? DropsOf(config, field.kind, chest.Tier).empty()
                                      : ClassOf(FindItem(config, entry->ItemId)) != field.kind)
                return Concat(field.name, " asks for what the catalogue lacks");
        }
    }
    return {};
}
