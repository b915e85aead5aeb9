/*
 * Plays a duel frame by frame and writes into the Duel how it went. Play adds its listeners first,
 * then Begin seeds the random numbers, sets arena and lineups and loads the scene, which reads
 * them from shared state. Each pass of the loop advances the app, lets the observers look and then
 * shoots for whoever can. Events and the health bars supply the running counts; the result is read
 * from the match once it has ended. MeasureAiming uses the same start and the same Shoot to time
 * the bot.
 */
#include "trials/tournament/duel.h"
#include <algorithm>
#include <utility>
#include "base/guid.h"
#include "base/random.h"
#include "config/arena_set.h"
#include "config/init_data.h"
#include "engine/app/app.h"
#include "engine/app/time.h"
#include "engine/scenes/resources.h"
#include "engine/scenes/scene.h"
#include "match/aiming/shoot_handler.h"
#include "match/board/grid_controller.h"
#include "match/objects/brick.h"
#include "match/player_controller.h"
#include "match/states/shoot.h"
#include "match/tutorial_events.h"
#include "profile/tutorial_controller.h"
#include "pvp/gameplay_controller_pvp.h"
#include "pvp/lineup.h"
#include "pvp/skill_trigger.h"

namespace {
constexpr double quickFrame = 0.04, usualFrame = 1.0 / 60, longestDuel = 900;  // seconds
constexpr double betweenBlows = 0.5;  // seconds; bricks that arrive closer together are one blow to a player
constexpr int timedAims = 60;
const char* const balls[] = {"Ball_Marble", "Ball_Acorn", "Ball_Dumpling", "Ball_Gearwheel",
                             "Ball_Thundercloud"};

std::optional<Lineup> LineupOf(const Contestant& contestant, const Duel& duel) {
    if (contestant.avatar == Contestant::gamesBot) return {};
    const auto& avatars = Resources::FindAsset<InitData>("InitData")->AvatarStats.AvatarStats;
    const std::string& avatar = avatars[size_t(contestant.avatar)].Id;
    // A lesson has to be told apart before the ball is looked up, since its arena is -1 and no
    // index into balls. Other arenas must lie within 0 to 4.
    return duel.IsLesson() ? Lineup{avatar} : Lineup{avatar, duel.level, balls[duel.arena]};
}

GameplayControllerPVP* Begin(const Duel& duel, int seed) {
    SharedRandom::Seed(seed);
    Guid::SeedForTests(uint64_t(seed));
    Resources::FindAsset<ArenaSet>("ArenaSet")
        ->SelectArena(duel.IsLesson() ? "arena_tutorial" : Concat("arena_", duel.arena + 1));
    TutorialController::isSkipped = !duel.IsLesson();
    // The local lineup belongs to the lower seat. This must agree with the contestant lambda in
    // Play, or the results would be credited to the wrong side.
    Lineup::local = LineupOf(duel.firstIsOnTop ? duel.second : duel.first, duel);
    Lineup::opponent = LineupOf(duel.firstIsOnTop ? duel.first : duel.second, duel);
    Scenes::Load("GameplayPVP");
    return Scenes::FindFirst<GameplayControllerPVP>();
}

// Can be called in every frame: it does nothing without a player, out of turn or before the
// handler is ready. The angle is worked out last, so no random numbers are drawn for a shot that
// is not made.
void Shoot(PlayerController* player, Aim aim) {
    if (player && player->HasTurn() && player->shootHandler->Status() == ShootState::CanShoot &&
        !LetsTurnPass(aim, *player))
        player->shootHandler->MakeLocalShoot(ChooseAngle(aim, *player));
}

int BricksOn(const GridController& board) {
    return int(std::ranges::count_if(board.Cells(), [](const auto& cell) { return cell->ContainsBrick(); }));
}

// Follows one health bar from frame to frame. A skill takes its health before it tells anybody.
class HealthWatch {
public:
    HealthWatch(const PlayerController& player, Contestant& side) : _player(player), _side(side) {}

    void Update(double now) {
        // At least 1, because it is a divisor below. Being a double, it also keeps the shares from
        // being cut to whole numbers.
        const double full = _side.health = std::max(_player.MaxHealth(), 1);
        // Must come before toSkill is updated, as the difference is what skills took since the
        // last frame. If DmgBySkill goes from 10 to 40 with a full health of 100, the share is
        // 0.3.
        _side.worstSkill = std::max(_side.worstSkill, (_player.DmgBySkill - _side.toSkill) / full);
        _side.toSkill = _player.DmgBySkill;
        const int lost = std::exchange(_health, _player.Health()) - _health;
        if (lost <= 0) return;
        // The pause is counted from the latest loss, not from the first of the blow. Losses at
        // 10.0, 10.4 and 10.8 seconds add up to one blow; the next at 11.4 starts a new one.
        if (now - std::exchange(_lastLoss, now) > betweenBlows) _side.lastBlow = 0;
        _side.lastBlow += lost / full;
    }

private:
    const PlayerController& _player;
    Contestant& _side;
    int _health = 0;
    double _lastLoss = 0;  // seconds
};
}  // namespace

