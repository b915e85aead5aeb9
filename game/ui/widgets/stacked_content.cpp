/*
 * Places rects in a column, a row, a grid or a row of equal cells. Each container keeps a list
 * whose order is the order of the layout, drops destroyed entries before it places anything, and
 * sums sizes and spacings into positions. All but GUIContentRow then fit their own size to the
 * content. Nothing is watched: after a child changes its size, Refresh has to be called. The
 * children are only moved here, never given another parent.
 */
#include "ui/widgets/stacked_content.h"
#include <algorithm>
#include "base/log.h"
#include "base/register.h"
#include "engine/objects/object.h"
#include "engine/ui/rect_transform.h"

namespace {
// Screens clear their children themselves, and fill the container again. True when others must close up.
bool DropDestroyed(ContentObjects& objects) {
    return std::erase_if(objects, [](const Ref<RectTransform>& object) { return !object; }) > 0;
}

// Gives the end for a child that isn't listed. RemoveObject turns that into an index equal to the
// count, which RemoveObjectAt refuses.
auto Find(const ContentObjects& objects, const RectTransform* child) {
    return std::find_if(objects.begin(), objects.end(), [&](auto& object) { return object == child; });
}

void SetWidth(RectTransform* container, float width) {
    container->SetSizeDelta({width, container->SizeDelta().y});
}
void SetHeight(RectTransform* container, float height) {
    container->SetSizeDelta({container->SizeDelta().x, height});
}
}  // namespace

RectTransform* GUIVerticalContent::RTransform() const { return object->Rect(); }
float GUIVerticalContent::Width() const { return RTransform()->Width(); }
float GUIVerticalContent::Height() const { return RTransform()->Height(); }

void GUIVerticalContent::AddObject(RectTransform* child) {
    // The others have to close up first, since the new offset counts only those that are left.
    if (DropDestroyed(contentObjects)) PlaceFrom(0);
    float offset = paddingTop;
    for (const auto& other : contentObjects) offset += other->Height() + spacing;
    // Downwards is negative. With a top padding of 10, a spacing of 5 and two children of 100, the
    // third goes to -220.
    child->SetAnchoredPosition({0, -offset});
    contentObjects.push_back(child);
    SetHeight(RTransform(), offset + child->Height() + paddingBottom);
}

void GUIVerticalContent::RemoveObject(RectTransform* child) {
    RemoveObjectAt(int(Find(contentObjects, child) - contentObjects.begin()));
}

void GUIVerticalContent::RemoveObjectAt(int index) {
    if (index < 0 || index >= int(contentObjects.size())) {
        LogError("Cant find given object to remove.");
        return;
    }
    contentObjects.erase(contentObjects.begin() + index);
    PlaceFrom(size_t(index));
}

// Unlike AddObject it leaves a spacing below the last one, too.
void GUIVerticalContent::PlaceFrom(size_t index) {
    // The index was meant for the list before the drop, so everything is placed anew.
    if (DropDestroyed(contentObjects)) index = 0;
    float offset = paddingTop;
    // Runs from the first child even when only later ones move, because the offset needs all
    // heights before them.
    for (size_t i = 0; i < contentObjects.size(); ++i) {
        if (i >= index) contentObjects[i]->SetAnchoredPosition({0, -offset});
        offset += contentObjects[i]->Height() + spacing;
    }
    SetHeight(RTransform(), offset + paddingBottom);
}

void GUIVerticalContent::Refresh() {
    DropDestroyed(contentObjects);
    // With no active child the container shrinks to 0, without its paddings. As soon as one is
    // active, the inactive ones keep their room as well.
    if (std::any_of(contentObjects.begin(), contentObjects.end(),
                    [](auto& child) { return child->object->IsActive(); }))
        PlaceFrom(0);
    else
        SetHeight(RTransform(), 0);
}

bool GUIVerticalContent::HasObject(const RectTransform* child) const {
    return Find(contentObjects, child) != contentObjects.end();
}

float GUIVerticalContent::GetObjectPosition(const RectTransform* child) const {
    // The distance below the top, hence the changed sign.
    if (HasObject(child)) return -child->AnchoredPosition().y;
    LogError("Content doesnt contains this rect transform.");
    return 0;
}

void GUIVerticalContent::AddObjectAsFirst(RectTransform* child) {
    if (DropDestroyed(contentObjects)) PlaceFrom(0);
    float added = child->Height() + spacing;
    // Everyone moves down by the same amount, so no sum over the list is needed, and the container
    // grows by just as much.
    for (const auto& other : contentObjects)
        other->SetAnchoredPosition(other->AnchoredPosition() - Vector2{0, added});
    child->SetAnchoredPosition({0, -paddingTop});
    contentObjects.insert(contentObjects.begin(), child);
    SetHeight(RTransform(), RTransform()->SizeDelta().y + added);
}

void GUIVerticalContent::AddObjectAt(RectTransform* child, int index) {
    if (DropDestroyed(contentObjects)) PlaceFrom(0);
    // An index below 0 puts the child first, one beyond the end puts it last.
    index = std::clamp(index, 0, int(contentObjects.size()));
    contentObjects.insert(contentObjects.begin() + index, child);
    PlaceFrom(size_t(index));
}

float GUIVerticalContent::GetObjectNormalizedPosition(const RectTransform* child) const {
    if (HasObject(child)) return -child->AnchoredPosition().y / Height();
    LogError("Content doesnt contains this rect transform.");
    // Not 0, which could be a real position at the very top.
    return -1;
}

void GUIVerticalContent::SetObjectAsLastSibling(RectTransform* child) {
    auto at = Find(contentObjects, child);
    if (at == contentObjects.end()) {
        LogError("List doesnt contains this rect transform.");
        return;
    }
    // Changes only the order in the list. The rects stay where they are until the next placing,
    // such as Refresh.
    contentObjects.erase(at);
    contentObjects.push_back(child);
}

