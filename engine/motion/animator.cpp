/*
 * Chooses which state of the animation is playing and leaves the playing itself to the puppet.
 * Awake binds the states, OnEnable enters the first, and each LateUpdate may take one open way
 * before the puppet advances. Triggers and flags are lists of the names that are set, which the
 * ways ask for.
 */
#include "engine/motion/animator.h"
#include <algorithm>
#include "base/log.h"
#include "base/register.h"
#include "engine/objects/object.h"

namespace {
bool Contains(const std::vector<std::string>& names, std::string_view name) {
    return std::find(names.begin(), names.end(), name) != names.end();
}
void Include(std::vector<std::string>& names, std::string_view name, bool included) {
    if (!included)
        std::erase(names, name);
    else if (!Contains(names, name))
        names.emplace_back(name);
}
}  // namespace

void Animator::SetTrigger(std::string_view name) { Include(_triggers, name, true); }
void Animator::ResetTrigger(std::string_view name) { Include(_triggers, name, false); }
void Animator::SetFlag(std::string_view name, bool on) { Include(_flags, name, on); }
bool Animator::Flag(std::string_view name) const { return Contains(_flags, name); }

void Animator::Awake() {
    if (!animation) return;
    for (const auto& state : animation->states) _puppet.Bind(object, state);
}

void Animator::OnEnable() {
    // A state that is still there means that only the animator had been off, and it is not started
    // over.
    if (!_state && animation && !animation->states.empty()) Enter(&animation->states.front(), 0, false);
}

void Animator::OnDisable() {
    if (object->IsActive()) return;  // only the animator was switched off: it will go on from here
    _puppet.Stop();
    _state = nullptr;
    _triggers.clear();
    _flags.clear();
}

void Animator::Enter(const Animation::State* state, float blend, bool fromAny) {
    _state = state;
    _fromAny = fromAny;
    _puppet.Start(*state, blend, true);
}

void Animator::Play(std::string_view name) {
    const auto* state = animation ? animation->Find(name) : nullptr;
    if (!state) return LogError("There is no state ", name, " on the animator of ", object->Path());
    // On an inactive object a known state is ignored without an error.
    if (object->IsActive()) Enter(state, 0, false);
}

// Keeps _state, so State still names it, while LateUpdate does nothing until the next Enter.
void Animator::Stop() { _puppet.Stop(); }

std::string_view Animator::State() const { return _state ? std::string_view(_state->name) : ""; }

float Animator::NormalizedTime() const {
    float length = _state ? _state->Length() : 0;
    return length > 0 ? _puppet.Time() / length : 1;
}

void Animator::LateUpdate() {
    if (!_puppet.IsPlaying()) return;
    // The second call runs only if the first took no way, so a frame takes one at most. During a
    // blend no way is looked at, and triggers wait for its end.
    if (!_puppet.IsBlending()) TakeWay(animation->fromAny, true) || TakeWay(_state->ways, false);
    _puppet.Advance();
}

bool Animator::TakeWay(const std::vector<Animation::Way>& ways, bool fromAny) {
    for (const auto& way : ways) {
        const auto* state = IsOpen(way, fromAny) ? animation->Find(way.to) : nullptr;
        // A way to a missing state leaves its trigger set, and the next way gets its turn.
        if (!state) continue;
        ResetTrigger(way.trigger);
        Enter(state, way.blend, fromAny);
        return true;
    }
    return false;
}

bool Animator::IsOpen(const Animation::Way& way, bool fromAny) const {
    bool hasCondition = !way.trigger.empty() || !way.flag.empty() || !way.unless.empty();
    if (!way.trigger.empty() && !Contains(_triggers, way.trigger)) return false;
    if (!way.flag.empty() && !Flag(way.flag)) return false;
    if (!way.unless.empty() && Flag(way.unless)) return false;
    // A way without conditions waits for the end even if atEnd is false; with a trigger and atEnd
    // both must hold.
    if ((way.atEnd || !hasCondition) && !_puppet.HasEnded()) return false;
    // Only a trigger starts a state anew from any other: a flag stays set, and would do so in every frame.
    return !fromAny || !way.trigger.empty() || way.to != _state->name;
}

REGISTER(Animator);
