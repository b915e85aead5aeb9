/*
 * Fills the catalogue from the InitData asset and keeps a list for each kind beside the set of the
 * base class. The lists hold plain pointers that own nothing, so each override changes them
 * together with the base set.
 */
#include "profile/base_item_set.h"
#include "config/init_data.h"
#include "base/register.h"
#include "engine/scenes/resources.h"

void BaseItemSet::OnEnable() {
    auto* data = Resources::FindAsset<InitData>("InitData");
    if (!data) return;
    std::vector<std::shared_ptr<BaseItem>> items;
    // The custom data marks the item as enabled, because a BaseItem is disabled without it.
    // Entries for which CreateItem makes nothing are skipped.
    auto add = [&](const std::string& id, const char* kind) {
        CatalogItem entry{id, kind, id, "1.0.0", R"({"IsEnabled": "true"})"};
        if (auto item = BaseItem::CreateItem(entry)) items.push_back(std::move(item));
    };
    for (const BallStat& ball : data->BallStats.BallStats) add(ball.Id, "Ball");
    for (const AvatarStat& avatar : data->AvatarStats.AvatarStats) add(avatar.Id, "Avatar");
    // The old items go only when the new ones are ready, and the event comes last, so listeners
    // find the full set. Without InitData the set stays as it was and no event is fired.
    Clear();
    Add(items);
    onItemsInitialized.FireEvents(this);
}

BallItem* BaseItemSet::GetBallItem(std::string_view id) const {
    for (BallItem* ball : Balls)
        if (ball->ItemId() == id) return ball;
    LogError("BallItem with id ", id, " not found");
    return nullptr;
}

void BaseItemSet::Clear() {
    Balls.clear();
    Avatars.clear();
    RuntimeSetWithDictionary::Clear();
}

void BaseItemSet::AddToKind(BaseItem* item) {
    if (auto* ball = dynamic_cast<BallItem*>(item)) Balls.push_back(ball);
    if (auto* avatar = dynamic_cast<AvatarItem*>(item)) Avatars.push_back(avatar);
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
    // The cast gives null for the other kind. That erases nothing, since AddToKind never puts a
    // null into a list.
    std::erase(Balls, dynamic_cast<BallItem*>(item.get()));
    std::erase(Avatars, dynamic_cast<AvatarItem*>(item.get()));
}

REGISTER(BaseItemSet);
