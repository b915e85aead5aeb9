/*
 * Runs the attempts at a mission, from loading the level to quitting. Start loads the level and
 * calls StartGame, which wipes the last attempt and then either begins at once or offers boosters;
 * in that case FireBoosters begins the first turn. Score and stars pass through SetScore and
 * SetRank, so listeners hear of real changes only. Skills are made on demand by GetSkillPVE and
 * live until the attempt ends. UseLifeSaver continues a failed mission by pushing the enemy back
 * and returning to the shooting state.
 */
#include "pve/gameplay_controller_pve.h"
#include <algorithm>
#include "base/register.h"
#include "config/init_data.h"
#include "match/aiming/auto_test_data.h"
#include "match/aiming/shoot_handler.h"
#include "match/board/grid_controller.h"
#include "match/level_data.h"
#include "match/match_mode.h"
#include "match/objects/brick.h"
#include "match/player_controller.h"
#include "match/states/move_objects_pve.h"
#include "profile/items/base_item_set.h"
#include "profile/user_profile.h"
#include "pve/mission_books.h"
#include "pve/mission_player_panel.h"
#include "pve/mission_popups.h"
#include "pve/pve_data.h"
#include "pve/shoot_pve.h"
#include "skills/skill_factory.h"
#include "ui/framework/ui_popup.h"

namespace {
constexpr Vector3 launchPoint{0, -7.2f, 0};
}

std::string GameplayControllerPVE::GameId() const {
    UserProfile* profile = UserProfile::Current();
    // An attempt begun one second after the epoch by player "abc" gets "abc_1000". Without a
    // profile the id starts with the underscore.
    TimeSpan sinceEpoch = _startTime - DateTime::UnixEpoch();
    return Concat(profile ? profile->PlayFabId : "", "_", int64_t(sinceEpoch.TotalMilliseconds()));
}

void GameplayControllerPVE::Start() {
    GameplayController::Start();
    if (!LevelData::current)
        LevelData::current = LevelData::Load("Level1");  // the scene was started by itself
    if (!LevelData::current) return;
    LevelData& level = *LevelData::current;
    // Must come before onLevelLoaded, so that its listeners find the first threshold already
    // worked out.
    level.ComputeFirstRank();
    LogInfo("SCORE FOR FIRST RANK: ", level.ScorePerRank[0]);
    onLevelLoaded(level);
    // The panel may appear late or not at all; until then GetAvatarPosition gives the zero vector.
    MissionPlayerPanel::onPanelInitialized.Add(
        this, [this](MissionPlayerPanel* panel) { _localPlayerPanel = panel; });
    StartGame(MatchMode::inTestMode);
}

void GameplayControllerPVE::OnDestroy() {
    Skills.clear();
    Boosters.clear();
}

void GameplayControllerPVE::StartGame(bool immediateStart) {
    // Has to come before the base start: run after it, it would end the states of the new attempt.
    EndAttempt();
    AmountOfExtraContinueUsed = 0;
    LocalPlayerWon = false;
    spentBoosters.clear();
    SetScoreAndRank(0, 0);
    GameplayController::StartGame(immediateStart);
    immediateStart ? onBegun(*this, {}) : OfferBoosters();
}

// Nothing of it may reach into the next one.
void GameplayControllerPVE::EndAttempt() {
    EndAllStates();
    // A revive's DelayState may still be waiting; left running, it would push the next attempt
    // into the shooting state.
    StopRoutines();
    if (GameplayStateShootPVE* shooting = Shooting()) shooting->ForgetAttempt();
    Skills.clear();
    Boosters.clear();
    ClearToBeDestroyed();
    ::SkillStepBack::Used = false;
}

void GameplayControllerPVE::QuitToMainMenu() {
    // Neither EndGame nor MissionBooks::OnEnded is called from here, so a mission quit midway
    // keeps its note of a life in use.
    EndAttempt();
    GameplayController::QuitToMainMenu();
}

