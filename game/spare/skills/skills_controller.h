/*
 * Declares a panel that announces the chosen skill, buttons that each carry one skill's id, and a
 * shared place for skills to show content. Buttons know only a callback, not the panel.
 */
#pragma once
#include "base/event.h"
#include "engine/objects/object.h"

class Text;

// A developer's panel of buttons that name skills.
class SkillsController : public Behaviour {
public:
    Event<std::string> onSkillUsed;

    // The panel stays hidden until Show is called.
    void Start() override { Hide(); }
    void Show() { object->SetActive(true); }
    void Hide() { object->SetActive(false); }
    void OnSkillUsed(std::string skillId);

    BOOST_DESCRIBE_CLASS(SkillsController, (Behaviour), (Show, Hide), (), ())
};

class SkillButton : public Behaviour {
public:
    void Initialize(std::string skillId, std::function<void(std::string)> onSkillUsed);
    void OnUseClick();

private:
    Ref<Text> _skillNameLabel;
    // Kept as given, since the label's text has spaces added.
    std::string _skillId;
    // May be empty; a click then does nothing.
    std::function<void(std::string)> _onSkillUsed;

    BOOST_DESCRIBE_CLASS(SkillButton, (Behaviour), (OnUseClick), (), (_skillNameLabel))
};

// The place in an interface for what skills show there.
class SkillHolderUI : public Behaviour {
public:
    // One for the whole program, set by the first holder to wake.
    static inline Ref<Object> SkillContentRectTransform;

    void Awake() override;

    BOOST_DESCRIBE_CLASS(SkillHolderUI, (Behaviour), (), (), ())
};
