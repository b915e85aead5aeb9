#pragma once
#include <string>

// Draws all cameras once a frame: every active Drawable, back to front, in as few batches as it takes. A
// picture like the last one is not drawn again. Headless, nothing is.
class Drawing {
public:
    // For a program that only photographs, set before the app starts: nothing is drawn but its screenshots,
    // and time follows the frames as it does headless.
    static inline bool onlyScreenshots = false;

    static void Start();
    static void Stop();
    static void DrawFrame();
    static bool SaveScreenshot(const std::string& path);  // PNG of what the cameras see now
};
