#include "engine/audio/audio_clip.h"
#include <AL/al.h>
#include <AL/alc.h>
#include <SDL2/SDL_audio.h>
#include <SDL2/SDL_error.h>
#include <map>
#include "base/log.h"
#include "engine/scenes/resources.h"

namespace {
std::map<std::string, AudioClip, std::less<>> clips;

bool Read(const std::string& path, AudioClip& clip) {
    SDL_AudioSpec format;
    Uint8* samples;
    Uint32 size;
    if (!SDL_LoadWAV(path.c_str(), &format, &samples, &size)) {
        LogError("Sound ", path, " can't be read: ", SDL_GetError());
        return false;
    }
    bool usable = format.format == AUDIO_S16LSB && format.channels <= 2 && size > 0;
    if (usable) {
        clip.length = float(size) / float(2 * format.channels * format.freq);
        if (alcGetCurrentContext()) {
            alGenBuffers(1, &clip.buffer);
            alBufferData(clip.buffer, format.channels == 1 ? AL_FORMAT_MONO16 : AL_FORMAT_STEREO16, samples,
                         ALsizei(size), format.freq);
        }
    } else {
        LogError("Sound ", path, " has not 16 bits and one or two channels");
    }
    SDL_FreeWAV(samples);
    return usable;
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

void AudioClip::Forget() {
    for (auto& [name, clip] : clips)
        if (clip.buffer) alDeleteBuffers(1, &clip.buffer);
    clips.clear();
}
