/*
 * Keeps pixels in main memory and copies them to graphics memory late: Upload only notes which
 * rows changed, and the next Bind allocates the texture if needed and sends them. Pictures and
 * lettering are two-dimensional and sent premultiplied; tables take a path of their own as
 * three-dimensional textures. Textures made here are owned by one list, which ReleaseGraphics
 * walks to drop the handles while the pixels stay.
 */
#include "engine/draw/texture.h"
#include <GLES3/gl3.h>
#include <algorithm>
#include "engine/app/app.h"

namespace {
std::vector<std::unique_ptr<Texture>> all;

// Colours are multiplied with their alpha, so that filtering never mixes in the colour of clear pixels.
void Premultiply(std::span<Pixel> pixels) {
    // Adding 127 rounds to the nearest: 255 at alpha 128 gives 32767 / 255, which is 128.
    auto times = [](int color, int alpha) { return uint8_t((color * alpha + 127) / 255); };
    for (Pixel& p : pixels)
        if (p.a != 255) p = {times(p.r, p.a), times(p.g, p.a), times(p.b, p.a), p.a};
}

// Each level is the mean of two by two pixels of the one before. The driver could do it, but a software
// renderer holds up a frame to compile the shaders for that.
void SendSmallerLevels(std::vector<Pixel> pixels, int width, int height) {
    // Works in place: a pixel is written at or before the place it is read from, so no later mean
    // finds its sources overwritten. The loop ends once the level of 1 x 1 is sent.
    for (int level = 1; width > 1 || height > 1; ++level) {
        // Taken before the halving, as they describe the larger level. In a direction that is
        // already one pixel wide the step is 0, so the same pixel counts twice instead of one
        // outside being read. Of an odd width such as 5, the last column is left out.
        const int right = width > 1, below = height > 1 ? width : 0, stride = width;
        width = std::max(width / 2, 1), height = std::max(height / 2, 1);
        for (int y = 0; y < height; ++y)
            for (int x = 0; x < width; ++x) {
                const Pixel* from = &pixels[size_t(2 * (y * stride + x))];
                auto mean = [&](uint8_t Pixel::*part) {
                    return uint8_t((from->*part + from[right].*part + from[below].*part +
                                    from[below + right].*part + 2) /
                                   4);
                };
                pixels[size_t(y * width + x)] = {mean(&Pixel::r), mean(&Pixel::g), mean(&Pixel::b),
                                                 mean(&Pixel::a)};
            }
        glTexSubImage2D(GL_TEXTURE_2D, level, 0, 0, width, height, GL_RGBA, GL_UNSIGNED_BYTE, pixels.data());
    }
}
}  // namespace

Texture* Texture::Keep(std::unique_ptr<Texture> texture) {
    // The list holds pointers, so a texture stays at its address when the list grows.
    return all.emplace_back(std::move(texture)).get();
}

Texture* Texture::CreateWritten(Kind kind, int width, int height) {
    Texture* texture = Keep(std::unique_ptr<Texture>(new Texture(kind, width, height)));
    texture->_pixels.resize(size_t(width) * size_t(height));
    texture->Upload();
    return texture;
}

Texture* Texture::Create(int width, int height) { return CreateWritten(Kind::Written, width, height); }
Texture* Texture::CreateLettering(int width, int height) {
    return CreateWritten(Kind::Lettering, width, height);
}
Texture* Texture::CreateTable(int size) { return CreateWritten(Kind::Table, size, size * size); }

bool Texture::CanUseTables() {
    constexpr int usualSize = 64;
    int largest = usualSize;
    // Without a window there is no graphics context to ask, and the usual size stands.
    if (!App::IsHeadless()) glGetIntegerv(GL_MAX_3D_TEXTURE_SIZE, &largest);
    return largest >= usualSize;
}

uint64_t Texture::NewVersion() {
    static uint64_t last = 0;
    return ++last;
}

void Texture::Upload(int firstRow, int endRow) {
    _version = NewVersion();
    // Equal ends mean that nothing waits. Otherwise the ranges merge into one that covers both:
    // rows 10 to 12 and 40 to 50 become 10 to 50.
    bool isUpToDate = _changedFrom == _changedTo;
    _changedFrom = isUpToDate ? firstRow : std::min(_changedFrom, firstRow);
    _changedTo = isUpToDate ? endRow : std::max(_changedTo, endRow);
}

void Texture::BindTable() const {
    if (!_handle) glGenTextures(1, &_handle);
    glBindTexture(GL_TEXTURE_3D, _handle);
    if (_changedFrom == _changedTo) return;
    _changedFrom = _changedTo = 0;
    for (GLenum side : {GL_TEXTURE_WRAP_S, GL_TEXTURE_WRAP_T, GL_TEXTURE_WRAP_R})
        glTexParameteri(GL_TEXTURE_3D, side, GL_CLAMP_TO_EDGE);
    // The default filter of OpenGL expects smaller levels, and without them the texture would be
    // incomplete.
    glTexParameteri(GL_TEXTURE_3D, GL_TEXTURE_MIN_FILTER, GL_LINEAR);
    // The whole cube is sent however few rows changed, and its colours are not premultiplied.
    glTexImage3D(GL_TEXTURE_3D, 0, GL_RGBA8, _width, _width, _width, 0, GL_RGBA, GL_UNSIGNED_BYTE,
                 _pixels.data());
}

void Texture::Allocate(int width, int height, int levels) const {
    glGenTextures(1, &_handle);
    glBindTexture(GL_TEXTURE_2D, _handle);
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_WRAP_S, GL_CLAMP_TO_EDGE);
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_WRAP_T, GL_CLAMP_TO_EDGE);
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MIN_FILTER, levels > 1 ? GL_LINEAR_MIPMAP_NEAREST : GL_LINEAR);
    // This storage cannot be resized later, so the number of levels must be right here.
    glTexStorage2D(GL_TEXTURE_2D, levels, GL_RGBA8, width, height);
}

void Texture::Bind() const {
    if (_kind == Kind::Table) return BindTable();
    if (_handle) {
        glBindTexture(GL_TEXTURE_2D, _handle);
    } else {
        int levels = 1;
        // Counts the levels down to 1 x 1, as many as SendSmallerLevels fills: a width of 5 gives
        // 3, with 5, 2 and 1 pixels.
        if (_kind == Kind::Written)
            while (std::max(_width, _height) >> levels) ++levels;
        Allocate(_width, _height, levels);
    }
    if (_changedFrom != _changedTo) Send();
}

void Texture::Send() const {
    // The smaller levels are computed from the full picture, so a partial change still sends every
    // row.
    if (_kind == Kind::Written) _changedFrom = 0, _changedTo = _height;
    // A copy, so that _pixels keeps the colours as they were written and a later Send does not
    // multiply them twice.
    std::vector<Pixel> rows(_pixels.begin() + long(_changedFrom) * _width,
                            _pixels.begin() + long(_changedTo) * _width);
    Premultiply(rows);
    glTexSubImage2D(GL_TEXTURE_2D, 0, 0, _changedFrom, _width, _changedTo - _changedFrom, GL_RGBA,
                    GL_UNSIGNED_BYTE, rows.data());
    if (_kind == Kind::Written) SendSmallerLevels(std::move(rows), _width, _height);
    _changedFrom = _changedTo = 0;
}

void Texture::ReleaseGraphics() {
    for (auto& texture : all) {
        if (texture->_handle) glDeleteTextures(1, &texture->_handle);
        texture->_handle = 0;
        // Marks all rows as missing, so that a Bind after this would allocate and fill the texture
        // again.
        texture->Upload();
    }
}
