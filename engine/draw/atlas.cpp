#include "engine/draw/atlas.h"
#include <GLES3/gl3.h>
#include <zstd.h>
#include <algorithm>
#include <boost/json/value.hpp>
#include <chrono>
#include <memory>
#include <optional>
#include <stdexcept>
#include <vector>
#include "base/file.h"
#include "base/log.h"
#include "engine/app/input.h"
#include "engine/app/time.h"
#include "engine/draw/picture_file.h"
#include "engine/draw/sprite.h"
#include "engine/draw/texture.h"

using PictureFile::margin;
using PictureFile::Stored;

namespace {
constexpr int pageSize = 2048;             // pixels of level 0
constexpr int largestShared = 640 * 640;   // pixels: a larger picture has a page to itself
constexpr Vector2 canvasSize{1080, 1920};  // the units that a window shows at least
constexpr float sharedReserve = 1.4f;      // small pictures are often shown larger than they are drawn
constexpr int64_t keptFrames = 600;        // for which a large picture stays after it was shown
constexpr size_t keptScreens = 12;  // it stays longer while all of them take less memory than so many screens
constexpr std::chrono::milliseconds readingTime{1};  // of a frame, for reading ahead

// The coarsest level that still has as many pixels as the window shows.
int LevelFor(float scale) {
    float shown =
        std::min(float(Input::ScreenWidth()) / canvasSize.x, float(Input::ScreenHeight()) / canvasSize.y);
    int level = 0;
    while (level + 1 < PictureFile::levels && scale / float(2 << level) >= shown) ++level;
    return level;
}

// Takes the next level off the front of a file's content.
std::string_view TakeLevel(std::string_view& content) {
    size_t size = ZSTD_findFrameCompressedSize(content.data(), content.size());
    if (ZSTD_isError(size)) throw std::runtime_error(ZSTD_getErrorName(size));
    std::string_view level = content.substr(0, size);
    content.remove_prefix(size);
    return level;
}

std::unique_ptr<std::byte[]> Unpack(std::string_view level, int width, int height) {
    static std::unique_ptr<ZSTD_DCtx, decltype(&ZSTD_freeDCtx)> context(ZSTD_createDCtx(), ZSTD_freeDCtx);
    size_t size = size_t(width) * size_t(height) * sizeof(Pixel);
    auto pixels = std::make_unique_for_overwrite<std::byte[]>(size);  // clearing megabytes takes its time
    if (ZSTD_decompressDCtx(context.get(), pixels.get(), size, level.data(), level.size()) != size)
        throw std::runtime_error("it is damaged");
    return pixels;
}

class Page : public Texture {
public:
    Page(int width, int height, float scale, bool isShared)
        : Texture(Kind::Page, width, height), _scale(scale), _isShared(isShared), _skyline(width / margin) {}

    // Where the picture's upper edge comes highest; none when the page is too full.
    std::optional<Atlas::Place> Add(const Atlas::Picture& picture) {
        int columns = Stored(picture.width) / margin, height = Stored(picture.height);
        int x = -1, y = Height() - height + 1;
        for (int column = 0; column + columns <= int(_skyline.size());) {
            auto obstacle = std::max_element(_skyline.begin() + column, _skyline.begin() + column + columns);
            if (*obstacle < y) x = column * margin, y = *obstacle;
            column = int(obstacle - _skyline.begin()) + 1;  // every place up to there has the same one
        }
        if (x < 0) return {};
        std::fill_n(_skyline.begin() + x / margin, columns, y + height);
        _pictures.push_back({picture, x, y});
        float across = float(Width()), down = float(Height());
        return Atlas::Place{this,
                            {float(x + margin) / across, float(y + margin) / down,
                             float(picture.width) / across, float(picture.height) / down}};
    }

    void Bind() const override {
        _lastShown = Time::Frame();
        BindStorage();
        while (_read < _pictures.size()) ReadNext();
    }

    bool IsShared() const { return _isShared; }
    bool LacksPictures() const { return !_handle || _read < _pictures.size(); }
    bool IsForgotten() const { return _handle && Time::Frame() - _lastShown > keptFrames; }
    int64_t LastShown() const { return _lastShown; }
    size_t Bytes() const {
        return _handle ? size_t(Width() >> _level) * size_t(Height() >> _level) * sizeof(Pixel) * 4 / 3 : 0;
    }

