// pack_art SOURCE TARGET CACHE: draws every SVG below SOURCE into a file in TARGET/pictures, and lists them
// in TARGET/sprites.json. A picture's file is named after its drawing's content, and drawn only if neither
// TARGET nor CACHE has it. The README beside the drawings tells what they may contain.
#include <librsvg/rsvg.h>
#include <zstd.h>
#include <algorithm>
#include <atomic>
#include <boost/json.hpp>
#include <cmath>
#include <cstdio>
#include <filesystem>
#include <fstream>
#include <set>
#include <sstream>
#include <stdexcept>
#include <string>
#include <thread>
#include <vector>
#include "engine/draw/picture_file.h"

namespace fs = std::filesystem;
namespace json = boost::json;
using PictureFile::margin;
using PictureFile::Stored;

namespace {
// This text goes into the hash in front of each drawing, so building against another librsvg
// renames and redraws every picture. The number has to cover what the hash does not see, such as a
// change to the margin, the levels, the usual scale or the compression.
constexpr char method[] = "1 " LIBRSVG_VERSION;  // count up when the same drawing would give another file
constexpr int largestSide = 4096;                // pixels: what every graphics chip takes
constexpr int compression = 6;                   // higher levels cost much time and save little
constexpr std::chrono::days keptUnused{30};      // in the cache

// Rows run from the top without padding, four bytes a pixel. At() checks no bounds, and widens to
// size_t before it multiplies so that large pictures do not overflow an int.
struct Picture {
    int width, height;
    std::vector<unsigned char> rgba;

