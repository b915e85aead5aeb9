/*
 * Gives UI objects their sizes and places their children in lines and grids. PlaceAll walks the
 * enabled groups from the innermost outwards to fit their sizes, then from the outermost inwards
 * to fit again and place. Both steps rest on PreferredSizeOf, which may ask a group, which in turn
 * asks its children, and so on down. Enabling and disabling keep the shared list of groups, sorted
 * when the hierarchy has changed; LayOutNow does the same work for one subtree without that list.
 */
#include "engine/ui/layout.h"
#include <algorithm>
#include <cmath>
#include "base/register.h"
#include "engine/objects/object.h"
#include "engine/objects/world.h"
#include "engine/ui/rect_transform.h"

namespace {
std::vector<LayoutGroup*> groups;  // parents before their children
uint32_t sortedFor = 0;

void Sort() {
    // The exchange stores the present version and returns the one before, so the sort is skipped
    // while they are equal. Groups on the same object keep their order, as the sort is stable.
    if (std::exchange(sortedFor, World::HierarchyVersion()) == World::HierarchyVersion()) return;
    std::stable_sort(groups.begin(), groups.end(), [](const LayoutGroup* a, const LayoutGroup* b) {
        return a->object->HierarchyPlace() < b->object->HierarchyPlace();
    });
}

// One axis of a vector, so that rows and columns share their code.
struct Axis {
    float Vector2::*part;
    float operator()(Vector2 v) const { return v.*part; }
};

// The reverse of Axis: At(5, 3, true) is {3, 5}.
Vector2 At(float along, float across, bool isVertical) {
    return isVertical ? Vector2{across, along} : Vector2{along, across};
}

// Puts a child's lower left corner to a place that counts from that of its parent. Its scale doesn't count:
// a button that grows under the finger stays where it is, and so do its neighbours.
void PutCorner(RectTransform* rect, Vector2 corner) {
    RectTransform* parent = rect->Parent();
    // An anchored position leads from the anchor to the pivot; between two anchors the point at
    // the pivot's share counts. For a corner at 10, a size of 100, pivot and anchors at 0.5 and a
    // parent of 400, it is 10 + 50 - 200 = -140.
    Vector2 anchor = rect->AnchorMin() + (rect->AnchorMax() - rect->AnchorMin()) * rect->Pivot();
    Vector2 at = corner + rect->Pivot() * rect->Size() - anchor * parent->Size();
    if (rect->AnchoredPosition() != at) rect->SetAnchoredPosition(at);
}

void SetSizeOnce(RectTransform* rect, Vector2 size) {
    if (rect->Size() != size) rect->SetSize(size);
}
}  // namespace

Vector2 PreferredSizeOf(RectTransform* rect) {
    // Below 0 means not known yet. LayoutElement is asked first, then the other behaviours, and
    // last the present size.
    Vector2 size{-1, -1}, least{0, 0};
    float widest = -1;
    for (Behaviour* behaviour : rect->object->Behaviours()) {
        if (!behaviour->IsEnabled()) continue;
        if (auto* element = dynamic_cast<LayoutElement*>(behaviour)) {
            if (element->preferredWidth >= 0) size.x = element->preferredWidth;
            if (element->preferredHeight >= 0) size.y = element->preferredHeight;
            least = {element->minWidth, element->minHeight};
            widest = element->maxWidth;
        }
    }
    // The first enabled one that answers settles it, and just for the axis that is still open.
    if (size.x < 0 || size.y < 0)
        for (Behaviour* behaviour : rect->object->Behaviours())
            if (auto* element = dynamic_cast<ILayoutElement*>(behaviour); element && behaviour->IsEnabled()) {
                Vector2 preferred = element->PreferredSize();
                if (size.x < 0) size.x = preferred.x;
                if (size.y < 0) size.y = preferred.y;
                break;
            }
    if (size.x < 0) size.x = rect->Width();
    if (size.y < 0) size.y = rect->Height();
    // The minimum is applied last and wins: a preferred 300 with a maximum of 200 and a minimum of
    // 250 gives 250.
    if (widest >= 0) size.x = std::min(size.x, widest);
    return {std::max(size.x, least.x), std::max(size.y, least.y)};
}

