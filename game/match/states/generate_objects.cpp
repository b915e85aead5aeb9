/*
 * Decides which kinds of bricks come next. Each time the state is entered it reseeds the
 * controller's random numbers and fills _spawnTurns rows, then goes on at once. _currentRows holds
 * what is to be placed, _previousRows only what was newly drawn, from which some kinds return in
 * the next generation. Counters of rows without a special kind force it when it is overdue and
 * hold it back when it came recently. The order of draws matters: one more or one fewer changes
 * everything after it.
 */
#include "match/states/generate_objects.h"
#include <algorithm>
#include <boost/describe/enum_to_string.hpp>
#include "base/register.h"
#include "match/board/grid_controller.h"
#include "match/gameplay_controller.h"
#include "match/player_controller.h"

namespace {
// These come once more in the next player-turn, whoever has it.
bool IsCarriedOver(ObjectType kind) {
    return kind == ObjectType::ShootingBrick || kind == ObjectType::KnightBrick ||
           kind == ObjectType::TankBrick;
}

std::vector<std::vector<int>> ToNumbers(const std::vector<std::vector<ObjectType>>& rows) {
    std::vector<std::vector<int>> numbers;
    for (const auto& row : rows) {
        numbers.emplace_back();
        for (ObjectType kind : row) numbers.back().push_back(int(kind));
    }
    return numbers;
}
}  // namespace

void GameplayStateGenerateObjects::OnInitialize() {
    GameplayController::onGameEnded.Add(this, &GameplayStateGenerateObjects::ResetRows);
    _arena = _controller->ArenaSet()->SelectedArena();
    // Without this a second initialization would add all weights again.
    _specialBricksWeight.clear();
    auto add = [this](ObjectType kind, int weight) {
        // A kind stands in the list as often as its weight says, so one even draw is weighted:
        // with 5, 3, 2 and 0 the second kind has 3 chances in 10. A negative weight counts as 0.
        _specialBricksWeight.insert(_specialBricksWeight.end(), size_t(std::max(weight, 0)), kind);
    };
    add(ObjectType::ShieldedBrick, _arena->ShieldedBrickWeight());
    add(ObjectType::ShootingBrick, _arena->ShootingBrickWeight());
    add(ObjectType::KnightBrick, _arena->KnightBrickWeight());
    add(ObjectType::TankBrick, _arena->TankBrickWeight());
    ResetRows(_controller);
}

void GameplayStateGenerateObjects::ResetRows(GameplayController*) {
    // The rows must exist, even if empty, before GenerateRow takes them by index.
    _currentRows.assign(size_t(_spawnTurns), {});
    _previousRows.assign(size_t(_spawnTurns), {});
}

void GameplayStateGenerateObjects::OnEnter() {
    Regenerate();
    _controller->NextState();
}

void GameplayStateGenerateObjects::Regenerate() {
    // The seed comes before the first draw, so that all rows of this turn follow from it.
    _controller->GenerateSeed();
    for (int i = 0; i < _spawnTurns; ++i) GenerateRow(i);
}

void GameplayStateGenerateObjects::GenerateRow(int index) {
    std::vector<ObjectType>& current = _currentRows[size_t(index)];
    std::vector<ObjectType>& previous = _previousRows[size_t(index)];
    Random& random = _controller->Random();
    PlayerController* player = CurrentPlayer();
    bool suddenDeath = _controller->CurrentGameMode() == GameplayController::GameMode::SuddenDeath;

    current.clear();
    if (!suddenDeath)
        for (ObjectType kind : previous)
            if (IsCarriedOver(kind)) {
                // Carried kinds take their places before new ones and are not put into previous,
                // so they return once only: a tank drawn now comes again in the next generation
                // and is gone in the one after.
                current.push_back(kind);
                player->IncreaseBricksCount(kind);
            }
    // Only now, since the loop above still reads it.
    previous.clear();

    // Serves nothing but the log, where two devices can be compared by it; all draws after it rely on it.
    LogWarning("NextDouble: ", random.NextDouble());

    for (const RandomizerWeightExtended& entry : _arena->BricksWeights()) {
        // Once the row is full, the remaining entries of the table get no draw.
        if (int(current.size()) >= Grid()->Width()) break;
        if (random.NextDouble() >= entry.Weight) continue;
        ObjectType kind = entry.BoardElements[size_t(random.Next(0, int(entry.BoardElements.size())))];
        bool special = random.NextDouble() < double(_arena->SpecialBrickChance());
        kind = ChooseSpecialKind(kind, special);
        // Counting at once lets the next entry of this row see the reset counter, so that one
        // overdue tank does not make every brick a tank.
        if (!suddenDeath) CountSpecialKind(kind);
        ++player->TotalBricksCreated;
        LogWarning("Adding brick: ", boost::describe::enum_to_string(kind, ""));
        current.push_back(kind);
        previous.push_back(kind);
    }
    // Counted after the row, so a kind newly drawn in it stands at 1 when the next row begins.
    // Carried bricks reset nothing.
    ++TurnsWithoutShootingBricks;
    ++TurnsWithoutKnightBricks;
    ++TurnsWithoutTankBricks;
}

