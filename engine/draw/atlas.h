#pragma once
#include <boost/json/fwd.hpp>
#include <string>
#include "base/math/vector.h"

struct Sprite;
class Texture;

// Where the art lies while the game runs. A picture gets its place on a page when it is first asked for, so
// what one scene shows lies together. Its pixels are read in the spare time of the next frames, or when its
// page is drawn before that, and only as fine as the window can show them.
namespace Atlas {
struct Picture {
    std::string file;           // engine/draw/picture_file.h
    int width = 0, height = 0;  // pixels of level 0, without margins
    float scale = 0;            // pixels per canvas unit

    static Picture From(const boost::json::value& entry, const std::string& folder);  // of sprites.json
};
struct Place {
    const Texture* texture;
    Rect source;
};

Place Add(const Picture& picture);
void Preload(const Sprite* sprite);  // now, behind a loading screen: for a large one that comes up in play
void EndFrame();  // reads ahead, and frees large pictures that are long unseen when they take too much

size_t BytesInUse();  // of graphics memory
}  // namespace Atlas
