/*
 * Lets an avatar say a random line in a bubble that fades in, stays for a while and fades out.
 * Show picks the text and starts the routine that runs the three steps in turn.
 */
#include "screens/main_page/speech_bubble.h"
#include <algorithm>
#include <boost/algorithm/string/case_conv.hpp>
#include "base/random.h"
#include "base/register.h"
#include "engine/app/per_run.h"
#include "engine/motion/tween.h"
#include "engine/ui/canvas_group.h"
#include "engine/ui/text.h"
#include "engine/ui/tweens.h"
#include "ui/localization/localization_service.h"

namespace {
constexpr float fadeTime = 0.2f;  // seconds
constexpr const char* linesFile = "SpeechBubble";
PerRun<std::string> lastSaid;  // outlives the page: a duel lies between two greetings
}  // namespace

void UIAvatarSpeechBubblePanel::Show(const std::string& avatarId, const std::string& suffix, float time) {
    Ref<LocalizationService> texts = LocalizationService::Instance();
    std::string prefix = boost::to_upper_copy(avatarId) + "_" + suffix;
    // Counts the keys that contain the prefix. The number drawn below relies on them being
    // numbered from 0 without a gap.
    auto count = std::ranges::count_if(texts->GetFile(linesFile), [&](const auto& line) {
        return line.first.find(prefix) != std::string::npos;
    });
    std::string key;
    // Draws again until the line differs from the last one. A single line may repeat, or the loop
    // would never end.
    do key = Concat(prefix, "_", SharedRandom::Range(0, int(count)));
    while (count > 1 && key == lastSaid);
    lastSaid = key;
    _speechBubbleTMP->SetText(texts->GetFromFile(linesFile, key));
    // A running routine is stopped first, or two would work on the same bubble.
    _showing.Stop();
    _showing = StartRoutine(SpeechBubbleAnimation(time));
}

Routine UIAvatarSpeechBubblePanel::SpeechBubbleAnimation(float time) {
    co_await FadeAnimation(0, 1, fadeTime);
    co_await Seconds{time};
    co_await FadeAnimation(1, 0, fadeTime);
}

Routine UIAvatarSpeechBubblePanel::FadeAnimation(float startAlpha, float endAlpha, float animationTime) {
    _root->SetAlpha(startAlpha);
    co_await FadeTo(_root, endAlpha, animationTime);
}

REGISTER(UIAvatarSpeechBubblePanel);
