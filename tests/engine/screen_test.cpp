/*
 * Draws small scenes with OpenGL and reads the pixels back, from a saved screenshot or, to learn
 * whether a frame was drawn at all, straight from the frame buffer. The fixture starts the engine
 * and adds a camera with a blue background. Most tests then place pictures, call Shoot to draw a
 * frame and fill pixels, and ask At for the colour at a point of the world. TearDown stops the
 * engine and compares the count of logged errors, so a test that provokes one has to update errors
 * itself.
 */
#include <GLES3/gl3.h>
#include <SDL.h>
#include <gtest/gtest.h>
#include <png.h>
#include <sanitizer/lsan_interface.h>
#include <cstdlib>
#include <functional>
#include <optional>
#include "base/file.h"
#include "base/log.h"
#include "engine/app/app.h"
#include "engine/app/input.h"
#include "engine/app/window.h"
#include "engine/draw/atlas.h"
#include "engine/draw/camera.h"
#include "engine/draw/drawing.h"
#include "engine/draw/image_effect.h"
#include "engine/draw/material.h"
#include "engine/draw/sprite_renderer.h"
#include "engine/draw/texture.h"
#include "engine/objects/object.h"
#include "engine/ui/canvas.h"
#include "engine/ui/image.h"
#include "engine/ui/mask.h"
#include "engine/ui/rect_transform.h"
#include "testing/temporary_folder.h"

namespace {
// What reaches the screen, drawn by the processor into a window that nobody sees: 10 pixels a world unit.
class Screen : public testing::Test {
protected:
#ifdef __SANITIZE_ADDRESS__
    // What this thread allocates while this member lives is not reported as a leak. in_place
    // builds it inside the optional, with no temporary whose end would switch the reports on
    // again.
    std::optional<__lsan::ScopedDisabler> driversKeepSomeMemory{std::in_place};
#endif
    Camera* camera = nullptr;
    std::vector<Pixel> pixels;
    // Taken when the fixture is built, so errors while the engine starts count as well.
    int errors = ErrorCount();

    void SetUp() override {
        // Set before App::Start, because SDL and OpenAL choose their drivers when they are opened.
        setenv("SDL_VIDEODRIVER", "offscreen", 1);
        setenv("ALSOFT_DRIVERS", "null", 1);
        App::Options options;
        options.contentFolder = BesideProgram("content");
        options.width = 90;
        options.height = 160;
        App::Start(options);
        Object* eye = Object::Create("Camera");
        eye->tag = "MainCamera";
        camera = eye->Add<Camera>();
        // The height of 160 pixels shows y from -8 to 8, so the width of 90 shows x from -4.5 to
        // 4.5.
        camera->halfHeight = 8;
        camera->background = {0, 0, 1, 1};
    }
    void TearDown() override {
        // Stopping comes first, so that errors of the shutdown are counted too.
        App::Stop();
        EXPECT_EQ(ErrorCount(), errors);
    }

    static SpriteRenderer* AddPicture(const Texture* texture, Vector2 at, Vector2 scale) {
        auto* picture = Object::Create("Picture")->Add<SpriteRenderer>();
        picture->sprite = Sprite::From(texture, 100);
        picture->object->SetPosition(at);
        picture->object->SetLocalScale({scale.x, scale.y, 1});
        return picture;
    }
    static Texture* Plain(Pixel color) {
        Texture* texture = Texture::Create(1, 1);
        texture->Write()[0] = color;
        texture->Upload();
        return texture;
    }

