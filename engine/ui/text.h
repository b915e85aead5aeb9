#pragma once
#include <string>
#include "engine/draw/sprite.h"
#include "engine/ui/graphic.h"
#include "engine/ui/layout.h"
#include "engine/ui/lettering.h"

enum class TextAlign { Left, Center, Right };
enum class TextHeight { Top, Middle, Bottom };
BOOST_DESCRIBE_ENUM(TextAlign, Left, Center, Right)
BOOST_DESCRIBE_ENUM(TextHeight, Top, Middle, Bottom)

// Lettering, on a canvas and in the world: sizes are canvas units, 100 of which make a world unit.
//
// On a canvas it stands in its rect. In the world it begins at its object, ends there or has its middle
// there; in height it always has its middle there.
//
// Tags change a part of it: <b>, <color=#ff8800>, <size=60> or <size=80%>, each up to its </b>, </color>,
// </size>; <link=name> up to </link>, and <br>. <sprite=0> is an icon from the asset "TextIcons". What others
// have written, such as a player's name, goes through Escape first.
class Text : public Graphic, public ILayoutElement {
public:
    std::string font = "bold";  // content/fonts
    float size = 48;
    TextAlign align = TextAlign::Center;
    float width = 0;    // breaks lines at this width; 0 never does. On a canvas the rect's width counts
    float outline = 0;  // thickness around the letters
    Color outlineColor{0, 0, 0, 1};
    Vector2 shadow;  // from the letters to their soft shadow; 0 for none
    float shadowBlur = 6;
    Color shadowColor{0, 0, 0, 0.4f};
    bool richText = true;  // off: tags are shown as they stand

    // On a canvas.
    TextHeight height = TextHeight::Middle;
    bool wraps = true;
    float minSize = 0;      // a text that is too large for its rect shrinks, down to this size; 0 never does
    bool ellipsis = false;  // what is too much even then is cut off, and the text ends in "…"
    Padding margins;

    Text() { raycastTarget = false; }

    const std::string& GetText() const { return _text; }
    void SetText(std::string text);
    static std::string Escape(std::string_view text);
    Event<> onLayoutChanged;  // another text stands there now

    // On a canvas: the width without any breaks, and the height at the present width.
    Vector2 PreferredSize() const override;
    std::string LinkAt(Vector2 screenPoint) const;  // its name; empty when there is none

protected:
    void Populate(Quads& quads, Color color, const View& view) override;
    bool HasChanged(const View& view) override;

private:
    std::string _text;
    mutable Lettering _lettering;

    BOOST_DESCRIBE_CLASS(Text, (Graphic),
                         (font, size, align, width, outline, outlineColor, shadow, shadowBlur, shadowColor,
                          richText, height, wraps, minSize, ellipsis, margins, GetText, SetText),
                         (), (_text))
};

// The icons that texts can show, by number.
class TextIcons : public Asset {
public:
    std::vector<const Sprite*> sprites;

    BOOST_DESCRIBE_CLASS(TextIcons, (Asset), (sprites), (), ())
};
