#pragma once
#include "engine/draw/sprite.h"
#include "engine/ui/graphic.h"

// Covering keeps the picture's shape and cuts off what is too much of it.
enum class ImageType { Sliced, Simple, Tiled, Filled, Covering };
enum class FillMethod { Horizontal, Vertical, Radial };
BOOST_DESCRIBE_ENUM(ImageType, Sliced, Simple, Tiled, Filled, Covering)
BOOST_DESCRIBE_ENUM(FillMethod, Horizontal, Vertical, Radial)

// A sprite over a rect; a plain area without one.
class Image : public Graphic {
public:
    const Sprite* sprite = nullptr;
    const Sprite* overrideSprite = nullptr;  // shown instead for a while
    ImageType type = ImageType::Sliced;      // one without borders is simply stretched
    bool preserveAspect = false;             // as large as fits into the rect

    // Of a filled one: how much is seen, from the left, the bottom, or clockwise from the top.
    float fillAmount = 1;
    FillMethod fillMethod = FillMethod::Horizontal;
    bool fillReversed = false;

    const Sprite* Shown() const { return overrideSprite ? overrideSprite : sprite; }
    // Spare from here on: no caller in the game yet.
    void SetNativeSize();

protected:
    void Populate(Quads& quads, Color color, const View& view) override;
    bool HasChanged(const View& view) override;

private:
    struct Look {
        const Sprite* sprite = nullptr;
        ImageType type{};
        bool preserveAspect = false, fillReversed = false;
        float fillAmount = 1;
        FillMethod fillMethod{};
        bool operator==(const Look&) const = default;
    } _look;

    BOOST_DESCRIBE_CLASS(Image, (Graphic),
                         (sprite, overrideSprite, type, preserveAspect, fillAmount, fillMethod, fillReversed),
                         (), ())
};