    void ReadAhead() {
        BindStorage();
        ReadNext();
    }
    void Release() const {
        glDeleteTextures(1, &_handle);
        _handle = 0;
    }

private:
    struct Placed {
        Atlas::Picture picture;
        int x, y;
    };
    const float _scale;
    const bool _isShared;
    std::vector<int> _skyline;  // how far down the page is taken, for columns as wide as a margin
    std::vector<Placed> _pictures;
    mutable size_t _read = 0;  // so many of them are in graphics memory
    mutable int _level = 0;    // of the files, which is the texture's finest
    mutable int64_t _lastShown = 0;

    // A window that grows gets finer pictures. One that shrinks keeps what it has.
    void BindStorage() const {
        int level = LevelFor(_isShared ? _scale / sharedReserve : _scale);
        if (_handle && level >= _level) return glBindTexture(GL_TEXTURE_2D, _handle);
        Release();
        _level = level;
        _read = 0;
        Allocate(Width() >> level, Height() >> level, PictureFile::levels - level);
    }

    void ReadNext() const {
        const auto& [picture, x, y] = _pictures[_read++];
        try {
            std::string file = ReadFile(picture.file);
            std::string_view content = file;
            for (int level = 0; level < PictureFile::levels; ++level) {
                std::string_view packed = TakeLevel(content);
                if (level < _level) continue;
                int width = Stored(picture.width) >> level, height = Stored(picture.height) >> level;
                glTexSubImage2D(GL_TEXTURE_2D, level - _level, x >> level, y >> level, width, height, GL_RGBA,
                                GL_UNSIGNED_BYTE, Unpack(packed, width, height).get());
            }
        } catch (const std::exception& error) {
            LogError("The picture ", picture.file, " can't be read: ", error.what());
        }
    }
};

std::vector<Page*> pages;

Page* NewPage(int width, int height, float scale, bool isShared) {
    auto page = std::make_unique<Page>(width, height, scale, isShared);
    pages.push_back(page.get());
    Texture::Keep(std::move(page));
    return pages.back();
}

// Reading a background again holds up a frame, so only the one longest unseen goes, and only for room.
void FreeOneLargePicture() {
    size_t bytes = 0;
    const Page* oldest = nullptr;
    for (const Page* page : pages) {
        if (page->IsShared()) continue;
        bytes += page->Bytes();
        if (page->IsForgotten() && (!oldest || page->LastShown() < oldest->LastShown())) oldest = page;
    }
    size_t screen = size_t(Input::ScreenWidth()) * size_t(Input::ScreenHeight()) * sizeof(Pixel);
    if (oldest && bytes > keptScreens * screen) oldest->Release();
}
}  // namespace

Atlas::Picture Atlas::Picture::From(const boost::json::value& entry, const std::string& folder) {
    const boost::json::value& pixels = entry.at("pixels");
    return {folder + entry.at("file").as_string().c_str(), pixels.at(0).to_number<int>(),
            pixels.at(1).to_number<int>(), entry.at("scale").to_number<float>()};
}

Atlas::Place Atlas::Add(const Picture& picture) {
    int width = Stored(picture.width), height = Stored(picture.height);
    bool canShare = picture.scale == PictureFile::usualScale && width * height <= largestShared &&
                    std::max(width, height) <= pageSize;
    if (!canShare) return *NewPage(width, height, picture.scale, false)->Add(picture);
    for (Page* page : pages)
        if (page->IsShared())
            if (std::optional<Place> place = page->Add(picture)) return *place;
    return *NewPage(pageSize, pageSize, picture.scale, true)->Add(picture);
}

void Atlas::Preload(const Sprite* sprite) {
    if (sprite && sprite->texture) sprite->texture->Bind();
}

void Atlas::EndFrame() {
    auto end = std::chrono::steady_clock::now() + readingTime;
    FreeOneLargePicture();
    for (Page* page : pages)
        while (page->IsShared() && page->LacksPictures() && std::chrono::steady_clock::now() < end)
            page->ReadAhead();
}

size_t Atlas::BytesInUse() {
    size_t bytes = 0;
    for (const Page* page : pages) bytes += page->Bytes();
    return bytes;
}
