#pragma once
#include <vector>
#include "base/math/vector.h"
#include "engine/draw/texture.h"

class Material;

// Pictures as they go to the screen: quads of 4 vertices each (lower left, lower right, upper left, upper
// right), in runs that share a texture and, where it has a shader of its own, a material.
struct Quads {
    struct Vertex {
        Vector2 position, source;
        Pixel color;  // multiplied with its alpha
        bool operator==(const Vertex&) const = default;
    };
    struct Run {
        const Texture* texture;
        size_t firstQuad;
        const Material* material = nullptr;
        bool operator==(const Run&) const = default;
    };
    std::vector<Vertex> vertices;
    std::vector<Vector2> second;  // a second place for each vertex, for shaders; may be left empty
    std::vector<Run> runs;

    Vertex* Add(const Texture* texture, size_t quads = 1, const Material* material = nullptr);
    void AddTriangle(const Texture* texture, const Vertex& a, const Vertex& b, const Vertex& c);
    void Clear();
    bool operator==(const Quads&) const = default;
};
