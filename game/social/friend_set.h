/*
 * Takes each row's key from its PlayFabId, so that id must be set before a key is asked for.
 */
#pragma once
#include "core/collections/runtime_set.h"
#include "social/friend_item.h"

// The friends' rows, by their players' ids.
class FriendSet : public RuntimeSetWithDictionary<std::string, std::shared_ptr<UIFriendItem>> {
public:
    std::string GetKey(const std::shared_ptr<UIFriendItem>& row) const override { return row->PlayFabId; }

    BOOST_DESCRIBE_CLASS(FriendSet, (Asset), (), (), ())
};
