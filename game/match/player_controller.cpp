/*
 * Keeps one side's state in a match: score, health, energy, skill and shot counts, and steers its
 * ball, pointer and handlers. Awake finds the parts, SetController must come before
 * SetPlayerProps, and then OnTurnStart and OnTurnEnd frame each turn. Changes of score, health and
 * damage go out as events, so that displays need not ask for them. Model and SetModel turn the
 * side into a snapshot and back.
 */
#include "match/player_controller.h"
#include "base/register.h"
#include "config/arena_set.h"
#include "core/extensions/utils.h"
#include "engine/draw/sprite_renderer.h"
#include "engine/motion/tween.h"
#include "engine/objects/object.h"
#include "match/aiming/ai.h"
#include "match/aiming/aiming_guide.h"
#include "match/aiming/drag_handler.h"
#include "match/aiming/pointer.h"
#include "match/aiming/shoot_handler.h"
#include "match/balls/balls_container.h"
#include "match/balls/main_ball.h"
#include "match/board/bounds.h"
#include "match/board/grid_controller.h"
#include "match/gameplay_controller.h"
#include "match/match_mode.h"
#include "match/player_info.h"
#include "match/player_model.h"
#include "match/show/available_balls_text.h"
#include "match/skill.h"
#include "profile/items/base_item_set.h"
#include "profile/tutorial_controller.h"
#include "ui/localization/localization_service.h"

namespace {
constexpr float speechTime = 5;  // seconds that a player's message is shown
}

PlayerController::PlayerController() = default;
PlayerController::~PlayerController() = default;

void PlayerController::Awake() {
    auto find = [this](auto& part) {
        using Part = std::remove_pointer_t<decltype(part.Get())>;
        // A part that is already set is kept; only an empty one is looked up among the children.
        if (!part) part = FindInChildren<Part>(true);
    };
    find(availableBallsText);
    find(mainBall);
    find(pointer);
    find(ballsContainer);
    find(shootHandler);
    find(dragHandler);
    // Not in Start: a match can end in the frame in which it began.
    Info = std::make_shared<PlayerInfo>();
    Info->SetType(Type);
}

void PlayerController::Start() {
    autoShooter = std::make_unique<AI>(this);
    GameBounds* bounds = GameBounds::instance;
    GameBound* edge = Type == PlayerType::Bottom ? bounds->bottomBound : bounds->uppderBound;
    // Null if the bound on this side is of another kind.
    returnBound = dynamic_cast<ReturnBound*>(edge);
}

// At once, and not with the end of the frame: a rematch clears the board next.
void PlayerController::OnDestroy() { _currentSkill.reset(); }

void PlayerController::SetController(GameplayController* controller) { _controller = controller; }

void PlayerController::SetScore(int score) {
    // Raised while _score still holds the old value, so listeners get both the old and the new
    // one.
    onBeforeScoreValueChange(this, _score, score);
    _score = score;
    Info->SetScore(score);
}

void PlayerController::SetDamageDone(int damage) {
    _damageDone = damage;
    onDamageDoneChanged(this, damage);
}

void PlayerController::SetIsAlerted(bool alerted) {
    // Setting the same state again raises no event.
    if (_isAlerted == alerted) return;
    _isAlerted = alerted;
    onIsAlerted(this, alerted);
}

void PlayerController::SetPlayerProps(const struct PlayerProps& props) {
    _playerProps = props;
    // The item stays null for an empty id as well as for one that the set does not know; both show
    // the default ball.
    BallItem* item = props.BallId.empty() ? nullptr : _controller->BaseItemSet()->GetBallItem(props.BallId);
    if (item)
        mainBall->SetBall(item, props.BallCount);
    else
        mainBall->SetDefaultBall();
    // An unknown ball looks like the default one, but its side has as many as it brought.
    if (!props.BallId.empty()) shootHandler->SetAmmos(props.BallCount);

    // Without an item, the guide gets 1 for both radius and length.
    float radius = item ? item->Size() : 1;
    float lengthAfterBreak = item ? item->BallStat().GuidelineLength : 1;
    pointer->AimingGuide()->Initialize(radius, lengthAfterBreak, _controller, this);
    // The health at the start is also the ceiling for Heal.
    _health = _maxHealth = props.Health;
    _currentSkill = _controller->CreateAvatarSkill(props);
}

