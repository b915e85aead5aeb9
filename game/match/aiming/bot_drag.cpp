#include "match/aiming/bot_drag.h"
#include <algorithm>
#include <cmath>
#include "base/random.h"
#include "engine/app/input.h"
#include "engine/app/time.h"
#include "match/aiming/drag_handler.h"
#include "match/aiming/recorded_drags.h"

namespace {
constexpr double stepTime = 1.0 / 60;                        // seconds between two places of the finger
constexpr float easedShare = 0.3f, secondEasedShare = 0.5f;  // of the way to the next recorded aim
constexpr float hesitationChance = 0.02f;                    // at each recorded aim
constexpr float lettingGoChance = 0.2f;  // of a hesitation: it lifts the finger, and presses again
constexpr int returnSteps = 20;          // from there to where it was
constexpr float swing = 30;              // degrees about the target, of a drag without a model
constexpr float longestPull = 0.45f;     // of the screen's height, in such a drag
constexpr float pullSteps = 50;

float Towards(float value, float goal, float mostStep) {
    return value + std::clamp(goal - value, -mostStep, mostStep);
}
}  // namespace

void BotDrag::Begin(float target) {
    _currentAIAngle = target;
    _currentDragRutine = _aim.StartRoutine(BetterRandomDrag(target));
}

void BotDrag::FireNow() {
    _aim.StopRoutines();  // a hesitation too
    _aim.SetAngle(_currentAIAngle);
    _aim.ShootAndLetGo(_currentAIAngle);
}

// The turn's clock runs on while pictures falter, so a long frame takes several steps.
Until BotDrag::Step() {
    _stepEnd += stepTime;
    return {[end = _stepEnd - stepTime / 2] { return Time::SinceStart() >= end; }};
}

RealSeconds BotDrag::Rest(float shortest, float longest) {
    const float time = SharedRandom::Range(shortest, longest);
    _stepEnd = Time::SinceStart() + time;
    return {time};
}

// Replays what a person once did, and ends exactly at the target.
Routine BotDrag::BetterRandomDrag(float target) {
    std::vector<SimplerMove> moves;
    if (const SimplerPackOfMoves* recorded = RecordedDrags::GetBestNetworkMoveListFor(target))
        moves = recorded->moves;
    co_await Rest(0.8f, 1.5f);
    _aim.Grab();
    for (size_t i = 0; i < moves.size(); ++i) {
        co_await Step();
        // The nearer the end, the more carefully it aims.
        int care = SharedRandom::Range(0, int(moves.size() - i));
        if (SharedRandom::Value() < hesitationChance) co_await Break();
        for (auto [isEased, share] :
             {std::pair(care < 20, easedShare), std::pair(care <= 9, secondEasedShare)}) {
            if (!isEased) continue;
            _aim.SetAngle(Lerp(_aim.Angle(), moves[i].a, share));
            _aim.SetDistance(Lerp(_aim.GetDistance(), moves[i].d, share));
            co_await Step();
        }
        _aim.SetAngle(moves[i].a);
        _aim.SetDistance(moves[i].d);
    }
    for (int i = 0; i < 3; ++i) co_await Step();
    _aim.SetAngle(target);
    _aim.ShootAndLetGo(target);
}

// Swings about the target, in ever smaller turns.
Routine BotDrag::RandomDrag(float target) {
    co_await Rest(0.8f, 1.5f);
    _aim.Grab();
    const float pull = float(Input::ScreenHeight()) * longestPull;
    for (int i = SharedRandom::Range(1, 5); i > 0; --i) {
        const float reach = swing * float(i - 1);
        const float goal = std::clamp(target + SharedRandom::Range(-reach, reach), -90.0f, 90.0f);
        while (std::fabs(_aim.Angle() - goal) > 0.0001f) {
            _aim.SetDistance(Towards(_aim.GetDistance(), pull, pull / pullSteps));
            _aim.SetAngle(Towards(_aim.Angle(), goal, SharedRandom::Value() * float(i)));
            co_await Step();
        }
        co_await Rest(0.0f, 0.2f * float(i));
    }
    co_await Rest(0.5f, 1.2f);
    _aim.ShootAndLetGo(target);
}

Routine BotDrag::Break() {
    if (SharedRandom::Value() >= lettingGoChance) {
        co_await Rest(0.5f, 2.0f);
        co_return;
    }
    const float distance = _aim.GetDistance(), angle = _aim.Angle();
    _aim.LetGo();
    co_await Rest(0.5f, 3.0f);
    _aim.Grab();
    const float from = SharedRandom::Range(-DragHandler::rotationLimit, DragHandler::rotationLimit);
    _aim.SetAngle(from);
    _aim.SetDistance(0);
    for (int i = 1; i <= returnSteps; ++i) {
        if (i > 1) co_await Step();
        _aim.SetAngle(Lerp(from, angle, float(i) / returnSteps));
        _aim.SetDistance(distance * float(i) / returnSteps);
    }
}

void BotDrag::BeginWithoutModel(float target) {
    _currentAIAngle = target;
    _currentDragRutine = _aim.StartRoutine(RandomDrag(target));
}