    Picture(int w, int h) : width(w), height(h), rgba(size_t(w) * h * 4) {}
    unsigned char* At(int x, int y) { return &rgba[(size_t(y) * width + x) * 4]; }
};

// Width and height leave out the margins, which WithMargins adds later.
struct Drawing {
    std::string svg, file;
    std::vector<double> size, pivot, border;  // size and border in canvas units
    double scale;
    int width, height;  // pixels
};

// The numbers of an attribute of the root element, or the given ones if it is not there.
std::vector<double> Numbers(const std::string& svg, const std::string& attribute,
                            std::vector<double> fallback) {
    // This is a plain text search, not an XML parser: it finds the attribute only with double
    // quotes and no space before or after the equals sign. The length of the fallback is also how
    // many numbers the attribute must have.
    size_t root = svg.find("<svg");
    size_t at = svg.find(attribute + "=\"", root);
    // A match behind the end of the root's tag belongs to some inner element and does not count.
    if (at == std::string::npos || at > svg.find('>', root)) return fallback;
    at += attribute.size() + 2;
    std::string text = svg.substr(at, svg.find('"', at) - at);
    std::replace(text.begin(), text.end(), ',', ' ');
    std::istringstream in(text);
    std::vector<double> numbers;
    for (double number; in >> number;) numbers.push_back(number);
    // Reading stops early at anything that is no number, and then the end is not reached: "0.5 x"
    // fails here, and so does a lone "0.5" for the pivot, which needs two.
    if (!in.eof() || numbers.size() != fallback.size())
        throw std::runtime_error("bad " + attribute + ": " + text);
    return numbers;
}

Drawing Read(const fs::path& source) {
    std::ifstream in(source, std::ios::binary);
    Drawing drawing;
    const std::string& svg = drawing.svg = {std::istreambuf_iterator<char>(in), {}};
    drawing.pivot = Numbers(svg, "data-pivot", {0.5, 0.5});
    drawing.border = Numbers(svg, "data-border", {0, 0, 0, 0});
    drawing.scale = Numbers(svg, "data-scale", {PictureFile::usualScale})[0];
    // The zeros make a drawing without a viewBox, or a file that could not be read, fail the check
    // of the sides below.
    std::vector<double> box = Numbers(svg, "viewBox", {0, 0, 0, 0});
    drawing.size = {box[2], box[3]};
    // Rounded up so that a broken pixel at the edge still has room: 33.3 units at a scale of 2 are
    // 66.6 and become 67 pixels, while the size stays 33.3.
    drawing.width = int(std::ceil(box[2] * drawing.scale));
    drawing.height = int(std::ceil(box[3] * drawing.scale));
    for (int side : {drawing.width, drawing.height})
        if (side < 1 || Stored(side) > largestSide) throw std::runtime_error("viewBox missing or too large");

    // Scale, pivot and border are part of the SVG's text, so a change to them gives a new name
    // too. Equal drawings share one file.
    std::string all = method + svg;
    char* digest = g_compute_checksum_for_string(G_CHECKSUM_SHA256, all.data(), gssize(all.size()));
    drawing.file = std::string(digest, 32);
    g_free(digest);
    return drawing;
}

// Repeats the outermost pixels into the margins: clamping maps each place outside the drawing to
// the nearest row and column inside it.
Picture WithMargins(cairo_surface_t* surface) {
    int width = cairo_image_surface_get_width(surface), height = cairo_image_surface_get_height(surface);
    int stride = cairo_image_surface_get_stride(surface);
    const unsigned char* data = cairo_image_surface_get_data(surface);
    Picture picture(Stored(width), Stored(height));
    for (int y = 0; y < picture.height; y++) {
        // Cairo may pad its rows, so they are found by the stride in bytes and not by the width.
        auto* row = (const uint32_t*)(data + size_t(stride) * std::clamp(y - margin, 0, height - 1));
        for (int x = 0; x < picture.width; x++) {
            uint32_t argb = row[std::clamp(x - margin, 0, width - 1)];
            unsigned char* out = picture.At(x, y);
            // Cairo keeps a pixel as one native 32-bit number with alpha on top, so shifts work in
            // either byte order: 0x80402010 is stored as 40 20 10 80. The colours stay multiplied
            // by alpha.
            for (int shift : {16, 8, 0, 24}) *out++ = (unsigned char)(argb >> shift);
        }
    }
    return picture;
}

Picture Draw(const Drawing& drawing) {
    GError* error = nullptr;
    RsvgHandle* handle =
        rsvg_handle_new_from_data((const guint8*)drawing.svg.data(), drawing.svg.size(), &error);
    if (!handle) throw std::runtime_error(error->message);
    cairo_surface_t* surface = cairo_image_surface_create(CAIRO_FORMAT_ARGB32, drawing.width, drawing.height);
    cairo_t* cairo = cairo_create(surface);
    RsvgRectangle all{0, 0, double(drawing.width), double(drawing.height)};
    bool isDrawn = rsvg_handle_render_document(handle, cairo, &all, &error);
    cairo_destroy(cairo);
    // Cairo must finish its pending drawing before the pixels are read directly.
    cairo_surface_flush(surface);
    Picture picture = WithMargins(surface);
    cairo_surface_destroy(surface);
    g_object_unref(handle);
    // Thrown only now, when the surface and the handle have been released.
    if (!isDrawn) throw std::runtime_error(error->message);
    return picture;
}

// Averages blocks of two by two pixels. As the colours are already multiplied by alpha,
// transparent pixels do not tint the result. The added 2 rounds to nearest: 255, 255, 0 and 0 give
// 512 / 4 = 128.
Picture Halve(Picture& picture) {
    Picture half(picture.width / 2, picture.height / 2);
    for (int y = 0; y < half.height; y++) {
        for (int x = 0; x < half.width; x++) {
            const unsigned char *upper = picture.At(2 * x, 2 * y), *lower = picture.At(2 * x, 2 * y + 1);
            for (int c = 0; c < 4; c++)
                half.At(x, y)[c] =
                    (unsigned char)((upper[c] + upper[c + 4] + lower[c] + lower[c + 4] + 2) / 4);
        }
    }
    return half;
}

// Puts the levels one behind the other, largest first, each as a zstd frame of its own with no
// table of lengths.
std::string PackLevels(Picture picture) {
    std::string content;
    for (int level = 0; level < PictureFile::levels; level++) {
        if (level > 0) picture = Halve(picture);
        std::string packed(ZSTD_compressBound(picture.rgba.size()), 0);
        size_t size = ZSTD_compress(packed.data(), packed.size(), picture.rgba.data(), picture.rgba.size(),
                                    compression);
        if (ZSTD_isError(size)) throw std::runtime_error(ZSTD_getErrorName(size));
        content.append(packed, 0, size);
    }
    return content;
}

// Other builds write to the same cache at the same time: a file appears whole or not at all.
bool Write(const fs::path& file, const std::string& content) {
    return g_file_set_contents(file.c_str(), content.data(), gssize(content.size()), nullptr);
}

// Whether it had to be drawn. Without a cache that can be written to, everything works, only slower.
bool Provide(const Drawing& drawing, const fs::path& pictures, const fs::path& cache) {
    fs::path file = pictures / drawing.file, kept = cache / drawing.file;
    std::error_code notKept;
    // Marks the cached file as used, which is what its removal in main goes by. This comes before
    // the early return, so that a picture already in TARGET stays in the cache as well.
    fs::last_write_time(kept, fs::file_time_type::clock::now(), notKept);
    if (fs::exists(file)) return false;

    std::ifstream in(kept, std::ios::binary);
    std::string content{std::istreambuf_iterator<char>(in), {}};
    // A file missing from the cache reads as empty, which a packed picture never is.
    bool isNew = content.empty();
    // A failed write to the cache is ignored; the content is kept for TARGET, where failure does
    // count.
    if (isNew) Write(kept, content = PackLevels(Draw(drawing)));
    if (!Write(file, content)) throw std::runtime_error("cannot write " + file.string());
    return isNew;
}

template <class Test>
void RemoveFiles(const fs::path& folder, Test isUnwanted) {
    // With an error code, a folder that cannot be opened gives an empty loop instead of an
    // exception.
    std::error_code gone;  // another build may be tidying too
    for (auto& entry : fs::directory_iterator(folder, gone))
        if (isUnwanted(entry.path())) fs::remove(entry.path(), gone);
}
}  // namespace