void LayoutGroup::OnEnable() {
    // The layout code uses object->Rect() without a check, so there has to be one.
    if (!object->Rect()) object->Add<RectTransform>();
    groups.push_back(this);
    // The group was put at the end, wherever it stands in the hierarchy; this makes the next
    // PlaceAll sort again.
    sortedFor = 0;
}

void LayoutGroup::OnDisable() { std::erase(groups, this); }

const std::vector<LayoutGroup::Item>& LayoutGroup::Items() const {
    // The list is refilled on each call, so a returned reference holds until the next call on the
    // same group. Asking children for their size meanwhile does no harm, as groups below have
    // lists of their own.
    _items.clear();
    for (Object* child : object->Children()) {
        if (!child->Rect() || !child->IsActiveSelf()) continue;
        const auto* element = child->Get<LayoutElement>();
        if (element && element->ignoreLayout) continue;
        _items.push_back({child->Rect(), element});
    }
    return _items;
}

void LayoutGroup::Fit() {
    if (!fitWidth && !fitHeight) return;
    RectTransform* rect = object->Rect();
    Vector2 size = rect->Size();
    if (fitWidth) {
        size.x = PreferredSizeOf(rect).x;
        SetSizeOnce(rect, size);  // a text's height depends on it
    }
    if (fitHeight) size.y = PreferredSizeOf(rect).y;
    SetSizeOnce(rect, size);
}

// Sizes grow from the inside out, places follow from the outside in. Where the width that a group is given
// changes the height of what is in it, the second round settles it.
void LayoutGroup::PlaceAll() {
    Sort();
    for (size_t i = groups.size(); i-- > 0;) groups[i]->Fit();
    for (size_t i = 0; i < groups.size(); ++i) {
        // By now the groups above have been placed and may have given this one another size, so it
        // is fitted anew before its children are placed.
        groups[i]->Fit();
        groups[i]->Place();
    }
}

void LayoutGroup::LayOutNow() {
    // It may be called before OnEnable has added the rect.
    if (!object->Rect()) object->Add<RectTransform>();
    std::vector<LayoutGroup*> below = FindAllInChildren<LayoutGroup>(true);
    // Relies on getting parents before their children, as PlaceAll does on its sort.
    for (size_t i = below.size(); i-- > 0;) below[i]->Fit();
    for (LayoutGroup* group : below) {
        group->Fit();
        group->Place();
    }
}

Vector2 LineLayout::PreferredSize() const {
    bool isVertical = IsVertical();
    Axis along{isVertical ? &Vector2::y : &Vector2::x}, across{isVertical ? &Vector2::x : &Vector2::y};
    float length = 0, thickness = 0;
    int count = 0;
    for (const Item& item : Items()) {
        Vector2 size = controlSize ? PreferredSizeOf(item.rect) : item.rect->Size();
        // A gap goes before each child but the first: three of 50 with a spacing of 10 make 170.
        length += along(size) + (count++ ? spacing : 0);
        // Stretched children have the thickness that Place gave them. Counting that would keep the
        // group from ever getting thinner, so their preferred one is asked.
        thickness = std::max(thickness, stretchAcross ? across(PreferredSizeOf(item.rect)) : across(size));
    }
    return At(length, thickness, isVertical) +
           Vector2{padding.left + padding.right, padding.bottom + padding.top};
}

