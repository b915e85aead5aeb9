#pragma once
#include <vector>
#include "engine/draw/texture.h"
#include "engine/layers.h"
#include "engine/math/matrix.h"
#include "engine/math/vector.h"

class Material;
struct Sprite;

// What a camera sees: a rectangle in the world, perhaps turned.
struct View {
    Vector2 center;
    Vector2 right{1, 0};  // of the screen, in the world, of length 1
    Vector2 halfSize{5.4f, 9.6f};
    float pixel = 0.01f;  // world units
    LayerMask layers = everyLayer;

    Vector2 Up() const { return {-right.y, right.x}; }
};

// What is drawn through one camera: a list of quads, cut only where the texture changes. Additive light is a
// colour without alpha here, and so needs no cut.
class Batch {
public:
    struct Vertex {
        Vector2 position, source;
        Pixel color;  // multiplied with its alpha
    };
    struct Run {  // of quads with one texture
        const Texture* texture;
        size_t firstQuad;
    };

    void Begin(const View& view);
    const View& GetView() const { return _view; }
    bool Sees(Vector2 lowest, Vector2 highest) const {  // anything of this upright box?
        return highest.x >= _lowest.x && highest.y >= _lowest.y && lowest.x <= _highest.x &&
               lowest.y <= _highest.y;
    }

    // Room for quads, 4 vertices each: lower left, lower right, upper left, upper right.
    Vertex* Add(const Texture* texture, size_t quads = 1);

    // A picture over an area of a space; with `sliced` its borders keep their size.
    void AddSprite(const Sprite& sprite, const Matrix& space, Rect area, Color color,
                   const Material* material = nullptr, bool sliced = false);

    const std::vector<Vertex>& Vertices() const { return _vertices; }
    const std::vector<Run>& Runs() const { return _runs; }

private:
    View _view;
    Vector2 _lowest, _highest;  // corners of the upright box around the view
    std::vector<Vertex> _vertices;
    std::vector<Run> _runs;
};

Pixel PackColor(Color color, const Material* material = nullptr);
