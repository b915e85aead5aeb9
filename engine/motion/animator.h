#pragma once
#include <string>
#include <string_view>
#include <vector>
#include "engine/motion/animation.h"
#include "engine/motion/puppet.h"
#include "engine/objects/behaviour.h"

// Moves its object and children through the states of an animation. Whenever the object is switched on, it
// starts again with the first state, without triggers and flags of earlier times.
class Animator : public Behaviour {
public:
    Ref<Animation> animation;  // set before the object wakes

    void SetTrigger(std::string_view name);  // stays set until a way uses it
    void ResetTrigger(std::string_view name);
    void SetFlag(std::string_view name, bool on);
    bool Flag(std::string_view name) const;

    void Play(std::string_view state);  // at once, from its start
    void Stop();                        // holds the pose until Play, or until the object is switched on again

    std::string_view State() const;  // the one it is in, or on its way to
    float NormalizedTime() const;    // 1 at the clip's end, and growing on; always 1 for a state without clip
    bool IsInTransitionFromAny() const { return _fromAny && _puppet.IsBlending(); }

    // After tweens, before other late hooks.
    static constexpr int stepOrder = -1000;
    void Awake() override;
    void OnEnable() override;
    void LateUpdate() override;
    void OnDisable() override;

private:
    Puppet _puppet;
    const Animation::State* _state = nullptr;
    bool _fromAny = false;
    std::vector<std::string> _triggers, _flags;  // those that are set

    void Enter(const Animation::State* state, float blend, bool fromAny);
    bool TakeWay(const std::vector<Animation::Way>& ways, bool fromAny);
    bool IsOpen(const Animation::Way& way, bool fromAny) const;

    BOOST_DESCRIBE_CLASS(Animator, (Behaviour), (animation), (), ())
};