int main(int argc, char** argv) try {
    if (argc != 4) throw std::runtime_error("usage: pack_art SOURCE TARGET CACHE");
    fs::path source = argv[1], target = argv[2], cache = argv[3], pictures = target / "pictures";
    fs::create_directories(pictures);
    std::error_code noCache;
    fs::create_directories(cache, noCache);

    std::vector<fs::path> files;
    for (auto& entry : fs::recursive_directory_iterator(source))
        if (entry.path().extension() == ".svg") files.push_back(entry.path());
    // Folders are listed in no fixed order; sorting keeps sprites.json the same from run to run.
    std::sort(files.begin(), files.end());

    // Has its full size before the threads start, so each one fills only the slots whose numbers
    // it drew from `next`, without a lock.
    std::vector<Drawing> drawings(files.size());
    std::atomic<size_t> next = 0;
    std::atomic<int> drawn = 0, failures = 0;
    std::vector<std::jthread> threads;
    // The number of processors may be reported as 0.
    for (unsigned i = 0; i < std::max(1u, std::thread::hardware_concurrency()); i++) {
        threads.emplace_back([&] {
            for (size_t n; (n = next++) < files.size();) {
                // An exception that left the thread would end the program. Caught here, it lets
                // the other files go on, so one run reports every bad drawing.
                try {
                    drawings[n] = Read(files[n]);
                    drawn += Provide(drawings[n], pictures, cache);
                } catch (const std::exception& error) {
                    std::fprintf(stderr, "%s: %s\n", files[n].c_str(), error.what());
                    failures++;
                }
            }
        });
    }
    threads.clear();  // waits for them
    // Leaves before the list is written or anything is removed, so the previous list keeps its
    // pictures.
    if (failures) return 1;

    json::object list;
    std::set<std::string> used;
    for (size_t n = 0; n < files.size(); n++) {
        const Drawing& drawing = drawings[n];
        used.insert(drawing.file);
        // The key is the path below SOURCE without its ending: "birds/red.svg" becomes
        // "birds/red".
        list[files[n].lexically_relative(source).replace_extension().generic_string()] = {
            {"file", "pictures/" + drawing.file},
            {"pixels", {drawing.width, drawing.height}},
            {"scale", drawing.scale},
            {"size", json::value_from(drawing.size)},
            {"pivot", json::value_from(drawing.pivot)},
            {"border", json::value_from(drawing.border)}};
    }
    if (!Write(target / "sprites.json", json::serialize(json::object{{"sprites", list}})))
        throw std::runtime_error("cannot write " + (target / "sprites.json").string());

    // Old pictures go only after the new list, which no longer names them, is in place.
    RemoveFiles(pictures, [&](const fs::path& file) { return !used.contains(file.filename()); });
    RemoveFiles(cache, [](const fs::path& file) {
        std::error_code gone;
        fs::file_time_type lastUse = fs::last_write_time(file, gone);
        // A file whose time cannot be read is kept.
        return !gone && fs::file_time_type::clock::now() - lastUse > keptUnused;
    });
    std::printf("%d of %zu pictures drawn\n", drawn.load(), files.size());
    return 0;
} catch (const std::exception& error) {
    std::fprintf(stderr, "pack_art: %s\n", error.what());
    return 1;
}
