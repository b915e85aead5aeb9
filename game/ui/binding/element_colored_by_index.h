/*
 * Derives a row's background from its position: setting the index stores it, then announces the
 * resulting color to whatever is bound to the row.
 */
#pragma once
#include "base/math/vector.h"
#include "ui/binding/observable_object.h"

class IElementColoredByIndex {
public:
    virtual int Index() const = 0;
    virtual void SetIndex(int index) = 0;

protected:
    ~IElementColoredByIndex() = default;
};

// A row of a list whose rows have two backgrounds in turn.
class ElementColoredByIndex : public ObservableObject, public IElementColoredByIndex {
public:
    Color EvenColor{129 / 255.f, 137 / 255.f, 241 / 255.f, 1};
    Color OddColor{108 / 255.f, 116 / 255.f, 222 / 255.f, 1};

    int Index() const override { return _index; }
    void SetIndex(int index) override {
        _index = index;
        NotifyProperty("BackgroundColor", BackgroundColor());
    }
    // 0 and 2 give EvenColor, 1 gives OddColor; -1 gives OddColor too, as its remainder is -1 and
    // not zero.
    Color BackgroundColor() const { return _index % 2 ? OddColor : EvenColor; }

private:
    int _index = 0;

    BOOST_DESCRIBE_CLASS(ElementColoredByIndex, (ObservableObject),
                         (EvenColor, OddColor, Index, SetIndex, BackgroundColor), (), ())
};
