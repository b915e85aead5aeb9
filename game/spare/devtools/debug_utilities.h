#pragma once
#include <any>
#include <optional>
#include <string>
#include "base/event.h"
#include "engine/objects/behaviour.h"

class Camera;

// Frames a second, weighted with the time scale. Its owner starts Sample, and must outlive it.
class FPSCounter {
public:
    float FPS() const { return _current; }
    Routine Sample();

private:
    float _current = 0;
};

// Tells when the sprite or interface element on its object comes into a camera's view, or leaves the last.
class RenderChecker : public Behaviour {
public:
    Event<Object*, bool> onVisibleChange;

    void LateUpdate() override;
    void OnDisable() override { SetVisible(false); }

private:
    bool _isVisible = false;

    bool IsSeenBy(const Camera& camera) const;
    void SetVisible(bool isVisible);

    BOOST_DESCRIBE_CLASS(RenderChecker, (Behaviour), (), (), ())
};

// Only the long form checks anything.
struct Assertion {
    static void Assert(bool /*condition*/, const std::string& /*text*/ = "") {}
    static void Assert(bool condition, const std::string& text, bool pauseOnFail);
};

// A named value, for a console to show.
class WatchVarBase {
public:
    std::string Name;

protected:
    explicit WatchVarBase(std::string name) : Name(std::move(name)) {}
    std::any _value;
};

template <class T>
class WatchVar : public WatchVarBase {
public:
    explicit WatchVar(std::string name) : WatchVarBase(std::move(name)) {}
    WatchVar(std::string name, T value) : WatchVar(std::move(name)) { SetValue(std::move(value)); }

    std::optional<T> Value() const {
        return _value.has_value() ? std::optional(std::any_cast<T>(_value)) : std::nullopt;
    }
    void SetValue(T value) { _value = std::move(value); }
};
