/*
 * Computes how long a clip lasts, looking only at the last entry of each list, so these must be
 * sorted by time.
 */
#include "engine/motion/clip.h"
#include <algorithm>

float Clip::Length() const {
    if (length > 0) return length;
    float last = calls.empty() ? 0 : calls.back().time;
    for (const Track& track : tracks) {
        if (!track.keys.empty()) last = std::max(last, track.keys.back().time);
        if (!track.colors.empty()) last = std::max(last, track.colors.back().time);
        if (!track.sprites.empty()) last = std::max(last, track.sprites.back().time);
    }
    return last;
}
