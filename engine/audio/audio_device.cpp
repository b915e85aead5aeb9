#include "engine/audio/audio_device.h"
#include <AL/alext.h>
#include <dlfcn.h>
#include <sys/mman.h>
#include <unistd.h>
#include <cstdio>
#include <cstdlib>
#include <thread>
#include "base/log.h"

using namespace std::chrono_literals;

namespace {
constexpr auto checkPause = 1s;  // between two looks whether the device is still there
constexpr auto longestEnd = 1s;  // that the program's end waits for them, when its window has gone

std::atomic<int> threads;

// A thread that still waits for an answer must not get it among libraries that have cleaned up. What the
// program registers first comes last in its end, so only their clean-up is left out.
void LeaveLibrariesAlone(int status, void*) {
    if (threads == 0) return;
    std::fflush(nullptr);
    _exit(status);
}
[[gnu::constructor(101)]] void GuardTheEnd() { on_exit(LeaveLibrariesAlone, nullptr); }

// The sound libraries would complain on the terminal about every device that they try. OpenAL, which sums it
// up, writes into a file in memory.
void Ignore(const char*, int, const char*, int, const char*, ...) {}

int DivertComplaints() {
    int kept = memfd_create("sound", MFD_CLOEXEC);
    setenv("ALSOFT_LOGFILE", Concat("/proc/self/fd/", kept).c_str(), false);
    if (void* setHandler = dlsym(RTLD_DEFAULT, "snd_lib_error_set_handler"))
        reinterpret_cast<int (*)(decltype(&Ignore))>(setHandler)(Ignore);
    return kept;
}

int Complaints() {
    static const int kept = DivertComplaints();
    return kept;
}
}  // namespace

std::string AudioDevice::TakeComplaints() {
    std::fflush(nullptr);  // OpenAL keeps them in its buffer
    char text[4096];
    const ssize_t size = read(Complaints(), text, sizeof text);
    return size > 0 ? Concat("\n", std::string_view(text, size_t(size))) : "";
}

std::shared_ptr<AudioDevice> AudioDevice::Open() {
    Complaints();
    auto device = std::make_shared<AudioDevice>();
    ++threads;
    std::thread([device]() mutable {
        device->Serve();
        device.reset();
        --threads;
    }).detach();
    return device;
}

void AudioDevice::Serve() {
    ALCdevice* device = alcOpenDevice(nullptr);
    const ALCint wishes[] = {ALC_OUTPUT_LIMITER_SOFT, ALC_TRUE, 0};
    if (device) _context = alcCreateContext(device, wishes);
    if (_context) {
        SetState(State::Open);
        FollowWishes(device);
    }
    SetState(State::Gone);
    {
        std::unique_lock lock(_lock);
        _changed.wait(lock, [this] { return _shouldClose; });
    }
    if (_context) alcDestroyContext(_context);
    if (device) alcCloseDevice(device);
}

// Until the device is lost, or closed.
void AudioDevice::FollowWishes(ALCdevice* device) {
    // Some devices can't rest.
    const auto rest = LPALCDEVICEPAUSESOFT(alcGetProcAddress(device, "alcDevicePauseSOFT"));
    const auto goOn = LPALCDEVICERESUMESOFT(alcGetProcAddress(device, "alcDeviceResumeSOFT"));
    bool isResting = false;
    for (ALCint isConnected = ALC_TRUE; isConnected; alcGetIntegerv(device, ALC_CONNECTED, 1, &isConnected)) {
        std::unique_lock lock(_lock);
        _changed.wait_for(lock, checkPause, [&] { return _shouldClose || _shouldRest != isResting; });
        if (_shouldClose) return;
        if (_shouldRest == isResting) continue;
        isResting = _shouldRest;
        lock.unlock();
        if (rest && goOn) (isResting ? rest : goOn)(device);
    }
}

// JACK's library keeps locks in shared memory. If the program ended while it holds one, no later game would
// have sound.
void AudioDevice::AwaitEnds() {
    const auto latest = std::chrono::steady_clock::now() + longestEnd;
    while (threads > 0 && std::chrono::steady_clock::now() < latest) std::this_thread::sleep_for(10ms);
}

void AudioDevice::SetState(State state) {
    std::lock_guard lock(_lock);
    _state = state;
    _changed.notify_all();
}

AudioDevice::State AudioDevice::WaitUntilOpened(std::chrono::milliseconds longest) {
    std::unique_lock lock(_lock);
    _changed.wait_for(lock, longest, [this] { return _state != State::Opening; });
    return _state;
}

void AudioDevice::SetResting(bool isResting) {
    std::lock_guard lock(_lock);
    _shouldRest = isResting;
    _changed.notify_all();
}

void AudioDevice::Close() {
    std::lock_guard lock(_lock);
    _shouldClose = true;
    _changed.notify_all();
}
