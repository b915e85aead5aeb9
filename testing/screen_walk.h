#pragma once
#include <functional>
#include <string>
#include <string_view>
#include <vector>

// The way to every screen and popup of the game, in chapters. Whoever walks it is called at each, to check,
// to photograph or to measure it. A new screen needs a line in screen_walk.cpp, or `trial_screens` fails.
struct ScreenWalk {
    bool headless = true;
    int width = 540, height = 960;  // of the window. The game takes 540 x 960 of it
    std::string language = "en";
    // It may run frames, but a search, a turn or a notice doesn't wait for more than a second or so.
    std::function<void(const std::string& screen)> onScreen;

    static std::vector<std::string_view> Chapters();
    // Starts the app for a new player with a server of his own, and stops it. Throws when a way is blocked.
    void Go(std::string_view chapter) const;
};
