#include "ui/framework/loading_throbber.h"
#include "base/call_stack.h"
#include "base/log.h"
#include "engine/motion/clip_player.h"
#include "engine/objects/object.h"
#include "base/register.h"

void LoadingThrobberController::Start() {
    if (_loadingThrobber) _animation = _loadingThrobber->Get<ClipPlayer>();
    if (!_animation) LogError("The loading throbber has no ClipPlayer: ", object->Path());
}

void LoadingThrobberController::Show(std::function<bool()> condition, std::function<void()> onCompleted) {
    _conditions.push_back({std::move(condition), std::move(onCompleted), CallStack()});
    CheckConditions();
    if (_conditions.empty() || _isVisible) return;
    _isVisible = true;
    if (_loadingThrobber) _loadingThrobber->SetActive(true);
    Play("Show");
}

// A callback may show the throbber again, and so change the list.
void LoadingThrobberController::CheckConditions() {
    for (size_t i = 0; i < _conditions.size();) {
        if (auto condition = _conditions[i].condition; condition && !condition()) {
            ++i;
            continue;
        }
        LoadingThrobberCondition met = std::move(_conditions[i]);
        _conditions.erase(_conditions.begin() + long(i));
        if (met.condition && met.onCompleted) met.onCompleted();
    }
}

void LoadingThrobberController::Update() {
    if (_isVisible) {
        CheckConditions();
        if (!_conditions.empty()) return;
        _isVisible = false;
        Play("Hide");
    }
    if (_loadingThrobber && (!_animation || !_animation->IsPlaying())) _loadingThrobber->SetActive(false);
}

void LoadingThrobberController::Play(const char* clip) {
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

void GlobalLoadingThrobber::Show(std::function<bool()> condition, std::function<void()> onCompleted) {
    if (!_instance) return LogError("There is NOT any instance of that singleton.");
    _instance->LoadingThrobberController::Show(std::move(condition), std::move(onCompleted));
}

REGISTER(LoadingThrobberController);
REGISTER(GlobalLoadingThrobber);
