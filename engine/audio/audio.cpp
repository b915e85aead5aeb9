#include "engine/audio/audio.h"
#include <AL/al.h>
#include <AL/alext.h>
#include <algorithm>
#include <limits>
#include <utility>
#include <vector>
#include "base/log.h"
#include "engine/app/time.h"
#include "engine/audio/audio_clip.h"
#include "engine/audio/audio_device.h"
#include "engine/audio/audio_stream.h"

using namespace std::chrono_literals;

namespace {
constexpr double attemptPause = 3;     // seconds between two attempts to open a device
constexpr auto longestStart = 1000ms;  // that the first picture waits for it
constexpr double longestRing = 0.5;    // seconds that the end of a sound may be late on it

constexpr double never = std::numeric_limits<double>::infinity();

std::shared_ptr<AudioDevice> device;  // which may still be opening
bool isOpen = false;                  // and the sources play on it
bool paused = false, unheard = false;
double nextAttempt = never;
bool isMissed = false;  // and the log says so

struct Channel {
    ALuint source;
    int priority;
    uint32_t use;  // tells apart those who took it, also from the last device's
    double silentAt = never;
};
std::vector<Channel> channels;
uint32_t uses = 0;

// A sound that has come to its end still rings for the device's delay, so the channel itself knows best.
bool IsSilent(const Channel& channel) {
    ALint state;
    alGetSourcei(channel.source, AL_SOURCE_STATE, &state);
    return state != AL_PLAYING;
}
}  // namespace

void Audio::Start() {
    nextAttempt = 0;
    Attempt();
}

void Audio::Stop() {
    Close();
    AudioClip::Forget();
    paused = unheard = isMissed = false;
    nextAttempt = never;
}

void Audio::Attempt() {
    if (Time::SinceStart() < nextAttempt) return;
    nextAttempt = Time::SinceStart() + attemptPause;
    device = AudioDevice::Open();
    Rest();
}

void Audio::FollowDevice() {
    if (!device) return Attempt();
    StopLateSounds();
    // What sounds in the first frame must not lose its beginning.
    const auto state = Time::Frame() == 1 ? device->WaitUntilOpened(longestStart) : device->GetState();
    if (state == AudioDevice::State::Open && !isOpen) Begin();
    if (state != AudioDevice::State::Gone) return;
    const std::string complaints = AudioDevice::TakeComplaints();
    if (!isOpen && !std::exchange(isMissed, true))
        LogWarning("There is no sound device: the game plays silently until there is one", complaints);
    Close();
}

// A sound server that hangs would play them all at once when it goes on.
void Audio::StopLateSounds() {
    for (Channel& channel : channels) {
        if (Time::SinceStart() < channel.silentAt) continue;
        alSourceStop(channel.source);
        channel.silentAt = never;
    }
}

void Audio::Begin() {
    isOpen = true;
    isMissed = false;
    LogInfo("The sound device is open", AudioDevice::TakeComplaints());
    alcMakeContextCurrent(device->Context());
    alEnable(AL_SOURCE_DISTANCE_MODEL);  // each source has a roll-off of its own
    AudioClip::Load();
}

void Audio::Close() {
    for (Channel& channel : channels) alDeleteSources(1, &channel.source);
    channels.clear();
    AudioStream::Forget();
    AudioClip::Unload();
    if (std::exchange(isOpen, false)) alcMakeContextCurrent(nullptr);
    if (device) device->Close();
    device = nullptr;
}

void Audio::SetPaused(bool pause) {
    paused = pause;
    Rest();
}

void Audio::SetUnheard(bool isUnheard) {
    unheard = isUnheard;
    if (unheard) {  // or the rest of each sound would come when somebody listens again
        for (Channel& channel : channels) {
            alSourceStop(channel.source);
            channel.use = ++uses;
        }
    }
    Rest();
}

void Audio::Rest() {
    if (device) device->SetResting(paused || unheard);
}

bool Audio::IsPaused() { return paused; }

Audio::Output Audio::TakeOutput(int priority) {
    Output output;
    if (!isOpen || unheard) return output;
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
    taken->silentAt = never;
    output._channel = int(taken - channels.data());
    output._use = taken->use = ++uses;
    return output;
}

bool Audio::Output::IsMine() const {
    return _channel >= 0 && size_t(_channel) < channels.size() && channels[_channel].use == _use;
}
unsigned Audio::Output::Id() const { return channels[_channel].source; }
void Audio::Output::RingOut() const {
    if (IsMine()) channels[_channel].silentAt = Time::SinceStart() + longestRing;
}

// OpenAL looks along its negative z axis.
void Audio::PlaceListener(Vector3 position) {
    if (isOpen) alListener3f(AL_POSITION, position.x, position.y, -position.z);
}
