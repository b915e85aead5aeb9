// xvfb-run -a build/release/trial_mix FOLDER [menu] [arena_1 ...] [mission]
// Plays each for a minute and leaves in FOLDER what was heard of it: menu.wav and so on. Nothing is drawn and
// no clock is kept, so that a busy machine hears the same. Fails when a sound lacks its beginning. How loud
// it is:
//
//     ffmpeg -i FOLDER/menu.wav -af ebur128=peak=true -f null -
#define AL_ALEXT_PROTOTYPES
#include <AL/al.h>
#include <AL/alc.h>
#include <AL/alext.h>
#include <dlfcn.h>
#include <cstdio>
#include <filesystem>
#include <fstream>
#include "core/game_state_manager.h"
#include "engine/app/app.h"
#include "engine/draw/drawing.h"
#include "engine/objects/object.h"
#include "engine/scenes/scene.h"
#include "match/aiming/ai.h"
#include "match/aiming/shoot_handler.h"
#include "match/level_data.h"
#include "match/player_controller.h"
#include "match/skill.h"
#include "profile/tutorial_controller.h"
#include "profile/user_profile.h"
#include "protocol/player/duels.h"
#include "protocol/player/record_keys.h"
#include "pve/gameplay_controller_pve.h"
#include "pvp/game_pvp_game_state.h"
#include "pvp/gameplay_controller_pvp.h"
#include "testing/game_driver.h"
#include "testing/mission_driver.h"
#include "testing/temporary_folder.h"
#include "testing/test_server.h"

namespace {
constexpr const char* fullestMission = "Level60";
constexpr size_t length = 60;    // seconds
constexpr double timeOfEnd = 4;  // seconds in which the loser's side falls
// 44100 / 60 = 735 for each ear. A frame of the game has to last a 60th of a second, or the sound
// would run ahead of the game or fall behind.
constexpr size_t rate = 44100, samplesOfAFrame = rate / 60;

ALCdevice* device;
std::vector<float> heard;  // left and right in turn
int begun, late;
// Counts for the next alSourcePlay on whatever channel, so the offset has to be set right before
// its sound is started.
float startOfNext;  // seconds into its clip

// RTLD_NEXT finds the definition that comes after this program's own. Calling the function by its
// plain name would only lead back to the one below.
template <class Function>
Function* OfTheLibrary(const char* name) {
    return reinterpret_cast<Function*>(dlsym(RTLD_NEXT, name));
}
}  // namespace

// These stand before the library's own. The game gets a device that mixes when it is asked to.
extern "C" ALCdevice* alcOpenDevice(const char*) { return device = alcLoopbackOpenDeviceSOFT(nullptr); }

// A loopback device mixes in the format asked for here, which must be what heard holds: floats,
// left and right in turn. Such a list is made of pairs of key and value and ends with a 0, so the
// game's wishes are copied up to theirs and a new 0 closes the whole.
extern "C" ALCcontext* alcCreateContext(ALCdevice* on, const ALCint* wishes) {
    std::vector<ALCint> all = {ALC_FORMAT_CHANNELS_SOFT, ALC_STEREO_SOFT, ALC_FORMAT_TYPE_SOFT,
                               ALC_FLOAT_SOFT,           ALC_FREQUENCY,   rate};
    for (; *wishes; wishes += 2) all.insert(all.end(), {wishes[0], wishes[1]});
    all.push_back(0);
    return OfTheLibrary<decltype(alcCreateContext)>("alcCreateContext")(on, all.data());
}

extern "C" void alSourcef(ALuint channel, ALenum what, ALfloat value) {
    if (what == AL_SEC_OFFSET) startOfNext = value;
    OfTheLibrary<decltype(alSourcef)>("alSourcef")(channel, what, value);
}

extern "C" void alSourcePlay(ALuint channel) {
    ++begun;
    // The exchange sets the offset back to 0, so it counts for one sound: after an offset of 0.2
    // and a play late is 1, and another play without an offset leaves it there.
    late += std::exchange(startOfNext, 0) > 0;
    OfTheLibrary<decltype(alSourcePlay)>("alSourcePlay")(channel);
}

namespace {
class Recorder : public Behaviour {
public:
    Routine Record() {
        for (;;) {
            co_await EndOfFrame{};
            heard.resize(heard.size() + samplesOfAFrame * 2);
            // The pointer is taken after the resize, which may move the buffer. The library counts
            // samples per channel: 735 of them fill 1470 floats.
            alcRenderSamplesSOFT(device, &heard[heard.size() - samplesOfAFrame * 2], samplesOfAFrame);
        }
    }
};

// One run of the game with a server and a folder of its own. The destructor stops the game first;
// then the members go in reverse order, the server before the folder.
class Chapter : GameDriver, MissionDriver {
public:
    Chapter() {
        App::Start({.contentFolder = {}, .dataFolder = _folder.path, .cacheFolder = _folder.path});
        _server.emplace().ServeGame();
        TutorialController::isSkipped = true;
        Launch();
        auto* recorder = Object::Create("Recorder")->Add<Recorder>();
        // The recording starts before the menu and has to go on into the match, which is another
        // scene.
        recorder->object->SurviveSceneLoads();
        recorder->StartRoutine(recorder->Record());
        WaitForMenu();
    }
    ~Chapter() { App::Stop(); }

