#pragma once
#include <string_view>

class Material;
class Texture;

// Bring textures into the graphics memory before they are first seen, so that no frame waits for them.
void LoadIntoGPU(const Texture* texture);
void LoadTextureIntoGPU(const Material& material, std::string_view paramName);