    void Shoot() {
        App::Frame(0.01);
        TemporaryFolder folder;
        std::string file = folder.path + "/screen.png";
        ASSERT_TRUE(Drawing::SaveScreenshot(file));
        png_image image{};
        // libpng wants the version set and the other fields zero before it reads the header.
        image.version = PNG_IMAGE_VERSION;
        ASSERT_TRUE(png_image_begin_read_from_file(&image, file.c_str()));
        // Reading the header stores the file's own format here, so the wanted one must be set
        // after it: four bytes a pixel, as in Pixel.
        image.format = PNG_FORMAT_RGBA;
        pixels.resize(size_t(image.width) * image.height);
        ASSERT_TRUE(png_image_finish_read(&image, nullptr, pixels.data(), 0, nullptr));
        // At counts on rows of 90 pixels and would look in wrong places with another width.
        ASSERT_EQ(image.width, 90u);
    }
    // A mark in the corner stays until something is drawn.
    static bool DrawsInAFrame() {
        // A frame that draws covers this magenta, which the scenes here do not use. A skipped
        // frame leaves it to be read back unchanged.
        const Pixel mark{255, 0, 255, 255};
        glScissor(0, 0, 1, 1);
        glClearColor(1, 0, 1, 1);
        glClear(GL_COLOR_BUFFER_BIT);
        App::Frame(0.01);
        Pixel corner;
        glReadPixels(0, 0, 1, 1, GL_RGBA, GL_UNSIGNED_BYTE, &corner);
        return corner != mark;
    }
    // Rows run down while y points up, hence 8 - y. The point (0, 0) is row 80, column 45. The
    // point has to lie in view: y = -8 would already be row 160, one past the end.
    Pixel At(float x, float y) const { return pixels[size_t((8 - y) * 10) * 90 + size_t((x + 4.5f) * 10)]; }
};
constexpr Pixel blue{0, 0, 255, 255}, red{255, 0, 0, 255}, green{0, 255, 0, 255};
}  // namespace

TEST_F(Screen, ShowsPicturesInTheirPlacesAndColours) {
    Texture* texture = Texture::Create(1, 2);
    texture->Write()[0] = red;  // the upper half
    texture->Write()[1] = {0, 255, 0, 128};
    // One by two pixels scaled by 2 cover x from 1 to 3 and y from 2 to 6, and the colours meet at
    // y 4.
    AddPicture(texture, {2, 4}, {2, 2});
    Shoot();
    EXPECT_EQ(At(0, 0), blue);
    EXPECT_EQ(At(2, 5.5f), red);
    // Green with alpha 128 over blue gives 128 of green and leaves 255 - 128 = 127 of blue.
    Pixel mixed = At(2, 2.5f);
    EXPECT_NEAR(mixed.g, 128, 2);
    EXPECT_NEAR(mixed.b, 127, 2);
    EXPECT_EQ(At(3.2f, 5.5f), blue);
}

TEST_F(Screen, ShowsAShrunkPictureAsTheMeanOfItsPixels) {
    Texture* texture = Texture::Create(200, 150);
    for (size_t i = 0; i < texture->Write().size(); ++i) texture->Write()[i] = i % 4 ? green : red;
    texture->Upload();
    // The picture shrinks to 1.2 units, 12 pixels each way, so a screen pixel spans about 17 x 12
    // of its pixels. One in four is red, which makes 255 / 4 = 64 of red and 191 of green; reading
    // only a few of them would miss this mean.
    AddPicture(texture, {0, 0}, {0.006f, 0.008f});
    Shoot();
    EXPECT_NEAR(At(0, 0).r, 64, 3);
    EXPECT_NEAR(At(0, 0).g, 191, 3);
}

TEST_F(Screen, ClipsWhatIsUnderMasks) {
    Object* canvas = Object::Create("Canvas");
    canvas->Add<Canvas>();
    Object* window = Object::Create("Window", canvas);
    window->Add<RectTransform>()->SetSizeDelta({480, 480});  // 4 world units
    window->Add<Mask>();
    Object* sheet = Object::Create("Sheet", window);
    // By the scale of the window, 120 to a unit, the sheet is over 16 units wide and high and
    // would fill the view. Blue at 2.2 is therefore the work of the mask.
    sheet->Add<RectTransform>()->SetSizeDelta({2000, 2000});
    sheet->Add<Image>()->SetColor({1, 0, 0, 1});
    Object* after = Object::Create("After", canvas);
    // 720 / 120 puts this 6 units above the middle, outside the masked window.
    after->Add<RectTransform>()->SetAnchoredPosition({0, 720});
    after->Add<Image>()->SetColor({0, 1, 0, 1});
    Shoot();
    EXPECT_EQ(At(1.9f, 1.9f), red);
    EXPECT_EQ(At(2.2f, 1.9f), blue);
    EXPECT_EQ(At(0, -2.2f), blue);
    EXPECT_EQ(At(0, 6), green) << "the mask ends with its object";
}