void GameplayControllerPVE::Initialize() {
    PlayerController* player = CreatePlayer(PlayerType::Bottom);
    _startingPlayer = _currentPlayer = _localPlayerController = player;
    player->SetIsLocal(true);
    player->IsControlledByAI = AutoTestData::Active();

    // A test run has the same ball as the player will: how often it may bounce decides many a level.
    UserProfile* profile = MatchMode::inTestMode ? nullptr : UserProfile::Current();
    PlayerProps props = profile ? PlayerProps(*profile) : PlayerProps();
    // Overrides the ball of the profile too, so that both kinds of run play with the default one.
    props.BallId = _initData->GameConfigs.DefaultBallId;
    player->SetPlayerProps(props);
    // Needs a loaded level; Start does not get as far as StartGame without one.
    player->shootHandler->SetAmmos(LevelData::current->BallsWithBonus());
    player->SetStartingBallPosition(launchPoint);
    // Counts shots until the most stars are reached. The shot that earns the last star still
    // counts, as the rank is lower when it is made.
    player->shootHandler->onMadeShoot.Add(this, [this](float, PlayerType) {
        if (_rank < ::Campaign::mostStars) ++_localPlayerController->ShotsToMax;
    });

    InitializePVESkills();
}

void GameplayControllerPVE::InitializePVESkills() {
    // Called for its effect: each record gets its object in Skills or Boosters. Ids that are
    // already there are not made twice.
    for (const SkillDataPVE& record : _initData->SkillsPVE.SkillsPVE) GetSkillPVE(record.Id);
}

Skill::Factory<SkillDataPVE> GameplayControllerPVE::SkillFactory() const {
    return Skill::Factory<SkillDataPVE>(_initData->SkillsPVE.SkillsPVE);
}

SkillPVE* GameplayControllerPVE::GetSkillPVE(const std::string& skillId) {
    if (!_gameStarted) {
        LogError("Cant get skill for some reason.");
        return nullptr;
    }
    // One object per id and attempt. The lists own it, so the returned pointer holds until
    // EndAttempt or OnDestroy clears them; growth of a list moves the owning pointers, not the
    // skills.
    for (auto* list : {&Skills, &Boosters})
        for (const auto& skill : *list)
            if (skill->Id() == skillId) return skill.get();
    auto skill = SkillFactory().GetSkill(skillId, this, 0);
    if (!skill) {
        LogError("Cant generate skill for some reason.");
        return nullptr;
    }
    return (skill->IsBooster() ? Boosters : Skills).emplace_back(std::move(skill)).get();
}

void GameplayControllerPVE::OfferBoosters() {
    // Without the popup nobody would call FireBoosters, and the first turn would not begin.
    if (!UIPopupGroup::IsPopupAvailable(TypeOf<UIBoosterSelectionPopupDM>())) return FireBoosters({});
    auto offer = std::make_shared<UIBoosterSelectionPopupDM>();
    for (BoosterItem* booster : _baseItemSet->Boosters) offer->Boosters.push_back(Shared(booster));
    offer->Level = _pveData->SelectedLevel;
    offer->Stars = _pveData->StarsEarned(offer->Level);
    offer->GameplayControllerReference = this;
    offer->isAwaited = true;
    UIPopupGroup::Open(offer);
}

void GameplayControllerPVE::FireBoosters(const std::vector<std::string>& boosterIds) {
    GoToState(0);
    std::vector<Ref<SkillPVE>> fired;
    for (const std::string& id : boosterIds) {
        auto* item = _baseItemSet->GetItemById<BoosterItem>(id, ItemClass::Booster);
        SkillPVE* booster = item && item->CanBeUsed(1) ? GetSkillPVE(id) : nullptr;
        // Stops at the first booster that cannot be used: of a, b, c with b not usable, only a is
        // fired. The item is spent below, once its skill is known to exist.
        if (!booster) break;
        MissionBooks::UsePowerUp(id);
        spentBoosters.push_back(id);
        fired.push_back(booster);
    }
    // Raised with an empty list too, and before the boosters act, so listeners know of them in
    // time.
    onBegun(*this, fired);
    if (!fired.empty()) Shooting()->UseBoosters(fired);
}

