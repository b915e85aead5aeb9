#pragma once
#include <functional>
#include "match/gameplay_state.h"

class SpecialBrick;

// Lets the current side's special bricks act, one kind after the other.
class GameplayStateSpecialBricks : public GameplayState {
public:
    void OnEnter() override;
    void OnExit() override;

private:
    std::vector<Ref<SpecialBrick>> _specialsUsed;  // that still act
    bool _canAdvance = false;                      // all of this kind have begun
    float _delayTimeAfterShootingSpecial = 0.5f;
    float _delayTime = 0;  // seconds before the knights move
    std::function<void()> _onSpecialComplete;

    template <class T>
    void UseSpecial(std::function<void()> onComplete);
    void OnSpecialCompleted(SpecialBrick* brick);
    void AdvanceWhenDone();

    BOOST_DESCRIBE_CLASS(GameplayStateSpecialBricks, (GameplayState), (), (),
                         (_delayTimeAfterShootingSpecial))
};
