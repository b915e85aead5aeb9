#pragma once
#include <memory>
#include <vector>
#include "core/init_event.h"
#include "core/runtime_set.h"
#include "profile/base_item.h"

// The catalogue: every item there is, by its id and in a list of its kind.
class BaseItemSet : public RuntimeSetWithDictionary<std::string, std::shared_ptr<BaseItem>> {
public:
    InitEvent<BaseItemSet*> onItemsInitialized;
    std::vector<BallItem*> Balls;
    std::vector<AvatarItem*> Avatars;

    void OnEnable() override;  // begins with the items of the configuration that came with the game

    BallItem* GetBallItem(std::string_view id) const;  // none, with an error, for an unknown one

    void Clear() override;
    std::string GetKey(const std::shared_ptr<BaseItem>& item) const override { return item->ItemId(); }

protected:
    void OnAdd(const std::shared_ptr<BaseItem>& item) override;
    void OnRemove(const std::shared_ptr<BaseItem>& item) override;
    void OnAdd(const std::vector<std::shared_ptr<BaseItem>>& items) override;

private:
    void AddToKind(BaseItem* item);

    BOOST_DESCRIBE_CLASS(BaseItemSet, (Asset), (), (), ())
};
