#include "pvp/strike_forecast.h"
#include <algorithm>
#include <cstdlib>
#include <tuple>
#include <utility>
#include <vector>
#include "match/board/grid_controller.h"
#include "match/gameplay_controller.h"
#include "match/objects/knight_brick.h"
#include "match/objects/tank_brick.h"

namespace {
enum Order { Knight, Tank, Other };  // in which they move

// A brick's column, played through as the turn's states will play it: what moves first stands in the way of
// the rest.
class Column {
public:
    const Brick* taker = nullptr;  // of its own side, has taken the watched brick along

    Column(const Brick& watched, bool becomeTanks, const std::vector<const Brick*>& without)
        : _watched(watched) {
        const GridController& grid = *watched.Controller()->Grid();
        const int edge = grid.GetMaxLineIndex(Opponent(watched.Owner()));
        _places.resize(size_t(grid.Height()));
        for (int row = 0; row < grid.Height(); ++row) {
            const GridCell* cell = grid.GetCell(watched.Cell()->X(), std::abs(edge - row));
            if (!cell->ContainsBrick()) continue;
            const auto* brick = static_cast<const Brick*>(cell->ArenaObject());
            if (brick->Life() <= 0 || std::ranges::count(without, brick)) continue;
            const ObjectType kind = brick->objectType();
            const Order order = kind == ObjectType::KnightBrick                ? Knight
                                : becomeTanks || kind == ObjectType::TankBrick ? Tank
                                                                               : Other;
            _places[size_t(row)] = {brick, brick->Life(), order, brick->Model()->Frozen};
        }
    }

    // Answers what the watched brick costs the enemy's player.
    int Move() {
        _damage = 0;
        ForEach(Knight, [this](size_t row) { Advance(row, KnightBrick::jumpLength); });
        for (Place& place : _places)
            if (place.life <= 0) place = {};  // until now a knight that has struck was in the others' way
        ForEach(Tank, [this](size_t row) {
            for (int moves = 0; moves < TankBrick::mostMoves && Advance(row, 1);) ++moves;
        });
        ForEach(Other, [this](size_t row) {
            Place& mover = _places[row];
            if (mover.frozen > 0)
                --mover.frozen;
            else if (row == 0)
                mover = {};  // off the board
            else if (!_places[row - 1].brick)
                Advance(row, 1);
        });
        return _damage;
    }

private:
    struct Place {
        const Brick* brick = nullptr;
        int life = 0;
        Order order = Other;
        int frozen = 0;  // moves
    };

    const Brick& _watched;
    std::vector<Place> _places;  // from the enemy's edge on
    int _damage = 0;

    bool IsOwn(const Place& place) const { return place.brick && place.brick->Owner() == _watched.Owner(); }

    // Those ahead move first.
    template <class Action>
    void ForEach(Order order, Action move) {
        for (size_t row = 0; row < _places.size(); ++row)
            if (IsOwn(_places[row]) && _places[row].order == order) move(row);
    }

    // It strikes from the enemy's edge, unless it has met a brick there. Answers whether it lives on.
    bool Advance(size_t& row, size_t rows) {
        Place mover = std::exchange(_places[row], {});
        row -= std::min(row, rows);
        Place& place = _places[row];
        if (place.brick) {
            if (place.brick == &_watched && place.life > 0) taker = mover.brick;
            std::tie(mover.life, place.life) = LivesAfterMeeting(mover.life, place.life, IsOwn(place));
            if (place.life <= 0) place = {};
        } else if (row == 0) {
            if (mover.brick == &_watched) _damage = mover.life;
            mover.life = 0;
            if (mover.order == Knight) place = mover;
        }
        if (mover.life > 0) place = mover;
        return mover.life > 0;
    }
};
}  // namespace

Strike ForecastStrike(Brick& brick, int move, bool becomesTank) {
    std::vector<const Brick*> takers;
    while (true) {
        Column column(brick, becomesTank, takers);
        int damage = 0;
        for (int i = 0; i < move; ++i) damage = column.Move();
        if (!column.taker) return {&brick, damage, takers.empty() ? nullptr : takers[0]};
        takers.push_back(column.taker);
    }
}
