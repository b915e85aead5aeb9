/*
 * Runs the game's life cycle and its clocks. Start claims the data folder, resets the state of a
 * run and opens the devices; after that, Run or a headless caller drives Frame, which advances
 * time and then calls the engine's parts in a fixed order. Game time is scaled, real time isn't,
 * and fixed steps follow game time in equal portions. Other threads hand work over through a
 * locked queue that the next frame empties. Stop takes things down and gives up the folder near
 * the end, so that the app can start again in the same process.
 */
#include "engine/app/app.h"
#include <chrono>
#include <filesystem>
#include <mutex>
#include <optional>
#include <stdexcept>
#include <vector>
#include "base/date_time.h"
#include "base/file.h"
#include "base/folder_lock.h"
#include "base/log.h"
#include "base/log_output.h"
#include "engine/app/input.h"
#include "engine/app/per_run.h"
#include "engine/app/prefs.h"
#include "engine/app/time.h"
#include "engine/app/window.h"
#include "engine/audio/audio.h"
#include "engine/audio/audio_device.h"
#include "engine/draw/drawing.h"
#include "engine/motion/tween.h"
#include "engine/objects/routine.h"
#include "engine/objects/world.h"
#include "engine/physics/physics.h"
#include "engine/scenes/resources.h"
#include "engine/ui/canvas.h"
#include "engine/ui/event_system.h"

App::Options App::_options;
bool App::_quitting = false, App::_focused = true;

namespace {
constexpr double longestFrame = 0.25;  // seconds that one real frame may count

double gameNow, realNow, fixedNow;  // seconds; headless, real time is what the frames add up to
float delta, unscaledDelta, fixedStep = 0.02f, scale = 1;
int64_t frame;
bool inFixedStep;
std::chrono::steady_clock::time_point startedAt;

std::mutex postedLock;
std::vector<std::function<void()>> posted, delivered;

std::optional<FolderLock> dataLock;

bool TimeFollowsFrames() { return App::IsHeadless() || Drawing::onlyScreenshots; }

// Two games on one folder would overwrite what the other has saved.
void ClaimDataFolder(const std::string& folder) {
    // The lock lives in dataLock until Stop resets it. The log is opened only once the lock is
    // held, so a second game can't write into the first one's log.
    if (!dataLock.emplace(folder).IsHeld())
        throw std::runtime_error("The game is running already, with the data in " + folder +
                                 ". Give a second one a folder of its own: --data FOLDER");
    LogOutput::OpenFile(folder + "/logs/game.log");
}

void DeliverAnswers() {
    {
        // Swapping keeps the lock short and lets the handlers run without it. A handler may thus
        // call Post itself, which would otherwise lock the same mutex twice; its answer comes in
        // the next frame.
        std::lock_guard lock(postedLock);
        std::swap(posted, delivered);
    }
    for (auto& answer : delivered) {
        // Caught one by one, so that a failing handler doesn't keep the others from their answers.
        try {
            answer();
        } catch (const std::exception& error) {
            LogError("An answer's handler failed: ", error.what());
        }
    }
    delivered.clear();
}

// Runs as many steps as fit into game time; the rest stays for later frames. With steps of 0.02 s,
// a frame of 0.25 s gives 12 or 13, and one of 1/60 s often one or none. The small allowance keeps
// a step from slipping a frame when the sums fall short by rounding. At scale 0 game time stands
// still, and so do the steps.
void RunFixedSteps() {
    constexpr double rounding = 1e-6;
    while (fixedNow + fixedStep <= gameNow + rounding) {
        fixedNow += fixedStep;
        inFixedStep = true;
        World::FixedUpdate();
        Routines::ResumeFixedStep();
        Physics::TellTriggers();
        inFixedStep = false;
    }
}
}  // namespace

