/*
 * Poses an object and its children from a clip and makes the clip's calls. Bind finds the members
 * by path, Start notes their present values and gives each part its track, and Advance moves the
 * time, poses, and then makes the calls that are due. Hooks and calls may start or stop a clip in
 * the midst of this. Start and Stop therefore raise _starts, and a loop that sees it changed
 * leaves off.
 */
#include "engine/motion/puppet.h"
#include <cmath>
#include "base/log.h"
#include "engine/app/time.h"
#include "engine/objects/by_name.h"

namespace {
// Goes from the root upwards and uses the first behaviour whose class has the method. A failure is
// logged and ends the search as well.
void Call(Object* root, const std::string& method) {
    for (Object* at = root; at; at = at->Parent())
        for (Behaviour* behaviour : at->Behaviours()) {
            const ClassType* type = FindClass(typeid(*behaviour));
            if (!type || !type->FindMethod(method)) continue;
            try {
                NamedMember member = NamedMember::Find(behaviour, method);
                if (member.IsRoutine())
                    behaviour->StartRoutine(member.MakeRoutine({}));
                else
                    member.Command();
            } catch (const std::exception& error) {
                LogError(method, " failed on ", at->Path(), ": ", error.what());
            }
            return;
        }
    LogError("An animation calls ", method, ", but neither ", root->Path(), " nor what it is in has it");
}
}  // namespace

void Puppet::Bind(Object* root, const Clip& clip) {
    _root = root;
    for (const Clip::Track& track : clip.tracks) PartOf(track.member);
}

Puppet::Part& Puppet::PartOf(const std::string& path) {
    for (Part& part : _parts)
        if (part.path == path) return part;
    return _parts.emplace_back(Part{path, AnimatedMember::Find(_root, path), {}, {}});
}

void Puppet::Start(const Clip& clip, float blend, bool letGo) {
    _clip = &clip;
    _time = _round = 0;
    _blend = blend;
    _startedIn = Time::Frame();
    _nextCall = 0;
    ++_starts;
    for (Part& part : _parts) {
        part.from = part.member.Read();
        part.track = nullptr;
        part.returns = letGo && part.moved;
    }
    for (const Clip::Track& track : clip.tracks) {
        Part& part = PartOf(track.member);
        // Kept from the first clip that moved the member: if one clip takes it from 2 to 5 and the
        // next goes on from 5, before is still 2.
        if (!part.moved) part.before = part.from;
        part.moved = true;
        // Takes back what the loop above set, since this clip moves the member itself.
        part.returns = false;
        part.track = &track;
    }
    Pose();
}

void Puppet::Stop() {
    _clip = nullptr;
    ++_starts;
}

bool Puppet::HasEnded() const { return !_clip || _time + Time::rounding >= _clip->Length(); }

void Puppet::Advance() {
    if (!_clip) return;
    if (_startedIn != Time::Frame()) _time += Time::Delta();
    uint32_t starts = _starts;
    Pose();
    if (starts == _starts) MakeCalls();
}

void Puppet::Pose() {
    const double length = _clip->Length();
    // A loop of 2 seconds poses at 1 when the time is 5; other clips hold their last pose.
    const float time = float(_clip->loops && length > 0 ? std::fmod(_time, length) : std::min(_time, length));
    float share = _blend > 0 ? std::min(float(_time) / _blend, 1.f) : 1;
    // Switching an object on or off runs its hooks, and those may start another clip.
    uint32_t starts = _starts;
    for (size_t i = 0; i < _parts.size() && starts == _starts; ++i) {
        Part& part = _parts[i];
        if (!part.track && !part.returns) continue;
        AnimatedMember::Value value = part.track ? part.member.At(*part.track, time) : part.before;
        // Cleared before the write: its hooks may start another clip, whose flags must not be
        // overwritten afterwards.
        if (part.returns && share >= 1) part.returns = part.moved = false;
        part.member.Write(part.member.Blend(part.from, value, share));
    }
}

// Those whose time has come, round by round. A call may start another clip: then the rest is void.
void Puppet::MakeCalls() {
    uint32_t starts = _starts;
    const auto& calls = _clip->calls;
    while (!calls.empty()) {
        if (_nextCall == calls.size()) {
            // A loop without length would never get ahead of the time, and this one would not end.
            if (!_clip->loops || _clip->Length() <= 0) return;
            // Rounds are not skipped in a long frame. With a length of 1, a call at 0.5 and a time
            // of 2.6, the calls for 0.5, 1.5 and 2.5 are all made.
            _round += _clip->Length();
            _nextCall = 0;
        }
        if (_round + calls[_nextCall].time > _time + Time::rounding) return;
        // The index moves on before the call, so that a Start within it leaves its own 0 in place.
        Call(_root, calls[_nextCall++].method);
        if (starts != _starts) return;
    }
}
