#pragma once
#include "engine/ui/image.h"

class Texture;

// The image of the game's screens: it can also show a texture, such as a downloaded picture, or nothing at
// all while it still takes pointers.
class ProImage : public Image {
public:
    bool isEmptyImage = false;

    // Setting one of the two ends the other.
    const Sprite* GetSprite() const { return sprite; }
    void SetSprite(const Sprite* newSprite);
    const Texture* GetTexture() const { return _texture; }
    void SetTexture(const Texture* texture);

    // A dynamically coloured image has a second colour that its own is multiplied with. Screens colour it
    // with these, and the colour that the scene gave it stays.
    bool dynamicColored = false;
    Color DynamicColor() const { return dynamicColored ? _dynamicColor : GetColor(); }
    void SetDynamicColor(Color color);

protected:
    void Populate(Quads& quads, Color color, const View& view) override;
    bool HasChanged(const View& view) override;

private:
    struct Look {
        bool isEmpty = false;
        Color color;
        bool operator==(const Look&) const = default;
    };
    const Texture* _texture = nullptr;
    Color _dynamicColor;
    Look _drawn;

    BOOST_DESCRIBE_CLASS(ProImage, (Image),
                         (isEmptyImage, dynamicColored, GetSprite, SetSprite, DynamicColor, SetDynamicColor),
                         (), ())
};
