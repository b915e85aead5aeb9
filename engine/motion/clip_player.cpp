/*
 * Looks clips up by name, first among those added at run time and then in the Animation, and has a
 * Puppet pose the object with them. _playing points at the clip itself and doubles as the playing
 * flag, so it must be cleared before that clip is overwritten. LateUpdate moves the puppet on and
 * stops a clip that doesn't loop once it is over.
 */
#include "engine/motion/clip_player.h"
#include "base/log.h"
#include "base/register.h"
#include "engine/objects/object.h"

const Clip* ClipPlayer::Find(std::string_view name) const {
    if (name.empty()) name = defaultClip;
    for (const Clip& clip : _added)
        if (name.empty() || clip.name == name) return &clip;
    if (!clips) return nullptr;
    if (name.empty()) return clips->states.empty() ? nullptr : &clips->states.front();
    return clips->Find(name);
}

void ClipPlayer::Add(const Clip& clip) {
    for (Clip& known : _added)
        if (known.name == clip.name) {
            // The puppet reads this clip through a pointer, so it lets go before the assignment
            // replaces the tracks.
            if (_playing == &known) Stop();
            known = clip;
            return;
        }
    // A deque leaves its elements in place when it grows at the end, so _playing stays valid.
    _added.push_back(clip);
}

void ClipPlayer::Play(std::string_view name) {
    const Clip* clip = Find(name);
    if (!clip) return LogError("There is no clip ", name, " on ", object->Path());
    if (clip == _playing || !IsActiveAndEnabled()) return;
    _playing = clip;
    _puppet.Bind(object, *clip);
    _puppet.Start(*clip);
}

void ClipPlayer::Rewind() {
    if (_playing) _puppet.Start(*_playing);
}

void ClipPlayer::Stop() {
    _playing = nullptr;
    _puppet.Stop();
}

float ClipPlayer::Length(std::string_view name) const {
    const Clip* clip = Find(name);
    return clip ? clip->Length() : 0;
}

void ClipPlayer::Awake() {
    if (!clips) return;
    for (const Clip& clip : clips->states) _puppet.Bind(object, clip);
}

void ClipPlayer::OnEnable() {
    if (playsOnEnable && Find({})) Play();
}

void ClipPlayer::LateUpdate() {
    if (!_playing) return;
    _puppet.Advance();
    // _playing is tested again because a call made by Advance may have stopped the clip.
    if (_playing && !_playing->loops && _puppet.HasEnded()) Stop();
}

REGISTER(ClipPlayer);
