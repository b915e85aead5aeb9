#pragma once
#include <optional>
#include <vector>
#include "engine/draw/sprite_renderer.h"
#include "engine/objects/routine.h"
#include "engine/ui/text.h"
#include "match/objects/arena_object.h"

class Shakeable;

// A brick: life, that the enemy's balls take away, and a look that tells it. Damage can be applied without
// showing it; LifeSteps then keeps what an effect will show later, step by step.
class Brick : public ArenaObject, public IDestroyable, public IBumber {
public:
    static inline Event<Brick*> onBrickDestroyedByBall;         // a hit took the last life
    static inline Event<Brick*> onBrickDestroyed;               // the shown life reached zero
    static inline Event<Brick*, Ball*, bool> onBrickHitByBall;  // brick, ball, by a ball of its own side
    static inline Event<Brick*, Ball*, int, int> onAnyDamaged;  // brick, ball or none, life, lost life
    static inline Event<Brick*, Ball*, int, int> onAnyVisualDamaged;  // the same when it is shown
    // It is seen to strike its enemy's player; the health he lost.
    static inline Event<Brick*, int> onAnyArrived;

    ObjectType objectType() const override { return ObjectType::Brick; }
    void OnCreated() override;
    void SetHidden(bool hidden) override;
    void OnHitByBall(Ball* ball) override;
    bool CanMove() override;
    void UpdateVisuals(Ball* ball, bool byStep) override;
    virtual bool CanAttack() { return true; }
    // What it takes along when it breaks, in this order. The bot counts on it.
    virtual std::vector<GridCell*> Blast() const { return {}; }
    // Others have colours of their own, and don't flash.
    virtual bool IsPaintedByLife() const { return true; }

    int Life() const { return _model->Value; }
    void SetLife(int life);
    int MaxLife() const { return _model->MaxValue; }
    void SetMaxLife(int life) { _model->MaxValue = life; }
    Color GetColor() const { return _color; }
    void SetColor(Color color);
    std::string Text() const { return ToText(Life()); }
    std::vector<int>& LifeSteps() { return _lifeSteps; }

    void TakeDamage(int damage, Ball* ball, bool updateVisuals);
    void AddLife(int life, bool limitLife, bool updateVisuals);
    void CheckTakeDamage(Ball* ball);               // what a ball does to it
    void CheckDestroy(PlayerType attackingPlayer);  // what an explosion does to it
    void Freeze(int turns);
    void Unfreeze();
    void AnimateDamageColorEffect();
    void ShowAlert() {}  // bricks look the same with it: the areas in front of the edges raise the alert
    // Spare from here on: no caller in the game yet.
    void ChangeLifeValues(int life, int maxLife, bool updateVisuals);
    void Charm();  // to the other side
    // Bricks look the same with all of these.
    void HideAlert() {}
    void ShowBorder() {}
    void HideBorder() {}
    void UpdateBorder() {}
    void SetNormalLife() {}
    void SetDoubleLife() {}
    void CheckIsLastOfBricks() {}

protected:
    virtual void SetColorBasedOnLife(std::optional<int> life);
    virtual void OnDestroyedByLifeLoss(Ball*) {}
    virtual Routine DamageColorEffect();
    void DestroyBricks(const std::vector<GridCell*>& cells);  // an explosion over these cells
    Color GetTargetColorBasedOnLife(std::optional<int> life) const;
    bool IsHidden() const { return _hidden; }

    Ref<SpriteRenderer> _spriteRenderer;
    Ref<class Text> _lifeText;

private:
    std::vector<Ref<SpriteRenderer>> _additionalSpriteRenderers;
    Ref<Shakeable> _shakeable;
    Color _color;
    bool _hidden = false;
    int _lastVisibleLife = 0;
    std::vector<int> _lifeSteps;

    void PaintText(Color color);

    BOOST_DESCRIBE_CLASS(Brick, (ArenaObject), (Text, GetColor), (_spriteRenderer, _lifeText),
                         (_additionalSpriteRenderers, _shakeable))
};
