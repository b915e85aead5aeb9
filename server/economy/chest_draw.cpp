#include "server/economy/chest_draw.h"
#include <numeric>
#include "base/parse_number.h"
#include "base/random.h"
#include "base/string_extensions.h"
#include "server/economy/books.h"
#include "server/economy/economy_config.h"

namespace {
constexpr int mostKinds = 3;        // different items that share one range
constexpr int piecesPerKind = 4;    // a smaller range is split among fewer
constexpr int mostPieces = 10'000;  // of one entry

// "3:5" is a range with both its ends, "Ball_Marble;10" a number of one item.
struct Entry {
    int least = 0;
    int most = 0;
    std::string itemId;  // empty in a range

    int Draw(Random& chance) const { return least + int(chance.NextDouble() * (most - least + 1.0)); }
};

// Entries are separated by "/". None for a text of another form.
std::optional<std::vector<Entry>> ParseEntries(const std::string& text) {
    std::vector<Entry> entries;
    if (text.empty()) return entries;
    for (const std::string& entry : SplitToList(text, '/')) {
        bool namesItem = entry.find(';') != std::string::npos;
        auto halves = SplitToList(entry, namesItem ? ';' : ':');
        if (halves.size() != 2) return {};
        auto most = ParseNumber<int>(halves[1]);
        auto least = namesItem ? most : ParseNumber<int>(halves[0]);
        if (!least || !most || *least < 0 || *least > *most) return {};
        entries.push_back({*least, *most, namesItem ? halves[0] : ""});
    }
    return entries;
}

struct ItemField {
    const char* name;
    std::string Lootbox::*text;
    ItemClass kind;
};
constexpr ItemField itemFields[] = {{"Balls", &Lootbox::Balls, ItemClass::Ball},
                                    {"Avatars", &Lootbox::Avatars, ItemClass::Avatar},
                                    {"PowerUps", &Lootbox::PowerUps, ItemClass::PowerUp}};

struct Drops {
    std::vector<std::string> ids;
    std::vector<int> weights;
};

Drops DropsOf(const Configuration& config, ItemClass kind, int tier) {
    Drops drops;
    auto add = [&](const std::string& id, int rarity) {
        const CatalogItem* item = FindItem(config, id);
        if (ClassOf(item) != kind || !IsEnabled(*item)) return;
        drops.ids.push_back(id);
        drops.weights.push_back(EntryFor(config.File<EconomyConfig>().DropWeightByRarity, rarity));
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

// Chooses the items, gives each one piece, and deals the others among them. Both go by weight.
void Split(int pieces, Drops drops, Random& chance, ItemCounts& counts) {
    int kinds = std::min({(pieces + piecesPerKind - 1) / piecesPerKind, mostKinds, int(drops.ids.size())});
    size_t first = counts.size();
    std::vector<int> chosenWeights;
    for (int i = 0; i < kinds; ++i) {
        size_t chosen = DrawWeighted(chance, drops.weights);
        counts.emplace_back(drops.ids[chosen], 1);
        chosenWeights.push_back(std::exchange(drops.weights[chosen], 0));
    }
    for (int i = kinds; i < pieces; ++i) ++counts[first + DrawWeighted(chance, chosenWeights)].second;
}

int DrawMoney(Account& account, const char* currency, const std::string& range) {
    auto entries = ParseEntries(range).value();
    int amount = entries.empty() ? 0 : entries.front().Draw(account.Chance());
    account.AddBalance(currency, amount);
    return amount;
}
}  // namespace

size_t DrawWeighted(Random& chance, const std::vector<int>& weights) {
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
    for (const ItemField& field : itemFields) {
        auto entries = ParseEntries(chest.*field.text).value();
        for (const Entry& entry : entries) {
            int pieces = entry.Draw(account.Chance());
            if (entry.itemId.empty())
                Split(pieces, DropsOf(account.Config(), field.kind, chest.Tier), account.Chance(), counts);
            else
                counts.emplace_back(entry.itemId, pieces);
        }
    }
    reward.Items = Grant(account, counts);
    return reward;
}

std::string FaultOfContents(const Configuration& config, const Lootbox& chest) {
    for (const std::string* range : {&chest.SoftCurrency, &chest.HardCurrency}) {
        auto entries = ParseEntries(*range);
        if (!entries || entries->size() > 1 || (!entries->empty() && !entries->front().itemId.empty()))
            return Concat(range == &chest.SoftCurrency ? "SoftCurrency" : "HardCurrency", " is no range");
    }
    for (const ItemField& field : itemFields) {
        auto entries = ParseEntries(chest.*field.text);
        if (!entries) return Concat(field.name, " is no list of ranges and items");
        for (const Entry& entry : *entries) {
            if (entry.most > mostPieces) return Concat(field.name, " holds more than ", mostPieces);
            if (entry.itemId.empty() ? DropsOf(config, field.kind, chest.Tier).ids.empty()
                                     : ClassOf(FindItem(config, entry.itemId)) != field.kind)
                return Concat(field.name, " asks for what the catalogue lacks");
        }
    }
    return {};
}
