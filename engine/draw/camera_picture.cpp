/*
 * Takes down what one camera shows: its box, settings, active image effects and filled batch, with
 * the version of each run's texture and the looks of its materials.
 */
#include "engine/draw/camera_picture.h"
#include "engine/draw/camera.h"
#include "engine/draw/draw_order.h"
#include "engine/draw/image_effect.h"
#include "engine/draw/texture.h"
#include "engine/objects/object.h"

void CameraPicture::Take(const Camera& camera) {
    box = PixelBox::From(camera.PixelRect());
    background = camera.background;
    clears = camera.clears;
    effects.clear();
    for (Behaviour* behaviour : camera.object->Behaviours())
        if (auto* effect = dynamic_cast<IImageEffect*>(behaviour); effect && behaviour->IsActiveAndEnabled())
            effects.push_back(effect);

    textures.clear();
    materials.clear();
    batch.Begin(camera.GetView());
    // Begin has already emptied the batch, so nothing of the last picture stays behind.
    if (box.IsEmpty()) return;
    DrawOrder::Update();
    DrawOrder::Draw(batch);
    const Material* material = nullptr;
    for (const Batch::Run& run : batch.Runs()) {
        textures.push_back(run.texture->Version());
        // One entry for each change to a material, not for each run: A, A, none, A gives two,
        // while textures gets four.
        if (run.material && run.material != material) materials.push_back(run.material->GetLook());
        material = run.material;
    }
}
