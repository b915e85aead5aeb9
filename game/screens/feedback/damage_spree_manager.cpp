#include "screens/feedback/damage_spree_manager.h"
#include <algorithm>
#include "base/format.h"
#include "base/register.h"
#include "match/balls/ball.h"
#include "match/balls/balls_container.h"
#include "match/gameplay_controller.h"
#include "match/objects/bonuses.h"
#include "match/objects/brick.h"
#include "match/player_controller.h"
#include "match/states/change_player.h"
#include "pve/gameplay_controller_pve.h"
#include "pvp/gameplay_controller_pvp.h"
#include "skills/missions/power_ups.h"
#include "ui/localization/gui_text.h"

namespace {
constexpr float afterglow = 3;  // seconds after which the counter is gone when the turn is over
constexpr float growTime = 0.5f;
constexpr Vector3 struckScale{0.5f, 0.5f, 1};  // of the counter, at every hit
}  // namespace

void DamageSpreeManager::Awake() {
    using enum SpreeEventType;
    GameplayController::onGameStarted.Add(this, [this](GameplayController* match) { BeginTurn(match, 0); });
    GameplayController::onGameRestart.Add(this, [this] { _counters.clear(); });
    GameplayController::onTurnChanged.Add(this,
                                          [this](GameplayController* match) { BeginTurn(match, afterglow); });
    // To the match, all turns of the tutorial's script are one.
    GameplayStateChangePlayer::OnPlayerChanged.Add(this, [this](GameplayController* match) {
        if (GameplayController::Tutorial()) BeginTurn(match, afterglow);
    });
    // Its place belongs to the opponent's portrait, which jumps there if he has won.
    GameplayControllerPVP::OnEndGameRequestCall.Add(this,
                                                    [this](GameplayController*) { FadeScore(growTime); });
    // A new shot, in the same turn.
    GameplayControllerPVE::OnUseLifeSaver.Add(this, [this] { ClearAllFloats(0); });
    Brick::onAnyVisualDamaged.Add(this, &DamageSpreeManager::OnBrickDamaged);
    Brick::onBrickDestroyed.Add(this, &DamageSpreeManager::OnBrickDestroyed);
    HealBonus::OnHealBonusCollected.Add(
        this, [this](HealBonus*, Ball* ball) { OnCollected(HealBonusCollected, ball); });
    PlusBonus::OnPlusBonusCollected.Add(this,
                                        [this](PlusBonus*, Ball* ball) { OnCollected(BallCollected, ball); });
    SkillPVE::OnSkillUsed.Add(this, [this](SkillPVE* skill) {
        LogInfo("OnSkillUsed - ", skill->Id());
        if (dynamic_cast<SkillRevertMove*>(skill)) ClearAllFloats(0);
    });
}

void DamageSpreeManager::BeginTurn(GameplayController* controller, float fadeTime) {
    ClearAllFloats(fadeTime);
    _playerController = controller->CurrentPlayer();
    _isMission = controller->IsMission();
}

bool DamageSpreeManager::Counts(const Brick* brick) const {
    return _playerController && _playerController->HasTurn() && brick->Owner() != _playerController->Type;
}

void DamageSpreeManager::OnBrickDamaged(Brick* brick, Ball*, int, int lostLife) {
    if (lostLife <= 0 || !Counts(brick)) return;
    int after = _counters[SpreeEventType::Damage] += lostLife;
    UpdateScore(after - lostLife, after);
    // A mission waits for the shot as long as the player likes, so a power-up's damage can't wait for it.
    if (_isMission && !_playerController->ballsContainer->childCount()) FadeScore(afterglow);
}

void DamageSpreeManager::OnBrickDestroyed(Brick* brick) {
    if (!Counts(brick)) return;
    switch (brick->objectType()) {
        case ObjectType::ShootingBrick: return IncrementCounterAndSpawnFloat(SpreeEventType::CannonDestroyed);
        case ObjectType::KnightBrick: return IncrementCounterAndSpawnFloat(SpreeEventType::KnightDestroyed);
        default: return IncrementCounterAndSpawnFloat(SpreeEventType::BrickDestroyed);
    }
}

void DamageSpreeManager::OnCollected(SpreeEventType type, Ball* ball) {
    if (ball->player == _playerController) IncrementCounterAndSpawnFloat(type);
}

void DamageSpreeManager::IncrementCounterAndSpawnFloat(SpreeEventType type) {
    int count = ++_counters[type];
    auto entry = std::ranges::find(_texts, type, &SpreeText::Type);
    if (entry != _texts.end()) SpawnFloat(*entry, count);
}

// A jump over two thresholds earns only the lower word.
void DamageSpreeManager::UpdateScore(int before, int after) {
    auto next =
        std::ranges::find_if(_texts, [before](const SpreeText& entry) { return entry.Value > before; });
    if (next != _texts.end() && after >= next->Value) SpawnFloat(*next, 0);

    _clearScoreAnim.Cancel();
    _lastScoreAnim.Cancel();
    _dmgCounter->SetAlpha(1);
    _dmgCounter->SetText(GuiText("GAMEPLAY_HITCOUNTER_DEFAULT_DAMAGE", after));
    float scale = Lerp(1.0f, _dmgScaleOn100, std::min(float(after) / 100, 1.0f));
    _dmgCounter->object->SetLocalScale(struckScale);
    _lastScoreAnim = ScaleTo(_dmgCounter->object, {scale, scale, 1}, growTime).WithEase(_dmgEase);
}

// Words for damage stack up; that of an event replaces the last one of its kind.
void DamageSpreeManager::SpawnFloat(const SpreeText& entry, int count) {
    if (entry.Type != SpreeEventType::Damage)
        for (DamageSpreeFloatText* shown : _floats)
            if (shown && shown->Type() == entry.Type) shown->FadeOutAndDestroy(_stackFadeTime);

    Object* word = _floatTemplate->Copy(_floatsContainer);
    word->SetLocalPosition(_floatsSpawnpoint->LocalPosition());
    word->SetLocalScale(_floatsSpawnpoint->LocalScale());
    _floats.insert(_floats.begin(), word->Get<DamageSpreeFloatText>());
    _floats.front()->Init(entry, _inactiveTime, count);
    UpdatePositionsAndAlpha();
}

// Each word pushes the next one down, as far as the first gap.
void DamageSpreeManager::UpdatePositionsAndAlpha() {
    size_t slots = std::min(_alpha.size(), _floatsPositions.size());
    for (size_t i = 0; i < std::min(_floats.size(), slots); ++i) {
        if (!_floats[i] || _floats[i]->IsDestroyed()) {
            _floats.erase(_floats.begin() + long(i));
            break;
        }
        _floats[i]->MoveTo(_floatsPositions[i], _alpha[i], i + 1 == slots, _floatEase);
    }
    if (_floats.size() > slots) _floats.resize(slots);
}

void DamageSpreeManager::ClearAllFloats(float counterFadeTime) {
    for (DamageSpreeFloatText* shown : std::exchange(_floats, {}))
        if (shown) shown->FadeOutAndDestroy(_stackFadeTime);
    _counters.clear();
    FadeScore(counterFadeTime);
}

// It stays whole for most of that time.
void DamageSpreeManager::FadeScore(float time) {
    _clearScoreAnim.Cancel();
    _clearScoreAnim = AlphaTo(_dmgCounter, 0, time).WithEase(Ease::InQuart);
}

REGISTER(DamageSpreeManager);
