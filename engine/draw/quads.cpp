/*
 * Collects vertices in fours and opens a new run when the texture or material differs from that of
 * the last run.
 */
#include "engine/draw/quads.h"

Quads::Vertex* Quads::Add(const Texture* texture, size_t quads, const Material* material) {
    size_t first = vertices.size();
    if (runs.empty() || runs.back().texture != texture || runs.back().material != material)
        runs.push_back({texture, first / 4, material});
    vertices.resize(first + quads * 4);
    // Good until vertices grows again, which may move them.
    return &vertices[first];
}

void Quads::AddTriangle(const Texture* texture, const Vertex& a, const Vertex& b, const Vertex& c) {
    Vertex* v = Add(texture);
    v[0] = a;
    v[1] = b;
    // The repeated corner leaves the quad's second half without area.
    v[2] = v[3] = c;
}

void Quads::Clear() {
    vertices.clear();
    second.clear();
    runs.clear();
}
