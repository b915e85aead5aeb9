/*
 * Runs small interface effects and sounds for a number of frames, then reads positions, alphas,
 * texts and audio sources. The visual tests write a scene as JSON, and Load returns its first
 * root. The sound tests build their objects by hand, with the audio listener that SetUp creates.
 * Many expected values follow from the frames that have passed, so changing a frame count changes
 * what must be seen.
 */
#include <gmock/gmock.h>
#include "base/register.h"
#include "engine/audio/audio_listener.h"
#include "engine/draw/particles.h"
#include "engine/scenes/scene.h"
#include "engine/ui/rect_transform.h"
#include "engine/ui/text.h"
#include "spare/ui/binding/audio_2d.h"
#include "spare/ui/widgets/waiting_clocks.h"
#include "tests/engine/content_test.h"
#include "ui/elements/pro_image.h"
#include "ui/widgets/clash_of_trans.h"
#include "ui/widgets/currency_animation.h"
#include "ui/widgets/explosion_glow.h"
#include "ui/widgets/glow_avatar_synchronizer.h"
#include "ui/widgets/small_animations.h"

using testing::ElementsAre;

namespace {
class Animators : public ContentTest {
protected:
    // Each scene goes into the same file. Only the first root is returned, so a test with more of
    // them gets the rest from the active scene.
    Object* Load(const char* objects) {
        Write("scenes/Widgets.json", objects);
        return Scenes::Load("Widgets")->Roots().front();
    }
};
}  // namespace

TEST_F(Animators, CoinsCarryTheValueFromOneCounterToTheOther) {
    Object* root = Load(R"([{"name": "Flight", "CurrencyAnimation": {"coinTemplate": "Coin", "toPrefix": "x"},
        "children": [{"name": "Coin", "active": false, "Image": {}},
                     {"name": "From", "Text": {}}, {"name": "To", "Text": {}}]}])");
    auto* from = root->FindChild("From")->Get<Text>();
    auto* to = root->FindChild("To")->Get<Text>();
    // A value of 3 sends 3 coins, 0 still sends one, and 100 sends no more than 25. The second
    // counter climbs from 0 to the target in equal parts, cut to whole numbers: 10 in three parts
    // shows 3, 6 and 10.
    struct Case {
        int value, target;
        size_t coins;
        std::vector<std::string> seenFrom, seenTo;
    } cases[] = {
        {3, 10, 3, {"2", "1", "0"}, {"x3", "x6", "x10"}}, {0, 7, 1, {"0"}, {"x7"}}, {100, 130, 25, {}, {}}};
    for (const Case& c : cases) {
        from->SetText("");
        to->SetText("");
        std::vector<std::string> seenFrom, seenTo;
        Referable listener;
        // Added after the texts were emptied, so only the changes made by the coins are recorded.
        from->onLayoutChanged.Add(&listener, [&] { seenFrom.push_back(from->GetText()); });
        to->onLayoutChanged.Add(&listener, [&] { seenTo.push_back(to->GetText()); });
        root->Get<CurrencyAnimation>()->Animate({-3, 0}, {3, 0}, c.value, from, to, c.target);
        size_t most = 0;
        for (int i = 0; i < 120; ++i) {
            Frames(1);
            // Coin, From and To are children too, so whatever exceeds three is in flight.
            most = std::max(most, root->Children().size() - 3);
        }
        EXPECT_EQ(most, c.coins);
        EXPECT_EQ(root->Children().size(), 3) << "all have landed";
        if (c.coins < 25) {
            EXPECT_EQ(seenFrom, c.seenFrom);
            EXPECT_EQ(seenTo, c.seenTo);
            continue;
        }
        EXPECT_EQ(seenFrom.size(), 25);
        // After the second coin 100 has lost 2 times 4, and the other counter stands at 2 times
        // 5.2, cut to 10.
        EXPECT_EQ(seenFrom[1], "92");
        EXPECT_EQ(seenFrom.back(), "0");
        EXPECT_EQ(seenTo[1], "x10");
        EXPECT_EQ(seenTo.back(), "x130");
    }
}

