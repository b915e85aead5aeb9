/*
 * Blends a still picture of a camera into its running one by moving a material's "_Progress".
 * Dissolve switches the component on and renders the camera once, which makes OnRenderImage take
 * the snapshot; a routine then moves the progress frame by frame.
 */
#include "ui/widgets/scene_dissolve.h"
#include "base/register.h"
#include "engine/app/time.h"
#include "engine/draw/camera.h"
#include "engine/objects/object.h"

void SceneDissolvePostprocess::Awake() {
    // The first picture drawn while this is on becomes the snapshot, so it stays off until
    // Dissolve.
    SetEnabled(false);
    if (material) _material = material->Copy();
}

void SceneDissolvePostprocess::Dissolve(float startProgress, float targetProgress, float time,
                                        bool disableAfterEnd) {
    SetEnabled(true);
    ImageEffects::Render(Get<Camera>());  // before anything changes: this is the picture that stays
    StartRoutine(Run(startProgress, targetProgress, time, disableAfterEnd));
}

void SceneDissolvePostprocess::OnRenderImage(const RenderTarget& source, RenderTarget* destination) {
    if (_material && _makeSnapshot && !_snapshot) MakeSnapshot(source);
    ImageEffects::Copy(source, destination, _material.get());
}

void SceneDissolvePostprocess::MakeSnapshot(const RenderTarget& source) {
    _snapshot = std::make_unique<RenderTarget>(source.Width(), source.Height());
    // Copied without the material, so that the snapshot holds the plain picture.
    ImageEffects::Copy(source, _snapshot.get());
    _makeSnapshot = false;
    _material->SetTexture("_SnapshotTex", _snapshot->GetTexture());
}

Routine SceneDissolvePostprocess::Run(float startProgress, float targetProgress, float time,
                                      bool disableAfterEnd) {
    if (!_material) co_return;
    auto show = [this](float progress) {
        if (_material) _material->SetFloat("_Progress", progress);
    };
    for (float elapsed = 0; elapsed < time; elapsed += Time::Delta()) {
        show(Lerp(startProgress, targetProgress, elapsed / time));
        co_await NextFrame{};
    }
    // Reached at once when the time is 0, and needed otherwise because the loop ends before the
    // full share.
    show(targetProgress);
    if (disableAfterEnd) SetEnabled(false);
}

REGISTER(SceneDissolvePostprocess);
