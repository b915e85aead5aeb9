/*
 * Leaves measuring, drawing and link lookup to one Lettering, which is handed this text with each
 * call, and adds what belongs to the canvas: the rect and the margins around the letters.
 */
#include "engine/ui/text.h"
#include "base/register.h"
#include "engine/objects/object.h"
#include "engine/ui/rect_transform.h"

void Text::SetText(std::string text) {
    if (text == _text) return;
    _text = std::move(text);
    onLayoutChanged();
}

std::string Text::Escape(std::string_view text) {
    std::string escaped;
    // Only "<" is replaced, since a tag cannot begin without it: "a<b>" becomes "a<lt>b>".
    for (char letter : text) letter == '<' ? escaped += "<lt>" : escaped += letter;
    return escaped;
}

Vector2 Text::PreferredSize() const {
    Vector2 size = _lettering.Measure(*this);
    // Without a rect the margins do not count.
    if (!object->Rect()) return size;
    return {_lettering.NaturalWidth(*this) + margins.left + margins.right,
            size.y + margins.bottom + margins.top};
}

std::string Text::LinkAt(Vector2 screenPoint) const {
    Vector2 local;
    if (!object->Rect() || !object->Rect()->ScreenToLocal(screenPoint, local)) return {};
    return _lettering.LinkAt(*this, local);
}

bool Text::HasChanged(const View& view) { return _lettering.HasChanged(*this, view); }

void Text::Populate(Quads& quads, Color color, const View& view) {
    _lettering.Populate(*this, quads, color, view);
}

REGISTER(Text);
REGISTER(TextIcons);
