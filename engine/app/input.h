#pragma once
#include <string>
#include <string_view>
#include <vector>
#include "base/math/vector.h"

enum class TouchPhase { Began, Moved, Stationary, Ended, Cancelled };

struct Touch {
    int id;  // the lowest number that was free when it began, from 0
    TouchPhase phase;
    Vector2 position;  // pixels from the lower left corner of the screen
    bool isMouse = false;
};

enum class PointerButton { Left, Right, Middle };

// What the player's hands do, as of this frame. A mouse press counts as a touch too, and the touch of id 0 as
// the left button, so that a game reads whichever suits it.
class Input {
public:
    static const std::vector<Touch>& Touches();  // the oldest first, whatever their ids
    static const Touch* ButtonTouch();           // the one that is the left button and the pointer
    static bool IsButtonDown(PointerButton button = PointerButton::Left);  // went down in this frame
    static bool IsButtonHeld(PointerButton button = PointerButton::Left);  // also in the frame it went down
    static bool IsButtonUp(PointerButton button = PointerButton::Left);
    static Vector2 PointerPosition();
    static bool HasMouse();  // the pointer was moved by a mouse: it is over something without being down
    static Vector2 Wheel();  // steps to the right and up; a touchpad sends small parts of them
    // Keys by name: "Escape" (the back key), "Return", "A", "F1".
    static bool IsKeyDown(std::string_view key);
    static bool IsKeyUp(std::string_view key);
    static bool IsKeyHeld(std::string_view key);   // also in the frames in which it goes down and up
    static bool IsKeyTyped(std::string_view key);  // also again and again while it is held, for writing
    static const std::string& TypedText();         // in this frame, as it would stand in a text

    // The earliest time at which a hand can have done what goes down or up in this frame, in real seconds
    // since the start: a long frame learns late of it, and short taps are spread over several.
    static double EarliestTime();

    static int ScreenWidth();  // pixels
    static int ScreenHeight();
    static float DotsPerInch();  // 160 when unknown
    static Rect SafeArea();      // pixels that no notch or rounded corner hides

    // Fed by the window, or by a test. What is fed between two frames shows in the next one; a tap shorter
    // than a frame is spread over two. System ids may be any number.
    static void FeedTouch(long systemId, TouchPhase phase, Vector2 position);
    static void FeedPointer(Vector2 position);
    static void FeedButton(PointerButton button, bool down);
    static void FeedWheel(float up, float right = 0);      // where the mouse is
    static void FeedKey(std::string_view key, bool down);  // down again while it is held: it repeats
    static void FeedText(std::string_view typed);
    static void SetScreen(int width, int height, float dotsPerInch = 160);  // all of it is safe
    static void SetSafeArea(Rect pixels);
    static void CancelTouches();

    static void BeginFrame();
};
