/*
 * Runs coroutines as sequences spread over frames, with one queue for each frame phase that can
 * resume them. Start links a routine into its behaviour's list and runs it to its first co_await,
 * where an await_transform overload records the wait and puts the routine in a queue or makes it
 * the waiter of another one. The frame loop's calls drain the queues, and Resume hands an ended or
 * stopped routine to Finish, which frees its frame. Queues and handles hold Refs, so a freed
 * routine reads as none there.
 */
#include "engine/objects/routine.h"
#include <array>
#include <vector>
#include "base/log.h"
#include "engine/app/time.h"
#include "engine/objects/behaviour.h"
#include "engine/objects/object.h"

using routine_detail::Promise;
using routine_detail::Suspend;
using routine_detail::Wait;

namespace {
uint64_t waitsBegun = 0;

// Those that wait for one phase of the frame. Routines that begin to wait while the phase runs join the next
// one.
class Queue {
public:
    void Add(Promise* promise) {
        promise->waitNumber = ++waitsBegun;
        promise->waitFrame = Time::Frame();
        Keep(promise);
    }
    // Puts back one that is not due yet, without losing its place.
    void Keep(Promise* promise) { _waiting.push_back({promise, promise->order, promise->waitNumber}); }

    template <class Resume>
    void Run(Resume resume) {
        if (_waiting.empty()) return;
        // Resumed routines add themselves to _waiting while _due is being walked, so the two must
        // be separate.
        std::swap(_waiting, _due);
        SortByOrder();
        for (size_t i = 0; i < _due.size(); ++i)
            if (Promise* promise = _due[i].promise) resume(promise);
        _due.clear();
    }

private:
    // Order and number are copied here because sorting must still work when the promise has been
    // freed and reads as none.
    struct Entry {
        Ref<Promise> promise;
        int order;
        uint64_t number;
        bool operator<(const Entry& other) const {
            return order != other.order ? order < other.order : number < other.number;
        }
    };
    std::vector<Entry> _waiting, _due;

    // By insertion: the entries are nearly always in order already, and nothing is allocated.
    void SortByOrder() {
        // If number 7 resumes and waits again as 12 before number 9 is kept, _waiting holds 12, 9;
        // the next run moves 9 ahead.
        for (size_t i = 1; i < _due.size(); ++i)
            for (size_t j = i; j > 0 && _due[j] < _due[j - 1]; --j) std::swap(_due[j], _due[j - 1]);
    }
};

Queue frameQueue, fixedQueue, endOfFrameQueue;

#ifdef __SANITIZE_ADDRESS__
constexpr size_t largestKept = 0;  // reused blocks would hide a freed routine's locals from the sanitizer
#else
constexpr size_t largestKept = 2048;  // bytes of a coroutine frame whose memory is kept for reuse
#endif
constexpr size_t blockStep = 64, blocksAtOnce = 64;
struct FreeBlock {
    FreeBlock* next;
};
std::array<FreeBlock*, largestKept / blockStep + 1> freeBlocks;

// Rounds up to whole steps: a frame of 200 bytes gives (200 + 63) / 64 = 4, so it gets a block of
// 256 bytes.
size_t SizeClass(size_t size) { return (size + blockStep - 1) / blockStep; }
}  // namespace

void* Promise::operator new(size_t size) {
    if (size > largestKept) return ::operator new(size);
    size_t index = SizeClass(size);
    if (FreeBlock* block = freeBlocks[index]) {
        freeBlocks[index] = block->next;
        return block;
    }
    // Where one is missing more will be.
    char* blocks = static_cast<char*>(::operator new(index* blockStep* blocksAtOnce));
    // Block 0 goes to the caller, and the other 63 are chained into the free list of this class.
    // They share one allocation, so no single block can be given back to the heap.
    for (size_t i = 1; i < blocksAtOnce; ++i)
        freeBlocks[index] = new (blocks + i * index * blockStep) FreeBlock{freeBlocks[index]};
    return blocks;
}

void Promise::operator delete(void* memory, size_t size) {
    if (size > largestKept) return ::operator delete(memory);
    size_t index = SizeClass(size);
    freeBlocks[index] = new (memory) FreeBlock{freeBlocks[index]};
}

Routine Promise::get_return_object() { return Routine(this); }

// Returning from here takes the coroutine to its final suspension, so a failed routine counts as
// naturally ended and its waiter goes on.
void Promise::unhandled_exception() {
    try {
        throw;
    } catch (const std::exception& error) {
        LogError("A routine failed", owner ? " on " + owner->object->Path() : "", ": ", error.what());
    }
}

Suspend Promise::await_transform(NextFrame) {
    wait = Wait::Frame;
    frameQueue.Add(this);
    return {false};
}

Suspend Promise::await_transform(EndOfFrame) {
    wait = Wait::FrameEnd;
    endOfFrameQueue.Add(this);
    return {false};
}

Suspend Promise::await_transform(NextFixedStep) {
    wait = Wait::FixedStep;
    fixedQueue.Add(this);
    return {false};
}

