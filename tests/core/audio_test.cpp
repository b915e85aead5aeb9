/*
 * Plays events with made-up clips and steps the frames by hand, so that starts, fades and ends
 * fall on known frames. An event primes a source with clip, volume, pitch and range, an emitter
 * plays that source, and a pool lends out emitters and takes them back once they are silent. The
 * fixture gives each test a fresh event with a clip of one second, which lasts four frames of 0.25
 * s. The last test checks the unit conversions alone, without an engine.
 */
#include <gmock/gmock.h>
#include "engine/objects/callbacks.h"
#include "engine/scenes/scene.h"
#include "spare/core/sound/audio_pool.h"
#include "spare/core/sound/audio_units.h"
#include "tests/engine/engine_test.h"

using namespace TamsoTools::Tools::Audio;
using PlayMode = AudioEmitter::PlayMode;

namespace {
class AudioLibrary : public EngineTest {
protected:
    AudioClip second{"second", 1}, other{"other", 1};
    AudioEvent* event = nullptr;

    void SetUp() override {
        EngineTest::SetUp();
        Object* object = Object::Create("Event");
        event = object->Add<AudioEvent>();
        event->audioClips = {&second};
        event->audioCategory = object->Add<AudioCategory>();
    }
    AudioEmitter* NewEmitter() { return Object::Create("Emitter")->Add<AudioEmitter>(); }
    // Primes one and the same source again and again, without playing it, and notes the clip it
    // was given each time. The event keeps its place between calls, so the result also depends on
    // earlier calls in the test.
    std::vector<const AudioClip*> Clips(int plays) {
        AudioSource* source = event->object->GetOrAdd<AudioSource>();
        std::vector<const AudioClip*> clips;
        while (plays-- > 0) {
            EXPECT_TRUE(event->PrimeAudioSource(source));
            clips.push_back(source->clip);
        }
        return clips;
    }
};
}  // namespace

TEST_F(AudioLibrary, ChoosesClips) {
    event->audioClips = {&second, &other};
    event->selectMode = AudioEvent::SelectMode::Sequential;
    EXPECT_THAT(Clips(3), testing::ElementsAre(&second, &other, &second));
    // The sequence ended on second, so the first pick without a repeat has to be other.
    event->selectMode = AudioEvent::SelectMode::RandomNoRepeat;  // of two: in turn
    EXPECT_THAT(Clips(3), testing::ElementsAre(&other, &second, &other));
    // A play that is skipped by chance still counts as primed: PrimeAudioSource returns true and
    // leaves the source with a null clip.
    event->chanceToNotPlay = 99;
    EXPECT_THAT(Clips(50), testing::Each(nullptr));
}

TEST_F(AudioLibrary, PrimesSourcesWithinTheLimits) {
    // A gain of 6 dB would nearly double the volume, but it is capped at 1. Twelve semitones down
    // is one octave, so the pitch is 2^(-12/12) = 0.5. The greatest distance isn't set here and
    // ends up one above the least.
    event->volumeDB = 6;
    event->pitchST = -12;
    event->minDistance = 100;
    Clips(1);
    auto* source = event->object->Get<AudioSource>();
    EXPECT_FLOAT_EQ(source->volume, 1);
    EXPECT_FLOAT_EQ(source->pitch, 0.5f);
    EXPECT_FLOAT_EQ(source->maxDistance, 101);
}

TEST_F(AudioLibrary, RefusesAnIncompleteEvent) {
    AudioEmitter* emitter = NewEmitter();
    event->audioCategory = nullptr;
    EXPECT_FALSE(emitter->Play(event, PlayMode::Interrupt));
    // The event states the reason first, then the emitter reports which event it couldn't prime.
    EXPECT_THAT(TakeErrors(),
                testing::ElementsAre("Event: No AudioCategory assigned!",
                                     "Emitter:  Failed to prime AudioSource using AudioEvent Event"));
    event->audioClips.clear();
    EXPECT_FALSE(emitter->Play(event, PlayMode::Interrupt));
}

