/*
 * Works out each position from the index alone, and finds the visible range by binary search over
 * the indices.
 */
#include "screens/community/friend_list_layout.h"
#include <algorithm>
#include <ranges>

// With 2 friends, 30 to invite and an interval of 25, a run is 26 long. Index 28 has a rest of 26,
// so 1 divider and 25 invitable rows stand above it, and it is itself the divider of row 1.
// Rounding up counts a run's divider from the run's first row on.
FriendListLayout::Element FriendListLayout::At(int index) const {
    int friendsAbove = std::min(index, installed), rest = index - friendsAbove;
    int run = dividerInterval ? dividerInterval + 1 : invitable + 1;  // with its divider
    int dividersAbove = (rest + run - 1) / run, invitableAbove = rest - dividersAbove;
    float top = paddingTop + float(index) * spacing + float(friendsAbove) * heights[InstalledFriend] +
                float(dividersAbove) * heights[Divider] + float(invitableAbove) * heights[InvitableFriend];

    if (index < installed) return {InstalledFriend, index, top, top + heights[InstalledFriend]};
    if (rest % run == 0) return {Divider, dividersAbove, top, top + heights[Divider]};
    return {InvitableFriend, invitableAbove, top, top + heights[InvitableFriend]};
}

FriendListLayout::Range FriendListLayout::Visible(float scrolled, float viewHeight) const {
    // Tops and bottoms must grow with the index, or the search would miss the border.
    auto firstWhere = [all = std::views::iota(0, Count() - 1)](auto isSo) {  // or the last element
        return int(std::ranges::partition_point(all, [&](int index) { return !isSo(index); }) - all.begin());
    };
    return {firstWhere([&](int index) { return At(index).bottom > scrolled; }),
            firstWhere([&](int index) { return At(index).top > scrolled + viewHeight; })};
}