Suspend Promise::await_transform(Seconds seconds) {
    wait = Wait::GameTime;
    wakeAt = Time::Now() + seconds.time;
    frameQueue.Add(this);
    return {false};
}

Suspend Promise::await_transform(RealSeconds seconds) {
    wait = Wait::RealTime;
    wakeAt = Time::SinceStart() + seconds.time;
    frameQueue.Add(this);
    return {false};
}

Suspend Promise::await_transform(Until until) {
    if (until.isMet()) return {true};
    wait = Wait::Condition;
    condition = std::move(until.isMet);
    frameQueue.Add(this);
    return {false};
}

// A routine has room for a single waiter, which Finish resumes. A second one falls back to asking
// IsDone in every frame, and awaiting an ended routine doesn't suspend at all.
Suspend Promise::await_transform(const RoutineHandle& other) {
    Promise* awaited = other._promise;
    if (!awaited) return {true};
    if (awaited->waiter) return await_transform(Until{[other] { return other.IsDone(); }});
    wait = Wait::Other;
    awaited->waiter = this;
    return {false};
}

// Start runs the inner routine up to its first wait. If it ends before that or can't start, the
// handle is empty and the outer one goes on without suspending.
Suspend Promise::await_transform(Routine&& inner) {
    return await_transform(Routines::Start(owner, std::move(inner), order));
}

void RoutineHandle::Stop() const {
    Promise* promise = _promise;
    if (!promise || promise->stopped) return;
    promise->stopped = true;
    // A frame can't be destroyed while its code is on the stack, so a running routine is only
    // marked, and Resume finishes it at its next suspension.
    if (!promise->running) Routines::Finish(promise);
}

Routine::~Routine() {
    if (_promise) _promise->Frame().destroy();
}

RoutineHandle Routines::Start(Behaviour* owner, Routine routine, int order) {
    RoutineHandle handle;
    if (!owner || !owner->object->IsActive()) {
        LogError("A routine can't start on the inactive object ", owner ? owner->object->Path() : "(none)");
        return handle;
    }
    // Ownership moves from the Routine to the scheduler; otherwise its destructor would destroy
    // the frame at the end of this call.
    Promise* promise = std::exchange(routine._promise, nullptr);
    promise->owner = owner;
    promise->order = order;
    promise->nextOfOwner = owner->_routines;
    if (owner->_routines) owner->_routines->previousOfOwner = promise;
    owner->_routines = promise;
    handle._promise = promise;
    Resume(promise);
    return handle;
}

void Routines::Resume(Promise* promise) {
    promise->running = true;
    promise->Frame().resume();
    promise->running = false;
    if (promise->stopped || promise->Frame().done()) Finish(promise);
}

// Frees a suspended routine, and lets the one that waits for it go on: at once after a natural end, in the
// next frame when it was stopped.
void Routines::Finish(Promise* promise) {
    if (Behaviour* owner = promise->owner) {
        if (promise->previousOfOwner)
            promise->previousOfOwner->nextOfOwner = promise->nextOfOwner;
        else
            owner->_routines = promise->nextOfOwner;
        if (promise->nextOfOwner) promise->nextOfOwner->previousOfOwner = promise->previousOfOwner;
    }
    Ref<Promise> waiter = promise->waiter;
    bool ended = !promise->stopped;
    promise->Frame().destroy();
    if (!waiter) return;
    if (ended) return Resume(waiter);
    waiter->wait = Wait::Frame;
    frameQueue.Add(waiter);
}

void Routines::StopAll(Behaviour* owner) {
    // Marked first, so that what a freed frame's destructors do can't free another one of the list.
    for (Promise* promise = owner->_routines; promise; promise = promise->nextOfOwner)
        promise->stopped = true;
    // The next pointer is read before Finish frees the promise. Everything in the list is marked
    // as stopped by now, so waiters are queued for the next frame rather than resumed in the
    // middle of this walk.
    for (Promise *promise = owner->_routines, *next; promise; promise = next) {
        next = promise->nextOfOwner;
        if (!promise->running) Finish(promise);
    }
}

void Routines::ResumeFrame() {
    frameQueue.Run([](Promise* promise) {
        bool due = promise->waitFrame < Time::Frame();  // never in the frame in which the wait began
        if (!due) return frameQueue.Keep(promise);
        if (promise->wait == Wait::GameTime) due = Time::Now() + Time::rounding >= promise->wakeAt;
        if (promise->wait == Wait::RealTime) due = Time::SinceStart() >= promise->wakeAt;
        if (promise->wait == Wait::Condition) {
            // A throwing condition ends its routine as a stopped one, so a routine that waits for
            // it goes on in the next frame.
            try {
                due = promise->condition();
            } catch (const std::exception& error) {
                LogError("The condition of a routine failed: ", error.what());
                promise->stopped = true;
                return Finish(promise);
            }
        }
        if (due)
            Resume(promise);
        else
            frameQueue.Keep(promise);
    });
}

void Routines::ResumeFixedStep() { fixedQueue.Run(Resume); }
void Routines::ResumeEndOfFrame() { endOfFrameQueue.Run(Resume); }
