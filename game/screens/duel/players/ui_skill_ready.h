#pragma once
#include "engine/motion/curve.h"
#include "engine/objects/behaviour.h"

class Animator;
class ExplosionGlow;
class Image;
class PlayerController;
class RectTransform;

// Shows the learner his skill, large, and then flies to the button where he will find it.
class UISkillReady : public Behaviour {
public:
    void Awake() override;
    void Show(PlayerController* player);
    void HideInstant();

    // Its animation calls these.
    void ExplosionGlow();
    void Hide();

private:
    Ref<RectTransform> _root, _skillSocket;
    Ref<Image> _skillIcon;
    Ref<::ExplosionGlow> _explosionGlow;
    Curve _hideAnimationCurve;
    Ref<Animator> _animator;

    Routine FlyToSocket();

    BOOST_DESCRIBE_CLASS(UISkillReady, (Behaviour), (ExplosionGlow, Hide), (),
                         (_root, _skillSocket, _skillIcon, _explosionGlow, _hideAnimationCurve))
};
