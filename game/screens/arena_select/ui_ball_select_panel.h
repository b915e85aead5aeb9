#pragma once
#include <vector>
#include "base/event.h"
#include "ui/framework/ui_view.h"

class BallItem;
class BaseItemSet;
class Image;
class ParticleSystem;
class Text;
class UserProfile;

// Leafs through the balls that may be taken into an arena, and sells more of one that has run out.
class UIBallSelectPanel : public ViewOf<UIPanelDM, UIPanel> {
public:
    static inline Event<> OnBallSelected;

    // The last choice is remembered for each tier of arenas; empty when there was none.
    static std::string GetSelectedBall(int arenaTier);
    static void SetSelectedBall(int arenaTier, const std::string& ballId);

    // Shows what was chosen there last, or else the ball that he has. It hides when there is none to choose.
    void Initialize(int arenaTier);
    bool HasBalls() const { return !_availableBalls.empty(); }
    bool TakeBall();  // selects the one shown; false when it has run out, and a floating text says so

    void OnNextClick() { Turn(1); }
    void OnPreviousClick() { Turn(-1); }
    void OnUseClick() { TakeBall(); }
    void OnBuyBallsClick();

private:
    Ref<BaseItemSet> _items;
    Ref<UserProfile> _userProfile;
    Ref<Image> _ballIcon, _header;
    Ref<Text> _ballName, _initialCountTMP, _bounceCountTMP, _guidelineCountTMP, _amountLabel,
        _buyBallsCostTMP;
    Ref<Object> _progressContainer, _buyBallsContainer, _previousButton, _nextButton;
    Ref<ParticleSystem> _panelGlow;
    bool _selectCurrentlyDisplayed = true;  // when he turns to it; off: only "use" chooses

    std::vector<std::shared_ptr<BallItem>> _availableBalls;
    int _arenaTier = 0;
    size_t _index = 0;
    bool _isBuying = false;

    bool IsAvailable(const BallItem& ball) const;
    void Turn(int step);
    void Display();
    void DisplayChosen();
    void Select();

    BOOST_DESCRIBE_CLASS(UIBallSelectPanel, (UIPanel),
                         (OnNextClick, OnPreviousClick, OnUseClick, OnBuyBallsClick), (),
                         (_items, _userProfile, _ballIcon, _header, _ballName, _initialCountTMP,
                          _bounceCountTMP, _guidelineCountTMP, _amountLabel, _buyBallsCostTMP,
                          _progressContainer, _buyBallsContainer, _previousButton, _nextButton, _panelGlow,
                          _selectCurrentlyDisplayed))
};
