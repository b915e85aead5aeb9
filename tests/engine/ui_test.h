#pragma once
#include "engine/app/input.h"
#include "engine/draw/camera.h"
#include "engine/ui/canvas.h"
#include "engine/ui/rect_transform.h"
#include "tests/engine/engine_test.h"

// A canvas on a screen of 540 x 960 pixels, so that a pixel is two canvas units.
class UiTest : public EngineTest {
protected:
    Camera* camera;
    Object* canvas;

    void SetUp() override {
        EngineTest::SetUp();
        Input::SetScreen(540, 960);
        Object* eye = Object::Create("Camera");
        eye->tag = "MainCamera";
        camera = eye->Add<Camera>();
        canvas = Object::Create("Canvas");
        canvas->Add<Canvas>();
    }

    static Object* Add(const char* name, Object* parent, Vector2 size, Vector2 at = {}) {
        Object* object = Object::Create(name, parent);
        auto* rect = object->Add<RectTransform>();
        rect->SetSizeDelta(size);
        rect->SetAnchoredPosition(at);
        return object;
    }

    // The pixel where a point of the canvas is seen, counted from its middle.
    static Vector2 OnScreen(Vector2 at) { return at / 2 + Vector2{270, 480}; }
    void Touch(TouchPhase phase, Vector2 at, long finger = 1) {
        Input::FeedTouch(finger, phase, OnScreen(at));
        Frames(1);
    }
    void Tap(Vector2 at) {
        Touch(TouchPhase::Began, at);
        Touch(TouchPhase::Ended, at);
    }
};
