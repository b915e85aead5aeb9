/*
 * Shows one side of a duel and keeps it current through events. Awake subscribes to static events,
 * most of which report on both sides, so a handler that concerns one side compares the player it
 * gets with _playerController. OnGameStarted chooses that player and adds the health and damage
 * handlers to it, and OnGameRestart takes them off again. ShowHealth and ShowCharge read their
 * values afresh from the player, so any event can simply call them. ShowCharge needs a player to
 * be set, while ShowHealth returns without one.
 */
#include "screens/duel/players/ui_player_pvp_panel.h"
#include <algorithm>
#include "base/format.h"
#include "base/register.h"
#include "config/sprites_manager.h"
#include "core/sound/play_sound.h"
#include "core/store/prefs_keys.h"
#include "engine/app/prefs.h"
#include "engine/motion/animator.h"
#include "engine/ui/image.h"
#include "engine/ui/rect_transform.h"
#include "engine/ui/slider.h"
#include "engine/ui/text.h"
#include "engine/ui/tweens.h"
#include "match/player_controller.h"
#include "match/skill.h"
#include "match/tutorial_events.h"
#include "pvp/arrival_warning.h"
#include "pvp/gameplay_controller_pvp.h"
#include "pvp/online/reconnect.h"
#include "pvp/shoot_pvp.h"
#include "pvp/skill_trigger.h"
#include "screens/duel/aiming/ui_steering_slider.h"
#include "screens/duel/players/ui_speech_bubble_panel.h"
#include "screens/tooltip/ui_tool_tip.h"
#include "ui/elements/interactable_element.h"
#include "ui/localization/gui_text.h"

namespace {
constexpr float barTime = 0.1f;  // seconds
// Seconds that a loss stays to be seen, and in which it goes.
constexpr float lossDelay = 1, lossTime = 0.25f;
constexpr float hurryShare = 0.25f;  // of the turn's time: with less left the panel pulses
constexpr float pulseTime = 0.5f;    // seconds, one way

// An empty string for zero, so that a skill without this value leaves no stray 0 in its
// description.
std::string UnlessZero(int value) { return value == 0 ? "" : ToText(value); }
}  // namespace

void UIPlayerPVPPanel::Awake() {
    GameplayController::onGameStarted.Add(this, &UIPlayerPVPPanel::OnGameStarted);
    GameplayController::onGameRestart.Add(this, &UIPlayerPVPPanel::OnGameRestart);
    // The shooter isn't compared: the button is switched on only by this player's own turn start,
    // so on the other panel this changes nothing.
    GameplayStateShoot::onPlayerShoot.Add(this, [this](PlayerController*) { AllowSliderToggle(false); });
    GameplayStateShoot::onTurnStarted.Add(this, &UIPlayerPVPPanel::OnTurnStarted);
    GameplayStateShoot::onTurnEnded.Add(this, &UIPlayerPVPPanel::OnTurnEnded);
    GameplayStateShootPVP::onTimer.Add(this, &UIPlayerPVPPanel::OnTimer);
    GameplayStateReconnect::onReconnected.Add(this, &UIPlayerPVPPanel::ShowHealth);
    GameplayStateReconnect::onOpponentReconnected.Add(this, &UIPlayerPVPPanel::ShowHealth);
    ArrivalWarning::onEndForetold.Add(this, [this](PlayerController* player, bool isForetold) {
        if (player == _playerController) _endSign->SetActive(isForetold);
    });
    // The script's end brings back the button but not the label, which stays off until
    // OnGameRestart clears its flag.
    TutorialEvents::onScriptStarted.Add(this, [this] {
        DisableCooldownLabel();
        _skillButton->SetActive(false);
    });
    TutorialEvents::onScriptEnded.Add(this, [this] { _skillButton->SetActive(true); });
    // Scripted turns light the glow only. The steering button is left to OnTurnStarted.
    TutorialEvents::onTurnStarted.Add(
        this, [this](PlayerController* player) { _glow->SetActive(player == _playerController); });
    TutorialEvents::onTurnEnded.Add(this, [this](PlayerController*) { _glow->SetActive(false); });
    TutorialEvents::OnTutorialStateUseSkill.Add(this, &UIPlayerPVPPanel::OnTutorialStateUseSkill);

    _glow->SetActive(false);
    // The pulse repaints its material every frame. On a copy this can't recolour whatever else
    // uses the original.
    if (_tintMaterial) _ownTintMaterial = _tintMaterial->Copy();
    // The full width has to be read before the first ResizeBar, which shortens this very mask.
    // Both bars are later scaled from it.
    _healthMaskSize = _healthMask->Width();
    if (_steeringSlider)
        _steeringSlider->SetIsVisible(Prefs::GetInt(PrefsKeys::SteeringSliderVisible, 1) != 0);
    // The bubble casts its parent to UIPlayerPVPPanel, so it has to be given a panel of this type.
    _speechBubble->Init(this);
}

Vector3 UIPlayerPVPPanel::AvatarPosition() const { return _avatar->object->Position(); }
UISpeechBubblePanel* UIPlayerPVPPanel::SpeechBubble() const { return _speechBubble; }
PlayerController* UIPlayerPVPPanel::Player() const { return _playerController; }

