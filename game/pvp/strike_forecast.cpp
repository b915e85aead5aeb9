#include "pvp/strike_forecast.h"
#include <algorithm>
#include <cstdlib>
#include "match/board/grid_controller.h"
#include "match/gameplay_controller.h"
#include "match/objects/brick.h"

namespace {
enum Order { Knight, Tank, Other };  // in which they move

Order OrderOf(const Brick& brick, bool becomesTank) {
    if (brick.objectType() == ObjectType::KnightBrick) return Knight;
    return becomesTank || brick.objectType() == ObjectType::TankBrick ? Tank : Other;
}
}  // namespace

int ForecastStrike(const Brick& brick, int move, bool becomesTank, std::vector<const Brick*>* taken) {
    const GridController& grid = *brick.Controller()->Grid();
    const int edge = grid.GetMaxLineIndex(Opponent(brick.Owner()));
    const Order order = OrderOf(brick, becomesTank);
    const int rowsAtOnce = order == Knight ? 2 : 1, stepsOfMove = order == Tank ? 2 : 1;
    const int rows = std::abs(brick.Cell()->Y() - edge);
    // A knight that lands where another one has just struck waits there for the next move.
    auto landsOnKnight = [&](int step) {
        if (order != Knight) return false;
        for (int row = step == 0 ? 0 : 2 * step + 1; row < rows; ++row) {
            const GridCell* ahead = grid.GetCell(brick.Cell()->X(), std::abs(edge - row));
            if (!ahead->ContainsBrick(brick.Owner())) continue;
            if (ahead->ArenaObject()->objectType() == ObjectType::KnightBrick) return true;
        }
        return false;
    };

    int life = brick.Life(), rowsLeft = rows;
    for (int step = order == Other ? brick.Model()->Frozen : 0; step < move * stepsOfMove && life > 0;
         ++step) {
        const int next = std::max(0, rowsLeft - rowsAtOnce);
        const GridCell* cell = grid.GetCell(brick.Cell()->X(), std::abs(edge - next));
        const auto* met = cell->ContainsBrick() ? static_cast<const Brick*>(cell->ArenaObject()) : nullptr;
        const bool isAlly = met && met->Owner() == brick.Owner();
        // Those of its side that move first are no longer there.
        const bool isFree = !met || next == rowsLeft || (isAlly && OrderOf(*met, becomesTank) <= order);
        if (isFree && next == 0 && !landsOnKnight(step)) return step / stepsOfMove + 1 == move ? life : 0;
        if (!isFree && order == Other) continue;  // it waits
        if (!isFree) life += isAlly ? met->Life() : -met->Life();
        if (!isFree && isAlly && taken) taken->push_back(met);
        rowsLeft = next;
    }
    return 0;
}
