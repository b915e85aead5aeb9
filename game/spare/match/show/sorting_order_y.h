#pragma once
#include <vector>
#include "base/describe.h"
#include "engine/draw/sprite_renderer.h"
#include "engine/objects/behaviour.h"

// What stands lower on the screen is drawn in front.
class SortingOrderY : public Behaviour {
public:
    void LateUpdate() override;
    static int OrderOf(const Object* object);

private:
    Ref<SpriteRenderer> _spriteRenderer;
    std::vector<Ref<SpriteRenderer>> _secondarySpriteRenderers;  // just above it
    BOOST_DESCRIBE_CLASS(SortingOrderY, (Behaviour), (), (), (_spriteRenderer, _secondarySpriteRenderers))
};

// The same for pictures in several layers.
class SortingOrderYMultiple : public Behaviour {
public:
    struct SortingOrder {
        int _priority = 0;  // above the main picture
        std::vector<Ref<SpriteRenderer>> _spriteRenderers;
        BOOST_DESCRIBE_CLASS(SortingOrder, (), (_priority, _spriteRenderers), (), ())
    };
    void LateUpdate() override;

private:
    Ref<SpriteRenderer> _spriteRenderer;
    std::vector<SortingOrder> _sortingOrders;
    BOOST_DESCRIBE_CLASS(SortingOrderYMultiple, (Behaviour), (), (), (_spriteRenderer, _sortingOrders))
};