    void Play(const std::string& name) {
        if (name == "menu") return PlayMenu();
        name == "mission" ? PlayMission() : PlayDuel(name);
    }

private:
    TemporaryFolder _folder;
    std::optional<TestServer> _server;

    // Drops what was heard during launch and loading, and the counts with it.
    static void Listen() {
        heard.clear();
        begun = late = 0;
    }
    static bool HasHeardEnough() { return heard.size() > length * rate * 2; }

    // A round waits 5 * 1.5 + 4 * 2.5 = 17.5 s, and the length is checked only between rounds. So
    // it takes up to four of them, and the recording runs somewhat over the minute.
    static void PlayMenu() {
        Listen();
        while (!HasHeardEnough()) {
            for (const char* page : {"Shop", "Inventory", "Leaderboards", "Community", "Main"})
                Tap(Concat("PageBar/", page)), Wait(1.5);
            for (const char* popup : {"Bar/Settings", "Bar/Profile", "Content/Duel", "Content/Missions"})
                Tap(popup), Wait(1.5), PressKey("Escape"), Wait(1);
        }
    }

    // As soon as he may, and with his skill in every turn.
    static void Shoot(PlayerController& player) {
        if (!player.HasTurn() || player.shootHandler->Status() != ShootState::CanShoot) return;
        player.shootHandler->MakeLocalShoot(player.autoShooter->ComputeShootAngle());
        if (SkillPVP* skill = player.CurrentSkill()) player.SetDamageDone(skill->DamageRequired());
    }

    static void PlayMatch(GameplayController& match) {
        Listen();
        while (!HasHeardEnough() && !match.HasEnded()) {
            App::Frame(frameTime);
            if (PlayerController* player = match.LocalPlayerController()) Shoot(*player);
        }
        // A match that ends early gives a shorter recording, with these seconds added.
        if (match.HasEnded()) Wait(timeOfEnd);
    }

    void PlayDuel(const std::string& arena) {
        _server->WithAccount(UserProfile::Current()->PlayFabId, [&](Account& account) {
            account.AddBalance("SC", 100000);
            account.SetRecord(PlayerDataType::ArenasProgress, std::vector<ArenaProgress>{{arena, true}});
        });
        GamePVPGameState::defaultArena = arena;
        GamePVPGameState::SelectDefaultArena();
        GameStateManager::GoToState(GameStateType::GamePVP);
        GameplayControllerPVP* duel = nullptr;
        WaitUntil([&] { return (duel = Scenes::FindFirst<GameplayControllerPVP>()) && duel->IsRunning(); },
                  "a duel", 60);
        PlayMatch(*duel);
    }

    static void PlayMission() {
        Enter(1, LevelData::Load(fullestMission));
        Tap("Boosters/Window/Content/Play");
        PlayMatch(*Mission());
    }
};

void Save(const std::string& path) {
    std::ofstream file(path, std::ios::binary);
    // Writes each value as it lies in memory, so its type decides the width of the field, and the
    // machine has to be little-endian like the format.
    auto put = [&](auto... values) {
        (file.write(reinterpret_cast<const char*>(&values), sizeof values), ...);
    };
    constexpr uint16_t numbersWithAPoint = 3, channels = 2, bits = 32, frameSize = channels * bits / 8;
    const uint32_t size = uint32_t(heard.size() * sizeof(float));
    // This size counts what comes after it: the header's 44 bytes less the first 8 make 36, and
    // then the samples.
    file << "RIFF", put(36 + size), file << "WAVEfmt ";
    put(uint32_t(16), numbersWithAPoint, channels, uint32_t(rate), uint32_t(rate * frameSize), frameSize,
        bits);
    file << "data", put(size);
    file.write(reinterpret_cast<const char*>(heard.data()), size);
}
}  // namespace

int main(int count, char** arguments) try {
    if (count < 3) return std::puts("trial_mix FOLDER [menu] [arena_1 ...] [mission]"), 2;
    const std::string folder = arguments[1];
    std::filesystem::create_directories(folder);
    Drawing::onlyScreenshots = true;
    bool isWhole = true;
    for (const std::string& name : std::vector<std::string>(arguments + 2, arguments + count)) {
        // The temporary is gone at the end of this line, and the game with it. heard, begun and
        // late are global and keep the result for the lines below.
        Chapter().Play(name);
        Save(folder + "/" + name + ".wav");
        std::printf("%s: %d sounds, %d begin late\n", name.c_str(), begun, late);
        // One late sound makes the program return 1, but the other names are still played. 2
        // stands for missing arguments or an exception.
        isWhole &= late == 0;
    }
    return isWhole ? 0 : 1;
} catch (const std::exception& fault) {
    std::printf("FAILED. %s\n", fault.what());
    return 2;
}
