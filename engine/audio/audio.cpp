#include "engine/audio/audio.h"
#include <AL/al.h>
#include <AL/alc.h>
#include <AL/alext.h>
#include <sys/mman.h>
#include <unistd.h>
#include <algorithm>
#include <string>
#include <string_view>
#include <utility>
#include <vector>
#include "base/log.h"
#include "engine/app/app.h"
#include "engine/app/time.h"
#include "engine/audio/audio_clip.h"
#include "engine/audio/audio_stream.h"

namespace {
ALCdevice* device = nullptr;
ALCcontext* context = nullptr;
bool paused = false;

// Seconds between two attempts to open a device. Some systems think for long before they say that there is
// none.
constexpr double shortestPause = 3, pauseForEachSecond = 50;
double nextAttempt;
bool isMissed;  // and the log says so

struct Channel {
    ALuint source;
    int priority;
    uint32_t use;  // tells apart those who took it, also from the last device's
};
std::vector<Channel> channels;
uint32_t uses = 0;

// A sound that has come to its end still rings for the device's delay, so the channel itself knows best.
bool IsSilent(const Channel& channel) {
    ALint state;
    alGetSourcei(channel.source, AL_SOURCE_STATE, &state);
    return state != AL_PLAYING;
}

// The sound libraries complain on the terminal about every device that they try. That belongs in the log.
ALCdevice* OpenDeviceQuietly(std::string& complaints) {
    int terminal = dup(STDERR_FILENO), kept = memfd_create("sound", MFD_CLOEXEC);
    bool isDiverted = terminal >= 0 && kept >= 0 && dup2(kept, STDERR_FILENO) >= 0;
    ALCdevice* opened = alcOpenDevice(nullptr);
    if (isDiverted) {
        dup2(terminal, STDERR_FILENO);
        char text[4096];
        if (ssize_t size = pread(kept, text, sizeof text, 0); size > 0)
            complaints = Concat("\n", std::string_view(text, size_t(size)));
    }
    close(terminal);
    close(kept);
    return opened;
}

bool IsConnected() {
    ALCint isConnected = ALC_TRUE;
    alcGetIntegerv(device, ALC_CONNECTED, 1, &isConnected);
    return isConnected;
}
}  // namespace

void Audio::Start() {
    paused = isMissed = false;
    nextAttempt = 0;
    FollowDevice();
}

void Audio::Stop() {
    Close();
    AudioClip::Forget();
}

void Audio::FollowDevice() {
    if (device && !IsConnected()) Close();
    const double now = Time::SinceStart();
    if (device || App::IsHeadless() || now < nextAttempt) return;
    Open();
    const double taken = device ? 0 : Time::SinceStart() - now;
    nextAttempt = now + std::max(shortestPause, taken * pauseForEachSecond);
}

void Audio::Open() {
    std::string complaints;
    device = OpenDeviceQuietly(complaints);
    const ALCint wishes[] = {ALC_OUTPUT_LIMITER_SOFT, ALC_TRUE, 0};
    context = device ? alcCreateContext(device, wishes) : nullptr;
    if (!context) {
        if (device) alcCloseDevice(device);
        device = nullptr;
        if (!std::exchange(isMissed, true))
            LogWarning("There is no sound device: the game plays silently until there is one", complaints);
        return;
    }
    isMissed = false;
    LogInfo("The sound device is open", complaints);
    alcMakeContextCurrent(context);
    alEnable(AL_SOURCE_DISTANCE_MODEL);  // each source has a roll-off of its own
    AudioClip::Load();
}

void Audio::Close() {
    for (Channel& channel : channels) alDeleteSources(1, &channel.source);
    channels.clear();
    AudioStream::Forget();
    AudioClip::Unload();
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
    output._use = taken->use = ++uses;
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
