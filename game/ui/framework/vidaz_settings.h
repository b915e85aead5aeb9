#pragma once
#include "engine/scenes/asset.h"
#include "ui/framework/ui_view_animation.h"

// What a disabled button says when it is clicked.
enum class InactiveClickWorkMode { Disabled, DefaultText, CustomText, Conditional };
BOOST_DESCRIBE_ENUM(InactiveClickWorkMode, Disabled, DefaultText, CustomText, Conditional)

struct ProImageSettingsData {
    bool RaycastTarget = true;
};
struct ProButtonSettingsData {
    bool UseGenericAnimations = true, UseGenericDisabledClick = true;
    bool UseGenericShow = false, UseGenericHide = false, UseGenericClick = false;
    ::InactiveClickWorkMode InactiveClickWorkMode = ::InactiveClickWorkMode::DefaultText;
};
struct AnimationSettingsData {
    Ref<UIViewAnimation> DefaultShowAnimation, DefaultHideAnimation;  // of popups and context panels
};
BOOST_DESCRIBE_STRUCT(ProImageSettingsData, (), (RaycastTarget))
BOOST_DESCRIBE_STRUCT(ProButtonSettingsData, (),
                      (UseGenericAnimations, UseGenericDisabledClick, UseGenericShow, UseGenericHide,
                       UseGenericClick, InactiveClickWorkMode))
BOOST_DESCRIBE_STRUCT(AnimationSettingsData, (), (DefaultShowAnimation, DefaultHideAnimation))

// The asset "VIDaz Settings". Popups and context panels without an animation of their own take it from here.
// The defaults for images and buttons are on record only: the templates of the kit say how those behave.
class VIDazSettings : public Asset {
public:
    static const AnimationSettingsData& AnimationSettings() { return Instance()->_animation; }
    static VIDazSettings* Instance();
    // Spare from here on: no caller in the game yet.
    static const ProImageSettingsData& ProImageSettings() { return Instance()->_proImage; }
    static const ProButtonSettingsData& ProButtonSettings() { return Instance()->_proButton; }

private:
    ProImageSettingsData _proImage;
    ProButtonSettingsData _proButton;
    AnimationSettingsData _animation;

    BOOST_DESCRIBE_CLASS(VIDazSettings, (Asset), (), (), (_proImage, _proButton, _animation))
};
