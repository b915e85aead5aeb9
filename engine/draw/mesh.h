#pragma once
#include <vector>
#include "engine/draw/quads.h"
#include "engine/scenes/asset.h"

struct Sprite;

// A shape of triangles, to be stretched over rects.
class Mesh : public Asset {
public:
    struct Vertex {
        Vector2 position, source;  // the source is a share of the picture, from its upper left corner
        Color color;
        Vector2 second;  // for shaders
        BOOST_DESCRIBE_CLASS(Vertex, (), (position, source, color, second), (), ())
    };
    std::vector<Vertex> vertices;
    std::vector<int> triangles;  // three vertices each

    static Mesh From(const Sprite& sprite);  // its outline, around its pivot
    Rect Bounds() const;

    // Over this rect, so that the bounds fill it.
    void AddTo(Quads& quads, const Texture* texture, Rect rect, Color color) const;

    BOOST_DESCRIBE_CLASS(Mesh, (Asset), (vertices, triangles), (), ())
};
