/*
 * Lets an avatar speak, one line at a time. Game events reach Show through Say, and tutorial lines
 * reach it directly; it starts Speak, which waits, fades the bubble in and, if asked, out again.
 * TakeDown removes a bubble from the screen and from SpeechBubbles, a list shared by all bubbles,
 * and tells those who wait for it. A new line replaces the current one without such a report.
 */
#include "screens/duel/players/ui_speech_bubble_panel.h"
#include <algorithm>
#include <boost/algorithm/string/case_conv.hpp>
#include "base/random.h"
#include "base/register.h"
#include "engine/app/input.h"
#include "engine/app/time.h"
#include "engine/ui/canvas_group.h"
#include "engine/ui/text.h"
#include "match/player_controller.h"
#include "match/skill.h"
#include "match/tutorial_events.h"
#include "pvp/gameplay_controller_pvp.h"
#include "screens/duel/players/ui_player_pvp_panel.h"
#include "screens/duel/ui_pvp_menu_group.h"
#include "ui/localization/localization_service.h"

namespace {
constexpr float lineTime = 3;        // seconds
constexpr float answerDelay = 1;     // seconds until the opponent greets back
constexpr float fadeTime = 0.2f;     // seconds
constexpr float lessonScale = 1.3f;  // the learner must not overlook what his champion tells him
constexpr float readableAlpha = 0.75f;
// Indexed by the value of Situation, so the order must be that of the enum.
constexpr const char* keyParts[] = {"MATCHSTART", "MATCHWIN", "MATCHLOSE", "SKILLUSE"};  // by situation
}  // namespace

void UISpeechBubblePanel::OnInit() {
    UIPVPMenuGroup::OnUIPlayerPVPPanelOpen.Add(this, &UISpeechBubblePanel::OnUIPlayerPvpPanelOpen);
    SkillPVP::OnSkillUsed.Add(this, &UISpeechBubblePanel::OnSkillUsed);
    GameplayControllerPVP::OnEndGameRequestCall.Add(this, &UISpeechBubblePanel::OnGameEnded);
    // Each bubble hears every line and shows only those meant for its side.
    TutorialEvents::onSay.Add(this, [this](const TutorialEvents::Line& line) {
        if (line.isLocal == Panel()->LocalPlayerPanel())
            Show(line.text, line.showTime, line.showDelay, line.autoHide);
    });
}

void UISpeechBubblePanel::OnDeInit() {
    // The events are static and outlive the bubble, so its handlers must not stay behind.
    UIPVPMenuGroup::OnUIPlayerPVPPanelOpen.RemoveAll(this);
    SkillPVP::OnSkillUsed.RemoveAll(this);
    GameplayControllerPVP::OnEndGameRequestCall.RemoveAll(this);
    TutorialEvents::onSay.RemoveAll(this);
    TakeDown();
}

UIPlayerPVPPanel* UISpeechBubblePanel::Panel() const { return static_cast<UIPlayerPVPPanel*>(Parent()); }

// In the tutorial avatars keep to their script.
void UISpeechBubblePanel::Say(Situation situation, float delay) {
    if (!GameplayController::Tutorial() && Panel()->Player())
        Show(Panel()->Player()->PlayerProps().AvatarId, situation, lineTime, delay, true);
}

void UISpeechBubblePanel::OnUIPlayerPvpPanelOpen() {
    Say(Situation::MatchStart, Panel()->LocalPlayerPanel() ? 0 : answerDelay);
}

void UISpeechBubblePanel::OnSkillUsed(PlayerController* player) {
    if (player == Panel()->Player()) Say(Situation::SkillUse, 0);
}

void UISpeechBubblePanel::OnGameEnded(GameplayController* controller) {
    LogInfo("[", Time::Now(), "] Speech Bubble: OnGameEnded");
    const PVPGameInfo& duel = *static_cast<GameplayControllerPVP*>(controller)->PvpGameInfo();
    if (duel.IsUndecided) return;  // nobody knows yet who has lost
    // The result is the local player's: on Lose the local avatar speaks, on Win the opponent's.
    // Any other result leaves both silent.
    if (duel.LocalPlayerMatchResult == (Panel()->LocalPlayerPanel() ? MatchResult::Lose : MatchResult::Win))
        Say(Situation::MatchLose, 0);
}

