/*
 * Draws the picture of one camera and passes it through the camera's effects. Without effects it
 * goes straight to the window; otherwise two render targets take turns as source and destination,
 * and the last effect writes to the window. Render sets the camera's box, which DrawInto and Copy
 * read, so an effect calls Copy from within its OnRenderImage.
 */
#include "engine/draw/image_effect.h"
#include <GLES3/gl3.h>
#include <algorithm>
#include <vector>
#include "base/log.h"
#include "engine/app/app.h"
#include "engine/draw/camera.h"
#include "engine/draw/camera_picture.h"
#include "engine/objects/object.h"

namespace {
PixelBox cameraBox;                        // the part of the screen that the present camera fills
std::unique_ptr<RenderTarget> targets[2];  // between a camera and its effects

RenderTarget* FindTarget(int index, int width, int height) {
    auto& target = targets[index];
    // All cameras share the two targets. Another size replaces one, and pointers to the old one
    // are then dead.
    if (!target || target->Width() != width || target->Height() != height)
        target = std::make_unique<RenderTarget>(width, height);
    return target.get();
}

void ShowTo(const PixelBox& box) {
    glViewport(box.left, box.bottom, box.right - box.left, box.top - box.bottom);
    // glClear ignores the viewport, so the scissor box is what keeps it to this part.
    glScissor(box.left, box.bottom, box.right - box.left, box.top - box.bottom);
}
}  // namespace

RenderTarget::RenderTarget(int width, int height)
    : _texture(new Texture(Texture::Kind::Target, std::max(width, 1), std::max(height, 1))) {
    if (App::IsHeadless()) return;
    _texture->Bind();
    glGenFramebuffers(1, &_frameBuffer);
    glBindFramebuffer(GL_FRAMEBUFFER, _frameBuffer);
    glFramebufferTexture2D(GL_FRAMEBUFFER, GL_COLOR_ATTACHMENT0, GL_TEXTURE_2D, _texture->_handle, 0);
    glBindFramebuffer(GL_FRAMEBUFFER, 0);
}

RenderTarget::~RenderTarget() {
    if (App::IsHeadless()) return;
    glDeleteFramebuffers(1, &_frameBuffer);
    glDeleteTextures(1, &_texture->_handle);
}

void ImageEffects::DrawInto(RenderTarget* target) {
    glBindFramebuffer(GL_FRAMEBUFFER, target ? target->_frameBuffer : 0);
    ShowTo(target ? PixelBox{0, 0, target->Width(), target->Height()} : cameraBox);
    if (target) target->_texture->Upload(0, 0);  // no rows, but a new version
}

void ImageEffects::Copy(const RenderTarget& source, RenderTarget* destination, const Material* material) {
    if (App::IsHeadless()) return;
    DrawInto(destination);
    // A target still holds an earlier picture, which blending would let through. The screen isn't
    // cleared, as other cameras may have drawn there.
    if (destination) {
        glClearColor(0, 0, 0, 0);
        glClear(GL_COLOR_BUFFER_BIT);
    }
    static Batch sheet;
    View view;
    view.halfSize = {1, 1};
    sheet.Begin(view);
    Batch::Vertex* v = sheet.Add(source.GetTexture(), 1, WithShader(material));
    constexpr Pixel white{255, 255, 255, 255};
    for (int i = 0; i < 4; ++i) {
        // Corner 0 is (-1, -1) with texture (0, 0), and corner 3 is (1, 1) with (1, 1). Row 0 of a
        // target is the lower one, so nothing is flipped.
        float x = float(i % 2), y = float(i / 2);
        v[i] = {{x * 2 - 1, y * 2 - 1}, {x, y}, white};
    }
    BatchSender::Send(sheet, cameraBox);
}

void ImageEffects::Render(const Camera* camera) {
    if (App::IsHeadless()) return;
    static CameraPicture picture;  // kept for its memory
    picture.Take(*camera);
    Render(picture);
}

void ImageEffects::Render(const CameraPicture& picture) {
    if (picture.box.IsEmpty()) return;
    cameraBox = picture.box;
    const int width = cameraBox.Width(), height = cameraBox.Height();
    const std::vector<IImageEffect*>& effects = picture.effects;
    RenderTarget* target = effects.empty() ? nullptr : FindTarget(0, width, height);
    DrawInto(target);
    if (picture.clears || target) {
        // A camera that doesn't clear starts its target transparent, so that what lies below in
        // the window can show through in the end.
        const Color color = picture.clears ? picture.background.WithAlpha(1) : Color{0, 0, 0, 0};
        glClearColor(color.r, color.g, color.b, color.a);
        glClear(GL_COLOR_BUFFER_BIT);
    }
    BatchSender::Send(picture.batch, target ? PixelBox{0, 0, width, height} : cameraBox);

    for (size_t i = 0; i < effects.size(); ++i) {
        // Three effects go from target 0 to 1, from 1 to 0, and from 0 to the screen, so none
        // reads what it writes.
        RenderTarget* next = i + 1 < effects.size() ? FindTarget(int(i + 1) % 2, width, height) : nullptr;
        try {
            // After a failure the chain goes on with whatever the destination holds.
            effects[i]->OnRenderImage(*target, next);
        } catch (const std::exception& error) {
            LogError("An image effect failed on ", picture.batch.GetView().camera->object->Path(), ": ",
                     error.what());
        }
        target = next;
    }
    glBindFramebuffer(GL_FRAMEBUFFER, 0);
}

void ImageEffects::Stop() {
    // The targets are globals, whose own destruction would come only after the graphics have been
    // stopped.
    for (auto& target : targets) target.reset();
}
