// Walks through every screen of the game in a window that nobody sees, and shows each in three shapes.
// Whenever a frame has drawn nothing, what stands in the window must be what a fresh drawing gives, to the
// last pixel.
//
//     trial_still_pictures [CHAPTER...]
//
// In every test run: start
#include <GLES3/gl3.h>
#include <sanitizer/lsan_interface.h>
#include <algorithm>
#include <cstdio>
#include <cstdlib>
#include <cstring>
#include <optional>
#include <utility>
#include "engine/app/app.h"
#include "engine/app/input.h"
#include "engine/draw/camera.h"
#include "engine/draw/image_effect.h"
#include "engine/draw/texture.h"
#include "engine/objects/object.h"
#include "testing/game_driver.h"
#include "testing/screen_walk.h"

namespace {
struct Shape {
    int width, height;
};
constexpr Shape shapes[] = {{540, 1200}, {720, 960}, {540, 960}};  // it walks in the last
constexpr int largestWidth = 720, largestHeight = 1200;

int drawnFrames, stillFrames, wrongFrames;

std::vector<Pixel> ReadWindow() {
    std::vector<Pixel> pixels(size_t(Input::ScreenWidth()) * size_t(Input::ScreenHeight()));
    glReadPixels(0, 0, Input::ScreenWidth(), Input::ScreenHeight(), GL_RGBA, GL_UNSIGNED_BYTE, pixels.data());
    return pixels;
}

void Fill(Shape box, Color color) {
    glScissor(0, 0, box.width, box.height);
    glClearColor(color.r, color.g, color.b, 1);
    glClear(GL_COLOR_BUFFER_BIT);
}

// The window keeps what was drawn into it. A mark in its corner is gone after a frame that drew.
class PixelWatch : public Behaviour {
public:
    Routine Watch() {
        constexpr Pixel mark{255, 0, 255, 255};
        for (;;) {
            Fill({1, 1}, {1, 0, 1});
            co_await EndOfFrame{};
            std::vector<Pixel> shown = ReadWindow();
            // A text that has just come to rest is sharper in a second drawing. Then the next frame draws,
            // too.
            const std::string doubt = std::exchange(_doubt, {});
            if (shown[0] != mark) {
                ++drawnFrames;
                continue;
            }
            ++stillFrames;
            if (!doubt.empty()) ++wrongFrames, _fault = doubt;
            Fill({largestWidth, largestHeight}, {0, 0, 0});
            for (const Camera* camera : std::vector(Camera::All())) ImageEffects::Render(camera);
            const std::vector<Pixel> fresh = ReadWindow();
            shown[0] = fresh[0];
            const auto [was, is] = std::ranges::mismatch(shown, fresh);
            if (was == shown.end()) continue;
            const long place = was - shown.begin();
            _doubt = Concat("at ", place % Input::ScreenWidth(), ", ", place / Input::ScreenWidth());
        }
    }
    std::string TakeFault() { return std::exchange(_fault, {}); }

private:
    std::string _fault, _doubt;
};

Ref<PixelWatch> watch;

void Look(const std::string& screen) {
    if (!watch) {
        watch = Object::Create("PixelWatch")->Add<PixelWatch>();
        watch->object->SurviveSceneLoads();
        watch->StartRoutine(watch->Watch());
    }
    const int drawnBefore = drawnFrames, stillBefore = stillFrames;
    for (const Shape& shape : shapes) {
        Input::SetScreen(shape.width, shape.height);
        for (int frame = 0; frame < 5; ++frame) App::Frame(0.001);
    }
    const std::string fault = watch->TakeFault();
    std::printf("%-32s %4d drawn %4d still%s%s\n", screen.c_str(), drawnFrames - drawnBefore,
                stillFrames - stillBefore, fault.empty() ? "" : "  OLD PIXELS ", fault.c_str());
}
}  // namespace

int main(int count, char** arguments) try {
    setenv("SDL_VIDEODRIVER", "offscreen", 1);
    setenv("ALSOFT_DRIVERS", "null", 1);
    std::setvbuf(stdout, nullptr, _IOLBF, 0);
#ifdef __SANITIZE_ADDRESS__
    const __lsan::ScopedDisabler driversKeepSomeMemory;
#endif
    std::vector<std::string_view> chapters(arguments + 1, arguments + count);
    if (chapters.empty()) chapters = ScreenWalk::Chapters();
    const ScreenWalk walk{
        .headless = false, .width = largestWidth, .height = largestHeight, .onScreen = Look};
    for (std::string_view chapter : chapters) walk.Go(chapter);
    std::printf("%d frames were drawn, %d stood still, %d of them with old pixels\n", drawnFrames,
                stillFrames, wrongFrames);
    return wrongFrames > 0 || stillFrames == 0;
} catch (const std::exception& fault) {
    std::printf("FAILED. %s\n", fault.what());
    return 2;
}
