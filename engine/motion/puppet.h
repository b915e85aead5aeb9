#pragma once
#include <string>
#include <vector>
#include "engine/motion/animated_member.h"

// An object that plays clips: it and its children take their poses, and hear their calls.
class Puppet {
public:
    void Bind(Object* root, const Clip& clip);  // finds the clip's members, and logs those that don't exist

    // From its start. It must live as long as it plays. With `letGo`, members that the last clip moved and
    // this one doesn't go back to what they were before.
    void Start(const Clip& clip, float blend = 0, bool letGo = false);
    void Stop();  // the pose stays, and no more calls are made
    void Advance();

    bool IsPlaying() const { return _clip; }
    bool IsBlending() const { return _clip && _time < _blend; }
    float Time() const { return float(_time); }  // since the start; goes on when the clip has ended
    bool HasEnded() const;                       // once over, for a looping clip

private:
    struct Part {
        std::string path;
        AnimatedMember member;
        AnimatedMember::Value before, from;  // before any clip moved it; when the present one began
        const Clip::Track* track = nullptr;  // of the present clip
        bool moved = false;
        bool returns = false;
    };
    Ref<Object> _root;
    std::vector<Part> _parts;
    const Clip* _clip = nullptr;
    double _time = 0, _round = 0;  // seconds since the start; when the present round of a loop began
    float _blend = 0;
    int64_t _startedIn = 0;  // its time begins after this frame
    size_t _nextCall = 0;
    uint32_t _starts = 0;

    Part& PartOf(const std::string& path);
    void Pose();
    void MakeCalls();
};
