#include "engine/draw/drawing.h"
#include <GLES3/gl3.h>
#include <png.h>
#include <cmath>
#include <cstddef>
#include <stdexcept>
#include <vector>
#include "engine/app.h"
#include "engine/draw/batch.h"
#include "engine/draw/camera.h"
#include "engine/draw/draw_order.h"
#include "engine/draw/glyph_cache.h"
#include "engine/draw/sprite.h"
#include "engine/input.h"
#include "engine/log.h"
#include "engine/window.h"

namespace {
constexpr char vertexShader[] = R"(#version 300 es
uniform vec2 center;
uniform vec4 screen; // the screen's right and up in the world, over half its size
layout(location = 0) in vec2 position;
layout(location = 1) in vec2 source;
layout(location = 2) in vec4 color;
out vec2 at;
out vec4 tint;
void main() {
    vec2 offset = position - center;
    gl_Position = vec4(dot(offset, screen.xy), dot(offset, screen.zw), 0, 1);
    at = source;
    tint = color;
})";

constexpr char pixelShader[] = R"(#version 300 es
precision mediump float;
uniform sampler2D picture;
in highp vec2 at;
in vec4 tint;
out vec4 color;
void main() { color = texture(picture, at, -0.5) * tint; })";

constexpr size_t mostQuads = 16384;  // of one draw call: as many as 16-bit indices reach

GLuint program, vertexBuffer, indexBuffer, layout;
GLint centerUniform, screenUniform;
Batch batch;

GLuint Compile(GLenum kind, const char* source) {
    GLuint shader = glCreateShader(kind);
    glShaderSource(shader, 1, &source, nullptr);
    glCompileShader(shader);
    GLint isCompiled;
    glGetShaderiv(shader, GL_COMPILE_STATUS, &isCompiled);
    if (!isCompiled) {
        char text[1024];
        glGetShaderInfoLog(shader, sizeof text, nullptr, text);
        throw std::runtime_error(std::string("A shader is broken: ") + text);
    }
    return shader;
}

void CreateProgram() {
    program = glCreateProgram();
    for (GLuint shader :
         {Compile(GL_VERTEX_SHADER, vertexShader), Compile(GL_FRAGMENT_SHADER, pixelShader)}) {
        glAttachShader(program, shader);
        glDeleteShader(shader);
    }
    glLinkProgram(program);
    centerUniform = glGetUniformLocation(program, "center");
    screenUniform = glGetUniformLocation(program, "screen");
}

void CreateBuffers() {
    std::vector<uint16_t> indices;
    for (size_t quad = 0; quad < mostQuads; ++quad)
        for (size_t corner : {0, 1, 2, 2, 1, 3}) indices.push_back(uint16_t(quad * 4 + corner));
    glGenVertexArrays(1, &layout);
    glBindVertexArray(layout);
    glGenBuffers(1, &indexBuffer);
    glBindBuffer(GL_ELEMENT_ARRAY_BUFFER, indexBuffer);
    glBufferData(GL_ELEMENT_ARRAY_BUFFER, GLsizeiptr(indices.size() * sizeof indices[0]), indices.data(),
                 GL_STATIC_DRAW);
    glGenBuffers(1, &vertexBuffer);
    glBindBuffer(GL_ARRAY_BUFFER, vertexBuffer);
    for (GLuint attribute : {0, 1, 2}) glEnableVertexAttribArray(attribute);
}

// Vertices are counted from here on, as 16-bit indices don't reach through a large frame.
void PointTo(size_t firstQuad) {
    auto at = [&](size_t member) { return (const void*)(firstQuad * 4 * sizeof(Batch::Vertex) + member); };
    constexpr GLsizei size = sizeof(Batch::Vertex);
    glVertexAttribPointer(0, 2, GL_FLOAT, GL_FALSE, size, at(offsetof(Batch::Vertex, position)));
    glVertexAttribPointer(1, 2, GL_FLOAT, GL_FALSE, size, at(offsetof(Batch::Vertex, source)));
    glVertexAttribPointer(2, 4, GL_UNSIGNED_BYTE, GL_TRUE, size, at(offsetof(Batch::Vertex, color)));
}

struct PixelBox {
    int left, bottom, right, top;
};

PixelBox Rounded(const Rect& rect) {
    auto round = [](float value) { return int(std::lround(value)); };
    return {round(rect.x), round(rect.y), round(rect.x + rect.width), round(rect.y + rect.height)};
}

