#include "pvp/arrival_warning.h"
#include <algorithm>
#include <cstdlib>
#include <utility>
#include "base/register.h"
#include "engine/motion/animator.h"
#include "engine/motion/pool.h"
#include "match/board/grid_controller.h"
#include "match/match_mode.h"
#include "match/objects/shooting_brick.h"
#include "match/player_controller.h"
#include "match/states/shoot.h"
#include "match/states/special_bricks.h"
#include "pvp/gameplay_controller_pvp.h"
#include "pvp/strike_forecast.h"

namespace {
constexpr const char *looming = "Looming", *arriving = "Arriving", *deadly = "Deadly",
                     *deadlyTogether = "DeadlyTogether";
constexpr int heavyLoss = 3;  // a third of the full health

// With its next leap, of two rows. What it takes along doesn't strike before it.
bool TakesAlong(const Brick& knight, const Brick& ally) {
    const GridCell *from = knight.Cell(), *to = ally.Cell();
    return ally.objectType() != ObjectType::KnightBrick && from->X() == to->X() &&
           std::abs(from->Y() - to->Y()) == 2;
}
}  // namespace

void ArrivalWarning::Awake() {
    GameplayController::onGameStarted.Add(this, &ArrivalWarning::OnGameStarted);
    auto outdate = [this](auto...) { _isStale = true; };
    GameplayController::onTurnChanged.Add(this, [this](auto...) {
        _isOver = false;  // the other game's board may have taken a last blow back
        _isStale = true;
    });
    GameplayControllerPVP::OnEndGameRequestCall.Add(this, [this](auto...) { _isOver = _isStale = true; });
    ArenaObject::onAnyCellChanged.Add(this, outdate);
    Brick::onAnyVisualDamaged.Add(this, outdate);
    // The last ball, or a skill, may change the board in the moment in which its side begins to move.
    GameplayStateShoot::onTurnEnded.Add(this, [this](PlayerController*) { RefreshIfStale(); });
}

void ArrivalWarning::OnGameStarted(GameplayController* match) {
    _match = match;
    _isOver = false;
    _isStale = true;
    for (PlayerController* player : match->Players())
        player->onHealthValueChanged.Add(this, [this](PlayerController*, int health) {
            _isOver |= health <= 0;
            _isStale = true;
        });
}

void ArrivalWarning::LateUpdate() {
    RefreshIfStale();
    for (const Mark& mark : _marks)
        if (Brick* brick = mark.brick.Get()) mark.sign->SetPosition(brick->object->Position());
}

void ArrivalWarning::RefreshIfStale() {
    if (_match && std::exchange(_isStale, false)) Refresh();
}

void ArrivalWarning::Refresh() {
    // Once a side moves, its strikes are as they were foretold, and the next ones wait for the next turn.
    // In a duel that is decided, what is still on its way strikes nobody.
    const bool isSettled = _match->IsDecided() || !_match->HasAhead<GameplayStateSpecialBricks>();
    std::vector<Threat> threats;
    if (!isSettled || _isOver) _dangers.clear();
    if (!isSettled && !_isOver)
        for (PlayerController* player : _match->Players()) Foretell(*player, threats);

    std::erase_if(_marks, [&](const Mark& mark) {
        const Brick* brick = mark.brick.Get();
        if (brick && !_isOver) {
            // One that has struck or died stays marked until it is seen to go.
            if (isSettled || !brick->Cell() || brick->Life() <= 0) return false;
            if (std::ranges::find(threats, brick, &Threat::brick) != threats.end()) return false;
        }
        Pool::Return(mark.sign);
        return true;
    });
    for (const Threat& threat : threats) {
        auto* sign = SignOf(threat.brick)->Get<Animator>();
        if (sign->State() != threat.kind) sign->Play(threat.kind);
    }
    std::erase_if(_dangers, [this](const Danger& danger) { return IsOver(danger); });
    for (const Ref<PlayerController>& player : _match->Players()) {
        const auto danger = std::ranges::find(_dangers, player, &Danger::player);
        player->SetIsAlerted(danger != _dangers.end());
        const bool hasFallen = _isOver && !_match->HasEnded() && player->Health() <= 0;
        onEndForetold(player, hasFallen || (danger != _dangers.end() && danger->isEnd));
    }
}