TEST_F(AudioLibrary, FadesOnFromTheLevelItHasReached) {
    AudioEmitter* emitter = NewEmitter();
    auto* source = emitter->Get<AudioSource>();
    // With a loop the clip has no end of its own, so only the fade can silence the emitter.
    event->loop = true;
    emitter->Play(event);
    emitter->FadeIn(1);
    Frames(2, 0.25);
    EXPECT_FLOAT_EQ(source->volume, 0.5f);
    emitter->FadeOut(1);  // takes a step of 0.25 s at once
    EXPECT_FLOAT_EQ(source->volume, 0.25f);
    EXPECT_TRUE(emitter->GetIsPlaying(event));
    // This second step takes the level from 0.25 to 0, and reaching 0 stops the emitter.
    Frames(1, 0.25);
    EXPECT_FALSE(emitter->GetIsPlaying());
}

TEST_F(AudioLibrary, FadesAnEventOutWhenItIsStopped) {
    AudioEmitter* emitter = NewEmitter();
    event->fadeOutTime = 0.5f;
    emitter->Play(event);
    // Stop only begins the fade when the event has a fade-out time: after 0.25 of 0.5 s the volume
    // is half, and the emitter counts as playing until the rest has passed.
    emitter->Stop();
    Frames(1, 0.25);
    EXPECT_FLOAT_EQ(emitter->Get<AudioSource>()->volume, 0.5f);
    Frames(1, 0.25);
    EXPECT_FALSE(emitter->GetIsPlaying());
}

TEST_F(AudioLibrary, StacksAnEventBehindTheOneThatPlays) {
    AudioEmitter* emitter = NewEmitter();
    auto* next = Object::Create("Next")->Add<AudioEvent>();
    next->audioClips = {&other};
    next->audioCategory = event->audioCategory;
    EXPECT_TRUE(emitter->Play(event, PlayMode::Stack));
    // False means here that the event waits, not that it was refused: it starts by itself on the
    // fourth frame, when the first clip has ended, and then plays for four frames of its own.
    EXPECT_FALSE(emitter->Play(next, PlayMode::Stack));
    Frames(3, 0.25);
    EXPECT_FALSE(emitter->GetIsPlaying(next));
    Frames(1, 0.25);
    EXPECT_TRUE(emitter->GetIsPlaying(next));
    Frames(4, 0.25);
    EXPECT_FALSE(emitter->GetIsPlaying());
}

TEST_F(AudioLibrary, LeavesBreadcrumbsUntilTheyAreSilent) {
    AudioEmitter* emitter = NewEmitter();
    emitter->object->SetPosition({3, 4});
    // The sound goes to an object of its own, named after the emitter, which stays at (3, 4) when
    // the emitter moves away. It is gone once the clip has ended, while the emitter keeps its own
    // source.
    EXPECT_TRUE(emitter->Play(event, PlayMode::Breadcrumb));
    emitter->object->SetPosition({});
    Object* breadcrumb = Scenes::FindObject("Emitter_AudioEmitter");
    ASSERT_TRUE(breadcrumb);
    EXPECT_EQ(breadcrumb->Position(), Vector3(3, 4));
    Frames(4, 0.25);
    EXPECT_FALSE(Scenes::FindObject("Emitter_AudioEmitter"));
    EXPECT_TRUE(emitter->Get<AudioSource>());
}

TEST_F(AudioLibrary, KeepsTheLastEmittersForImportantSounds) {
    auto* pool = Object::Create("Pool")->Add<AudioPool>();
    Frames(1);
    EXPECT_EQ(pool->AudioEmitterPool().size(), 20u);
    AudioEmitterManaged* first = pool->PlayEvent(event, Vector3{});
    // With the first call these make 11 of 20 emitters in use. The next ordinary call is refused
    // although 9 are left, and only the call whose last argument is true still gets one.
    for (int i = 1; i < 11; ++i) EXPECT_TRUE(pool->PlayEvent(event, Vector3{})) << i;
    EXPECT_FALSE(pool->PlayEvent(event, Vector3{}));
    EXPECT_TRUE(pool->PlayEvent(event, Vector3{}, AudioPool::forever, true));

    int returned = 0;
    first->onPlayingStop.Add(event, [&](AudioEmitterManaged*) { ++returned; });
    // Five frames make 1.25 s, longer than the clip, so the emitters are back in the pool,
    // switched off, and the listener has been told just once.
    Frames(5, 0.25);  // all have fallen silent
    EXPECT_EQ(pool->AudioEmitterPool().size(), 20u);
    EXPECT_FALSE(first->object->IsActive());
    EXPECT_EQ(returned, 1);
}

