/*
 * Shows an amount with its icon, either at once or by counting. AnimateReward first shows the full
 * amount, then a delayed tween redraws the label through ShowReward.
 */
#include "spare/screens/legacy_results/ui_reward_panel.h"
#include <cmath>
#include "base/format.h"
#include "base/register.h"
#include "engine/motion/tween.h"
#include "engine/ui/text.h"
#include "ui/localization/sprite_strings.h"

namespace {
constexpr float countDelay = 0.5f, countTime = 0.5f;  // seconds
}

void UIRewardPanel::ShowReward(int amount, int type, bool showSign) {
    // The sign appears only above zero.
    _rewardContainer->SetActive(true);
    _rewardLabel->SetText(Format("{0}{1:n0}{2}", showSign && amount > 0 ? "+" : "", amount,
                                 TMPSpriteStrings::GetStringByIndex(type)));
}

void UIRewardPanel::AnimateReward(int amount, int type, bool showSign, bool animateToZero,
                                  std::function<void(int)> onUpdate) {
    ShowReward(amount, type, showSign);
    // Copies the arguments, since it runs after AnimateReward has returned.
    ValueTo(this, 0, float(amount), countTime, [=, this](float counted) {
        // For 10 at 4.3, up is 4 and down is 6; onUpdate hears 4 in either direction.
        int up = int(std::nearbyint(counted)), down = int(std::nearbyint(float(amount) - counted));
        if (onUpdate) onUpdate(up);
        ShowReward(animateToZero ? down : up, type, showSign);
    }).After(countDelay);
}

REGISTER(UIRewardPanel);