// Within a fixed step the clock shows that step's time, so several steps in one frame each see
// their own.
double Time::Now() { return inFixedStep ? fixedNow : gameNow; }
float Time::Delta() { return inFixedStep ? fixedStep : delta; }
float Time::UnscaledDelta() { return unscaledDelta; }
float Time::FixedStep() { return fixedStep; }
// Has to be above zero, or RunFixedSteps would not come to an end.
void Time::SetFixedStep(float seconds) { fixedStep = seconds; }
float Time::Scale() { return scale; }
void Time::SetScale(float value) { scale = value; }
int64_t Time::Frame() { return frame; }
double Time::SinceStart() {
    if (TimeFollowsFrames()) return realNow;
    return std::chrono::duration<double>(std::chrono::steady_clock::now() - startedAt).count();
}

void App::Start(Options options) {
    _options = std::move(options);
    if (_options.contentFolder.empty()) _options.contentFolder = BesideProgram("content");
    for (const std::string& folder : {_options.dataFolder, _options.cacheFolder})
        if (!folder.empty()) std::filesystem::create_directories(folder);
    // Claimed before the preferences are loaded, so a second game on the same folder fails before
    // it reads them.
    if (!DataFolder().empty()) ClaimDataFolder(DataFolder());
    for (const auto& begin : RunBeginnings()) begin();
    _quitting = false;
    _focused = true;
    gameNow = realNow = fixedNow = 0;
    scale = 1;
    frame = 0;
    startedAt = std::chrono::steady_clock::now();
    DateTime::SetRunClock(&Time::SinceStart, TimeFollowsFrames());
    if (!Prefs::Load()) throw std::runtime_error("The game doesn't start without the player's preferences");
    if (!IsHeadless()) {
        Window::Open(_options.title, _options.width, _options.height);
        Audio::Start();  // its device opens beside all that follows
    }
    Drawing::Start();
}

void App::Frame(double seconds) {
    ++frame;
    realNow += seconds;
    unscaledDelta = float(seconds);
    // The scale is read once here, so a change during the frame takes effect on delta in the next.
    delta = unscaledDelta * scale;
    gameNow += seconds * scale;

    Input::BeginFrame();
    DeliverAnswers();
    World::RunSceneOperations();
    RunFixedSteps();
    World::EarlyUpdate();
    EventSystem::Update();
    World::Update();
    Routines::ResumeFrame();
    Tweens::Advance();
    Audio::FollowDevice();
    World::LateUpdate();
    Canvas::LayOutNow();
    Drawing::DrawFrame();
    Routines::ResumeEndOfFrame();
    // Objects marked for destruction stay until the frame's updates, drawing and end-of-frame
    // routines are through.
    World::DestroyPending();
    Prefs::EndFrame();
}

void App::Run() {
    double last = Time::SinceStart();
    while (!_quitting) {
        if (!Window::HandleEvents()) continue;  // hidden: it waited for the next event
        double now = Time::SinceStart();
        // After a stall of 2 s the game moves on by 0.25 s. `last` still becomes `now`, so the
        // rest is dropped instead of caught up.
        Frame(std::min(now - last, longestFrame));
        if (frame == 1) LogInfo("The first picture is shown");
        last = now;
    }
}

void App::Stop() {
    World::TellQuit();
    World::Clear();
    // Saved after the world was told and cleared, so that preferences changed on the way out are
    // kept.
    Prefs::SaveBeforeLeaving();
    Resources::Clear();
    Tweens::Clear();
    Audio::Stop();
    Drawing::Stop();
    if (!IsHeadless()) Window::Close();
    LogOutput::CloseFile();
    // Released after the preferences are saved and the log is closed, so the next game finds the
    // folder at rest.
    dataLock.reset();
    AudioDevice::AwaitEnds();
}

void App::SetPaused(bool paused) {
    Audio::SetPaused(paused);  // the device would play on without frames
    World::TellPause(paused);
    if (paused) Prefs::SaveBeforeLeaving();
}

void App::SetFocused(bool focused) {
    _focused = focused;
    if (!focused) Input::CancelTouches();
    World::TellFocus(focused);
}

// May be called from any thread. The answer runs later, in the thread that calls Frame, in the
// order of posting.
void App::Post(std::function<void()> answer) {
    std::lock_guard lock(postedLock);
    posted.push_back(std::move(answer));
}
