#pragma once
#include <vector>
#include "base/math/matrix.h"
#include "base/math/vector.h"
#include "engine/draw/quads.h"
#include "engine/objects/layers.h"

class Camera;
class Material;
struct Sprite;

// What a camera sees: a rectangle in the world, perhaps turned.
struct View {
    Vector2 center;
    Vector2 right{1, 0};  // of the screen, in the world, of length 1
    Vector2 halfSize{5.4f, 9.6f};
    float pixel = 0.01f;  // world units
    LayerMask layers = everyLayer;
    const Camera* camera = nullptr;

    Vector2 Up() const { return {-right.y, right.x}; }
    bool operator==(const View&) const = default;
};

// What is drawn through one camera: a list of quads, cut only where the texture or the clipping changes.
// Additive light is a colour without alpha here, and so needs no cut.
class Batch {
public:
    using Vertex = Quads::Vertex;
    using Run = Quads::Run;

    void Begin(const View& view);
    const View& GetView() const { return _view; }
    bool Sees(Vector2 lowest, Vector2 highest) const {  // anything of this upright box?
        return highest.x > _lowest.x && highest.y > _lowest.y && lowest.x < _highest.x &&
               lowest.y < _highest.y;
    }

    // What follows is seen only in this box of the screen: pixels from the lower left of the view. None ends
    // it.
    void Clip(const Rect* pixels);
    Vector2 ToPixels(Vector2 world) const;

    // Room for quads, 4 vertices each: lower left, lower right, upper left, upper right.
    Vertex* Add(const Texture* texture, size_t quads = 1, const Material* material = nullptr);
    void Add(const Quads& quads);

    // A picture over an area of a space; with `sliced` its borders keep their size.
    void AddSprite(const Sprite& sprite, const Matrix& space, Rect area, Color color,
                   const Material* material = nullptr, bool sliced = false);

    const std::vector<Vertex>& Vertices() const { return _quads.vertices; }
    const std::vector<Run>& Runs() const { return _quads.runs; }
    const std::vector<Vector2>& Second() const { return _quads.second; }  // may end early
    struct Clipping {
        Rect pixels;
        size_t firstQuad;  // until the next one begins
        bool isOn;
        bool operator==(const Clipping&) const = default;
    };
    const std::vector<Clipping>& Clippings() const { return _clippings; }

    bool operator==(const Batch&) const = default;

private:
    View _view;
    Vector2 _lowest, _highest;  // corners of the upright box around the view
    Quads _quads;
    std::vector<Clipping> _clippings;

    void FindCorners(const Rect& pixels);
};

// Where the three parts of a sliced picture begin and end along one axis. When there is no room for the
// borders, they shrink.
struct Cut {
    float place, source;
};
void Slice(Cut (&cuts)[4], float from, float length, float sourceFrom, float sourceLength, float borderFrom,
           float borderTo, float size, float unitsPerUnit);

// The material, if its own shader draws it.
const Material* WithShader(const Material* material);

Pixel PackColor(Color color, const Material* material = nullptr);
