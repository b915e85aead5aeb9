#pragma once
#include <chrono>

// For how many of the display's refreshes each picture stands. It is the same number for all of them, or what
// moves would judder, and leaves at least 60 pictures a second.
class DisplayPace {
public:
    static constexpr int leastRate = 60;  // pictures a second

    DisplayPace() = default;  // a display that sets none
    DisplayPace(int refreshes, int rate)
        : _refreshes(refreshes), _frameTime(refreshes > 0 ? second * refreshes / rate : longestFrame) {}
    int Refreshes() const { return _refreshes; }
    std::chrono::nanoseconds FrameTime() const { return _frameTime; }

    // The desktop may tell the rate of another display, or an earlier one. Then picture after picture takes
    // too long though the game was ready in time, and each must stand for one refresh less: true when it has
    // come to that.
    bool MustSpeedUp(std::chrono::nanoseconds workTime, std::chrono::nanoseconds pictureTime) {
        constexpr int mostLatePictures = 20;  // in a row
        const bool isLate = _refreshes > 1 && workTime < _frameTime && pictureTime > longestFrame * 5 / 4;
        _latePictures = isLate ? _latePictures + 1 : 0;
        if (_latePictures < mostLatePictures) return false;
        _latePictures = 0;
        _frameTime = longestFrame;
        --_refreshes;
        return true;
    }

private:
    static constexpr std::chrono::nanoseconds second = std::chrono::seconds(1),
                                              longestFrame = second / leastRate;

    int _refreshes = 0;
    std::chrono::nanoseconds _frameTime = longestFrame;
    int _latePictures = 0;
};
