#pragma once
#include <pthread.h>
#include <ctime>
#include <thread>

// What another process or thread has used so far. A busy machine changes it far less than the time of day.

inline double MillisecondsOn(clockid_t clock) {
    timespec time{};
    clock_gettime(clock, &time);
    return double(time.tv_sec) * 1e3 + double(time.tv_nsec) / 1e6;
}

inline double ProcessorMilliseconds(pid_t process) {
    clockid_t clock{};
    clock_getcpuclockid(process, &clock);
    return MillisecondsOn(clock);
}

inline double ProcessorMilliseconds(std::jthread& thread) {
    clockid_t clock{};
    pthread_getcpuclockid(thread.native_handle(), &clock);
    return MillisecondsOn(clock);
}
