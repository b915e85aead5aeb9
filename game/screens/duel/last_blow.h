#pragma once
#include <array>
#include <memory>
#include "base/random.h"
#include "engine/draw/material.h"
#include "engine/objects/behaviour.h"

class ArenaObject;
class EffectsController;
class GameplayController;
class GridController;
class Object;
class PlayerController;
class UIPlayerPVPPanel;

// How a duel's end looks. The last blow is felt as it lands. Once the result stands, the loser's side falls,
// and his portrait hangs its head while the other one jumps. It only shows: no rule reads what it moves, and
// the next duel finds all of it in its place.
class LastBlow : public Behaviour {
public:
    void Awake() override;

private:
    Ref<EffectsController> _effects;
    Ref<Material> _grayscale;
    std::unique_ptr<Material> _fading;             // by which the loser's portrait loses its colours
    std::array<Ref<UIPlayerPVPPanel>, 2> _panels;  // the opponent's, and that of this device's player
    Ref<PlayerController> _struck;                 // who was seen to lose the last of his health
    Random _chance{0};                             // that of the rules is not for pictures

    void OnPanelInitialized(UIPlayerPVPPanel* panel);
    void OnHealthChanged(PlayerController* player, int before, int now);
    void OnGameEnded(GameplayController* controller);

    void Collapse(PlayerController* loser);
    void Fall(ArenaObject* piece, float delay);
    void Bounce(PlayerController* player, float delay);
    void LightFireworks(const GridController& grid);
    void Jump(UIPlayerPVPPanel* panel, int times, bool hasWon);
    void HangHead(UIPlayerPVPPanel* panel);
    float Between(float low, float high) { return Lerp(low, high, float(_chance.NextDouble())); }

    BOOST_DESCRIBE_CLASS(LastBlow, (Behaviour), (), (), (_effects, _grayscale))
};
