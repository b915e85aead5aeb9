#pragma once
#include <functional>
#include <string>
#include "base/event.h"

// The running program: its life cycle and its frames.
class App {
public:
    struct Options {
        bool headless = false;      // no window, no graphics, no sound device; the caller advances the frames
        std::string contentFolder;  // the built content; beside the executable when empty
        std::string dataFolder;     // what must survive restarts; nothing does when empty
        std::string cacheFolder;
        std::string title = "Brickvolley";
        int width = 540, height = 960;
    };

    static void Start(Options options);  // throws when there is no screen, or no folder to write to
    static void Run();                   // frames until Quit, 60 a second or a little more
    static void Frame(double seconds);   // one frame that lasts this long; real time follows it when headless
    static void Stop();                  // objects, scenes and devices are gone
    static void Quit() { _quitting = true; }

    static bool IsHeadless() { return _options.headless; }
    static bool IsQuitting() { return _quitting; }
    static bool IsFocused() { return _focused; }
    static const std::string& ContentFolder() { return _options.contentFolder; }
    static const std::string& DataFolder() { return _options.dataFolder; }
    static const std::string& CacheFolder() { return _options.cacheFolder; }

    // The window was minimised or hidden (no frames until it is shown again), or lost the focus.
    static void SetPaused(bool paused);
    static void SetFocused(bool focused);

    // Hands an answer from a service or a worker thread to the main thread, in a later frame. Any thread.
    static void Post(std::function<void()> answer);

private:
    static Options _options;
    static bool _quitting, _focused;
};
