/*
 * Compares streamed music with the same clip played from one whole buffer, and checks what happens
 * when a stream is fed too late or comes to its end. The loopback device renders only on request,
 * so a test decides how much time passes between two feeds and gets the samples back as numbers.
 */
#define AL_ALEXT_PROTOTYPES
#include "engine/audio/audio_stream.h"
#include <AL/al.h>
#include <AL/alc.h>
#include <AL/alext.h>
#include "engine/audio/audio_clip.h"
#include "engine/audio/wave_file.h"
#include "engine/scenes/resources.h"
#include "tests/engine/engine_test.h"

namespace {
// A device that mixes when it is asked to, and hands out what would be heard.
class StreamedMusic : public EngineTest {
protected:
    // A frame is 44100 / 60 = 735 samples for each of the two channels.
    static constexpr int rate = 44100, frame = rate / 60;
    const AudioClip* music = nullptr;
    ALCdevice* device = nullptr;
    ALCcontext* context = nullptr;
    ALuint channel = 0;

    void SetUp() override {
        EngineTest::SetUp();
        music = AudioClip::Find("menu_music");
        device = alcLoopbackOpenDeviceSOFT(nullptr);
        // The limiter is off, since it would change the loudness depending on what was played
        // before and spoil the comparison.
        const ALCint format[] = {ALC_FORMAT_CHANNELS_SOFT, ALC_STEREO_SOFT, ALC_FORMAT_TYPE_SOFT,
                                 ALC_FLOAT_SOFT,           ALC_FREQUENCY,   rate,
                                 ALC_OUTPUT_LIMITER_SOFT,  ALC_FALSE,       0};
        context = alcCreateContext(device, format);
        ASSERT_TRUE(alcMakeContextCurrent(context));
        alGenSources(1, &channel);
    }
    void TearDown() override {
        // The channel goes first, because AL refuses to delete buffers that are still attached to
        // a source. The error check has to come while the context is current.
        alDeleteSources(1, &channel);
        AudioStream::Forget();
        EXPECT_EQ(alGetError(), AL_NO_ERROR);
        alcMakeContextCurrent(nullptr);
        alcDestroyContext(context);
        alcCloseDevice(device);
        EngineTest::TearDown();
    }

    // Returns both channels interleaved, so one second is 60 frames and 88200 floats. The function
    // is called before each frame is rendered, in time to feed it.
    std::vector<float> Hear(
        int frames, const std::function<void()>& inEachFrame = [] {}) {
        std::vector<float> heard(size_t(frames) * frame * 2);
        for (size_t at = 0; at < heard.size(); at += frame * 2) {
            inEachFrame();
            alcRenderSamplesSOFT(device, &heard[at], frame);
        }
        return heard;
    }
    // The highest sample, not the highest magnitude. Silence gives 0, and the list must not be
    // empty.
    static float Peak(const std::vector<float>& heard) { return std::ranges::max(heard); }
};
}  // namespace

TEST_F(StreamedMusic, SoundsLikeTheWholeClipAcrossTheSeamOfItsLoop) {
    // Begins one to two seconds before the end: a length of 60.5 would give 59. The 200 frames
    // last 3.3 seconds and so cross the seam.
    const int from = int(music->length) - 1;
    AudioStream::Start(channel, *music, from);
    const std::vector<float> streamed = Hear(200, [&] { AudioStream::Feed(channel, true); });

    ALuint whole;
    alGenBuffers(1, &whole);
    WaveFile(Resources::PathOf("sounds", music->name, ".wav")).ReadInto(whole, music->length + 1);
    alSourceStop(channel);
    // Thrown away, so that no rest of the stream gets into the second recording.
    Hear(5);
    alSourcei(channel, AL_BUFFER, ALint(whole));
    alSourcei(channel, AL_LOOPING, true);
    alSourcei(channel, AL_SEC_OFFSET, from);
    alSourcePlay(channel);
    const std::vector<float> held = Hear(200);
    alSourceStop(channel);
    // A buffer has to be detached before it can be deleted.
    alSourcei(channel, AL_BUFFER, 0);
    alDeleteBuffers(1, &whole);

    // Two silent recordings would agree as well.
    ASSERT_GT(Peak(held), 0.01f);
    // A clip that begins in its middle is faded in.
    for (size_t i = frame * 2; i < held.size(); ++i) ASSERT_NEAR(streamed[i], held[i], 1e-4f) << i;
}

TEST_F(StreamedMusic, GoesOnAfterRunningDryAndEndsWithoutALoop) {
    auto feed = [&] { AudioStream::Feed(channel, false); };
    AudioStream::Start(channel, *music, music->length - 3);
    feed();
    // Fed only once, the stream has to run dry within these 1.5 seconds.
    Hear(90);
    EXPECT_EQ(Peak(Hear(10)), 0);
    EXPECT_GT(Peak(Hear(30, feed)), 0.01f);
    // With looping off, the last three seconds are used up in the end, and feeding on brings
    // nothing more.
    Hear(90, feed);
    EXPECT_EQ(Peak(Hear(30, feed)), 0);
}