// Both sides are played from here, and lose no time with aiming. Only the lesson's opponent plays by himself.
void Duel::Play(int seed) {
    auto contestant = [this](PlayerType side) -> Contestant& {
        return (side == PlayerType::Top) == firstIsOnTop ? first : second;
    };
    Referable listener;
    int bricks = 0;
    GameplayController::onGameStarted.Add(&listener, [this](GameplayController* match) {
        if (IsLesson()) return;
        for (PlayerController* player : match->Players()) player->SetIsLocal(true);
    });
    TutorialEvents::OnTutorialStateUseSkill.Add(&listener,
                                                [](PlayerController*) { SkillTrigger::onSkillUsed(); });
    GameplayStateShoot::onPlayerShoot.Add(&listener, [&](PlayerController* player) {
        ++contestant(player->Type).volleys;
        bricks += BricksOn(*player->Controller()->Grid());
    });
    Brick::onBrickDestroyedByBall.Add(&listener,
                                      [&](Brick* brick) { ++contestant(Opponent(brick->Owner())).broken; });
    PlayerController::onAnyHealthValueChanged.Add(&listener, [&](PlayerController* player, int, int) {
        Contestant& side = contestant(player->Type);
        // The event comes for any change of health, so only a growth of DmgByBrick counts as an
        // arrival. The exchange stores the new total in either case.
        if (player->DmgByBrick <= std::exchange(side.toBricks, player->DmgByBrick)) return;
        ++side.arrivals;
        // 0 stands for none yet, so the first arrival on either side stays.
        if (!firstArrival) firstArrival = player->Controller()->CurrentWave();
    });

    // Built before the scene is loaded, so that its handlers are in place when the match begins.
    SkullCheck skullCheck(skulls);
    GameplayControllerPVP* match = Begin(*this, seed);
    std::vector<HealthWatch> bars;
    // A duel that reaches the time limit leaves hasEnded false and both scores at 0, so a reader
    // must look at hasEnded first.
    for (; !match->HasEnded() && seconds < longestDuel; seconds += quickFrame) {
        App::Frame(quickFrame);
        skullCheck.LookAtFrame();
        if (bars.empty())
            for (const PlayerController* player : match->Players())
                bars.emplace_back(*player, contestant(player->Type));
        for (HealthWatch& bar : bars) bar.Update(seconds);
        Shoot(match->BottomPlayer(), contestant(PlayerType::Bottom).aim);
        if (!IsLesson()) Shoot(match->TopPlayer(), contestant(PlayerType::Top).aim);
    }

    // Whatever is needed from the match and its players is read before the scenes are unloaded.
    hasEnded = match->HasEnded();
    if (hasEnded) {
        const MatchResult result = match->PvpGameInfo()->LocalPlayerMatchResult;  // of the lower seat
        isDraw = result == MatchResult::Draw;
        // The two scores add up to 1: a result of 1 gives 1 and 0, a result of 0 gives 0.5 each,
        // and -1 gives 0 and 1.
        contestant(PlayerType::Bottom).score = (int(result) + 1) / 2.0;
        contestant(PlayerType::Top).score = (1 - int(result)) / 2.0;
        suddenDeath = match->CurrentGameMode() == GameplayController::GameMode::SuddenDeath;
        // Compares addresses, as contestant returns a reference to one of the two members.
        firstStarted = &contestant(match->StartingPlayer()->Type) == &first;
        turns = match->CurrentTurn();
        // Without any arrival the last round stands in, so 0 remains only if the duel was cut off.
        if (!firstArrival) firstArrival = match->CurrentWave();
        bricksOnBoard = double(bricks) / std::max(first.volleys + second.volleys, 1);
        for (const PlayerController* player : match->Players()) {
            Contestant& side = contestant(player->Type);
            side.toBullets = player->DmgByBullet;
            side.drops = player->DmgByOther;
        }
    }
    Scenes::UnloadAll();
}

// Averages the time from the start of a turn to the shot over players that are not local. The
// lower seat is shot for as soon as it can shoot, to keep the match going, while the upper one is
// left to the game.
double MeasureAiming() {
    Referable listener;
    double turnStart = 0, sum = 0;
    int aims = 0;
    GameplayStateShoot::onTurnStarted.Add(&listener, [&](PlayerController*) { turnStart = Time::Now(); });
    GameplayStateShoot::onPlayerShoot.Add(&listener, [&](PlayerController* player) {
        if (!player->IsLocal()) sum += Time::Now() - turnStart, ++aims;
    });
    // Duels are played to their end or the time limit, so more than 60 aims may go into the
    // average. The condition also keeps the divisor from being 0.
    for (int seed = 1; aims < timedAims; ++seed) {
        GameplayControllerPVP* match = Begin({{Aim::Bot, 0}, {Aim::Bot, 0}, false, 0, 0, 0}, seed);
        for (double time = 0; !match->HasEnded() && time < longestDuel; time += usualFrame) {
            App::Frame(usualFrame);
            Shoot(match->BottomPlayer(), Aim::Bot);
        }
        Scenes::UnloadAll();
    }
    return sum / aims;
}
