#pragma once
#include <memory>
#include <string>
#include "engine/draw/image_effect.h"
#include "engine/draw/material.h"
#include "engine/objects/behaviour.h"
#include "engine/scenes/asset.h"

// Gives every colour another one. Brightness leads from the shadows' colour to that of the lights.
class ColorTable : public Asset {
public:
    Color shadows{0, 0, 0, 1}, lights{1, 1, 1, 1};
    float saturation = 1;
    float contrast = 1;

    const Texture* GetTexture();  // made at the first use
    Color Graded(Color color) const;

private:
    const Texture* _texture = nullptr;

    BOOST_DESCRIBE_CLASS(ColorTable, (Asset), (shadows, lights, saturation, contrast), (), ())
};

// Grades the whole picture of its camera.
class FastLUTPostprocess : public Behaviour, public IImageEffect {
public:
    Ref<ColorTable> lutTexture;
    bool clampColorRangeTo01 = false;
    float lutVisibility = 1;            // 0 to 1
    std::string lutShader = "Grading";  // for a material of its own, when the scene sets none
    Ref<Material> lutMat;

    void SetLutVisibility(float visibility, float animTime);  // seconds; 0 switches it off at once
    void Refresh();
    const Material* GetMaterial() const { return _material.get(); }  // none without a table

    void Awake() override;
    void OnEnable() override;
    void OnRenderImage(const RenderTarget& source, RenderTarget* destination) override;

private:
    std::unique_ptr<Material> _material;

    Routine Fade(float from, float to, float animTime);

    BOOST_DESCRIBE_CLASS(FastLUTPostprocess, (Behaviour),
                         (lutTexture, clampColorRangeTo01, lutVisibility, lutShader, lutMat, SetLutVisibility,
                          Refresh),
                         (), ())
};
