/*
 * Shows a throbber for as long as at least one condition is unmet, and runs the callbacks of those
 * that are met. Show adds an entry and checks the list at once; Update checks it again in each
 * frame while the throbber is visible, and plays the hiding clip when the list is empty. Entries
 * that are void leave without a callback. GlobalLoadingThrobber offers the same through a single
 * instance.
 */
#include "ui/framework/loading_throbber.h"
#include "base/call_stack.h"
#include "base/log.h"
#include "base/register.h"
#include "core/game_state_manager.h"
#include "engine/motion/clip_player.h"
#include "engine/objects/object.h"

void LoadingThrobberController::Start() {
    if (_loadingThrobber) _animation = _loadingThrobber->Get<ClipPlayer>();
    if (!_animation) LogError("The loading throbber has no ClipPlayer: ", object->Path());
}

void LoadingThrobberController::Show(Referable* owner, std::function<bool()> condition,
                                     std::function<void()> onCompleted) {
    _conditions.push_back({owner, std::move(condition), std::move(onCompleted), CallStack()});
    CheckConditions();
    // Where the condition holds already, the callback has run by now and nothing flashes up.
    if (_conditions.empty() || _isVisible) return;
    _isVisible = true;
    if (_loadingThrobber) _loadingThrobber->SetActive(true);
    Play("Show");
}

// A condition that fails would fail in every frame, and block the game for good.
LoadingThrobberController::Outcome LoadingThrobberController::Check(const LoadingThrobberCondition& wait) {
    if (!wait.owner || !wait.condition) return Outcome::Void;
    try {
        // A copy is called, so the function lives on if the condition itself changes the list.
        return std::function(wait.condition)() ? Outcome::Met : Outcome::Waiting;
    } catch (const DeadReference&) {
        return Outcome::Void;
    } catch (const std::exception& failure) {
        LogError("A throbber's condition has failed: ", failure.what(), "\n", wait.stackTrace);
        return Outcome::Void;
    }
}

// A callback may show the throbber again, and so change the list.
void LoadingThrobberController::CheckConditions() {
    for (size_t i = 0; i < _conditions.size();) {
        Outcome outcome = Check(_conditions[i]);
        if (outcome == Outcome::Waiting) {
            ++i;
            continue;
        }
        // Taken out before it runs: the callback may add entries and move the others, and a nested
        // check must not find this one again.
        auto onCompleted = std::move(_conditions[i].onCompleted);
        _conditions.erase(_conditions.begin() + long(i));
        if (outcome == Outcome::Met && onCompleted) onCompleted();
    }
}

void LoadingThrobberController::Update() {
    if (_isVisible) {
        CheckConditions();
        if (!_conditions.empty()) return;
        _isVisible = false;
        Play("Hide");
    }
    // The object stays on until the hiding clip has ended; without a player it goes at once.
    if (_loadingThrobber && (!_animation || !_animation->IsPlaying())) _loadingThrobber->SetActive(false);
}

void LoadingThrobberController::Play(const char* clip) {
    // Show may come before Start has found the player.
    if (_loadingThrobber && !_animation) _animation = _loadingThrobber->Get<ClipPlayer>();
    if (_animation) _animation->Play(clip);
}

std::string LoadingThrobberController::GetStackTraces() const {
    std::string traces;
    for (const LoadingThrobberCondition& condition : _conditions) traces += condition.stackTrace + "\n";
    return traces;
}

Ref<GlobalLoadingThrobber> GlobalLoadingThrobber::_instance;

void GlobalLoadingThrobber::Awake() {
    if (!_instance) {
        _instance = this;
        return;
    }
    LogError("There is already instance of that singleton.");
    Object::Destroy(this);
}

void GlobalLoadingThrobber::Show(Referable* owner, std::function<bool()> condition,
                                 std::function<void()> onCompleted) {
    if (!_instance && GameStateManager::IsReloading()) return;  // it goes before those who still wait
    if (!_instance) return LogError("There is NOT any instance of that singleton.");
    // Without the base's name the call would find this class's own Show and never end.
    _instance->LoadingThrobberController::Show(owner, std::move(condition), std::move(onCompleted));
}

void GlobalLoadingThrobber::Show(std::function<bool()> condition, std::function<void()> onCompleted) {
    Show(_instance.Get(), std::move(condition), std::move(onCompleted));
}

REGISTER(LoadingThrobberController);
REGISTER(GlobalLoadingThrobber);