PlayerModel PlayerController::Model() const {
    PlayerModel model;
    model.Score = _score;
    model.Board = PlayerBoard(*_controller->Grid(), Type);
    model.BallPosition = Utils::SerializeVector3(pointer->object->Position());
    model.BallCount = shootHandler->Ammos();
    model.Energy = _energy;
    model.Health = _health;
    return model;
}

bool PlayerController::SetModel(const PlayerModel& model) {
    // Checked before anything is changed, so a refused snapshot leaves this side as it was.
    if (std::string fault = model.Fault(*this); !fault.empty()) {
        LogWarning("A snapshot of the other player was refused: ", fault);
        return false;
    }
    SetScore(model.Score);
    _controller->Grid()->CreateObjects(model.Board.objects, Type);
    pointer->MovePointerToPosition(Utils::DeSerializeVector3(model.BallPosition));
    shootHandler->SetAmmos(model.BallCount);
    // Stops shooting routines that were begun under the state now replaced.
    shootHandler->StopRoutines();
    _energy = model.Energy;
    _health = model.Health;
    // Only this event is raised, and not onAnyHealthValueChanged, which DealDamage raises as well.
    onHealthValueChanged(this, _health);
    return true;
}

int PlayerController::RemainingBalls() const { return shootHandler->GetCurrentShootAmmo(); }

// Offline, the side that is not local has no person behind it.
bool PlayerController::ControlledByBot() const { return !MatchMode::isOnline && !_isLocal; }

void PlayerController::IncreaseShotCount() { ++TotalShots; }

void PlayerController::AddBall() {
    ++Info->PlusesCollected;
    ++_plusBonusCollected;
    shootHandler->SetAmmos(shootHandler->Ammos() + 1);
    onBallCollected(this, _plusBonusCollected);
}

void PlayerController::RemoveBall() {
    // The last ball cannot be taken: 2 become 1, and 1 stays 1.
    if (shootHandler->Ammos() < 2) return;
    shootHandler->SetAmmos(shootHandler->Ammos() - 1);
    onRemoveBall(this, -1);
}

// Opens shooting for this side and clears what was counted in its last turn. A forced angle takes
// one of two ways: for a person it is left with the shoot handler, and for a bot a routine aims
// and shoots by itself. The first parameter is not used.
void PlayerController::OnTurnStart(bool, std::optional<float> forcedShootAngle) {
    _hasShotLastTurn = false;
    _plusBonusCollected = 0;
    EnableShooting();
    if (_isLocal) dragHandler->Recorder().StartRecording();

    bool isPerson = _isLocal || MatchMode::isOnline;
    if (forcedShootAngle && isPerson) shootHandler->ForcedShootAngle = forcedShootAngle;
    // The handle is kept so that OnTurnEnd can stop the shot if the turn is over first.
    if (forcedShootAngle && !isPerson)
        _forcedShot = StartRoutine(dragHandler->AimAndShoot(*forcedShootAngle));

    if (!GameplayController::Tutorial() || !isPerson) return;
    using Step = TutorialController::NewStep;
    constexpr Step steps[] = {Step::player_turn_5, Step::player_turn_6, Step::player_turn_7,
                              Step::player_turn_8, Step::player_turn_9, Step::player_turn_10,
                              Step::player_turn_11};
    // Turn 5 takes steps[0] and turn 11 steps[6]; the bounds keep the index within the seven
    // entries. As the return above skips the count, _turns grows only in a tutorial and only for a
    // person.
    if (_turns >= 5 && _turns <= 11) TutorialController::CompleteTutorialStep(steps[_turns - 5]);
    ++_turns;
}

void PlayerController::EnableShooting() {
    shootHandler->SetStatus(ShootState::CanShoot);
    _hasTurn = true;
    // The other side may shoot by its status too, but its handler is not switched on here.
    if (_isLocal) shootHandler->SetEnabled(true);
}

void PlayerController::OnTurnEnd() {
    // The forced shot and the shooting routines stop before the balls are reset, so that neither
    // can launch another ball afterwards.
    _forcedShot.Stop();
    shootHandler->StopRoutines();
    ballsContainer->Reset(true);
    _shieldActivated = false;
    mainBall->Show();
    _hasTurn = false;
    DisableShooting();
}

