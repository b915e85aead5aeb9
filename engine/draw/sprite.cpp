/*
 * Keeps the sprites listed in the art folder by path, and those made from textures in a list of
 * their own that Find doesn't search. ReadAtlas fills in names, sizes and borders; a picture gets
 * its place in the atlas once Find has asked for it and pictures are wanted, in whichever order
 * the two happen. Both containers keep their elements where they are, so the pointers handed out
 * stay good.
 */
#include "engine/draw/sprite.h"
#include <boost/json.hpp>
#include <functional>
#include <list>
#include <map>
#include "base/file.h"
#include "base/log.h"
#include "engine/app/app.h"
#include "engine/draw/atlas.h"
#include "engine/draw/texture.h"

namespace json = boost::json;

namespace {
struct Listed {
    Sprite sprite;
    Atlas::Picture picture;
    bool isAskedFor = false;
};
std::map<std::string, Listed, std::less<>> sprites;
bool hasPictures = false;
std::list<Sprite> written;  // made from textures

float Number(const json::value& list, size_t index) { return list.at(index).to_number<float>(); }

// Does its work once for a sprite: a texture that is already set means that the place is known.
void GivePlace(Listed& listed) {
    if (!hasPictures || !listed.isAskedFor || listed.sprite.texture) return;
    Atlas::Place place = Atlas::Add(listed.picture);
    listed.sprite.texture = place.texture;
    listed.sprite.source = place.source;
}

void Read(const json::value& list, const std::string& folder) {
    for (auto& [path, entry] : list.at("sprites").as_object()) {
        // Reading again updates a known sprite in place, so pointers to it see the new values and
        // isAskedFor is kept.
        Listed& listed = sprites[path];
        Sprite& sprite = listed.sprite;
        size_t slash = path.rfind('/');
        sprite.folder = slash == path.npos ? "" : path.substr(0, slash);
        // Without a slash, npos + 1 wraps to 0 and the whole path is the name; "brick/normal"
        // gives "normal" in the folder "brick".
        sprite.name = path.substr(slash + 1);
        sprite.size = {Number(entry.at("size"), 0), Number(entry.at("size"), 1)};
        sprite.pivot = {Number(entry.at("pivot"), 0), Number(entry.at("pivot"), 1)};
        const json::value& border = entry.at("border");
        sprite.border = {Number(border, 0), Number(border, 1), Number(border, 2), Number(border, 3)};
        listed.picture = Atlas::Picture::From(entry, folder);
        GivePlace(listed);
    }
}
}  // namespace

void Sprite::ReadAtlas(bool withPictures) {
    // Must be set before Read, as GivePlace looks at it for sprites that were asked for earlier.
    hasPictures = withPictures;
    std::string folder = App::ContentFolder() + "/art/", file = folder + "sprites.json";
    try {
        Read(json::parse(ReadFile(file)), folder);
    } catch (const std::exception& error) {
        // Entries read before the error stay usable.
        LogError("The list of pictures ", file, " can't be used: ", error.what());
    }
}

const Sprite* Sprite::Find(std::string_view path) {
    auto at = sprites.find(path);
    if (at == sprites.end()) return nullptr;
    at->second.isAskedFor = true;
    GivePlace(at->second);
    return &at->second.sprite;
}

// Made at the first call and shared from then on. The squares are 4 pixels wide: pixel 0 is dark,
// pixel 4 is magenta, and pixel 68, one square across and one down, is dark again. At 100 / 16 =
// 6.25 units a pixel, it is 100 canvas units wide.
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

// Adds a new sprite at each call, even for the same texture, and none is ever removed, so keep the
// result instead of asking again. The texture is read here, so it can't be none, and it has to
// live as long as the sprite is drawn.
const Sprite* Sprite::From(const Texture* texture, float unitsPerPixel) {
    Sprite& sprite = written.emplace_back();
    sprite.texture = texture;
    sprite.source = {0, 0, 1, 1};
    sprite.size = Vector2{float(texture->Width()), float(texture->Height())} * unitsPerPixel;
    return &sprite;
}