void LineLayout::Place() {
    bool isVertical = IsVertical();
    Axis along{isVertical ? &Vector2::y : &Vector2::x}, across{isVertical ? &Vector2::x : &Vector2::y};
    Vector2 inner =
        object->Rect()->Size() - Vector2{padding.left + padding.right, padding.bottom + padding.top};
    const std::vector<Item>& items = Items();
    if (items.empty()) return;

    auto shareOf = [&](const Item& item) {
        // Without controlSize the children keep their size from the last pass, and a share added
        // to it would pile up from pass to pass.
        if (!controlSize || !item.element) return 0.f;
        return isVertical ? item.element->flexibleHeight : item.element->flexibleWidth;
    };
    float length = spacing * float(items.size() - 1), shares = 0;
    for (const Item& item : items) {
        Vector2 size = controlSize ? PreferredSizeOf(item.rect) : item.rect->Size();
        if (stretchAcross) size = At(along(size), across(inner), isVertical);
        SetSizeOnce(item.rect, size);
        length += along(size);
        shares += shareOf(item);
    }
    float rest = along(inner) - length;
    if (shares > 0 && rest > 0) {
        // A rest of 90 with shares of 1 and 2 gives 30 and 60 more.
        for (const Item& item : items)
            if (float share = shareOf(item); share > 0)
                item.rect->SetSize(item.rect->Size() + At(rest * share / shares, 0, isVertical));
        rest = 0;
    }

    // From the left, or from the top.
    bool fromEnd = isVertical != reversed;
    // Places count from below, so a column is built upwards and begins with its last child, unless
    // it is reversed.
    float start = isVertical ? padding.bottom : padding.left;
    float share = float(this->along) / 2;
    // A column that starts at the top has the rest beneath it: with 40 left over, Start puts the
    // pen 40 above the bottom padding. In a row it would begin at the left padding. A negative
    // rest lets the children run over.
    float pen = start + rest * (isVertical ? 1 - share : share);
    for (size_t i = 0; i < items.size(); ++i) {
        const Item& item = items[fromEnd ? items.size() - 1 - i : i];
        Vector2 size = item.rect->Size();
        float aside = (across(inner) - across(size)) * float(this->across) / 2;
        // In a row of 100 inside, a child of 60 with Start gets 100 - 60 - 0 = 40 below it and
        // touches the top.
        if (!isVertical) aside = across(inner) - across(size) - aside;  // the start is above
        aside += isVertical ? padding.left : padding.bottom;
        PutCorner(item.rect, At(pen, aside, isVertical));
        pen += along(size) + spacing;
    }
}

int GridLayout::Columns(int count) const {
    if (columns > 0) return columns;
    // The width follows from the columns here, so it can't decide their number: they all go into
    // one row.
    if (fitWidth) return std::max(count, 1);
    // One more gap is added because the last cell needs none: a width of 320 with cells of 100 and
    // gaps of 10 gives 330 / 110 = 3. The 0.01 below makes up for rounding.
    float room = object->Rect()->Width() - padding.left - padding.right + spacing.x;
    return std::max(1, int((room + 0.01f) / std::max(cellSize.x + spacing.x, 1.f)));
}

Vector2 GridLayout::PreferredSize() const {
    // Fewer children than columns take just the width they fill. At least 1, as it is a divisor
    // below.
    int count = int(Items().size()), across = std::min(Columns(count), std::max(count, 1));
    // Rounds up: 7 children in 3 columns need (7 + 2) / 3 = 3 rows.
    int rows = (count + across - 1) / across;
    auto span = [](int cells, float size, float gap) {
        return cells > 0 ? float(cells) * (size + gap) - gap : 0;
    };
    return {span(across, cellSize.x, spacing.x) + padding.left + padding.right,
            span(rows, cellSize.y, spacing.y) + padding.bottom + padding.top};
}

void GridLayout::Place() {
    const std::vector<Item>& items = Items();
    int across = Columns(int(items.size()));
    float top = object->Rect()->Height() - padding.top;
    for (int i = 0; i < int(items.size()); ++i) {
        SetSizeOnce(items[size_t(i)].rect, cellSize);
        // With 3 columns the child 4 stands in column 1 of row 1, both counted from 0; rows go
        // down from the top.
        Vector2 cell{float(i % across), float(i / across)};
        PutCorner(items[size_t(i)].rect, {padding.left + cell.x * (cellSize.x + spacing.x),
                                          top - cellSize.y - cell.y * (cellSize.y + spacing.y)});
    }
}

// Asks what else is on the object.
Vector2 SizeFitter::PreferredSize() const {
    // It leaves itself out, or it would ask itself without end.
    for (Behaviour* behaviour : object->Behaviours())
        if (auto* element = dynamic_cast<ILayoutElement*>(behaviour); element && element != this)
            return element->PreferredSize() +
                   Vector2{padding.left + padding.right, padding.bottom + padding.top};
    return object->Rect()->Size();
}

// Nothing to do for the children: its work is the size, which Fit sets where fitWidth or fitHeight
// asks for it.
void SizeFitter::Place() {}

REGISTER(LayoutElement);
REGISTER(LayoutGroup);
REGISTER(LineLayout);
REGISTER(HorizontalLayout);
REGISTER(VerticalLayout);
REGISTER(GridLayout);
REGISTER(SizeFitter);
