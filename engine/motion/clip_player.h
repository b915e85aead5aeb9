#pragma once
#include <deque>
#include <string>
#include <string_view>
#include "engine/motion/animation.h"
#include "engine/motion/puppet.h"
#include "engine/objects/behaviour.h"

// Plays single clips by name. Its object keeps the pose in which a clip ends.
class ClipPlayer : public Behaviour {
public:
    Ref<Animation> clips;     // its states; their ways have no meaning here
    std::string defaultClip;  // the first when empty
    bool playsOnEnable = true;

    void Add(const Clip& clip);             // replaces one of the same name
    void Play(std::string_view name = {});  // the default clip when empty; one that is playing goes on
    void Rewind();                          // the playing clip begins again
    void Stop();
    bool IsPlaying() const { return _playing; }  // from the call of Play until the clip has ended
    float Length(std::string_view name = {}) const;

    // After tweens, before other late hooks.
    static constexpr int stepOrder = -1000;
    void Awake() override;
    void OnEnable() override;
    void LateUpdate() override;
    void OnDisable() override { Stop(); }

private:
    std::deque<Clip> _added;
    Puppet _puppet;
    const Clip* _playing = nullptr;

    const Clip* Find(std::string_view name) const;

    BOOST_DESCRIBE_CLASS(ClipPlayer, (Behaviour), (clips, defaultClip, playsOnEnable), (), ())
};
