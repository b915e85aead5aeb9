/*
 * Gives shaders the pointer's place in the world, the camera's z and a smoothed sign of the held
 * button, whenever one of these changes.
 */
#include "spare/ui/widgets/pointer_shader_position.h"
#include <algorithm>
#include "base/register.h"
#include "engine/app/input.h"
#include "engine/app/time.h"
#include "engine/draw/camera.h"
#include "engine/draw/material.h"
#include "engine/objects/object.h"

void PointerToGlobalShaderPos::Update() {
    const Camera* camera = Camera::Main();
    if (!camera) return;
    Vector2 place = camera->ScreenToWorld(Input::PointerPosition());
    float pressed = Input::IsButtonHeld() ? 1 : 0, shown = _lastWorldPos[3];
    // Capped at 1 against overshooting: at speed 10, 0.05 s goes half the way, 0.2 s all of it.
    shown += (pressed - shown) * std::min(1.0f, Time::Delta() * visibilitySmoothSpeed);
    std::array<float, 4> now{place.x, place.y, camera->object->Position().z, shown};
    if (now == _lastWorldPos) return;
    _lastWorldPos = now;
    Material::SetGlobal(propertyWorldPosName, now);
}

REGISTER(PointerToGlobalShaderPos);
