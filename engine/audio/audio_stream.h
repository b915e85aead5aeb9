#pragma once

struct AudioClip;

// Music is too long to be held in memory: a channel of the device (OpenAL's source) gets it from the file, a
// second ahead.
namespace AudioStream {
constexpr float shortestClip = 10;  // seconds; a shorter one is held whole

void Start(unsigned channel, const AudioClip& clip, double seconds);
void Feed(unsigned channel, bool loops);  // in every frame, from the start on
void Forget();                            // all of them, after their channels
}  // namespace AudioStream
