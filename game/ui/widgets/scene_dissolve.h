#pragma once
#include <memory>
#include "base/describe.h"
#include "engine/draw/image_effect.h"
#include "engine/draw/material.h"
#include "engine/objects/behaviour.h"

// Lets a frozen picture of its camera dissolve into the running one. The picture is taken once: the next
// dissolve begins with the same.
class SceneDissolvePostprocess : public Behaviour, public IImageEffect {
public:
    Ref<Material> material;

    void Dissolve(float startProgress, float targetProgress, float time, bool disableAfterEnd);  // seconds
    const Material* GetMaterial() const { return _material.get(); }

    void Awake() override;
    void OnRenderImage(const RenderTarget& source, RenderTarget* destination) override;

private:
    std::unique_ptr<Material> _material;  // its own
    std::unique_ptr<RenderTarget> _snapshot;
    bool _makeSnapshot = true;

    void MakeSnapshot(const RenderTarget& source);
    Routine Run(float startProgress, float targetProgress, float time, bool disableAfterEnd);

    BOOST_DESCRIBE_CLASS(SceneDissolvePostprocess, (Behaviour), (material), (), (_makeSnapshot))
};
