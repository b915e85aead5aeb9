#pragma once
#include <map>
#include <memory>
#include <optional>
#include "base/describe.h"
#include "base/event.h"
#include "base/math/vector.h"
#include "engine/objects/behaviour.h"
#include "match/player_type.h"
#include "profile/player_props.h"
#include "protocol/config/object_type.h"

class AI;
class AvailableBallsText;
class BallsContainer;
class DragHandler;
class GameplayController;
class MainBall;
class PlayerInfo;
struct PlayerModel;
class ReturnBound;
class ShootHandler;
class SkillPVP;
namespace match {
class Pointer;
}

// One side of a match: its health, score and charge, and its launcher with all that belongs to it.
class PlayerController : public Behaviour {
public:
    Event<std::string> onMessageSend;
    Event<PlayerController*, bool> onIsAlerted;
    Event<PlayerController*, int> onBallCollected;  // plus bonuses of this turn
    Event<PlayerController*, int> onRemoveBall;     // -1
    Event<PlayerController*, int> onHealthValueChanged;
    static inline Event<PlayerController*, int, int> onAnyHealthValueChanged;  // old, new
    static inline Event<PlayerController*> onDamageBonus;                      // skills may raise it
    Event<PlayerController*, int, int> onBeforeScoreValueChange;               // old, new
    Event<PlayerController*, int> onDamageDoneChanged;

    PlayerType Type = PlayerType::None;
    Ref<PlayerController> Enemy;
    std::shared_ptr<PlayerInfo> Info;  // what screens show of this side
    Ref<MainBall> mainBall;
    Ref<match::Pointer> pointer;
    Ref<BallsContainer> ballsContainer;
    Ref<ShootHandler> shootHandler;
    Ref<DragHandler> dragHandler;
    Ref<ReturnBound> returnBound;
    std::unique_ptr<AI> autoShooter;
    Ref<AvailableBallsText> availableBallsText;
    bool IsControlledByAI = false;  // test matches: the bot's aim without its drag

    PlayerController();
    ~PlayerController() override;
    void Awake() override;
    void Start() override;
    void OnDestroy() override;

    int Score() const { return _score; }
    void SetScore(int score);
    int Health() const { return _health; }
    int MaxHealth() const { return _maxHealth; }
    int Energy() const { return _energy; }
    int DamageDone() const { return _damageDone; }  // charges the skill
    void SetDamageDone(int damage);
    bool IsLocal() const { return _isLocal; }
    void SetIsLocal(bool local) { _isLocal = local; }
    GameplayController* Controller() const { return _controller; }
    void SetController(GameplayController* controller);
    SkillPVP* CurrentSkill() const { return _currentSkill.get(); }
    bool HasTurn() const { return _hasTurn; }
    void SetHasShotLastTurn(bool shot) { _hasShotLastTurn = shot; }
    const struct PlayerProps& PlayerProps() const { return _playerProps; }
    void SetPlayerProps(const struct PlayerProps& props);
    bool IsAlerted() const { return _isAlerted; }
    void SetIsAlerted(bool alerted);
    // As the snapshot of a match carries it. One that can't be is refused, with a log line.
    PlayerModel Model() const;
    bool SetModel(const PlayerModel& model);
    int RemainingBalls() const;
    bool ControlledByBot() const;
    bool ShieldActivated() const { return _shieldActivated; }

    // Statistics of the match.
    std::string PowerUpUsedId;
    int PowerUpUsedCount = 0;
    int TotalBricksCreated = 0;
    int DmgByBullet = 0, DmgByBrick = 0, DmgBySkill = 0, DmgByOther = 0;  // health lost
    int TotalShots = 0, ShotsToMax = 0;
    const std::map<ObjectType, int>& BricksCreated() const { return _bricksCreated; }
    void IncreaseBricksCount(ObjectType type) { ++_bricksCreated[type]; }
    void IncreaseShotCount();

    void AddBall();
    void RemoveBall();  // never the last one
    void OnTurnStart(bool botCanUseSkill, std::optional<float> forcedShootAngle);
    void EnableShooting();
    void OnTurnEnd();  // also ends a volley that still flies
    void DisableShooting();
    void Reset();
    void RotateTexts();  // for the turned view; launcher and ball stand upright there, too
    void ActivateShield();
    int DealDamage(int damage, DamageSourceType source, bool invokeEvent);  // returns the health really lost
    void InvokeHealthChangedEvent(int oldHealth);
    void Heal(int health);
    bool CanUseSkill() const;
    void AddEnergy(int energy);
    void ClearEnergy() { _energy = 0; }
    void SetStartingBallPosition(Vector3 position);
    // Spare from here on: no caller in the game yet.
    void SetHasTurn(bool turn) { _hasTurn = turn; }
    bool HasShotLastTurn() const { return _hasShotLastTurn; }
    void ReceiveMessage(const std::string& message);
    void SendPlayerMessage(const std::string& message);

private:
    int _score = 0, _turns = 1, _plusBonusCollected = 0;
    int _health = 0, _maxHealth = 0, _energy = 0, _damageDone = 0;
    bool _isAlerted = false, _isLocal = false, _hasTurn = false, _hasShotLastTurn = false,
         _shieldActivated = false;
    struct PlayerProps _playerProps;
    std::map<ObjectType, int> _bricksCreated;
    Ref<GameplayController> _controller;
    RoutineHandle _forcedShot;  // of the bot
    std::unique_ptr<SkillPVP> _currentSkill;

    BOOST_DESCRIBE_CLASS(PlayerController, (Behaviour),
                         (mainBall, pointer, ballsContainer, shootHandler, dragHandler), (), ())
};
