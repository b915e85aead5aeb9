#include <gmock/gmock.h>
#include "engine/ui/image.h"
#include "spare/ui/widgets/texture_mixer.h"
#include "tests/engine/ui_test.h"
#include "ui/widgets/color_grading.h"
#include "ui/widgets/scene_dissolve.h"

using Effects = UiTest;

TEST_F(Effects, GradingFollowsItsStrength) {
    Object* eye = Object::CreateAsleep("Eye");
    eye->Add<Camera>();
    auto* grading = eye->Add<FastLUTPostprocess>();
    ColorTable table;
    grading->lutTexture = &table;
    eye->Wake();
    auto strength = [&] { return grading->GetMaterial()->GetFloat("_LUTVisibility"); };
    grading->SetLutVisibility(0.5f, 0);
    EXPECT_EQ(strength(), 0.5f);
    grading->SetLutVisibility(1, 1);
    Frames(30);
    EXPECT_NEAR(strength(), 0.75f, 0.02);
    Frames(32);
    EXPECT_EQ(strength(), 1);
    grading->SetLutVisibility(0, 1);
    EXPECT_FALSE(grading->IsEnabled()) << "without a fade";
}

TEST_F(Effects, TablesChangeColours) {
    ColorTable table;
    Color orange{1, 0.5f, 0};
    EXPECT_EQ(table.Graded(orange), orange);
    table.saturation = 0;
    Color gray = table.Graded(orange);
    EXPECT_EQ(gray.r, gray.b);
    table.lights = {1, 0, 0};
    EXPECT_EQ(table.Graded({1, 1, 1}), (Color{1, 0, 0}));
}

TEST_F(Effects, ADissolveEndsAtItsTarget) {
    Material flakes;
    flakes.shader = "Dissolve";
    Object* eye = Object::CreateAsleep("Eye");
    eye->Add<Camera>();
    auto* dissolve = eye->Add<SceneDissolvePostprocess>();
    dissolve->material = &flakes;
    eye->Wake();
    EXPECT_FALSE(dissolve->IsEnabled());
    dissolve->Dissolve(0, 1, 0.5f, true);
    Frames(15);
    EXPECT_NEAR(dissolve->GetMaterial()->GetFloat("_Progress"), 0.5f, 0.02);
    EXPECT_TRUE(dissolve->IsEnabled());
    Frames(17);
    EXPECT_EQ(dissolve->GetMaterial()->GetFloat("_Progress"), 1);
    EXPECT_FALSE(dissolve->IsEnabled());
    EXPECT_EQ(flakes.GetFloat("_Progress"), 0) << "others may use the material";
}

TEST_F(Effects, ChannelsArePackedIntoOnePicture) {
    Texture *first = Texture::Create(2, 1), *second = Texture::Create(1, 1);
    first->Write()[0] = {200, 100, 0, 255};
    first->Write()[1] = {10, 20, 30, 40};
    second->Write()[0] = {0, 0, 50, 0};
    TamsoTools::Tools::Rendering::TextureMixer mixer{
        {first, {1, 0, 0, 0}}, {first, {0.5f, 0.5f, 0, 0}}, {second, {0, 0, 1, 0}}, {}};
    Texture* mixed = mixer.MixTextures();
    EXPECT_EQ(mixed->Pixels()[0], (Pixel{200, 150, 50, 0}));
    EXPECT_EQ(mixed->Pixels()[1], (Pixel{10, 15, 50, 0}));
}
