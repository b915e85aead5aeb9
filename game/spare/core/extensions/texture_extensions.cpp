/*
 * Binds textures ahead of use, directly or by a material's parameter name.
 */
#include "spare/core/extensions/texture_extensions.h"
#include "base/log.h"
#include "engine/app/app.h"
#include "engine/draw/material.h"
#include "engine/draw/texture.h"

void LoadIntoGPU(const Texture* texture) {
    // Without a display nothing is bound, but the material form still reports its errors.
    if (texture && !App::IsHeadless()) texture->Bind();
}

void LoadTextureIntoGPU(const Material& material, std::string_view paramName) {
    // A null answer has two causes, and HasTexture tells an empty property from one that doesn't
    // exist.
    if (const Texture* texture = material.GetTexture(paramName))
        LoadIntoGPU(texture);
    else if (material.HasTexture(paramName))
        LogError("Material \"", material.name, "\" have texture property of name \"", paramName,
                 "\", but texture is null!");
    else
        LogError("Material \"", material.name, "\" doesn't have texture property of name \"", paramName,
                 "\"");
}
