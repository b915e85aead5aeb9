#pragma once
#include <functional>
#include <optional>
#include <string>
#include <string_view>
#include "base/math/vector.h"

class Object;

// A player's eyes and finger on the whole game without a window, for tests and trials.
//
// Things are named by the end of their path ("Buttons/Guest") or by their text ("Play as guest"). What
// doesn't come about in time throws std::runtime_error, which tells the texts on the screen.
class GameDriver {
public:
    static constexpr double frameTime = 1.0 / 60;
    static constexpr double patience = 10;  // seconds of the game's time

    // Loads "Main", as main does. The app must run, and the backend have its route.
    static void Launch();
    static void WaitForStartUp();
    static void WaitForMenu();  // passes the login screen as a guest, if that asks

    static void Wait(double seconds);
    static void WaitUntil(const std::function<bool()>& isSo, std::string_view what = "it",
                          double seconds = patience);
    static void WaitFor(std::string_view thing, double seconds = patience);  // until it is seen

    // Waits until it stands still, nothing covers it and the player has seen it, then presses and lets go.
    static void Tap(std::string_view thing);
    // Presses twice in that place, whatever the first press has brought there. People take 0.1 to 0.4
    // seconds.
    static void DoubleTap(std::string_view thing, double seconds = 0.25);
    static void TapAt(Vector2 pixels);
    static void Drag(Vector2 fromPixels, Vector2 toPixels, double seconds = 0.2);
    static void PressKey(std::string_view key);  // "Escape" is the back key

    // Active, on the screen and not faded out. It may be covered.
    static Object* Find(std::string_view thing);
    static bool Sees(std::string_view thing) { return Find(thing); }
    static bool CanTap(std::string_view thing) { return PlaceToTap(thing).has_value(); }
    static std::string TextOf(std::string_view path);  // of the first text there or below
    static Vector2 PlaceOf(const Object* element);     // its middle, in pixels

private:
    static std::optional<Vector2> PlaceToTap(std::string_view thing);
    static Vector2 WaitForWay(std::string_view thing);
};
