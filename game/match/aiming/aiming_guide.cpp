/*
 * Turns its object's place and direction into an aim line: a ray caster works out the pieces, and
 * the displayer on the same object draws them. Awake must come first to find the displayer;
 * Initialize then makes the caster, which UpdateGuideline uses whenever the guide is visible.
 */
#include "match/aiming/aiming_guide.h"
#include "base/register.h"
#include "config/init_data.h"
#include "engine/objects/object.h"
#include "engine/scenes/resources.h"
#include "match/aiming/guide_ray_caster.h"
#include "match/gameplay_controller.h"

namespace {
constexpr float ballRadius = 0.2f;  // of a ball of size 1
}

AimingGuide::AimingGuide() = default;
AimingGuide::~AimingGuide() = default;

void AimingGuide::Awake() { _guideDisplayer = Get<IGuideDisplayer>(); }

void AimingGuide::Initialize(float radius, float lengthAfterBreak, GameplayController* controller,
                             PlayerController*) {
    if (auto* initData = Resources::FindAsset<InitData>("InitData")) {
        _goldenAimLength = initData->GameConfigs.GoldenAimLength;
        _maxBreakCount = initData->GameConfigs.MaxBreakCount;
    }
    _fixedLengthAfterBreak = lengthAfterBreak;
    // Comes after the lengths are set, since the displayer may read them back to size its storage.
    _guideDisplayer->Initialise();
    LayerMask breakMask = 0;
    for (const std::string& layer : _guideBreakLayers) breakMask |= MaskOf({layer});
    _guideRayCaster = std::make_unique<GuideRayCaster>(radius * ballRadius, _maxBreakCount, breakMask,
                                                       lengthAfterBreak, _goldenAimLength, controller);
}

// A hidden guide skips its updates, so the dots are cleared here; otherwise the last line would
// stay.
void AimingGuide::Hide() {
    _guideDisplayer->HideDotGuide();
    SetIsHidden(true);
}

void AimingGuide::SetIsHidden(bool hidden) {
    _hidden = hidden;
    OnVisibilityChanged(hidden);
}

void AimingGuide::UpdateGuideline() {
    if (_hidden) return;
    _guideDisplayer->DisplayDotGuide(_guideRayCaster->Cast(object->Position(), object->Up(), _length));
}

REGISTER(AimingGuide);
REGISTER(Arrow);
