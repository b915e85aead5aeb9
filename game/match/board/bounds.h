#pragma once
#include "base/describe.h"
#include "base/math/vector.h"
#include "engine/draw/line_renderer.h"
#include "engine/draw/sprite_renderer.h"
#include "engine/objects/behaviour.h"
#include "match/board/board_element.h"
#include "match/player_type.h"

class PlayerController;
class ShieldWall;

// A side of the frame around the board. Balls bounce off it.
class GameBound : public Behaviour, public IBumber {
public:
    Bounds Size() const;  // of its box, in the world
    Ref<SpriteRenderer> spriteRenderer;
    BOOST_DESCRIBE_CLASS(GameBound, (Behaviour), (spriteRenderer), (), ())
};

class SideBound : public GameBound, public IHitable {
public:
    void OnHitByBall(Ball* ball) override;
    BOOST_DESCRIBE_CLASS(SideBound, (GameBound), (), (), ())
};

// The edge behind a player, where his balls end. The first one back says where the next volley starts.
class ReturnBound : public GameBound, public IHitable {
public:
    PlayerType playerType = PlayerType::None;
    bool firstBallReturnedToPointer = false;
    void OnHitByBall(Ball* ball) override;
    bool IsOnlyHitFromOutside() const override { return true; }  // a volley starts right before it
    BOOST_DESCRIBE_CLASS(ReturnBound, (GameBound), (playerType), (), ())
};

// A trigger area at an edge: a brick that enters it shows an alert.
class GameAlertBound : public Behaviour {
public:
    void OnEnable() override;
    void OnDisable() override;

private:
    void OnTriggerEnter(Collider* area, Collider* other);
    BOOST_DESCRIBE_CLASS(GameAlertBound, (Behaviour), (), (), ())
};

class GameOverBound : public Behaviour {
public:
    PlayerType player = PlayerType::None;
    BOOST_DESCRIBE_CLASS(GameOverBound, (Behaviour), (player), (), ())
};

// The frame of the match that is played.
class GameBounds : public Behaviour {
public:
    static Ref<GameBounds> instance;
    Ref<GameBound> bottomBound, uppderBound, rightBound, leftBound;
    Ref<Object> center;
    Ref<LineRenderer> bottomLine, upperLine;

    void Awake() override;
    void ActivateShieldForPlayer(PlayerType current);
    Bounds upperBoundSize() const { return uppderBound->Size(); }
    Bounds bottomBoundSize() const { return bottomBound->Size(); }
    // Spare from here on: no caller in the game yet.
    void SetLinesToCurrentPlayer(PlayerType current);
    void SetBoundsColor(Color color);
    Bounds leftBoundSize() const { return leftBound->Size(); }
    Bounds rightBoundSize() const { return rightBound->Size(); }
    Vector2 topLeftCorner() const;
    Vector2 centerLeftCorner() const;
    float GetWidth() const;  // free width between the side walls
    void PlayerIsAlerted(PlayerController* player, bool on);

private:
    Ref<ShieldWall> _shieldWall;
    BOOST_DESCRIBE_CLASS(GameBounds, (Behaviour),
                         (bottomBound, uppderBound, rightBound, leftBound, center, bottomLine, upperLine), (),
                         (_shieldWall))
};
