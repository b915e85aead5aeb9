// The sound device in a game that plays on: it comes late, is lost, or isn't wanted.
#define AL_ALEXT_PROTOTYPES
#include <AL/al.h>
#include <AL/alc.h>
#include <AL/alext.h>
#include <dlfcn.h>
#include <atomic>
#include <thread>
#include "engine/audio/audio.h"
#include "engine/audio/audio_source.h"
#include "tests/engine/engine_test.h"

namespace {
// While this is false, alcOpenDevice blocks its caller.
std::atomic<bool> isAnswering;  // the sound server
// Set by a test and cleared when a device is opened, so seeing it false again proves that a new
// one was opened.
std::atomic<bool> isLost;       // the last device
std::atomic<int> resting;       // how often a device was sent to rest, less how often it was woken

void Rest(ALCdevice*) { ++resting; }
void GoOn(ALCdevice*) { --resting; }

template <class Function>
Function* OfTheLibrary(const char* name) {
    // RTLD_NEXT finds the definition that follows this program's own, which is the library's. A
    // plain call would lead back into the replacement below and never end.
    return reinterpret_cast<Function*>(dlsym(RTLD_NEXT, name));
}
}  // namespace

// These stand before the library's own. The device mixes only when it is asked to, which nobody does here.
extern "C" ALCdevice* alcOpenDevice(const char*) {
    // Holds up the calling thread, so frames can go on meanwhile only if the engine opens its
    // device on another one.
    isAnswering.wait(false);
    isLost = false;
    return alcLoopbackOpenDeviceSOFT(nullptr);
}

extern "C" ALCcontext* alcCreateContext(ALCdevice* device, const ALCint* wishes) {
    // A loopback device needs its format spelled out, so it is put before the caller's wishes.
    // These have to be pairs ended by a 0, which is added again after copying.
    std::vector<ALCint> all = {ALC_FORMAT_CHANNELS_SOFT, ALC_STEREO_SOFT, ALC_FORMAT_TYPE_SOFT,
                               ALC_FLOAT_SOFT,           ALC_FREQUENCY,   44100};
    for (; *wishes; wishes += 2) all.insert(all.end(), {wishes[0], wishes[1]});
    all.push_back(0);
    return OfTheLibrary<decltype(alcCreateContext)>("alcCreateContext")(device, all.data());
}

extern "C" ALCvoid* alcGetProcAddress(ALCdevice* device, const char* name) {
    // Compared as strings, since comparing the two pointers wouldn't compare the text.
    if (name == std::string("alcDevicePauseSOFT")) return reinterpret_cast<void*>(Rest);
    if (name == std::string("alcDeviceResumeSOFT")) return reinterpret_cast<void*>(GoOn);
    return OfTheLibrary<decltype(alcGetProcAddress)>("alcGetProcAddress")(device, name);
}

extern "C" ALCvoid alcGetIntegerv(ALCdevice* device, ALCenum what, ALCsizei size, ALCint* values) {
    OfTheLibrary<decltype(alcGetIntegerv)>("alcGetIntegerv")(device, what, size, values);
    // The library answers first; only the question about the connection is overruled, and only
    // while the device counts as lost.
    if (what == ALC_CONNECTED && isLost) *values = ALC_FALSE;
}

namespace {
class SoundDevice : public EngineTest {
protected:
    AudioSource* source = nullptr;

    void SetUp() override {
        EngineTest::SetUp();
        source = Object::Create("Source")->Add<AudioSource>();
        source->clip = AudioClip::Find("menu_music");
        source->loop = true;
        // The flags are reset before Audio::Start, so that each test begins with a device that
        // doesn't answer yet.
        isAnswering = false;
        resting = 0;
        Audio::Start();
    }
    void TearDown() override {
        // Lets go of an opening that may still be blocked, before the engine is torn down.
        Answer();
        EngineTest::TearDown();
    }

