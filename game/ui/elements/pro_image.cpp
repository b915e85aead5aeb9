/*
 * Draws a sprite, a texture wrapped in a sprite, or a mesh, with a material of its own where a
 * texture or a second colour has to be stored in one. Texture and dynamic colour share
 * _ownMaterial, and `material` points to it while it is in use, so a material set from outside is
 * copied, not changed.
 */
#include "ui/elements/pro_image.h"
#include <algorithm>
#include "base/register.h"
#include "engine/ui/rect_transform.h"
#include "ui/framework/ui_global.h"

void ProImage::Awake() {
    if (dynamicColored && !isEmptyImage) SetDynamicMaterial();
}

void ProImage::SetSprite(const Sprite* newSprite) {
    // The texture material still holds the former picture, so it is dropped; one with another
    // shader stays.
    if (material && material->shader == UIGlobal::DefaultUITextureShader) material = nullptr;
    sprite = newSprite;
}

void ProImage::SetTexture(const Texture* texture) {
    bool isKnown = _ofTexture && _ofTexture->texture == texture;  // each one's sprite lives on
    if (texture && !isKnown) _ofTexture = Sprite::From(texture);
    sprite = texture ? _ofTexture : nullptr;
    SetTextureMaterial();
}

// The colours of the usual materials are for sprites.
void ProImage::SetTextureMaterial() {
    if (!material || material->shader == UIGlobal::DefaultUIShader ||
        material->shader == UIGlobal::DefaultUIClippingRectShader) {
        _ownMaterial = std::make_unique<Material>();
        _ownMaterial->shader = UIGlobal::DefaultUITextureShader;
    } else if (material != _ownMaterial.get()) {
        // Copied once: later calls find `material` to be the own one and only replace its texture.
        _ownMaterial = material->Copy();
    }
    material = _ownMaterial.get();
    _ownMaterial->SetTexture("_MainTex", GetTexture());
}

void ProImage::SetDynamicMaterial() {
    // Copied before _ownMaterial is replaced, since `material` may point to the very one which
    // that assignment frees.
    std::unique_ptr<Material> own = material ? material->Copy() : std::make_unique<Material>();
    if (!material)
        own->shader = useClippingRect ? UIGlobal::DefaultUIClippingRectShader : UIGlobal::DefaultUIShader;
    _ownMaterial = std::move(own);
    material = _ownMaterial.get();
    _dynamicColor = material->GetColor(materialColorPropertyName);
    dynamicColored = true;
}

void ProImage::SetDynamicColor(Color color) {
    // With a minimum of 3, the first two calls set the first colour and the third makes the image
    // dynamic.
    if (!dynamicColored && ++_colorCalls < minCallsForDynamicColor) return SetColor(color);
    // Also renews the copy when `material` was dropped or exchanged since.
    if (!dynamicColored || !material || material != _ownMaterial.get()) SetDynamicMaterial();
    _dynamicColor = color;
    _ownMaterial->SetColor(materialColorPropertyName, color);
}

void ProImage::Draw(Batch& batch) {
    if (IsReadyToRender() && !isEmptyImage) Image::Draw(batch);
}

bool ProImage::HasChanged(const View& view) {
    Look look{meshMode, forceMesh, secondaryUvMode};
    bool isNew = look != _look;
    _look = look;
    // The base is asked first, so that a new look here never skips its check.
    return Image::HasChanged(view) || isNew;
}

void ProImage::Populate(Quads& quads, Color color, const View& view) {
    const Sprite* shown = Shown();
    // A mode whose mesh or sprite is missing falls through to the usual image.
    if (meshMode == MeshMode::ForceMesh && forceMesh)
        forceMesh->AddTo(quads, shown ? shown->texture : nullptr, GetRectTransform()->GetRect(), color);
    else if (meshMode == MeshMode::FromSprite && shown)
        Mesh::From(*shown).AddTo(quads, shown->texture, GetRectTransform()->GetRect(), color);
    else
        Image::Populate(quads, color, view);
    if (secondaryUvMode == SecondaryUvMode::None || quads.vertices.empty()) return;
    Vector2 low = quads.vertices[0].position, high = low;
    for (const Quads::Vertex& vertex : quads.vertices) {
        low = {std::min(low.x, vertex.position.x), std::min(low.y, vertex.position.y)};
        high = {std::max(high.x, vertex.position.x), std::max(high.y, vertex.position.y)};
    }
    quads.second.clear();
    for (const Quads::Vertex& vertex : quads.vertices) {
        // Measured within the box around all corners: between 10 and 110, a corner at 60 gets 0.5,
        // which ZeroOnMiddle turns into 0.
        Vector2 share{(vertex.position.x - low.x) / (high.x - low.x),
                      (vertex.position.y - low.y) / (high.y - low.y)};
        if (secondaryUvMode == SecondaryUvMode::ZeroOnMiddle) share = share * 2 - Vector2{1, 1};
        quads.second.push_back(share);
    }
}

REGISTER(ProImage);
