#include "engine/draw/texture.h"
#include <GLES3/gl3.h>
#include <png.h>
#include <algorithm>
#include <memory>
#include <mutex>
#include "engine/app/app.h"
#include "base/log.h"

namespace {
std::mutex lock;  // pages are read by several threads
std::vector<std::unique_ptr<Texture>> all;

Texture* Keep(Texture* texture) {
    std::lock_guard guard(lock);
    return all.emplace_back(texture).get();
}

// Colours are multiplied with their alpha, so that filtering never mixes in the colour of clear pixels.
void Premultiply(std::span<Pixel> pixels) {
    auto times = [](int color, int alpha) { return uint8_t((color * alpha + 127) / 255); };
    for (Pixel& p : pixels)
        if (p.a != 255) p = {times(p.r, p.a), times(p.g, p.a), times(p.b, p.a), p.a};
}
}  // namespace

Texture* Texture::Create(int width, int height) {
    Texture* texture = Keep(new Texture(Kind::Written, width, height));
    texture->_pixels.resize(size_t(width) * size_t(height));
    texture->Upload();
    return texture;
}

Texture* Texture::CreateLettering(int width, int height) {
    Texture* texture = Keep(new Texture(Kind::Lettering, width, height));
    texture->_pixels.resize(size_t(width) * size_t(height));
    texture->Upload();
    return texture;
}

Texture* Texture::CreateTable(int size) {
    Texture* texture = Keep(new Texture(Kind::Table, size, size * size));
    texture->_pixels.resize(size_t(size) * size_t(size) * size_t(size));
    texture->Upload();
    return texture;
}

bool Texture::CanUseTables() {
    constexpr int usualSize = 64;
    int largest = usualSize;
    if (!App::IsHeadless()) glGetIntegerv(GL_MAX_3D_TEXTURE_SIZE, &largest);
    return largest >= usualSize;
}

Texture* Texture::ReadPage(const std::string& pngFile) {
    png_image image{};
    image.version = PNG_IMAGE_VERSION;
    if (!png_image_begin_read_from_file(&image, pngFile.c_str())) {
        LogError("The picture ", pngFile, " can't be read: ", image.message);
        return nullptr;
    }
    image.format = PNG_FORMAT_RGBA;
    auto* texture = new Texture(Kind::Page, int(image.width), int(image.height));
    texture->_pixels.resize(size_t(image.width) * image.height);
    if (!png_image_finish_read(&image, nullptr, texture->_pixels.data(), 0, nullptr)) {
        LogError("The picture ", pngFile, " can't be read: ", image.message);
        delete texture;
        return nullptr;
    }
    Premultiply(texture->_pixels);
    texture->Upload();
    return Keep(texture);
}

void Texture::Upload(int firstRow, int endRow) {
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
    glTexParameteri(GL_TEXTURE_3D, GL_TEXTURE_MIN_FILTER, GL_LINEAR);
    glTexImage3D(GL_TEXTURE_3D, 0, GL_RGBA8, _width, _width, _width, 0, GL_RGBA, GL_UNSIGNED_BYTE,
                 _pixels.data());
}

void Texture::Bind() const {
    if (_kind == Kind::Table) return BindTable();
    bool hasLevels = _kind != Kind::Lettering && _kind != Kind::Target;
    if (!_handle) {
        glGenTextures(1, &_handle);
        glBindTexture(GL_TEXTURE_2D, _handle);
        glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_WRAP_S, GL_CLAMP_TO_EDGE);
        glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_WRAP_T, GL_CLAMP_TO_EDGE);
        glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MIN_FILTER,
                        hasLevels ? GL_LINEAR_MIPMAP_NEAREST : GL_LINEAR);
        int levels = 1;
        if (hasLevels)
            while (std::max(_width, _height) >> levels) ++levels;
        glTexStorage2D(GL_TEXTURE_2D, levels, GL_RGBA8, _width, _height);
    } else {
        glBindTexture(GL_TEXTURE_2D, _handle);
    }
    if (_changedFrom != _changedTo) Send();
}

void Texture::Send() const {
    std::span<Pixel> rows(_pixels.data() + size_t(_changedFrom) * size_t(_width),
                          size_t(_changedTo - _changedFrom) * size_t(_width));
    std::vector<Pixel> multiplied;
    if (_kind != Kind::Page) {
        multiplied.assign(rows.begin(), rows.end());
        Premultiply(multiplied);
        rows = multiplied;
    }
    glTexSubImage2D(GL_TEXTURE_2D, 0, 0, _changedFrom, _width, _changedTo - _changedFrom, GL_RGBA,
                    GL_UNSIGNED_BYTE, rows.data());
    if (_kind != Kind::Lettering) glGenerateMipmap(GL_TEXTURE_2D);
    if (_kind == Kind::Page) std::vector<Pixel>().swap(_pixels);
    _changedFrom = _changedTo = 0;
}

void Texture::ReleaseGraphics() {
    for (auto& texture : all) {
        if (texture->_handle) glDeleteTextures(1, &texture->_handle);
        texture->_handle = 0;
        if (texture->_kind != Kind::Page) texture->Upload();
    }
}
