#include "match/objects/half_brick.h"
#include "base/register.h"
#include "match/match_mode.h"

namespace {
constexpr Vector3 shadowOffset{0.1f, 0.1f};  // world units; its sprite's pivot lies as far off the middle
}

void HalfBrick::OnCreated() {
    Brick::OnCreated();
    SetRotation(Rotation() % 4);
    ApplyRotation(Rotation(), MatchMode::isRotated);
}

// The whole object turns, and its collider with it. The picture is another one for each quarter turn and
// view: mirrored and turned, it fits the shape and still has its light from above.
void HalfBrick::ApplyRotation(int quarterTurns, bool cameraRotated) {
    static constexpr int spritesOfTurnedView[] = {1, 0, 3, 2};
    float angle = 90.0f * float(quarterTurns);
    object->SetLocalAngle(angle);
    _shadow->SetAngle(angle);
    _shadow->SetLocalPosition(shadowOffset);
    _spriteRenderer->object->SetLocalAngle(object->Angle());
    _spriteRenderer->sprite = _sprites[cameraRotated ? spritesOfTurnedView[quarterTurns] : quarterTurns];
    _spriteRenderer->flipX = cameraRotated;
    _spriteRenderer->flipY = true;
    _lifeText->object->SetAngle(cameraRotated ? 180 : 0);
    _lifeText->object->SetLocalPosition(_lifeTextPositions[cameraRotated ? quarterTurns + 4 : quarterTurns]);
}

REGISTER(HalfBrick);
