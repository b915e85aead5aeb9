#pragma once
#include <map>
#include "engine/objects/behaviour.h"
#include "engine/ui/layout.h"
#include "screens/community/friend_list_layout.h"
#include "social/friend_item.h"

// Any number of friends and of players to invite, shown with the few rows that are seen. It stands on the
// content of a scroll rect. The screen follows its changes once, at the frame's end.
class FriendRecycledList : public Behaviour {
public:
    static constexpr int stepOrder = 1;  // after the scroll rect has moved

    void Init();
    void ReloadAllFriends(const FriendItems& installed, const FriendItems& invitable);
    void UpdateFilter(const std::string& value);  // shows only those whose names begin so, from the top
    void UpdateOnlineSorting() { _isUnsorted = true; }
    void Refresh();

    void LateUpdate() override;

private:
    using ItemType = FriendListLayout::ItemType;
    struct Rows {
        FriendItems all, filtered;
    };
    struct Shown {
        Ref<Object> element;
        ItemType type;
        std::string playerId;  // empty for a divider
    };

    Padding _padding;
    int _spacing = 0, _dividerInterval = 25;
    Ref<Object> _installedTemplate, _invitableTemplate, _dividerTemplate;
    Ref<Object> _pool;                  // elements wait below it
    Ref<Object> _emptyHint, _missHint;  // stand in for a list without rows, and for a search that found none

    bool _isInitialized = false, _isUnsorted = false;
    FriendListLayout _layout;
    Rows _installed, _invitable;
    std::string _filter;
    std::array<std::vector<Ref<Object>>, 3> _unused;  // by type
    std::map<int, Shown> _shown;                      // by index
    Vector2 _lastView;                                // how far it was scrolled, and the viewport's height

    Object* TemplateOf(ItemType type) const;
    Vector2 View() const;
    void Filter();
    void Sort();
    void Release(const Shown& shown);
    Object* Place(const FriendListLayout::Element& place);
    std::shared_ptr<UIFriendItem> RowAt(int index) const;  // none for a divider
    void Bind(Object* element, int index) const;

    BOOST_DESCRIBE_CLASS(FriendRecycledList, (Behaviour), (), (),
                         (_padding, _spacing, _dividerInterval, _installedTemplate, _invitableTemplate,
                          _dividerTemplate, _pool, _emptyHint, _missHint))
};
