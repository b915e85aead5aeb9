#include "engine/audio/audio.h"
#include <AL/al.h>
#include <AL/alc.h>
#include <AL/alext.h>
#include <sys/mman.h>
#include <unistd.h>
#include <string_view>
#include <vector>
#include "base/log.h"
#include "engine/app/app.h"
#include "engine/audio/audio_clip.h"
#include "engine/audio/audio_stream.h"

namespace {
ALCdevice* device = nullptr;
ALCcontext* context = nullptr;
bool paused = false;

struct Channel {
    ALuint source;
    int priority;
    uint32_t use;  // counts those who took it
};
std::vector<Channel> channels;

// A sound that has come to its end still rings for the device's delay, so the channel itself knows best.
bool IsSilent(const Channel& channel) {
    ALint state;
    alGetSourcei(channel.source, AL_SOURCE_STATE, &state);
    return state != AL_PLAYING;
}

// The sound libraries complain on the terminal about every device that they try. That belongs in the log.
ALCdevice* OpenDeviceQuietly() {
    int terminal = dup(STDERR_FILENO), complaints = memfd_create("sound", MFD_CLOEXEC);
    bool isDiverted = terminal >= 0 && complaints >= 0 && dup2(complaints, STDERR_FILENO) >= 0;
    ALCdevice* opened = alcOpenDevice(nullptr);
    if (isDiverted) {
        dup2(terminal, STDERR_FILENO);
        char text[4096];
        if (ssize_t size = pread(complaints, text, sizeof text, 0); size > 0)
            LogInfo("While the sound device was opened:\n", std::string_view(text, size_t(size)));
    }
    close(terminal);
    close(complaints);
    return opened;
}
}  // namespace

void Audio::Start() {
    paused = false;
    if (App::IsHeadless()) return;
    device = OpenDeviceQuietly();
    context = device ? alcCreateContext(device, nullptr) : nullptr;
    if (!context) {
        LogWarning("There is no sound device: the game plays silently");
        if (device) alcCloseDevice(device);
        device = nullptr;
        return;
    }
    alcMakeContextCurrent(context);
    alEnable(AL_SOURCE_DISTANCE_MODEL);  // each source has a roll-off of its own
}

void Audio::Stop() {
    for (Channel& channel : channels) alDeleteSources(1, &channel.source);
    channels.clear();
    AudioStream::Forget();
    AudioClip::Forget();
    if (!device) return;
    alcMakeContextCurrent(nullptr);
    alcDestroyContext(context);
    alcCloseDevice(device);
    context = nullptr;
    device = nullptr;
}

void Audio::SetPaused(bool pause) {
    if (paused == pause) return;
    paused = pause;
    if (!device) return;
    static auto pauseDevice = LPALCDEVICEPAUSESOFT(alcGetProcAddress(device, "alcDevicePauseSOFT"));
    static auto resumeDevice = LPALCDEVICERESUMESOFT(alcGetProcAddress(device, "alcDeviceResumeSOFT"));
    (pause ? pauseDevice : resumeDevice)(device);
}

bool Audio::IsPaused() { return paused; }

Audio::Output Audio::TakeOutput(int priority) {
    Output output;
    if (!device) return output;
    Channel* taken = nullptr;
    for (Channel& channel : channels) {
        if (IsSilent(channel)) {
            taken = &channel;
            break;
        }
    }
    if (!taken) {
        ALuint source = 0;
        alGetError();
        alGenSources(1, &source);
        if (alGetError() == AL_NO_ERROR) taken = &channels.emplace_back(Channel{source, 0, 0});
    }
    if (!taken) {  // the device has no more: the least important sound makes room
        for (Channel& channel : channels)
            if (!taken || channel.priority > taken->priority) taken = &channel;
        if (!taken || taken->priority <= priority) return output;
    }
    alSourceStop(taken->source);
    taken->priority = priority;
    output._channel = int(taken - channels.data());
    output._use = ++taken->use;
    return output;
}

bool Audio::Output::IsMine() const {
    return _channel >= 0 && size_t(_channel) < channels.size() && channels[_channel].use == _use;
}
unsigned Audio::Output::Id() const { return channels[_channel].source; }

// OpenAL looks along its negative z axis.
void Audio::PlaceListener(Vector3 position) {
    if (device) alListener3f(AL_POSITION, position.x, position.y, -position.z);
}
