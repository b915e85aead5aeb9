/*
 * Plays a move, a turn and a change of size side by side on a view's root, and keeps a record of
 * each run in one list that all assets share. PlayAnimation ends what the root was doing, sets the
 * starting pose, and queues the tweens with a last timer that calls Finish. StopAnimation cancels
 * all of these, puts the root at its end and calls Finish itself. Either way, the record stays
 * listed until its completion has returned.
 */
#include "ui/framework/ui_view_animation.h"
#include <algorithm>
#include "base/log.h"
#include "base/register.h"
#include "engine/motion/tween.h"
#include "engine/objects/object.h"
#include "engine/ui/rect_transform.h"
#include "engine/ui/tweens.h"
#include "ui/framework/ui_scene_controller.h"

struct UIViewAnimation::AnimationData {
    Ref<RectTransform> root;
    std::function<void()> onComplete;
    std::vector<Tween> tweens;
    std::vector<std::function<void()>> ends;  // what the tweens lead to

    void CancelAllTweens() {
        for (Tween& tween : tweens) tween.Cancel();
    }
};
std::vector<UIViewAnimation::Running> UIViewAnimation::_animations;

namespace {
Tween With(Tween tween, const UIViewAnimation::Part& part, float delay) {
    return tween.WithCurve(part.animationCurve).After(delay);
}
}  // namespace

UIViewAnimation* UIViewAnimation::None() {
    static auto* none = [] {
        auto* animation = new UIViewAnimation;
        // With all three parts off the time is 0, so a play only switches the view on and
        // completes without a delay.
        animation->_animatePosition = animation->_animateRotation = animation->_animateScale = false;
        return animation;
    }();
    return none;
}

// Gives a function that undoes what this animation does to the root: the next one may not set all of that.
std::function<void()> UIViewAnimation::PoseKeeper(RectTransform* animRoot) const {
    // The pose is read now and held by value, so PlayAnimation has to call this before it sets the
    // start of any part.
    return [root = Ref(animRoot), moves = _animatePosition, turns = _animateRotation, scales = _animateScale,
            position = animRoot->AnchoredPosition(), angles = animRoot->object->LocalAngles(),
            scale = animRoot->object->LocalScale()] {
        if (!root) return;
        if (moves) root->SetAnchoredPosition(position);
        if (turns) root->object->SetLocalAngles(angles);
        if (scales) root->object->SetLocalScale(scale);
    };
}

void UIViewAnimation::PlayAnimation(RectTransform* animRoot, RectTransform* animRootView,
                                    UICanvasController* canvasController, std::function<void()> onComplete,
                                    bool hideOnComplete) const {
    StopAnimation(animRoot);
    if (Running begun = Find(animRoot)) {  // by that completion: this one is newer
        // The run begun there is dropped without reaching its end, and its completion is not
        // called.
        begun->CancelAllTweens();
        std::erase(_animations, begun);
    }
    // The view goes off before the pose comes back, so that jump isn't seen, and the caller's
    // completion finds the root in its old pose.
    if (hideOnComplete)
        onComplete = [view = Ref(animRootView), restorePose = PoseKeeper(animRoot),
                      then = std::move(onComplete)] {
            if (view) view->object->SetActive(false);
            restorePose();
            if (then) then();
        };
    auto animation = std::make_shared<AnimationData>();
    animation->root = animRoot;
    animation->onComplete = std::move(onComplete);
    // A root destroyed midway leaves a record that Find can no longer match, so it is cleared
    // here.
    std::erase_if(_animations, [](const Running& other) { return !other->root; });
    _animations.push_back(animation);

    animRootView->object->SetActive(true);
    Object* root = animRoot->object;
    std::vector<Tween>& tweens = animation->tweens;
    if (_animatePosition && !canvasController)
        LogError("The animation ", name, " moves its view, and needs to know the canvas");
    if (_animatePosition && canvasController) {
        // Only the end is multiplied: (0, 1) on a canvas of 1080 by 1920 becomes (0, 1920), while
        // a start of (0, 1) stays one unit.
        Vector2 end = _positionData.endPosition * canvasController->CanvasRT()->Size();
        animation->ends.push_back([=] { animRoot->SetAnchoredPosition(end); });
        animRoot->SetAnchoredPosition(_positionData.startPosition);
        tweens.push_back(With(MoveAnchoredTo(animRoot, end, _positionData.animationTime), _positionData,
                              _positionData.animationDelay));
    }
    if (_animateRotation) {
        const RotationData& turn = _rotationData;
        Vector3 axis(turn.rotateAroundX, turn.rotateAroundY, turn.rotateAroundZ);
        animation->ends.push_back([=, degrees = turn.rotation] {
            root->SetLocalAngles({});
            TurnAbout(root, axis, degrees, 0);
        });
        root->SetLocalAngles({});
        tweens.push_back(
            With(TurnAbout(root, axis, turn.rotation, turn.animationTime), turn, turn.animationDelay));
    }
    if (_animateScale && !_scaleData.values.empty()) {
        const auto& values = _scaleData.values;
        auto scale = [&](size_t i) { return Vector3(values[i].x, values[i].y, 1); };
        // Three values in 0.6 seconds give steps of 0.2 with extra delays of 0, 0 and 0.2. The
        // last size is reached at 0.4, while GetAnimationTime still counts 0.6.
        float stepTime = _scaleData.animationTime / float(values.size());
        animation->ends.push_back([root, last = scale(values.size() - 1)] { root->SetLocalScale(last); });
        root->SetLocalScale(scale(0));
        // The first step, which leads nowhere, runs beside the second.
        for (size_t i = 0; i < values.size(); ++i)
            tweens.push_back(With(ScaleTo(root, scale(i), stepTime), _scaleData,
                                  _scaleData.animationDelay + float(i > 0 ? i - 1 : 0) * stepTime));
    }
    // The timer is one of the tweens, so CancelAllTweens stops it too, and a stopped run isn't
    // finished a second time.
    tweens.push_back(CallAfter(root, GetAnimationTime(), [animation] { Finish(animation); }));
}

void UIViewAnimation::StopAnimation(RectTransform* animRoot) {
    Running animation = Find(animRoot);
    if (!animation) return;
    animation->CancelAllTweens();
    // This comes after the cancelling, or a running tween could move the root off its end again.
    for (const auto& showEnd : animation->ends) showEnd();
    Finish(animation);
}

bool UIViewAnimation::IsAnimating(RectTransform* animRoot) { return bool(Find(animRoot)); }

float UIViewAnimation::GetAnimationTime() const {
    float time = 0;
    auto count = [&](bool isOn, const Part& part) {
        // The parts overlap, so the longest counts: 0.5 after a delay of 0.1 and 0.3 after 0.4
        // give 0.7.
        if (isOn) time = std::max(time, part.animationTime + part.animationDelay);
    };
    count(_animatePosition, _positionData);
    count(_animateRotation, _rotationData);
    count(_animateScale, _scaleData);
    return time;
}

UIViewAnimation::Running UIViewAnimation::Find(RectTransform* animRoot) {
    for (const Running& animation : _animations)
        if (animRoot && animation->root == animRoot) return animation;
    return nullptr;
}

// The completion may begin another animation on the same root, which stays.
void UIViewAnimation::Finish(const Running& animation) {
    // Emptied before the call, so a completion that stops or replays this root comes back here
    // with nothing left to call. Callers pass a pointer of their own, as the completion may change
    // the list.
    if (auto onComplete = std::exchange(animation->onComplete, {})) onComplete();
    std::erase(_animations, animation);
}

REGISTER(UIViewAnimation);
