/*
 * Shows long lists of friends with a few reused elements. New rows or a new search go through
 * Filter, which sets the counts and the height and marks the order as stale. LateUpdate calls
 * Refresh when it finds that mark or a changed view. Refresh takes away the elements out of sight,
 * sorts, and places the missing ones. Init has to come first, as it gives the layout its heights
 * and lets LateUpdate work.
 */
#include "screens/community/friend_recycled_list.h"
#include <algorithm>
#include "base/register.h"
#include "engine/ui/rect_transform.h"
#include "engine/ui/scroll_rect.h"
#include "screens/community/friend_row.h"
#include "ui/binding/binding_context.h"

using enum FriendListLayout::ItemType;

Object* FriendRecycledList::TemplateOf(ItemType type) const {
    return type == Divider           ? _dividerTemplate
           : type == InstalledFriend ? _installedTemplate
                                     : _invitableTemplate;
}

void FriendRecycledList::Init() {
    // Without all three templates the list stays uninitialised, and LateUpdate does nothing.
    if (!_installedTemplate || !_invitableTemplate || !_dividerTemplate)
        return LogError("[FriendRecycledListBinder] The templates are missing: ", object->Path());
    for (ItemType type : {InvitableFriend, InstalledFriend, Divider})
        _layout.heights[type] = TemplateOf(type)->Rect()->Height();
    _layout.dividerInterval = _dividerInterval;
    _layout.spacing = float(_spacing);
    _layout.paddingTop = _padding.top;
    _layout.paddingBottom = _padding.bottom;
    _isInitialized = true;
}

void FriendRecycledList::ReloadAllFriends(const FriendItems& installed, const FriendItems& invitable) {
    _installed.all = installed;
    _invitable.all = invitable;
    Filter();
}

void FriendRecycledList::UpdateFilter(const std::string& value) {
    _filter = value;
    Filter();
    // Leftover momentum would carry the list away from the top, where the next line puts it.
    if (auto* scroll = object->Parent()->Parent()->Get<ScrollRect>()) scroll->StopMovement();
    object->Rect()->SetAnchoredPosition({0, 0});
}

void FriendRecycledList::Filter() {
    for (Rows* rows : {&_installed, &_invitable}) {
        // Starts from all rows each time, so a shorter search brings rows back. The match is
        // case-sensitive, and an empty search keeps everyone.
        rows->filtered = rows->all;
        std::erase_if(rows->filtered, [&](const auto& row) { return !row->Name().starts_with(_filter); });
    }
    // Else the rows stay, and with them a press on their buttons.
    const int installed = int(_installed.filtered.size()), invitable = int(_invitable.filtered.size());
    if (installed != _layout.installed || invitable != _layout.invitable)
        for (const auto& [index, shown] : std::exchange(_shown, {})) Release(shown);
    // RowAt relies on these counts as its bounds, so they must change together with the filtered
    // lists.
    _layout.installed = installed;
    _layout.invitable = invitable;
    object->Rect()->SetHeight(_layout.Height());
    _isUnsorted = true;

    bool hasRows = _layout.installed + _layout.invitable > 0;
    object->SetActive(hasRows);
    _emptyHint->SetActive(!hasRows && _filter.empty());
    _missHint->SetActive(!hasRows && !_filter.empty());
}

// Pairs the scroll offset with the viewport's height, so that one comparison notices a change of
// either.
Vector2 FriendRecycledList::View() const {
    return {object->Rect()->AnchoredPosition().y, object->Parent()->Rect()->Height()};
}

void FriendRecycledList::LateUpdate() {
    if (_isInitialized && (_isUnsorted || View() != _lastView)) Refresh();
}

void FriendRecycledList::Refresh() {
    _lastView = View();
    auto [first, last] = _layout.Visible(_lastView.x, _lastView.y);
    // Comes before the placing, so that elements which have just left can be used again at the
    // other end.
    std::erase_if(_shown, [&](const auto& entry) {
        bool hasLeft = entry.first < first || entry.first > last;
        if (hasLeft) Release(entry.second);
        return hasLeft;
    });
    // Sorting may put another row at an index, so it must happen before the loop below asks RowAt.
    if (std::exchange(_isUnsorted, false)) Sort();
    for (int index = first; index <= last; ++index) {
        if (_shown.contains(index)) continue;
        FriendListLayout::Element place = _layout.At(index);
        Object* element = Place(place);
        const std::shared_ptr<UIFriendItem> row = RowAt(index);
        _shown[index] = {element, place.type, row ? row->PlayFabId : ""};
        Bind(element, index);
    }
}

// An element goes with its player: a press that began on one of them must not end on another.
void FriendRecycledList::Sort() {
    for (Rows* rows : {&_installed, &_invitable})
        std::ranges::stable_sort(rows->filtered,
                                 [](const auto& a, const auto& b) { return a->CompareTo(*b) < 0; });
    // If index 3 showed A and B now stands there, A's element is released and the loop in Refresh
    // fills the gap. Dividers have no row and stay.
    std::erase_if(_shown, [&](const auto& entry) {
        const auto& [index, shown] = entry;
        const std::shared_ptr<UIFriendItem> row = RowAt(index);
        const bool hasLeft = row && row->PlayFabId != shown.playerId;
        hasLeft ? Release(shown) : Bind(shown.element, index);
        return hasLeft;
    });
}

void FriendRecycledList::Release(const Shown& shown) {
    shown.element->SetActive(false);
    shown.element->SetParent(_pool, false);
    _unused[shown.type].push_back(shown.element);
}

Object* FriendRecycledList::Place(const FriendListLayout::Element& place) {
    std::vector<Ref<Object>>& unused = _unused[place.type];
    // A copy is made only when none of its type waits, so their number follows the most that were
    // shown at once.
    if (unused.empty()) unused.push_back(TemplateOf(place.type)->Copy(_pool));
    Object* element = unused.back();
    unused.pop_back();
    element->SetParent(object, false);
    // Canvas y grows upwards: an element 120 below the list's top gets a y of -120.
    element->Rect()->SetAnchoredPosition({0, -place.top});
    element->SetActive(true);
    return element;
}

std::shared_ptr<UIFriendItem> FriendRecycledList::RowAt(int index) const {
    const FriendListLayout::Element place = _layout.At(index);
    if (place.type == Divider) return nullptr;
    return (place.type == InstalledFriend ? _installed : _invitable).filtered[size_t(place.row)];
}

void FriendRecycledList::Bind(Object* element, int index) const {
    const std::shared_ptr<UIFriendItem> row = RowAt(index);
    if (!row) return;
    row->SetIndex(index);
    // Both friend templates must carry these two components.
    element->Get<BindingContext>()->SetDataInstance(row);
    element->Get<FriendRow>()->Show(row.get());
}

REGISTER(FriendRecycledList);
