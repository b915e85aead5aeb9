/*
 * Dresses the ball at the launcher and keeps it beside the pointer. SetBall and SetDefaultBall
 * write look, size and life into the ball and hand the number of shots to the shoot handler.
 * Update takes the sideways position from the pointer and the rest from the stored original
 * position.
 */
#include "match/balls/main_ball.h"
#include "base/register.h"
#include "config/init_data.h"
#include "config/sprites_manager.h"
#include "engine/objects/object.h"
#include "engine/scenes/resources.h"
#include "match/aiming/pointer.h"
#include "match/aiming/shoot_handler.h"
#include "match/balls/ball.h"
#include "match/player_controller.h"
#include "profile/items/item_kinds.h"

namespace {
constexpr int defaultLife = 30;
}

void MainBall::Awake() {
    if (!_player) _player = FindInParents<PlayerController>();
    if (!_ball) _ball = FindInChildren<class Ball>(true);
    // The ball needs its player from here on, since hit handlers ask the ball for its owner.
    _ball->player = _player;
    _originalPosition = object->Position();
}

// It follows the launcher, but only sideways.
void MainBall::Update() {
    object->SetPosition({_player->pointer->object->Position().x, _originalPosition.y, _originalPosition.z});
}

void MainBall::SetBall(class BallItem* item, std::optional<int> ballCount) {
    _ballItem = item;
    _ball->SetBallSprite(item->Icon());
    _ball->SetSize(item->Size());
    _ball->Life = item->BounceCount();
    _ball->SetMaterial(SpritesManager::GetBallMaterial(item->BallStat().Id));
    _ball->LoadTrail(item->BallStat().Id);
    // A given count goes before the item's own initial count.
    _player->shootHandler->SetAmmos(ballCount.value_or(item->InitialCount()));
}

// Touches neither the stored item nor the trail; both stay as an earlier SetBall left them.
void MainBall::SetDefaultBall() {
    auto* initData = Resources::FindAsset<InitData>("InitData");
    // The conditional yields a temporary string, which this reference keeps alive to the end of
    // the method.
    const std::string& configured = initData ? initData->GameConfigs.DefaultBallId : std::string();
    _ball->SetBallSprite(
        SpritesManager::GetSprite(SpriteType::BallNonAtlassed, initData ? configured : "Ball_White"));
    _ball->SetMaterial(SpritesManager::GetBallMaterial(configured));
    _ball->SetSize(1);
    _ball->Life = defaultLife;
    _player->shootHandler->SetAmmos(1);
}

void MainBall::SetStartingPosition(Vector3 localPosition) {
    object->SetLocalPosition(localPosition);
    // Update writes the height and depth back from here; without this line it would undo the new
    // ones at its next run.
    _originalPosition = object->Position();
}

void MainBall::Show() { _ball->object->SetActive(true); }
void MainBall::Hide() { _ball->object->SetActive(false); }

REGISTER(MainBall);