void SetScissor(const Rect& pixels, const PixelBox& screen) {
    PixelBox box = Rounded(pixels);
    int left = std::clamp(screen.left + box.left, screen.left, screen.right);
    int bottom = std::clamp(screen.bottom + box.bottom, screen.bottom, screen.top);
    int right = std::clamp(screen.left + box.right, left, screen.right);
    int top = std::clamp(screen.bottom + box.top, bottom, screen.top);
    glScissor(left, bottom, right - left, top - bottom);
}

void Send(const Batch& batch, const PixelBox& screen) {
    const View& view = batch.GetView();
    Vector2 right = view.right / view.halfSize.x, up = view.Up() / view.halfSize.y;
    glUniform2f(centerUniform, view.center.x, view.center.y);
    glUniform4f(screenUniform, right.x, right.y, up.x, up.y);
    const auto& vertices = batch.Vertices();
    glBufferData(GL_ARRAY_BUFFER, GLsizeiptr(vertices.size() * sizeof vertices[0]), vertices.data(),
                 GL_STREAM_DRAW);
    const auto& runs = batch.Runs();
    const auto& clippings = batch.Clippings();
    size_t clipping = 0;
    for (size_t i = 0; i < runs.size(); ++i) {
        size_t end = i + 1 < runs.size() ? runs[i + 1].firstQuad : vertices.size() / 4;
        runs[i].texture->Bind();
        for (size_t quad = runs[i].firstQuad; quad < end;) {
            while (clipping < clippings.size() && clippings[clipping].firstQuad <= quad)
                SetScissor(clippings[clipping++].pixels, screen);
            size_t next = std::min(end, quad + mostQuads);
            if (clipping < clippings.size()) next = std::min(next, clippings[clipping].firstQuad);
            PointTo(quad);
            glDrawElements(GL_TRIANGLES, GLsizei((next - quad) * 6), GL_UNSIGNED_SHORT, nullptr);
            quad = next;
        }
    }
}

void DrawCameras() {
    DrawOrder::Update();
    glDisable(GL_SCISSOR_TEST);
    glClearColor(0, 0, 0, 1);
    glClear(GL_COLOR_BUFFER_BIT);
    glEnable(GL_SCISSOR_TEST);
    for (const Camera* camera : Camera::All()) {
        Rect rect = camera->PixelRect();
        if (rect.width < 1 || rect.height < 1) continue;
        PixelBox screen = Rounded(rect);
        int width = screen.right - screen.left, height = screen.top - screen.bottom;
        glViewport(screen.left, screen.bottom, width, height);
        glScissor(screen.left, screen.bottom, width, height);
        if (camera->clears) {
            const Color& color = camera->background;
            glClearColor(color.r, color.g, color.b, 1);
            glClear(GL_COLOR_BUFFER_BIT);
        }
        batch.Begin(camera->GetView());
        DrawOrder::Draw(batch);
        Send(batch, screen);
    }
}
}  // namespace

void Drawing::Start() {
    Sprite::ReadAtlas(!App::IsHeadless());
    if (App::IsHeadless()) return;
    CreateProgram();
    CreateBuffers();
    glUseProgram(program);
    glEnable(GL_BLEND);
    glBlendFunc(GL_ONE, GL_ONE_MINUS_SRC_ALPHA);
}

void Drawing::Stop() {
    if (App::IsHeadless()) return;
    Texture::ReleaseGraphics();
    glDeleteProgram(program);
    glDeleteBuffers(1, &vertexBuffer);
    glDeleteBuffers(1, &indexBuffer);
    glDeleteVertexArrays(1, &layout);
}

void Drawing::DrawFrame() {
    if (App::IsHeadless()) return;
    GlyphCache::BeginFrame();
    DrawCameras();
    Window::Present();
}

// The picture on the screen can't be read back, so the frame is drawn once more.
bool Drawing::SaveScreenshot(const std::string& path) {
    if (App::IsHeadless()) return false;
    DrawCameras();
    int width = Input::ScreenWidth(), height = Input::ScreenHeight();
    std::vector<Pixel> pixels(size_t(width) * size_t(height));
    glReadPixels(0, 0, width, height, GL_RGBA, GL_UNSIGNED_BYTE, pixels.data());
    for (Pixel& pixel : pixels) pixel.a = 255;

    png_image image{};
    image.version = PNG_IMAGE_VERSION;
    image.width = png_uint_32(width);
    image.height = png_uint_32(height);
    image.format = PNG_FORMAT_RGBA;
    int rowStride = -width * 4;  // the lower row comes first
    if (png_image_write_to_file(&image, path.c_str(), 0, pixels.data(), rowStride, nullptr)) return true;
    LogError("The screenshot can't be saved to ", path, ": ", image.message);
    return false;
}