std::string UISpeechBubblePanel::DrawLine(const std::string& avatarId, Situation situation) {
    // For the avatar "fox" and MatchWin the prefix is FOX_MATCHWIN. With three such keys the
    // number is drawn from a range of 3, so keys must be numbered from 0 without gaps.
    std::string prefix = Concat(boost::to_upper_copy(avatarId), "_", keyParts[int(situation)]);
    Ref<LocalizationService> texts = LocalizationService::Instance();
    int count = 0;
    for (const auto& [key, line] : texts->GetFile("SpeechBubble")) count += key.find(prefix) != key.npos;
    // Without a matching key this asks for number 0, which isn't there either.
    return texts->GetFromFile("SpeechBubble",
                              Concat(prefix, "_", count > 0 ? SharedRandom::Range(0, count) : 0));
}

void UISpeechBubblePanel::Show(const std::string& avatarId, Situation situation, float showTime,
                               float showDelay, bool autoHide) {
    Show(DrawLine(avatarId, situation), showTime, showDelay, autoHide);
}

void UISpeechBubblePanel::Show(const std::string& text, float showTime, float showDelay, bool autoHide) {
    if (!object->IsActive()) return;
    // The routine of the line before would otherwise fade out the new one.
    StopRoutines();
    // A fade-out cut short leaves this set, and Hide would then refuse to work.
    _isHiding = false;
    _speechBubbleTMP->SetText(text);
    const float scale = GameplayController::Tutorial() && Panel()->LocalPlayerPanel() ? lessonScale : 1;
    _root->SetLocalScale({scale, scale, 1});
    _root->SetActive(true);
    // Entered before the delay, so a bubble that still waits counts as shown. One that is up
    // already isn't entered twice.
    if (std::ranges::count(SpeechBubbles, this) == 0) SpeechBubbles.push_back(this);
    StartRoutine(Speak(showTime, showDelay, autoHide));
    OnBubbleShow(this);
}

void UISpeechBubblePanel::Hide(float hideDelay) {
    if (_isHiding || !_root->IsActive()) return;
    StopRoutines();
    StartRoutine(FadeOutAfter(hideDelay));
}

void UISpeechBubblePanel::HideInstant() {
    // The fade-in takes 0.2 s, so a tap works from about 0.15 s on.
    if (_canvasGroup->Alpha() >= readableAlpha) TakeDown();
}

// The learner taps a line away when he has read it.
void UISpeechBubblePanel::Update() {
    // The check covers both sides' bubbles. HideInstant then judges by this one's own alpha, and
    // TakeDown ignores a bubble that isn't listed.
    if (IsAnyBubbleSpeechShown() && Input::IsButtonDown() && GameplayController::Tutorial()) HideInstant();
}

Routine UISpeechBubblePanel::Speak(float showTime, float showDelay, bool autoHide) {
    co_await Seconds{showDelay};
    co_await Fade(0, 1);
    // Without autoHide the line stays until it is hidden, tapped away or replaced.
    if (autoHide) co_await FadeOutAfter(showTime);
}

Routine UISpeechBubblePanel::FadeOutAfter(float delay) {
    co_await Seconds{delay};
    // Set only after the wait, so that Hide can still replace a long wait with its own.
    _isHiding = true;
    co_await Fade(1, 0);
    TakeDown();
}

Routine UISpeechBubblePanel::Fade(float from, float to) {
    for (float time = 0; time < fadeTime; time += Time::Delta()) {
        _canvasGroup->SetAlpha(Lerp(from, to, time / fadeTime));
        co_await NextFrame{};
    }
    // The loop stops short of the full share, so the end value is set here.
    _canvasGroup->SetAlpha(to);
}

// However it goes, nobody must go on waiting for it.
void UISpeechBubblePanel::TakeDown() {
    // Being listed is what makes a bubble up, so repeated calls report it hidden once. It leaves
    // the list before the events fire, and listeners that ask whether any bubble is shown no
    // longer count it.
    if (std::erase(SpeechBubbles, this) == 0) return;
    StopRoutines();
    _isHiding = false;
    if (_canvasGroup) _canvasGroup->SetAlpha(0);
    if (_root) _root->SetActive(false);
    OnBubbleHide(this);
    TutorialEvents::onBubbleHidden();
}

REGISTER(UISpeechBubblePanel);
