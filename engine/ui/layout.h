#pragma once
#include <vector>
#include "base/describe.h"
#include "base/math/vector.h"
#include "engine/objects/behaviour.h"

class RectTransform;

// What knows how large it would like to be: texts, images, layout groups.
class ILayoutElement {
public:
    virtual ~ILayoutElement() = default;
    virtual Vector2 PreferredSize() const = 0;
};

// Says how large its object should be, against what the others on it say. Below 0 says nothing.
class LayoutElement : public Behaviour {
public:
    float minWidth = -1, minHeight = -1;
    float maxWidth = -1;  // a text that would be wider breaks its lines
    float preferredWidth = -1, preferredHeight = -1;
    float flexibleWidth = 0, flexibleHeight = 0;  // its share of what is left over
    bool ignoreLayout = false;                    // stands where it wants

    BOOST_DESCRIBE_CLASS(LayoutElement, (Behaviour),
                         (minWidth, minHeight, maxWidth, preferredWidth, preferredHeight, flexibleWidth,
                          flexibleHeight, ignoreLayout),
                         (), ())
};

struct Padding {
    float left = 0, bottom = 0, right = 0, top = 0;
    static constexpr bool isTuple = true;
    bool operator==(const Padding&) const = default;
};
BOOST_DESCRIBE_STRUCT(Padding, (), (left, bottom, right, top))

enum class Align { Start, Center, End };
BOOST_DESCRIBE_ENUM(Align, Start, Center, End)

// Places the active children of its object, once before each frame is drawn. LayOutNow does it at once.
class LayoutGroup : public Behaviour, public ILayoutElement {
public:
    Padding padding;
    bool fitWidth = false, fitHeight = false;  // makes the object as large as its content

    void LayOutNow();  // with the groups below it
    virtual void Place() = 0;
    static void PlaceAll();

    void OnEnable() override;
    void OnDisable() override;

protected:
    // The children that it places.
    struct Item {
        RectTransform* rect;
        const LayoutElement* element;  // none when it has none
    };
    const std::vector<Item>& Items() const;
    void Fit();

private:
    mutable std::vector<Item> _items;

    BOOST_DESCRIBE_CLASS(LayoutGroup, (Behaviour), (padding, fitWidth, fitHeight), (), ())
};

// Children in a line, as large as they prefer. One with a flexible size takes a share of the rest.
class LineLayout : public LayoutGroup {
public:
    float spacing = 0;
    Align along = Align::Start, across = Align::Center;
    bool stretchAcross = false;  // children as thick as the group
    bool reversed = false;
    bool controlSize = false;  // gives children their preferred size; otherwise they keep their own

    Vector2 PreferredSize() const override;
    void Place() override;

protected:
    virtual bool IsVertical() const = 0;

    BOOST_DESCRIBE_CLASS(LineLayout, (LayoutGroup),
                         (spacing, along, across, stretchAcross, reversed, controlSize), (), ())
};

class HorizontalLayout : public LineLayout {  // from the left
    bool IsVertical() const override { return false; }
    BOOST_DESCRIBE_CLASS(HorizontalLayout, (LineLayout), (), (), ())
};
class VerticalLayout : public LineLayout {  // from the top
    bool IsVertical() const override { return true; }
    BOOST_DESCRIBE_CLASS(VerticalLayout, (LineLayout), (), (), ())
};

// Cells of one size in rows, from the upper left.
class GridLayout : public LayoutGroup {
public:
    Vector2 cellSize{100, 100}, spacing;
    int columns = 0;  // 0: as many as fit

    Vector2 PreferredSize() const override;
    void Place() override;

private:
    int Columns(int count) const;
    BOOST_DESCRIBE_CLASS(GridLayout, (LayoutGroup), (cellSize, spacing, columns), (), ())
};

// Makes its object as large as it prefers: a text's frame follows its words.
class SizeFitter : public LayoutGroup {
public:
    Vector2 PreferredSize() const override;
    void Place() override;
    BOOST_DESCRIBE_CLASS(SizeFitter, (LayoutGroup), (), (), ())
};

// What the behaviours of an object prefer, or its present size when none does.
Vector2 PreferredSizeOf(RectTransform* rect);
