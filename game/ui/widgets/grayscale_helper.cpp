/*
 * Switches a set of images between a grey and a normal material, and lets their button react only
 * while they aren't grey.
 */
#include "ui/widgets/grayscale_helper.h"
#include "base/register.h"
#include "engine/draw/material.h"
#include "engine/ui/image.h"
#include "ui/elements/pro_button.h"

void GrayscaleHelper::SetGrayscale(bool on) {
    for (const auto& image : _images) {
        image->material = on ? _grayscaleMaterial : _normalMaterial;
        if (_overrideColor) image->SetColor(on ? _grayscaleColor : Color{});
    }
    if (_button) _button->SetInteractable(!on);
}

REGISTER(GrayscaleHelper);
