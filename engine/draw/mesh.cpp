/*
 * Turns a sprite into two triangles, and the triangles of a mesh into quads. AddTo measures the
 * mesh, maps its bounds onto the target rect and passes on one triangle after another, along with
 * the second places that run beside the quads' vertices.
 */
#include "engine/draw/mesh.h"
#include <algorithm>
#include "base/register.h"
#include "engine/draw/batch.h"
#include "engine/draw/sprite.h"

Mesh Mesh::From(const Sprite& sprite) {
    Mesh mesh;
    const Rect& source = sprite.source;
    for (int i = 0; i < 4; ++i) {
        // The corners come as lower left, lower right, upper left, upper right. The source counts
        // from the top, so the lower two, with share.y 0, take source.y + source.height.
        Vector2 share{float(i % 2), float(i / 2)};
        mesh.vertices.push_back(
            {(share - sprite.pivot) * sprite.size,
             {source.x + source.width * share.x, source.y + source.height * (1 - share.y)},
             {},
             share});
    }
    mesh.triangles = {0, 1, 2, 2, 1, 3};
    return mesh;
}

Rect Mesh::Bounds() const {
    if (vertices.empty()) return {};
    Vector2 low = vertices[0].position, high = low;
    for (const Vertex& vertex : vertices) {
        low = {std::min(low.x, vertex.position.x), std::min(low.y, vertex.position.y)};
        high = {std::max(high.x, vertex.position.x), std::max(high.y, vertex.position.y)};
    }
    return {low.x, low.y, high.x - low.x, high.y - low.y};
}

void Mesh::AddTo(Quads& quads, const Texture* texture, Rect rect, Color color) const {
    Rect bounds = Bounds();
    // A flat or empty mesh has nothing to fill the rect with, and the scale below would divide by
    // zero.
    if (bounds.width <= 0 || bounds.height <= 0) return;
    Vector2 scale{rect.width / bounds.width, rect.height / bounds.height};
    auto place = [&](const Vertex& vertex) {
        Vector2 offset = vertex.position - Vector2{bounds.x, bounds.y};
        return Quads::Vertex{Vector2{rect.x, rect.y} + offset * scale, vertex.source,
                             PackColor(vertex.color * color)};
    };
    // Quads that were added before may have no second places. Filling up first keeps the new ones
    // at the index of their vertex.
    quads.second.resize(quads.vertices.size());
    for (size_t i = 0; i + 2 < triangles.size(); i += 3) {
        const Vertex* corners[3];
        for (size_t corner = 0; corner < 3; ++corner) {
            size_t index = size_t(triangles[i + corner]);  // a wrong one from a file becomes too large
            // Leaves before this triangle has added anything, so vertices and second stay equally
            // long. The triangles before it remain.
            if (index >= vertices.size()) return;
            corners[corner] = &vertices[index];
        }
        quads.AddTriangle(texture, place(*corners[0]), place(*corners[1]), place(*corners[2]));
        // The third corner goes in twice because AddTriangle makes four vertices of a triangle.
        for (int corner : {0, 1, 2, 2}) quads.second.push_back(corners[corner]->second);
    }
}

REGISTER(Mesh);
