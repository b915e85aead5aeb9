#pragma once
#include "engine/ui/graphic.h"

class Texture;

// Any texture over a rect: a picture that was written or loaded by the game.
class RawImage : public Graphic {
public:
    const Texture* texture = nullptr;
    Rect source{0, 0, 1, 1};  // share of the texture, from its upper left corner
    void SetNativeSize();

protected:
    void Populate(Quads& quads, Color color, const View& view) override;
    bool HasChanged(const View& view) override;

private:
    const Texture* _drawnTexture = nullptr;
    Rect _drawnSource;

    BOOST_DESCRIBE_CLASS(RawImage, (Graphic), (source), (), ())
};
