#pragma once
#include <benchmark/benchmark.h>
#include "engine/app/app.h"
#include "engine/draw/batch.h"
#include "engine/draw/camera.h"
#include "engine/draw/draw_order.h"

// A sixtieth of a second, up to the vertices that the graphics card would get.
inline void PlayFrame(Batch& batch) {
    App::Frame(1.0 / 60);
    DrawOrder::Update();
    for (Camera* camera : Camera::All()) {
        batch.Begin(camera->GetView());
        DrawOrder::Draw(batch);
        benchmark::DoNotOptimize(batch.Vertices().data());
    }
}
