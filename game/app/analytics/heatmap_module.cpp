/*
 * Gathers the hits on bricks during a wave and sends them when it ends, for only then is its
 * length known and a hit's time can be told as a share of it. OnAnyDamaged fills the cache, and
 * Flush sends and empties it at the next wave or the end of the game. Hits on other objects are
 * sent at once.
 */
#include "app/analytics/heatmap_module.h"
#include <algorithm>
#include "base/register.h"
#include "config/build_info.h"
#include "engine/app/time.h"
#include "match/objects/brick.h"
#include "platform/analytics_file.h"
#include "profile/user_profile.h"
#include "pve/gameplay_controller_pve.h"
#include "pve/pve_data.h"
#include "services/analytics/analytics_manager.h"

namespace {
constexpr float rowHeight = 1.2f;         // units by which a wave moves the bricks
constexpr double lastMoment = 0.9999999;  // of a wave: 1 would be the next one's start

GameplayControllerPVE* AsMission(GameplayController* controller) {
    return dynamic_cast<GameplayControllerPVE*>(controller);
}
}  // namespace

Routine HeatmapModule::Begin() {
    // The id and the tester mark are copied just once, so they must be there first. Listening
    // starts after that, and no point goes out without them.
    co_await Until{[] { return UserProfile::Current() && AnalyticsManager::IsTesterWasSet; }};
    _userId = UserProfile::Current()->PlayFabId;
    _isTester = AnalyticsManager::IsTester;
    _appVersion = BuildInfo::Instance()->FullAnalyticsVersion();
    AnalyticsManager::onBattleStarted.Add(this, &HeatmapModule::SetBattleId);
    GameplayController::onGameStarted.Add(this, &HeatmapModule::OnGameStarted);
    ArenaObject::onHitAnyByBall.Add(this, &HeatmapModule::OnHitByBall);
    Brick::onAnyDamaged.Add(this, &HeatmapModule::OnAnyDamaged);
    GameplayController::onNextWaveStarted.Add(this, [this] { Flush(0); });
    GameplayController::onGameEnded.Add(this, &HeatmapModule::OnGameEnded);
    LogInfo("Initialized Heatmap");
}

// The mission before may have been left without its end.
void HeatmapModule::OnGameStarted(GameplayController*) {
    _cache.clear();
    _lastWaveStartTime = Time::Now();
}

void HeatmapModule::OnHitByBall(ArenaObject* hit, Ball*) {
    GameplayControllerPVE* mission = AsMission(hit->Controller());
    // Bricks are left to OnAnyDamaged, or they would be recorded twice.
    if (!mission || dynamic_cast<Brick*>(hit)) return;
    SendObjectHit({hit->object->Position(), Time::Now()}, mission->CurrentWave(),
                  mission->Campaign()->SelectedLevel);
}

void HeatmapModule::OnAnyDamaged(Brick* brick, Ball*, int life, int lostLife) {
    _lastController = AsMission(brick->Controller());
    if (!_lastController) return;
    // Undoes the descent: in wave 3 a brick has moved twice, so 2.4 units are added to its height.
    const Vector3 moved{0, float(_lastController->CurrentWave() - 1) * rowHeight, 0};
    const HeatmapBrickHitCache first{brick->object->Position() + moved, Time::Now()};
    // Only the first hit of a wave sets place and time. Later ones update the life left and add to
    // what was lost: hits of 2 and 3 on a brick with 10 lives give one point with lostLife 5 and
    // life 5.
    HeatmapBrickHitCache& hit = _cache.try_emplace(brick->ArenaObjectID(), first).first->second;
    hit.life = life;
    hit.lostLife += lostLife;
}

void HeatmapModule::OnGameEnded(GameplayController* controller) {
    _lastController = AsMission(controller);
    Flush(1);  // no next wave has been counted
}

void HeatmapModule::Flush(int waveOffset) {
    if (!_lastController) return;
    // When wave 3 starts it is already counted, so the hits belong to 3 - 1 = 2. At the end of a
    // game in wave 3 the offset 1 gives 3.
    const int wave = _lastController->CurrentWave() - 1 + waveOffset;
    const int level = _lastController->Campaign()->SelectedLevel;
    for (const auto& [id, hit] : _cache) {
        SendObjectHit(hit, wave, level);
        // A brick without life left gives a second point at the same place and time.
        if (hit.life == 0) Send("ObjectDestroy", hit, wave, level, {{"battleId", _battleId}});
    }
    _cache.clear();
    _lastWaveStartTime = Time::Now();
}

void HeatmapModule::SendObjectHit(const HeatmapBrickHitCache& hit, int wave, int levelId) {
    Send("ObjectHit", hit, wave, levelId, {{"lostLife", hit.lostLife}, {"life", hit.life}});
}

void HeatmapModule::Send(const char* name, const HeatmapBrickHitCache& hit, int wave, int levelId,
                         const AnalyticsService::Parameters& more) {
    // Levels are counted from 0 in the game and from 1 in the records.
    AnalyticsService::Parameters parameters{
        {"dbUserId", _userId}, {"isTester", _isTester}, {"level", levelId + 1}, {"appVersion", _appVersion}};
    parameters.insert(parameters.end(), more.begin(), more.end());
    const double duration = Time::Now() - _lastWaveStartTime;
    // In a wave 2 that lasts from second 10 to 30, a first hit at 15 gives 5 / 20 and is recorded
    // at 2.25. A wave without duration gives 0 instead of a division by zero.
    const double share = duration > 0 ? (hit.firstHitTime - _lastWaveStartTime) / duration : 0;
    AnalyticsFile::AddHeatmapPoint(name, hit.brickPosition, wave + std::clamp(share, 0.0, lastMoment),
                                   parameters);
}

REGISTER(HeatmapModule);