    void Answer() {
        // Has to be set before the wake-up call: a waiting thread looks at the value again and
        // sleeps on if it is still false.
        isAnswering = true;
        isAnswering.notify_all();
    }
    // Steps frames until the condition holds, for at most 5000 rounds. Each advances the game by
    // only 0.001 seconds but sleeps 2 milliseconds, which gives other threads real time while
    // hardly any sound runs out.
    template <class Condition>
    bool Becomes(Condition holds) {
        for (int i = 0; i < 5000 && !holds(); ++i) {
            Frames(1, 0.001);
            std::this_thread::sleep_for(std::chrono::milliseconds(2));
        }
        return holds();
    }
    // Counts the playing sources by trying the names 1 to 63, so it relies on the library giving
    // out small numbers. Without a current context the count is 0.
    static int Heard() {
        int count = 0;
        for (ALuint each = 1; alcGetCurrentContext() && each < 64; ++each) {
            ALint state = AL_STOPPED;
            if (alIsSource(each)) alGetSourcei(each, AL_SOURCE_STATE, &state);
            count += state == AL_PLAYING;
        }
        return count;
    }
};
}  // namespace

TEST_F(SoundDevice, LetsTheFramesGoOnUntilItAnswersAndThenPlaysWhatStillLasts) {
    source->Play();
    source->PlayOneShot(source->clip);
    Frames(60);
    EXPECT_EQ(Heard(), 0);
    Answer();
    EXPECT_TRUE(Becomes([] { return Heard() > 0; }));
    // The loop and the one-shot of the music have outlasted the wait; the click makes three.
    source->PlayOneShot(AudioClip::Find("menu_click"));
    Frames(1);
    EXPECT_EQ(Heard(), 3);
    // The click still has to end, so its end must come from the game's time and not from the
    // device.
    Frames(120);  // it mixes nothing, like a server that hangs
    EXPECT_EQ(Heard(), 2);
}

TEST_F(SoundDevice, RestsWhileNobodyListensAndKeepsNoSoundForLater) {
    source->Play();
    Answer();
    ASSERT_TRUE(Becomes([] { return Heard() == 1; }));
    source->PlayOneShot(AudioClip::Find("menu_click"));
    Frames(1);
    EXPECT_EQ(Heard(), 2);

    Audio::SetUnheard(true);
    EXPECT_TRUE(Becomes([] { return resting == 1; }));
    // Hiding and showing the game must not bring the sounds back while nobody listens.
    App::SetPaused(true);
    App::SetPaused(false);
    source->PlayOneShot(AudioClip::Find("menu_click"));
    Frames(1);
    EXPECT_EQ(Heard(), 0);
    Audio::SetUnheard(false);
    Frames(1);
    // Only the looping music returns. Both the click begun before the rest and the one asked for
    // during it are dropped.
    EXPECT_EQ(Heard(), 1);
    EXPECT_TRUE(Becomes([] { return resting == 0; }));
}

TEST_F(SoundDevice, IsReplacedAtOnceWhenItIsLost) {
    source->Play();
    Answer();
    ASSERT_TRUE(Becomes([] { return Heard() == 1; }));
    Frames(5, 1);
    isLost = true;
    const double lostAt = Time::SinceStart();
    // Both are needed: a newly opened device, and the music playing on it.
    EXPECT_TRUE(Becomes([] { return !isLost && Heard() == 1; }));
    EXPECT_LT(Time::SinceStart(), lostAt + 2);
}

TEST_F(SoundDevice, MayFinishItsOpeningBeforeTheProgramEnds) {
    // Answers from another thread, because App::Stop holds up this one. The flag is true
    // afterwards only if Stop waited for the opening to return.
    std::thread server([this] {
        std::this_thread::sleep_for(std::chrono::milliseconds(100));
        Answer();
    });
    App::Stop();
    EXPECT_TRUE(isAnswering);
    server.join();
}
