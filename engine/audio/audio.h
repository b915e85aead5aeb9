#pragma once

// The sound device behind every AudioSource. Without one, sources still play, silently, in game time.
class Audio {
public:
    static void Start();
    static void Stop();
    static void Update();                // once a frame
    static void SetPaused(bool paused);  // all sources at once
    static bool IsPaused();
};
