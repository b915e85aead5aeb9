#include <unistd.h>
#include <cstdio>
#include "base/file.h"
#include "base/guid.h"
#include "base/json.h"
#include "core/game_state_manager.h"
#include "engine/app/app.h"
#include "platform/stand_ins/local_games_service.h"
#include "platform/stand_ins/person_network.h"
#include "profile/tutorial_controller.h"
#include "pvp/gameplay_controller_pvp.h"
#include "trials/monkey/own_server.h"
#include "trials/monkey/player.h"
#include "trials/monkey/runs.h"
#include "trials/monkey/short_matches.h"
#include "trials/monkey/witness.h"

#ifdef __SANITIZE_ADDRESS__
extern "C" size_t __sanitizer_get_current_allocated_bytes();
size_t LiveBytes() { return __sanitizer_get_current_allocated_bytes(); }
#else
#include <malloc.h>
size_t LiveBytes() { return mallinfo2().uordblks + mallinfo2().hblkhd; }
#endif

namespace {
constexpr double hour = 3600;
constexpr double longestDuel = 600;  // seconds
constexpr int spellsOfARun = 12;     // on average

int savesUntilKill = -1;
std::function<void()> killInSave;

// One life of the program, in a process of its own: nothing but the disk is left of the one before.
class Run {
public:
    Run(const Plan& plan, Diary diary)
        : _plan(plan),
          _diary(std::move(diary)),
          _chance(plan.SeedOf(_diary.runs++)),
          _figures(plan.folder + "/content", _diary),
          _server({.dataFolder = plan.folder + "/server",
                   .contentFolder = _figures.ContentFolder(),
                   .seed = _chance.Next(1'000'000)}),
          _witness(plan, _diary),
          _surroundings(_server, _figures, _witness, _chance.Next(), _diary.account),
          _monkey(_plan, _diary, _witness, _surroundings, _chance.Next()) {}

    void Live() {
        killInSave = [this] { Kill(true); };
        auto disturbItsReport = [this](GameplayController*) {
            if (_isInPeace) return;
            if (_chance.Next(3) == 0) _surroundings.DisturbLine();
            if (Ends(4)) savesUntilKill = _chance.Next(8);
        };
        GameplayControllerPVP::OnEndGameRequestCall.Add(&_witness, disturbItsReport);
        GameplayController::onGameEnded.Add(&_witness, disturbItsReport);
        _server.ServeGame();
        try {
            Play();
        } catch (const std::exception& fault) {
            _witness.NoteStuck(fault.what());
        }
        savesUntilKill = -1;
        _witness.Tell("quit");
        WriteDiary(false);
        App::Stop();
    }

private:
    const Plan& _plan;
    Diary _diary;
    Random _chance;
    Figures _figures;
    TestServer _server;
    Witness _witness;
    OwnServer _surroundings;
    Monkey _monkey;
    ShortMatches _shortMatches;
    bool _isInPeace = false;  // nothing disturbs his duels

    bool Ends(int inSpells) { return !_plan.isOneRun && _chance.Next(inSpells) == 0; }

    void Play() {
        if (_plan.isHasty) return PlayHastily();
        if (Ends(4)) savesUntilKill = _chance.Next(40);
        GameDriver::Launch();
        while (_witness.Played() < _plan.seconds) {
            const bool wasQuitting = App::IsQuitting();
            const double left = _plan.seconds - _witness.Played();
            _monkey.PlayWildly(std::min<double>(left, _chance.Next(5, 150)), !wasQuitting && Ends(2));
            if (App::IsQuitting() && !wasQuitting && Ends(2)) return;
            if (Sight::IsAtResults() && Ends(3)) return;
            if (Ends(Sight::IsAtResults() ? 3 : spellsOfARun)) Kill(false);
            if (Ends(spellsOfARun)) savesUntilKill = _chance.Next(6);
            if (_plan.isOneRun && _witness.Played() >= hour * double(_diary.kibibytes.size() + 1)) Weigh();
            if (_chance.Next(Sight::IsInMatchScene() ? 6 : 2) > 0) continue;
            _monkey.FindMainPage();
            if (_chance.Next(3) == 0) {
                _monkey.StartAMatch();
                continue;
            }
            PlayElsewhere();
            PlayDuels();
            if (Ends(3)) Kill(false);
            if (Ends(2)) return;
            if (_chance.Next(2)) _surroundings.StopServer();
        }
        savesUntilKill = -1;
        _monkey.FindMainPage();
    }

