/*
 * Keeps a material's numbers as lists of floats and its textures as pointers, both by name, and
 * answers with a default where nothing was set. The globals are one map for the whole program,
 * apart from the values of a single material. A look copies both, so that two states can be
 * compared later.
 */
#include "engine/draw/material.h"
#include "base/register.h"
#include "engine/draw/texture.h"

namespace {
Material::Values globals;

const std::vector<float>* FindIn(const Material::Values& values, const std::string& name) {
    auto at = values.find(name);
    return at == values.end() ? nullptr : &at->second;
}
}  // namespace

std::unique_ptr<Material> Material::Copy() const { return std::make_unique<Material>(*this); }

const Texture* Material::GetTexture(std::string_view name) const {
    auto at = _textures.find(name);
    return at == _textures.end() ? nullptr : at->second;
}

const std::vector<float>* Material::FindValue(const std::string& name) const { return FindIn(_values, name); }

float Material::GetFloat(const std::string& name) const {
    const std::vector<float>* value = FindValue(name);
    return value && !value->empty() ? value->front() : 0;
}

// A shorter list changes just the first parts: {1, 0} sets red and green and leaves blue and alpha
// as in a new Color.
Color Material::GetColor(const std::string& name) const {
    Color color;
    float* parts[] = {&color.r, &color.g, &color.b, &color.a};
    if (const std::vector<float>* value = FindValue(name))
        for (size_t i = 0; i < value->size() && i < 4; ++i) *parts[i] = (*value)[i];
    return color;
}

void Material::SetGlobal(const std::string& name, std::array<float, 4> value) {
    globals[name].assign(value.begin(), value.end());
}
const std::vector<float>* Material::FindGlobal(const std::string& name) { return FindIn(globals, name); }

Material::Look Material::GetLook() const {
    Look look{shader, _keywords, _values, globals, {}};
    // A texture that was set to none is left out, so it gives the same look as a name that was
    // never set.
    for (const auto& [name, texture] : _textures)
        if (texture) look.textures[name] = texture->Version();
    return look;
}

REGISTER(Material);
