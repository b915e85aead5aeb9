/*
 * Carries a click to the panel's listeners: a button hands its id to its callback, and OnSkillUsed
 * hides the panel before it passes the id on.
 */
#include "spare/skills/skills_controller.h"
#include "base/register.h"
#include "engine/ui/text.h"

void SkillsController::OnSkillUsed(std::string skillId) {
    Hide();
    onSkillUsed(skillId);
}

void SkillButton::Initialize(std::string skillId, std::function<void(std::string)> onSkillUsed) {
    _skillId = std::move(skillId);
    _onSkillUsed = std::move(onSkillUsed);
    std::string words;
    for (char letter : _skillId) {
        // Splits only where a capital follows a small letter: "FireBall" becomes "Fire Ball",
        // "XPBoost" stays.
        if (letter >= 'A' && letter <= 'Z' && !words.empty() && words.back() >= 'a' && words.back() <= 'z')
            words += ' ';
        words += letter;
    }
    _skillNameLabel->SetText(words);
}

void SkillButton::OnUseClick() {
    if (_onSkillUsed) _onSkillUsed(_skillId);
}

void SkillHolderUI::Awake() {
    // The first holder keeps the place; a later one removes itself.
    if (SkillContentRectTransform) return Object::Destroy(this);
    SkillContentRectTransform = object;
}

REGISTER(SkillsController);
REGISTER(SkillButton);
REGISTER(SkillHolderUI);
