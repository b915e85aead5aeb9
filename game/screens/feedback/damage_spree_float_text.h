#pragma once
#include <string>
#include "base/math/vector.h"
#include "engine/motion/ease.h"
#include "engine/objects/behaviour.h"

class Text;

enum class SpreeEventType {
    Damage,
    BallCollected,
    CannonDestroyed,
    KnightDestroyed,
    HealBonusCollected,
    BrickDestroyed,
    DamageDoneBonus
};
BOOST_DESCRIBE_ENUM(SpreeEventType, Damage, BallCollected, CannonDestroyed, KnightDestroyed,
                    HealBonusCollected, BrickDestroyed, DamageDoneBonus)

// A word of the commentary, and when it is said.
struct SpreeText {
    std::string Key;  // in the file "GUI"
    int Value = 0;    // the damage that earns it; 0 for an event
    SpreeEventType Type = SpreeEventType::Damage;
    ::Color Color;

    std::string Text() const;

    BOOST_DESCRIBE_CLASS(SpreeText, (), (Key, Value, Type, Color), (), ())
};

// One such word on the screen. It slides down a column of slots, and fades.
class DamageSpreeFloatText : public Behaviour {
public:
    void Init(const SpreeText& entry, float hideAfter, int count);  // seconds; from 2 on the count is told
    void MoveTo(const Object* slot, float alpha, bool destroyOnComplete, Ease ease);  // a sibling
    void FadeAfter(float seconds);
    void FadeOutAndDestroy(float fadeTime);

    SpreeEventType Type() const { return _entry.Type; }
    bool IsDestroyed() const { return _isDestroyed; }  // from the beginning of its fade on

private:
    Ref<Text> _text;
    SpreeText _entry;
    bool _isDestroyed = false, _wasMovedOnce = false;

    BOOST_DESCRIBE_CLASS(DamageSpreeFloatText, (Behaviour), (), (), (_text))
};