void UIPlayerPVPPanel::OnGameStarted(GameplayController* controller) {
    PlayerController* local = controller->LocalPlayerController();
    _playerController = _isLocalPlayer ? local : local->Enemy.Get();
    // These events belong to the player and not to the class, so OnGameRestart must remove the
    // handlers. Otherwise a player who starts another duel would call them twice.
    _playerController->onHealthValueChanged.Add(this, &UIPlayerPVPPanel::OnHealthValueChanged);
    _playerController->onDamageDoneChanged.Add(this, &UIPlayerPVPPanel::OnDamageDoneChanged);

    const PlayerProps& props = _playerController->PlayerProps();
    _avatar->sprite = SpritesManager::GetSprite(SpriteType::Avatar, props.AvatarId);
    _skillIcon->sprite = SpritesManager::GetSprite(SpriteType::SkillIcon, props.SkillId);
    // Only the local player gets the substitute word. A nameless opponent keeps an empty label.
    bool isNameless = _isLocalPlayer && props.Name.empty();
    _nameLabel->SetText(isNameless ? GuiText("YOU") : Text::Escape(props.Name));
    _vipFrame->object->SetActive(props.isVip);
    _vipBadge->object->SetActive(props.isVip);
    _skillButton->SetActive(_playerController->CurrentSkill());
    ShowHealth();
    // Replaces the delayed tween that ShowHealth has just set for this bar, so it must come after
    // that call.
    ResizeBar(_totalDamageMask, 0, 0);  // nothing of the last duel
    ShowCharge();
    AllowSliderToggle(false);

    // Other kinds of controller take no anchor and are passed over.
    if (auto* duel = dynamic_cast<GameplayControllerPVP*>(controller))
        duel->SetAvatarAnchor(_isLocalPlayer, _avatar->object);
    // Comes last, so that listeners find Player() set and the panel filled in.
    onPanelInitialized(this);
}

void UIPlayerPVPPanel::OnGameRestart() {
    // The tutorial's marks go even when there is no player yet to unsubscribe from.
    _isCooldownLabelDisabled = _isSkillAskedFor = false;
    if (!_playerController) return;
    _playerController->onHealthValueChanged.RemoveAll(this);
    _playerController->onDamageDoneChanged.RemoveAll(this);
}

// ---- Health

void UIPlayerPVPPanel::OnHealthValueChanged(PlayerController*, int health) {
    ShowHealth();
    if (health <= 0) _endSign->Get<Animator>()->Stop();  // it would flicker while the turn runs out fast
    PlaySound(SoundId::gameplay_player_hit);
}

// Both bars head for the same width, but at different times. When health falls from 80 to 50 of
// 100, the front bar reaches half in 0.1 s, while the one behind stays at 80% for a second and
// then follows in 0.25 s. The strip between them is the loss. Another hit during the wait starts
// it again.
void UIPlayerPVPPanel::ShowHealth() {
    if (!_playerController) return;
    _healthLabel->SetText(Concat(_playerController->Health(), "/", _playerController->MaxHealth()));
    ResizeBar(_healthMask, barTime, 0);
    ResizeBar(_totalDamageMask, lossTime, lossDelay);
}

void UIPlayerPVPPanel::ResizeBar(RectTransform* bar, float seconds, float delay) {
    // A maximum of 0 would divide by zero, so at least 1 is used.
    float share = float(_playerController->Health()) / float(std::max(1, _playerController->MaxHealth()));
    // A tween still waiting out its delay would later pull the bar to an outdated width.
    Tweens::CancelAll(bar);
    // With a full width of 400 and 30 of 120 health the bar goes to 100. The height is that of
    // _healthMask for either bar.
    ResizeTo(bar, {_healthMaskSize * share, _healthMask->Height()}, seconds).After(delay);
}

// ---- The turn

void UIPlayerPVPPanel::OnTurnStarted(PlayerController* player) {
    if (player != _playerController) return;
    _glow->SetActive(true);
    AllowSliderToggle(true);
}

void UIPlayerPVPPanel::OnTurnEnded(PlayerController* player) {
    // Either player's end of turn resets the pulse, the loss bar and the timer here. Glow and
    // steering button change only at the end of this player's own turn.
    if (!_playerController) return;
    if (player == _playerController) {
        _glow->SetActive(false);
        AllowSliderToggle(false);
    }
    StopTint();
    // A loss still on show doesn't wait out its delay: it closes up in 0.1 s.
    ResizeBar(_totalDamageMask, barTime, 0);
    _turnTimer->fillAmount = 1;
}

void UIPlayerPVPPanel::OnTimer(PlayerController* player, float left, float total) {
    // The last report of a turn comes when that has ended already.
    if (player != _playerController || !player->HasTurn()) return;
    _turnTimer->fillAmount = left / total;
    // Of a turn of 20 s the pulse starts below 5 s, and only for the local player. At 0 it isn't
    // started any more.
    if (left > 0 && player->IsLocal() && left / total < hurryShare) StartTint();
}

