#pragma once
#include <string>

// The only file that knows the desktop: window, its events, and the browser.
class Window {
public:
    static void Open(const std::string& title, int width, int height);
    static void Close();
    static bool HandleEvents();  // feeds Input; false while the window is hidden, after waiting for an event
    static void Present();       // shows what was drawn, at the display's pace
    static void SetSize(int width, int height);
    static void OpenAddress(const std::string& address);  // http and https only, without a shell
};
