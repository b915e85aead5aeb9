#pragma once
#include <climits>
#include <memory>
#include <string>
#include "engine/draw/mesh.h"
#include "engine/ui/image.h"

class Texture;

// The image of the game's screens: it can also show a texture, such as a downloaded picture, or nothing at
// all while it still takes pointers.
class ProImage : public Image {
public:
    enum class MeshMode {
        Default,     // as any image
        FromSprite,  // the picture's own outline, stretched: borders and filling don't count
        ForceMesh,   // `forceMesh`
    };
    // The second place that shaders get with each corner, for shades over the whole image.
    enum class SecondaryUvMode {
        None,
        ZeroOnMiddle,   // -1 and 1 at the edges
        ZeroOnLeftBot,  // 1 at the upper right
    };

    bool isEmptyImage = false;
    bool blockRendering = false;  // costs nothing, and isn't seen
    MeshMode meshMode = MeshMode::Default;
    Ref<Mesh> forceMesh;
    SecondaryUvMode secondaryUvMode = SecondaryUvMode::None;

    // Setting one of the two ends the other.
    const Sprite* GetSprite() const { return GetTexture() ? nullptr : sprite; }
    void SetSprite(const Sprite* newSprite);
    const Texture* GetTexture() const { return sprite && sprite == _ofTexture ? sprite->texture : nullptr; }
    void SetTexture(const Texture* texture);
    void SetTextureMaterial();  // a shader of its own finds the texture as "_MainTex"

    // A dynamically coloured image has a material of its own, which holds a second colour; its first one, the
    // scene's, stays. Only a shader of its own needs this: for all others the first colour is as good.
    bool dynamicColored = false;
    bool useClippingRect = false;  // its material can cut it off at a rectangle of the screen
    static constexpr const char* materialColorPropertyDefaultName = "_Color";
    std::string materialColorPropertyName = materialColorPropertyDefaultName;
    void SetDynamicMaterial();
    static inline int minCallsForDynamicColor = INT_MAX;  // one coloured so often becomes dynamic by itself
    // The second colour if there is one, else the first.
    Color DynamicColor() const { return dynamicColored ? _dynamicColor : GetColor(); }
    void SetDynamicColor(Color color);

    bool IsReadyToRender() const { return !blockRendering; }

    void Awake() override;
    void Draw(Batch& batch) override;
    // Spare from here on: no caller in the game yet.
    void TryToSetDynamicMaterial() {
        if (!dynamicColored) SetDynamicMaterial();
    }

protected:
    void Populate(Quads& quads, Color color, const View& view) override;
    bool HasChanged(const View& view) override;

private:
    const Sprite* _ofTexture = nullptr;  // the last texture, as what images draw
    std::unique_ptr<Material> _ownMaterial;
    Color _dynamicColor;
    int _colorCalls = 0;
    struct Look {
        MeshMode meshMode = MeshMode::Default;
        const Mesh* mesh = nullptr;
        SecondaryUvMode secondaryUvMode = SecondaryUvMode::None;
        bool operator==(const Look&) const = default;
    } _look;

    BOOST_DESCRIBE_NESTED_ENUM(MeshMode, Default, FromSprite, ForceMesh)
    BOOST_DESCRIBE_NESTED_ENUM(SecondaryUvMode, None, ZeroOnMiddle, ZeroOnLeftBot)
    BOOST_DESCRIBE_CLASS(ProImage, (Image),
                         (isEmptyImage, blockRendering, meshMode, forceMesh, secondaryUvMode, dynamicColored,
                          useClippingRect, materialColorPropertyName, GetSprite, SetSprite, DynamicColor,
                          SetDynamicColor),
                         (), ())
};
