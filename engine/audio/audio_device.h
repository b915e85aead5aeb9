#pragma once
#include <AL/alc.h>
#include <atomic>
#include <chrono>
#include <condition_variable>
#include <memory>
#include <mutex>
#include <string>

// A sound device, from its opening to its end. The sound server behind it may take long for an answer, or
// never give one. So all that asks it happens on a thread of the device's own, for which nobody waits.
class AudioDevice {
public:
    enum class State { Opening, Open, Gone };

    static std::shared_ptr<AudioDevice> Open();
    void Close();             // when its context is not in use any more
    static void AwaitEnds();  // of all that were closed, before the program's own

    State WaitUntilOpened(std::chrono::milliseconds longest);
    State GetState() const { return _state; }
    ALCcontext* Context() const { return _context; }  // from its opening to Close
    void SetResting(bool isResting);                  // nothing is mixed, and the processor may sleep

    static std::string TakeComplaints();  // of the sound libraries, since the last call

private:
    std::atomic<State> _state = State::Opening;
    ALCcontext* _context = nullptr;

    std::mutex _lock;
    std::condition_variable _changed;
    bool _shouldRest = false, _shouldClose = false;

    void Serve();
    void SetState(State state);
    void FollowWishes(ALCdevice* device);
};
