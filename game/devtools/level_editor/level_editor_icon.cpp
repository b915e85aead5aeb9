/*
 * Draws a LevelEditorSprite as a coloured body with an optional ornament, and disables the images
 * that have nothing to show.
 */
#include "devtools/level_editor/level_editor_icon.h"
#include "base/register.h"
#include "engine/ui/image.h"

void LevelEditorIcon::Show(const LevelEditorSprite* sprite) {
    _body->SetEnabled(sprite);
    _ornament->SetEnabled(sprite && sprite->ornament);
    if (!sprite) return;
    _body->sprite = sprite->body;
    _body->SetColor(sprite->color);
    _ornament->sprite = sprite->ornament;
}

REGISTER(LevelEditorIcon);