TEST_F(Animators, PanelsClashAndGoApart) {
    Object* root = Load(R"([{"name": "Clash", "active": false, "rect": {"size": [1000, 1000]},
        "ClashOfTrans": {"clashTime": 0.5, "startTrans1": "Out1", "endTrans1": "In", "transToMove1": "Panel1",
                         "startTrans2": "Out2", "endTrans2": "In", "transToMove2": "Panel2",
                         "effectOnClash": "Spark"},
        "children": [{"name": "Out1", "rect": {"at": [-500, 0]}}, {"name": "Out2", "rect": {"at": [500, 0]}},
                     {"name": "In", "rect": {}}, {"name": "Panel1", "rect": {}}, {"name": "Panel2", "rect": {}},
                     {"name": "Spark", "active": false}]}])");
    Object *left = root->FindChild("Panel1"), *out = root->FindChild("Out1");
    std::string told;
    root->Get<ClashOfTrans>()->Clash([&] { told += "in "; }, [&] { told += "out"; }, -1, 0.25f);
    // The panel jumps to its start within the call, before any frame has run.
    EXPECT_EQ(left->Position(), out->Position());
    Frames(32);
    // The first callback comes when the panels meet, the second when they are apart again and the
    // root has switched itself off.
    EXPECT_EQ(told, "in ");
    EXPECT_LT(std::abs(left->Position().x), std::abs(out->Position().x) / 5) << "they meet";
    EXPECT_TRUE(root->IsActive());
    Frames(30);
    EXPECT_EQ(told, "in out");
    EXPECT_FALSE(root->IsActive());
}

TEST_F(Animators, AGlowThatWasCutOffKeepsItsStrength) {
    Object* root = Load(R"([{"name": "Popup", "children": [{"name": "Glow", "active": false,
        "ProImage": {"color": "#ffffff80"}, "ExplosionGlow": {"imageToAlphaSet": "", "animTime": 0.5}}]}])");
    auto* glow = root->FindChild("Glow")->Get<ExplosionGlow>();
    auto* image = glow->Get<ProImage>();
    // The color's alpha is 80 in hex, 128 of 255, so full strength is about 0.5. A glow that was
    // put back to 1 would be noticed.
    float full = image->Alpha();
    glow->Trigger();
    Frames(20);
    EXPECT_LT(image->Alpha(), full / 2);
    // The animation takes 30 frames. Had this begun it anew after 20, the glow would still be on
    // 20 frames later.
    glow->Trigger();  // ignored
    Frames(20);
    EXPECT_FALSE(glow->object->IsActive());
    EXPECT_EQ(image->Alpha(), full);

    glow->Trigger();
    Frames(20);
    root->SetActive(false);
    // The popup went off in mid-animation with the alpha lowered, and Clean brings it back. The
    // later call finds nothing cut off and must leave the alpha that was set in between.
    glow->Clean();
    EXPECT_EQ(image->Alpha(), full);
    image->SetAlpha(0.2f);  // by its screen
    glow->Clean();
    EXPECT_EQ(image->Alpha(), 0.2f);
}

TEST_F(Animators, ClocksTurnWhileTheyWait) {
    Object* root = Load(R"([{"name": "Clock", "children": [{"name": "Minutes"}, {"name": "Hours"}],
        "SimpleClockAnimator": {"handMinutes": "Minutes", "handHours": "Hours", "animate": true,
                                "rotateCurve": {"keys": [[0, 0.25, 1, 1], [1, 1.25, 1, 1]], "repeats": true}}}])");
    Object *minutes = root->FindChild("Minutes"), *hours = root->FindChild("Hours");
    Frames(30);  // 1.5 of its seconds
    // Half a round after the first full one, the curve stands at 0.25 + 0.5 = 0.75. The minute
    // hand is at -270, and the hour hand at -22.5 less 30 for the full round, or -52.5.
    EXPECT_NEAR(minutes->LocalAngle(), -360 * 0.75, 0.1);
    EXPECT_NEAR(hours->LocalAngle(), -30 * 0.75 - 30, 0.1);
    root->Get<SimpleClockAnimator>()->SetAnimate(false);
    Frames(5);
    // The curve starts at 0.25, so the start is a quarter turn and not 0.
    EXPECT_NEAR(minutes->LocalAngle(), -90, 0.1) << "back at its start";
}

