/*
 * Turns values from a model into motion on interface objects: clips, animator states, objects that
 * open and close, and coins that fly. Each Init only installs a handler, and the work starts when
 * a value arrives. Steps that take time run as routines or as tweens with a callback. The objects
 * they act on may be gone by then, so they are held by Ref and tested again before use.
 */
#include "spare/ui/binding/animation_binders.h"
#include <algorithm>
#include "base/log.h"
#include "base/random.h"
#include "base/register.h"
#include "engine/motion/tween.h"

namespace {
constexpr int fewestCoins = 10, mostCoins = 50;  // of one gain
constexpr float longestCoinGap = 0.0125f;        // seconds
}  // namespace

void AnimationBinder::Init() {
    AnimationBindingInfo.Action = [this](const Value& name) {
        auto* player = Get<ClipPlayer>();
        if (!player) return;
        std::string clip = name.ToText();
        clip.empty() ? player->Stop() : player->Play(clip);
    };
}

void PlayAnimationBinder::Init() {
    AnimationBindingInfo.Show<bool>([this](bool isHit) {
        auto* player = Get<ClipPlayer>();
        if (!player || !isHit) return;
        player->Stop();
        player->Play();
    });
}

// ---- One state

void SingleStateAnimatorBinder::Init() {
    SingleStateAnimatorBindingInfo.Action = [this](const Value& state) {
        std::string name = state.ToText();
        if (auto* animator = Get<Animator>(); animator && !name.empty()) animator->Play(name);
    };
}

void SingleStateAnimatorBinder::OnEnable() {
    // Set before the base class runs, so that an OnModelChanged coming out of its OnEnable is
    // swallowed. The exchange below clears the flag at that first call, and later changes get
    // through.
    _skipModelChange = true;
    BindingBase::OnEnable();
}

void SingleStateAnimatorBinder::OnModelChanged() {
    if (!std::exchange(_skipModelChange, false)) BindingBase::OnModelChanged();
}

// ---- Shown and hidden

void AnimatedVisibilityBinder::Init() {
    ValueBinding.Action = [this](const Value& value) {
        StopRoutines();  // objects that were about to be switched off
        for (ClipPlayer* player : Animators)
            if (player) player->Stop();
        // With Inverse off, true opens and false closes. With Inverse on, true equals it and
        // closes, and false opens.
        value.As<bool>() == Inverse ? Close() : Open();
    };
}

void AnimatedVisibilityBinder::UpdateAnimators() {
    for (ClipPlayer* player : Animators)
        if (player) player->playsOnEnable = false;
}

void AnimatedVisibilityBinder::Open() {
    for (ClipPlayer* player : Animators) {
        if (!player) continue;
        // An earlier close may have left the object switched off, so it is switched on before its
        // clip starts.
        player->object->SetActive(true);
        if (!OpenClip.empty()) player->Play(OpenClip);
    }
}

void AnimatedVisibilityBinder::Close() {
    for (ClipPlayer* player : Animators) {
        if (!player) continue;
        if (CloseClip.empty()) {
            player->object->SetActive(false);
            continue;
        }
        player->Play(CloseClip);
        // The wait lasts as long as the close clip, so that the clip is seen to its end. If a new
        // value comes earlier, StopRoutines ends the wait, and a reopened object stays on.
        if (DeactivateObject) StartRoutine(DeactivateAfter(player->object, player->Length(CloseClip)));
    }
}

Routine AnimatedVisibilityBinder::DeactivateAfter(Ref<Object> closing, float seconds) {
    co_await Seconds{seconds};
    if (closing) closing->SetActive(false);
}

// ---- Flying coins

void CurrencyAddBinder::Init() {
    CoinAddBindingInfo.Show<int>([this](int gain) { SpawnCoin(gain); });
}

void CurrencyAddBinder::SpawnCoin(int gain) {
    // A loss or a gain of zero must stop here, because the clamp below would turn it into ten
    // coins.
    if (gain <= 0) return;
    if (!_coinTemplate) return LogError("there is no coin template");
    // The number of coins only hints at the gain: 3 gives 10 coins, 25 gives 25 and 4000 gives 50.
    StartRoutine(KeepOnSpawning(std::clamp(gain, fewestCoins, mostCoins)));
}

Routine CurrencyAddBinder::KeepOnSpawning(int count) {
    // Read once before the loop, so all coins of one gain start at the same point even if the
    // source moves meanwhile.
    Vector3 start = (_fromTransform ? _fromTransform.Get() : object)->Position();
    auto within = [](float spread) { return SharedRandom::Range(-spread, spread); };
    while (count-- > 0) {
        Ref<Object> coin = _coinTemplate->Copy(object);
        coin->SetActive(true);
        coin->SetLocalScale(_localScale);
        coin->SetPosition(start);
        Vector3 spread{within(_positionDispersion.x), within(_positionDispersion.y),
                       within(_positionDispersion.z)};
        // The first leg ends at a random point around the start: a dispersion of 20 in x gives an
        // offset between -20 and 20. The second leg starts from the callback, so it can't overlap
        // the first.
        MoveTo(coin, start + spread, _entryDuration).WithEase(_entryEase).OnDone([this, coin] {
            if (coin) MoveToBank(coin);
        });
        // Fifty coins ask for at most 50 * 0.0125 = 0.625 seconds of waiting in all.
        co_await Seconds{SharedRandom::Range(0.0f, longestCoinGap)};
    }
}

void CurrencyAddBinder::MoveToBank(Object* coin) {
    FlyTo(coin, _toTransform ? _toTransform.Get() : object, _moveToBankDuration)
        .WithEase(_toBankEase)
        .After(_moveToBankDelay)
        .OnDone([coin = Ref(coin)] {
            if (coin) coin->Destroy();
        });
}

REGISTER(AnimationBinder);
REGISTER(PlayAnimationBinder);
REGISTER(SingleStateAnimatorBinder);
REGISTER(AnimatedVisibilityBinder);
REGISTER(CurrencyAddBinder);
