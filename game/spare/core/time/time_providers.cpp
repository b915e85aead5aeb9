/*
 * Each clock adds its correction to a time from its own source.
 */
#include "spare/core/time/time_providers.h"
#include <cmath>
#include "engine/app/time.h"

float RealTimeProvider::CurrentTime() const {
    return Error() + float((DateTime::UtcNow() - _start).TotalSeconds());
}

double RealTimeProvider2::Now() { return Time::SinceStart(); }
float RealTimeProvider2::CurrentTime() const {
    // Floor cuts to milliseconds: 1.2346 seconds become 1234, then 1.234.
    return Error() + float(std::floor((Now() - _start) * 1000)) * 0.001f;
}

float EngineTimeProvider::CurrentTime() const { return Error() + float(Time::Now()); }