TEST_F(Animators, AShakingClockCountsTheSeconds) {
    Object* root = Load(R"([{"name": "Clock", "rect": {},
        "children": [{"name": "Minutes"}, {"name": "Hours"}, {"name": "Timer", "Text": {}}],
        "VIDaz::Templates::ShakingClockAnimator": {"clockFace": "", "handMinutes": "Minutes",
            "handHours": "Hours", "timerText": "Timer", "scaleCurve": {"keys": [[0, 1, 0, 0]]}}}])");
    // At 60 frames a second this is about 1.67 seconds, for which the timer shows 2.
    Frames(100);
    EXPECT_EQ(root->FindChild("Timer")->Get<Text>()->GetText(), "2");
    EXPECT_FLOAT_EQ(root->LocalScale().x, 1.05f);
    EXPECT_FLOAT_EQ(root->LocalScale().y, 0.95f);
    EXPECT_NEAR(root->Rect()->AnchoredPosition().y, 3, 0.01);
}

TEST_F(Animators, ObjectsMoveWhenTheyAreSwitchedOn) {
    Object* root = Load(R"([
        {"name": "Star", "active": false, "BounceOnEnableAnimation": {"scale": [2, 2, 2], "delay": 0.1},
         "Image": {}, "FlashEffectTween": {"timeFirst": 0.2, "timeSecond": 0.4},
         "TransformSpinner": {"rotationPerSecond": [0, 0, 90]}}])");
    // The second pass shows that the bounce and the flash begin anew each time, from scale 0 and
    // alpha 0.
    for (int i = 0; i < 2; ++i) {
        root->SetActive(true);
        EXPECT_EQ(root->Scale().x, 0);
        EXPECT_EQ(root->Get<Image>()->Alpha(), 0);
        // 13 frames are about 0.22 seconds, just past the flash's rise of 0.2. With the next 17 it
        // is 0.5 seconds, so 0.3 of the 0.4 for fading are gone and a quarter is left.
        Frames(13);
        EXPECT_NEAR(root->Get<Image>()->Alpha(), 1, 0.1);
        Frames(17);
        EXPECT_EQ(root->Scale().x, 2);
        EXPECT_NEAR(root->Get<Image>()->Alpha(), 0.25f, 0.1);
        root->SetActive(false);
    }
    // Two passes of 30 frames make one second at 90 degrees a second. Unlike the other effects,
    // the turn goes on from where it was.
    EXPECT_NEAR(root->LocalAngle(), 90, 1);
}

namespace {
struct MapButton : Behaviour, IParticleToBeSynchronized {
    ParticleSystem* GetParticleSystem() override { return Get<ParticleSystem>(); }
};
}  // namespace

TEST_F(Animators, OneLevelGlowsWithTheAvatar) {
    Object* root =
        Load(R"([{"name": "Map", "FloatingAvatar": {}, "GlowAvatarSynchronizer": {"avatarMover": ""}},
        {"name": "Level", "ParticleSystem": {"burst": 5, "playsOnEnable": false}}])");
    auto* button = Scenes::Active()->Roots()[1]->Add<MapButton>();
    auto* glow = root->Get<GlowAvatarSynchronizer>();
    auto* avatar = root->Get<FloatingAvatar>();
    glow->Synchronize(button);
    glow->Synchronize(button);
    avatar->FloatingLoopEnded();
    EXPECT_TRUE(button->GetParticleSystem()->IsAlive());
    // Ends the glow at once, and the next loop of the avatar must not light it again.
    glow->StopSynchronizing();
    EXPECT_FALSE(button->GetParticleSystem()->IsAlive());
    avatar->FloatingLoopEnded();
    EXPECT_FALSE(button->GetParticleSystem()->IsAlive());
    glow->Synchronize(nullptr);
    avatar->FloatingLoopEnded();
    // Covers the whole test, so all the calls above may cause just this one error between them.
    EXPECT_THAT(TakeErrors(), ElementsAre("We have unnassigned event"));
}

