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

// One for each brick of his enemy, though most do no damage in the next move.
std::vector<Strike> StrikesOn(const PlayerController& player, bool becomeTanks) {
    const GameplayController& match = *player.Controller();
    std::vector<Strike> strikes;
    for (Brick* brick : match.Grid()->GetObjectsOfType<Brick>(player.Enemy->Type)) {
        Strike& strike = strikes.emplace_back(ForecastStrike(*brick, 1, becomeTanks));
        // He can break its taker in his own turn, but in the other one balls fly through it.
        if (strike.taker && match.CurrentPlayer() != &player) strike.damage = 0;
    }
    return strikes;
}

// Of all together, or without those that this knight takes along.
int DamageOf(const std::vector<Strike>& strikes, const Brick* knight = nullptr) {
    int damage = 0;
    for (const Strike& strike : strikes) {
        auto taker = std::ranges::find(strikes, strike.taker, &Strike::brick);
        while (taker != strikes.end() && !taker->damage && taker->brick != knight)
            taker = std::ranges::find(strikes, taker->taker, &Strike::brick);  // it may be taken along, too
        if (taker == strikes.end()) damage += strike.damage;  // otherwise that one strikes with it
    }
    return damage;
}

// When the bricks arrive: sudden death, which never takes the last point, and the cannons come first.
int HealthLeft(int health, int drop, int shots) {
    return std::max(std::min(health, 1), health - drop) - shots;
}

// Which bricks bring his end. Where one is enough, the others just arrive.
void AddEnd(const std::vector<Strike>& strikes, int health, std::vector<Threat>& threats) {
    const int most = std::ranges::max(strikes, {}, &Strike::damage).damage;
    const std::string_view others = most >= health ? arriving : deadlyTogether;
    for (const Strike& strike : strikes)
        if (strike.damage) threats.push_back({strike.brick, strike.damage >= health ? deadly : others});
}

// Adds what the next move of a player's enemy threatens him with. Answers whether he will lose much by it.
bool Foretell(const PlayerController& player, std::vector<Threat>& threats) {
    const GameplayController& match = *player.Controller();
    const ArenaPointer arena = match.ArenaSet()->SelectedArena();
    const int turn = match.CurrentTurn();
    const bool isHisTurn = match.CurrentPlayer() == &player;
    // Once, as sudden death begins. What a skill makes of a tank later stays so.
    const bool becomeTanks = isHisTurn && turn == arena->BaseGameplayMaxTurns() + 1;
    std::vector<ShootingBrick*> cannons;
    if (!becomeTanks) cannons = match.Grid()->GetObjectsOfType<ShootingBrick>(player.Enemy->Type);
    const std::vector<Strike> strikes = StrikesOn(player, becomeTanks);

    const int shots = int(cannons.size()), damage = DamageOf(strikes);
    const int health = HealthLeft(player.Health(), isHisTurn ? arena->SuddenDeathHealthDrop(turn) : 0, shots);
    const bool canFall = !GameplayController::Tutorial() || !player.IsLocal();  // a learner keeps a point
    if (canFall && health <= 0) {  // whatever arrives then decides nothing
        for (ShootingBrick* cannon : cannons) threats.push_back({cannon, firing});
        return true;
    }
    if (canFall && damage >= health) {
        AddEnd(strikes, health, threats);
        return true;
    }

    const int nextDrop = arena->SuddenDeathHealthDrop(isHisTurn ? turn + 2 : turn + 1);
    for (const auto& [brick, damageNow, taker] : strikes) {
        if (damageNow) {
            threats.push_back({brick, arriving});
        } else if (canFall && brick->objectType() == ObjectType::KnightBrick) {
            const int left = HealthLeft(health - DamageOf(strikes, brick), nextDrop, shots);
            if (ForecastStrike(*brick, 2, becomeTanks).damage >= std::max(left, 1))
                threats.push_back({brick, looming});
        }
    }
    return (damage + shots) * heavyLoss >= player.MaxHealth();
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
