#pragma once
#include <string>

class TimeFormatter {
public:
    // "2h 5m ": the largest units first, at most `accuracy` of them. A unit of 0 between two others is
    // not shown, but counts.
    static std::string GetPrettyTimeFormat(float timeInSeconds, int accuracy);
};
