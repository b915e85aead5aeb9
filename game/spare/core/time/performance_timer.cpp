/*
 * Logs the time since the timer's making, cut to whole milliseconds: 0.0127 seconds shows as
 * 12.00ms.
 */
#include "spare/core/time/performance_timer.h"
#include <cmath>
#include "base/format.h"
#include "base/log.h"

PerformanceTimer::~PerformanceTimer() {
    double milliseconds = std::floor((Time::SinceStart() - _start) * 1000);
    LogInfo(Format("Profiled {0}: {1:0.00}ms", _text, milliseconds));
}
