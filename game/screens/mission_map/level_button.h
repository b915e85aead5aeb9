#pragma once
#include "protocol/config/campaign.h"
#include "ui/widgets/glow_avatar_synchronizer.h"

class Animator;
class Image;
class InteractableElement;
class Text;

// A level on the map. The map hides those that have scrolled away, and uses them again for others.
class UILevelSelectButtonPanel : public Behaviour, public IParticleToBeSynchronized {
public:
    enum class Arrow { Left, Right, Up };  // to the next level

    Event<int> onLevelSelected;
    int Index = 0;  // the level's number
    int Row = -1;   // -1 while it is hidden
    bool Unlocked = false;

    // One that is greyed out lies beyond the last level.
    void Initialize(int row, int index, int maxIndex, bool unlocked, int stars, bool greyedOut,
                    LevelDifficutly levelDifficulty);
    bool Visible() const { return Row >= 0; }
    void Hide();
    void SetArrowActive(Arrow arrow, bool active);
    void OnClick();
    void Awake() override;

    void ShowLocked(bool isLocked);  // only the look
    void OnUpdateView() { ShowLocked(!Unlocked); }
    Routine PlayUnlockAnimation();  // whoever cuts it short calls OnUpdateView
    ParticleSystem* GetParticleSystem() override { return _glow; }

private:
    Ref<InteractableElement> _button;
    Ref<Text> _indexLabel;
    Ref<Object> _leftArrow, _rightArrow, _upArrow;
    Ref<Object> _lockedChains, _unlockedContainer, _greyedOutContainer, _difficultyIndicator;
    Ref<Object> _nextContainer;  // over the unlocked one, until the level has a star
    std::vector<Ref<Image>> _stars;
    Ref<ParticleSystem> _glow;
    Ref<Animator> _padlockAnimator;

    BOOST_DESCRIBE_CLASS(UILevelSelectButtonPanel, (Behaviour), (), (),
                         (_button, _indexLabel, _leftArrow, _rightArrow, _upArrow, _lockedChains,
                          _unlockedContainer, _greyedOutContainer, _difficultyIndicator, _nextContainer,
                          _stars, _glow, _padlockAnimator))
};
