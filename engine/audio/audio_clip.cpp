/*
 * Remembers sounds by name, with their lengths, and gives out pointers to them. Buffers come and
 * go with the device through Load and Unload, while the clips themselves stay until Forget, so
 * sources can play on silently meanwhile.
 */
#include "engine/audio/audio_clip.h"
#include <AL/al.h>
#include <AL/alc.h>
#include <map>
#include <utility>
#include "base/log.h"
#include "engine/audio/audio_stream.h"
#include "engine/audio/wave_file.h"
#include "engine/scenes/resources.h"

namespace {
// Elements of a map don't move, so pointers from Find stay good while clips are added.
std::map<std::string, AudioClip, std::less<>> clips;

bool Read(const std::string& path, AudioClip& clip) try {
    WaveFile file(path);
    clip.length = file.Length();
    // A clip of 10 seconds or more keeps buffer 0, which makes AudioSource stream it.
    if (alcGetCurrentContext() && clip.length < AudioStream::shortestClip) {
        alGenBuffers(1, &clip.buffer);
        file.ReadInto(clip.buffer, AudioStream::shortestClip);
    }
    return true;
} catch (const std::exception& error) {
    LogError("Sound ", path, " can't be read: ", error.what());
    return false;
}
}  // namespace

const AudioClip* AudioClip::Find(std::string_view name) {
    auto known = clips.find(name);
    if (known != clips.end()) return &known->second;
    AudioClip clip;
    clip.name = name;
    std::string path = Resources::PathOf("sounds", name, ".wav");
    if (path.empty() || !Read(path, clip)) return nullptr;
    return &clips.emplace(clip.name, clip).first->second;
}

void AudioClip::Load() {
    for (auto& [name, clip] : clips) Read(Resources::PathOf("sounds", name, ".wav"), clip);
}

void AudioClip::Unload() {
    for (auto& [name, clip] : clips)
        if (unsigned copy = std::exchange(clip.buffer, 0)) alDeleteBuffers(1, &copy);
}

void AudioClip::Forget() { clips.clear(); }
