/*
 * Draws kinds of objects from an arena's weight table and spreads them over free cells as bonuses.
 * One drawn set serves two turns: it stays in _objectTypes until the next draw, or until a list
 * from outside replaces it. The base class draws and checks, and the derived one loads the table
 * and fills the board.
 */
#include "match/states/create_bonuses.h"
#include <algorithm>
#include "base/register.h"
#include "match/board/grid_controller.h"
#include "match/gameplay_controller.h"
#include "match/player_controller.h"

namespace {
constexpr float bonusTime = 0.1f;  // seconds
constexpr int bandHeight = 4;      // rows in front of the edge row that bonuses may stand in
}  // namespace

void GameplayStateCreateObjects::OnEnter() {
    // The starting player draws nothing and keeps what is there, so before the first draw he gets
    // no bonuses.
    if (_controller->CurrentPlayer() == _controller->StartingPlayer()) return;
    Random& random = _controller->Random();
    _objectTypes.clear();
    for (const RandomizerWeightExtended& entry : _weights) {
        // With weight 0.3 a draw of 0.29 gives an object, and 0.3 gives none.
        if (random.NextDouble() >= entry.Weight) continue;
        const std::vector<ObjectType>& kinds = entry.BoardElements;
        // A single kind uses up no random number, so giving an entry a second kind shifts all
        // later draws.
        _objectTypes.push_back(kinds.size() > 1 ? kinds[size_t(random.Next(0, int(kinds.size())))]
                                                : kinds.front());
    }
}

std::vector<int> GameplayStateCreateObjects::GetObjectTypes() const {
    std::vector<int> numbers;
    for (ObjectType kind : _objectTypes) numbers.push_back(int(kind));
    return numbers;
}

bool GameplayStateCreateObjects::ArePossible(const std::vector<int>& list) const {
    // Each entry of the table gives one of its kinds or none, in their order.
    auto entry = _weights.begin();
    for (int kind : list) {
        entry = std::find_if(entry, _weights.end(), [kind](const RandomizerWeightExtended& weight) {
            return std::ranges::count(weight.BoardElements, ObjectType(kind)) > 0;
        });
        if (entry == _weights.end()) return false;
        // An entry serves one kind at most: with entries {A} and {B, C} the list A, C passes, but
        // C, A and A, A fail.
        ++entry;
    }
    return true;
}

bool GameplayStateCreateObjects::SetObjectTypes(const std::vector<int>& list) {
    if (!ArePossible(list)) {
        LogError("Refused a list of bonuses from outside: this arena has no such bonuses");
        return false;
    }
    _objectTypes.clear();
    for (int kind : list) _objectTypes.push_back(ObjectType(kind));
    return true;
}

void GameplayStateCreateBonuses::OnInitialize() {
    _weights = _controller->ArenaSet()->SelectedArena()->BonusesWeights();
}

void GameplayStateCreateBonuses::OnEnter() {
    GameplayStateCreateObjects::OnEnter();
    PlayerType side = CurrentPlayer()->Type;
    // With height 12 the bottom side gets rows 7 to 10 and the top side rows 1 to 4; the edge rows
    // 11 and 0 stay out.
    int firstRow = side == PlayerType::Bottom ? Grid()->Height() - 1 - bandHeight : 1;
    std::vector<GridCell*> cells = Grid()->GetEmptyCells(firstRow, firstRow + bandHeight - 1);
    for (ObjectType kind : _objectTypes) {
        if (cells.empty()) break;
        auto drawn = cells.begin() + _controller->Random().Next(0, int(cells.size()));
        auto model = std::make_shared<ArenaObjectModel>(kind);
        if (ArenaObject* bonus = Grid()->CreateArenaObject(model, (*drawn)->X(), (*drawn)->Y(), side, false))
            bonus->SpawnAnimation();
        // A used cell must leave the list, or two bonuses could draw the same one.
        cells.erase(drawn);
    }
    NextStateAfter(bonusTime);
}

REGISTER(GameplayStateCreateObjects);
REGISTER(GameplayStateCreateBonuses);
