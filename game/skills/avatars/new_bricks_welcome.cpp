/*
 * New bricks are created in drawn free cells during OnUse, so they exist in the match before the
 * effect starts. The effect hides them, brings in a train and throws nine parts at each brick's
 * place. Once the last parts have landed, the parts are switched off, the real bricks appear in
 * their stead and the train leaves.
 */
#include "skills/avatars/new_bricks_welcome.h"
#include "base/random.h"
#include "base/register.h"
#include "engine/draw/sprite_renderer.h"
#include "engine/motion/animator.h"
#include "engine/motion/tween.h"
#include "match/board/grid_controller.h"
#include "match/gameplay_controller.h"
#include "match/match_mode.h"
#include "match/objects/brick.h"
#include "skills/sound_cue.h"

namespace {
constexpr float arrivalTime = 2.5f, timePerPart = 0.2f, flightTime = 0.6f, departureTime = 1.5f;  // seconds
// World units.
constexpr float halfTrain = 3.5f, loadHeight = 0.15f;
constexpr int partsOfBrick = 9;
}  // namespace

void SkillNewBricksWelcome::OnUse() {
    const int height = Grid()->Height();
    // With a height of 12 the bounds are 1 and 5 for the top player, 7 and 10 for the bottom one.
    // The outermost rows 0 and 11 and the middle row 6 thus stay out of the draw.
    std::vector<GridCell*> cells = CurrentPlayerType() == PlayerType::Top
                                       ? Grid()->GetEmptyCells(1, height / 2 - 1)
                                       : Grid()->GetEmptyCells(height / 2 + 1, height - 2);
    bool isSuddenDeath = _gameplayController->CurrentGameMode() == GameplayController::GameMode::SuddenDeath;
    ObjectType type = isSuddenDeath ? ObjectType::TankBrick : ObjectType::Brick;
    EffectNewBricksWelcome::DataModel shown;
    // Ends early when the free cells run out, so fewer than `Value2` bricks may come.
    for (int i = 0; i < Value2() && !cells.empty(); ++i) {
        auto drawn = cells.begin() + long(DrawIndex(cells.size()));
        Brick* brick = CreateBrick(type, Value1(), Value1(), *drawn, CurrentPlayerType());
        shown.SpawnedBricks.push_back(Hold(brick));
        // A used cell leaves the list, so no two bricks are put into the same one.
        cells.erase(drawn);
    }
    Show(shown);
    PlaySound(SoundId::gameplay_skill_zorilde);
}

Routine EffectNewBricksWelcome::Animation() {
    const auto bricks = EffectModel<DataModel>().SpawnedBricks;
    // Without a free cell there was nothing to build, and no train comes.
    if (bricks.empty()) co_return;
    ShowOwnBricks();
    for (const HeldBrick& brick : bricks) brick.SetVisible(false);
    InitTrain();
    co_await Seconds{arrivalTime};

    std::vector<Object*> parts;
    // All bricks grow in step: part 0 of each, then part 1 of each 0.2 seconds later. The ninth
    // leaves after 1.6 seconds, and the wait below lets it land.
    for (int number = 0; number < partsOfBrick; ++number) {
        if (number > 0) co_await Seconds{timePerPart};
        for (const HeldBrick& brick : bricks) ThrowPart(brick.place, number, parts);
    }
    co_await Seconds{flightTime};

    for (Object* part : parts) part->SetActive(false);
    for (const HeldBrick& brick : bricks) {
        brick.SetVisible(true);
        Burst(_glow, brick.place);
    }
    _effectContainer->Get<Animator>()->SetFlag("enter", false);
    _effectContainer->Get<Animator>()->SetFlag("exit", true);
    co_await Seconds{departureTime};
}

// Blue is the colour of this device's player, who sits at the lower edge of the screen.
bool EffectNewBricksWelcome::IsBlue() const { return (Forward() > 0) != MatchMode::isRotated; }

// It is as long as the board is wide, so it stops in the middle, wherever the avatar is.
void EffectNewBricksWelcome::InitTrain() {
    _effectContainer->SetPosition({0, GetAvatarPosition().y + Forward() * TrainOffset});
    _effectContainer->Get<Animator>()->SetFlag("enter", true);
    _trainHead->sprite = IsBlue() ? _blueTrainHead : _redTrainHead;
    for (SpriteRenderer* wagon : _trainWagons) wagon->sprite = IsBlue() ? _blueTrainWagon : _redTrainWagon;
}

// A brick is built from its far side, and what stands lower on the screen is in front.
void EffectNewBricksWelcome::ThrowPart(Vector3 place, int number, std::vector<Object*>& parts) {
    // Slots count row by row, three to a row: slot / 3 picks the y offset and slot % 3 the x
    // offset. Blue's first part is slot 0 at (-0.36, 0.44), red's is slot 8 at (0.36, -0.18).
    const int slot = IsBlue() ? number : partsOfBrick - 1 - number;
    const Matrix& train = _effectContainer->ToWorld();
    Object* part = Spawn(_blockPart, train.Point({SharedRandom::Range(-halfTrain, halfTrain), loadHeight}));
    auto* picture = part->Get<SpriteRenderer>();
    picture->order += slot / 3;
    picture->SetColor(IsBlue() ? _bluePlayerColor : _redPlayerColor);
    // Not awaited, so the parts of one round fly together.
    MoveTo(part,
           place + train.Direction(
                       {XAxisOffsetForBlueBlockParts[slot % 3], YAxisOffsetForBlueBlockPartsList[slot / 3]}),
           flightTime)
        .WithCurve(_animationCurve);
    parts.push_back(part);
}

REGISTER(EffectNewBricksWelcome);
