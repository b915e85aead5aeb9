#pragma once
#include <vector>
#include "base/describe.h"
#include "engine/objects/behaviour.h"

class RectTransform;

// Containers that place their children and grow with them: a screen adds one element per item. They place
// only what was added to them, and only its position: anchors and pivots are up to the scene. Anchor the
// containers themselves to fixed sizes.
using ContentObjects = std::vector<Ref<RectTransform>>;

// A column, filled from the top.
class GUIVerticalContent : public Behaviour {
public:
    float paddingTop = 0, paddingBottom = 0, spacing = 0;
    ContentObjects contentObjects;

    void AddObject(RectTransform* child);
    void RemoveObject(RectTransform* child);  // from the list; the object itself stays
    void RemoveObjectAt(int index);
    void Refresh();  // a column without any active child has no height

    bool HasObject(const RectTransform* child) const;
    float GetObjectPosition(const RectTransform* child) const;  // below the container's top

    RectTransform* RTransform() const;
    float Width() const;
    float Height() const;
    // Spare from here on: no caller in the game yet.
    void AddObjectAsFirst(RectTransform* child);
    void AddObjectAt(RectTransform* child, int index);
    float GetObjectNormalizedPosition(const RectTransform* child) const;  // as a share of its height
    void SetObjectAsLastSibling(RectTransform* child);                    // in the list, until a refresh
    // What the children in the hierarchy would take.
    float GetCurrentConcentSize(bool checkInactiveObjects) const;

private:
    void PlaceFrom(size_t index);

    BOOST_DESCRIBE_CLASS(GUIVerticalContent, (Behaviour), (paddingTop, paddingBottom, spacing, Refresh), (),
                         ())
};

// A row, filled from the right.
class GUIHorizontalContent : public Behaviour {
public:
    float paddingLeft = 0, paddingRight = 0, spacing = 0;
    ContentObjects contentObjects;

    void AddObject(RectTransform* child);
    void AddObjectAsFirst(RectTransform* child);
    void Refresh();
    float GetCurrentConcentSize(bool checkInactiveObjects) const;
    RectTransform* RTransform() const;

    BOOST_DESCRIBE_CLASS(GUIHorizontalContent, (Behaviour), (paddingLeft, paddingRight, spacing, Refresh), (),
                         ())
};

// Rows of equally wide cells, filled from the upper left.
class GUIGridContent : public Behaviour {
public:
    float paddingTop = 0, paddingBottom = 0, paddingLeft = 0, paddingRight = 0;
    float spacingVertical = 0;    // between columns
    float spacingHorizontal = 0;  // between rows
    float rowHeight = 0;
    int objectsInRow = 1;
    bool centersRows = false;  // one that isn't full stands in the middle
    ContentObjects contentObjects;

    void AddObject(RectTransform* child);
    void Refresh();
    RectTransform* RTransform() const;

private:
    void Place(size_t index);
    void FitHeight();

    BOOST_DESCRIBE_CLASS(GUIGridContent, (Behaviour),
                         (paddingTop, paddingBottom, paddingLeft, paddingRight, spacingVertical,
                          spacingHorizontal, rowHeight, objectsInRow, centersRows, Refresh),
                         (), ())
};

// A row of a fixed width that its children share, filled from the right.
class GUIContentRow : public Behaviour {
public:
    float paddingLeft = 0, paddingRight = 0, spacing = 0;
    int maxCount = 0;

    bool IsFull() const { return int(_contentObjects.size()) >= maxCount; }
    void AddObject(RectTransform* child);
    void Refresh();
    float Width() const;
    float Height() const;

private:
    ContentObjects _contentObjects;

    BOOST_DESCRIBE_CLASS(GUIContentRow, (Behaviour), (paddingLeft, paddingRight, spacing, maxCount, Refresh),
                         (), ())
};
