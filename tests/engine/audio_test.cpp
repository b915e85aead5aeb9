/*
 * Checks when an AudioSource counts as playing and where in its clip it stands, using the game's
 * time alone. The clips are made from a name and a length, and frames of chosen length carry the
 * source past their ends. Pausing the app, switching the object off and looking clips up by name
 * are covered too.
 */
#include "engine/audio/audio_source.h"
#include "tests/engine/engine_test.h"

namespace {
class AudioSources : public EngineTest {
protected:
    AudioClip second{"second", 1}, half{"half", 0.5f};
    AudioSource* source = nullptr;

    void SetUp() override {
        EngineTest::SetUp();
        source = Object::Create("Source")->Add<AudioSource>();
        source->clip = &second;
    }
};
}  // namespace

TEST_F(AudioSources, PlayUntilTheirClipsHaveEnded) {
    // The time left is (1 - position) / pitch: 1 / 2 = 0.5 at double pitch, and 1 - 0.75 = 0.25
    // from a late start.
    struct Case {
        float pitch, position, lasts;
    } cases[] = {{1, 0, 1}, {2, 0, 0.5f}, {1, 0.75f, 0.25f}};
    for (auto [pitch, position, lasts] : cases) {
        source->pitch = pitch;
        source->Play();
        source->SetPlayPosition(position);
        // Stops one step of 1/8 second before the end, which binary fractions hold exactly. For
        // 0.25 seconds that is one frame, and the second ends the clip.
        Frames(int(lasts * 8) - 1, 0.125);
        EXPECT_TRUE(source->IsPlaying()) << lasts;
        Frames(1, 0.125);
        EXPECT_FALSE(source->IsPlaying()) << lasts;
    }
}

TEST_F(AudioSources, AreHeardAlsoWhenTheFrameIsLongerThanTheirClip) {
    source->Play();
    // The clip's 1 second is over within this frame, but it ends only with the next one.
    Frames(1, 1.5);
    EXPECT_TRUE(source->IsPlaying());
    Frames(1, 0.02);
    EXPECT_FALSE(source->IsPlaying());
}

TEST_F(AudioSources, LoopTheirClipButNoOneShot) {
    source->loop = true;
    source->Play();
    source->PlayOneShot(&half);
    // 2.25 seconds of a clip of 1 second: two full rounds and 0.25. The one-shot is long over.
    Frames(9, 0.25);
    EXPECT_FLOAT_EQ(source->PlayPosition(), 0.25f);
    source->clip = nullptr;
    source->Play();
    EXPECT_FALSE(source->IsPlaying());
    source->PlayOneShot(&half);
    Frames(2, 0.25);
    EXPECT_FALSE(source->IsPlaying());
}

TEST_F(AudioSources, StandStillWhileTheGameIsHidden) {
    source->Play();
    App::SetPaused(true);
    // These 1.5 seconds would have outlasted the clip.
    Frames(3, 0.5);
    EXPECT_TRUE(source->IsPlaying());
    EXPECT_EQ(source->PlayPosition(), 0);
    App::SetPaused(false);
    Frames(2, 0.5);
    EXPECT_FALSE(source->IsPlaying());
}

TEST_F(AudioSources, FallSilentWithTheirObject) {
    source->playOnEnable = true;
    source->Play();
    source->PlayOneShot(&half);
    source->object->SetActive(false);
    EXPECT_FALSE(source->IsPlaying());
    // Playing on an inactive object does nothing; what plays after it is switched on comes from
    // playOnEnable.
    source->Play();
    EXPECT_FALSE(source->IsPlaying());
    source->object->SetActive(true);
    EXPECT_TRUE(source->IsPlaying());
}

TEST_F(AudioSources, FindBuiltSoundsByName) {
    const AudioClip* click = AudioClip::Find("menu_click");
    ASSERT_TRUE(click);
    EXPECT_GT(click->length, 0);
    // Asking again gives the same clip, and an unknown name gives null and one error.
    EXPECT_EQ(AudioClip::Find("menu_click"), click);
    EXPECT_FALSE(AudioClip::Find("no_such_sound"));
    EXPECT_EQ(TakeErrors().size(), 1u);
}
