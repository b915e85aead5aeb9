#pragma once
#include <string>

class Material;
struct View;

// Programs that colour pixels. One lies in content/shaders/<name>.glsl, is written in GLSL ES 3.00 and has
//
//     uniform sampler2D picture; // the sprite or texture that is drawn
//     in vec2 at;                // the place in it
//     in vec2 second;            // a second place, for graphics that fill it in
//     in vec4 tint;              // the colour, multiplied with its alpha
//     out vec4 color;            // so must this one be
//
// already declared. Its other uniforms are set by name from the material.
class Shaders {
public:
    static void Start();  // compiles the usual one
    static void Stop();
    // For the drawing that follows, with the material's values. None is the usual one, which also takes the
    // place of one that is missing or broken; that is logged.
    static void Use(const Material* material, const View& view);
};
