#pragma once
#include <string>
#include <string_view>
#include "base/math/vector.h"

class Texture;

// A picture out of an atlas. Sprites live until the program ends: hold them as plain pointers.
struct Sprite {
    std::string name;                  // without its folder
    std::string folder;                // "brick", "avatar"
    const Texture* texture = nullptr;  // none while headless
    Rect source;                       // share of the texture, from its upper left corner
    Vector2 size;                      // canvas units: 100 make a world unit
    Vector2 pivot{0.5f, 0.5f};         // from the lower left corner
    struct {
        float left = 0, bottom = 0, right = 0, top = 0;
    } border;  // of nine-slicing, canvas units

    static const Sprite* Find(std::string_view path);  // "brick/normal"; none when there is no such picture
    static const Sprite* StandIn();                    // takes the place of a missing picture, for all to see
    static const Sprite* From(const Texture* texture, float unitsPerPixel = 1);

    static void ReadAtlas(bool withPictures);  // content/art
};
