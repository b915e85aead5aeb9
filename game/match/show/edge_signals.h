#pragma once
#include "engine/draw/sprite_renderer.h"
#include "match/player_type.h"

class GameplayController;
class PlayerController;

// Glows along the edge of a side while it has the turn.
class LaserBorder : public Behaviour {
public:
    void Start() override;

private:
    PlayerType _playerType = PlayerType::None;
    const Sprite *_blueSprite = nullptr, *_redSprite = nullptr;
    Ref<SpriteRenderer> _spriteRenderer;

    void OnTurnStarted(PlayerController* player);
    void OnTurnEnded(PlayerController* player);

    BOOST_DESCRIBE_CLASS(LaserBorder, (Behaviour), (), (),
                         (_playerType, _blueSprite, _redSprite, _spriteRenderer))
};

// Lets the edge line of a side pulse while that side is in danger.
class DangerZoneAnim : public Behaviour {
public:
    ::PlayerType PlayerType = ::PlayerType::None;

    void Awake() override;
    void Start() override;
    void PlayerIsAlerted(PlayerController* player, bool isAlerted);

private:
    void OnGameStarted(GameplayController* controller);

    BOOST_DESCRIBE_CLASS(DangerZoneAnim, (Behaviour), (PlayerType), (), ())
};
