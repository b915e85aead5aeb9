#pragma once
#include <vector>
#include "engine/draw/drawable.h"

// Draws everything on its object and below as one: its own layer and order decide what is behind and before
// it, those of the members only their order among themselves. Add and remove it at any time.
class SortingGroup : public Drawable {
public:
    void Draw(Batch& batch) override;
    virtual bool StandsAlone() const { return false; }  // never a member of another group

protected:
    friend class DrawOrder;
    std::vector<Drawable*> _members;  // back to front, as of this frame

    BOOST_DESCRIBE_CLASS(SortingGroup, (Drawable), (), (), ())
};
