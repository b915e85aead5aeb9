#pragma once
#include <string>
#include "base/event.h"

// The only file that knows the desktop: window, its events, and the browser.
class Window {
public:
    static inline Event<> onLowMemory;  // where the system gives such a warning

    // A width of 0 stands for 540 by 960, or as large in that shape as the desktop has room for. Throws when
    // there is no screen.
    static void Open(const std::string& title, int width, int height);
    static void Close();
    // Waits until the next frame is due and feeds Input. False while the window is hidden, after waiting for
    // an event.
    static bool HandleEvents();
    static void Present();  // shows what was drawn
    // Asked once a frame, before it is drawn: whether the desktop may have lost the last picture.
    static bool NeedsPicture();
    static void SetSize(int width, int height);
    static void SetTextInput(bool wanted);  // shows the keyboard, where it is on the screen
    // A fine screen has several pixels in each of the points that a mouse is moved by.
    static float PixelsPerPoint();
    static std::string Clipboard();  // the desktop's; headless, one of its own
    static void SetClipboard(const std::string& text);
    // In the browser, http and https only; others are refused with a logged error.
    static bool OpenAddress(const std::string& address);
    static bool OpenPage(const std::string& path);  // a file of the game's own; it must exist
    static std::string AddressOf(const std::string& path);
};