GameplayStateShootPVE* GameplayControllerPVE::Shooting() const { return GetState<GameplayStateShootPVE>(); }

void GameplayControllerPVE::LoadSnapshot() { Shooting()->LoadSnapshot(); }

float GameplayControllerPVE::SkillStepBack() {
    return GetState<GameplayStateMoveObjectsPVE>()->SkillStepBack();
}

Vector3 GameplayControllerPVE::GetAvatarPosition() const {
    return _localPlayerPanel ? _localPlayerPanel->CenterPosition() : Vector3{};
}

bool GameplayControllerPVE::AllWavesSpawned() const {
    // With 10 waves this holds from _currentWave 10 on. Without a level it is false, so IsCleared
    // cannot report a win.
    return LevelData::current && _currentWave >= int(LevelData::current->Waves.size());
}

bool GameplayControllerPVE::IsCleared() const {
    return AllWavesSpawned() && _grid->GetObjectsOfType<Brick>(PlayerType::Top).empty();
}

void GameplayControllerPVE::AddScore(int score) {
    SetScore(_score + score);
    const std::vector<int>& thresholds = LevelData::current->ScorePerRank;
    // Entry rank - 1 is the score that a rank needs. With 100, 250, 400, a jump from 0 to 260
    // raises rank 1 and then rank 2, each with its event. The rank never falls here, since the
    // loop starts above it.
    for (int rank = _rank + 1; rank <= std::min(int(thresholds.size()), ::Campaign::mostStars); ++rank)
        if (_score >= thresholds[size_t(rank - 1)]) SetRank(rank);
}

void GameplayControllerPVE::SetScoreAndRank(int score, int rank) {
    SetRank(rank);
    SetScore(score);
}

void GameplayControllerPVE::SetScore(int score) {
    // The new value is in place before the event, so a listener that asks Score() gets it. Setting
    // the same score again is silent.
    if (std::exchange(_score, score) != score) onScoreChanged(score);
}

void GameplayControllerPVE::SetRank(int rank) {
    if (std::exchange(_rank, rank) != rank) onRankChanged(rank);
}

// The player shoots again at once: no wave comes, and no turn is counted.
void GameplayControllerPVE::UseLifeSaver() {
    const int rows = _initData->GameConfigs.AdditionalShotsAfterRevive;
    float turnDelay = 0;
    for (ArenaObject* enemy : _grid->GetObjects(PlayerType::Top)) {
        if (!enemy->CanMove()) continue;
        // With 3 rows, an enemy at Y 7 goes to Y 4. It stays where it is if that cell is off the
        // grid or taken, except by a defense brick, with which it changes places. An enemy in the
        // way blocks unless it was moved earlier in this loop.
        GridCell* target = _grid->GetCell(enemy->Cell()->X(), enemy->Cell()->Y() - rows);
        if (!target || (target->Taken() && target->ArenaObject()->objectType() != ObjectType::DefenseBrick))
            continue;
        enemy->Cell()->Swap(target);
        enemy->AnimateMovement(_grid->GetWorldPosition(target), _movementAnimationTime, {}, turnDelay);
        // Only those that move add to the delay: with 0.035 they start at 0, 0.035, 0.07 and so
        // on.
        turnDelay += _delayPerObject;
    }
    OnUseLifeSaver();
    UIPopupGroup::CloseAll();
    // Run as a routine so that EndAttempt can still stop it. After four moved objects the wait is
    // 0.14 seconds.
    StartRoutine(DelayState<GameplayStateShootPVE>(turnDelay));
}

REGISTER(GameplayControllerPVE);
