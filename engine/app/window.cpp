/*
 * Opens an SDL window with an OpenGL ES 3 context, turns its events into calls of Input and App,
 * and keeps the pace of the frames. HandleEvents waits for the frame's time and notes its start,
 * NeedsPicture notes when drawing begins, and Present swaps and measures from both, so they work
 * in that order. FollowDisplay sets the pace from the display's rate, and Present lowers it when
 * pictures come late. The clipboard and the small setters also work while no window is open.
 */
#include "engine/app/window.h"
#include <GLES3/gl3.h>
#include <SDL.h>
#include <malloc.h>
#include <strings.h>
#include <algorithm>
#include <cctype>
#include <chrono>
#include <cstdlib>
#include <cstring>
#include <filesystem>
#include <memory>
#include <stdexcept>
#include <string_view>
#include <thread>
#include "base/codec/utf8.h"
#include "base/file.h"
#include "base/log.h"
#include "engine/app/app.h"
#include "engine/app/display_pace.h"
#include "engine/app/input.h"
#include "engine/draw/bitmap.h"

namespace {
using Clock = std::chrono::steady_clock;
constexpr int keptMemory = 64 << 20;                // bytes
constexpr int usualWidth = 540, usualHeight = 960;  // points
constexpr int barsHeight = 70;     // its title bar, and a panel that some desktops don't tell of
constexpr int longestIcon = 1024;  // pixels
constexpr GLenum conversionToSrgb = 0x8DB9;

SDL_Window* window;
std::string clipboardWithoutDesktop;
SDL_GLContext glContext;
bool isHidden;
// Pictures still to be drawn even if nothing in the game has changed; NeedsPicture counts them
// down.
int owedPictures;
DisplayPace pace;
Clock::time_point frameStart, drawingStart;  // drawing may wait for the display, also before the swap

// Events count in the desktop's points, of which a fine screen has several pixels each, from the upper left.
Vector2 ToPixels(float x, float y) {
    // In a window of 540 x 960 points on 1080 x 1920 pixels, the point (270, 240) becomes (540,
    // 1440). The lower bound of 1 avoids a division by zero.
    int width, height;
    SDL_GetWindowSize(window, &width, &height);
    return {x * float(Input::ScreenWidth()) / float(std::max(width, 1)),
            float(Input::ScreenHeight()) - y * float(Input::ScreenHeight()) / float(std::max(height, 1))};
}

void FitDesktop(int& width, int& height) {
    // If the desktop tells nothing, these values stay and give the usual 540 x 960.
    SDL_Rect room{0, 0, usualWidth, usualHeight + barsHeight};
    SDL_GetDisplayUsableBounds(0, &room);
    // The tightest limit wins: for a room of 1366 x 728, 728 - 70 = 658 is less than 960 and 2428,
    // so the window becomes 370 x 658 and keeps its shape.
    height = std::min({usualHeight, room.h - barsHeight, room.w * usualHeight / usualWidth});
    width = height * usualWidth / usualHeight;
}

void ShowIcon() {
    std::string file = App::ContentFolder() + "/assets/icon.png";
    std::optional<Bitmap> icon = Bitmap::Read(ReadFile(file), longestIcon);
    if (!icon) return LogError("The window's icon can't be used: ", file);
    // The surface borrows the bitmap's pixels, so icon must outlive it. SDL copies them for the
    // window, and freeing the surface leaves the bitmap alone.
    SDL_Surface* surface =
        SDL_CreateRGBSurfaceWithFormatFrom(icon->pixels.data(), icon->width, icon->height, 32,
                                           icon->width * int(sizeof(Pixel)), SDL_PIXELFORMAT_RGBA32);
    SDL_SetWindowIcon(window, surface);
    SDL_FreeSurface(surface);
}

void TellScreenSize() {
    int width, height;
    SDL_GL_GetDrawableSize(window, &width, &height);
    // Stays 0 when the display doesn't tell, and SetScreen then takes 160.
    float dotsPerInch = 0;
    SDL_GetDisplayDPI(std::max(SDL_GetWindowDisplayIndex(window), 0), &dotsPerInch, nullptr, nullptr);
    Input::SetScreen(width, height, dotsPerInch);
}

// The timer is a little faster than the display, so that it counts only where that sets no pace.
void FollowDisplay() {
    SDL_DisplayMode mode{};
    SDL_GetCurrentDisplayMode(std::max(SDL_GetWindowDisplayIndex(window), 0), &mode);
    // The added 1 also matters for the division below: 119.88 told as 119 gives 120 / 60 = 2
    // refreshes a picture, where 119 / 60 would give 1. At 144 the rate is 145, again 2 refreshes,
    // and a frame takes 13.8 ms against the display's 13.9. An unknown rate of 0 counts as 60.
    const int rate = std::max(mode.refresh_rate + 1, DisplayPace::leastRate);  // 59.94 is told as 59
    SDL_GL_SetSwapInterval(rate / DisplayPace::leastRate);
    pace = {SDL_GL_GetSwapInterval(), rate};  // some systems know only 1 refresh a picture, or none
}

void SetHidden(bool hidden) {
    // Minimising and hiding may both be told for the same change; App hears of it once.
    if (isHidden == hidden) return;
    isHidden = hidden;
    App::SetPaused(hidden);
}

// Any of them may tell of a lost picture, and some come before the window has its new size, so a few follow.
void HandleWindowEvent(Uint8 event) {
    owedPictures = 30;
    switch (event) {
        case SDL_WINDOWEVENT_MINIMIZED:
        case SDL_WINDOWEVENT_HIDDEN: return SetHidden(true);
        case SDL_WINDOWEVENT_RESTORED:
        case SDL_WINDOWEVENT_SHOWN: return SetHidden(false);
        case SDL_WINDOWEVENT_FOCUS_GAINED: FollowDisplay(); return App::SetFocused(true);
        case SDL_WINDOWEVENT_FOCUS_LOST: return App::SetFocused(false);
        // Another display may differ in its rate and also in pixels per point, so the size is told
        // anew too.
        case SDL_WINDOWEVENT_DISPLAY_CHANGED: FollowDisplay(); [[fallthrough]];
        case SDL_WINDOWEVENT_SIZE_CHANGED: return TellScreenSize();
    }
}

void FeedKey(const SDL_KeyboardEvent& event) {
    SDL_Keycode key = event.keysym.sym;
    // Repeats of a held key are passed on as well; Input tells them from the first press because
    // the key is already down.
    Input::FeedKey(key == SDLK_AC_BACK ? "Escape" : SDL_GetKeyName(key), event.type == SDL_KEYDOWN);
}

void FeedButton(const SDL_MouseButtonEvent& event) {
    // A left press begins its touch where the pointer is, so the pointer must move first, or the
    // touch would start at an older place.
    Input::FeedPointer(ToPixels(float(event.x), float(event.y)));
    bool isDown = event.type == SDL_MOUSEBUTTONDOWN;
    switch (event.button) {
        case SDL_BUTTON_LEFT: return Input::FeedButton(PointerButton::Left, isDown);
        case SDL_BUTTON_RIGHT: return Input::FeedButton(PointerButton::Right, isDown);
        case SDL_BUTTON_MIDDLE: return Input::FeedButton(PointerButton::Middle, isDown);
    }
}

void FeedTouch(const SDL_TouchFingerEvent& event, TouchPhase phase) {
    Vector2 screen{float(Input::ScreenWidth()), float(Input::ScreenHeight())};
    // SDL gives fingers as fractions of the window from the upper left, so no points are involved:
    // (0.25, 0.25) on 1080 x 1920 becomes (270, 1440).
    Input::FeedTouch(long(event.fingerId), phase, Vector2{event.x, 1 - event.y} * screen);
}

void Handle(const SDL_Event& event) {
    switch (event.type) {
        case SDL_QUIT: return App::Quit();
        case SDL_APP_LOWMEMORY: return Window::onLowMemory();
        case SDL_WINDOWEVENT: return HandleWindowEvent(event.window.event);
        case SDL_MOUSEMOTION:
            return Input::FeedPointer(ToPixels(float(event.motion.x), float(event.motion.y)));
        case SDL_MOUSEBUTTONDOWN:
        case SDL_MOUSEBUTTONUP: return FeedButton(event.button);
        case SDL_MOUSEWHEEL: return Input::FeedWheel(event.wheel.preciseY, event.wheel.preciseX);
        case SDL_FINGERDOWN: return FeedTouch(event.tfinger, TouchPhase::Began);
        case SDL_FINGERMOTION: return FeedTouch(event.tfinger, TouchPhase::Moved);
        case SDL_FINGERUP: return FeedTouch(event.tfinger, TouchPhase::Ended);
        case SDL_KEYDOWN:
        case SDL_KEYUP: return FeedKey(event.key);
        case SDL_TEXTINPUT: return Input::FeedText(event.text.text);
    }
}

// With a frame time of 16.4 ms, a call 10 ms after the last start sleeps until 16.4, while one at
// 15 ms is within the slack and goes on at once.
void WaitForFrame() {
    constexpr auto slack = std::chrono::milliseconds(2);  // the display's pace comes unevenly
    const Clock::time_point now = Clock::now(), due = frameStart + pace.FrameTime();
    const bool isEarly = due - now > slack;
    if (isEarly) std::this_thread::sleep_until(due);
    // After a sleep the planned time counts, not the moment of waking, so that oversleeping
    // doesn't add up. A late frame starts from now, so that no rush of short frames follows to
    // catch up.
    frameStart = isEarly ? due : now;
}

[[noreturn]] void Fail(const std::string& need = {}) {
    // Read before Close, whose own SDL calls may change the message.
    std::string reason = SDL_GetError() + need;
    Window::Close();
    throw std::runtime_error("No window can be opened: " + reason);
}
}  // namespace

