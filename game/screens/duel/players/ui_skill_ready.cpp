/*
 * Presents the skill's icon when the tutorial asks for the skill, then shrinks it into its socket
 * and switches itself off. Show activates the object, whose animation calls ExplosionGlow and
 * later Hide. HideInstant ends the flight and restores what it changed, so that each showing
 * starts alike.
 */
#include "screens/duel/players/ui_skill_ready.h"
#include "base/register.h"
#include "config/sprites_manager.h"
#include "engine/app/time.h"
#include "engine/motion/animator.h"
#include "engine/objects/object.h"
#include "engine/ui/image.h"
#include "engine/ui/rect_transform.h"
#include "match/gameplay_controller.h"
#include "match/player_controller.h"
#include "match/skill.h"
#include "match/tutorial_events.h"
#include "ui/widgets/explosion_glow.h"

namespace {
constexpr float restTime = 0.4f, flightTime = 0.5f;  // seconds
}

void UISkillReady::Awake() {
    _animator = Get<Animator>();
    GameplayController::onGameStarted.Add(this, [this](GameplayController*) { HideInstant(); });
    TutorialEvents::OnTutorialStateUseSkill.Add(this, &UISkillReady::Show);
}

void UISkillReady::Show(PlayerController* player) {
    if (!player->CurrentSkill()) return;
    _explosionGlow->Clean();
    _skillIcon->sprite = SpritesManager::GetSprite(SpriteType::SkillIcon, player->CurrentSkill()->Id());
    object->SetActive(true);
}

void UISkillReady::ExplosionGlow() { _explosionGlow->Trigger(); }

void UISkillReady::Hide() {
    if (object->IsActive()) StartRoutine(FlyToSocket());
}

Routine UISkillReady::FlyToSocket() {
    co_await Seconds{restTime};
    // A running animator could write its own position and scale over those set below.
    _animator->SetEnabled(false);
    Object* marker = _root->object;
    const Vector3 start = marker->LocalPosition();
    // A socket 80 wide and a root 320 wide give 0.25.
    const float endScale = _skillSocket->Width() / _root->Width();
    for (float time = 0; time < flightTime; time += Time::Delta()) {
        float share = _hideAnimationCurve.At(time / flightTime), scale = Lerp(1.0f, endScale, share);
        // The target is worked out anew each frame, so the icon still arrives if the socket moves.
        // It is converted because the marker's position is relative to its parent.
        marker->SetLocalPosition(Lerp(start, marker->Parent()->ToLocal(_skillSocket->WorldCenter()), share));
        marker->SetLocalScale({scale, scale, 1});
        co_await NextFrame{};
    }
    HideInstant();
}

void UISkillReady::HideInstant() {
    // A new duel also calls this, so it has to work from any point of the flight.
    object->SetActive(false);
    _animator->SetEnabled(true);
    _root->SetAnchoredPosition({});
    _root->object->SetLocalScale({1, 1, 1});
}

REGISTER(UISkillReady);
