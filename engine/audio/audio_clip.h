#pragma once
#include <string>
#include <string_view>

// A sound out of the content folder. Clips live until the program ends: hold them as plain pointers.
struct AudioClip {
    std::string name;
    float length = 0;     // seconds
    unsigned buffer = 0;  // the device's copy; 0 for streamed music, and without a device

    // "gameplay_ball_shoot"; none, and a logged error, when there is no such sound.
    static const AudioClip* Find(std::string_view name);

private:
    friend class Audio;
    static void Load();    // gives the device a copy of each
    static void Unload();  // before the device goes
    static void Forget();
};
