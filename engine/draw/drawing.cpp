/*
 * Takes the picture of each camera as values and compares them with those in the window, so that a
 * still scene costs no drawing. DrawFrame swaps the two lists once it has presented; a screenshot
 * goes the same way but reads the pixels back instead. Start comes before both, and Stop frees
 * what they used.
 */
#include "engine/draw/drawing.h"
#include <GLES3/gl3.h>
#include <png.h>
#include <algorithm>
#include <utility>
#include <vector>
#include "base/log.h"
#include "engine/app/app.h"
#include "engine/app/input.h"
#include "engine/app/window.h"
#include "engine/draw/atlas.h"
#include "engine/draw/batch_sender.h"
#include "engine/draw/camera.h"
#include "engine/draw/camera_picture.h"
#include "engine/draw/glyph_cache.h"
#include "engine/draw/image_effect.h"
#include "engine/draw/shader.h"
#include "engine/draw/sprite.h"

namespace {
std::vector<CameraPicture> pictures, shown;  // by camera: the present ones, and those in the window

void TakePictures() {
    const std::vector<Camera*>& cameras = Camera::All();
    pictures.resize(cameras.size());
    for (size_t i = 0; i < cameras.size(); ++i) pictures[i].Take(*cameras[i]);
}

void DrawPictures() {
    // glClear obeys the scissor box, which would limit it to the part of one camera.
    glDisable(GL_SCISSOR_TEST);
    glClearColor(0, 0, 0, 1);
    glClear(GL_COLOR_BUFFER_BIT);
    glEnable(GL_SCISSOR_TEST);
    for (const CameraPicture& picture : pictures) ImageEffects::Render(picture);
}

bool IsNew() {
    // An effect may give other pixels from equal values, so a picture with one counts as new.
    auto mayChange = [](const CameraPicture& picture) { return !picture.effects.empty(); };
    return std::ranges::any_of(pictures, mayChange) || pictures != shown;
}

// The atlas frees what is long unseen.
void KeepInUse() {
    for (const CameraPicture& picture : pictures)
        for (const Batch::Run& run : picture.batch.Runs()) run.texture->Bind();
}
}  // namespace

void Drawing::Start() {
    Sprite::ReadAtlas(!App::IsHeadless());
    if (App::IsHeadless()) return;
    Shaders::Start();
    BatchSender::Start();
    glEnable(GL_BLEND);
    // Colours must reach the blending already multiplied by their alpha: half transparent white is
    // 0.5 in all four channels.
    glBlendFunc(GL_ONE, GL_ONE_MINUS_SRC_ALPHA);
}

void Drawing::Stop() {
    if (App::IsHeadless()) return;
    ImageEffects::Stop();
    Texture::ReleaseGraphics();
    Shaders::Stop();
    BatchSender::Stop();
}

void Drawing::DrawFrame() {
    if (App::IsHeadless() || onlyScreenshots) return;
    // This may empty the letter pages, so it must run before the pictures take up places on them.
    GlyphCache::BeginFrame();
    TakePictures();
    if (Window::NeedsPicture() || IsNew()) {
        DrawPictures();
        Window::Present();
        std::swap(pictures, shown);
    } else {
        KeepInUse();
    }
    Atlas::EndFrame();
}

// The picture on the screen can't be read back, so the frame is drawn once more.
bool Drawing::SaveScreenshot(const std::string& path) {
    if (App::IsHeadless()) return false;
    if (onlyScreenshots) {  // a text is sharpest when it has been drawn in the same place before
        GlyphCache::BeginFrame();
        TakePictures();
    }
    TakePictures();
    // Nothing is presented or swapped here, so `shown` still describes what the window holds.
    DrawPictures();
    int width = Input::ScreenWidth(), height = Input::ScreenHeight();
    std::vector<Pixel> pixels(size_t(width) * size_t(height));
    glReadPixels(0, 0, width, height, GL_RGBA, GL_UNSIGNED_BYTE, pixels.data());
    // Blending can leave an alpha below 255, with which the file would look transparent.
    for (Pixel& pixel : pixels) pixel.a = 255;

    png_image image{};
    image.version = PNG_IMAGE_VERSION;
    image.width = png_uint_32(width);
    image.height = png_uint_32(height);
    image.format = PNG_FORMAT_RGBA;
    // libpng reads a negative stride as rows stored bottom-up, with the pointer still at the start
    // of the buffer. A width of 100 gives -400.
    int rowStride = -width * 4;  // the lower row comes first
    if (png_image_write_to_file(&image, path.c_str(), 0, pixels.data(), rowStride, nullptr)) return true;
    LogError("The screenshot can't be saved to ", path, ": ", image.message);
    return false;
}
