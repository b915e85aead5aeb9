// A restless player in the missions of the whole game, with its server. The bot aims for him; at random
// moments he taps power-ups and boosters, reverts, revives, restarts and leaves, sometimes twice, and answers
// come late. It fails on a hang, a lost turn, a board whose books are wrong, a logged error, or when game and
// server disagree afterwards.
//
//     trial_missions MISSIONS [SEED]
//
// In every test run: 3
#include <cstdio>
#include <map>
#include "base/file.h"
#include "base/log_event.h"
#include "core/game_state_manager.h"
#include "engine/app/app.h"
#include "engine/scenes/resources.h"
#include "match/aiming/ai.h"
#include "match/aiming/shoot_handler.h"
#include "match/board/grid_controller.h"
#include "match/player_controller.h"
#include "match/states/move_objects_pve.h"
#include "profile/items/base_item_set.h"
#include "profile/user_profile.h"
#include "profile/user_profile_inventory.h"
#include "profile/user_profile_statistics.h"
#include "pve/gameplay_controller_pve.h"
#include "pve/mission_popups.h"
#include "pve/pve_data.h"
#include "pve/shoot_pve.h"
#include "screens/mission/end_popups.h"
#include "testing/game_driver.h"
#include "testing/mission_driver.h"
#include "testing/temporary_folder.h"
#include "testing/test_server.h"

namespace {
constexpr double longestPause = 60, longestMission = 3600;  // seconds
constexpr int livesInStock = 5000, bucksInStock = 1000000;

class RestlessPlayer : public Referable, GameDriver, MissionDriver {
public:
    std::map<std::string, int> counts;

    explicit RestlessPlayer(int seed) : _chance(seed) {
        // An error in the log is a fault, except for lines with this one beginning. Like the other
        // listeners, it only writes to _fault; PlayMission looks there before each step and
        // throws.
        onLogLine.Add(this, [this](const LogLine& line) {
            if (line.level == LogLevel::Error && !line.text.starts_with("How many player"))
                _fault = line.text;
        });
        // _hasShot belongs to one turn: it is cleared here, set in Play, and read when the blocks
        // start to move.
        GameplayStateShoot::onTurnStarted.Add(this,
                                              [this](PlayerController*) { _hasShot = false, _pause = 0; });
        GameplayController::onTurnChanged.Add(this, [this](GameplayController*) { ++counts["turns"]; });
        // If the blocks move while _hasShot is still false, the turn went by without his shot. A
        // cleared mission or an empty top side excuses that, for then there was nothing to aim at.
        GameplayStateMoveObjectsPVE::OnBlocksStartMoving.Add(this, [this] {
            bool hadTarget =
                !Mission()->IsCleared() && !Mission()->Grid()->GetObjects(PlayerType::Top).empty();
            if (hadTarget && !_hasShot) _fault = "a turn was lost";
        });
        GameplayController::onGameRestart.Add(this, [this] { ++counts["restarts"]; });
        GameplayController::onGameEnded.Add(
            this, [this](auto*) { ++counts[Mission()->LocalPlayerWon ? "wins" : "losses"]; });
        GameplayControllerPVE::OnUseLifeSaver.Add(this, [this] { ++counts["revives"]; });
        SkillPVE::OnSkillUsed.Add(this, [this](SkillPVE* skill) { ++counts[skill->Id()]; });
    }

    void PlayMission() {
        auto* campaign = Resources::FindAsset<PVEData>("PVEData");
        // The draw leaves out its upper bound, hence the + 1. The loop then steps down to the
        // nearest unlocked level, so a new player mostly gets the newest one: with 60 levels, of
        // which 1 to 5 are unlocked, the draws 5 to 60 all end at 5. Some level at or below the
        // draw has to be unlocked, or the loop would run on past 1.
        int level = _chance.Next(1, campaign->LevelsCount() + 1);
        while (!campaign->LevelUnlocked(level)) --level;
        _isCareless = Once(3);
        Enter(level);
        _pause = 0;
        for (double time = 0; Mission(); time += Step()) {
            if (time > longestMission) _fault = "the mission does not end";
            if (!_fault.empty()) throw std::runtime_error(Concat("Level ", level, ": ", _fault));
        }
        Wait(2);
        ++counts["missions"];
    }

private:
    Random _chance;
    std::string _fault;
    bool _hasShot = false, _isCareless = false;  // a careless player shoots flat, and loses
    double _pause = 0;                           // since he could last do something

    // True once in so many calls on average; Once(1) always is. Each call uses up a draw, so
    // adding or moving one changes the whole game that a seed gives.
    bool Once(int in) { return _chance.Next(0, in) == 0; }

    // Wherever it is now, whatever lies over it.
    void Poke(const std::string& thing) {
        // One time in four he taps twice. The thing is looked up again for the second tap, which
        // follows it if it has moved and is left out if it has gone.
        for (int taps = Once(4) ? 2 : 1; taps > 0; --taps)
            if (Object* found = Find(thing)) TapAt(PlaceOf(found));
    }

