#pragma once
#include <map>
#include "base/math/vector.h"
#include "engine/objects/behaviour.h"
#include "platform/analytics_service.h"

class ArenaObject;
class Ball;
class Brick;
class GameplayController;
class GameplayControllerPVE;

// What happened to one brick in one wave.
struct HeatmapBrickHitCache {
    Vector3 brickPosition;  // where the level has it, before any wave moved it down
    double firstHitTime = 0;
    int lostLife = 0, life = 0;
};

// Records where things are hit in missions, and how far into their wave. It begins when the player is logged
// in and the tester check is done.
class HeatmapModule : public Behaviour {
public:
    void Start() override { StartRoutine(Begin()); }
    void SetBattleId(const std::string& battleId) { _battleId = battleId; }

private:
    std::string _userId, _appVersion, _battleId;
    int _isTester = 0;
    std::map<int, HeatmapBrickHitCache> _cache;  // by the brick's id
    Ref<GameplayControllerPVE> _lastController;
    double _lastWaveStartTime = 0;

    Routine Begin();
    void OnGameStarted(GameplayController* controller);
    void OnHitByBall(ArenaObject* hit, Ball* ball);
    void OnAnyDamaged(Brick* brick, Ball* ball, int life, int lostLife);
    void OnGameEnded(GameplayController* controller);
    void Flush(int waveOffset);
    void SendObjectHit(const HeatmapBrickHitCache& hit, int wave, int levelId);
    void Send(const char* name, const HeatmapBrickHitCache& hit, int wave, int levelId,
              const AnalyticsService::Parameters& more);

    BOOST_DESCRIBE_CLASS(HeatmapModule, (Behaviour), (), (), ())
};
