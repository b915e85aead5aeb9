// pack_art SOURCE TARGET: draws every SVG below SOURCE and packs the pictures into atlas pages with a list,
// TARGET/page_N.png and TARGET/sprites.json. The README beside the drawings tells what they may contain.
#include <librsvg/rsvg.h>
#include <png.h>
#include <algorithm>
#include <atomic>
#include <boost/json.hpp>
#include <cmath>
#include <cstdio>
#include <cstdlib>
#include <filesystem>
#include <fstream>
#include <map>
#include <sstream>
#include <stdexcept>
#include <string>
#include <thread>
#include <vector>

namespace fs = std::filesystem;
namespace json = boost::json;

namespace {
constexpr double scale = 1.5;  // pixels per canvas unit, unless a drawing names its own
constexpr int padding = 2;     // pixels around each sprite
constexpr int bleedSteps = 4;  // pixels that colours reach into the transparent surroundings
constexpr int smallPage = 2048, largePage = 4096;

struct Picture {
    int width = 0, height = 0;
    std::vector<unsigned char> rgba;

    Picture() = default;
    Picture(int w, int h) : width(w), height(h), rgba(size_t(w) * h * 4) {}
    unsigned char* At(int x, int y) { return &rgba[(size_t(y) * width + x) * 4]; }
};

struct Sprite {
    std::string name;              // folder/name
    Picture picture;               // with its padding
    double width = 0, height = 0;  // canvas units
    std::vector<double> pivot{0.5, 0.5}, border{0, 0, 0, 0};
    int page = -1, x = 0, y = 0;
};

// The numbers of an attribute of the root element, or the given ones if it is not there.
std::vector<double> Numbers(const std::string& svg, const std::string& attribute,
                            std::vector<double> fallback) {
    size_t root = svg.find("<svg");
    size_t at = svg.find(attribute + "=\"", root);
    if (at == std::string::npos || at > svg.find('>', root)) return fallback;
    at += attribute.size() + 2;
    std::string text = svg.substr(at, svg.find('"', at) - at);
    std::replace(text.begin(), text.end(), ',', ' ');
    std::istringstream in(text);
    std::vector<double> numbers;
    for (double number; in >> number;) numbers.push_back(number);
    if (!in.eof() || numbers.size() != fallback.size())
        throw std::runtime_error("bad " + attribute + ": " + text);
    return numbers;
}

// Gives transparent pixels the colour of their neighbours: linear filtering mixes it in, and black would show
// as a dark fringe.
void BleedColours(Picture& picture) {
    std::vector<char> coloured(size_t(picture.width) * picture.height);
    for (size_t i = 0; i < coloured.size(); i++) coloured[i] = picture.rgba[i * 4 + 3] > 0;
    for (int step = 0; step < bleedSteps; step++) {
        std::vector<char> before = coloured;
        for (int y = 0; y < picture.height; y++) {
            for (int x = 0; x < picture.width; x++) {
                if (before[size_t(y) * picture.width + x]) continue;
                int sum[3] = {}, count = 0;
                for (int ny = std::max(y - 1, 0); ny <= std::min(y + 1, picture.height - 1); ny++) {
                    for (int nx = std::max(x - 1, 0); nx <= std::min(x + 1, picture.width - 1); nx++) {
                        if (!before[size_t(ny) * picture.width + nx]) continue;
                        for (int c = 0; c < 3; c++) sum[c] += picture.At(nx, ny)[c];
                        count++;
                    }
                }
                if (!count) continue;
                for (int c = 0; c < 3; c++) picture.At(x, y)[c] = (unsigned char)(sum[c] / count);
                coloured[size_t(y) * picture.width + x] = 1;
            }
        }
    }
}

// The padding repeats the outermost pixels, so that a sprite drawn up to its edge stays solid there.
Picture FromCairo(cairo_surface_t* surface) {
    int width = cairo_image_surface_get_width(surface), height = cairo_image_surface_get_height(surface);
    int stride = cairo_image_surface_get_stride(surface);
    const unsigned char* data = cairo_image_surface_get_data(surface);
    Picture picture(width + 2 * padding, height + 2 * padding);
    for (int y = 0; y < picture.height; y++) {
        auto* row = (const uint32_t*)(data + size_t(stride) * std::clamp(y - padding, 0, height - 1));
        for (int x = 0; x < picture.width; x++) {
            uint32_t argb = row[std::clamp(x - padding, 0, width - 1)];
            unsigned alpha = argb >> 24;
            if (!alpha) continue;
            unsigned char* out = picture.At(x, y);
            for (int c = 0; c < 3; c++) {
                unsigned premultiplied = (argb >> (16 - 8 * c)) & 255;
                out[c] = (unsigned char)std::min(255u, (premultiplied * 255 + alpha / 2) / alpha);
            }
            out[3] = (unsigned char)alpha;
        }
    }
    return picture;
}

Sprite Draw(const fs::path& file, const std::string& name) {
    std::ifstream in(file, std::ios::binary);
    std::string svg{std::istreambuf_iterator<char>(in), {}};

    GError* error = nullptr;
    GFile* base = g_file_new_for_path(file.c_str());
    GInputStream* stream = g_memory_input_stream_new_from_data(svg.data(), gssize(svg.size()), nullptr);
    RsvgHandle* handle =
        rsvg_handle_new_from_stream_sync(stream, base, RSVG_HANDLE_FLAGS_NONE, nullptr, &error);
    g_object_unref(stream);
    g_object_unref(base);
    if (!handle) throw std::runtime_error(error->message);

    Sprite sprite;
    sprite.name = name;
    sprite.pivot = Numbers(svg, "data-pivot", sprite.pivot);
    sprite.border = Numbers(svg, "data-border", sprite.border);
    double pixels = Numbers(svg, "data-scale", {scale})[0];
    std::vector<double> box = Numbers(svg, "viewBox", {0, 0, 0, 0});
    sprite.width = box[2], sprite.height = box[3];
    int width = int(std::ceil(sprite.width * pixels)), height = int(std::ceil(sprite.height * pixels));
    int most = largePage - 2 * padding;
    if (width < 1 || height < 1 || width > most || height > most)
        throw std::runtime_error("viewBox missing or too large");

    cairo_surface_t* surface = cairo_image_surface_create(CAIRO_FORMAT_ARGB32, width, height);
    cairo_t* cairo = cairo_create(surface);
    RsvgRectangle all{0, 0, double(width), double(height)};
    bool drawn = rsvg_handle_render_document(handle, cairo, &all, &error);
    cairo_destroy(cairo);
    cairo_surface_flush(surface);
    if (drawn) sprite.picture = FromCairo(surface);
    cairo_surface_destroy(surface);
    g_object_unref(handle);
    if (!drawn) throw std::runtime_error(error->message);
    BleedColours(sprite.picture);
    return sprite;
}

// Places as many sprites as fit on a page: each goes where its upper edge comes highest. The skyline holds,
// for every column of pixels, how far down the page is taken. Returns those that found no place.
std::vector<Sprite*> Place(const std::vector<Sprite*>& sprites, int pageSize, int page) {
    std::vector<int> skyline(pageSize);
    std::vector<Sprite*> left;
    for (Sprite* sprite : sprites) {
        int width = sprite->picture.width, bestX = -1, bestY = pageSize - sprite->picture.height + 1;
        for (int x = 0; x + width <= pageSize;) {
            auto begin = skyline.begin() + x;
            auto highest = std::max_element(begin, begin + width);
            if (*highest < bestY) bestX = x, bestY = *highest;
            x = int(highest - skyline.begin()) + 1;  // every place up to there has the same obstacle
        }
        if (bestX < 0) {
            left.push_back(sprite);
            continue;
        }
        sprite->page = page, sprite->x = bestX, sprite->y = bestY;
        std::fill_n(skyline.begin() + bestX, width, bestY + sprite->picture.height);
    }
    return left;
}

void WritePng(const fs::path& file, Picture& page) {
    png_image image{};
    image.version = PNG_IMAGE_VERSION;
    image.width = png_uint_32(page.width), image.height = png_uint_32(page.height);
    image.format = PNG_FORMAT_RGBA;
    image.flags = PNG_IMAGE_FLAG_FAST;
    if (!png_image_write_to_file(&image, file.c_str(), 0, page.rgba.data(), 0, nullptr))
        throw std::runtime_error(file.string() + ": " + image.message);
}
}  // namespace

