/*
 * Moves the player's face over the map by two routines, each of which sets the marker's place once
 * a frame. Floating is endless and kept in a handle; a move stops it, travels, and starts it anew
 * at the goal. Showing a marker that is already shown does nothing, or two floats would run at
 * once.
 */
#include "screens/mission_map/avatar_mover.h"
#include "base/register.h"
#include "engine/app/time.h"
#include "engine/objects/object.h"
#include "engine/ui/image.h"
#include "engine/ui/rect_transform.h"
#include "profile/user_profile.h"
#include "screens/mission/mission_views.h"

bool AvatarMover::IsShown() const { return _marker->object->IsActiveSelf(); }

void AvatarMover::ShowAvatarAt(Vector2 place) {
    if (IsShown()) return;
    _image->sprite = MissionViews::FaceOf(*_userProfile);
    _marker->object->SetActive(true);
    _floating = StartRoutine(Float(place));
}

void AvatarMover::HideAvatar() {
    // A running move isn't held by this handle. Its caller has to stop it as well, or it would
    // start the floating again.
    _floating.Stop();
    _marker->object->SetActive(false);
}

Routine AvatarMover::Float(Vector2 place) {
    for (;; FloatingLoopEnded()) {
        for (float time = 0; time <= _floatingLoopTime; time += Time::Delta()) {
            const float height = _maxFloatingHeight * _floatingCurve.At(time / _floatingLoopTime);
            _marker->SetAnchoredPosition(place + Vector2{0, height});
            co_await NextFrame{};
        }
    }
}

// It hops along a row, and climbs to the next.
Routine AvatarMover::MoveAvatar(Vector2 from, Vector2 to) {
    _floating.Stop();
    for (float time = 0; time < _transitionTime; time += Time::Delta()) {
        const float share = time / _transitionTime;
        const Vector2 hop{(to.x - from.x) * _horizontalMove_X.At(share),
                          _maxParabolicalHeight * _horizontalMove_Y.At(share)};
        const Vector2 climb{0, (to.y - from.y) * _verticalMove_Y.At(share)};
        // The exact comparison of y works because levels of one row get their height from the same
        // sum.
        _marker->SetAnchoredPosition(from + (from.y == to.y ? hop : climb));
        co_await NextFrame{};
    }
    _floating = StartRoutine(Float(to));
}

REGISTER(AvatarMover);
