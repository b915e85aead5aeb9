/*
 * Bakes a colour grading into a small 3D texture and draws a camera's picture through a material
 * that looks colours up in it. ColorTable works out every entry on the CPU at the first request
 * and keeps the texture, so its fields must be set before that. FastLUTPostprocess hands the
 * texture and its settings to the material in Refresh, and OnRenderImage only draws with what is
 * there. A new table or setting therefore shows only after another Refresh.
 */
#include "ui/widgets/color_grading.h"
#include <algorithm>
#include <cmath>
#include "base/log.h"
#include "base/register.h"
#include "engine/app/time.h"

namespace {
constexpr int tableSize = 16;  // colours along each side
}

Color ColorTable::Graded(Color color) const {
    float brightness = 0.3f * color.r + 0.59f * color.g + 0.11f * color.b;
    // Saturation comes first, then contrast about the middle grey, then the way from dark to
    // light. With contrast 2, a value of 0.75 becomes 0.25 * 2 + 0.5 = 1 and lands on the lights'
    // colour.
    auto grade = [&](float value, float dark, float light) {
        value = Lerp(brightness, value, saturation);
        value = (value - 0.5f) * contrast + 0.5f;
        return std::clamp(Lerp(dark, light, value), 0.0f, 1.0f);
    };
    return {grade(color.r, shadows.r, lights.r), grade(color.g, shadows.g, lights.g),
            grade(color.b, shadows.b, lights.b), color.a};
}

const Texture* ColorTable::GetTexture() {
    if (_texture) return _texture;
    Texture* table = Texture::CreateTable(tableSize);
    auto pixel = table->Write().begin();
    // Divided by one less than the size, so that the steps 0 and 15 give exactly 0 and 1 and both
    // ends of the range are in the table.
    auto share = [](int step) { return float(step) / (tableSize - 1); };
    auto byte = [](float value) { return uint8_t(std::lround(value * 255)); };
    for (int blue = 0; blue < tableSize; ++blue)
        for (int green = 0; green < tableSize; ++green)
            for (int red = 0; red < tableSize; ++red) {
                Color graded = Graded({share(red), share(green), share(blue)});
                *pixel++ = {byte(graded.r), byte(graded.g), byte(graded.b), 255};
            }
    table->Upload();
    return _texture = table;
}

void FastLUTPostprocess::Awake() {
    if (lutMat) _material = lutMat->Copy();
}

void FastLUTPostprocess::OnEnable() {
    if (!Texture::CanUseTables()) {
        LogWarning("Device does not support 3D textures");
        SetEnabled(false);
        return;
    }
    if (!lutTexture) LogWarning("Missing lut texture");
    Refresh();
}

void FastLUTPostprocess::Refresh() {
    if (!lutTexture) return _material.reset();
    if (!_material) {
        _material = std::make_unique<Material>();
        _material->shader = lutShader;
    }
    _material->SetTexture("_LUTTex", lutTexture->GetTexture());
    _material->SetFloat("_LUTVisibility", lutVisibility);
    if (clampColorRangeTo01) _material->SetKeyword("HIGH_COLOR_RANGE", true);
}

void FastLUTPostprocess::OnRenderImage(const RenderTarget& source, RenderTarget* destination) {
    if (!_material) Refresh();
    ImageEffects::Copy(source, destination, _material.get());
}

void FastLUTPostprocess::SetLutVisibility(float visibility, float animTime) {
    // The old value is kept as the start of the fade.
    float before = std::exchange(lutVisibility, visibility);
    SetEnabled(visibility > 0);
    if (!IsEnabled()) return;
    if (!_material) Refresh();
    if (_material) StartRoutine(Fade(before, visibility, animTime));
}

Routine FastLUTPostprocess::Fade(float from, float to, float animTime) {
    for (float elapsed = 0; elapsed < animTime; elapsed += Time::Delta()) {
        if (_material) _material->SetFloat("_LUTVisibility", Lerp(from, to, elapsed / animTime));
        co_await NextFrame{};
    }
    // The loop stops short of the full share, and an animTime of 0 skips it, so the target is set
    // here.
    if (_material) _material->SetFloat("_LUTVisibility", to);
}

REGISTER(ColorTable);
REGISTER(FastLUTPostprocess);