void Window::Open(const std::string& title, int width, int height) {
    // Each picture takes some megabytes and frees them. Going back to the system in between, they would
    // double what it costs without a graphics card.
    mallopt(M_TRIM_THRESHOLD, keptMemory);
    SDL_SetHint(SDL_HINT_TOUCH_MOUSE_EVENTS, "0");  // fingers are fingers, the mouse is the mouse
    SDL_SetHint(SDL_HINT_MOUSE_TOUCH_EVENTS, "0");
    SDL_SetHint(SDL_HINT_MOUSE_FOCUS_CLICKTHROUGH, "1");  // the click that brings the window up counts
    if (SDL_Init(SDL_INIT_VIDEO) != 0) Fail();
    // SDL may fall back to this driver by itself. Whoever names a driver in the environment gets
    // it.
    if (!std::getenv("SDL_VIDEODRIVER") && std::string_view(SDL_GetCurrentVideoDriver()) == "offscreen") {
        SDL_SetError("there is no screen");  // nobody would see what is drawn
        Fail();
    }
    // SDL applies these attributes when it creates the window and the context, so they must be set
    // before both.
    SDL_GL_SetAttribute(SDL_GL_CONTEXT_PROFILE_MASK, SDL_GL_CONTEXT_PROFILE_ES);
    SDL_GL_SetAttribute(SDL_GL_CONTEXT_MAJOR_VERSION, 3);
    SDL_GL_SetAttribute(SDL_GL_CONTEXT_MINOR_VERSION, 0);
    SDL_GL_SetAttribute(SDL_GL_DEPTH_SIZE, 0);
    SDL_GL_SetAttribute(SDL_GL_FRAMEBUFFER_SRGB_CAPABLE, 0);
    // A width of 0 leaves both measures to the desktop, whatever the height says.
    if (width == 0) FitDesktop(width, height);
    window = SDL_CreateWindow(title.c_str(), SDL_WINDOWPOS_CENTERED, SDL_WINDOWPOS_CENTERED, width, height,
                              SDL_WINDOW_OPENGL | SDL_WINDOW_RESIZABLE | SDL_WINDOW_ALLOW_HIGHDPI);
    if (!window) Fail();
    glContext = SDL_GL_CreateContext(window);
    if (!glContext) Fail(". The game needs a graphics driver with OpenGL ES 3");
    // Some drivers hand out such a window unasked. It would brighten every colour.
    if (SDL_GL_ExtensionSupported("GL_EXT_sRGB_write_control")) glDisable(conversionToSrgb);
    ShowIcon();
    // The swap interval belongs to the current context, so this has to follow its creation.
    FollowDisplay();
    // SDL may start with text input switched on; it is wanted only after SetTextInput.
    SDL_StopTextInput();
    TellScreenSize();
    isHidden = false;
    owedPictures = 1;
    // Lies far in the past, so the first frame doesn't wait.
    frameStart = {};
}

