#pragma once
#include "engine/draw/sprite.h"
#include "engine/objects/behaviour.h"

class Image;

// A kind of object as the board shows it: most bricks are a painted body, and some wear something over it.
struct LevelEditorSprite {
    const Sprite* body = nullptr;
    Color color;
    const Sprite* ornament = nullptr;

    BOOST_DESCRIBE_CLASS(LevelEditorSprite, (), (body, color, ornament), (), ())
};

// Shows one, in the palette, the grid and the import's preview.
class LevelEditorIcon : public Behaviour {
public:
    void Show(const LevelEditorSprite* sprite);  // none shows nothing

private:
    Ref<Image> _body, _ornament;

    BOOST_DESCRIBE_CLASS(LevelEditorIcon, (Behaviour), (), (), (_body, _ornament))
};