    double Step() {
        // One frame in twenty is a long one, which makes 0.05 s on average: (19 * 0.04 + 0.25) /
        // 20. The odds in Play and Answer are per frame, so their timing changes with these
        // figures.
        const double seconds = Once(20) ? 0.25 : 0.04;
        App::Frame(seconds);
        // The frame may have ended the mission, and what follows uses Mission() without asking
        // again.
        if (!Mission()) return seconds;
        if (std::string fault = BoardFault(); !fault.empty()) _fault = fault;
        // Only time in which he can neither shoot nor answer a popup adds up. A popup that stays
        // open keeps this at 0, so there only longestMission puts an end to it.
        _pause = CanShoot() || UIPopupGroup::IsPopupOpen() ? 0 : _pause + seconds;
        if (_pause > longestPause) _fault = Concat("it hangs in state ", Mission()->CurrentStateIndex());
        UIPopupGroup::IsPopupOpen() ? Answer() : Play();
        return seconds;
    }

    void Play() {
        const auto& powerUps = UserProfile::Current()->BaseItemSet->PowerUps;
        if (CanShoot() && Once(8)) {
            // Set before the shot, so that whatever the call sets off finds it already true.
            _hasShot = true;
            Player()->shootHandler->MakeLocalShoot(_isCareless ? 83
                                                               : Player()->autoShooter->ComputeShootAngle());
        } else if (Once(_isCareless ? 150 : CanShoot() ? 8 : 40)) {
            Poke(powerUps[size_t(_chance.Next(0, int(powerUps.size())))]->Id());
        } else if (Once(_isCareless ? 2500 : 250)) {
            Poke("Pause");
        }
    }

    // The odds multiply along a line: at the quit popup a half of the answers play on, a sixth
    // leave (1/2 * 1/3) and a third restart. Where the button isn't there, Poke does nothing and a
    // later frame tries again.
    void Answer() {
        if (!Once(10)) return;
        if (Sees("Advert/Close"))
            Poke("Advert/Close");
        else if (UIPopupGroup::IsPopupOpen(TypeOf<UIBoosterSelectionPopupDM>()))
            Poke(Once(3) ? "Boosters/Window/Content/Play" : Concat("Slots/", _chance.Next(1, 4), "/Booster"));
        else if (UIPopupGroup::IsPopupOpen(TypeOf<UIPVEQuitConfirmationPopupDM>()))
            Poke(Once(2) ? "PlayOn" : Once(3) ? "Ways/Leave" : "Ways/Restart");
        else if (UIPopupGroup::IsPopupOpen(TypeOf<UIMissionFailPopupDM>()))
            Poke(Once(3) ? "Failed/Window/Content/Leave" : "Failed/Window/Content/Continue");
        else
            Poke("Complete/Window/Content/Claim");
    }
};

// One text serves for both the comparison and the message. The items' counts stand without names,
// in the order of the lists, which must be the same after a reload.
std::string Belongings() {
    UserProfile& profile = *UserProfile::Current();
    std::string text =
        Concat(profile.Inventory->SoftCurrency(), " coins, ", profile.Inventory->HardCurrency(), " bucks, ",
               profile.Inventory->LifeCurrency(), " lives, ", profile.Statistics->MissionStars(), " and ",
               Resources::FindAsset<PVEData>("PVEData")->StarCount(), " stars, items");
    for (BaseItem* item : profile.BaseItemSet->PowerUps) text += Concat(" ", item->Count());
    for (BaseItem* item : profile.BaseItemSet->Boosters) text += Concat(" ", item->Count());
    return text;
}

void Reload() {
    GameStateManager::ReloadGame();
    GameDriver::WaitForMenu();
}

void Run(int missions, int seed) {
    TestServer server;
    server.ServeGame();
    GameDriver::Launch();
    GameDriver::WaitForMenu();
    // The stock is added on the server alone, so the running game learns of it only by the reload
    // below.
    server.WithAccount(UserProfile::Current()->PlayFabId, [](Account& account) {
        account.AddBalance(CurrencyCode::Bucks, bucksInStock);
        account.AddBalance(CurrencyCode::Lives, livesInStock);
    });
    Reload();
    for (const char* call : {"StartPVEGame", "ReviveRequest", "UpdatePVEProgress"}) server.Delay(call, 0.3);

    RestlessPlayer player(seed);
    for (int i = 0; i < missions; ++i) player.PlayMission();
    const std::string booked = Belongings();
    Reload();
    if (Belongings() != booked)
        throw std::runtime_error(Concat("The game had ", booked, ", the server ", Belongings()));
    for (const auto& [what, count] : player.counts) std::printf("%7d %s\n", count, what.c_str());
}
}  // namespace

int main(int count, char** arguments) {
    TemporaryFolder folder;
    App::Start({.headless = true,
                .contentFolder = BesideProgram("content"),
                .dataFolder = folder.path,
                .cacheFolder = folder.path});
    int status = 0;
    // Caught here so that App::Stop also runs after a failure, and before folder goes out of
    // scope.
    try {
        Run(count > 1 ? std::atoi(arguments[1]) : 100, count > 2 ? std::atoi(arguments[2]) : 1);
    } catch (const std::exception& fault) {
        std::printf("FAILED. %s\n", fault.what());
        status = 1;
    }
    App::Stop();
    return status;
}
