/*
 * Takes board objects out of a pool by the name of their kind, ties them to a cell and a collider,
 * and puts them back when they are destroyed. An object with a collider needs its controller
 * before its cell, since SetCell asks the controller for the grid. OnCreated clears what an
 * earlier use left behind, and DestroySelf takes the object off the board before the pool gets it.
 * The static events tell listeners about any object, without a subscription to each.
 */
#include "match/objects/arena_object.h"
#include <boost/describe/enum_to_string.hpp>
#include <string_view>
#include "base/register.h"
#include "engine/motion/pool.h"
#include "engine/motion/tween.h"
#include "engine/physics/collider.h"
#include "match/board/grid_controller.h"
#include "match/gameplay_controller.h"
#include "match/match_mode.h"

namespace {
constexpr float stepTime = 0.2f;   // seconds from one cell to the next
constexpr float spawnTime = 0.3f;  // seconds

// A value without a described name gives an empty text, and so counts as neither brick nor bonus.
std::string_view NameOf(ObjectType type) { return boost::describe::enum_to_string(type, ""); }
}  // namespace

int ArenaObject::_arenaObjectCounter = 0;

// The names decide, so a new kind needs no entry here.
bool IsBrick(ObjectType type) { return NameOf(type).find("Brick") != NameOf(type).npos; }
bool IsBonus(ObjectType type) {
    return type == ObjectType::Shield || NameOf(type).find("Bonus") != NameOf(type).npos;
}

ArenaObject* ArenaObject::CreateArenaObject(ObjectType type) {
    Object* instance = Pool::Take(NameOf(type));
    auto* created = instance ? instance->Get<ArenaObject>() : nullptr;
    if (!created) LogError("templates/Pool/", NameOf(type), ".json is missing, or has no ArenaObject");
    return created;
}

// The model is shared, not copied, so later changes of life show in the caller's model too. It
// must not be null. The overload by kind sets no model.
ArenaObject* ArenaObject::CreateArenaObject(ArenaObjectModelPtr model) {
    ArenaObject* created = CreateArenaObject(model->Type);
    if (created) created->_model = std::move(model);
    return created;
}

void ArenaObject::OnCreated() {
    // A pooled object comes back with a new number, which tells its present use from earlier ones.
    _arenaObjectID = _arenaObjectCounter++;
    SetHidden(false);
    _destroyed = false;
    if (Collider2D()) Collider2D()->SetEnabled(true);
    if (_rotationContainer) _rotationContainer->SetLocalAngle(MatchMode::isRotated ? 180 : 0);
}

void ArenaObject::OnHitByBall(Ball* ball) {
    onHit();
    onHitAnyByBall(this, ball);
}

// The place is written into the shared model only here. Off the board, the model keeps the place
// it was last asked for.
ArenaObjectModelPtr ArenaObject::Model() const {
    if (_cell) {
        _model->PositionX = _cell->X();
        _model->PositionY = _cell->Y();
    }
    return _model;
}

void ArenaObject::SetController(GameplayController* controller) { _controller = controller; }

Collider* ArenaObject::Collider2D() {
    if (!_collider2d) _collider2d = FindInChildren<Collider>(true);
    return _collider2d;
}

// Balls meet an object at full size in its cell from the moment it is there, however it still moves and grows
// for the eye.
void ArenaObject::SetCell(GridCell* cell) {
    _cell = cell;
    // Listeners already see the new cell, but the collider has not moved yet.
    onAnyCellChanged();
    Collider* collider = Collider2D();
    if (!collider) return;
    if (!cell) return collider->FollowObject();
    GridController* grid = _controller->Grid();
    // GetWorldPosition answers in the grid's own space, so it still has to be transformed here,
    // while AnimateMovement uses it as a local position.
    collider->SetPlace(grid->object->ToWorld().Point(grid->GetWorldPosition(cell)));
    // Numbers the cells column by column: with a height of 9, column 2 and row 3 give 21.
    collider->queryOrder = cell->X() * grid->Height() + cell->Y();
}

// BeforeDestroy still sees the cell. The handlers of onDestroy are moved out before they run, so
// those that a new user adds meanwhile are kept.
void ArenaObject::DestroySelf() {
    BeforeDestroy();
    if (Collider2D()) Collider2D()->SetEnabled(false);
    SetCell(nullptr);
    _destroyed = true;
    Pool::Return(object);
    // From here on somebody may take it out of the pool again: it already belongs to nobody.
    std::exchange(onDestroy, {})(this);
    onAnyDestroyed(this);
}

void ArenaObject::AnimateMovement(std::function<void(ArenaObject*)> onComplete) {
    AnimateMovement(_controller->Grid()->GetWorldPosition(_cell), stepTime, std::move(onComplete), 0);
}

void ArenaObject::AnimateMovement(Vector3 position, float time, std::function<void(ArenaObject*)> onComplete,
                                  float delay) {
    Tween movement = MoveLocalTo(object, position, time).After(delay);
    if (onComplete) movement.OnDone([this, onComplete = std::move(onComplete)] { onComplete(this); });
}

void ArenaObject::SpawnAnimation() {
    object->SetLocalScale({});
    ScaleTo(object, {1, 1, 1}, spawnTime);
}

REGISTER(ArenaObject);
