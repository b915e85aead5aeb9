/*
 * Tests a SoundManager with two audio sources, one for short effects and one for the music loop,
 * and a table that gives each sound id its volume and clips. Most tests call Open, play sounds by
 * id and watch the sources while frames pass. Stored switches have to be set before Open to count
 * from the start. The last test checks the table that the game itself uses.
 */
#include "core/sound/sound_manager.h"
#include <filesystem>
#include <set>
#include "base/reflect/type_info.h"
#include "engine/app/prefs.h"
#include "engine/scenes/resources.h"
#include "tests/engine/engine_test.h"

namespace {
constexpr SoundId hit = SoundId::gameplay_ball_hit_block, click = SoundId::menu_click;
constexpr SoundId search = SoundId::menu_matchmaking_loop;

class Sounds : public EngineTest {
protected:
    AudioClip tick{"tick", 0.5f}, song{"song", 4}, otherSong{"other song", 4};
    AudioSource* effects = nullptr;
    AudioSource* loop = nullptr;
    SoundManager* sounds = nullptr;

    // As a scene places it: the loop source begins by itself.
    void Open() {
        // The root sleeps until both sources and the table are in place, because the loop starts
        // on waking.
        Object* root = Object::CreateAsleep("SoundManager");
        effects = Object::Create("Effects", root)->Add<AudioSource>();
        loop = Object::Create("Loop", root)->Add<AudioSource>();
        loop->clip = &song;
        loop->loop = loop->playOnEnable = true;
        sounds = root->Add<SoundManager>();
        sounds->SetMainAudioSource(effects);
        sounds->SetLoopAudioSource(loop);
        sounds->SetSounds({{hit, 1, {&tick}}, {click, 1, {&tick}}, {search, 0.5f, {&otherSong}}});
        root->Wake();
    }
};
}  // namespace

TEST_F(Sounds, OfOneKindPlayFourTimesTogether) {
    Open();
    for (int i = 0; i < 4; ++i) sounds->PlaySound(hit);
    // A tick lasts 0.5 seconds, so the four end together at 0.5, when the source must be silent.
    Frames(1, 0.25);
    sounds->PlaySound(hit);  // one too many: it would end at 0.75
    Frames(1, 0.25);
    EXPECT_FALSE(effects->IsPlaying());

    for (int i = 0; i < 4; ++i) sounds->PlaySound(hit);
    EXPECT_TRUE(effects->IsPlaying());
    Frames(1, 0.25);
    // Starts at 0.75 and ends at 1.25, while the four hits end at 1. Both ids use the same clip,
    // so the limit goes by id and not by clip.
    sounds->PlaySound(click);  // another kind has room
    Frames(1, 0.25);
    EXPECT_TRUE(effects->IsPlaying());
}

TEST_F(Sounds, WithoutAnEntryAreSilent) {
    Open();
    sounds->PlaySound(SoundId::menu_coins);
    // An id without an entry must leave the running loop as it was.
    sounds->PlayLoop(SoundId::menu_coins);
    EXPECT_FALSE(effects->IsPlaying());
    EXPECT_EQ(loop->clip, &song);
}

TEST_F(Sounds, FollowTheTwoSwitches) {
    // Only 1 means on; 2 is off just like 0. Where nothing is stored, as after DeleteAll below,
    // both switches are on.
    struct Case {
        int sound, music;
    } cases[] = {{0, 1}, {1, 0}, {2, 2}};
    for (auto [sound, music] : cases) {
        Prefs::SetInt("SoundOnOff", sound);
        Prefs::SetInt("MusicOnOff", music);
        Open();
        sounds->PlaySound(hit);
        sounds->PlayLoop(search);
        EXPECT_EQ(effects->IsPlaying(), sound == 1);
        EXPECT_EQ(loop->clip == &otherSong, music == 1);
        sounds->object->DestroyNow();
    }
    Prefs::DeleteAll();
    Open();
    EXPECT_TRUE(sounds->Sound());
    EXPECT_TRUE(sounds->Music());
}

// The loop of the scene begins although the player had switched music off: it must be mute, and the first
// switch to "on" must be heard.
TEST_F(Sounds, KeepMusicOffFromTheStart) {
    Prefs::SetInt("MusicOnOff", 0);
    Open();
    EXPECT_TRUE(loop->mute);
    Frames(4, 0.25);
    // One second has passed in silence, yet the song begins at 0 and not where the muted loop
    // would be.
    sounds->SetMusic(true);
    EXPECT_FALSE(loop->mute);
    EXPECT_TRUE(loop->IsPlaying());
    EXPECT_EQ(loop->PlayPosition(), 0);
}

TEST_F(Sounds, ReplaceAndEndTheLoop) {
    Open();
    Frames(4, 0.25);
    sounds->PlayLoop(search);
    EXPECT_EQ(loop->clip, &otherSong);
    EXPECT_EQ(loop->volume, 0.5f);
    EXPECT_EQ(loop->PlayPosition(), 0);
    // Switching music off mutes the loop but lets it run on. StopLoop really ends it, and
    // switching music on afterwards must not bring it back.
    sounds->SetMusic(false);
    EXPECT_TRUE(loop->mute);
    EXPECT_TRUE(loop->IsPlaying());
    sounds->StopLoop();
    sounds->SetMusic(true);
    EXPECT_FALSE(loop->IsPlaying());
}

TEST_F(Sounds, TellWhenAllAreSwitched) {
    Open();
    std::vector<bool> told;
    SoundManager::OnSoundEnabledChanged.Add(loop, [&](bool enabled) { told.push_back(enabled); });
    // Sound is on already, so this tells nobody; only the change to false is told.
    sounds->SetSoundEnabled(true);
    sounds->SetSoundEnabled(false);
    sounds->PlaySound(hit);
    EXPECT_FALSE(effects->IsPlaying());
    EXPECT_EQ(told, std::vector<bool>{false});
}

TEST_F(Sounds, OfTheGameAreAllInTheTable) {
    Object* copy = Resources::Template("SoundManager")->Copy();
    sounds = copy->Get<SoundManager>();
    std::set<SoundId> ids;
    std::set<std::string> clips;
    for (const SoundWithId& sound : sounds->Sounds()) {
        // The insertion fails for an id that is listed twice.
        EXPECT_TRUE(ids.insert(sound.Id).second) << int(sound.Id);
        for (const AudioClip* clip : sound.AudioClips) clips.insert(clip->name);
    }
    auto& all = static_cast<const EnumerationType&>(TypeOf<SoundId>()).values;
    // A new SoundId needs this number raised, and the loop below then asks for its entry in the
    // table.
    EXPECT_EQ(all.size(), 63u);
    for (auto& id : all) EXPECT_TRUE(ids.contains(SoundId(id.number))) << id.name;
    // Finds a .wav whose name no clip of the table bears; files of other kinds pass.
    for (auto& file : std::filesystem::directory_iterator(Content() + "/sounds"))
        EXPECT_TRUE(file.path().extension() != ".wav" || clips.contains(file.path().stem())) << file.path();
    EXPECT_TRUE(sounds->LoopAudioSource()->IsPlaying());
}
