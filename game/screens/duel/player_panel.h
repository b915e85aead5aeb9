#pragma once
#include "ui/binding/observable_behaviour.h"

class GameplayController;
class PlayerController;
class Shakeable;
struct Sprite;

// What the duel's interface shows of one side. It shakes under every hit.
class PlayerPanel : public ObservableBehaviour {
public:
    const std::string& Name() const { return _name; }
    const Sprite* Avatar() const { return _avatar; }
    int Health() const { return _health; }
    float HealthShare() const { return _healthShare; }  // of the bar
    float LossShare() const { return _lossShare; }      // the loss behind it, which follows slowly
    int Balls() const { return _balls; }                // of the next volley
    bool HasTurn() const { return _hasTurn; }

    void Awake() override;
    void Update() override;

private:
    bool _isLocalPlayer = false;  // or the opponent
    Ref<PlayerController> _player;

    std::string _name;
    const Sprite* _avatar = nullptr;
    int _health = 0, _balls = 0;
    float _healthShare = 1, _lossShare = 1;
    bool _hasTurn = false;

    void OnGameStarted(GameplayController* controller);

    BOOST_DESCRIBE_CLASS(PlayerPanel, (ObservableBehaviour),
                         (Name, Avatar, Health, HealthShare, LossShare, Balls, HasTurn), (), (_isLocalPlayer))
};
