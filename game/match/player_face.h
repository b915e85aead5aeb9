#pragma once
#include "engine/behaviour.h"
#include "engine/describe.h"
#include "engine/draw/sprite_renderer.h"
#include "engine/motion/tween.h"

class PlayerController;
class Shakeable;
class Text;

// Who plays behind an edge, and what health is left. It shakes under every hit.
class PlayerFace : public Behaviour {
public:
    void Start() override;
    void TurnOver();  // for a view that is turned upside down

private:
    Ref<PlayerController> _player;
    Ref<SpriteRenderer> _portrait, _bar;
    Ref<Text> _name, _health;
    Ref<Shakeable> _shakeable;
    float _barLeft = 0, _barWidth = 0;  // of the full bar
    float _shownHealth = 0;
    Tween _change;

    void OnHealthValueChanged(PlayerController* player, int health);
    void ShowHealth(float health);

    BOOST_DESCRIBE_CLASS(PlayerFace, (Behaviour), (), (), (_portrait, _bar, _name, _health, _shakeable))
};
