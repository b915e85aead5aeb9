#include "engine/draw/image_effect.h"
#include <GLES3/gl3.h>
#include <algorithm>
#include <vector>
#include "base/log.h"
#include "engine/app/app.h"
#include "engine/draw/batch.h"
#include "engine/draw/batch_sender.h"
#include "engine/draw/camera.h"
#include "engine/draw/draw_order.h"
#include "engine/objects/object.h"

namespace {
Batch batch;
PixelBox cameraBox;                        // the part of the screen that the present camera fills
std::unique_ptr<RenderTarget> targets[2];  // between a camera and its effects

RenderTarget* FindTarget(int index, int width, int height) {
    auto& target = targets[index];
    if (!target || target->Width() != width || target->Height() != height)
        target = std::make_unique<RenderTarget>(width, height);
    return target.get();
}

void ShowTo(const PixelBox& box) {
    glViewport(box.left, box.bottom, box.right - box.left, box.top - box.bottom);
    glScissor(box.left, box.bottom, box.right - box.left, box.top - box.bottom);
}

std::vector<IImageEffect*> EffectsOf(const Camera& camera) {
    std::vector<IImageEffect*> effects;
    for (Behaviour* behaviour : camera.object->Behaviours())
        if (auto* effect = dynamic_cast<IImageEffect*>(behaviour); effect && behaviour->IsActiveAndEnabled())
            effects.push_back(effect);
    return effects;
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
}

void ImageEffects::Copy(const RenderTarget& source, RenderTarget* destination, const Material* material) {
    if (App::IsHeadless()) return;
    DrawInto(destination);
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
        float x = float(i % 2), y = float(i / 2);
        v[i] = {{x * 2 - 1, y * 2 - 1}, {x, y}, white};
    }
    BatchSender::Send(sheet, cameraBox);
}

void ImageEffects::Render(const Camera* camera) {
    if (App::IsHeadless()) return;
    Rect rect = camera->PixelRect();
    if (rect.width < 1 || rect.height < 1) return;
    cameraBox = PixelBox::From(rect);
    int width = cameraBox.right - cameraBox.left, height = cameraBox.top - cameraBox.bottom;
    std::vector<IImageEffect*> effects = EffectsOf(*camera);
    RenderTarget* picture = effects.empty() ? nullptr : FindTarget(0, width, height);
    DrawInto(picture);
    if (camera->clears || picture) {
        const Color& color = camera->background;
        glClearColor(camera->clears ? color.r : 0, camera->clears ? color.g : 0, camera->clears ? color.b : 0,
                     camera->clears ? 1 : 0);
        glClear(GL_COLOR_BUFFER_BIT);
    }
    DrawOrder::Update();
    batch.Begin(camera->GetView());
    DrawOrder::Draw(batch);
    BatchSender::Send(batch, picture ? PixelBox{0, 0, width, height} : cameraBox);

    for (size_t i = 0; i < effects.size(); ++i) {
        RenderTarget* next = i + 1 < effects.size() ? FindTarget(int(i + 1) % 2, width, height) : nullptr;
        try {
            effects[i]->OnRenderImage(*picture, next);
        } catch (const std::exception& error) {
            LogError("An image effect failed on ", camera->object->Path(), ": ", error.what());
        }
        picture = next;
    }
    glBindFramebuffer(GL_FRAMEBUFFER, 0);
}

void ImageEffects::Stop() {
    for (auto& target : targets) target.reset();
}
