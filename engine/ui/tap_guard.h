#pragma once
#include <functional>

struct PointerEventData;

// Tells which taps are meant for what they meet, for each was aimed at what stood there a moment before.
//
// Many people double-click whatever they mean to press, 0.1 to 0.4 seconds apart, and who is in a hurry taps
// again within a second. By then the first tap has done its work: it may have brought up a popup with another
// button under the finger, or closed one, or sold something. So what a popup has brought to its place, or
// uncovered there, takes no second half of a double click; and what spends takes no other tap in that place
// for a second.
//
// The place counts, and not the popup's age, so that nobody meets a dead button: who answers a popup quickly
// moves his finger to the answer. Screens may follow a quick finger, as where "Back" gives way to another
// button.
class TapGuard {
public:
    // For what has come up by itself, such as a popup. For half a second no tap and no back key counts, for
    // they were meant for what was there before.
    static void OverlookTaps(bool isAwaited = false);
    static bool OverlooksTaps();
    // For twice as long, unless he has awaited it with idle hands: what spends had better wait until he has
    // read it.
    static bool IsStillSurprised();

    // For the event system. A press may be no click at all, or hasty: too soon after another tap in its
    // place, so that what spends takes none.
    static void Judge(PointerEventData& press);
    static void Click(const PointerEventData& tap, const std::function<void()>& click);
    static void ForgetLastTap();  // the player has brought up himself what he taps next
};