TEST_F(Screen, DrawsThroughTheShadersOfMaterials) {
    Material colored, broken;
    colored.shader = "Tamso/GUI/Colored";
    // The copy has values of its own: green set on it must not colour the picture drawn with the
    // original.
    std::unique_ptr<Material> copy = colored.Copy();
    copy->SetColor("_Color", {0, 1, 0, 1});
    AddPicture(Plain({255, 255, 255, 255}), {-3, 0}, {1, 1})->material = &colored;
    AddPicture(Plain({255, 255, 255, 255}), {0, 0}, {1, 1})->material = copy.get();
    AddPicture(Plain(red), {3, 0}, {1, 1});
    Shoot();
    EXPECT_EQ(At(-3, 0), (Pixel{255, 255, 255, 255}));
    EXPECT_EQ(At(0, 0), green);
    EXPECT_EQ(At(3, 0), red);

    broken.shader = "Missing";
    AddPicture(Plain(red), {0, 3}, {1, 1})->material = &broken;
    Shoot();
    EXPECT_EQ(At(0, 3), red) << "drawn as usual";
    EXPECT_EQ(ErrorCount(), errors + 1) << "told once";
    // Counts the expected error in, or TearDown would fail because of it.
    errors = ErrorCount();
}

namespace {
// Passes the image on through its material, so the name of the shader decides what the effect
// does.
struct Effect : Behaviour, IImageEffect {
    Material material;
    void OnRenderImage(const RenderTarget& source, RenderTarget* destination) override {
        ImageEffects::Copy(source, destination, &material);
    }
};
}  // namespace

TEST_F(Screen, PassesThroughTheEffectsOfItsCamera) {
    AddPicture(Plain(red), {2, 4}, {2, 2});
    Texture* table = Texture::CreateTable(2);  // swaps red and green
    // The index counts red first, then green, then blue: i = r + 2g + 4b. Red is written from the
    // digit of green and green from that of red, so entry 1, pure red, holds (0, 255, 0). Blue
    // stays.
    for (size_t i = 0; i < 8; ++i)
        table->Write()[i] = {uint8_t(i / 2 % 2 * 255), uint8_t(i % 2 * 255), uint8_t(i / 4 * 255), 255};
    EXPECT_TRUE(Texture::CanUseTables());
    auto* grading = camera->object->Add<Effect>();
    grading->material.shader = "Grading";
    grading->material.SetTexture("_LUTTex", table);
    grading->material.SetFloat("_LUTVisibility", 1);
    grading->material.SetKeyword("HIGH_COLOR_RANGE", true);
    Shoot();
    EXPECT_EQ(At(2, 4), green);
    EXPECT_EQ(At(2, -4), blue) << "upright";

    auto* gray = camera->object->Add<Effect>();
    gray->material.shader = "Grayscale";
    Shoot();
    // The usual weight of green, 0.587, gives 0.587 * 255 = 150. Red would give 0.299 * 255 = 76,
    // so the gray is made from the graded image and not from the scene.
    EXPECT_NEAR(At(2, 4).r, 150, 2) << "one after the other";
    gray->SetEnabled(false);
    grading->SetEnabled(false);

    auto* dissolve = camera->object->Add<Effect>();
    // Nothing is drawn into this target. The dissolve starts by showing it alone, and at _Progress
    // 1 only the scene is left.
    RenderTarget snapshot(90, 160);
    dissolve->material.shader = "Dissolve";
    dissolve->material.SetTexture("_SnapshotTex", snapshot.GetTexture());
    Shoot();
    EXPECT_EQ(At(2, 4), (Pixel{0, 0, 0, 255})) << "all of it is still the empty snapshot";
    dissolve->material.SetFloat("_Progress", 1);
    Shoot();
    EXPECT_EQ(At(2, 4), red);
}

