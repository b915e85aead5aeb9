/*
 * Starts tweens of a rect's place and size and of a canvas group's alpha. Each function hands
 * Tweens::Start a constant TweenMember, a pair of functions that read the present value and write
 * a blend of two, so that the tween itself need not know the target's class.
 */
#include "engine/ui/tweens.h"
#include "engine/ui/canvas_group.h"
#include "engine/ui/rect_transform.h"

namespace {
using Values = TweenMember::Value;

// Each pair of getter and setter makes a constant of its own. The casts inside are unchecked: a
// member must only be started on a RectTransform, which the parameter types of the functions below
// ensure.
template <Vector2 (RectTransform::*get)() const, void (RectTransform::*set)(Vector2)>
constexpr TweenMember member{[](Referable* target) {
                                 Vector2 now = (static_cast<RectTransform*>(target)->*get)();
                                 return Values{now.x, now.y};
                             },
                             [](Referable* target, const Values& from, const Values& to, float share) {
                                 Values value = TweenMember::Blend(from, to, share);
                                 (static_cast<RectTransform*>(target)->*set)({value[0], value[1]});
                             }};

constexpr TweenMember groupAlpha{
    [](Referable* target) { return Values{static_cast<CanvasGroup*>(target)->Alpha()}; },
    [](Referable* target, const Values& from, const Values& to, float share) {
        // Alpha is a single number and so uses only the first place of the values.
        static_cast<CanvasGroup*>(target)->SetAlpha(TweenMember::Blend(from, to, share)[0]);
    }};
}  // namespace

Tween MoveAnchoredTo(RectTransform* target, Vector2 position, float seconds) {
    constexpr auto& place = member<&RectTransform::AnchoredPosition, &RectTransform::SetAnchoredPosition>;
    return Tweens::Start(target, place, {position.x, position.y}, seconds);
}

Tween ResizeTo(RectTransform* target, Vector2 sizeDelta, float seconds) {
    constexpr auto& size = member<&RectTransform::SizeDelta, &RectTransform::SetSizeDelta>;
    return Tweens::Start(target, size, {sizeDelta.x, sizeDelta.y}, seconds);
}

Tween FadeTo(CanvasGroup* target, float alpha, float seconds) {
    return Tweens::Start(target, groupAlpha, {alpha}, seconds);
}