void Window::Close() {
    // Fail comes here with whatever was opened so far, hence the checks. The context goes before
    // its window, and the cleared pointers make a second call harmless and switch the functions
    // below to their behaviour without a window.
    if (glContext) SDL_GL_DeleteContext(glContext);
    if (window) SDL_DestroyWindow(window);
    glContext = nullptr;
    window = nullptr;
    SDL_Quit();
}

bool Window::HandleEvents() {
    if (!isHidden) WaitForFrame();
    SDL_Event event;
    // While hidden, the program sleeps here until an event comes instead of spinning through
    // frames. The loop below then takes the rest of the queue, and the answer reflects any change
    // of visibility among them.
    if (isHidden && SDL_WaitEvent(&event)) Handle(event);
    while (SDL_PollEvent(&event)) Handle(event);
    return !isHidden;
}

void Window::Present() {
    SDL_GL_SwapWindow(window);
    // The first time leaves out drawing, which may itself wait for the display. If 2 refreshes
    // were chosen for 144 but the display runs at 60, pictures take 33 ms though the game was
    // ready; after 20 such in a row the interval becomes 1.
    if (pace.MustSpeedUp(drawingStart - frameStart, Clock::now() - frameStart))
        SDL_GL_SetSwapInterval(pace.Refreshes());
}

