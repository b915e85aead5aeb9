#pragma once
#include <string>
#include "engine/draw/drawable.h"
#include "engine/ui/lettering.h"

enum class TextAlign { Left, Center, Right };
BOOST_DESCRIBE_ENUM(TextAlign, Left, Center, Right)

// Lettering, in the world and on a canvas: sizes are canvas units, 100 of which make a world unit. It begins
// at its object, ends there or has its middle there; in height it always has its middle there.
class Text : public Drawable {
public:
    std::string font = "bold";  // content/fonts
    float size = 48;
    TextAlign align = TextAlign::Center;
    float width = 0;    // breaks lines at this width; 0 never does
    float outline = 0;  // thickness around the letters
    Color outlineColor{0, 0, 0, 1};
    Vector2 shadow;  // from the letters to their soft shadow; 0 for none
    float shadowBlur = 6;
    Color shadowColor{0, 0, 0, 0.4f};

    const std::string& GetText() const { return _text; }
    void SetText(std::string text) { _text = std::move(text); }
    Vector2 PreferredSize() const;  // canvas units

    void Draw(Batch& batch) override;

private:
    std::string _text;
    mutable Lettering _lettering;

    BOOST_DESCRIBE_CLASS(Text, (Drawable),
                         (font, size, align, width, outline, outlineColor, shadow, shadowBlur, shadowColor),
                         (), (_text))
};
