#include "pvp/arrival_warning.h"
#include <algorithm>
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
// The states of a sign.
constexpr std::string_view looming = "Looming", arriving = "Arriving", firing = "Firing", deadly = "Deadly",
                           deadlyTogether = "DeadlyTogether";
constexpr int heavyLoss = 3;  // a third of the full health

struct Threat {
    Brick* brick;
    std::string_view sign;
};

// Adds what the next move of a player's enemy threatens him with. Answers whether he will lose much by it.
bool Foretell(const PlayerController& player, std::vector<Threat>& threats) {
    const GameplayController& match = *player.Controller();
    const PlayerType attacker = player.Enemy->Type;
    const ArenaPointer arena = match.ArenaSet()->SelectedArena();
    const int turn = match.CurrentTurn();
    const bool isHisTurn = match.CurrentPlayer() == &player;
    const int turnOfStrike = isHisTurn ? turn + 1 : turn;
    // Once, as sudden death begins. What a skill makes of a tank later stays so.
    const bool becomeTanks = isHisTurn && turn == arena->BaseGameplayMaxTurns() + 1;

    // Sudden death and the cannons take their share before anything arrives.
    auto withoutDrop = [&](int health, int ofTurn) {
        return std::max(std::min(health, 1), health - arena->SuddenDeathHealthDrop(ofTurn));
    };
    std::vector<ShootingBrick*> cannons;
    if (!becomeTanks) cannons = match.Grid()->GetObjectsOfType<ShootingBrick>(attacker);
    const int shots = int(cannons.size());
    int health = player.Health();
    if (isHisTurn) health = withoutDrop(health, turn);
    health -= shots;

    const bool canFall = !GameplayController::Tutorial() || !player.IsLocal();  // a learner keeps a point
    if (canFall && health <= 0) {  // whatever arrives then decides nothing
        for (ShootingBrick* cannon : cannons) threats.push_back({cannon, firing});
        return true;
    }

    // What knights and tanks take along strikes only if they break. He can do that in his own turn, but in
    // the other one balls fly through them.
    const std::vector<Brick*> bricks = match.Grid()->GetObjectsOfType<Brick>(attacker);
    std::vector<const Brick*> taken;
    for (const Brick* brick : bricks)
        if (!isHisTurn) ForecastStrike(*brick, 1, becomeTanks, &taken);
    auto takenBy = [&](const Brick& brick) {
        std::vector<const Brick*> others;
        ForecastStrike(brick, 1, becomeTanks, &others);
        return others;
    };
    auto strikeOf = [&](const Brick* brick) {
        return std::ranges::count(taken, brick) ? 0 : ForecastStrike(*brick, 1, becomeTanks);
    };
    int most = 0, all = 0;
    for (const Brick* brick : bricks) {
        const int damage = strikeOf(brick);
        most = std::max(most, damage);
        all += damage;
        // Either it strikes with them, or they do without it.
        for (const Brick* other : takenBy(*brick)) all -= std::min(damage, strikeOf(other));
    }
    const bool isEnd = canFall && all >= health;
    auto signFor = [&](int damage) {
        if (isEnd && damage >= health) return deadly;
        return isEnd && most < health ? deadlyTogether : arriving;
    };
    auto healthBefore = [&](const Brick& knight) {
        int strikes = all;
        for (const Brick* brick : takenBy(knight)) strikes -= strikeOf(brick);
        return withoutDrop(health - strikes, turnOfStrike + 1) - shots;
    };
    for (Brick* brick : bricks) {
        if (const int damage = strikeOf(brick))
            threats.push_back({brick, signFor(damage)});
        else if (brick->objectType() == ObjectType::KnightBrick && canFall && !isEnd &&
                 ForecastStrike(*brick, 2, becomeTanks) >= std::max(1, healthBefore(*brick)))
            threats.push_back({brick, looming});
    }
    return isEnd || (all + shots) * heavyLoss >= player.MaxHealth();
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
    const bool isSettled = _isOver || _match->IsDecided() || !_match->HasAhead<GameplayStateSpecialBricks>();
    std::vector<Threat> threats;
    if (!isSettled)
        for (PlayerController* player : _match->Players()) player->SetIsAlerted(Foretell(*player, threats));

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
    for (const Threat& threat : threats) Show(threat.brick, threat.sign);

    for (PlayerController* player : _match->Players()) {
        const bool hasFallen = player->Health() <= 0;
        if (hasFallen && !_isOver) continue;  // he has yet to see it
        bool isInDanger = false, isEnd = hasFallen && !_match->HasEnded();
        for (const Mark& mark : _marks) {
            if (mark.brick.Get()->Owner() == player->Type || mark.state == looming) continue;
            isInDanger = true;
            isEnd |= mark.state != arriving;
        }
        if (isSettled && !isInDanger) player->SetIsAlerted(false);  // he has survived the last strike
        onEndForetold(player, isEnd);
    }
}

// The sign points to the edge.
void ArrivalWarning::Show(Brick* brick, std::string_view state) {
    auto mark = std::ranges::find(_marks, brick, [](const Mark& one) { return one.brick.Get(); });
    if (mark == _marks.end()) {
        const float angle = brick->Owner() == PlayerType::Top ? 0 : 180;
        Object* sign = Pool::Take(_signTemplate, brick->object->Position(), angle);
        sign->FindChild("Skull")->SetAngle(MatchMode::isRotated ? 180 : 0);
        mark = _marks.insert(mark, {HeldBrick(brick), sign, {}});
    }
    if (std::exchange(mark->state, state) != state) mark->sign->Get<Animator>()->Play(state);
}

REGISTER(ArrivalWarning);
