/*
 * Holds the catalogue in two forms at once: the dictionary of the base class, which shares
 * ownership of the items, and one list of plain pointers for each listed kind. A full load runs
 * Fill, which makes items from catalogue entries, and then SetStorePriceToItems, which adds the
 * prices and announces the set. The OnAdd and OnRemove overrides carry changes of the dictionary
 * over to the lists. Without a login, entries made from the configuration go through the same
 * Fill.
 */
#include "profile/items/base_item_set.h"
#include "base/register.h"
#include "config/init_data.h"
#include "engine/scenes/resources.h"

namespace {
// In the order in which they are searched.
template <class Set, class Visit>
void ForEachKind(Set& set, Visit visit) {
    visit(ItemClass::Ball, set.Balls);
    visit(ItemClass::Avatar, set.Avatars);
    visit(ItemClass::SCPack, set.SoftCurrencyPacks);
    visit(ItemClass::HCPack, set.HardCurrencyPacks);
    visit(ItemClass::Bundle, set.Bundles);
    visit(ItemClass::PowerUp, set.PowerUps);
    visit(ItemClass::Booster, set.Boosters);
}
}  // namespace

BaseItem* BaseItemSet::GetItemById(std::string_view id, ItemClass itemClass) const {
    BaseItem* found = nullptr;
    ForEachKind(*this, [&](ItemClass kind, const auto& items) {
        // A kind without a list in ForEachKind is not searched, even with `None`; Find still
        // reaches such an item through the dictionary.
        if (itemClass != kind && itemClass != ItemClass::None) return;
        // The visitor cannot stop the walk over the kinds, so `found` guards the result: the first
        // match stays, and later lists change nothing.
        for (BaseItem* item : items)
            if (!found && item->ItemId() == id) found = item;
    });
    if (!found) LogError("Item with id ", id, " not found");
    return found;
}

BallItem* BaseItemSet::GetBallItem(std::string_view id) const {
    for (BallItem* ball : Balls)
        if (ball->ItemId() == id) return ball;
    LogError("BallItem with id ", id, " not found");
    return nullptr;
}

BaseItem* BaseItemSet::Find(std::string_view id) const {
    auto at = ItemDictionary.find(id);
    return at == ItemDictionary.end() ? nullptr : at->second.get();
}

void BaseItemSet::Fill(const std::vector<CatalogItem>& entries, InitData* data) {
    // The factory makes nothing without the configuration, so this comes before the first
    // CreateItem.
    BaseItem::Factory::Initialize(data);
    Clear();
    std::vector<std::shared_ptr<BaseItem>> items;
    // Entries for which the factory gives null are left out of the catalogue.
    for (const CatalogItem& entry : entries)
        if (auto item = BaseItem::Factory::CreateItem(entry)) items.push_back(std::move(item));
    Add(items);
}

void BaseItemSet::SetStorePriceToItems(const std::vector<StoreItem>& store) {
    for (const StoreItem& entry : store) {
        if (BaseItem* item = Find(entry.ItemId))
            item->AddPriceToItem(entry.VirtualCurrencyPrices);
        else
            LogWarning("Item ", entry.ItemId, " is in store, but not in catalog");
    }
    // Fired after the loop, so that listeners find the prices of the whole store in place.
    onItemsInitialized.FireEvents(this);
    IsInitialized = true;
}

void BaseItemSet::FillWithoutLogin() {
    // Fill begins with Clear, so without this check a loaded catalogue would lose its items and
    // prices.
    if (!Items.empty()) return;
    auto* data = Resources::FindAsset<InitData>("InitData");
    std::vector<CatalogItem> entries;
    auto add = [&](const std::string& id, const char* kind) {
        CatalogItem& entry = entries.emplace_back();
        entry.ItemId = entry.DisplayName = id;
        entry.ItemClass = kind;
        entry.CustomData = R"({"IsEnabled": "true"})";
    };
    for (const BallStat& ball : data->BallStats.BallStats) add(ball.Id, "Ball");
    for (const AvatarStat& avatar : data->AvatarStats.AvatarStats) add(avatar.Id, "Avatar");
    // No prices follow here, so neither onItemsInitialized nor IsInitialized is touched.
    Fill(entries, data);
}

void BaseItemSet::Clear() {
    // The lists own nothing. They are emptied first, so that no pointer in them outlives an item
    // that the dictionary lets go.
    ForEachKind(*this, [](ItemClass, auto& items) { items.clear(); });
    RuntimeSetWithDictionary::Clear();
}

void BaseItemSet::AddToKind(BaseItem* item) {
    ForEachKind(*this, [&]<class Kind>(ItemClass kind, std::vector<Kind*>& items) {
        auto* fitting = dynamic_cast<Kind*>(item);
        // The cast alone is not enough: three lists hold BundleItem, and a coin pack would land in
        // each of them without the test of its kind. An item of a kind without a list is added to
        // none.
        if (fitting && kind == item->ItemClass()) items.push_back(fitting);
    });
}

void BaseItemSet::OnAdd(const std::shared_ptr<BaseItem>& item) {
    RuntimeSetWithDictionary::OnAdd(item);
    AddToKind(item.get());
}

void BaseItemSet::OnAdd(const std::vector<std::shared_ptr<BaseItem>>& items) {
    RuntimeSetWithDictionary::OnAdd(items);
    for (const auto& item : items) AddToKind(item.get());
}

void BaseItemSet::OnRemove(const std::shared_ptr<BaseItem>& item) {
    RuntimeSetWithDictionary::OnRemove(item);
    // Compares addresses, not ids, so another item with the same id would stay. Lists that do not
    // hold the item are left as they are.
    ForEachKind(*this, [&](ItemClass, auto& items) { std::erase(items, item.get()); });
}

REGISTER(BaseItemSet);
