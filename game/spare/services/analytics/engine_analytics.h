#pragma once
#include <functional>
#include "core/singleton.h"
#include "services/analytics/analytics_types.h"

// A second sink, for a service that takes only ten parameters to an event.
class EngineAnalyticsWrapper : public Singleton<EngineAnalyticsWrapper> {
public:
    // Answers what went wrong, or nothing. While there is none, events are dropped.
    std::function<std::optional<std::string>(const std::string& name, const AnalyticsParams&)> service;

    // A large one goes as name_1, name_2.
    void SendEvent(const std::string& eventName, AnalyticsParams eventParams);

    BOOST_DESCRIBE_CLASS(EngineAnalyticsWrapper, (Singleton<EngineAnalyticsWrapper>), (), (), ())
};
