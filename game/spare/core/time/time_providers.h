#pragma once
#include "base/date_time.h"

// A clock in seconds, with a correction that its owner sets.
class ITimeProvider {
public:
    virtual ~ITimeProvider() = default;
    virtual float CurrentTime() const = 0;
    virtual float Error() const = 0;
    virtual void SetError(float seconds) = 0;
};

class TimeProviderWithError : public ITimeProvider {
public:
    float Error() const override { return _error; }
    void SetError(float seconds) override { _error = seconds; }

private:
    float _error = 0;
};

// Since its making, by the device's date: jumps when the player sets it.
class RealTimeProvider final : public TimeProviderWithError {
public:
    float CurrentTime() const override;

private:
    const DateTime _start = DateTime::UtcNow();
};

// Since its making, in whole milliseconds, and never back.
class RealTimeProvider2 final : public TimeProviderWithError {
public:
    float CurrentTime() const override;

private:
    const double _start = Now();
    static double Now();
};

// The game's own time, which can be slowed and stopped.
class EngineTimeProvider final : public TimeProviderWithError {
public:
    float CurrentTime() const override;
};