int main(int argc, char** argv) try {
    if (argc != 3) throw std::runtime_error("usage: pack_art SOURCE TARGET");
    fs::path source = argv[1], target = argv[2];

    std::vector<fs::path> files;
    for (auto& entry : fs::recursive_directory_iterator(source))
        if (entry.path().extension() == ".svg") files.push_back(entry.path());
    std::sort(files.begin(), files.end());

    std::vector<Sprite> sprites(files.size());
    std::atomic<size_t> next = 0;
    std::atomic<int> failures = 0;
    std::vector<std::thread> threads;
    for (unsigned i = 0; i < std::max(1u, std::thread::hardware_concurrency()); i++) {
        threads.emplace_back([&] {
            for (size_t n; (n = next++) < files.size();) {
                try {
                    std::string name =
                        files[n].lexically_relative(source).replace_extension().generic_string();
                    sprites[n] = Draw(files[n], name);
                } catch (const std::exception& error) {
                    std::fprintf(stderr, "%s: %s\n", files[n].c_str(), error.what());
                    failures++;
                }
            }
        });
    }
    for (std::thread& thread : threads) thread.join();
    if (failures) return 1;

    // Tall ones first keeps the skyline flat; the name makes the order the same everywhere.
    std::vector<Sprite*> waiting;
    for (Sprite& sprite : sprites) waiting.push_back(&sprite);
    std::stable_sort(waiting.begin(), waiting.end(),
                     [](Sprite* a, Sprite* b) { return a->picture.height > b->picture.height; });
    std::vector<Picture> pages;
    while (!waiting.empty()) {
        int size = smallPage;
        std::vector<Sprite*> left = Place(waiting, size, int(pages.size()));
        if (!left.empty()) left = Place(waiting, size = largePage, int(pages.size()));
        pages.emplace_back(size, size);
        waiting = left;
    }

    json::object list;
    for (Sprite& sprite : sprites) {
        Picture& from = sprite.picture;
        for (int y = 0; y < from.height; y++)
            std::copy_n(from.At(0, y), from.width * 4, pages[sprite.page].At(sprite.x, sprite.y + y));
        list[sprite.name] = {
            {"page", sprite.page},
            {"rect",
             {sprite.x + padding, sprite.y + padding, from.width - 2 * padding, from.height - 2 * padding}},
            {"size", {sprite.width, sprite.height}},
            {"pivot", json::value_from(sprite.pivot)},
            {"border", json::value_from(sprite.border)}};
    }

    fs::create_directories(target);
    json::array names;
    threads.clear();
    for (size_t i = 0; i < pages.size(); i++) {
        std::string name = "page_" + std::to_string(i) + ".png";
        names.emplace_back(name);
        threads.emplace_back([&, file = target / name, i] {
            try {
                WritePng(file, pages[i]);
            } catch (const std::exception& error) {
                std::fprintf(stderr, "%s\n", error.what());
                failures++;
            }
        });
    }
    for (std::thread& thread : threads) thread.join();
    if (failures) return 1;

    std::ofstream out(target / "sprites.json");
    out << json::value{{"scale", scale}, {"pages", names}, {"sprites", list}} << '\n';
    out.close();
    if (!out) throw std::runtime_error("cannot write " + (target / "sprites.json").string());
    return 0;
} catch (const std::exception& error) {
    std::fprintf(stderr, "pack_art: %s\n", error.what());
    return 1;
}
