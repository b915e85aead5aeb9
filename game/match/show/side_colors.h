#pragma once
#include <vector>
#include "engine/draw/sprite_renderer.h"
#include "match/player_type.h"

class GameplayController;

// Paints what belongs to a side: blue for the player of this device, wherever he sits, and red for the other.
class SideColors : public Behaviour {
public:
    struct Picture {
        Ref<SpriteRenderer> renderer;
        const Sprite *blue = nullptr, *red = nullptr;
        BOOST_DESCRIBE_CLASS(Picture, (), (renderer, blue, red), (), ())
    };

    void Awake() override;

private:
    PlayerType _side = PlayerType::None;  // none: that of the player whose part it is
    std::vector<Picture> _pictures;
    std::vector<Ref<Drawable>> _tinted;  // they keep their opacity

    void Paint(GameplayController* controller);

    BOOST_DESCRIBE_CLASS(SideColors, (Behaviour), (), (), (_side, _pictures, _tinted))
};
