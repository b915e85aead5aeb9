#include "engine/draw/sprite.h"
#include <boost/json.hpp>
#include <fstream>
#include <functional>
#include <iterator>
#include <list>
#include <map>
#include <thread>
#include <vector>
#include "engine/app/app.h"
#include "engine/draw/texture.h"
#include "base/log.h"

namespace json = boost::json;

namespace {
std::map<std::string, Sprite, std::less<>> sprites;
std::list<Sprite> written;  // made from textures

float Number(const json::value& list, size_t index) { return list.at(index).to_number<float>(); }

std::vector<const Texture*> ReadPages(const json::array& names, const std::string& folder) {
    std::vector<const Texture*> pages(names.size());
    std::vector<std::jthread> readers;
    for (size_t i = 0; i < names.size(); ++i)
        readers.emplace_back([&pages, i, file = folder + std::string(names[i].as_string())] {
            pages[i] = Texture::ReadPage(file);
        });
    readers.clear();  // waits for them
    return pages;
}

void Read(const json::value& atlas, const std::string& folder, bool withPictures) {
    std::vector<const Texture*> pages;
    if (withPictures) pages = ReadPages(atlas.at("pages").as_array(), folder);
    for (auto& [path, entry] : atlas.at("sprites").as_object()) {
        Sprite& sprite = sprites[path];
        size_t slash = path.rfind('/');
        sprite.folder = slash == path.npos ? "" : path.substr(0, slash);
        sprite.name = path.substr(slash + 1);
        sprite.size = {Number(entry.at("size"), 0), Number(entry.at("size"), 1)};
        sprite.pivot = {Number(entry.at("pivot"), 0), Number(entry.at("pivot"), 1)};
        const json::value& border = entry.at("border");
        sprite.border = {Number(border, 0), Number(border, 1), Number(border, 2), Number(border, 3)};
        if (!withPictures) continue;
        sprite.texture = pages.at(entry.at("page").to_number<size_t>());
        if (!sprite.texture) {
            sprite.texture = Sprite::StandIn()->texture;
            sprite.source = {0, 0, 1, 1};
            continue;
        }
        const json::value& rect = entry.at("rect");
        float width = float(sprite.texture->Width()), height = float(sprite.texture->Height());
        sprite.source = {Number(rect, 0) / width, Number(rect, 1) / height, Number(rect, 2) / width,
                         Number(rect, 3) / height};
    }
}
}  // namespace

void Sprite::ReadAtlas(bool withPictures) {
    std::string folder = App::ContentFolder() + "/art/", file = folder + "sprites.json";
    std::ifstream in(file, std::ios::binary);
    if (!in) return LogError("There is no list of pictures: ", file);
    try {
        Read(json::parse(std::string(std::istreambuf_iterator<char>(in), {})), folder, withPictures);
    } catch (const std::exception& error) {
        LogError("The list of pictures ", file, " can't be used: ", error.what());
    }
}

const Sprite* Sprite::Find(std::string_view path) {
    auto at = sprites.find(path);
    return at == sprites.end() ? nullptr : &at->second;
}

const Sprite* Sprite::StandIn() {
    static const Sprite* standIn = [] {
        constexpr int size = 16;
        Texture* texture = Texture::Create(size, size);
        for (int i = 0; i < size * size; ++i)
            texture->Write()[size_t(i)] =
                (i / size / 4 + i % size / 4) % 2 ? Pixel{255, 0, 255, 255} : Pixel{20, 20, 20, 255};
        return From(texture, 100.0f / size);
    }();
    return standIn;
}

const Sprite* Sprite::From(const Texture* texture, float unitsPerPixel) {
    Sprite& sprite = written.emplace_back();
    sprite.texture = texture;
    sprite.source = {0, 0, 1, 1};
    sprite.size = Vector2{float(texture->Width()), float(texture->Height())} * unitsPerPixel;
    return &sprite;
}