// He has survived the last brick that was to strike him.
bool ArrivalWarning::IsOver(const Danger& danger) const {
    return danger.player->Health() > 0 && !danger.isByCannons &&
           std::ranges::none_of(_marks, [&](const Mark& mark) {
               return mark.brick.Get()->Owner() == danger.player->Enemy->Type &&
                      mark.sign->Get<Animator>()->State() != looming;
           });
}

void ArrivalWarning::Foretell(PlayerController& player, std::vector<Threat>& threats) {
    const PlayerType attacker = player.Enemy->Type;
    const ArenaPointer arena = _match->ArenaSet()->SelectedArena();
    const int turn = _match->CurrentTurn();
    const bool isHisTurn = _match->CurrentPlayer() == &player;
    const int turnOfStrike = isHisTurn ? turn + 1 : turn;
    const bool becomeTanks = turnOfStrike > arena->BaseGameplayMaxTurns() + 1;

    // Sudden death and the cannons take their share before anything arrives.
    auto withoutDrop = [&](int health, int ofTurn) {
        return std::max(std::min(health, 1), health - arena->SuddenDeathHealthDrop(ofTurn));
    };
    const int shots = becomeTanks ? 0 : int(_match->Grid()->GetObjectsOfType<ShootingBrick>(attacker).size());
    int health = player.Health();
    if (isHisTurn) health = withoutDrop(health, turn);
    health -= shots;

    const std::vector<Brick*> bricks = _match->Grid()->GetObjectsOfType<Brick>(attacker);
    int most = 0, all = 0;
    for (const Brick* brick : bricks) {
        const int damage = ForecastStrike(*brick, 1, becomeTanks);
        most = std::max(most, damage);
        all += damage;
    }
    const bool canFall = !GameplayController::Tutorial() || !player.IsLocal();  // a learner keeps a point
    const bool isEnd = canFall && all >= health, areCannonsEnough = health <= 0;
    if (isEnd || (all + shots) * heavyLoss >= player.MaxHealth())
        _dangers.push_back({&player, isEnd, areCannonsEnough});

    auto signFor = [&](int damage) {
        if (!isEnd || areCannonsEnough) return arriving;  // it decides nothing
        if (damage >= health) return deadly;
        return most < health ? deadlyTogether : arriving;
    };
    auto healthBefore = [&](const Brick& knight) {
        int strikes = 0;
        for (const Brick* brick : bricks)
            if (!TakesAlong(knight, *brick)) strikes += ForecastStrike(*brick, 1, becomeTanks);
        return withoutDrop(health - strikes, turnOfStrike + 1) - shots;
    };
    for (Brick* brick : bricks) {
        if (const int damage = ForecastStrike(*brick, 1, becomeTanks))
            threats.push_back({brick, signFor(damage)});
        else if (brick->objectType() == ObjectType::KnightBrick && canFall && all < health &&
                 ForecastStrike(*brick, 2, becomeTanks) >= std::max(1, healthBefore(*brick)))
            threats.push_back({brick, looming});
    }
}

// It points to the edge.
Object* ArrivalWarning::SignOf(Brick* brick) {
    for (const Mark& mark : _marks)
        if (mark.brick.Get() == brick) return mark.sign;
    const float angle = brick->Owner() == PlayerType::Top ? 0 : 180;
    Object* sign = Pool::Take(_signTemplate, brick->object->Position(), angle);
    sign->FindChild("Skull")->SetAngle(MatchMode::isRotated ? 180 : 0);
    _marks.push_back({HeldBrick(brick), sign});
    return sign;
}

REGISTER(ArrivalWarning);