bool Window::NeedsPicture() {
    drawingStart = Clock::now();
    // The first test keeps the count from falling below 0 when nothing is owed.
    return owedPictures > 0 && owedPictures-- > 0;
}

void Window::SetSize(int width, int height) {
    if (window) SDL_SetWindowSize(window, width, height);
}

void Window::SetTextInput(bool wanted) {
    if (window) wanted ? SDL_StartTextInput() : SDL_StopTextInput();
}

float Window::PixelsPerPoint() {
    int width = 0;
    if (window) SDL_GetWindowSize(window, &width, nullptr);
    // For example 1080 pixels over 540 points give 2. Without a window, or with an empty one, it
    // is 1.
    return width > 0 ? float(Input::ScreenWidth()) / float(width) : 1;
}

std::string Window::Clipboard() {
    if (!window) return clipboardWithoutDesktop;
    // SDL hands over a buffer that the caller must release with SDL_free, here on every way out.
    const std::unique_ptr<char, decltype(&SDL_free)> text(SDL_GetClipboardText(), SDL_free);
    return text ? DecodeUtf8(text.get()) : "";
}

void Window::SetClipboard(const std::string& text) {
    if (!window)
        clipboardWithoutDesktop = text;
    else if (SDL_SetClipboardText(text.c_str()) != 0)
        LogError("The text can't be copied: ", SDL_GetError());
}

static bool Browse(const std::string& address) {
    // Headless, nothing is opened and the call still counts as a success.
    if (App::IsHeadless() || SDL_OpenURL(address.c_str()) == 0) return true;
    LogError("The browser can't be opened: ", SDL_GetError());
    return false;
}

bool Window::OpenAddress(const std::string& address) {
    auto begins = [&](const char* with) { return strncasecmp(address.c_str(), with, strlen(with)) == 0; };
    if (!begins("http://") && !begins("https://")) {
        LogError("Only web addresses can be opened, not ", address);
        return false;
    }
    return Browse(address);
}

bool Window::OpenPage(const std::string& path) {
    if (std::filesystem::exists(path)) return Browse(AddressOf(path));
    LogError("There is no page ", path);
    return false;
}

std::string Window::AddressOf(const std::string& path) {
    constexpr std::string_view plain = "/-._~", digits = "0123456789ABCDEF";
    std::string address = "file://";
    // The bytes must be unsigned, or those from 0x80 up would give negative indexes into digits. A
    // space, 0x20, becomes %20, and each byte of a longer UTF-8 character is written separately,
    // so é becomes %C3%A9.
    for (unsigned char byte : std::filesystem::absolute(path).string())
        if (byte < 0x80 && (std::isalnum(byte) || plain.find(char(byte)) != plain.npos))
            address += char(byte);
        else
            address += {'%', digits[byte / 16], digits[byte % 16]};
    return address;
}
