/*
 * Sets up the board's frame, the camera and shakeable objects without a match, lets frames run and
 * checks what would be seen. Tests copy the templates they need and reach them through
 * GameBounds::instance, GlobalManager or the copied object itself.
 */
#include "core/global_manager.h"
#include "engine/app/input.h"
#include "engine/scenes/resources.h"
#include "match/board/bounds.h"
#include "match/show/camera_controller.h"
#include "match/show/shakeable.h"
#include "spare/match/show/sorting_order_y.h"
#include "tests/match/match_test.h"

namespace {
using Frame = EngineTest;

TEST_F(Frame, StandsAroundTheBoard) {
    Resources::Template("Match/Bounds")->Copy();
    GameBounds* bounds = GameBounds::instance;
    EXPECT_FLOAT_EQ(bounds->GetWidth(), 10.8f);
    EXPECT_FLOAT_EQ(bounds->topLeftCorner().x, -5.4f);
    EXPECT_FLOAT_EQ(bounds->topLeftCorner().y, 6.2f);
    EXPECT_FLOAT_EQ(bounds->centerLeftCorner().y, 0);
}

TEST_F(Frame, TheEdgeOfAPlayerInDangerPulses) {
    Resources::Template("Match/Bounds")->Copy();
    GameBounds* bounds = GameBounds::instance;
    auto* top = Object::CreateAsleep("Top")->Add<PlayerController>();
    top->Type = PlayerType::Top;
    Frames(2);
    float calm = bounds->upperLine->width;
    bounds->PlayerIsAlerted(top, true);
    // The width has to be past twice the calm one after just these 25 frames, so a change of the
    // pulse's pace can fail here.
    Frames(25);
    EXPECT_GT(bounds->upperLine->width, calm * 2);
    EXPECT_EQ(bounds->bottomLine->width, calm);
    bounds->PlayerIsAlerted(top, false);
    Frames(60);
    EXPECT_EQ(bounds->upperLine->width, calm);
}

TEST_F(Frame, TheCameraAlwaysSeesTheWholeWidth) {
    Object* object = Resources::Template("Match/Camera")->Copy();
    // Half the board is 5.4 wide, so a 1080 x 2340 screen needs 5.4 * 2340 / 1080 = 11.7. At 1536
    // x 2048, 7.2 would do, but the half height doesn't go below 9.6.
    struct Case {
        int width, height;
        float halfHeight;
    } cases[] = {{1080, 1920, 9.6f}, {1080, 2340, 11.7f}, {1536, 2048, 9.6f}, {1920, 1080, 9.6f}};
    for (auto [width, height, halfHeight] : cases) {
        Input::SetScreen(width, height);
        Frames(1);
        EXPECT_FLOAT_EQ(object->Get<Camera>()->halfHeight, halfHeight) << width << " x " << height;
    }
}

TEST_F(Frame, TheUpperPlayerSeesTheBoardTurnedOver) {
    Resources::Template("Match/Bounds")->Copy()->SetPosition({0, 1, 0});
    Object* object = Resources::Template("Match/Camera")->Copy();
    GlobalManager::CameraController->SetIsRotated(true);
    EXPECT_FLOAT_EQ(object->Position().y, 2);
    // A half turn may be given as 180 or as -180.
    EXPECT_FLOAT_EQ(std::abs(object->Angle()), 180);
    GlobalManager::CameraController->SetIsRotated(false);
    EXPECT_FLOAT_EQ(object->Angle(), 0);
}

TEST_F(Frame, ShakesAndComesBackToRest) {
    Object* camera = Resources::Template("Match/Camera")->Copy();
    Object* object = Object::Create("Look");
    object->SetLocalPosition({1, 2, 0});
    auto* shakeable = object->Add<Shakeable>();
    auto moved = [&] { return Vector2(object->LocalPosition() - Vector3(1, 2, 0)); };

    shakeable->ShakeWithDir({0, 1, 0}, -1);
    EXPECT_GT(moved().y, 0);
    EXPECT_EQ(moved().x, 0);
    CameraShakeTrigger::ShakeScreen(0);
    EXPECT_NE(camera->Position().x, 0);
    // The shake may take back only its own offset: restoring the position it began at would lose
    // these 5 units.
    object->SetLocalPosition(object->LocalPosition() + Vector3(5, 0, 0));  // its own ways stay in effect
    Frames(30);
    EXPECT_NEAR(moved().x, 5, 1e-5);
    EXPECT_NEAR(moved().y, 0, 1e-5);
    EXPECT_NEAR(camera->Position().x, 0, 1e-5);

    shakeable->Shake(10);
    // Switching the object off in mid-shake has to undo the offset at once, with no frame in
    // between.
    object->SetActive(false);
    EXPECT_NEAR(moved().y, 0, 1e-5);
}

TEST_F(Frame, WhatStandsLowerIsDrawnInFront) {
    Object* object = Object::Create("Object");
    // The order is -10 times the height, with midpoints going to even: 0.25 gives -2.5 and then
    // -2, 0.75 gives -7.5 and then -8.
    for (auto [y, order] : {std::pair(0.25f, -2), {0.75f, -8}, {-3.0f, 30}}) {
        object->SetPosition({0, y, 0});
        EXPECT_EQ(SortingOrderY::OrderOf(object), order) << y;
    }
}
}  // namespace