    // He comes back rich, so that there is something to lose.
    void PlayHastily() {
        _isInPeace = true;
        for (GameDriver::Launch(); _witness.Played() < _plan.seconds;) {
            _monkey.PlayWildly(_chance.Next(30, 150), false);
            if (_chance.Next(3) > 0) continue;
            _monkey.FindMainPage();
            _surroundings.PassANight();
            _monkey.FindMainPage();
            _monkey.StartAMatch();
            if (_chance.Next(2)) _monkey.PlayOn(longestDuel);
        }
    }

    // His game here must not take him back before he taps.
    void PlayElsewhere() {
        _surroundings.PlayElsewhere();
        _monkey.Pass(_chance.Next(20));
        if (_surroundings.HasTakenPlayerBack())
            _witness.Complain("An idle game has taken its player from another machine");
        _monkey.FindMainPage();
    }

    // On a new day: he can pay for them, and the quest has begun anew. The books are compared after each. He
    // leaves the last one early.
    void PlayDuels() {
        _isInPeace = true;
        savesUntilKill = -1;
        _surroundings.PassANight();
        GameStateManager::ReloadGame();
        for (int duels = _chance.Next(2, 9); duels > 0; --duels) {
            _monkey.FindMainPage();
            _monkey.StartADuel();
            _monkey.PlayOn(duels > 1 ? longestDuel : _chance.Next(20, 80));
        }
        ChallengeAFriend();
        _isInPeace = false;
    }

    // Then he finds another opponent, and the friend may say yes at any time.
    void ChallengeAFriend() {
        _monkey.FindMainPage();
        _surroundings.BringFriend();
        _monkey.Pass(2);
        _monkey.ChallengeFriend();
        _monkey.Pass(_chance.Next(4));
        if (!Sight::IsOnMainPage()) return;
        _monkey.StartADuel();
        _monkey.PlayOn(longestDuel);
    }

    // On the main page, and with a server that has just started: it shares this process.
    void Weigh() {
        _monkey.FindMainPage();
        _witness.NoteTrouble();
        _server.Restart();
        _diary.kibibytes.push_back(int(LiveBytes() / 1024));
        std::printf("hour %zu: %d KiB\n", _diary.kibibytes.size(), _diary.kibibytes.back());
    }

    [[noreturn]] void Kill(bool isInASave) {
        savesUntilKill = -1;
        _witness.Tell(isInASave ? "kill in a save" : "kill");
        WriteDiary(isInASave);
        _exit(0);
    }

    void WriteDiary(bool isInASave) {
        _witness.CloseDiary(isInASave);
        WriteFile(_plan.DiaryFile(), ToJson(_diary));
    }
};
}  // namespace

// Every save of the game passes here between its bytes and their final name. No power is lost in this trial,
// so nothing need reach the disk.
extern "C" int fsync(int) {
    if (savesUntilKill >= 0 && savesUntilKill-- == 0) killInSave();
    return 0;
}

void RunAlone(const Plan& plan, const Diary& diary) {
    const int seed = plan.SeedOf(diary.runs);
    SharedRandom::Seed(seed);
    Guid::SeedForTests(uint64_t(seed));
    TutorialController::isSkipped = plan.seed % 2 == 1;
    App::Start({.headless = true,
                .contentFolder = BesideProgram("content"),
                .dataFolder = plan.folder + "/data",
                .cacheFolder = plan.folder + "/cache"});
    DateTime::SetClock(DateTime::FromTicks(diary.clock, DateKind::Utc).AddSeconds(5), {});
    SocialNetwork::instance = std::make_shared<PersonNetwork>();
    GamesService::instance = std::make_shared<LocalGamesService>();
    Run(plan, diary).Live();
}