float GUIVerticalContent::GetCurrentConcentSize(bool checkInactiveObjects) const {
    float size = paddingTop + paddingBottom;
    // Goes through the object's children in the scene, not through the list, and changes nothing.
    // Each child counts with a spacing: two of 100 with a spacing of 5 and paddings of 10 give
    // 230.
    for (const Object* child : object->Children())
        if (child->Rect() && (checkInactiveObjects || child->IsActiveSelf()))
            size += child->Rect()->Height() + spacing;
    return size;
}

RectTransform* GUIHorizontalContent::RTransform() const { return object->Rect(); }

void GUIHorizontalContent::AddObject(RectTransform* child) {
    if (DropDestroyed(contentObjects)) Refresh();
    float offset = paddingLeft;
    for (const auto& other : contentObjects) offset += other->Width() + spacing;
    // The row runs towards negative x, and paddingLeft comes before its first child. With a
    // padding of 10, a width of 50 and a spacing of 5, the second child goes to -65.
    child->SetAnchoredPosition({-offset, 0});
    contentObjects.push_back(child);
    SetWidth(RTransform(), offset + child->Width() + paddingRight);
}

void GUIHorizontalContent::AddObjectAsFirst(RectTransform* child) {
    if (DropDestroyed(contentObjects)) Refresh();
    float added = child->Width() + spacing;
    for (const auto& other : contentObjects)
        other->SetAnchoredPosition(other->AnchoredPosition() - Vector2{added, 0});
    child->SetAnchoredPosition({-paddingLeft, 0});
    contentObjects.insert(contentObjects.begin(), child);
    SetWidth(RTransform(), RTransform()->SizeDelta().x + added);
}

// Inactive children keep their room, and the container never shrinks to 0 for them as the vertical
// one does. A spacing stays behind the last child, unlike after AddObject.
void GUIHorizontalContent::Refresh() {
    DropDestroyed(contentObjects);
    float offset = paddingLeft;
    for (const auto& child : contentObjects) {
        child->SetAnchoredPosition({-offset, 0});
        offset += child->Width() + spacing;
    }
    SetWidth(RTransform(), offset + paddingRight);
}

float GUIHorizontalContent::GetCurrentConcentSize(bool checkInactiveObjects) const {
    float size = paddingLeft + paddingRight;
    for (const Object* child : object->Children())
        if (child->Rect() && (checkInactiveObjects || child->IsActiveSelf()))
            size += child->Rect()->Width() + spacing;
    return size;
}

RectTransform* GUIGridContent::RTransform() const { return object->Rect(); }

void GUIGridContent::AddObject(RectTransform* child) {
    // The drop stands first so that it runs in either case. In centred rows a new child moves its
    // neighbours, so all are placed again.
    bool othersMove = DropDestroyed(contentObjects) || centersRows;
    contentObjects.push_back(child);
    if (othersMove) return Refresh();
    Place(contentObjects.size() - 1);
    FitHeight();
}

void GUIGridContent::Refresh() {
    DropDestroyed(contentObjects);
    for (size_t i = 0; i < contentObjects.size(); ++i) Place(i);
    FitHeight();
}

void GUIGridContent::Place(size_t index) {
    int columns = std::max(objectsInRow, 1);
    float cellWidth = (RTransform()->Width() - paddingLeft - paddingRight) / float(columns);
    auto column = float(int(index) % columns), row = float(int(index) / columns);
    // Moves an unfilled last row by half its free cells. With 4 columns and 6 objects the second
    // row has 2 free, so its children start at column 1; for full rows the difference isn't
    // positive and nothing moves.
    if (centersRows) column += std::max((row + 1) * float(columns) - float(contentObjects.size()), 0.f) / 2;
    // Mind the names: spacingVertical lies between columns, spacingHorizontal between rows.
    contentObjects[index]->SetAnchoredPosition({paddingLeft + (cellWidth + spacingVertical) * column,
                                                -(paddingTop + (rowHeight + spacingHorizontal) * row)});
}

void GUIGridContent::FitHeight() {
    int columns = std::max(objectsInRow, 1);
    // Rounded up: 7 objects in 3 columns need (7 + 2) / 3 = 3 rows.
    auto rows = float((int(contentObjects.size()) + columns - 1) / columns);
    SetHeight(RTransform(), paddingTop + rowHeight * rows + spacingHorizontal * (rows - 1) + paddingBottom);
}

float GUIContentRow::Width() const { return object->Rect()->Width(); }
float GUIContentRow::Height() const { return object->Rect()->Height(); }

void GUIContentRow::AddObject(RectTransform* child) {
    // Before the check, so that destroyed children don't count towards a full row.
    DropDestroyed(_contentObjects);
    if (IsFull()) {
        LogError("Cant add more objects to row.");
        return;
    }
    _contentObjects.push_back(child);
    Refresh();
}

void GUIContentRow::Refresh() {
    DropDestroyed(_contentObjects);
    auto count = float(_contentObjects.size());
    // A width of 340 with paddings of 10, a spacing of 10 and 3 children gives cells of 100, and
    // positions of -110, -220 and -330. Without children this divides by zero, but the loop that
    // would use the result doesn't run.
    float cellWidth = (Width() - paddingLeft - paddingRight - spacing * (count - 1)) / count;
    float right = paddingLeft + cellWidth;
    for (const auto& child : _contentObjects) {
        child->SetAnchoredPosition({-right, 0});
        right += spacing + cellWidth;
    }
}

REGISTER(GUIVerticalContent);
REGISTER(GUIHorizontalContent);
REGISTER(GUIGridContent);
REGISTER(GUIContentRow);
