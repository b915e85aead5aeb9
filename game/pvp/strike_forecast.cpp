#include "pvp/strike_forecast.h"
#include <algorithm>
#include <cstdlib>
#include <utility>
#include "match/board/grid_controller.h"
#include "match/gameplay_controller.h"
#include "match/objects/brick.h"

namespace {
enum Order { Knight, Tank, Other };  // in which they move

// A brick's column, played through as the turn's states, the knights and the tanks will play it: what moves
// first stands in the way of the rest.
class Column {
public:
    const Brick* taker = nullptr;     // of its own side, has taken the watched brick along
    std::vector<const Brick*> taken;  // by the watched brick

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
        // Those ahead move first.
        ForEach(Knight, [this](size_t row) {
            const size_t target = row < 2 ? 0 : row - 2;
            if (!Advance(row, target) && target == 0) Strike(_places[0]);
        });
        for (Place& place : _places)
            if (place.life <= 0) place = {};  // until now a knight that has struck was in the others' way
        ForEach(Tank, [this](size_t row) {
            const Brick* tank = _places[row].brick;
            for (int step = 0; step < 2 && _places[row].brick == tank; ++step) {
                const size_t target = row == 0 ? 0 : row - 1;
                const bool hasMet = Advance(row, target);
                row = target;
                if (hasMet || row > 0) continue;
                Strike(_places[0]);
                _places[0] = {};
            }
        });
        ForEach(Other, [this](size_t row) {
            if (_places[row].frozen > 0) return void(--_places[row].frozen);
            if (row > 0 && _places[row - 1].brick) return;  // it waits
            Place mover = std::exchange(_places[row], {});
            if (row == 1) Strike(mover);
            if (row > 1) _places[row - 1] = mover;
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

    template <class Action>
    void ForEach(Order order, Action move) {
        for (size_t row = 0; row < _places.size(); ++row)
            if (IsOwn(_places[row]) && _places[row].order == order) move(row);
    }

    void Strike(Place& place) {
        if (place.brick == &_watched) _damage = place.life;
        place.life = 0;
    }

    // Of a knight or tank. Answers whether it has met a brick, which it has absorbed or fought.
    bool Advance(size_t from, size_t to) {
        if (from == to) return false;
        Place mover = std::exchange(_places[from], {});
        Place& met = _places[to];
        const bool hasMet = met.brick;
        if (IsOwn(met)) {
            if (met.brick == &_watched && met.life > 0) taker = mover.brick;
            if (mover.brick == &_watched && met.life > 0) taken.push_back(met.brick);
            mover.life += met.life;
        } else if (hasMet) {
            const int life = mover.life;
            mover.life -= met.life;
            met.life -= life;
        }
        if (mover.life > 0)
            met = mover;
        else if (met.life <= 0)
            met = {};
        return hasMet;
    }
};
}  // namespace

int ForecastStrike(const Brick& brick, int move, bool becomesTank, std::vector<const Brick*>* taken) {
    std::vector<const Brick*> takers;
    while (true) {
        Column column(brick, becomesTank, takers);
        int damage = 0;
        for (int i = 0; i < move; ++i) damage = column.Move();
        if (taken && takers.empty()) taken->insert(taken->end(), column.taken.begin(), column.taken.end());
        if (!column.taker) return damage;
        takers.push_back(column.taker);
    }
}
