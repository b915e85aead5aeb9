#pragma once
#include <optional>
#include "base/date_time.h"
#include "engine/objects/behaviour.h"

enum class TutorialStep;

// Turns the game's own events into records of the analytics, so that matches, wallet and menus need not know
// of them.
class AnalyticsEventListener : public Behaviour {
public:
    void Awake() override;

private:
    std::optional<DateTime> lastTutorialStepDateTime;

    void ListenToBelongings();
    void OnTutorialStepCompleted(TutorialStep step);

    BOOST_DESCRIBE_CLASS(AnalyticsEventListener, (Behaviour), (), (), ())
};
