#pragma once
#include <memory>
#include <string>
#include <vector>
#include "base/describe.h"
#include "base/event.h"
#include "base/math/vector.h"
#include "engine/objects/behaviour.h"

class GameplayController;
class GuideRayCaster;
class PlayerController;

// One straight piece of the aim line.
struct GuideRay {
    Vector2 Origin, Direction;
    float Length = 0;
    bool IsBreaking = false;  // it ends at a bounce
};

class IGuideDisplayer {
public:
    virtual ~IGuideDisplayer() = default;
    virtual void Initialise() = 0;  // the guide has new lengths
    virtual void DisplayDotGuide(const std::vector<GuideRay>& rays) = 0;
    virtual void HideDotGuide() = 0;
};

// Marks the launcher's arrow.
class Arrow : public Behaviour {
    BOOST_DESCRIBE_CLASS(Arrow, (Behaviour), (), (), ())
};

// Shows where the next volley will go, and how it will bounce.
class AimingGuide : public Behaviour {
public:
    Event<bool> OnVisibilityChanged;  // hidden; raised by every change, also to the same

    AimingGuide();
    ~AimingGuide() override;
    void Awake() override;

    void Initialize(float radius, float lengthAfterBreak, GameplayController* controller,
                    PlayerController* player);
    void Show() { SetIsHidden(false); }
    void Hide();
    bool IsHidden() const { return _hidden; }
    void SetIsHidden(bool hidden);
    void UpdateGuideline();

    float Length() const { return _length; }
    float GoldenAimLength() const { return _goldenAimLength; }
    int MaxBreakCount() const { return _maxBreakCount; }
    float FixedLengthAfterBreak() const { return _fixedLengthAfterBreak; }
    // Spare from here on: no caller in the game yet.
    IGuideDisplayer* GuideDisplayer() const { return _guideDisplayer; }

private:
    float _length = 20;  // board units, up to the first bounce
    std::vector<std::string> _guideBreakLayers{"Default", "Tutorial"};
    Ref<IGuideDisplayer> _guideDisplayer;
    std::unique_ptr<GuideRayCaster> _guideRayCaster;
    bool _hidden = true;
    float _fixedLengthAfterBreak = 0, _goldenAimLength = 0;
    int _maxBreakCount = 4;

    BOOST_DESCRIBE_CLASS(AimingGuide, (Behaviour), (), (), (_length, _guideBreakLayers))
};
