/*
 * Uploads a batch's vertices once and draws them run by run, splitting a run where the clipping
 * changes or the 16-bit indices end. Start has to come before Send, and Stop after the last one,
 * with a current GL context. Send doesn't bind the layout, nor the vertex buffer when there are no
 * second places, so it counts on both still being bound from Start.
 */
#include "engine/draw/batch_sender.h"
#include <GLES3/gl3.h>
#include <algorithm>
#include <cmath>
#include <cstddef>
#include <cstdint>
#include <vector>
#include "engine/draw/batch.h"
#include "engine/draw/material.h"
#include "engine/draw/shader.h"

namespace {
constexpr size_t mostQuads = 16384;  // of one draw call: as many as 16-bit indices reach

GLuint vertexBuffer, secondBuffer, indexBuffer, layout;

// Vertices are counted from here on, as 16-bit indices don't reach through a large frame.
void PointTo(size_t firstQuad, bool hasSecond = false) {
    // glVertexAttribPointer remembers the buffer bound at the time of the call, so the second
    // places need theirs bound for this one and the vertex buffer back for the rest.
    if (hasSecond) {
        glBindBuffer(GL_ARRAY_BUFFER, secondBuffer);
        glVertexAttribPointer(3, 2, GL_FLOAT, GL_FALSE, 0, (const void*)(firstQuad * 4 * sizeof(Vector2)));
        glBindBuffer(GL_ARRAY_BUFFER, vertexBuffer);
    }
    auto at = [&](size_t member) { return (const void*)(firstQuad * 4 * sizeof(Batch::Vertex) + member); };
    constexpr GLsizei size = sizeof(Batch::Vertex);
    glVertexAttribPointer(0, 2, GL_FLOAT, GL_FALSE, size, at(offsetof(Batch::Vertex, position)));
    glVertexAttribPointer(1, 2, GL_FLOAT, GL_FALSE, size, at(offsetof(Batch::Vertex, source)));
    glVertexAttribPointer(2, 4, GL_UNSIGNED_BYTE, GL_TRUE, size, at(offsetof(Batch::Vertex, color)));
}

void SetScissor(const Rect& pixels, const PixelBox& screen) {
    PixelBox box = PixelBox::From(pixels);
    // Each upper edge is clamped from the lower one, so the size is never negative, which
    // glScissor refuses. On a screen from 100 to 500, a box from 600 to 700 gives left = right =
    // 500.
    int left = std::clamp(screen.left + box.left, screen.left, screen.right);
    int bottom = std::clamp(screen.bottom + box.bottom, screen.bottom, screen.top);
    int right = std::clamp(screen.left + box.right, left, screen.right);
    int top = std::clamp(screen.bottom + box.top, bottom, screen.top);
    glScissor(left, bottom, right - left, top - bottom);
}

// Few things have a second place in their texture. None is 0 for the rest.
bool SendSecond(const Batch& batch) {
    static std::vector<Vector2> places;  // kept for its memory
    if (batch.Second().empty()) {
        glDisableVertexAttribArray(3);
        return false;
    }
    places = batch.Second();
    // The list may end early, and a draw call would then read past the end of the buffer.
    places.resize(batch.Vertices().size());
    glBindBuffer(GL_ARRAY_BUFFER, secondBuffer);
    glBufferData(GL_ARRAY_BUFFER, GLsizeiptr(places.size() * sizeof places[0]), places.data(),
                 GL_STREAM_DRAW);
    // Send uploads into whichever buffer is bound, so this one has to be back before returning.
    glBindBuffer(GL_ARRAY_BUFFER, vertexBuffer);
    glEnableVertexAttribArray(3);
    return true;
}

}  // namespace

PixelBox PixelBox::From(const Rect& rect) {
    // Edges are rounded, not sizes, so boxes that touch at 10.5 both get 11 and leave no gap.
    auto round = [](float value) { return int(std::lround(value)); };
    return {round(rect.x), round(rect.y), round(rect.x + rect.width), round(rect.y + rect.height)};
}

void BatchSender::Start() {
    std::vector<uint16_t> indices;
    // Two triangles to a quad, with a shared diagonal: quad 1 gives 4, 5, 6 and 6, 5, 7.
    for (size_t quad = 0; quad < mostQuads; ++quad)
        for (size_t corner : {0, 1, 2, 2, 1, 3}) indices.push_back(uint16_t(quad * 4 + corner));
    glGenVertexArrays(1, &layout);
    glBindVertexArray(layout);
    glGenBuffers(1, &indexBuffer);
    // The layout records this binding, so it has to be bound first.
    glBindBuffer(GL_ELEMENT_ARRAY_BUFFER, indexBuffer);
    glBufferData(GL_ELEMENT_ARRAY_BUFFER, GLsizeiptr(indices.size() * sizeof indices[0]), indices.data(),
                 GL_STATIC_DRAW);
    glGenBuffers(1, &secondBuffer);
    glGenBuffers(1, &vertexBuffer);
    glBindBuffer(GL_ARRAY_BUFFER, vertexBuffer);
    for (GLuint attribute : {0, 1, 2}) glEnableVertexAttribArray(attribute);
}

void BatchSender::Stop() {
    glDeleteBuffers(1, &secondBuffer);
    glDeleteBuffers(1, &vertexBuffer);
    glDeleteBuffers(1, &indexBuffer);
    glDeleteVertexArrays(1, &layout);
}

void BatchSender::Send(const Batch& batch, const PixelBox& screen) {
    const auto& vertices = batch.Vertices();
    bool hasSecond = SendSecond(batch);
    glBufferData(GL_ARRAY_BUFFER, GLsizeiptr(vertices.size() * sizeof vertices[0]), vertices.data(),
                 GL_STREAM_DRAW);
    // Matches the null below, as the loop calls Use only when the material changes.
    Shaders::Use(nullptr, batch.GetView());
    const Material* material = nullptr;
    const auto& runs = batch.Runs();
    const auto& clippings = batch.Clippings();
    size_t clipping = 0;
    for (size_t i = 0; i < runs.size(); ++i) {
        size_t end = i + 1 < runs.size() ? runs[i + 1].firstQuad : vertices.size() / 4;
        if (runs[i].material != material) Shaders::Use(material = runs[i].material, batch.GetView());
        runs[i].texture->Bind();
        for (size_t quad = runs[i].firstQuad; quad < end;) {
            // Of several clippings that begin at the same quad, the last one holds. Before the
            // first one, the scissor box stays as the caller left it.
            while (clipping < clippings.size() && clippings[clipping].firstQuad <= quad)
                SetScissor(clippings[clipping++].pixels, screen);
            // A run of 20000 quads goes out as 16384 and 3616, or with a clipping at quad 5000 as
            // 5000 and 15000.
            size_t next = std::min(end, quad + mostQuads);
            if (clipping < clippings.size()) next = std::min(next, clippings[clipping].firstQuad);
            PointTo(quad, hasSecond);
            glDrawElements(GL_TRIANGLES, GLsizei((next - quad) * 6), GL_UNSIGNED_SHORT, nullptr);
            quad = next;
        }
    }
}