TEST_F(Screen, DrawsOnlyInAFrameThatChangesThePicture) {
    constexpr Color black{0, 0, 0, 1};
    Texture *texture = Plain(red), *other = Plain(red);
    Material colored;
    colored.shader = "Tamso/GUI/Colored";
    SpriteRenderer* picture = AddPicture(texture, {0, 0}, {1, 1});
    // The pictures are 1 unit wide and half a unit apart, so they overlap and a change of order
    // can be seen.
    AddPicture(other, {0.5f, 0}, {1, 1})->material = &colored;
    auto* effect = camera->object->Add<Effect>();
    effect->SetEnabled(false);
    auto color = [&](Pixel pixel) {
        texture->Write()[0] = pixel;
        texture->Upload();
    };
    auto screenshot = [] {
        TemporaryFolder folder;
        Drawing::SaveScreenshot(folder.path + "/screen.png");
    };
    // Puts a window event into SDL's queue and has it handled at once, as if the desktop had sent
    // it.
    auto tell = [](Uint8 what) {
        SDL_Event event{.window = {.type = SDL_WINDOWEVENT, .event = what}};
        SDL_PushEvent(&event);
        Window::HandleEvents();
    };
    // The changes run in this order and build on each other: the texture turns green, then red
    // again. The screenshot sends the new pixels before the frame does, and the frame must still
    // notice them. For the effect, a frame with it comes first, so that its end is what the next
    // frame has to show.
    const std::pair<const char*, std::function<void()>> changes[] = {
        {"the first picture", [] {}},
        {"a texture's pixels", [&] { color(green); }},
        {"pixels that a screenshot has sent already", [&] { color(red), screenshot(); }},
        {"a material's value", [&] { colored.SetColor("_Color", black); }},
        {"a material's switch", [&] { colored.SetKeyword("ANY", true); }},
        {"a value of all materials", [&] { Material::SetGlobal("_Any", {}); }},
        {"a material's shader", [&] { colored.shader = "Grayscale"; }},
        {"the order", [&] { picture->order = 1; }},
        {"the camera's place", [&] { camera->object->SetPosition(Vector2(1, 0)); }},
        {"the camera's background", [&] { camera->background = black; }},
        {"an effect's end", [&] { effect->SetEnabled(true), App::Frame(0.01), effect->SetEnabled(false); }},
        {"the screen's size", [] { Input::SetScreen(80, 160); }},
        {"a window that was covered", [&] { tell(SDL_WINDOWEVENT_EXPOSED); }},
    };
    for (const auto& [what, change] : changes) {
        change();
        EXPECT_TRUE(DrawsInAFrame()) << what;
        for (int i = 0; i < 40; ++i) App::Frame(0.01);  // a desktop's event brings a few pictures
        // With nothing changed since, the mark has to survive the frame. Without this check,
        // drawing in each frame would pass as well.
        EXPECT_FALSE(DrawsInAFrame()) << "after " << what;
    }
}

TEST_F(Screen, ShowsArtInTheFrameThatAsksForIt) {
    // This frame passes before anything uses the sprite white, so the art has to be ready within
    // the one frame that follows.
    Shoot();
    SpriteRenderer* picture = AddPicture(Plain(red), {0, 0}, {1, 1});
    picture->sprite = Sprite::Find("white");
    // A scaled size of 400 covers 4 world units, from -2 to 2: 1.95 is just inside and 2.15 just
    // outside.
    picture->object->SetLocalScale({400 / picture->sprite->size.x, 400 / picture->sprite->size.y, 1});
    Shoot();
    for (float x : {-1.95f, 0.0f, 1.95f})
        EXPECT_EQ(At(x, x), (Pixel{255, 255, 255, 255})) << "up to its edge";
    EXPECT_EQ(At(2.15f, 0), blue);
}

TEST_F(Screen, HoldsALargePictureAsFineAsTheWindowAndUnseenOnlyWhileThereIsRoom) {
    Shoot();
    const Sprite* background = Sprite::Find("background/menu");
    for (int i = 0; i < 20; ++i) App::Frame(0.01);
    size_t before = Atlas::BytesInUse();
    // Gives the window this width at 9 to 16, asks for the background and returns the bytes added
    // since before.
    auto bytesAt = [&](int width) {
        Input::SetScreen(width, width * 16 / 9);
        Atlas::Preload(background);
        return double(Atlas::BytesInUse() - before);
    };
    double half = bytesAt(540);
    EXPECT_NEAR(half, background->size.x * background->size.y * 4 / 3, half / 10);
    Input::SetScreen(270, 480);
    for (int i = 0; i < 601; ++i) App::Frame(0.01);
    // 601 frames of 0.01 s are just over 6 seconds. The window got smaller and no renderer shows
    // the picture, yet it is held as fine as it was at a width of 540.
    EXPECT_EQ(double(Atlas::BytesInUse() - before), half);
    // Twice the width and height need four times the pixels, and so four times the bytes.
    EXPECT_NEAR(bytesAt(1080), 4 * half, 4);

    Input::SetScreen(90, 160);
    for (int i = 0; i < 601; ++i) App::Frame(0.01);
    // Now the picture is four times as large and the window only 90 x 160. After the same 6
    // seconds it is gone, and the count is back where it began.
    EXPECT_EQ(Atlas::BytesInUse(), before);
}
