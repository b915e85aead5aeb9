#pragma once
#include <memory>
#include "engine/draw/texture.h"

class Camera;
class Material;
struct CameraPicture;

// A picture that is drawn into. Its row 0 is the lower one.
class RenderTarget {
public:
    RenderTarget(int width, int height);
    ~RenderTarget();
    RenderTarget(const RenderTarget&) = delete;
    int Width() const { return _texture->Width(); }
    int Height() const { return _texture->Height(); }
    const Texture* GetTexture() const { return _texture.get(); }

private:
    friend class ImageEffects;
    std::unique_ptr<Texture> _texture;
    unsigned _frameBuffer = 0;
};

// A behaviour on a camera's object that changes what the camera shows. Several work one after the other.
class IImageEffect {
public:
    virtual ~IImageEffect() = default;
    // Must fill the destination, by ImageEffects::Copy. None is the screen.
    virtual void OnRenderImage(const RenderTarget& source, RenderTarget* destination) = 0;
};

class ImageEffects {
public:
    // Plainly, or through a material's shader, which finds the source as its `picture`.
    static void Copy(const RenderTarget& source, RenderTarget* destination,
                     const Material* material = nullptr);
    // One camera, now. Headless, nothing is drawn.
    static void Render(const Camera* camera);
    static void Render(const CameraPicture& picture);

private:
    friend class Drawing;
    static void DrawInto(RenderTarget* target);  // none is the camera's part of the screen
    static void Stop();
};
