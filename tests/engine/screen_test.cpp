#include <gtest/gtest.h>
#include <png.h>
#include <sanitizer/lsan_interface.h>
#include <cstdlib>
#include "engine/app.h"
#include "engine/draw/camera.h"
#include "engine/draw/drawing.h"
#include "engine/draw/sprite_renderer.h"
#include "engine/draw/texture.h"
#include "engine/object.h"

// What reaches the screen, drawn by the processor into a window that nobody sees.
TEST(Screen, ShowsPicturesInTheirPlacesAndColours) {
#ifdef __SANITIZE_ADDRESS__
    __lsan::ScopedDisabler driversKeepSomeMemory;
#endif
    setenv("SDL_VIDEODRIVER", "offscreen", 1);
    setenv("ALSOFT_DRIVERS", "null", 1);
    App::Options options;
    options.contentFolder = CONTENT_FOLDER;
    options.width = 90;
    options.height = 160;
    App::Start(options);

    auto* camera = Object::Create("Camera")->Add<Camera>();
    camera->halfHeight = 8;  // 10 pixels a unit
    camera->background = {0, 0, 1, 1};
    Texture* texture = Texture::Create(1, 2);
    texture->Write()[0] = {255, 0, 0, 255};  // the upper half
    texture->Write()[1] = {0, 255, 0, 128};
    auto* picture = Object::Create("Picture")->Add<SpriteRenderer>();
    picture->sprite = Sprite::From(texture, 100);
    picture->object->SetPosition({2, 4});
    picture->object->SetLocalScale({2, 2, 1});
    App::Frame(0.01);

    std::string file = testing::TempDir() + "brickvolley-screen.png";
    ASSERT_TRUE(Drawing::SaveScreenshot(file));
    App::Stop();

    png_image image{};
    image.version = PNG_IMAGE_VERSION;
    ASSERT_TRUE(png_image_begin_read_from_file(&image, file.c_str()));
    image.format = PNG_FORMAT_RGBA;
    std::vector<Pixel> pixels(size_t(image.width) * image.height);
    ASSERT_TRUE(png_image_finish_read(&image, nullptr, pixels.data(), 0, nullptr));
    ASSERT_EQ(image.width, 90u);
    auto at = [&](float x, float y) { return pixels[size_t((8 - y) * 10) * 90 + size_t((x + 4.5f) * 10)]; };
    EXPECT_EQ(at(0, 0), (Pixel{0, 0, 255, 255}));
    EXPECT_EQ(at(2, 5.5f), (Pixel{255, 0, 0, 255}));
    Pixel mixed = at(2, 2.5f);
    EXPECT_NEAR(mixed.g, 128, 2);
    EXPECT_NEAR(mixed.b, 127, 2);
    EXPECT_EQ(at(3.2f, 5.5f), (Pixel{0, 0, 255, 255}));
}
