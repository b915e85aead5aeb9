/*
 * Gives an image its own copy of its material, so that the shader number changes for this image
 * alone, and writes it when the flag or the value comes.
 */
#include "spare/ui/binding/material_binder.h"
#include "base/log.h"
#include "base/register.h"
#include "engine/ui/image.h"

void MaterialBinder::Init() {
    auto* image = Get<Image>();
    if (!image || !image->material)
        return LogError(PlaceInScene(*this), "MaterialBinder needs an image with a material");
    _material = image->material->Copy();
    image->material = _material.get();
    _value = _default = _material->GetFloat(propertyName);
    FlagBinding.Show<bool>([this](bool flag) {
        _flag = flag;
        Apply();
    });
    ValueBinding.Show<float>([this](float value) {
        _value = value;
        Apply();
    });
}

void MaterialBinder::Apply() {
    // With flagDependent, a value that comes before the first flag is kept in _value but not yet
    // written.
    if (flagDependent && !_flag) return;
    _material->SetFloat(propertyName, !flagDependent || *_flag ? _value : _default);
}

REGISTER(MaterialBinder);
