#include "ui/elements/pro_image.h"
#include "engine/register.h"

void ProImage::SetSprite(const Sprite* newSprite) {
    _texture = nullptr;
    sprite = newSprite;
}

void ProImage::SetTexture(const Texture* texture) {
    if (texture == _texture) return;  // each texture's sprite lives on
    _texture = texture;
    sprite = texture ? Sprite::From(texture) : nullptr;
}

void ProImage::SetDynamicColor(Color color) {
    if (dynamicColored)
        _dynamicColor = color;
    else
        SetColor(color);
}

bool ProImage::HasChanged(const View& view) {
    Look look{isEmptyImage, dynamicColored ? _dynamicColor : Color{}};
    bool isNew = look != _drawn;
    _drawn = look;
    return Image::HasChanged(view) || isNew;
}

void ProImage::Populate(Quads& quads, Color color, const View& view) {
    if (!isEmptyImage) Image::Populate(quads, color * _drawn.color, view);
}

REGISTER(ProImage);
