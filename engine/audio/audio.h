#pragma once
#include <cstdint>
#include "base/math/vector.h"

// The sound device behind every AudioSource. Without one, sources still play, silently, and end at the same
// time.
class Audio {
public:
    static void Start();
    static void Stop();
    static void FollowDevice();          // in every frame: headphones are pulled out, and plugged in again
    static void SetPaused(bool paused);  // all sources at once
    static bool IsPaused();
    static void SetUnheard(bool isUnheard);  // sources go on, but the device rests

    // A channel of the device. The one who took it may use it until somebody more important does.
    class Output {
    public:
        bool IsMine() const;
        unsigned Id() const;   // OpenAL's source
        void RingOut() const;  // the sound has come to its end

    private:
        friend class Audio;
        int _channel = -1;
        uint32_t _use = 0;
    };
    static Output TakeOutput(int priority);  // 0 is the most important; not mine when there is none to be had
    static void PlaceListener(Vector3 position);

private:
    static void Attempt();
    static void Begin();
    static void StopLateSounds();
    static void Close();
    static void Rest();
};
