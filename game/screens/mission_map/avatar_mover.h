#pragma once
#include "engine/motion/curve.h"
#include "ui/widgets/glow_avatar_synchronizer.h"

class Image;
class RectTransform;
class UserProfile;

// The player's face over the level that he plays next. Places are those of the level buttons.
class AvatarMover : public FloatingAvatar {
public:
    bool IsShown() const;
    void ShowAvatarAt(Vector2 place);  // and lets it float there; nothing while it is shown
    void HideAvatar();
    Routine MoveAvatar(Vector2 from, Vector2 to);  // whoever cuts it short hides it

private:
    Ref<RectTransform> _marker;
    Ref<Image> _image;
    Ref<UserProfile> _userProfile;
    Curve _horizontalMove_X, _horizontalMove_Y, _verticalMove_Y, _floatingCurve;
    float _transitionTime = 0.7f, _floatingLoopTime = 1.6f;      // seconds
    float _maxParabolicalHeight = 110, _maxFloatingHeight = 22;  // canvas units
    RoutineHandle _floating;

    Routine Float(Vector2 place);

    BOOST_DESCRIBE_CLASS(AvatarMover, (FloatingAvatar), (), (),
                         (_marker, _image, _userProfile, _horizontalMove_X, _horizontalMove_Y,
                          _verticalMove_Y, _floatingCurve, _transitionTime, _floatingLoopTime,
                          _maxParabolicalHeight, _maxFloatingHeight))
};