void PlayerController::DisableShooting() {
    dragHandler->StopDrag();
    shootHandler->SetEnabled(false);
    pointer->HideAimingGuide();
}

// Health, energy and skill are not touched here; SetPlayerProps sets health and skill anew.
void PlayerController::Reset() {
    SetScore(0);
    shootHandler->Reset();
    dragHandler->Reset();
    ballsContainer->Reset(false);
    pointer->Reset();
    mainBall->Reset();
    _hasShotLastTurn = false;
    PowerUpUsedId.clear();
    PowerUpUsedCount = 0;
}

void PlayerController::RotateTexts() {
    availableBallsText->object->SetLocalAngle(180);
    // Flipping on both axes looks the same as half a turn, so the pictures match the text without
    // turning their objects.
    for (SpriteRenderer* picture : mainBall->FindAllInChildren<SpriteRenderer>(true))
        picture->flipX = picture->flipY = true;
}

void PlayerController::ActivateShield() {
    _shieldActivated = true;
    GameBounds::instance->ActivateShieldForPlayer(Type);
}

// Takes health and answers how much was really lost, which can be less than the damage: with 3
// health, a damage of 5 gives 3. The count for the source grows by the same 3. With invokeEvent
// false the caller has to call InvokeHealthChangedEvent itself, as the knight does when it lands.
int PlayerController::DealDamage(int damage, DamageSourceType source, bool invokeEvent) {
    // Once the match is decided, later hits change neither health nor counts.
    if (_controller->IsDecided()) return 0;
    int old = _health;
    _health = std::max(0, old - damage);
    // In the tutorial the local player keeps at least 1 health and so cannot lose by damage.
    if (GameplayController::Tutorial() && _isLocal) _health = std::max(1, _health);

    int lost = old - _health;
    switch (source) {
        case DamageSourceType::Bullet: DmgByBullet += lost; break;
        case DamageSourceType::Brick: DmgByBrick += lost; break;
        case DamageSourceType::Skill: DmgBySkill += lost; break;
        case DamageSourceType::Other: DmgByOther += lost; break;
    }
    if (invokeEvent) InvokeHealthChangedEvent(old);
    return lost;
}

// Expects _health to be changed already; the old value is passed in, because it is not stored.
void PlayerController::InvokeHealthChangedEvent(int oldHealth) {
    onHealthValueChanged(this, _health);
    onAnyHealthValueChanged(this, oldHealth, _health);
}

void PlayerController::Heal(int health) {
    // With 8 of 10 health, healing 5 gives 10.
    _health = std::min(_health + health, _maxHealth);
    onHealthValueChanged(this, _health);
}

// Needs a skill and enough damage done to pay for it. In sudden death the selected arena can
// forbid skills altogether; without a selected arena the usual condition decides.
bool PlayerController::CanUseSkill() const {
    if (_controller->CurrentGameMode() == GameplayController::GameMode::SuddenDeath) {
        ArenaPointer arena = _controller->ArenaSet()->SelectedArena();
        if (arena && arena->SuddenDeathDeactivateSkills()) return false;
    }
    return _currentSkill && _damageDone >= _currentSkill->DamageRequired();
}

void PlayerController::AddEnergy(int energy) {
    // Energy stops at the skill's requirement, and without a skill it does not change.
    if (_currentSkill) _energy = std::min(_energy + energy, _currentSkill->DamageRequired());
}

void PlayerController::SetStartingBallPosition(Vector3 position) {
    pointer->SetStartingPosition(position);
    mainBall->SetStartingPosition(position);
}

void PlayerController::ReceiveMessage(const std::string& message) {
    Info->SetEmotikon(LocalizationService::Instance()->Get(message));
    Info->SetShowEmoticon(true);
    // The callback holds its own reference to the info, so it does not have to reach it through
    // this controller.
    CallAfter(this, speechTime, [info = Info] { info->SetShowEmoticon(false); });
}

void PlayerController::SendPlayerMessage(const std::string& message) { onMessageSend(message); }

REGISTER(PlayerController);
