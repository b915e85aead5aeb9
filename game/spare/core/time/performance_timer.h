/*
 * Takes the start time as the timer is made and leaves the report to the destructor.
 */
#pragma once
#include <string>
#include "engine/app/time.h"

// Logs how long its scope took: `PerformanceTimer timer("Load");`
class PerformanceTimer {
public:
    explicit PerformanceTimer(std::string text) : _text(std::move(text)) {}
    // A copy would log the same scope twice.
    PerformanceTimer(const PerformanceTimer&) = delete;
    PerformanceTimer& operator=(const PerformanceTimer&) = delete;
    ~PerformanceTimer();

private:
    const std::string _text;
    const double _start = Time::SinceStart();
};
