#pragma once
#include <array>

// Where the elements of a list of friends stand: first the friends, then those who could be invited, with a
// divider before every run of them. In canvas units, down from the list's top. Nothing is stored per element.
struct FriendListLayout {
    enum ItemType { InvitableFriend, InstalledFriend, Divider };
    struct Element {
        ItemType type;
        int row;  // among the rows of its type
        float top, bottom;
    };
    struct Range {
        int first, last;
    };

    int installed = 0, invitable = 0;
    int dividerInterval = 25;        // 0: only the first divider
    std::array<float, 3> heights{};  // by type
    float spacing = 0, paddingTop = 0, paddingBottom = 0;

    int Count() const {
        return installed + invitable + (dividerInterval ? invitable / dividerInterval : 0) + 1;
    }
    Element At(int index) const;
    float Height() const { return At(Count() - 1).bottom + spacing + paddingBottom; }
    Range Visible(float scrolled, float viewHeight) const;  // with one more below
};
