#pragma once
#include <functional>
#include "engine/objects/object.h"
#include "match/board/board_element.h"
#include "match/objects/arena_object_model.h"
#include "match/player_type.h"
#include "ui/binding/observable_behaviour.h"

class Collider;
class GameplayController;
class GridCell;

bool IsBrick(ObjectType type);  // its name contains "Brick"
bool IsBonus(ObjectType type);  // its name contains "Bonus", or it is the shield

// Everything that stands in a cell of the board. Objects come from the pool, by the name of their kind, and
// go back there when they are destroyed.
class ArenaObject : public ObservableBehaviour, public IHitable {
public:
    Event<ArenaObject*> onDestroy;                     // once, by DestroySelf, which then drops all handlers
    static inline Event<ArenaObject*> onAnyDestroyed;  // right after its own onDestroy
    static inline Event<> onAnyCellChanged;            // one was placed, moved on the board or taken off it
    static inline Event<ArenaObject*, Ball*> onHitAnyByBall;

    static ArenaObject* CreateArenaObject(ObjectType type);
    static ArenaObject* CreateArenaObject(ArenaObjectModelPtr model);

    virtual ObjectType objectType() const = 0;
    virtual void OnCreated();  // it was placed in its cell
    virtual void SetHidden(bool) {}
    void OnHitByBall(Ball* ball) override;  // call this first, then add the effect
    virtual bool CanMove() { return true; }
    virtual void UpdateVisuals(Ball* /*ball*/, bool /*byStep*/) {}

    ArenaObjectModelPtr Model() const;  // with the present place, when it stands in a cell
    PlayerType Owner() const { return _owner; }
    void SetOwner(PlayerType owner) { _owner = owner; }
    GridCell* Cell() const { return _cell; }
    void SetCell(GridCell* cell);  // by cells only
    GameplayController* Controller() const { return _controller; }
    void SetController(GameplayController* controller);
    int ArenaObjectID() const { return _arenaObjectID; }  // new with every placing
    bool IsDestroyed() const { return _destroyed; }
    template <class T, class Action>
    void As(Action action) {  // only if it is one
        if (T* as = dynamic_cast<T*>(this)) action(as);
    }
    Collider* Collider2D();

    void DestroySelf();

    void AnimateMovement(std::function<void(ArenaObject*)> onComplete = {});  // to its cell
    void AnimateMovement(Vector3 position, float time, std::function<void(ArenaObject*)> onComplete,
                         float delay);
    void SpawnAnimation();
    // Spare from here on: no caller in the game yet.
    static bool HasHealth(ObjectType type) { return IsBrick(type); }

protected:
    virtual void BeforeDestroy() {}

    ArenaObjectModelPtr _model;
    bool _destroyed = false;
    Ref<Object> _rotationContainer;  // what turns with the view, so that faces stay upright

private:
    static int _arenaObjectCounter;
    Ref<GameplayController> _controller;
    Ref<Collider> _collider2d;
    PlayerType _owner = PlayerType::None;
    GridCell* _cell = nullptr;
    int _arenaObjectID = 0;

    BOOST_DESCRIBE_CLASS(ArenaObject, (ObservableBehaviour), (), (_rotationContainer), ())
};