void UIPlayerPVPPanel::StartTint() {
    // OnTimer calls this on each report in the last quarter, so a pulse that is already running
    // must be left alone.
    if (!_tint.IsDone() || !_ownTintMaterial) return;
    auto paint = [this](float share) {
        _ownTintMaterial->SetColor("_Color", Lerp(_tintStart, _tintEnd, share));
    };
    // Sets the first colour before the images get the material, or they could briefly show where
    // the last pulse stopped.
    paint(0);
    for (Image* image : _tintedImages) image->material = _ownTintMaterial.get();
    // Runs to the end colour and back, half a second each way. StopTint cancels it.
    _tint = ValueTo(this, 0, 1, pulseTime, paint).PingPong();
}

void UIPlayerPVPPanel::StopTint() {
    _tint.Cancel();
    for (Image* image : _tintedImages) image->material = nullptr;
}

void UIPlayerPVPPanel::AllowSliderToggle(bool isAllowed) {
    if (_steeringSliderButton) _steeringSliderButton->SetInteractable(isAllowed);
}

void UIPlayerPVPPanel::OnSteeringSliderButtonClick() {
    if (_steeringSlider) _steeringSlider->ChangeSliderVisibility();
}

// ---- The skill

void UIPlayerPVPPanel::OnDamageDoneChanged(PlayerController*, int) { ShowCharge(); }

// With 50 damage required and 20 done, the label says 30 and the slider covers 0.6 of the icon.
// From 50 on, 0 remains: the label goes and the glow comes on. A skill that requires nothing is
// charged from the start.
void UIPlayerPVPPanel::ShowCharge() {
    SkillPVP* skill = _playerController->CurrentSkill();
    if (!skill) return;
    // A negative requirement would put the upper bound of the clamp below its lower one, which
    // std::clamp doesn't allow.
    int required = std::max(0, skill->DamageRequired());
    // While the tutorial asks for the skill it is shown as charged, whatever the damage done.
    int remaining =
        _isSkillAskedFor ? 0 : std::clamp(required - _playerController->DamageDone(), 0, required);
    _cooldownLabel->SetText(ToText(remaining));
    _cooldownLabel->object->SetActive(remaining > 0 && !_isCooldownLabelDisabled);
    _skillIconSlider->SetValue(remaining > 0 ? float(remaining) / float(required) : 0);
    _chargedGlow->SetActive(remaining == 0);
}

void UIPlayerPVPPanel::DisableCooldownLabel() {
    // The flag keeps ShowCharge from switching the label on again at the next damage.
    _isCooldownLabelDisabled = true;
    _cooldownLabel->object->SetActive(false);
}

void UIPlayerPVPPanel::OnTutorialStateUseSkill(PlayerController* player) {
    if (!_isLocalPlayer || player != _playerController) return;
    // Must be set before ShowCharge, which reads it. The button needs switching on because the
    // script's start has hidden it.
    _isSkillAskedFor = true;
    _skillButton->SetActive(true);
    TutorialSkillHand->SetActive(true);
    ShowCharge();
}

// Skills fire by themselves. Only the learner is asked to tap his once.
void UIPlayerPVPPanel::OnSkillButtonClick() {
    // Taking the request back as it is read lets one tap count per request. Other taps end here.
    if (!std::exchange(_isSkillAskedFor, false)) return;
    TutorialSkillHand->SetActive(false);
    // With the request gone, this shows the real charge again.
    ShowCharge();
    SkillTrigger::onSkillUsed();
}

// None opens while the last one still closes.
void UIPlayerPVPPanel::OnSkillButtonStartHolding() {
    _isSkillHeld = true;
    // The callback may run after the old panel's closing, so it checks again: this panel must
    // still exist, the button must still be held, and no other context panel may have opened
    // meanwhile.
    UIContextPanelGroup::CloseAny([self = Ref(this)] {
        if (self && self->_isSkillHeld && !UIContextPanelGroup::CurrentContextPanel()) self->OpenToolTip();
    });
}

void UIPlayerPVPPanel::OpenToolTip() {
    SkillPVP* skill = _playerController ? _playerController->CurrentSkill() : nullptr;
    if (!skill) return;
    std::string pattern = GuiText(skill->Description());
    // Places 0 and 2 of the pattern get the values, or nothing for zero. Places 1 and 3 stay
    // empty, and 4 and 5 get the plain numbers, zero included. Values of 15 and 0 give "15", "",
    // "", "", 15, 0.
    UIContextPanelGroup::Open(std::make_shared<UISkillToolTipDM>(Format(pattern, UnlessZero(skill->Value1()),
                                                                        "", UnlessZero(skill->Value2()), "",
                                                                        skill->Value1(), skill->Value2())));
}

void UIPlayerPVPPanel::OnSkillButtonStopHolding() {
    // Cleared before closing, so that a callback still pending from the start of the hold opens
    // nothing.
    _isSkillHeld = false;
    UIContextPanelGroup::CloseAny();
}

void UIPlayerPVPPanel::OnSkillButtonUp() {
    if (!_isLocalPlayer) UIContextPanelGroup::CloseAny();
}

REGISTER(UIPlayerPVPPanel);