// ---- Sounds

namespace {
class InterfaceSounds : public EngineTest {
protected:
    const AudioClip* click = nullptr;
    Object* ears = nullptr;

    void SetUp() override {
        EngineTest::SetUp();
        click = AudioClip::Find("menu_click");
        ears = Object::Create("Ears");
        ears->Add<AudioListener>();
    }
    void TearDown() override {
        // The volume is static and outlives the test, so it is put back for the next one.
        Foundation::Databinding::AudioManager::SetVolume(AudioLayer::UISfx, 1);
        EngineTest::TearDown();
    }
};
}  // namespace

TEST_F(InterfaceSounds, ShareAPoolOfSources) {
    AudioSource* first = Audio2DListener::PlayUI(click, 1);
    EXPECT_NE(Audio2DListener::PlayUI(click, 1), first);
    EXPECT_EQ(Audio2DListener::GetInstance()->Children().size(), 2);
    // Longer than the clip, so both sounds end and their sources can be used again.
    Frames(1, click->length + 0.1);
    Frames(1);
    Foundation::Databinding::AudioManager::SetVolume(AudioLayer::UISfx, 0.5f);
    EXPECT_EQ(Audio2DListener::PlayUI(click, 0.8f), first) << "used again";
    // The sound's own 0.8 times the layer's 0.5.
    EXPECT_EQ(first->volume, 0.4f);

    // A source that was destroyed must not be handed out again.
    first->object->DestroyNow();
    EXPECT_NE(Audio2DListener::PlayUI(click, 1), nullptr);
    ears->DestroyNow();
    EXPECT_EQ(Audio2DListener::PlayUI(click, 1), nullptr);
    EXPECT_THAT(TakeErrors(), ElementsAre("No AudioListener found !"));
}

TEST_F(InterfaceSounds, PlayAfterTheirDelayAndOnlyOnce) {
    Object* object = Object::CreateAsleep("Sound");
    auto* sound = object->Add<Audio2DSource>();
    sound->Clip = click;
    sound->Delay = 2;
    sound->Loop = true;
    object->Wake();
    // 1.9 seconds, just short of the delay of 2.
    Frames(19, 0.1);
    EXPECT_EQ(sound->Source(), nullptr);
    // The 0.4 seconds that follow pass the end of the first delay, yet no source may appear, as
    // the delay counts from this call. The sound already says that it is playing while it waits.
    sound->Play(0.5f);  // begins anew
    Frames(4, 0.1);
    EXPECT_TRUE(sound->IsPlaying());
    EXPECT_EQ(sound->Source(), nullptr);
    Frames(40, 0.1);
    ASSERT_NE(sound->Source(), nullptr);
    EXPECT_EQ(Audio2DListener::GetInstance()->Children().size(), 1);
    // Held apart from the sound, which may let go of its source when it is switched off.
    Ref<AudioSource> source = sound->Source();
    object->SetActive(false);
    EXPECT_FALSE(source->IsPlaying());
    EXPECT_FALSE(sound->IsPlaying());
}

TEST_F(InterfaceSounds, FollowTheVolumeOfTheirLayer) {
    Object* object = Object::CreateAsleep("Radio");
    auto* source = object->Add<AudioSource>();
    source->volume = 0.8f;
    object->Add<AudioRegulator>()->Layer = AudioLayer::UISfx;
    object->Wake();
    EXPECT_EQ(source->volume, 0.8f);
    Foundation::Databinding::AudioManager::SetVolume(AudioLayer::UISfx, 0.5f);
    Foundation::Databinding::AudioManager::SetVolume(AudioLayer::Music, 0);
    // 0.8 times 0.5. The music's 0 must not touch a source on another layer.
    EXPECT_EQ(source->volume, 0.4f);
    // Put back here because TearDown restores only the interface's layer.
    Foundation::Databinding::AudioManager::SetVolume(AudioLayer::Music, 1);
}