// What has been missing for too long comes now; what came just before gives way to a shield.
ObjectType GameplayStateGenerateObjects::ChooseSpecialKind(ObjectType kind, bool special) {
    auto isDue = [this](int rowsWithout, int playerTurns) {
        // The settings are in player turns and the counters in rows: with 2 rows a turn, a setting
        // of 3 is due at 6 rows. The wide type keeps a very large setting from overflowing.
        return int64_t(rowsWithout) >= int64_t(playerTurns) * _spawnTurns;
    };
    // If several kinds are overdue the tank goes first, then the knight; the others keep their
    // counters and can come with the next entries.
    if (_controller->CurrentGameMode() == GameplayController::GameMode::SuddenDeath ||
        isDue(TurnsWithoutTankBricks, _arena->TankMustToHappen()))
        return ObjectType::TankBrick;
    if (isDue(TurnsWithoutKnightBricks, _arena->KnightMustToHappen())) return ObjectType::KnightBrick;
    if (isDue(TurnsWithoutShootingBricks, _arena->MustToHappen())) return ObjectType::ShootingBrick;
    if (!special) return kind;

    if (_specialBricksWeight.empty()) {
        LogError("The arena ", _arena->Id(), " has special bricks, but no weights for them");
        return ObjectType::ShieldedBrick;
    }
    int drawn = _controller->Random().Next(0, int(_specialBricksWeight.size()));
    kind = _specialBricksWeight[size_t(drawn)];
    // With a cooldown of 2 and one row a turn, a shooting brick drawn in the row before has
    // counter 1 and becomes a shield; at 2 it may come. Shields have no cooldown.
    bool allowed = true;
    if (kind == ObjectType::ShootingBrick)
        allowed = isDue(TurnsWithoutShootingBricks, _arena->MinimumRoundsCooldown());
    if (kind == ObjectType::KnightBrick)
        allowed = isDue(TurnsWithoutKnightBricks, _arena->KnightMinimumRoundsCooldown());
    if (kind == ObjectType::TankBrick)
        allowed = isDue(TurnsWithoutTankBricks, _arena->TankMinimumRoundsCooldown());
    return allowed ? kind : ObjectType::ShieldedBrick;
}

void GameplayStateGenerateObjects::CountSpecialKind(ObjectType kind) {
    if (kind == ObjectType::ShootingBrick) TurnsWithoutShootingBricks = 0;
    if (kind == ObjectType::KnightBrick) TurnsWithoutKnightBricks = 0;
    if (kind == ObjectType::TankBrick) TurnsWithoutTankBricks = 0;
    if (IsCarriedOver(kind) || kind == ObjectType::ShieldedBrick) CurrentPlayer()->IncreaseBricksCount(kind);
}

std::vector<std::vector<int>> GameplayStateGenerateObjects::GetObjectTypes() const {
    // These rows decide what is carried over next, so a restored state needs them as well as the
    // current ones.
    return ToNumbers(_previousRows);
}

std::vector<std::vector<int>> GameplayStateGenerateObjects::GetObjectTypesCurrent() const {
    return ToNumbers(_currentRows);
}

bool GameplayStateGenerateObjects::SetObjectTypes(const std::vector<std::vector<int>>& list) {
    return ReadRows(list, _previousRows);
}

bool GameplayStateGenerateObjects::SetObjectTypesCurrent(const std::vector<std::vector<int>>& list) {
    return ReadRows(list, _currentRows);
}

bool GameplayStateGenerateObjects::ArePossible(const std::vector<std::vector<int>>& list) const {
    // Extra rows are allowed, but they are checked too. The width limit keeps a list from outside
    // within the board's columns.
    return int(list.size()) >= _spawnTurns && std::ranges::all_of(list, [this](const std::vector<int>& row) {
               return int(row.size()) <= Grid()->Width() && std::ranges::all_of(row, IsObjectType);
           });
}

bool GameplayStateGenerateObjects::ReadRows(const std::vector<std::vector<int>>& list,
                                            std::vector<std::vector<ObjectType>>& rows) const {
    // The whole list is checked before anything is written, so a refusal leaves the old rows as
    // they were.
    if (!ArePossible(list)) {
        LogError("Refused rows of bricks from outside: wrong number or unknown kinds");
        return false;
    }
    rows.assign(size_t(_spawnTurns), {});
    // Rows beyond _spawnTurns are ignored.
    for (size_t i = 0; i < rows.size(); ++i)
        for (int kind : list[i]) rows[i].push_back(ObjectType(kind));
    return true;
}

REGISTER(GameplayStateGenerateObjects);