TEST_F(AudioLibrary, MutesMusicAndEffectsApart) {
    auto* pool = Object::Create("Pool")->Add<AudioPool>();
    Object* object = Object::Create("Effect");
    auto* effect = object->Add<AudioEvent>();
    effect->audioClips = {&other};
    effect->audioCategory = object->Add<AudioCategory>();
    effect->audioCategory->categoryType = AudioCategoryType::FX;
    // The order is event, effect, event, effect. The first pair was already playing when the music
    // was muted and the second pair started afterwards, so a mute has to reach both running and
    // new sources.
    std::vector<AudioSource*> sources;  // one of each from before and after the switch
    for (bool mute : {false, true}) {
        pool->MuteMusic(mute);
        for (AudioEvent* next : {event, effect})
            sources.push_back(pool->PlayEvent(next, Vector3{})->Get<AudioSource>());
    }
    // Reads the sources anew at each call, so the same list shows the state after every switch.
    auto muted = [&] {
        std::vector<bool> all;
        for (AudioSource* source : sources) all.push_back(source->mute);
        return all;
    };
    EXPECT_THAT(muted(), testing::ElementsAre(true, false, true, false));
    pool->MuteMusic(false);
    pool->MuteSfx(true);
    // A fifth source, started while effects are muted, has to begin muted.
    sources.push_back(pool->PlayEvent(effect, Vector3{})->Get<AudioSource>());
    EXPECT_THAT(muted(), testing::ElementsAre(false, true, false, true, true));
}

TEST_F(AudioLibrary, FollowsATargetAndEndsWithIt) {
    auto* pool = Object::Create("Pool")->Add<AudioPool>();
    Object* target = Object::Create("Target");
    AudioEmitterManaged* emitter = pool->PlayEvent(event, target);
    target->SetPosition({1, 2});
    Frames(1);
    EXPECT_EQ(emitter->object->Position(), Vector3(1, 2));
    // A target that is switched off ends the sound before its clip is over, and the emitter is
    // back in the pool after one frame.
    target->SetActive(false);
    Frames(1);
    EXPECT_TRUE(emitter->IsEnqueued());
}

TEST_F(AudioLibrary, EmitterThatWasNeverActivePlaysNothing) {
    Object* object = Object::Create("Emitter");
    object->SetActive(false);
    auto* emitter = object->Add<AudioEmitter>();
    for (PlayMode mode : {PlayMode::Interrupt, PlayMode::Stack, PlayMode::Breadcrumb})
        EXPECT_FALSE(emitter->Play(event, mode));
    object->SetActive(true);
    // Play without an event succeeds, though none was set directly: the emitter has kept the one
    // from the refused calls.
    EXPECT_TRUE(emitter->Play());
}

TEST_F(AudioLibrary, ScenesCanPlayAndStopAnEmitter) {
    AudioEmitter* emitter = NewEmitter();
    // A call by name passes no event, so the emitter must hold one beforehand.
    emitter->SetM_AudioEvent(event);
    Call({{emitter, "Play", nullptr}});
    EXPECT_TRUE(emitter->GetIsPlaying(event));
    Call({{emitter, "Stop", nullptr}});
    EXPECT_FALSE(emitter->GetIsPlaying());
}

TEST(AudioUnits, ConvertVolumeAndPitch) {
    EXPECT_FLOAT_EQ(VolumeDecibelsToScalar(-20), 0.1f);
    // 20 dB would be a factor of 10, but volumes end at 1. Silence has no finite level in
    // decibels, hence the infinity below.
    EXPECT_FLOAT_EQ(VolumeDecibelsToScalar(20), 1);
    EXPECT_FLOAT_EQ(VolumeScalarToDecibels(0.1f), -20);
    EXPECT_TRUE(std::isinf(VolumeScalarToDecibels(0)));
    // 100 semitones would be a factor of about 322, but the pitch is capped at 16, which is four
    // octaves.
    EXPECT_FLOAT_EQ(PitchSemitonesToScalar(100), 16);
    EXPECT_FLOAT_EQ(PitchScalarToSemitones(0.5f), -12);
}
